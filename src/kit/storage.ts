/** Synchronous storage that outlives a run. Values are anything JSON can hold. */
export interface Storage {
  /** Empty text for a key that was never written, or whose text is broken. */
  get<T = any>(key: string): T | ''
  set(key: string, value: unknown): void
  remove(key: string): void
  clear(): void
}

const MARK = 'vexo:'

/** Where the browser keeps nothing (private windows, full disks), values last for this run. */
const memory = new Map<string, string>()

const attempt = <T>(work: () => T): T | undefined => {
  try {
    return work()
  } catch {
    return undefined
  }
}

export const storage: Storage = {
  get(key) {
    const text = memory.get(key) ?? attempt(() => localStorage.getItem(MARK + key))
    if (text == null) return ''
    return attempt(() => JSON.parse(text)) ?? ''
  },
  set(key, value) {
    const text = JSON.stringify(value ?? '')
    memory.delete(key)
    if (attempt(() => (localStorage.setItem(MARK + key, text), true))) return
    memory.set(key, text)
  },
  remove(key) {
    memory.delete(key)
    attempt(() => localStorage.removeItem(MARK + key))
  },
  clear() {
    memory.clear()
    attempt(() => {
      for (const key of Object.keys(localStorage)) if (key.startsWith(MARK)) localStorage.removeItem(key)
    })
  },
}
