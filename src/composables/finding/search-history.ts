import { reactive } from 'vue'
import { phone } from '@/kit'
import { isRecord } from '@/kit/query'
import { store } from '@/store'

const KEY = 'search_history'
const MOST = 20
const NOBODY = 'nobody'

type Histories = Record<string, string[]>

const stored = (): Histories => {
  const kept: unknown = phone.storage.get(KEY)
  return isRecord(kept) ? kept : {}
}

/** What somebody has searched for on this phone, the latest first; each person has a history of their own. */
export function useSearchHistory() {
  const owner = () => (store.state.user.accessToken ? store.state.user.info?.user_id : NOBODY)
  const history = reactive({
    kept: stored(),
    get words(): string[] {
      const words: unknown = history.kept[String(owner())]
      return Array.isArray(words) ? words : []
    },
    set words(words: string[]) {
      // The person's record may still be on its way.
      if (owner() === undefined) return
      history.kept = { ...stored(), [String(owner())]: words }
      phone.storage.set(KEY, history.kept)
    },
    add(word: string) {
      history.words = [word, ...history.words.filter((known) => known !== word)].slice(0, MOST)
    },
    clear() {
      history.words = []
    },
  })
  return history
}
