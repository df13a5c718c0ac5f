/*
 * Tests the rules of createCoupons on their own, with a clock that the tests move by hand. Each
 * test starts with fresh coupons and people, and most shape a kind to their needs with hold before
 * they price, spend or share the coupon. What a coupon takes off is checked first, then its way
 * through orders, receipt and gifts.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { DAY, timeOf } from '../../../src/domain/dates'
import { couponTypes } from '../../../src/domain/sales/coupon'
import { createPeople } from '../people/people'
import { createCoupons, type CouponKind, type Line } from './coupons'

/**
 * These two are not among the accounts whose wallets are filled at the start, so a test can expect
 * a wallet to hold just what it put there.
 */
const ME = 1
const FRIEND = 2

let now: number
let coupons: ReturnType<typeof createCoupons>

beforeEach(() => {
  // The clock must be set before createCoupons, which reads it at once for fixed periods and the
  // first wallets.
  now = timeOf(2026, 10)
  const people = createPeople()
  for (const id of [ME, FRIEND, 3, 99]) people.meet({ id, mobile: `1380000000${id}`, identities: [], realName: '', cardNo: '' })
  coupons = createCoupons({ now: () => now, random: () => 0.5 }, people)
})

/** A coupon of a kind of its own in my wallet. */
function hold(kind: Partial<CouponKind>) {
  // This changes the first kind itself, and coupons refer to it: a second call within a test would
  // change the coupon of the first as well.
  Object.assign(coupons.kinds[0], { off: 0, threshold: 0, ...kind })
  return coupons.give(ME, coupons.kinds[0].id)
}

const series = (id: number, cents: number): Line => ({ cents, is: [`series/${id}`] })
const rabbit = { only: [{ ware: 'series/1' as const, name: '云朵兔' }] }
const discount = { type: couponTypes.discount, rate: 85 }
const postage = { type: couponTypes.postage, only: [{ ware: 'postage' as const, name: '运费' }] }

// A rate of 85 leaves 15 hundredths to save: 999 * 15 / 100 is 149.85, rounded down to 149. Limits
// apply before the threshold, so 1000 of series 1 misses 2000 although the whole purchase is 6000.
test.each<[what: string, kind: Partial<CouponKind>, lines: Line[], off: number]>([
  ['an amount', { off: 2000 }, [series(1, 5900)], 2000],
  ['never more than the purchase', { off: 2000 }, [series(1, 1500)], 1500],
  ['from the threshold on', { off: 2000, threshold: 9900 }, [series(1, 9900)], 2000],
  ['not below it', { off: 2000, threshold: 9900 }, [series(1, 9899)], 0],
  ['a discount, in favour of the house by the part of a cent', discount, [series(1, 999)], 149],
  ['a discount up to its cap', { ...discount, cap: 3000 }, [series(1, 100_000)], 3000],
  ['only what it is limited to', { ...discount, ...rabbit }, [series(1, 1000), series(2, 5000)], 150],
  ['whose part alone reaches the threshold', { off: 100, threshold: 2000, ...rabbit }, [series(1, 1000), series(2, 5000)], 0],
  ['the postage', postage, [{ cents: 1200, is: ['postage'] }, series(1, 5000)], 1200],
  ['no postage with an ordinary coupon', { off: 500 }, [{ cents: 1200, is: ['postage'] }], 0],
])('a coupon takes off %s', (_, kind, lines, off) => {
  expect(coupons.off(hold(kind), lines)).toBe(off)
})

test('a coupon pays for one order, until that order comes to nothing', () => {
  const { id } = hold({ off: 500 })
  const price = () => coupons.price(ME, id, [series(1, 5900)])
  expect(price()).toBe(500)
  coupons.take(ME, id, 'B1')
  expect(price).toThrow('不可用于本次购买')
  coupons.giveBack('B1')
  expect(price()).toBe(500)
  // The kind lasts 7 days and its end is exclusive, so it is refused at this very moment.
  now += 7 * DAY
  expect(price).toThrow('不可用于本次购买')
  expect(() => coupons.price(FRIEND, id, [series(1, 5900)])).toThrow('优惠券不存在')
  expect(coupons.price(ME, 0, [series(1, 5900)])).toBe(0)
})

test('an offered kind is received once by each person, while there are any', () => {
  const kind = coupons.kinds.find(({ left }) => left > 0) as CouponKind
  // The first kind with a stock has 3, so people 1 to 3 take them all.
  for (let person = 1; kind.left; person++) coupons.receive(person, kind.id)
  // Earlier receipt is checked before the stock, so person 1 hears of that even though nothing is
  // left.
  expect(() => coupons.receive(1, kind.id)).toThrow('已领取过')
  expect(() => coupons.receive(99, kind.id)).toThrow('已领完')
})

test.each([
  ['there are more then', '抽赏满减券', '您已领取过该优惠券，下月1日可再领'],
  ['it has ended by then', '开学季狂欢券', '您已领取过该优惠券'],
])('whoever has had theirs hears of the next month only where %s', (_, name, refusal) => {
  const { id } = coupons.kinds.find((kind) => kind.name === name)!
  coupons.receive(ME, id)
  // The pattern is anchored because the shorter refusal is also the beginning of the longer one.
  expect(() => coupons.receive(ME, id)).toThrow(new RegExp(`^${refusal}$`))
})

describe('a gift', () => {
  test('moves to the first friend who takes it', () => {
    const coupon = hold({ off: 500 })
    const code = coupons.share(ME, coupon.id)
    expect(() => coupons.accept(ME, code)).toThrow('自己')
    coupons.accept(FRIEND, code)
    // Taking it again with the same code returns the same coupon and records no second gift.
    coupons.accept(FRIEND, code)
    expect(coupons.gifts).toHaveLength(1)
    expect(coupons.of(ME)).toEqual([])
    expect(coupons.of(FRIEND)).toEqual([coupon])
    expect(() => coupons.accept(3, code)).toThrow('已被领取')
  })

  test('does not let its giver receive the same kind again', () => {
    const kind = coupons.kinds[1]
    // Receipt is noted apart from the wallets, so giving the coupon away doesn't clear it.
    coupons.accept(FRIEND, coupons.share(ME, coupons.receive(ME, kind.id).id))
    expect(() => coupons.receive(ME, kind.id)).toThrow('已领取过')
  })

  test('that its giver has used meanwhile is gone', () => {
    const { id } = hold({ off: 500 })
    const code = coupons.share(ME, id)
    coupons.take(ME, id, 'B1')
    // Spending leaves the code in place: the coupon is still found by it, and refused for having
    // an order.
    expect(() => coupons.accept(FRIEND, code)).toThrow('已使用')
    expect(() => coupons.share(ME, id)).toThrow('不能转赠')
  })
})
