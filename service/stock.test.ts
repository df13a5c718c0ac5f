/*
 * Checks how pieces are held, sold and given back, on one shop that the tests of this file share.
 * What one test leaves held, or does to `time.now`, is still so in the next, so their order
 * matters and the first two look for goods with more than 20 pieces.
 */
import { expect, test } from 'vitest'
import { openShop } from './test-shop'

const { world, time, me, other } = openShop()
const { goods, stock } = world

test('an unpaid order holds its pieces, and gives them back whole', () => {
  const [one, another] = goods.mall.goods.filter(({ limit, stock: left }) => !limit && left > 20)
  const pieces = (count: number) => [
    { goods: one, style: one.styles[0], count: 2 },
    { goods: another, style: another.styles[0], count },
  ]
  const before = [one.stock, another.stock, one.sales]
  // One piece too many of the second style must leave the first untouched too: a hold takes all
  // its pieces or none.
  expect(() => stock.hold('too much', me.id, pieces(another.styles[0].stock + 1))).toThrow('库存不足')
  expect(one.stock).toBe(before[0])

  stock.hold('order', me.id, pieces(3))
  expect([one.stock, another.stock, one.sales]).toEqual([before[0] - 2, before[1] - 3, before[2]])
  stock.take('order')
  // Repeating it counts once: sales rise by 2, not by 4.
  stock.take('order')
  expect(one.sales).toBe(before[2] + 2)
  stock.giveBack('order')
  stock.giveBack('order')
  expect([one.stock, another.stock, one.sales]).toEqual(before)
})

test('a limit counts what somebody has ordered before', () => {
  const limited = goods.mall.goods.find(({ limit, stock: left }) => limit === 2 && left > 20)!
  const pieces = [{ goods: limited, style: limited.styles[0], count: 2 }]
  stock.hold('first', me.id, pieces)
  expect(() => stock.hold('second', me.id, pieces)).toThrow('每人限购2件')
  stock.hold('theirs', other.id, pieces)
  // Gives the limit back as well: 2 held and 2 more would be 4.
  stock.giveBack('first')
  stock.hold('second', me.id, pieces)
})

test('a flash sale has pieces of its own, and sells only in its time', () => {
  const offer = goods.sale.goods.find(({ flashSale }) => flashSale!.from > time.now)!
  const pieces = [{ goods: offer, style: offer.styles[0], count: 1, inSale: true }]
  expect(() => stock.hold('early', me.id, pieces)).toThrow('抢购时间')
  time.now = offer.flashSale!.from
  const left = offer.flashSale!.stock
  stock.hold('in time', me.id, pieces)
  expect(offer.flashSale!.stock).toBe(left - 1)
  // `from` is already in time, `to` is already too late.
  time.now = offer.flashSale!.to!
  expect(() => stock.hold('late', other.id, pieces)).toThrow('抢购时间')
})
