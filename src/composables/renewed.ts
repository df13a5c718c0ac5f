import { useLife } from './life'

/**
 * Work that may have to begin anew before it ends, such as finding a price. Whoever waits for it waits for its last run;
 * earlier runs ask `isCurrent()` after every wait, and leave things alone when they aren't.
 */
export function useRenewed() {
  const life = useLife()
  let runs = 0
  let current: Promise<void> = Promise.resolve()

  const untilLast = (mine: number): Promise<void> | undefined => (mine === runs ? undefined : current)
  return {
    run(work: (isCurrent: () => boolean) => Promise<unknown>): Promise<void> {
      const mine = ++runs
      current = life.keep(work(() => mine === runs)).then(() => untilLast(mine))
      return current
    },
    /** Waits for what is under way. */
    ended: (): Promise<void> => current,
  }
}
