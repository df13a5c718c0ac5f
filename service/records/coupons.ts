import {
  couponScopes,
  couponTypes,
  type Coupon,
  type CouponDetail,
  type PickableCoupon,
  type UserCoupon,
} from '../../src/domain/coupon'
import { localDateTime } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money'
import { pageOf, type Call } from '../handler'
import type { CouponKind, HeldCoupon, Line } from '../world/sales/coupons'

/** "20" for 2000 cents, "0.50" for 50. */
const short = (cents: number) => inYuan(cents).replace(/\.00$/, '')

/** Every type but amounts and postage. */
const isDiscount = ({ type }: CouponKind) => type !== couponTypes.amount && type !== couponTypes.postage

const named = ({ scope, only }: CouponKind, wanted: number) =>
  scope === wanted ? only.map(({ ware, name }) => ({ id: Number(ware.split('/')[1]), name })) : []

export const couponRecord = (kind: CouponKind): Coupon => ({
  id: kind.id,
  name: kind.name,
  type: kind.type,
  sub_price: short(kind.off),
  discount: isDiscount(kind) ? kind.rate / 10 : '',
  discount_limit: kind.cap ? short(kind.cap) : '',
  min_price: short(kind.threshold),
  appoint_type: kind.scope,
  cat: named(kind, couponScopes.categories),
  goods: named(kind, couponScopes.goods),
  expire_type: kind.period ? '2' : '1',
  expire_day: kind.period ? '' : String(kind.days),
  begin_time: kind.period ? localDateTime(kind.period.begin) : '',
  end_time: kind.period ? localDateTime(kind.period.end) : '',
  rule: kind.rule,
})

const heldFields = ({ id, kind, start, end, receivedAt }: HeldCoupon) => ({
  id,
  coupon_min_price: short(kind.threshold),
  discount_limit: kind.cap ? short(kind.cap) : '',
  start_time: localDateTime(start),
  end_time: localDateTime(end),
  created_at: localDateTime(receivedAt),
})

export const userCouponRecord = (held: HeldCoupon): UserCoupon => ({ ...heldFields(held), coupon: couponRecord(held.kind) })

/** 1 usable, 2 used, 3 expired. */
export const statusOf = (held: HeldCoupon, now: number): number => (held.order ? 2 : now >= held.end ? 3 : 1)

const detail = (kind: CouponKind, status: number, held?: HeldCoupon): CouponDetail => ({
  ...couponRecord(kind),
  status,
  page_url: kind.page,
  user_coupon_id: held?.id,
  app_share_pic: '/img/banner/coupon.png',
})

/** Whoever has it is told until when they can use it. */
export function heldDetail(held: HeldCoupon, now: number): CouponDetail {
  const record = detail(held.kind, statusOf(held, now), held)
  if (held.kind.days < 0) return record
  return { ...record, expire_type: '2', begin_time: localDateTime(held.start), end_time: localDateTime(held.end) }
}

/** An offered kind, as the person who looks at it stands to it. */
export function kindDetail({ world, account }: Call, kind: CouponKind): CouponDetail {
  if (!account) return detail(kind, 0)
  const { coupons } = world
  const usable = coupons.of(account.id).find((coupon) => coupon.kind === kind && coupons.isUsable(coupon))
  const hasReceived = coupons.hasReceived(account.id, kind.id)
  if (!hasReceived && kind.left) return detail(kind, 0)
  return detail(kind, usable ? 1 : hasReceived ? 4 : 0, usable)
}

const orders = new Map<string, (coupon: HeldCoupon, off: number) => number>([
  ['end_time', (coupon) => coupon.end],
  ['sub_price', (_, off) => off],
])

/** In the order that the app asks for: by receipt, end or amount, "1" upwards and "-1" downwards. */
export function sorted({ text }: Call, coupons: HeldCoupon[], off = (coupon: HeldCoupon) => coupon.kind.off): HeldCoupon[] {
  const key = orders.get(text('sort_type')) ?? ((coupon) => coupon.receivedAt)
  const direction = text('sort') === '-1' ? -1 : 1
  return [...coupons].sort((one, other) => direction * (key(one, off(one)) - key(other, off(other))))
}

/** The coupons that a person could spend, split by whether they can be used for this purchase. */
export function couponsFor(call: Call, lines: Line[]) {
  const { coupons } = call.world
  const off = (coupon: HeldCoupon) => coupons.off(coupon, lines)
  const open = coupons.of(call.me().id).filter((held) => coupons.isUsable(held) && held.kind.type !== couponTypes.postage)
  const record = (held: HeldCoupon): PickableCoupon => {
    const { type, discount, sub_price, name, appoint_type } = couponRecord(held.kind)
    // A discount says what it saves here, so that an order can show it.
    const saved = isDiscount(held.kind) ? short(off(held)) : sub_price
    return { ...heldFields(held), type, discount, sub_price: saved, coupon_data: { name, appoint_type } }
  }
  const usable = open.filter((held) => off(held) > 0)
  const unusable = open.filter((held) => !usable.includes(held))
  return { usable: sorted(call, usable, off).map(record), unusable: sorted(call, unusable).map(record) }
}

/** The same, page by page, as the coupon sheets ask for it. */
export function couponPages(call: Call, lines: Line[]) {
  const { usable, unusable } = couponsFor(call, lines)
  const page = call.number('page', 1)
  return {
    coupon_list_can_use: pageOf(usable, page).rows,
    coupon_list_cannot_use: pageOf(unusable, page).rows,
    coupon_list_can_use_count: usable.length,
    coupon_list_cannot_use_count: unusable.length,
  }
}

/** The coupon that a series gives out before it is on sale. */
export const releaseCoupon = ({ id, name, off, threshold, cap, left, release }: CouponKind) => ({
  is_coupon: 1,
  coupon_id: id,
  coupon_name: name,
  coupon_time: localDateTime(release?.from ?? 0),
  coupon_num: left,
  sub_price: inYuan(off),
  coupon_min_price: short(threshold),
  discount_limit: cap ? short(cap) : '',
})
