import type { Span } from '../../src/domain/dates'
import { backwards } from './grouped'

/** What has happened, in order of time: a day is found without a look at all that came before it. */
export interface Timeline<T extends { at: number }> {
  add(entry: T): void
  remove(isGone: (entry: T) => boolean): void
  /** All of it, or what is of a time; the first comes first. */
  read(span?: Span): T[]
  /** The latest first, for whoever needs only a few; none that is earlier than that. */
  latest(since?: number): Generator<T>
}

export function createTimeline<T extends { at: number }>(): Timeline<T> {
  let all: T[] = []

  /** The place of the first entry that isn't earlier. */
  function placeOf(time: number): number {
    let [low, high] = [0, all.length]
    while (low < high) {
      const middle = (low + high) >>> 1
      if (all[middle].at < time) low = middle + 1
      else high = middle
    }
    return low
  }

  return {
    add(entry) {
      // Hardly anything comes later than what has happened after it.
      if (!all.length || all[all.length - 1].at <= entry.at) all.push(entry)
      else all.splice(all.findLastIndex(({ at }) => at <= entry.at) + 1, 0, entry)
    },
    remove(isGone) {
      all = all.filter((entry) => !isGone(entry))
    },
    read: ({ since = 0, until = Infinity } = {}) => all.slice(placeOf(since), placeOf(until)),
    *latest(since = 0) {
      for (const entry of backwards(all)) {
        if (entry.at < since) return
        yield entry
      }
    },
  }
}

/** A timeline for each person, or whatever else has one of its own. */
export function createTimelines<K, T extends { at: number }>() {
  const all = new Map<K, Timeline<T>>()
  return {
    of(owner: K): Timeline<T> {
      const own = all.get(owner) ?? createTimeline<T>()
      all.set(owner, own)
      return own
    },
    forget: (owner: K): void => void all.delete(owner),
  }
}
