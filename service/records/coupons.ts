/*
 * Turns kinds of coupons, and the coupons that people hold, into records for the pages.
 * couponRecord describes the kind and is the base of the others; heldFields adds what belongs to
 * one holder, and kindRecord a status and a page. Amounts are kept in cents and become text in
 * yuan here.
 */
import { localDateTime } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import { couponScopes, couponTypes, type Coupon, type CouponDetail, type UserCoupon } from '../../src/domain/sales/coupon'
import type { CouponKind, HeldCoupon } from '../world/sales/coupons'

/** "20" for 2000 cents, "0.50" for 50. */
export const short = (cents: number) => inYuan(cents).replace(/\.00$/, '')

/** Every type but amounts and postage. */
export const isDiscount = ({ type }: CouponKind) => type !== couponTypes.amount && type !== couponTypes.postage

/**
 * Fills the list that fits the coupon's scope and leaves the other empty. The id is what follows
 * the slash of a ware: "a/12" gives 12.
 */
const named = ({ scope, only }: CouponKind, wanted: number) =>
  scope === wanted ? only.map(({ ware, name }) => ({ id: Number(ware.split('/')[1]), name })) : []

/**
 * A kind has either a fixed period, type "2" with its begin and end, or a number of days, type
 * "1"; the fields of the other stay empty. A rate of 85 goes out as 8.5, and a cap of 0 as no
 * limit.
 */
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

/**
 * This id is that of the held coupon; the kind has its own, which userCouponRecord puts under
 * coupon.
 */
export const heldFields = ({ id, kind, start, end, receivedAt }: HeldCoupon) => ({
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

/**
 * The status comes from the caller, because a kind that nobody holds yet has no dates to derive it
 * from. Without a held coupon user_coupon_id is undefined.
 */
export const kindRecord = (kind: CouponKind, status: number, held?: HeldCoupon): CouponDetail => ({
  ...couponRecord(kind),
  status,
  page_url: kind.page,
  user_coupon_id: held?.id,
  app_share_pic: '/img/banner/coupon.png',
})

/** Whoever has it is told until when they can use it. */
export function heldDetail(held: HeldCoupon, now: number): CouponDetail {
  const record = kindRecord(held.kind, statusOf(held, now), held)
  if (held.kind.days < 0) return record
  // The holder's own dates replace those of the kind, so they have to follow the spread: a coupon
  // for 7 days turns from type "1" into "2", with a begin and an end.
  return { ...record, expire_type: '2', begin_time: localDateTime(held.start), end_time: localDateTime(held.end) }
}

/** The coupon that a series gives out before it is on sale. */
export const releaseCoupon = (kind: CouponKind, isReceived: boolean) => {
  const { id, name, off, threshold, cap, left, release } = kind
  // Taken from the common record, so that the rule for discounts stays in one place.
  const { type, discount } = couponRecord(kind)
  // Here sub_price keeps its decimals, "20.00" for 2000 cents, while coupon_min_price is shortened
  // to "20".
  return {
    is_coupon: 1,
    is_receive: isReceived ? 1 : 0,
    coupon_id: id,
    coupon_name: name,
    coupon_type: type,
    coupon_discount: discount,
    coupon_time: localDateTime(release?.from ?? 0),
    coupon_num: left,
    sub_price: inYuan(off),
    coupon_min_price: short(threshold),
    discount_limit: cap ? short(cap) : '',
  }
}
