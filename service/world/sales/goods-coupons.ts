import { DAY } from '../../../src/domain/dates'
import type { Goods } from '../goods/goods'
import type { createCoupons } from './coupons'
import type { Sales } from './index'

/** So long after an order its goods can't be given back any more. */
const ON_THE_WAY = 15 * DAY

type Coupons = ReturnType<typeof createCoupons>

/** What comes with a goods that is bought now, as far as it won't have ended by then. */
export const comingWith = (coupons: Coupons, goods: Goods, now: number): NonNullable<Goods['coupons']> =>
  (goods.coupons ?? []).filter(({ id }) => coupons.isGood(id, now + ON_THE_WAY))

/** Coupons that come with goods are there once these can't be given back any more, as they were promised when the goods were ordered. */
export function giveGoodsCoupons({ coupons, sales }: { coupons: Coupons; sales: Sales }): void {
  sales.onFinal(({ person, lines, paidAt }) => {
    if (paidAt === undefined) return
    for (const line of lines)
      for (const { id, count } of line.refund ? [] : line.coupons)
        for (let left = count * line.count; left > 0; left--) coupons.give(person.id, id)
  })
}
