import type { Handlers } from '../../handler'
import { byIdentity } from './app_api'

export const passport = {
  login: (call) => byIdentity(call, call.text('code')),
  logout({ world, token }) {
    world.accounts.logOut(token)
  },
} satisfies Handlers<'passport'>
