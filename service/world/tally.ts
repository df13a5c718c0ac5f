import type { Env } from './env'

/** When things happened under a name, for as long as it matters. */
export function createTally({ now }: Env, matters: number) {
  /** The name that was used last stands last. */
  const times = new Map<string, number[]>()
  const of = (name: string): number[] => (times.get(name) ?? []).filter((at) => now() - at < matters)

  return {
    of,
    clear: (name: string): void => void times.delete(name),
    add(name: string): void {
      const known = of(name)
      times.delete(name)
      times.set(name, [...known, now()])
      for (const [old, all] of times) {
        if (now() - (all.at(-1) ?? 0) < matters) break
        times.delete(old)
      }
    },
  }
}
