import type { Env } from '../env'
import type { Journal } from '../journal'
import type { Account, createAccounts } from '../people/accounts'
import type { People } from '../people/people'
import type { createCoupons } from '../sales/coupons'
import type { Bag, Piece } from './bag'
import type { Boxes } from './boxes'
import type { Rule } from './draws'
import type { Prize } from './prizes'
import type { Series } from './series'

/** Whoever has every prize of some tiers gets a reward, once. */
export interface Collection {
  tiers: string[]
  /** Out of the presents of a duel instead of the series' own prizes. */
  pool?: 'winners' | 'losers'
  /** A kind of coupon by its number, or a prize of this tier. */
  reward: number | string
}

export interface Gathered {
  series: Series
  collection: Collection
  /** What it brought, unless that was a coupon. */
  prize?: Prize
}

/** The prizes that a collection is made of. They stay the same while the merchant changes the pools: fewer would bring its reward for nothing. */
export const prizesOf = ({ first }: Series, { tiers, pool }: Collection): Prize[] =>
  first[pool ?? 'prizes'].filter(({ tier, gift }) => !gift && tiers.includes(tier))

/** The reward, where it is a prize. */
export const rewardOf = ({ first }: Series, { reward }: Collection): Prize | undefined =>
  first.prizes.find(({ tier, gift }) => !gift && tier === reward)

interface Parts {
  accounts: ReturnType<typeof createAccounts>
  bag: Bag
  boxes: Pick<Boxes, 'hold'>
  coupons: ReturnType<typeof createCoupons>
  journal: Journal
  people: People
}

export function createCollections({ now }: Env, { accounts, bag, boxes, coupons, journal, people }: Parts) {
  /** By person and series: how many pieces of each goods they have drawn and not given away. */
  const drawn = new Map<string, Map<number, number>>()
  const listeners = new Set<(person: Account, done: Gathered) => void>()
  /** The accounts that have had their reward. */
  const paid = new Map<Collection, Set<number>>()

  /** Whether its reward can still be used: a coupon may have ended. */
  const isGood = ({ reward }: Collection, person?: Account): boolean =>
    typeof reward !== 'number' || coupons.isGood(reward, now(), person?.id)

  /** Whether somebody can complete it: the merchant may have taken out what they don't have yet. */
  function isOffered(series: Series, collection: Collection, person?: Account): boolean {
    const own = person && gathered(person, series, collection)
    const { pool } = collection
    const canBeHad = (prize: Prize) => (pool ? series[pool].some(({ id }) => id === prize.id) : boxes.hold(series, prize))
    return isGood(collection, person) && prizesOf(series, collection).every((prize) => own?.has(prize.id) || canBeHad(prize))
  }

  function count(owner: number, series: Series, goods: number, pieces: number): void {
    const key = `${owner}/${series.id}`
    const own = drawn.get(key) ?? new Map<number, number>()
    drawn.set(key, own.set(goods, (own.get(goods) ?? 0) + pieces))
  }
  bag.onGivenAway(({ owner, series, prize, draw, formerOwners }) => {
    if (draw && !formerOwners && series.collections.length) count(owner, series, prize.id, -1)
  })

  /**
   * The goods of a series that count for somebody: what lies in their bag, and what they have drawn and not given away. With what
   * a friend has had the reward for, nobody gets it once more.
   */
  function gathered(person: Account, series: Series, collection: Collection): Set<number> {
    const own = [...(drawn.get(`${person.id}/${series.id}`) ?? [])].filter(([, pieces]) => pieces > 0)
    const isNew = ({ formerOwners = [] }: Piece) => !formerOwners.some((id) => people.had({ id }, paid.get(collection)))
    const held = bag.piles(person.id, series.id).filter((pile) => pile.some(isNew))
    return new Set([...own.map(([goods]) => goods), ...held.map(([{ prize }]) => prize.id)])
  }

  /** Pays what somebody has completed. Prizes among the rewards are still to be put into their bag. */
  function complete(person: Account, series: Series): Gathered[] {
    return series.collections.flatMap((collection) => {
      const had = paid.get(collection) ?? new Set()
      if (people.had(person, had) || !isGood(collection, person)) return []
      const own = gathered(person, series, collection)
      if (!prizesOf(series, collection).every(({ id }) => own.has(id))) return []
      paid.set(collection, had.add(person.id))
      const prize = rewardOf(series, collection)
      if (!prize) coupons.give(person.id, Number(collection.reward))
      const done = { series, collection, prize }
      journal.note(person, 'collection', done)
      return done
    })
  }

  const rule: Rule = {
    after({ person, series, won }) {
      if (!series.collections.length) return
      for (const { prize, num } of won) count(person.id, series, prize.id, num)
      for (const { prize } of complete(person, series)) if (prize) won.push({ prize, num: 1, reason: 'gift' })
    },
  }
  bag.onArrival((owner, arrived) => {
    const person = accounts.byId(owner)
    if (!person) return
    for (const series of arrived) {
      const done = complete(person, series)
      const won = done.flatMap(({ prize }) => (prize ? [{ prize, num: 1 }] : []))
      if (won.length) bag.put({ person, series, won, at: now() })
      for (const one of done) for (const tell of listeners) tell(person, one)
    }
  })
  return {
    rule,
    gathered,
    isOffered,
    /** Hears of what was completed without a draw, whose result would show the reward. */
    onCompleted: (listener: (person: Account, done: Gathered) => void): void => void listeners.add(listener),
  }
}
