type Amount = number | string | null

/** A kind of coupon, as the servers offer it. */
export interface Coupon {
  id: number
  name: string
  /** 2 amount off, 3 free postage, every other a discount. */
  type: number | string
  /** 8.5 means that 85 % are paid. */
  discount: Amount
  sub_price: Amount
  /** The most that a discount takes off. */
  discount_limit: Amount
  min_price: Amount
  /** 1 categories, 2 goods, 3 whole shop, 4 face-to-face payments, 5 gift cards. */
  appoint_type: number | string
  cat: { id: number; name: string }[]
  goods: { id: number; name: string }[]
  /** 1: valid for `expire_day` days from receipt; 2: from `begin_time` to `end_time`. */
  expire_type: number | string
  /** -1 and "--" never expire. */
  expire_day: number | string
  begin_time: string
  end_time: string
  is_receive?: number | string
  rule: string
}

/** One coupon with all that can be done with it. */
export interface CouponDetail extends Coupon {
  /** 0 can be received, 1 held and usable, 2 used, 3 expired, 4 already received. */
  status: number
  /** Where it can be used. */
  page_url: string
  /** The person's own copy. */
  user_coupon_id: number | undefined
  app_share_pic: string
}

/** By its status: why it can no longer be received or used. */
export const couponEndings: Record<number, string> = { 2: '已使用', 3: '已过期', 4: '已领取' }

interface Held {
  id: number
  coupon_min_price: Amount
  discount_limit: Amount
  start_time: string
  end_time: string
}

/** A coupon in somebody's wallet. */
export interface UserCoupon extends Held {
  coupon: Coupon
}

/** In the order of the tabs of a wallet; the servers list what was given away by these numbers, too. */
export const couponTabs = [
  { id: 1, name: '未用' },
  { id: 2, name: '已用' },
  { id: 3, name: '过期' },
  { id: 4, name: '已赠' },
  { id: 5, name: '获赠' },
]

/** The same coupon where a purchase asks for one. */
export interface PickableCoupon extends Held {
  type: number | string
  discount: Amount
  /** What it takes off this purchase. */
  sub_price: Amount
  coupon_data: { name: string; appoint_type: number | string }
  checked?: boolean
}

/** A coupon that one person gave to another. */
export interface CouponGift {
  id: number
  coupon_data: Coupon & { coupon_min_price: Amount }
  is_use: number
  /** 0 while it is valid. */
  isExpired: number
  start_time: string
  end_time: string
  /** The other person. */
  nickname: string
}

/** A coupon that a message is about. */
export interface EndingCoupon {
  id: number
  start_time: string
  end_time: string
  couponInfo: Coupon
}

/** What pays for the postage of a shipment. */
export interface PostageCoupon {
  id: number
  name: string
  end_time: string
}

export const couponTypes = { discount: 1, amount: 2, postage: 3, discountToGive: 5 } as const
export const couponScopes = { categories: 1, goods: 2, everything: 3, faceToFace: 4, giftCards: 5 } as const

/** What a coupon is worth: a figure with a small sign before or after it. */
export interface CouponValue {
  sign: string
  figure: string
  unit: string
}

/** The words on a coupon card. */
export interface CouponFace {
  value: CouponValue
  name: string
  threshold?: string
  cap?: string
  validity: string
  scope: string
}

/** "10.00" reads 10; what is no number stays as it came. */
const plainAmount = (amount?: Amount): string =>
  Number.isFinite(Number(amount || NaN)) ? String(Number(amount)) : String(amount ?? '')

export function couponValue({ type, discount, sub_price }: Pick<Coupon, 'type'> & Partial<Coupon>): CouponValue {
  if (Number(type) === couponTypes.postage) return { sign: '', figure: '免邮', unit: '' }
  return Number(type) === couponTypes.amount
    ? { sign: '￥', figure: plainAmount(sub_price), unit: '' }
    : { sign: '', figure: plainAmount(discount), unit: '折' }
}

export const couponThreshold = (amount?: Amount, unit = ''): string =>
  Number(amount) > 0 ? `满${plainAmount(amount)}${unit}可用` : '无门槛使用'

export const couponCap = (limit?: Amount): string => (limit && Number(limit) !== 0 ? `优惠上限:￥${plainAmount(limit)}` : '')

/** What never expires is told with this day. */
export const LAST_DAY = '2099年12月31日'

export const neverExpires = (days: Coupon['expire_day']): boolean => String(days) === '-1' || days === '--'

const names = (list?: Coupon['cat'] | null) => (list ?? []).map(({ name }) => name).join('、')

/** Where a coupon applies, in full. */
export function couponRule({ appoint_type, cat, goods }: Coupon): string {
  const rules: Record<number, string> = {
    [couponScopes.categories]: `本券仅限购买${names(cat)}分类下的商品。`,
    [couponScopes.goods]: `本券仅限购买${names(goods)}。`,
    [couponScopes.everything]: '本券全场通用。',
    [couponScopes.faceToFace]: '本券仅限当面付活动使用。',
    [couponScopes.giftCards]: '本券仅限礼品卡使用。',
  }
  return rules[Number(appoint_type)] ?? ''
}

