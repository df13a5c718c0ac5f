/*
 * Tests orders from the buyer's side, through the same endpoints that the app asks. Each test gets
 * a new shop with its own clock; buy places an order directly in the world, wait lets time pass,
 * and ask shows what the endpoints make of it. A code of 0 means that a request was accepted, 1
 * that it was refused.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EndpointName } from '../../src/domain/endpoints'
import { inYuan } from '../../src/domain/money/money'
import { openShop, type Shop } from '../test-shop'
import type { Order, Seller, Wish } from '../world/sales/order'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

let { world, time, me, ask }: Shop = openShop()
let stranger = world.accounts.all[1]
beforeEach(() => {
  ;({ world, time, me, ask } = openShop())
  // Accounts belong to the world that was just opened, so the stranger has to be taken from it
  // anew.
  stranger = world.accounts.all[1]
})

/**
 * Moving the clock alone changes no order; the agenda has to catch up with what fell due in the
 * meantime.
 */
function wait(ms: number): void {
  time.now += ms
  world.agenda.catchUp()
}

/**
 * A function, because world is replaced before each test and a fixed object would keep the old
 * shelves.
 */
const shelves = () => ({ market: world.goods.market, partner: world.goods.partner, mall: world.goods.mall })

function buy(seller: 'market' | 'partner' | 'mall', more: Partial<Wish> = {}): Order {
  // Looks for goods that a single piece can be bought of without special terms: no minimum above
  // one, no limit, no presale and no end of sale. Without such goods the test fails here or soon
  // after.
  const goods = shelves()[seller].goods.find(
    ({ least, limit, preSale, sellsFrom, sellsTo, withdrawn, stock }) =>
      least === 1 && !limit && !preSale && !withdrawn && !sellsTo && sellsFrom <= time.now && stock > 5,
  )!
  const style = goods.styles.find(({ stock }) => stock > 0)!
  const address = world.addresses.defaultOf(me.id)
  // Comes before the order, which is paid with cash from the purse unless `more` names other
  // purses.
  world.books.open(me, { cash: 1_000_000 })
  return world.sales.order(me, {
    seller: seller as Seller,
    pieces: [{ goods, style, count: 1 }],
    address,
    purses: ['cash'],
    ...more,
  })
}

/** Asks for everything about orders, as one seller's pages do. */
const pages: Record<string, { list: EndpointName; tabs: number[]; detail?: EndpointName; receive: EndpointName; key: string }> = {
  mall: { list: 'new_order.list', tabs: [1, 2, 3, 4], detail: 'new_order.detail', receive: 'order.confirm', key: 'id' },
  market: {
    list: 'vexo_shopping_market.shop_list',
    tabs: [2, 3, 4, 6],
    detail: 'vexo_shopping_market.shop_detail',
    receive: 'vexo_shopping_market.received',
    key: 'id',
  },
  partner: { list: 'jd.order_list', tabs: [1, 2, 3, 4], detail: 'jd.delivery_list', receive: 'jd.receipt', key: 'order_sn' },
}

// The three stations are the tabs after buying, after sending and after receiving. The partner's
// first two are the same, as its tab 2 holds both paid and sent orders.
test.each([
  ['mall', [2, 3, 4]],
  ['market', [3, 4, 6]],
  ['partner', [2, 2, 3]],
] as const)('an order of the %s stands in one tab at a time, and for its owner alone', async (seller, stations) => {
  const { list, tabs, detail, receive, key } = pages[seller]
  const order = buy(seller)
  const data = { [key]: key === 'id' ? order.id : order.no }
  // Asks for all tabs of the seller and looks for the order number anywhere in the answers. The
  // result is a list, so an order that stands in two tabs at once fails the test as well.
  const where = async (as = me) => {
    const answers = await Promise.all(tabs.map((status) => ask(list, { status, page: 1 }, { as })))
    return tabs.filter((_, index) => JSON.stringify(answers[index].data).includes(order.no))
  }
  expect(await where()).toEqual([stations[0]])
  // Nothing has been sent yet, so it can't be received.
  expect(await ask(receive, data)).toMatchObject({ code: 1 })
  wait(10 * MINUTE)
  expect(await where()).toEqual([stations[1]])

  expect(await where(stranger)).toEqual([])
  for (const name of [detail!, receive])
    expect(await ask(name, data, { as: stranger })).toMatchObject({ code: 1, msg: '订单不存在' })
  // Shows that the stranger's attempt was not only answered with a refusal but changed nothing.
  expect(order.state).toBe('sent')

  expect(await ask(receive, data)).toMatchObject({ code: 0 })
  expect(await where()).toEqual([stations[2]])
  // Receiving works once; the second time is refused.
  expect(await ask(receive, data)).toMatchObject({ code: 1 })
})

