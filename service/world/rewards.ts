import { dayStart } from '../../src/domain/dates'
import type { Books, GiftKind, Purse } from './books'
import type { Lottery } from './draws/index'
import type { Env } from './env'
import type { Journal } from './journal'
import type { Account } from './people/accounts'
import type { People } from './people/people'
import { refuse } from './refusal'
import type { createCoupons, HeldCoupon } from './sales/coupons'

/** What fills a purse, and how much in it makes one. */
const purses = { points: 1, beans: 100, cash: 100, coins: 100, experience: 100 } satisfies Record<keyof Purse, number>
const isPurse = (kind: string): kind is keyof Purse => Object.hasOwn(purses, kind)

/** Something that is given: so much of it, as people count it. */
export interface Reward {
  kind: keyof Purse | 'coupon' | 'prop' | 'draw' | 'goods'
  amount: number
  /** The kind of coupon or prop card, the prize, or the nine-grid lottery that a draw is for. */
  id?: number
}

export const points = (amount: number) => ({ kind: 'points', amount }) as const satisfies Reward
export const beans = (amount: number) => ({ kind: 'beans', amount }) as const satisfies Reward
export const experience = (amount: number) => ({ kind: 'experience', amount }) as const satisfies Reward
export const coupon = (id: number, amount = 1) => ({ kind: 'coupon', amount, id }) as const satisfies Reward
export const prop = (id: number) => ({ kind: 'prop', amount: 1, id }) as const satisfies Reward
export const goods = (id: number) => ({ kind: 'goods', amount: 1, id }) as const satisfies Reward
/** Free draws on a ring. */
export const ringDraws = (id: number, amount = 1) => ({ kind: 'draw', amount, id }) as const satisfies Reward

/** What every person can claim once, whichever account they come with. */
export interface Grant {
  /** A campaign's own name for it. */
  name: string
  /** What it was for, as it stands in the books. */
  title: string
  rewards: readonly Reward[]
  /** Anew on every day, which ends at midnight. */
  daily?: boolean
  /** Only for so many people, on every day if it is daily. */
  limit?: number
}

interface Parts {
  books: Books
  coupons: ReturnType<typeof createCoupons>
  journal: Journal
  lottery: Pick<Lottery, 'bag' | 'boxes' | 'props'>
  people: People
}

/** The one hand that campaigns, tasks and codes give with. Goods are laid into the reward bag. */
export function createRewards({ now }: Env, { books, coupons, journal, lottery, people }: Parts) {
  /** The accounts that had it. */
  const claimed = new Map<string, Set<number>>()
  const draws = new Map<string, number>()
  let given = 0

  const keyOf = ({ name, daily }: Pick<Grant, 'name' | 'daily'>) => (daily ? `${name} ${dayStart(now())}` : name)
  const isClaimed = (person: Account, grant: Pick<Grant, 'name' | 'daily'>) => people.had(person, claimed.get(keyOf(grant)))
  /** How many more people can claim it. */
  const left = (grant: Grant): number =>
    grant.limit === undefined ? Infinity : Math.max(0, grant.limit - (claimed.get(keyOf(grant))?.size ?? 0))

  const drawKey = (person: Account, activity: number) => `${person.id}/${activity}`
  const drawsOf = (person: Account, activity: number): number => draws.get(drawKey(person, activity)) ?? 0

  /** Gives everything; the coupons among it come back. */
  function give(person: Account, rewards: readonly Reward[], title: string, kind: GiftKind = 'reward'): HeldCoupon[] {
    const { bag, boxes, props } = lottery
    const pieces = (kind: Reward['kind']) =>
      rewards.filter((reward) => reward.kind === kind).flatMap(({ id = 0, amount }) => Array<number>(amount).fill(id))
    const prizes = pieces('goods').map((id) => ({ series: boxes.seriesOfPrize(id), prize: boxes.prize(id) }))
    const movement: Partial<Purse> = {}
    for (const { kind, amount } of rewards)
      if (isPurse(kind)) movement[kind] = (movement[kind] ?? 0) + Math.round(amount * purses[kind])

    books.move({ person, kind, title, order: `JL${++given}`, ...movement })
    for (const { series, prize } of prizes) bag.put({ person, series, won: [{ prize, num: 1 }], at: now() })
    for (const id of pieces('prop')) props.give(person.id, id)
    for (const id of pieces('draw')) draws.set(drawKey(person, id), drawsOf(person, id) + 1)
    return pieces('coupon').map((id) => coupons.give(person.id, id))
  }

  return {
    give,
    /** Whether somebody who gets it now can still do something with it: nothing else is offered. */
    isGood: ({ kind, id = 0 }: Reward, person?: Account): boolean => kind !== 'coupon' || coupons.isGood(id, now(), person?.id),
    isClaimed,
    left,
    /** Whether a reward that nobody has to claim is still due to somebody. */
    isDue: (person: Account, grant: Grant): boolean => people.isKnown(person) && !isClaimed(person, grant) && left(grant) > 0,

    /** Gives what can be claimed, or the part of it that was chosen; never twice. */
    claim(person: Account, grant: Grant, rewards = grant.rewards): HeldCoupon[] {
      people.check(person)
      if (isClaimed(person, grant)) refuse('您已领取过该奖励')
      if (!left(grant)) refuse('来晚了，奖励已领光')
      const received = give(person, rewards, grant.title)
      const key = keyOf(grant)
      claimed.set(key, (claimed.get(key) ?? new Set()).add(person.id))
      journal.note(person, 'claim', grant.name)
      return received
    },

    /** Everything of it came back: it can be claimed anew. */
    renounce({ id }: Account, grant: Grant): void {
      claimed.get(keyOf(grant))?.delete(id)
    },

    /** The draws in a nine-grid lottery that somebody was given and has not used yet. */
    drawsOf,
    useDraws(person: Account, activity: number, count = 1): void {
      if (drawsOf(person, activity) < count) refuse('抽奖次数不足')
      draws.set(drawKey(person, activity), drawsOf(person, activity) - count)
    },
  }
}

export type Rewards = ReturnType<typeof createRewards>
