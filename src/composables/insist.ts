import type { Life } from './life'

const PAUSES = [300, 900, 2700]

/** Asks again for an answer that gets lost, after ever longer pauses. The question names its attempt: nothing happens twice. */
export async function insist<T>(life: Life, ask: () => Promise<T>): Promise<T> {
  for (const pause of PAUSES) {
    try {
      return await life.keep(ask())
    } catch {
      await new Promise<void>((resolve) => life.after(pause, resolve))
    }
  }
  return ask()
}
