import { dayStart, momentOf, monthStart } from '../../src/domain/dates'
import type { During, Env } from './env'

/** Something that is to happen. */
export interface Appointment {
  /** It doesn't happen any more. */
  cancel(): void
}

/**
 * What happens by itself when its time has come: an unpaid order closes, an offer ends, a parcel counts as received.
 * Nothing waits for a timer: whoever asks the servers next finds it done, with the time at which it was due.
 */
export function createAgenda({ now }: Env, during: During) {
  /** In order of time. */
  const entries: { at: number; act: () => void }[] = []

  function at(moment: number, act: () => void): Appointment {
    // Clocks show whole milliseconds, and numbers of orders are made of them.
    const entry = { at: Math.ceil(moment), act }
    let [low, high] = [0, entries.length]
    while (low < high) {
      const middle = (low + high) >>> 1
      if (entries[middle].at <= entry.at) low = middle + 1
      else high = middle
    }
    entries.splice(low, 0, entry)
    return {
      cancel() {
        const place = entries.indexOf(entry)
        if (place >= 0) entries.splice(place, 1)
      },
    }
  }

  function again(next: () => number, act: () => void): void {
    at(next(), () => {
      // Whatever becomes of it now, it comes again.
      again(next, act)
      act()
    })
  }

  return {
    at,
    /** At every midnight from the next one on. */
    daily: (act: () => void): void => again(() => dayStart(now(), 1), act),
    /** When each month begins, from the next one on. */
    monthly: (act: () => void): void => again(() => monthStart(momentOf(now()), 1), act),

    /** Brings the world up to the present. */
    catchUp(): void {
      while (entries.length && entries[0].at <= now()) {
        const { at, act } = entries.shift()!
        try {
          during({ now: () => at }, act)
        } catch (error) {
          // Whoever happens to ask next has nothing to do with it.
          console.error(error)
        }
      }
    },
  }
}

export type Agenda = ReturnType<typeof createAgenda>
