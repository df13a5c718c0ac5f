/*
 * Passes the steps of an identity check on to world.identities for the person who is signed in;
 * the user_id in a request is never read.
 */
import type { Value } from '../../../src/domain/answers'
import type { Call, Handlers } from '../../handler'

/** Proving who one is, with Alipay's word for it. */
export const identity = {
  get_ali_code: ({ world, me }: Call<{ real_name: Value; user_id: Value }>) => ({ auth_code: world.identities.codeOf(me().id) }),
  get_ali_auth: ({ world, me, text }: Call<{ auth_code: Value; type: Value; user_id: Value }>) =>
    world.identities.confirm(me().id, text('auth_code')),
  identity_card_insert({ world, me, text }: Call<{ account: Value; identity_card: Value; real_name: Value }>) {
    // An identity card number may end in the check character X; upper case makes a typed x the
    // same.
    world.identities.prove(me(), text('real_name'), text('identity_card').toUpperCase())
  },
} satisfies Handlers
