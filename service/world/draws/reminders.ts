/*
 * Keeps a list in memory of who waits for which series, each pair once, until it is taken, removed
 * or forgotten.
 */
import type { Account } from '../people/accounts'
import type { Series } from './series'

/** Who wants to hear when an announced series opens. */
export function createReminders() {
  let all: { person: Account; series: Series }[] = []
  const isWanted = (person: Account, series: Series) => all.some((one) => one.person === person && one.series === series)

  return {
    get size() {
      return all.length
    },
    isWanted,
    // Asking twice adds nothing, so take() names a person once. Accounts and series are compared
    // as objects, not by id.
    add: (person: Account, series: Series): void => void (isWanted(person, series) || all.push({ person, series })),
    remove(person: Account, series: Series): void {
      all = all.filter((one) => one.person !== person || one.series !== series)
    },
    /** Whoever wanted to hear of it, for the last time. */
    take(series: Series): Account[] {
      // The names must be gathered before the next line drops them from the list.
      const waiting = all.filter((one) => one.series === series).map(({ person }) => person)
      all = all.filter((one) => one.series !== series)
      return waiting
    },
    forget(person: Account): void {
      all = all.filter((one) => one.person !== person)
    },
  }
}
