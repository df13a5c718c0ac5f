/** Synchronous storage that outlives a run. Values are anything JSON can hold. */
export interface Storage {
  /** Empty text for a key that was never written, or whose text is broken. */
  get<T = any>(key: string): T | ''
  set(key: string, value: unknown): void
  remove(key: string): void
  /** Empties it, but for these keys. */
  clear(kept?: readonly string[]): void
  /** Under these keys each window has its own values, which end with it. */
  keepByWindow(keys: readonly string[]): void
  /** Told when another window has changed what stands there. */
  onChangeElsewhere(key: string, listener: () => void): void
}

const MARK = 'vexo:'

/** Where the browser keeps nothing (private windows, full disks), values last for this run. */
const memory = new Map<string, string>()

/** The keys whose values are not for other windows. */
const byWindow = new Set<string>()
const placeOf = (key: string) => (byWindow.has(key) ? sessionStorage : localStorage)

const attempt = <T>(work: () => T): T | undefined => {
  try {
    return work()
  } catch {
    return undefined
  }
}

export const storage: Storage = {
  get(key) {
    const text = memory.get(key) ?? attempt(() => placeOf(key).getItem(MARK + key))
    if (text == null) return ''
    return attempt(() => JSON.parse(text)) ?? ''
  },
  set(key, value) {
    const text = JSON.stringify(value ?? '')
    memory.delete(key)
    if (attempt(() => (placeOf(key).setItem(MARK + key, text), true))) return
    memory.set(key, text)
  },
  remove(key) {
    memory.delete(key)
    attempt(() => placeOf(key).removeItem(MARK + key))
  },
  clear(kept = []) {
    const stored = attempt(() => [localStorage, sessionStorage].flatMap(Object.keys)) ?? []
    const own = stored.filter((key) => key.startsWith(MARK)).map((key) => key.slice(MARK.length))
    for (const key of [...memory.keys(), ...own]) if (!kept.includes(key)) storage.remove(key)
  },
  keepByWindow: (keys) => keys.forEach((key) => byWindow.add(key)),
  onChangeElsewhere(key, listener) {
    addEventListener('storage', (event) => {
      if (event.key === null || event.key === MARK + key) listener()
    })
  },
}
