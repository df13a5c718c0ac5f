/** Things in the order in which somebody last had to do with them, the newest first; each stands there once. */
export interface Recent<T> {
  readonly all: { item: T; at: number }[]
  has(item: T): boolean
  add(item: T, at?: number): void
  remove(item: T): void
  clear(): void
}

export function createRecent<T>(now: () => number, most = Infinity): Recent<T> {
  const times = new Map<T, number>()
  return {
    get all() {
      return [...times].map(([item, at]) => ({ item, at })).reverse()
    },
    has: (item) => times.has(item),
    add(item, at = now()) {
      times.delete(item)
      times.set(item, at)
      if (times.size > most) times.delete(times.keys().next().value as T)
    },
    remove: (item) => void times.delete(item),
    clear: () => times.clear(),
  }
}
