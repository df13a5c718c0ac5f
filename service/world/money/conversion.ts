import { CENTS_OF_A_POINT } from '../../../src/domain/money/purse'
import type { Books } from '../books'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'

/** Everybody may do it so often. */
const TIMES = 1

/**
 * All points of a person become cash, once. Offered to those who are here when it is opened, and to nobody who comes later; nor for
 * more points than they have then: these are worth more as cash than they cost, and anybody could bring theirs.
 */
export function createConversion({ accounts, books, people }: { accounts: readonly Account[]; books: Books; people: People }) {
  /** With the points that they had. */
  let invited = new Map<Account, number>()
  const done = new Set<number>()
  const used = (person: Account): number => (people.had(person, done) ? TIMES : 0)
  const pointsOf = (person: Account): number => Math.min(person.purse.points, invited.get(person) ?? 0)

  return {
    /** Offers it to everybody who is here now. */
    open: () => void (invited = new Map(accounts.map((person) => [person, person.purse.points]))),
    /** How often somebody can convert, and has; and how many of their points. */
    stateOf: (person: Account) => ({
      isOffered: invited.has(person),
      times: TIMES,
      used: used(person),
      points: pointsOf(person),
    }),
    /** Gives the cents that come out; `agree` hears of the points that go in. */
    convert(person: Account, agree: (points: number) => void): number {
      const points = pointsOf(person)
      if (!invited.has(person)) refuse('活动已结束')
      if (used(person) >= TIMES) refuse('您已兑换过，不能再次兑换')
      if (!points) refuse('您没有可转换的积分')
      agree(points)
      const cash = points * CENTS_OF_A_POINT
      books.move({ person, kind: 'conversion', title: '积分转换余额', points: -points, cash })
      done.add(person.id)
      return cash
    },
  }
}
