import type { Account } from '../accounts'
import type { createCoupons } from '../coupons'
import type { Journal } from '../journal'
import type { Rule } from './draws'
import type { Prize } from './prizes'
import type { Series } from './series'

/** Whoever has drawn every prize of some tiers gets a reward, once. */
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

/** The prizes that a collection is made of. */
export const prizesOf = (series: Series, { tiers, pool }: Collection): Prize[] =>
  series[pool ?? 'prizes'].filter(({ tier, gift }) => !gift && tiers.includes(tier))

/** The reward, where it is a prize. */
export const rewardOf = ({ prizes }: Series, { reward }: Collection): Prize | undefined =>
  prizes.find(({ tier, gift }) => !gift && tier === reward)

/** The merchant may have taken out what a collection is made of, or its reward. */
export const isOffered = (series: Series, collection: Collection): boolean =>
  prizesOf(series, collection).length > 0 && (typeof collection.reward === 'number' || Boolean(rewardOf(series, collection)))

export function createCollections({ coupons, journal }: { coupons: ReturnType<typeof createCoupons>; journal: Journal }) {
  const drawn = new Map<string, Set<number>>()
  const paid = new Set<string>()

  /** The goods that somebody has drawn in a series. */
  function drawnBy(person: Account, series: Series): Set<number> {
    const key = `${person.id}/${series.id}`
    let goods = drawn.get(key)
    if (!goods) drawn.set(key, (goods = new Set()))
    return goods
  }

  const rule: Rule = {
    after(draw) {
      const { person, series, won } = draw
      if (!series.collections.length) return
      const own = drawnBy(person, series)
      for (const { prize } of won) own.add(prize.id)
      series.collections.forEach((collection, index) => {
        const key = `${person.id}/${series.id}/${index}`
        if (paid.has(key) || !isOffered(series, collection)) return
        if (!prizesOf(series, collection).every(({ id }) => own.has(id))) return
        paid.add(key)
        const prize = rewardOf(series, collection)
        if (prize) won.push({ prize, num: 1, reason: 'gift' })
        else coupons.give(person.id, Number(collection.reward))
        journal.note(person, 'collection', { series, collection, prize })
      })
    },
  }
  return { rule, drawnBy }
}
