import { DAY } from '../../../src/domain/dates'
import type { Env } from '../env'
import type { Goods } from '../goods/goods'
import type { createCoupons } from './coupons'
import type { Sales } from './index'
import type { Line } from './order'

/** So long after an order its goods can't be given back any more. */
const ON_THE_WAY = 15 * DAY

type Coupons = ReturnType<typeof createCoupons>

/** What comes with a goods that is bought now, as far as it won't have ended by then. */
export const comingWith = (coupons: Coupons, goods: Goods, now: number): NonNullable<Goods['coupons']> =>
  (goods.coupons ?? []).filter(({ id }) => coupons.isGood(id, now + ON_THE_WAY))

/** Coupons that come with goods are there once these can't be given back any more, as they were promised when the goods were paid. */
export function giveGoodsCoupons({ now }: Env, { coupons, sales }: { coupons: Coupons; sales: Sales }): void {
  const promised = new WeakMap<object, Map<Line, NonNullable<Goods['coupons']>>>()
  sales.onChange((order) => {
    if (order.state !== 'paid' || promised.has(order)) return
    promised.set(order, new Map(order.lines.map((line) => [line, comingWith(coupons, line.goods, now())])))
  })
  sales.onFinal((order) => {
    for (const [line, kinds] of promised.get(order) ?? [])
      for (const { id, count } of line.refund ? [] : kinds)
        for (let left = count * line.count; left > 0; left--) coupons.give(order.person.id, id)
    promised.delete(order)
  })
}