/** How long a coupon is valid, told before it is received. */
export function couponPeriod({ expire_type, expire_day, begin_time, end_time }: Coupon): string {
  if (neverExpires(expire_day)) return `领取后${LAST_DAY}过期`
  if (Number(expire_type) === 2) return `${begin_time} - ${end_time}`
  return Number(expire_day) > 0 ? `领取后${expire_day}天内有效` : ''
}

const heldScopes: Record<number, string> = {
  [couponScopes.everything]: '全场通用',
  [couponScopes.faceToFace]: '仅限当面付活动使用',
  [couponScopes.giftCards]: '仅限礼品卡使用',
}

/** Where a coupon applies, in a few words or by name. */
export const couponReach = ({ appoint_type, cat, goods }: Coupon): string =>
  heldScopes[Number(appoint_type)] ?? names(Number(appoint_type) === couponScopes.categories ? cat : goods)

const between = ({ start_time = '', end_time = '' }: Partial<Held>) => `${start_time} - ${end_time}`

/** A coupon in a wallet. */
export const heldFace = (held: UserCoupon): CouponFace => ({
  value: couponValue(held.coupon),
  name: held.coupon.name,
  threshold: couponThreshold(held.coupon_min_price),
  cap: couponCap(held.discount_limit),
  validity: between(held),
  scope: heldScopes[Number(held.coupon.appoint_type)] ?? '限品类',
})

/** Where a coupon that is offered applies, by name. */
function offerScope({ appoint_type, cat, goods }: Coupon): string {
  const scope = Number(appoint_type)
  if (scope === couponScopes.categories) return `适用分类：${names(cat)}`
  return scope === couponScopes.goods ? `适用商品：${names(goods)}` : `适用范围：${heldScopes[scope] ?? '限品类'}`
}

/** A coupon that everybody can receive. Free postage has no figure. */
export const offerFace = (coupon: Coupon): CouponFace => ({
  ...awardFace(coupon),
  value: {
    ...(Number(coupon.type) === couponTypes.postage ? { sign: '', figure: '', unit: '' } : couponValue(coupon)),
    sign: '',
  },
  scope: offerScope(coupon),
})

/** A coupon that can be received towards a goods. */
export const goodsFace = (coupon: Coupon): CouponFace => ({
  ...awardFace(coupon),
  validity: couponPeriod(coupon),
  scope: couponRule(coupon),
})

/** A coupon that a message is about, since it ends soon. */
export const endingFace = ({ couponInfo, start_time, end_time }: EndingCoupon): CouponFace => ({
  ...awardFace(couponInfo),
  validity: `${start_time} -- ${end_time}`,
  scope: '',
})

/** A coupon to which a friend has led somebody. */
export const sharedFace = (coupon: Coupon): CouponFace => ({
  value: { ...couponValue(coupon), sign: '', unit: '' },
  name: coupon.name,
  threshold: couponThreshold(coupon.min_price).replace('满', '满￥'),
  validity: `有效期：${sharedValidity(coupon)}`,
  scope: heldScopes[Number(coupon.appoint_type)] ?? '限品类',
})

function sharedValidity({ expire_type, expire_day, begin_time, end_time }: Coupon): string {
  if (Number(expire_type) !== 1) return `${begin_time} - ${end_time}`
  return neverExpires(expire_day) ? `领取后${LAST_DAY}过期` : `领取后${expire_day}天有效`
}

/** A coupon that can be won. */
export const awardFace = (coupon: Coupon): CouponFace => ({
  value: couponValue(coupon),
  name: coupon.name,
  threshold: couponThreshold(coupon.min_price),
  cap: couponCap(coupon.discount_limit),
  validity:
    Number(coupon.expire_type) === 2
      ? `有效日期: ${coupon.begin_time} - ${coupon.end_time}`
      : `领取后${neverExpires(coupon.expire_day) ? LAST_DAY : `${coupon.expire_day}天`}过期`,
  scope: heldScopes[Number(coupon.appoint_type)] ?? '限品类',
})

export const giftFace = (gift: CouponGift): CouponFace =>
  heldFace({
    ...gift,
    coupon: gift.coupon_data,
    coupon_min_price: gift.coupon_data.coupon_min_price,
    discount_limit: gift.coupon_data.discount_limit,
  })

/** A coupon that is offered for a purchase, or shown as not usable for it. */
export function pickableFace(coupon: PickableCoupon, usable: boolean): CouponFace {
  const scope = Number(coupon.coupon_data?.appoint_type)
  const limited = usable && scope === couponScopes.giftCards ? '礼品卡' : '限品类'
  return {
    value: couponValue(coupon),
    name: coupon.coupon_data?.name ?? '',
    threshold: couponThreshold(coupon.coupon_min_price, '元'),
    cap: couponCap(coupon.discount_limit),
    validity: `有效日期：${coupon.start_time ?? ''}-${coupon.end_time ?? ''}`,
    scope: `适用范围：${scope === couponScopes.everything ? '全场通用' : limited}`,
  }
}

export const postageFace = ({ name, end_time }: PostageCoupon): CouponFace => ({
  value: { sign: '', figure: '免邮券', unit: '' },
  name,
  validity: `有效日期截止：${end_time}`,
  scope: '适用范围：全场通用',
})
