/*
 * Tries what holding, taking and giving back an order do to stocks and sales, and when a hold is
 * refused. The tests share one shop and its clock, so their order matters: pieces that aren't
 * given back stay held, and a clock that isn't put back stays moved. The last test buys through
 * the shop's interface instead of holding the buyer's piece directly.
 */
import { expect, test } from 'vitest'
import { momentOf, monthStart } from '../../../src/domain/dates'
import { openShop } from '../../test-shop'

const { world, time, me, other, ask } = openShop()
const { goods, stock } = world

test('an unpaid order holds its pieces, and gives them back whole', () => {
  const [one, another] = goods.mall.goods.filter(({ limit, stock: left }) => !limit && left > 20)
  const pieces = (count: number) => [
    { goods: one, style: one.styles[0], count: 2 },
    { goods: another, style: another.styles[0], count },
  ]
  const before = [one.stock, another.stock, one.sales]
  // The first goods could be had, the second is one piece short. The whole order has to fail
  // without the first losing its 2.
  expect(() => stock.hold('too much', me.id, pieces(another.styles[0].stock + 1))).toThrow('库存不足')
  expect(one.stock).toBe(before[0])

  stock.hold('order', me.id, pieces(3))
  expect([one.stock, another.stock, one.sales]).toEqual([before[0] - 2, before[1] - 3, before[2]])
  stock.take('order')
  // Taking or giving back an order again must change nothing: 2 pieces count as 2 sales, not 4.
  stock.take('order')
  expect(one.sales).toBe(before[2] + 2)
  stock.giveBack('order')
  stock.giveBack('order')
  expect([one.stock, another.stock, one.sales]).toEqual(before)
})

test('a limit counts what somebody has ordered before', () => {
  const limited = goods.mall.goods.find(({ limit, stock: left }) => limit === 2 && left > 20)!
  // Two pieces use up the limit exactly; the next two would make 4. Another person's pieces don't
  // count, nor do those given back.
  const pieces = [{ goods: limited, style: limited.styles[0], count: 2 }]
  stock.hold('first', me.id, pieces)
  expect(() => stock.hold('second', me.id, pieces)).toThrow('每人限购2件')
  stock.hold('theirs', other.id, pieces)
  stock.giveBack('first')
  stock.hold('second', me.id, pieces)
})

test('what is limited by the month can be had again in the next one', () => {
  const limited = goods.partner.goods.find(({ limit, stock: left }) => limit === 2 && left > 20)!
  const pieces = [{ goods: limited, style: limited.styles[0], count: 2 }]
  const began = time.now
  stock.hold('this month', me.id, pieces)
  expect(() => stock.hold('more', me.id, pieces)).toThrow('每月限购2件')
  time.now = monthStart(momentOf(began), 1)
  stock.hold('next month', me.id, pieces)
  // The next test looks for a sale that is still to come, so the shared clock has to go back.
  time.now = began
})

test('a flash sale has pieces of its own, and sells only in its time', () => {
  const offer = goods.sale.goods.find(({ flashSale }) => flashSale!.from > time.now)!
  const pieces = [{ goods: offer, style: offer.styles[0], count: 1, inSale: true }]
  expect(() => stock.hold('early', me.id, pieces)).toThrow('抢购时间')
  // The first moment belongs to the sale, its end doesn't, as in `saleAt`.
  time.now = offer.flashSale!.from
  const left = offer.flashSale!.stock
  stock.hold('in time', me.id, pieces)
  expect(offer.flashSale!.stock).toBe(left - 1)
  time.now = offer.flashSale!.to!
  // This buyer has nothing from the sale yet, so only the time can be the reason.
  expect(() => stock.hold('late', other.id, pieces)).toThrow('抢购时间')
})

test('a flash sale sells the style that its price is for, and is sold out with it', async () => {
  // A dearer style must be in stock, to show that the sale doesn't fall back on it when the
  // cheapest are gone.
  const offer = goods.mall.goods.find(
    ({ flashSale, styles, price, limit }) =>
      flashSale?.stock && !limit && styles.some((style) => style.stock && style.price > price),
  )!
  // The clock still stands where the test before left it, so the sale is made to run at any time.
  Object.assign(offer.flashSale!, { from: 0, to: undefined })
  const cheap = offer.styles.filter(({ price }) => price === offer.price)
  const address_id = world.addresses.defaultOf(me.id)!.id
  const buy = () => ask('panicBuying.order_submit', { goods_id: offer.id, address_id, pay_type: 'multiple' })
  world.books.open(me, { beans: 100_000 })
  // Several styles may share the lowest price, and the sale may sell any of them that is left, so
  // all have to be held.
  const all = cheap.filter(({ stock: count }) => count).map((style) => ({ goods: offer, style, count: style.stock }))
  stock.hold('all of them', other.id, all)
  expect(await buy()).toMatchObject({ code: 1, msg: '库存不足' })
  stock.giveBack('all of them')
  const left = [offer.stock, offer.flashSale!.stock]
  expect((await buy()).code).toBe(0)
  const [{ style, price }] = world.sales.of(me)[0].lines
  expect([cheap.includes(style), price]).toEqual([true, offer.flashSale!.price])
  // A piece from the sale comes off both stocks, the goods' and the sale's own.
  expect([offer.stock, offer.flashSale!.stock]).toEqual(left.map((count) => count - 1))
})
