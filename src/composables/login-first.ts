import type { LoginQuestion } from '@/core/logins/login-prompt'
import { user } from '@/core/logins/user'
import { phone } from '@/kit'

const askForLogin = (question?: LoginQuestion): Promise<string> => user.getAccessToken(question).catch(() => '')

/** On a tap: whether the person may do what only a logged-in one can; otherwise the login prompt comes up. */
export function loginFirst(question?: LoginQuestion): boolean {
  if (user.isLogin()) return true
  void askForLogin(question)
  return false
}

/** For what goes on by itself after the login: whether there is one now. */
export const loggedIn = async (): Promise<boolean> => Boolean(await askForLogin())

/**
 * For a page that has nothing to show to strangers: the wait for their login.
 * Who declines is led back, where there is a way, and a page that was left goes no further.
 */
export async function untilLogin(): Promise<void> {
  const page = phone.pages.stack().at(-1)
  await askForLogin({ orLeave: true })
  if (page && !phone.pages.stack().includes(page)) await new Promise(() => {})
}
