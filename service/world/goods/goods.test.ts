/*
 * Checks goods mostly through the requests that buyers make, and compares the answers with the
 * objects in the world behind them. Tests reach into that world to pick a goods in the right
 * state, empty its stock or move the clock, and then ask again. Since such changes last, a new
 * shop is opened before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { goodsSorts, sortDirections } from '../../../src/domain/goods/goods'
import { openShop, type Shop } from '../../test-shop'
import { waresOf } from '../sales/coupons'

/**
 * In milliseconds, as the test clock counts.
 */
const HOUR = 3_600_000
let { world, time, me, other, ask }: Shop = openShop()

beforeEach(() => {
  ;({ world, time, me, other, ask } = openShop())
})

const detail = async (id: number, as = me) => (await ask('goods.detail', { id }, { as })).data.goods

test('a goods has the stock of its styles, and a price from its cheapest one', async () => {
  const goods = await detail(5001)
  expect(goods.goods_num).toBe(goods.attr.reduce((sum: number, { stock }: { stock: number }) => sum + stock, 0))
  expect(goods.price_min).toBe(goods.price)
  // The request reads these same objects, so emptying them here shows up in the next answer.
  world.goods.byId(5001)!.styles.forEach((style) => (style.stock = 0))
  expect((await detail(5001)).goods_num).toBe(0)
  // Numbers start at 5001 in the lowest catalogue, so 1 belongs to no goods.
  expect(await ask('goods.detail', { id: 1 })).toMatchObject({ code: 1, msg: '该商品已删除或已下架' })
})

test('a flash sale is announced, runs and goes', async () => {
  // It needs a sale that has an end and has not begun, so that all three phases can be reached by
  // moving the clock forwards.
  const goods = world.goods.mall.goods.find(({ flashSale }) => flashSale?.to && flashSale.from > time.now)!
  const sale = async () => (await detail(goods.id)).plugin_extra.flash_sale
  expect(await sale()).toMatchObject({ time_status: 1 })
  time.now = goods.flashSale!.from
  expect(await sale()).toMatchObject({ time_status: 2 })
  // The start belongs to the sale but the end doesn't: at exactly this moment it is already gone.
  time.now = goods.flashSale!.to!
  expect(await sale()).toBeNull()
})

test('favourites belong to one person, wherever they were marked, and a reminder is set once, before the sale', async () => {
  await ask('user.favorite_add', { goods_id: 5001 })
  expect((await detail(5001)).favorite).toBe(true)
  expect((await detail(5001, other)).favorite).toBe(false)
  // The goods is from the mall, yet the market's requests find it too, because favourites are kept
  // per person and not per catalogue.
  expect((await ask('vexo_shopping_market.check', { goods_id: 5001 })).data).toBe(true)
  expect((await ask('vexo_shopping_market.collected_list')).data.data[0]).toMatchObject({ goods_id: 5001 })
  await ask('user.favorite_remove', { goods_id: 5001 })
  expect((await detail(5001)).favorite).toBe(false)

  const coming = world.goods.mall.goods.find(({ sellsFrom }) => sellsFrom > time.now)!
  await ask('goods.remind', { goods_id: coming.id })
  await ask('goods.remind', { goods_id: coming.id })
  // Asking twice leaves one entry. HOUR / 12 is 300,000 ms, the five minutes by which a reminder
  // precedes the sale.
  expect(world.goods.reminders).toEqual([{ userId: me.id, goodsId: coming.id, at: coming.sellsFrom - HOUR / 12 }])
  // At the very moment of opening it is already too late, since the refusal covers sellsFrom <=
  // now.
  time.now = coming.sellsFrom
  expect(await ask('goods.remind', { goods_id: coming.id })).toMatchObject({ code: 1 })
})

test('a deposit is about a fifth of the price, and counts twice', () => {
  const ahead = [...world.goods.mall.goods, ...world.goods.market.goods].filter(({ preSale }) => preSale?.deposit)
  // Without this the loop could pass by having nothing to check.
  expect(ahead.length).toBeGreaterThan(0)
  for (const { price, preSale } of ahead) {
    // One digit of precision lets the share differ from 0.2 by less than 0.05, which leaves room
    // for rounded deposits.
    expect(preSale!.deposit / price).toBeCloseTo(0.2, 1)
    expect(preSale!.worth).toBe(2 * preSale!.deposit)
  }
})

test('the list keeps to a price band, a coupon and an order', async () => {
  const list = async (query: object) => (await ask('default.goods_list', query)).data.list
  const prices = (rows: { price_content: string }[]) => rows.map(({ price_content }) => Number(price_content.slice(1)))
  // The first character of each price text is cut off before it becomes a number; rows whose text
  // gives 0 or no number are dropped.
  const rising = prices(
    await list({ min_price: '100', max_price: '150', sort: goodsSorts.price, sort_type: sortDirections.rising }),
  ).filter(Boolean)
  expect(rising.length).toBeGreaterThan(1)
  // Sorting a copy matters: sort works in place, and the list would otherwise be compared with
  // itself.
  expect(rising).toEqual([...rising].sort((one, another) => one - another))
  expect(rising.every((price) => price >= 100 && price <= 150)).toBe(true)

  const limited = world.coupons.kinds.find(({ only }) => only.some(({ ware }) => ware.startsWith('category/')))!
  const covered = await list({ coupon_id: limited.id })
  const wares = limited.only.map(({ ware }) => ware)
  // One shared entry is enough, as a goods can lie in several categories while the coupon names
  // only some.
  const isCovered = ({ id }: { id: number }) => waresOf(world.goods.byId(id)!).some((ware) => wares.includes(ware))
  expect(covered.length).toBeGreaterThan(1)
  expect(covered.every(isCovered)).toBe(true)
})

test('recommendations leave out the goods itself and what is sold out', async () => {
  const { list } = (await ask('goods.new_recommend', { goods_id: 5001, type: 'goods' })).data
  expect(list).toHaveLength(10)
  expect(list.map(({ id }: { id: number }) => id)).not.toContain(5001)
  expect(list.every(({ goods_stock }: { goods_stock: number }) => goods_stock > 0)).toBe(true)
})

test('a goods looks the same in every shop, as the character that it names', () => {
  const covers = new Map<string, string>()
  // The partner's catalogue is left out because it has wares and brands of its own; these six draw
  // on the same ones.
  const { mall, market, points, limited, front, sale } = world.goods
  for (const { name, brand, cover } of [mall, market, points, limited, front, sale].flatMap(({ goods }) => goods)) {
    // The first goods of a name sets the cover that later ones must match, in whichever catalogue
    // they lie.
    if (!covers.has(name)) covers.set(name, cover)
    expect(cover, name).toBe(covers.get(name))
    expect(cover).toContain(brand)
  }
})
