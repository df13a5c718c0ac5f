import { loginPrompt } from '@/core/login-prompt'
import { user } from '@/core/user'
import { phone } from '@/kit'

/**
 * On a tap: whether the person may do what only a logged-in one can; otherwise the login prompt comes up.
 * `comesBack`: the login leads back to this page, and not to where logins lead otherwise.
 */
export function loginFirst({ comesBack = false } = {}): boolean {
  if (user.isLogin()) return true
  const login = user.getAccessToken()
  if (comesBack) loginPrompt.comeBack(login)
  void login.catch(() => {})
  return false
}

/**
 * For a page that has nothing to show to strangers: the wait for their login.
 * Who declines is led back, where there is a way, and a page that was left goes no further.
 */
export async function untilLogin(): Promise<void> {
  const page = phone.pages.stack().at(-1)
  await user.getAccessToken({ orLeave: true }).catch(() => {})
  if (page && !phone.pages.stack().includes(page)) await new Promise(() => {})
}