test('an unpaid order is cancelled once, and nothing can be done with it any more', async () => {
  // Without purses, and with payment from outside, the order stays unpaid.
  const { id } = buy('mall', { purses: [], outside: true })
  expect(await ask('new_integral.overview')).toMatchObject({ data: { prePay: 1, preDeliver: 0 } })
  const method = 'GET'
  expect((await ask('order.cancel', { id }, { method, as: stranger })).code).toBe(1)
  expect((await ask('order.cancel', { id }, { method })).code).toBe(0)
  // Both are refused now, although the owner asks.
  for (const name of ['order.cancel', 'order.confirm'] as const) expect((await ask(name, { id }, { method })).code).toBe(1)
  expect(await ask('new_integral.overview')).toMatchObject({ data: { prePay: 0 } })
})

test('orders are found by words and days', async () => {
  const early = buy('mall')
  wait(3 * DAY)
  const late = buy('mall')
  // Status 0 keeps the tabs out of it, so that words and days alone decide. The dates travel as
  // JSON text.
  const find = async (keyword: string, ...dates: string[]) => {
    const { data } = await ask('new_order.list', { status: 0, keyword, dateArr: JSON.stringify(dates), page: 1 })
    return data.map(({ id }: Order) => id)
  }
  expect(await find(late.no)).toEqual([late.id])
  expect(await find(early.lines[0].name.slice(0, 4))).toEqual([late.id, early.id])
  // As the list shows it, with its options.
  const { data: shown } = await ask('new_order.list', { status: 0, page: 1 })
  expect(await find(shown[0].detail[0].goods.name)).toEqual([late.id, early.id])
  // An empty last day leaves the end open.
  expect(await find('13800000001', '2026-10-02', '')).toEqual([late.id])
  // The same day twice covers that whole day, not just its first moment.
  expect(await find('', '2026-10-01', '2026-10-01')).toEqual([early.id])
  // Fetched in a store, it has no address.
  early.address = undefined
  // The early order must still be found by this mobile, which can't come from its address any
  // more.
  expect(await find('13800000001')).toEqual([late.id, early.id])
  expect(await find('nothing of the kind')).toEqual([])
})

test('the page of a market order tells what the deposit took from the purses, and no postage that a coupon paid', async () => {
  // Needs a presale with a deposit that is open right now.
  const goods = world.goods.market.goods.find(
    ({ preSale }) => preSale?.deposit && preSale.from <= time.now && preSale.to > time.now && preSale.worth < 9900,
  )!
  const coupon = world.coupons.of(me.id).find(({ kind }) => kind.name === '包裹免邮券')!.id
  const { id, payments } = buy('market', { pieces: [{ goods, style: goods.styles[0], count: 1 }], purses: ['beans'], coupon })
  expect(payments.map(({ part, state }) => [part, state])).toEqual([
    ['deposit', 'paid'],
    ['rest', 'open'],
  ])
  // The price does contain freight, so the '0.00' below comes from the coupon and not from goods
  // that are sent for free.
  expect(payments[0].price.freight).toBeGreaterThan(0)
  expect(await ask('vexo_shopping_market.shop_detail', { id })).toMatchObject({
    data: { balance_discount: inYuan(goods.preSale!.deposit), pay_postage: '0.00' },
  })
})
