import type { During, Env } from './env'

/**
 * What happens by itself when its time has come: an unpaid order closes, an offer ends, a parcel counts as received.
 * Nothing waits for a timer: whoever asks the servers next finds it done, with the time at which it was due.
 */
export function createAgenda({ now }: Env, during: During) {
  const entries: { at: number; act: () => void }[] = []

  return {
    at(moment: number, act: () => void): void {
      // Clocks show whole milliseconds, and numbers of orders are made of them.
      const at = Math.ceil(moment)
      entries.splice(entries.findLastIndex((entry) => entry.at <= at) + 1, 0, { at, act })
    },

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
