import type { Goods } from '../goods/goods'
import type { createCoupons } from './coupons'
import type { Sales } from './index'
import type { Line } from './order'

/** Coupons that come with goods are there once these can't be given back any more, as they were promised when the goods were paid. */
export function giveGoodsCoupons({ coupons, sales }: { coupons: ReturnType<typeof createCoupons>; sales: Sales }): void {
  const promised = new WeakMap<object, Map<Line, NonNullable<Goods['coupons']>>>()
  sales.onChange((order) => {
    if (order.state !== 'paid' || promised.has(order)) return
    const lines = order.lines.filter(({ goods }) => goods.coupons?.length)
    if (lines.length) promised.set(order, new Map(lines.map((line) => [line, line.goods.coupons ?? []])))
  })
  sales.onFinal((order) => {
    for (const [line, kinds] of promised.get(order) ?? [])
      for (const { id, count } of line.refund ? [] : kinds)
        for (let left = count * line.count; left > 0; left--) coupons.give(order.person.id, id)
    promised.delete(order)
  })
}
