/*
 * Drives the cart and order endpoints through `ask`, while `world` gives direct access to the
 * goods and carts behind them, to set up a case or check what is stored. Partner goods go through
 * the `jd` endpoints, which save a list of lines at once; mall and market goods share the
 * `vexo_shopping_market` endpoints, where one line is changed at a time. The merchant order form
 * is a second road for the latter, and must agree with the first on prices and refusals. Within a
 * test the steps build on each other, so their order matters.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import type { EndpointName } from '../../../src/domain/endpoints'
import { openShop, type Shop } from '../../test-shop'
import type { Goods } from './goods'

let { world, ask, me }: Shop = openShop()
// Assigns to the outer bindings instead of declaring new ones. Helpers such as `add` and `lines`
// in the describe block below are made once, but look up `ask` and `world` when called, so they
// reach the shop opened for the current test.
beforeEach(() => {
  ;({ world, ask, me } = openShop())
})

test('two phones keep one cart of the partner’s goods', async () => {
  // The quantities below go up to 4 and down to 1. A purchase limit, a higher minimum or a small
  // stock would alter or refuse them and hide what is tested.
  const [one, another, third] = world.goods.partner.goods.filter(({ stock, limit, least }) => stock > 50 && !limit && least === 1)
  const sku = ({ styles }: typeof one) => styles[0].id
  const add = (goods: typeof one) => ask('jd.card_car_add', { sku_id: sku(goods), sku_num: 1 })
  const cart = async () => Object.fromEntries((await ask('jd.cart_detail')).data.map((line: any) => [line.sku_id, line.sku_num]))
  // A phone sends its list of lines as it knows them, and in `changed` the styles it really
  // touched. With no `changed` argument the spread adds nothing and the field is left out
  // altogether.
  const save = (lines: [typeof one, number][], ...changed: (typeof one)[]) =>
    ask('jd.car_edit', {
      sku_info: JSON.stringify(lines.map(([goods, sku_num]) => ({ sku_id: sku(goods), sku_num }))),
      ...(changed.length && { changed: changed.map(sku).join() }),
    })
  await add(one)
  await add(another)

  // Both phones have seen these two lines. One adds a third, the other goes on with what it knows.
  await add(third)
  // Only `one` is named as changed, so it goes to 4. The third line is missing from the list, yet
  // must survive, because this phone has never seen it.
  await save(
    [
      [one, 4],
      [another, 1],
    ],
    one,
  )
  expect(await cart()).toEqual({ [sku(one)]: 4, [sku(another)]: 1, [sku(third)]: 1 })
  // Named as changed but absent from the list means taken out. The quantity 1 for `one` is stale
  // and not named, so the 4 stays.
  await save([[one, 1]], another)
  expect(await cart()).toEqual({ [sku(one)]: 4, [sku(third)]: 1 })
  // What was taken out stays out, also when the other phone still counts it.
  await save(
    [
      [one, 4],
      [another, 3],
    ],
    another,
  )
  expect(await cart()).toEqual({ [sku(one)]: 4, [sku(third)]: 1 })
  // A cart that names no change is meant as it is.
  await save([[third, 2]])
  expect(await cart()).toEqual({ [sku(third)]: 2 })
})

test('the market’s cart counts from what lies there, and holds no more than there is', async () => {
  const goods = world.goods.market.goods.find(({ styles, limit }) => styles.length === 1 && !limit)!
  goods.styles[0].stock = 3
  // Quantity and style arrive as text here. Style 0 stands for the only style, which is why the
  // goods was picked with exactly one.
  await ask('vexo_shopping_market.add', { goods_id: goods.id, num: '2', rule_id: '0' })
  const [{ id }] = (await ask('vexo_shopping_market.list', { page: 1, limit: '10' })).data.data
  const change = (type: number, num = 1) => ask('vexo_shopping_market.change', { id, type, num })
  // Starting from 2 pieces, type 1 adds one, type 2 takes one away and type 3 sets the number
  // given. Stock is 3, so the first step up succeeds and the next, to 4, is refused and leaves the
  // line at 3.
  expect((await change(1)).data).toEqual({ goods_num: 3, trouble: '' })
  expect(await change(1)).toMatchObject({ code: 1, msg: '库存不足' })
  expect((await change(2)).data).toEqual({ goods_num: 2, trouble: '' })
  expect(await change(3, 0)).toMatchObject({ code: 1 })
  await ask('vexo_shopping_market.rmOne', { ids: String(id) })
  expect(await change(1)).toMatchObject({ code: 1, msg: '该商品已不在购物车' })
  expect(world.carts.of(me.id)).toEqual([])
})

test('an order that names a line twice leaves the rest of the cart alone', async () => {
  const [one, another] = world.goods.market.goods.filter(
    ({ styles, limit, least, preSale }) => styles.length === 1 && styles[0].stock > 5 && !limit && least === 1 && !preSale,
  )
  for (const { id } of [one, another]) await ask('vexo_shopping_market.add', { goods_id: id, num: 1, rule_id: 0 })
  // New lines are put in front, so `newest` is the goods added second.
  const [newest, oldest] = world.carts.of(me.id)
  const line = { goods_id: newest.goods.id, rule_id: 0, num: 1, cart_id: newest.id }
  const address_id = world.addresses.defaultOf(me.id)!.id
  expect((await ask('vexo_shopping_market.create', { goods: [line, line], address_id })).code).toBe(204)
  expect(world.carts.of(me.id)).toEqual([oldest])
})

test('what is fetched or brought in town is ordered in the mall alone', async () => {
  const address_id = world.addresses.defaultOf(me.id)!.id
  for (const way of ['city', 'offline']) {
    const { id, styles } = world.goods.mall.goods.find(({ delivery }) => delivery === way)!
    for (const name of ['vexo_shopping_market.trail', 'vexo_shopping_market.create'] as const) {
      const answer = await ask(name, { goods: [{ goods_id: id, rule_id: styles[0].id, num: 1 }], address_id })
      expect(answer).toMatchObject({ code: 1, msg: expect.stringContaining('商城购物车') })
    }
  }
  const reduced = world.goods.mall.goods.find(({ flashSale }) => flashSale)!
  // Turns a flash sale goods into one that is fetched, to show that the sale's own order endpoint
  // refuses it as well.
  reduced.delivery = 'offline'
  expect((await ask('panicBuying.order_submit', { goods_id: reduced.id, address_id })).msg).toContain('商城购物车')
})

test('what has a price to talk about is not ordered without a word', async () => {
  const { id, styles } = world.goods.mall.goods.find(({ negotiable }) => negotiable)!
  const address_id = world.addresses.defaultOf(me.id)!.id
  const goods_list = [{ id, goods_attr_id: styles[0].id, num: 1 }]
  const orders: [EndpointName, object][] = [
    ['mch.order_submit', { form_data: JSON.stringify({ list: [{ mch_id: 0, goods_list }], address_id }) }],
    ['vexo_shopping_market.create', { goods: [{ goods_id: id, rule_id: styles[0].id, num: 1 }], address_id }],
  ]
  for (const [name, order] of orders)
    expect(await ask(name, order)).toMatchObject({ code: 1, msg: expect.stringContaining('面议') })
})

test('an order of several goods names the one whose style is not made any more', async () => {
  const [one, another] = world.goods.mall.goods.filter(
    ({ delivery, attrGroups, preSale }) => delivery === 'express' && attrGroups.length && !preSale,
  )
  // Both ids are read before the first style of `another` is dropped; afterwards `styles[0]` would
  // be a style that can still be ordered.
  const [kept, gone] = [one.styles[0].id, another.styles[0].id]
  another.styles = another.styles.slice(1)
  const msg = `${another.name}：请重新选择规格`
  const goods = [
    { goods_id: one.id, rule_id: kept, num: 1 },
    { goods_id: another.id, rule_id: gone, num: 1 },
  ]
  expect(await ask('vexo_shopping_market.trail', { goods })).toMatchObject({ code: 1, msg })
  // The same two lines under the field names of the merchant form, so that both roads have to give
  // the same message.
  const goods_list = goods.map(({ goods_id: id, rule_id: goods_attr_id, num }) => ({ id, goods_attr_id, num }))
  const form_data = JSON.stringify({ list: [{ mch_id: 0, goods_list }] })
  expect(await ask('mch.order_preview', { form_data })).toMatchObject({ code: 1, msg })
})

describe('whatever lies in a cart can be ordered, or says why not', () => {
  const add = (goods: Goods, num: number) =>
    ask('vexo_shopping_market.add', { goods_id: goods.id, num: String(num), rule_id: goods.styles[0].id })
  const lines = async () => (await ask('vexo_shopping_market.list', { page: 1, limit: '10' })).data.data
  const change = (id: number, type: number, num = 1) => ask('vexo_shopping_market.change', { id, type, num })
  const plain = ({ withdrawn, delivery, negotiable, limit, sellsFrom, sellsTo, styles }: Goods) =>
    !withdrawn && delivery === 'express' && !negotiable && !limit && sellsFrom < world.now() && !sellsTo && styles[0].stock > 20

  test('never fewer than the goods are sold in', async () => {
    const pairs = world.goods.mall.goods.find((goods) => plain(goods) && goods.least === 2)!
    await add(pairs, 1)
    const [{ id, goods_num, min_number }] = await lines()
    // One piece was asked for, but adding raises the count to the minimum: max(2, 0 + 1) = 2.
    expect([goods_num, min_number]).toEqual([2, 2])
    expect(await change(id, 2)).toMatchObject({ code: 1, msg: '该商品2件起购' })
    expect(await change(id, 3, 1)).toMatchObject({ code: 1, msg: '该商品2件起购' })
    // The merchant sells more at once from now on.
    pairs.least = 4
    expect(await lines()).toMatchObject([{ trouble: '该商品4件起购' }])
    // The line still holds 2. One more would be 3, which is below the new minimum, so a step up
    // lands on 4 directly.
    expect(await change(id, 1)).toMatchObject({ code: 0, data: { goods_num: 4, trouble: '' } })
  })

  // Each row pairs the trouble expected in the list with the change that causes it; the text also
  // names the test.
  test.each<[string, (goods: Goods) => void]>([
    ['该商品已删除或已下架', (goods) => world.goods.withdraw(goods)],
    ['库存不足', ({ styles }) => void (styles[0].stock = 1)],
    ['该商品规格已变更，请重新选择', (goods) => void (goods.styles = goods.styles.slice(1))],
    ['价格面议的商品请联系客服购买', (goods) => void (goods.negotiable = true)],
  ])('%s', async (trouble, happens) => {
    // More than one style is needed so that removing the first, which lies in the cart, still
    // leaves others to choose from.
    const [one, another] = world.goods.mall.goods.filter((goods) => plain(goods) && goods.least === 1 && goods.styles.length > 1)
    await add(another, 2)
    // Added last, `one` lies on top, so its trouble is expected in the first entry.
    await add(one, 2)
    // Comes after adding, since a goods that is withdrawn, negotiable or short of stock would be
    // refused by the cart at once.
    happens(one)
    expect(await lines()).toMatchObject([{ trouble }, { trouble: '' }])
  })
})

test('a goods costs the same wherever it is shown, put aside and ordered', async () => {
  for (const from of ['mall', 'market'] as const) {
    const goods = world.goods[from].goods.find(
      ({ memberPrice, delivery, negotiable, limit, least, preSale, styles }) =>
        memberPrice && delivery === 'express' && !negotiable && !limit && least === 1 && !preSale && styles[0].stock > 5,
    )!
    const [{ id: style }] = goods.styles
    world.carts.forget(me)
    await ask('vexo_shopping_market.add', { goods_id: goods.id, num: 1, rule_id: style })
    const [{ id: cart_id, price }] = (await ask('vexo_shopping_market.list', { page: 1, limit: '10' })).data.data
    // The listed price is in yuan and `goods.price` in cents. Being lower proves that the member
    // price applies; otherwise the comparison at the end could pass with the ordinary price
    // everywhere.
    expect(Number(price)).toBeLessThan(goods.price / 100)

    const shown = (await ask('vexo_shopping_market.detail', { id: goods.id })).data
    const trail = await ask('vexo_shopping_market.trail', { goods: [{ goods_id: goods.id, rule_id: style, num: 1, cart_id }] })
    const goods_list = [{ id: goods.id, goods_attr_id: style, num: 1, cart_id }]
    const form_data = JSON.stringify({ list: [{ mch_id: 0, goods_list }] })
    const [merchant] = (await ask('mch.order_preview', { form_data })).data.list
    // With a single piece the line's total equals the price of one, so it can be compared too.
    // Nothing is converted, so all three must match the cart's price in form as well as in amount.
    expect([shown.price, trail.data.orderList[0].price, merchant.goods_list[0].total_price]).toEqual(Array(3).fill(price))
  }
})
