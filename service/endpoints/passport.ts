/*
 * Exchanges a login code for the token and id of the account it identifies, or refuses.
 */
import type { Handlers } from '../handler'
import { refuse } from '../refusal'

export const passport = {
  login({ world, text }) {
    const account = world.accounts.byIdentity(text('code'))
    if (!account) refuse('登录失败，请重新授权')
    return { access_token: account.token, user_id: account.id }
  },
} satisfies Handlers<'passport'>
