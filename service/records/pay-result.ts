/*
 * Sums up what was paid for an order, in money and points, and the gift that came with it.
 */
import { inYuan } from '../../src/domain/money/money'
import type { World } from '../world/index'
import type { Order } from '../world/sales/order'
import { couponRecord } from './coupons'

/** What was paid for an order, and what came with it. */
export function payResult({ purchaseGifts }: World, order: Order) {
  const gift = purchaseGifts.of(order)
  // Payments still open don't count: a paid deposit of 100 with 400 to come gives 100.
  const paid = order.payments.filter(({ state }) => state === 'paid')
  return {
    total_pay_price: inYuan(paid.reduce((sum, { price }) => sum + price.due, 0)),
    total_pay_integral: order.lines.reduce((sum, { points, count }) => sum + points * count, 0),
    send_data: gift && { send_integral_num: gift.points, send_balance: 0 },
    user_coupon_list: (gift?.coupons ?? []).map(({ kind }) => couponRecord(kind)),
    card_list: [],
  }
}
