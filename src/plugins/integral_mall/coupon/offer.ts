/*
 * Turns the servers' two kinds of offer, coupons and prop cards, into one shape that a page can
 * show without knowing the difference. `ofCoupon` and `ofPropCard` choose the purse, the matching
 * price and the notes. The small helpers above them word the validity and size the large figure.
 */
import { is, type Flag } from '@/domain/flags'
import { payTypes, type PointsCoupon, type PointsPurse } from '@/domain/goods/points-mall'
import { couponReach, couponThreshold, couponTypes, LAST_DAY, neverExpires, type Coupon } from '@/domain/sales/coupon'

type Amount = number | string

export interface CouponOfferDetail extends PointsCoupon {
  /** One of `payTypes`. */
  pay_type: Flag
}

export interface PropCardDetail {
  title: string
  price: Amount
  integral_num: Amount
  /** 1: never expires. */
  expire_type: Flag
  begin_time: string
  end_time: string
  remark: string
  /** So many are left. */
  not_get_num: Flag
}

/** What is exchanged here, whether it is a coupon or a prop card. */
export interface Exchangeable {
  isProp: boolean
  /** Nobody can have it any more. */
  isGone: boolean
  title: string
  /** The large figure of a coupon, in px, and what stands around it. */
  value?: { sign: string; figure: string; unit: string; size: number }
  terms: string[]
  purse: PointsPurse
  price: Amount
  notes: { name: string; text: string }[]
}

const FOR_EVER = `兑换后${LAST_DAY}过期`
const FULL_SIZE = 44
/** A long figure is written smaller. */
const sizes: [above: number, size: number][] = [
  [99_999, 22],
  [9999, 26],
  [999, 32],
  [99, 36],
]
/**
 * The first limit exceeded wins, so `sizes` must run from the largest down. 1500 passes 99,999 and
 * 9999 and gets 32, while 999 is not above 999 and gets 36. Up to 99, or if it is no number, the
 * figure keeps 44.
 */
const sizeOf = (figure: Amount) => sizes.find(([above]) => Number(figure) > above)?.[1] ?? FULL_SIZE

/**
 * Type 2 has fixed dates. Otherwise the time counts from the exchange: an `expire_day` of 7 gives
 * 兑换后7天, unless the value stands for no expiry.
 */
function couponValidity({ expire_type, expire_day, begin_time, end_time }: Coupon): string {
  if (Number(expire_type) === 2) return `${begin_time}-${end_time}`
  return neverExpires(expire_day) ? FOR_EVER : `兑换后${expire_day}天`
}

/**
 * Only an amount of money shrinks with its length. Whatever is neither an amount nor free postage
 * is shown as a discount.
 */
function valueOf({ type, sub_price, discount }: Coupon): Exchangeable['value'] {
  if (Number(type) === couponTypes.amount)
    return { sign: '￥', figure: String(sub_price), unit: '', size: sizeOf(sub_price ?? 0) }
  if (Number(type) === couponTypes.postage) return { sign: '', figure: '免邮', unit: '', size: FULL_SIZE }
  return { sign: '', figure: String(discount), unit: '折', size: FULL_SIZE }
}

export function ofCoupon({ coupon, pay_type, price, integral_num, not_get_num }: CouponOfferDetail): Exchangeable {
  // The purse also picks the price: `price` for beans, `integral_num` for points. The two must
  // change together, or the figure would be in the wrong currency.
  const purse = is(pay_type, payTypes.beans) ? 'beans' : 'points'
  // A limit of 0, '0' or none means no cap, and the terms then hold the threshold alone.
  const cap = Number(coupon.discount_limit) ? [`优惠上限:￥${coupon.discount_limit}`] : []
  return {
    isProp: false,
    isGone: Number(not_get_num) === 0,
    title: coupon.name,
    value: valueOf(coupon),
    terms: [couponThreshold(coupon.min_price, '元'), ...cap],
    purse,
    price: purse === 'beans' ? price : integral_num,
    notes: [
      { name: '优惠券有效期：', text: couponValidity(coupon) },
      { name: '适用范围：', text: couponReach(coupon) },
      { name: '使用说明：', text: coupon.rule ?? '' },
    ],
  }
}

export function ofPropCard({
  title,
  price,
  integral_num,
  expire_type,
  begin_time,
  end_time,
  remark,
  not_get_num,
}: PropCardDetail): Exchangeable {
  // A prop card names no way to pay, so a price above 0 means beans. With '0.00' it costs
  // `integral_num` points.
  const costsBeans = Number(price) > 0
  // A period needs both ends; if one is missing the text stays empty.
  const period = begin_time && end_time ? `${begin_time}-${end_time}` : ''
  return {
    isProp: true,
    isGone: Number(not_get_num) === 0,
    title: title ?? '',
    terms: [],
    purse: costsBeans ? 'beans' : 'points',
    price: costsBeans ? price : integral_num,
    notes: [
      { name: '道具卡有效期：', text: is(expire_type) ? FOR_EVER : period },
      { name: '使用说明：', text: remark ?? '' },
    ],
  }
}
