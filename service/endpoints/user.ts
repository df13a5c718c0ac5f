/*
 * Tells people about their own account; `config` answers strangers too, with null for the user,
 * while the other two need a login.
 */
import type { Handlers } from '../handler'
import { userInfo } from '../world/accounts'

export const user = {
  user_info: ({ me }) => userInfo(me()),
  is_new_user: ({ me }) => ({ is_new: me().isNew ? 1 : 0 }),
  config: ({ world, account }) => ({
    config: { user_center: world.settings.user_center },
    user_info: account ? userInfo(account) : null,
  }),
} satisfies Handlers<'user'>
