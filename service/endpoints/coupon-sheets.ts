import type { Value } from '../../src/domain/answers'
import { couponTypes, type CouponDetail, type PickableCoupon } from '../../src/domain/sales/coupon'
import { pageOf, type Call } from '../handler'
import { couponRecord, heldFields, isDiscount, kindRecord, short } from '../records/coupons'
import type { CouponKind, HeldCoupon, Line } from '../world/sales/coupons'

const EXPIRED = 3

/** An offered kind, as the person who looks at it stands to it. */
export function kindDetail({ world, account }: Call, offered: CouponKind): CouponDetail {
  const { coupons, now } = world
  const limit = coupons.isMonthly(offered) ? '每人每月限领一张。' : '每人限领一张。'
  const kind = coupons.isOffered(offered) ? { ...offered, rule: `${limit}${offered.rule}` } : offered
  const isOver = !coupons.isGood(kind.id, now(), account?.id)
  if (!account) return kindRecord(kind, isOver ? EXPIRED : 0)
  const usable = coupons.of(account.id).find((coupon) => coupon.kind.id === kind.id && coupons.isUsable(coupon))
  const hasReceived = coupons.hasReceived(account.id, kind.id)
  if (!usable && isOver) return kindRecord(kind, EXPIRED)
  if (!hasReceived && kind.left) return kindRecord(kind, 0)
  return kindRecord(kind, usable ? 1 : hasReceived ? 4 : 0, usable)
}

const orders = new Map<string, (coupon: HeldCoupon, off: number) => number>([
  ['end_time', (coupon) => coupon.end],
  ['sub_price', (_, off) => off],
])

export interface CouponOrder {
  sort?: Value
  sort_type?: Value
}

/** In the order that the app asks for: by receipt, end or amount, "1" upwards and "-1" downwards. */
export function sorted(
  { text }: Call<CouponOrder>,
  coupons: HeldCoupon[],
  off = (coupon: HeldCoupon) => coupon.kind.off,
): HeldCoupon[] {
  const key = orders.get(text('sort_type')) ?? ((coupon) => coupon.receivedAt)
  const direction = text('sort') === '-1' ? -1 : 1
  return [...coupons].sort((one, other) => direction * (key(one, off(one)) - key(other, off(other))))
}

/** The coupons that a person could spend, split by whether they can be used for this purchase. */
export function couponsFor(call: Call<CouponOrder>, lines: Line[]) {
  const { coupons } = call.world
  const open = coupons.of(call.me().id).filter((held) => coupons.isUsable(held) && held.kind.type !== couponTypes.postage)
  const savings = new Map(open.map((held) => [held, coupons.off(held, lines)]))
  const off = (held: HeldCoupon) => savings.get(held) ?? 0
  const record = (held: HeldCoupon): PickableCoupon => {
    const { type, discount, sub_price, name, appoint_type } = couponRecord(held.kind)
    // A discount says what it saves here, so that an order can show it.
    const saved = isDiscount(held.kind) ? short(off(held)) : sub_price
    return { ...heldFields(held), type, discount, sub_price: saved, coupon_data: { name, appoint_type } }
  }
  const usable = open.filter((held) => off(held) > 0)
  const unusable = open.filter((held) => !off(held))
  return { usable: sorted(call, usable, off), unusable: sorted(call, unusable), record }
}

/** The same, page by page, as the coupon sheets ask for it. */
export function couponPages(call: Call<CouponOrder & { page?: Value }>, lines: Line[]) {
  const { usable, unusable, record } = couponsFor(call, lines)
  const page = call.number('page', 1)
  return {
    coupon_list_can_use: pageOf(usable, page).rows.map(record),
    coupon_list_cannot_use: pageOf(unusable, page).rows.map(record),
    coupon_list_can_use_count: usable.length,
    coupon_list_cannot_use_count: unusable.length,
  }
}
