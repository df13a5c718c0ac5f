/*
 * Follows buyers through orders, claims and refunds, and reads the letters they get on the way.
 * Nothing happens by itself here: `wait` moves the shop's clock and then has the agenda do what
 * has fallen due. Most tests look only at the newest letter, so each check must come before the
 * next event that writes one. The links are checked along with the words, since they differ by
 * seller and by kind of news.
 */
import { beforeEach, expect, test } from 'vitest'
import { localDate } from '../../src/domain/dates'
import { buy, buyEarlier } from '../../tests/buy'
import { openShop, type Shop } from '../test-shop'
import { stores } from '../world/parcels/places'
import type { ClaimKind } from '../world/sales/claims'
import type { Order } from '../world/sales/order'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

let shop: Shop
beforeEach(() => {
  shop = openShop()
  buyEarlier(shop.world)
})

/**
 * The clock moves first, so that `catchUp` sees the new time. `wait(0)` does only what is due at
 * this very moment.
 */
const wait = (time: number) => {
  shop.time.now += time
  shop.world.agenda.catchUp()
}
const letters = () => shop.world.messages.of(shop.me, 2)
/**
 * Letters come newest first.
 */
const latest = () => letters()[0]

/**
 * Asks for all lines unless told otherwise, and waits two minutes, by which time the shop has
 * answered.
 */
function claim(order: Order, kind: ClaimKind, lines = order.lines) {
  const made = shop.world.claims.ask(order, lines, { kind, reason: '不合适' })
  wait(2 * MINUTE)
  return made
}

test('whoever is to send goods back hears until when, and what became of it', () => {
  const { claims } = shop.world
  const order = buy(shop.world)
  wait(20 * MINUTE)
  const [{ name }] = order.lines
  const lastDay = localDate(shop.time.now + 7 * DAY)

  claim(order, 'return')
  expect(latest()).toMatchObject({
    text: `您对${name}的退货退款申请审核通过，请在${lastDay} 23:59前寄回商品`,
    link: `/pages/order/refund-detail/refund-detail?id=${order.id}`,
  })
  // Eight days go past the seven allowed. The whole list is searched, as other letters may have
  // come in the meantime.
  wait(8 * DAY)
  expect(letters().map(({ text }) => text)).toContain(`您未在期限内寄回商品，${name}的退货退款申请已关闭`)

  const unsent = buy(shop.world, { from: 'market' })
  // Asked directly and not through `claim`, whose wait would let the shop answer before it can be
  // declined here.
  const asked = claims.ask(unsent, unsent.lines, { kind: 'refund', reason: '不想要了' })
  claims.decline(asked, '已打包，无法取消')
  expect(latest()).toMatchObject({
    text: `您对${unsent.lines[0].name}的仅退款申请未通过：已打包，无法取消`,
    link: expect.stringMatching(`returned\\?id=${asked.id}$`),
  })
})

test('goods that were fetched are exchanged at the store, and their buyer is called there', () => {
  const { claims, parcels } = shop.world
  const order = buy(shop.world, { store: stores[0], address: undefined })
  // The exchange needs goods that the buyer already has; here they are handed over at the store,
  // without a parcel.
  parcels.handOver(order)
  claims.sendBack(claim(order, 'exchange'), { carrier: '圆通', no: 'YT1', mobile: '' })
  wait(3 * MINUTE)
  // The link leads to the order and not to the claim, unlike the other letters about claims.
  expect(latest()).toMatchObject({
    text: `您换新的${order.lines[0].name}已备好，请到${stores[0].name}领取`,
    link: `/pages/order/order-detail/order-detail?id=${order.id}`,
  })
})

test('what has no list to stay in is found by its letter, also once it was received', () => {
  const [goods] = shop.world.advancements.cards
  const pieces = [{ goods, style: goods.styles[0], count: 1 }]
  const cards = shop.world.sales.order(shop.me, { seller: 'cards', pieces, given: true })
  expect(latest()).toMatchObject({
    text: expect.stringContaining(`${goods.name}已发放`),
    link: `/pages/cardCoupon/order-detail/index?id=${cards.id}&orderNum=${cards.no}`,
  })

  const { no, lines } = buy(shop.world, { from: 'partner' })
  // Twenty minutes are enough for the parcel to leave.
  wait(20 * MINUTE)
  expect(latest()).toMatchObject({
    text: expect.stringMatching(`^您的${lines[0].name}已由.*寄出`),
    link: `/pages/app_admin/express/express?type=jd&order_sn=${no}`,
  })
})

test('whoever gets money in place of new goods reads why', () => {
  const order = buy(shop.world)
  wait(20 * MINUTE)
  const asked = claim(order, 'exchange')
  // Emptied after the exchange was agreed and before the goods come back, so that the shop finds
  // nothing to replace them with.
  order.lines[0].style.stock = 0
  shop.world.claims.sendBack(asked, { carrier: '圆通', no: 'YT1', mobile: '' })
  wait(3 * MINUTE)
  expect(latest().text).toMatch(`您的${order.lines[0].name}已无货可换，已退款，￥`)
})

test('a refund names the goods whose money went back', () => {
  const order = buy(shop.world, { kinds: 3 })
  // Only the second of three lines is refunded, and the letter must name that one instead of the
  // first.
  shop.world.sales.refund(order, order.lines.slice(1, 2))
  expect(latest().text).toMatch(`您的${order.lines[1].name}已退款，￥`)
})

test('the rest of a pre-sale is called for when it can be paid, and once more a day before that ends', () => {
  const { addresses, bank, goods, sales } = shop.world
  const wanted = goods.market.goods.find(
    ({ preSale }) => preSale?.deposit && preSale.from < shop.time.now && preSale.to > shop.time.now,
  )!
  // The first bill of such an order is for the deposit; billing it again later asks for the rest.
  const order = () => {
    const pieces = [{ goods: wanted, style: wanted.styles[0], count: 1 }]
    const made = sales.order(shop.me, { seller: 'market', pieces, address: addresses.defaultOf(shop.me.id), outside: true })
    bank.pay(sales.bill(made))
    return made
  }
  const [paid, forgotten] = [order(), order()]
  // Finds the letters of one order by the end of their link and keeps just the telling phrase,
  // oldest first. Letters without such a phrase drop out.
  const about = ({ id }: Order) =>
    letters()
      .filter(({ link }) => link?.endsWith(`?id=${id}`))
      .flatMap(({ text }) => /可以支付|还未支付|未在期限内支付/.exec(text) ?? [])
      .reverse()
  // One millisecond early nothing may be written; `wait(1)` then lands exactly on `due`.
  shop.time.now = wanted.preSale!.due - 1
  wait(0)
  expect(about(paid)).toEqual([])
  wait(1)
  expect(about(paid)).toEqual(['可以支付'])
  bank.pay(sales.bill(paid))
  wait(2 * DAY)
  // Two days after `due` only the unpaid order has been reminded, and a day later it has lapsed.
  // The paid one hears no more.
  expect([about(paid), about(forgotten)]).toEqual([['可以支付'], ['可以支付', '还未支付']])
  wait(DAY)
  expect([about(paid), about(forgotten).at(-1)]).toEqual([['可以支付'], '未在期限内支付'])
})
