import { MINUTE, monthOf, monthSpan } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Books } from '../books'
import type { Env } from '../env'
import type { Journal } from '../journal'
import { isRemoved, type Account } from '../people/accounts'
import { createBelongings } from '../people/belongings'
import type { People } from '../people/people'
import { refuse } from '../refusal'

/** How long somebody looks at an application, and then until it is paid. */
const REVIEW = 2 * MINUTE
const PAYMENT = 2 * MINUTE
/** Applications in a month. */
const MOST = 3
/** Smaller losses are bad luck. In cents, as the share of the rest that comes back is. */
const LEAST = 5000
const SHARE = 0.1
/** From here on it is paid in 岚豆. */
const DEAR = 1000

export type CompensationState = 'waiting' | 'granted' | 'paid' | 'refused'

export interface Compensation {
  no: string
  person: Account
  at: number
  state: CompensationState
  /** What was lost when it was applied for, in cents. */
  loss: number
  /** Why it was refused. */
  reason: string
  purse?: 'points' | 'beans'
  /** Points, or hundredths of a 岚豆. */
  amount: number
  paidAt?: number
}

interface Parts {
  agenda: Agenda
  books: Books
  journal: Journal
  people: People
}

/** Whoever drew without luck may ask for a part of what they have lost. */
export function createCompensations({ now }: Env, { agenda, books, journal, people }: Parts) {
  /** Those of accounts that are gone count on: nobody has a loss made up for again by beginning anew. */
  const all = createBelongings<Compensation>(people)
  let lastNo = 0
  const thisMonth = (person: Account) => {
    const { since } = monthSpan(monthOf(now()))
    return all.of(person).filter(({ at }) => at >= since)
  }

  /** Those of the accounts that somebody still has. */
  const ofNow = (person: Account) => all.of(person).filter((one) => !isRemoved(one.person))

  /**
   * What the draws of a month have cost more than their prizes are worth. Each draw counts once. Luck and bad luck are a person's,
   * whichever accounts they draw with.
   */
  function lossOf(person: Account): number {
    const last = all.of(person).findLast(({ state }) => state !== 'refused')?.at ?? 0
    const since = Math.max(last + 1, monthSpan(monthOf(now())).since)
    const draws = journal.read('draw', { since }).flatMap(({ person: other, what }) => (people.isSame(person, other) ? what : []))
    return draws.reduce((sum, { paid, bonus, worth }) => sum + paid - bonus - worth, 0)
  }

  function decide(one: Compensation): void {
    if (one.loss < LEAST) {
      one.state = 'refused'
      one.reason = one.loss > 0 ? `亏损未满${LEAST / 100}元` : '本月抽赏没有亏损'
      return
    }
    const cents = Math.floor(one.loss * SHARE)
    one.state = 'granted'
    one.purse = cents < DEAR ? 'points' : 'beans'
    one.amount = cents
    agenda.at(now() + PAYMENT, () => pay(one))
  }
  function pay(one: Compensation): void {
    const { person, no, amount, purse = 'points' } = one
    books.move({ person, kind: 'compensation', title: '亏损补偿', order: no, [purse]: amount })
    one.state = 'paid'
    one.paidAt = now()
  }

  return {
    most: MOST,
    count: (person: Account): number => thisMonth(person).length,
    /** The latest first. */
    of: (person: Account): Compensation[] => ofNow(person).reverse(),

    apply(person: Account): void {
      if (thisMonth(person).length >= MOST) refuse('本月申请次数已用完')
      if (ofNow(person).some(({ state }) => state === 'waiting')) refuse('您的上一次申请正在审核，请稍后再试')
      const one: Compensation = {
        no: `BC${now()}${++lastNo}`,
        person,
        at: now(),
        state: 'waiting',
        loss: lossOf(person),
        reason: '',
        amount: 0,
      }
      all.add(person, one)
      agenda.at(now() + REVIEW, () => decide(one))
    },
  }
}
