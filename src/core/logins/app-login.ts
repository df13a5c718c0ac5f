import { phone } from '@/kit'
import { fetchCode } from '@/kit/code'
import { topPage } from '@/kit/stack'

/** Nobody needs a login to look around: its code comes with the first one, for whoever still waits for it. */
async function load() {
  const page = topPage()
  const endWait = phone.feedback.showLoading({ title: '登录中' })
  try {
    const { phoneLogins } = await fetchCode(() => import('./phone-logins'))
    return page === topPage() ? phoneLogins : undefined
  } catch {
    // They have been told.
    return undefined
  } finally {
    endWait()
  }
}

type PhoneLogins = NonNullable<Awaited<ReturnType<typeof load>>>

/** The logins that the phone itself offers. */
export const appLogin = {
  appLogin: async (keepPrompt = false): Promise<void> => (await load())?.appLogin(keepPrompt),
  otherLogin: async (): Promise<void> => (await load())?.otherLogin(),
  wxLogin: async (mode?: 'cash'): Promise<void> => (await load())?.wxLogin(mode),
  appleLogin: async (mode?: 'cash'): Promise<void> => (await load())?.appleLogin(mode),
  againLogin: async (...authorised: Parameters<PhoneLogins['againLogin']>): Promise<void> =>
    (await load())?.againLogin(...authorised),
}
