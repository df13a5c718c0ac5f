import { user } from '@/core/user'
import { store } from '@/store'

/** Whether the person may do what only a logged-in one can; otherwise the login prompt comes up. */
export function loginFirst(): boolean {
  if (user.isLogin()) return true
  void store.dispatch('user/accessToken')
  return false
}
