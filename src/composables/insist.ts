import { isLost } from '@/core/request'
import { expecting } from '@/kit/blank-pages'
import type { Life } from './life'

const PAUSES = [300, 900, 2700]

/** The page that waits may be blank meanwhile. */
const rest = (ms: number) => expecting(new Promise<void>((resolve) => setTimeout(resolve, ms)))

/**
 * Asks again for an answer that gets lost while the person waits for it, a few times after ever longer pauses; a refusal is an answer.
 * The question names its attempt: nothing happens twice.
 */
export async function insist<T>(life: Life, ask: () => Promise<T>): Promise<T> {
  for (const pause of PAUSES) {
    try {
      return await life.keep(ask())
    } catch (failure) {
      if (!isLost(failure)) throw failure
      await life.keep(rest(pause))
    }
  }
  return ask()
}
