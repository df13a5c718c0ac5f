import { expecting } from '@/kit/blank-pages'
import { isLost } from './request'

const PAUSES = [300, 900, 2700]

/** The page that waits may be blank meanwhile. */
const rest = (ms: number) => expecting(new Promise<void>((resolve) => setTimeout(resolve, ms)))

/**
 * Asks again for an answer that gets lost while the person waits for it, a few times after ever longer pauses; a refusal is an answer.
 * The question names its attempt: nothing happens twice. `keep` ends it with a page, as a life does.
 */
export async function insist<T>(
  ask: () => Promise<T>,
  keep: <Value>(promise: Promise<Value>) => Promise<Value> = (promise) => promise,
): Promise<T> {
  for (const pause of PAUSES) {
    try {
      return await keep(ask())
    } catch (failure) {
      if (!isLost(failure)) throw failure
      await keep(rest(pause))
    }
  }
  return ask()
}
