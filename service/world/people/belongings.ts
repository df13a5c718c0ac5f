import { addTo } from '../grouped'
import type { Account } from './accounts'
import type { People } from './people'

type Owner = Pick<Account, 'id'>

/** What people have, found by whose it is: no answer goes through what everybody else has. The first comes first. */
export function createBelongings<T>({ accountsOf }: Pick<People, 'accountsOf'>) {
  const ofEach = new Map<number, { place: number; entry: T }[]>()
  let count = 0
  const entriesOf = (id: number) => ofEach.get(id) ?? []

  return {
    add: ({ id }: Owner, entry: T): void => addTo(ofEach, id, { place: count++, entry }),
    /** Whichever account they come with. */
    of: (person: Owner): T[] =>
      accountsOf(person)
        .flatMap(entriesOf)
        .sort((one, other) => one.place - other.place)
        .map(({ entry }) => entry),
    /** What came with this very account. */
    ofAccount: ({ id }: Owner): T[] => entriesOf(id).map(({ entry }) => entry),
  }
}
