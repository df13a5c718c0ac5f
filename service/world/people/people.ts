import { askForPhone } from '../refusal'
import { sealed } from '../secrets'
import type { Account } from './accounts'

interface Person {
  /** Numbers of all accounts that they have or had. */
  accounts: Set<number>
  /** What they have shown of themselves. */
  marks: Set<string>
  /** This person has shown a phone number. Nobody has many of them; of WeChat and Apple accounts there is no end, and any name can be typed. */
  isKnown: boolean
}

type Known = Pick<Account, 'id'>

/**
 * Who is who. A person is not an account: all that share a phone number, an identity card, a WeChat or an Apple account are one
 * person, also those that are gone. Whatever is given once keeps the numbers of the accounts that had it, and asks here.
 */
export function createPeople() {
  const byAccount = new Map<number, Person>()
  const byMark = new Map<string, Person>()
  /** The phone numbers that accounts have now. */
  const numbers = new Map<number, string>()
  const of = ({ id }: Known) => byAccount.get(id)

  /** Whichever they come with. */
  const accountsOf = (person: Known): readonly number[] => [...(of(person)?.accounts ?? [person.id])]
  const isSame = (one: Known, other: Known): boolean => one.id === other.id || Boolean(of(one)?.accounts.has(other.id))
  /** Whether any account of this person is among those that had something. */
  const had = (person: Known, accounts: ReadonlySet<number> = new Set()): boolean =>
    accountsOf(person).some((id) => accounts.has(id))
  const isKnown = (person: Known): boolean => of(person)?.isKnown ?? false

  /** What belongs to each person, whichever accounts it came with, in the order of their first entries. */
  function ofEach<T extends { person: Known }>(entries: readonly T[]): T[][] {
    const found = new Map<Person | number, T[]>()
    for (const entry of entries) {
      const owner = of(entry.person) ?? entry.person.id
      const own = found.get(owner)
      if (own) own.push(entry)
      else found.set(owner, [entry])
    }
    return [...found.values()]
  }

  /** Numbers change hands: one that somebody has given up goes over to whoever is known already. Nobody begins anew with it. */
  function handOn(number: string, to: Known): void {
    const owner = byMark.get(number)
    if (!owner || owner === of(to) || !isKnown(to)) return
    if ([...numbers].some(([id, held]) => held === number && id !== to.id)) return
    owner.marks.delete(number)
    byMark.delete(number)
  }

  return {
    accountsOf,
    isSame,
    had,
    isKnown,
    /** Nobody who was here before, under whichever account. */
    isNew: (person: Known): boolean => of(person)?.accounts.size === 1,
    ofEach,
    /** One entry for each person, the first that is theirs. */
    firstOfEach: <T extends { person: Known }>(entries: readonly T[]): T[] => ofEach(entries).map(([first]) => first),
    /** What is given for nothing is for those who have shown who they are. */
    check: (person: Known): void => void (isKnown(person) || askForPhone()),

    /** Call it whenever an account is made, or shows something new of its owner. Nothing of it is ever forgotten, and nothing readable kept. */
    meet({
      id,
      mobile,
      identities,
      realName,
      cardNo,
    }: Pick<Account, 'id' | 'mobile' | 'identities' | 'realName' | 'cardNo'>): void {
      const proofs = [mobile && `mobile ${mobile}`, cardNo && `card ${cardNo} ${realName}`, ...identities]
      const marks = new Set(proofs.filter(Boolean).map(sealed))
      const number = sealed(`mobile ${mobile}`)
      handOn(number, { id })
      numbers.set(id, number)
      const shown: Person = { accounts: new Set([id]), marks, isKnown: Boolean(mobile) }
      const before = new Set([byAccount.get(id), ...[...marks].map((mark) => byMark.get(mark))])
      for (const person of before) {
        if (!person) continue
        for (const account of person.accounts) shown.accounts.add(account)
        for (const mark of person.marks) shown.marks.add(mark)
        shown.isKnown ||= person.isKnown
      }
      for (const account of shown.accounts) byAccount.set(account, shown)
      for (const mark of shown.marks) byMark.set(mark, shown)
    },
    /** The number of an account that goes is free. */
    part: ({ id }: Known): void => void numbers.delete(id),
  }
}

export type People = ReturnType<typeof createPeople>
