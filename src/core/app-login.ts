import { phone } from '@/kit'
import { NO_ANSWER } from './request'

/** Nobody needs a login to look around: its code comes with the first one. */
async function load() {
  try {
    return (await import('./phone-logins')).phoneLogins
  } catch {
    phone.feedback.showToast({ title: NO_ANSWER.msg })
    return undefined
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
