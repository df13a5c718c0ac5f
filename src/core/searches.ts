import { phone } from '@/kit'
import { isRecord } from '@/kit/query'

export const SEARCHES = 'search_history'

type Searches = Record<string, string[]>

/** What people have searched for on this phone, by person; where a place has searches of its own, as "10001/desk". */
export const searches = {
  all(): Searches {
    const kept: unknown = phone.storage.get(SEARCHES)
    return isRecord(kept) ? kept : {}
  },
  keep: (all: Searches): void => phone.storage.set(SEARCHES, all),
  forget(person: string): void {
    const others = Object.entries(searches.all()).filter(([name]) => name.split('/')[0] !== person)
    searches.keep(Object.fromEntries(others))
  },
}
