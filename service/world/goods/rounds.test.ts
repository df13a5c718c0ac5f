/*
 * Checks that the daily renewal of releases, pre-sales and flash sales leaves the catalogues with
 * something to show, and that old and new rounds of a sale are kept apart. Each test opens a shop
 * of its own, so clocks and stocks don't mix. Where renewed goods are needed, `agenda.catchUp()`
 * follows the change of `time.now`.
 */
import { expect, test } from 'vitest'
import { DAY, MINUTE } from '../../../src/domain/dates'
import { openShop } from '../../test-shop'
import { saleAt } from './goods'

test('on every day of a year something is new, something comes, something is on sale; what was ordered ahead is sold like all else', async () => {
  const { world, time, ask } = openShop()
  const { market, mall, sale, front } = world.goods
  const ahead = market.goods.filter(({ preSale, nextPreSale }) => preSale ?? nextPreSale)
  const sold = new Set<number>()
  for (let day = 0; day < 365; day++) {
    time.now += DAY
    world.agenda.catchUp()
    const { now } = time
    expect(market.goods.some(({ released }) => released > now - 30 * DAY && released <= now)).toBe(true)
    expect(market.goods.some(({ released }) => released > now)).toBe(true)
    for (const { goods } of [mall, sale, front]) {
      expect(goods.some(({ flashSale: one }) => one && one.from <= now && one.stock && (!one.to || one.to > now))).toBe(true)
      expect(goods.some(({ flashSale: one }) => one && one.from > now)).toBe(true)
    }
    // Goods are renewed in place, so `ahead`, gathered at the start, shows their present state.
    // Each must be without a running pre-sale on at least one day.
    for (const { id, preSale } of ahead) if (!preSale) sold.add(id)
  }
  expect(sold.size).toBe(ahead.length)
  // A catalogue that is opened late is as far as one that was open all the time.
  const late = openShop()
  late.time.now = time.now
  // One call has to make up for a year of midnights: a renewal moves a flash sale by a single week
  // and sets `released` to its own day.
  late.world.agenda.catchUp()
  const times = ({ goods }: typeof market) =>
    goods.map(({ released, preSale, flashSale }) => [released, preSale, flashSale?.from])
  expect(times(late.world.goods.market)).toEqual(times(market))
  expect((await ask('vexo_shopping_market.goods', { is_new: 1, page: 1 })).data.data.length).toBeGreaterThan(0)
})

test('every flash sale that runs is in the one list that people see', async () => {
  const { world, ask } = openShop()
  const { list } = (await ask('panicBuying.list', { page: 1 })).data
  const found = new Set(list.map(({ goods_id }: { goods_id: number }) => goods_id))
  // `saleAt` leaves out what doesn't come by parcel, so the list needn't have it.
  const running = [...world.goods.mall.goods, ...world.goods.sale.goods].filter((goods) => saleAt(goods, world.now()))
  expect(running.filter(({ id }) => !found.has(id))).toEqual([])
})

test.each(['mall', 'sale'] as const)(
  'a new flash sale lets everybody buy once more, and what comes back from an old one is sold as usual: %s',
  (name) => {
    const { world, time, me } = openShop()
    const { stock, goods, agenda } = world
    // It needs an end, as a sale without one isn't renewed, and no limit of its own, so that the
    // refusal below comes from the sale.
    const one = goods[name].goods.find(
      ({ flashSale, stock: all, limit }) =>
        flashSale?.to && flashSale.from < time.now && flashSale.stock > 2 && all > 9 && !limit,
    )!
    const piece = { goods: one, style: one.styles.find((style) => style.stock > 2)!, count: 1, inSale: true }
    stock.hold('first', me.id, [piece])
    expect(() => stock.hold('again', me.id, [piece])).toThrow('每人限购1件')
    // A day past the end has a midnight in it, which renews the sale: one from 2 hours before the
    // start begins again 166 hours after it.
    time.now = one.flashSale!.to! + DAY
    agenda.catchUp()
    time.now = one.flashSale!.from + MINUTE
    const left = one.flashSale!.stock
    stock.giveBack('first')
    // The piece belonged to the round before, so the new one mustn't grow by it.
    expect(one.flashSale!.stock).toBe(left)
    stock.hold('next', me.id, [piece])
    expect(one.flashSale!.stock).toBe(left - 1)
  },
)
