import { phone } from '@/kit'
import { isRecord } from '@/kit/query'

export const SEARCHES = 'search_history'

type Searches = Record<string, string[]>

/** What people have searched for on this phone, by person. */
export const searches = {
  all(): Searches {
    const kept: unknown = phone.storage.get(SEARCHES)
    return isRecord(kept) ? kept : {}
  },
  keep: (all: Searches): void => phone.storage.set(SEARCHES, all),
  forget(person: string): void {
    const { [person]: _, ...others } = searches.all()
    searches.keep(others)
  },
}
