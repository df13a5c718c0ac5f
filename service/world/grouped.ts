/** Adds to what belongs together already. */
export function addTo<T, K>(groups: Map<K, T[]>, key: K, entry: T): void {
  const group = groups.get(key)
  if (group) group.push(entry)
  else groups.set(key, [entry])
}

/** What belongs together, in the order in which it came. */
export function grouped<T, K>(entries: readonly T[], key: (entry: T) => K): [K, T[]][] {
  const groups = new Map<K, T[]>()
  for (const entry of entries) addTo(groups, key(entry), entry)
  return [...groups]
}

/** What all of them come to. */
export const sum = <T>(entries: readonly T[], of: (entry: T) => number): number =>
  entries.reduce((total, entry) => total + of(entry), 0)

/** The last entry first, for whoever doesn't need all of them. */
export function* backwards<T>(entries: readonly T[]): Generator<T> {
  for (let place = entries.length - 1; place >= 0; place--) yield entries[place]
}

/** Two rows of entries as one; the latest come first in each. */
export function* merged<T>(at: (entry: T) => number, one: Iterator<T>, other: Iterator<T>): Generator<T> {
  let [left, right] = [one.next(), other.next()]
  while (!left.done || !right.done)
    if (right.done || (!left.done && at(left.value) >= at(right.value))) {
      yield left.value
      left = one.next()
    } else {
      yield right.value
      right = other.next()
    }
}

/** What the first entries give that give anything; those behind them are not looked at. */
export function firstOf<T, R>(most: number, entries: Iterable<T>, read: (entry: T) => R | false | undefined): R[] {
  const found: R[] = []
  for (const entry of entries) {
    if (found.length >= most) break
    const one = read(entry)
    if (one !== undefined && one !== false) found.push(one)
  }
  return found
}
