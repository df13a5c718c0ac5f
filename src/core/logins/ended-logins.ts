import { api } from '@/core/asking/api'
import { insist } from '@/core/asking/insist'
import { request } from '@/core/asking/request'
import { phone } from '@/kit'

/** Logins that are over on this phone, while the servers don't know it yet. */
export const ENDED_LOGINS = 'ended_logins'

const read = (): string[] => {
  const kept: unknown = phone.storage.get(ENDED_LOGINS)
  return Array.isArray(kept) ? kept : []
}

export const endedLogins = {
  keep: (token: string): void => phone.storage.set(ENDED_LOGINS, [...read(), token]),
  /** Tells the servers; what gets lost is told when there is a network again, or the app is opened. */
  async tell(): Promise<void> {
    for (const as of read()) {
      const isTold = await insist(() => request({ url: api.passport.logout, method: 'POST', as })).then(
        () => true,
        () => false,
      )
      if (!isTold) return
      phone.storage.set(
        ENDED_LOGINS,
        read().filter((token) => token !== as),
      )
    }
  },
}
