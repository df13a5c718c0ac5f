import type { Goods } from '../goods/goods'
import type { Parcels } from '../parcels/parcels'
import type { createCoupons } from './coupons'
import type { Sales } from './index'
import type { Line } from './order'

/** Coupons that come with goods are there once these are received, as they were promised when the goods were paid. */
export function giveGoodsCoupons(world: { coupons: ReturnType<typeof createCoupons>; parcels: Parcels; sales: Sales }): void {
  const promised = new WeakMap<object, Map<Line, NonNullable<Goods['coupons']>>>()
  world.sales.onChange((order) => {
    if (order.state !== 'paid' || promised.has(order)) return
    const lines = order.lines.filter(({ goods }) => goods.coupons?.length)
    if (lines.length) promised.set(order, new Map(lines.map((line) => [line, line.goods.coupons ?? []])))
  })
  world.parcels.onReceived((order) => {
    for (const [line, coupons] of promised.get(order) ?? [])
      for (const { id, count } of line.refund ? [] : coupons)
        for (let left = count * line.count; left > 0; left--) world.coupons.give(order.person.id, id)
    promised.delete(order)
  })
}
