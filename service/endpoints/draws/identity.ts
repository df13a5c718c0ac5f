import type { Handlers } from '../../handler'

/** Proving who one is, with Alipay's word for it. */
export const identity = {
  get_ali_code: ({ world, me }) => ({ auth_code: world.identities.codeOf(me().id) }),
  get_ali_auth: ({ world, me, text }) => world.identities.confirm(me().id, text('auth_code')),
  identity_card_insert({ world, me, text }) {
    world.identities.prove(me(), text('real_name'), text('identity_card').toUpperCase())
  },
} satisfies Handlers<'blind_box'>
