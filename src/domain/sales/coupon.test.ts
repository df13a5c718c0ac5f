/*
 * Checks the words that coupons show in a wallet, as a gift and at a purchase, and the period and
 * rule told before receipt. Two builders lay the fields of a case over one shared base coupon and
 * build a face from it. `words` then joins that face into one line to compare.
 */
import { describe, expect, test } from 'vitest'
import { couponPeriod, couponRule, giftFace, heldFace, pickableFace, type Coupon, type CouponFace } from './coupon'

const kind = { id: 1, name: '抽赏满减券', type: 2, sub_price: '20.00', discount: '', appoint_type: 3 } as Coupon
const time = { start_time: '2026-10-01', end_time: '2026-10-08', discount_limit: '' }

/**
 * `fields` comes last, so a case can override type or threshold; the scope goes into
 * `coupon_data`, where `pickableFace` reads it.
 */
const pickable = (fields: object, scope: number, usable = true) =>
  pickableFace({ ...kind, ...time, coupon_min_price: 0, coupon_data: { name: '', appoint_type: scope }, ...fields }, usable)
const held = (coupon: object, fields: object = {}) =>
  heldFace({ id: 1, ...time, coupon_min_price: 0, ...fields, coupon: { ...kind, ...coupon } })

/**
 * Empty parts drop out, so a limit of 0.00 leaves no stray separator.
 */
const words = ({ value: { sign, figure, unit }, threshold, cap, scope }: CouponFace) =>
  [sign + figure + unit, threshold, cap, scope].filter(Boolean).join(' | ')

describe('a coupon reads', () => {
  test.each<[CouponFace, string]>([
    [pickable({ coupon_min_price: '99.00' }, 3), '￥20 | 满99元可用 | 适用范围：全场通用'],
    [pickable({ coupon_min_price: 0, discount_limit: '0.00' }, 5), '￥20 | 无门槛使用 | 适用范围：礼品卡'],
    [pickable({ coupon_min_price: 0 }, 5, false), '￥20 | 无门槛使用 | 适用范围：限品类'],
    [
      pickable({ type: '1', discount: '8.50', coupon_min_price: 1, discount_limit: 30 }, 1),
      '8.5折 | 满1元可用 | 优惠上限:￥30 | 适用范围：限品类',
    ],
    [held({}, { coupon_min_price: '0.00' }), '￥20 | 无门槛使用 | 全场通用'],
    [held({ type: 3, appoint_type: 4 }, { coupon_min_price: 9.9 }), '免邮 | 满9.9可用 | 仅限当面付活动使用'],
    [held({ type: 2, sub_price: 99999.99, appoint_type: 1 }), '￥99999.99 | 无门槛使用 | 限品类'],
  ])('%#: %o', (face, text) => expect(words(face)).toBe(text))

  // `giftFace` has to lift 50 and 5 out of `coupon_data`, since `heldFace` reads them from the top
  // level.
  test('with the threshold and cap that a gift carries inside', () => {
    const coupon_data = { ...kind, coupon_min_price: 50, discount_limit: 5 }
    const gift = giftFace({ id: 1, coupon_data, is_use: 0, isExpired: 0, nickname: '小南', ...time })
    expect(words(gift)).toBe('￥20 | 满50可用 | 优惠上限:￥5 | 全场通用')
    expect(gift.validity).toBe('2026-10-01 - 2026-10-08')
  })
})

// `couponPeriod` looks at `expire_day` first, so -1 wins over type 2; 0 days of type 1 give an
// empty text.
test.each<[Partial<Coupon>, string]>([
  [{ expire_day: -1, expire_type: '2' }, '领取后2099年12月31日过期'],
  [{ expire_day: '--' }, '领取后2099年12月31日过期'],
  [{ expire_type: '2', expire_day: 0, begin_time: '10-01', end_time: '10-08' }, '10-01 - 10-08'],
  [{ expire_type: '1', expire_day: '7' }, '领取后7天内有效'],
  [{ expire_type: '1', expire_day: 0 }, ''],
])('before it is received, %o is valid: "%s"', (fields, text) => expect(couponPeriod({ ...kind, ...fields })).toBe(text))

// The scope may come as a string: '2' has to pick the goods rule just as 2 would.
test('names everything it is limited to', () => {
  const list = [
    { id: 1, name: '毛绒玩偶' },
    { id: 2, name: '收藏卡牌' },
  ]
  expect(couponRule({ ...kind, appoint_type: 1, cat: list })).toBe('本券仅限购买毛绒玩偶、收藏卡牌分类下的商品。')
  expect(couponRule({ ...kind, appoint_type: '2', goods: list })).toBe('本券仅限购买毛绒玩偶、收藏卡牌。')
})
