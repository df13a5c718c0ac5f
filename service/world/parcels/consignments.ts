import { addTo } from '../grouped'
import type { Account } from '../people/accounts'
import type { Consignment } from './parcels'

/** All orders of a kind as they were made, found by both of their numbers, by their owners, and as long as they are here. */
export function createConsignments<T extends Consignment & { id: number }>() {
  const all: T[] = []
  const numbered = new Map<number | string, T>()
  const ofEach = new Map<Account, T[]>()
  const here = new Set<T>()

  return {
    all: all as readonly T[],
    of: (person: Account): readonly T[] => ofEach.get(person) ?? [],
    find: (wanted: number | string): T | undefined => numbered.get(wanted) ?? numbered.get(Number(wanted)),
    add(one: T): void {
      all.push(one)
      numbered.set(one.id, one).set(one.no, one)
      addTo(ofEach, one.person, one)
      here.add(one)
    },
    /** What isn't paid or hasn't left yet. Nothing that was sent or closed ever comes back here. */
    waiting(): T[] {
      for (const one of here) if (one.state !== 'unpaid' && one.state !== 'paid') here.delete(one)
      return [...here]
    },
  }
}
