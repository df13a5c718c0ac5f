import type { Handlers } from '../../handler'
import { refuse } from '../../world/refusal'

export const passport = {
  login({ world, text, device }) {
    const identity = world.identities.loginOf(text('code'))
    const account = identity && world.accounts.byIdentity(identity)
    if (!account) refuse('登录失败，请重新授权')
    return { access_token: world.accounts.logIn(account, device), user_id: account.id }
  },
  logout({ world, token }) {
    world.accounts.logOut(token)
  },
} satisfies Handlers<'passport'>
