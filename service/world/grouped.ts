/** What belongs together, in the order in which it came. */
export function grouped<T, K>(entries: readonly T[], key: (entry: T) => K): [K, T[]][] {
  const groups = new Map<K, T[]>()
  for (const entry of entries) {
    const group = groups.get(key(entry))
    if (group) group.push(entry)
    else groups.set(key(entry), [entry])
  }
  return [...groups]
}
