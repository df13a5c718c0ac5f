import { reactive } from 'vue'
import { searches } from '@/core/searches'
import { store } from '@/store'

const MOST = 20
const NOBODY = 'nobody'

/** What somebody has searched for on this phone, the latest first; each person has a history of their own, and for some `place`s another. */
export function useSearchHistory(place = '') {
  const owner = () => (store.state.user.accessToken ? store.state.user.info?.user_id : NOBODY)
  const name = () => `${owner()}${place}`
  const history = reactive({
    kept: searches.all(),
    get words(): string[] {
      const words: unknown = history.kept[name()]
      return Array.isArray(words) ? words : []
    },
    set words(words: string[]) {
      // The person's record may still be on its way.
      if (owner() === undefined) return
      history.kept = { ...searches.all(), [name()]: words }
      searches.keep(history.kept)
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
