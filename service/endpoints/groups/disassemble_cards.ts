/*
 * Joins packs, materials for advancement and goods of the shop front with the postage coupons that
 * somebody can choose from.
 */
import type { Value } from '../../../src/domain/answers'
import { localDateTime } from '../../../src/domain/dates'
import { couponTypes } from '../../../src/domain/sales/coupon'
import type { Call, Handlers } from '../../handler'
import { paymentOf } from '../../world/sales/order'
import { advancementMaterials } from '../advancement'
import { packs } from '../draws/packs'
import { frontGoods } from '../shop-front'

export const disassemble_cards = {
  ...packs,
  ...advancementMaterials,
  ...frontGoods,
  postageCoupon({ world, me, number }: Call<{ order_id: Value }>) {
    const { coupons, sales } = world
    // Without an order number nothing is looked up, and no coupon gets an exception.
    const wanted = number('order_id') && paymentOf(sales.own(me(), number('order_id')))
    // The coupon on a payment that is still open stays in the list even if isUsable turns it down.
    const own = wanted && wanted.state === 'open' ? wanted.coupon : 0
    return coupons
      .of(me().id)
      .filter((held) => held.kind.type === couponTypes.postage && (held.id === own || coupons.isUsable(held)))
      .map(({ id, kind, end }) => ({ id, name: kind.name, end_time: localDateTime(end) }))
  },
} satisfies Handlers
