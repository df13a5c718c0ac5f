/*
 * Takes the mall's checkout from the link that opens it to the result, the list of orders or a
 * refusal. checkout() finds a fitting goods while the world is set up, opens the page with it and
 * returns the phone together with the goods, its price and the orders of the account. The tests
 * then act on the screen and compare what it says with what the world has booked. Prices are
 * counted in cents throughout and turned into text by yuan().
 */
import { expect, test } from 'vitest'
import { api } from '@/core/asking/api'
import { addressTypes, type Address } from '@/domain/parcels/address'
import type { DeliveryWay } from '@/domain/sales/order-form'
import { linkTo } from '@/kit/query'
import type { Goods } from '../../../service/world/goods/goods'
import { emptyPage, visit, type Visit, type VisitOptions } from '../../../tests/visit'

const CHECKOUT = '/pages/order-submit/order-submit'
const RESULT = emptyPage('/pages/order-submit/pay-result')
const ORDERS = emptyPage('/pages/order/index/index')
/**
 * In cents, so ￥8.00. Orders by express have it on top of the price, those that are fetched from a
 * store do not.
 */
const FREIGHT = 800

/**
 * Goods that one piece can be ordered of without a limit, a minimum, a member price or a region
 * getting in the way; otherwise the totals below would not simply be price and freight.
 */
const plain = ({ stock, limit, least, memberPrice, price, noDeliveryTo, negotiable, sellsTo, styles }: Goods) =>
  stock > 20 &&
  styles[0].stock > 5 &&
  !limit &&
  least === 1 &&
  !memberPrice &&
  price < 9000 &&
  !noDeliveryTo.length &&
  !negotiable &&
  !sellsTo
/**
 * 2500 cents become ￥25.00.
 */
const yuan = (cents: number) => `￥${(cents / 100).toFixed(2)}`

/** The checkout with one piece of a goods that travels in a certain way. */
async function checkout(way: DeliveryWay | 'points' = 'express', options: VisitOptions = {}) {
  // Assigned inside the world callback, which has to run before visit() is done, since the styles
  // are read right after it.
  let goods!: Goods
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    pages: [ORDERS],
    ...options,
    // Standing after the spread, this replaces the world of the options, so it calls that one
    // itself, once the goods is found.
    world(all) {
      const catalogue = way === 'points' ? all.goods.points : all.goods.mall
      // For points the goods must cost no money; for the other ways its delivery must be the one
      // asked for.
      goods = catalogue.goods.find((entry) => plain(entry) && (way === 'points' ? !entry.price : entry.delivery === way))!
      options.world?.(all)
    },
  })
  const [{ id: goods_attr_id, price }] = goods.styles
  // Preview and submission belong together: the checkout takes both from the link and orders
  // nothing when either is not one of its own.
  const { order_preview: preview_url, order_submit: submit_url } = way === 'points' ? api.integral_mall : api.mch
  const mch_list = [{ mch_id: 0, goods_list: [{ id: goods.id, attr: [], num: 1, cart_id: 0, goods_attr_id }] }]
  const at = linkTo(CHECKOUT, { mch_list, preview_url, submit_url })
  void phone.page().$pages.open(at)
  const me = phone.world.accounts.all[0]
  // The orders are a function, so that each call reads them afresh; the price stays that of the
  // first style.
  return { ...phone, goods, at, price, me, orders: () => phone.world.sales.of(me) }
}
/**
 * The status comes out of the page's address and is therefore text: '1' is the tab of unpaid
 * orders.
 */
const shownOrders = (phone: Visit) => phone.page().$pages.stack().at(-1).options.status

test('a coupon lowers the order, the payment page takes the money, and the result follows', async () => {
  const phone = await checkout()
  await phone.sees(`合计：${yuan(phone.price + FREIGHT)}`)
  await phone.tap(/^优惠券/)
  await phone.tap(/永久有效的老朋友券/)
  // The coupon takes off 300 cents: a goods of 2000 comes to 2000 + 800 - 300 = 2500, shown as
  // ￥25.00.
  await phone.sees(`合计：${yuan(phone.price + FREIGHT - 300)}`)
  const { checkout: flow } = phone.page()
  // Two calls without waiting stand for a hasty double tap. They must end in one order, which the
  // array of a single entry checks further down.
  void flow.goToPay()
  void flow.goToPay()
  await phone.tap('微信支付')
  await phone.tap('去支付')
  await phone.tap('确认付款')
  await phone.arrives(RESULT.path)
  await phone.sees(`订单提交成功 ${yuan(phone.price + FREIGHT - 300)}`)
  // The result replaces the checkout, so going back cannot lead to a form that is already ordered.
  expect(phone.stack()).not.toContain(CHECKOUT.slice(1))
  expect(phone.orders()).toMatchObject([{ state: 'paid' }])
  expect(phone.world.bank.taken()).toBe(phone.price + FREIGHT - 300)
})

test('an order that is left unpaid lies among the orders, also when the app was closed in between', async () => {
  const phone = await checkout()
  await phone.tap('提交订单')
  await phone.sees('去支付')
  await phone.back()
  await phone.arrives(ORDERS.path)
  expect([shownOrders(phone), phone.orders().length]).toEqual(['1', 1])

  void phone.page().$pages.open(phone.at)
  await phone.sees(/合计：￥\d/)
  await phone.tap('提交订单')
  await phone.sees('去支付')
  // The app ends while the payment is open. The new start has to remember the order and offer the
  // way to it; the count of two is this order and the one left before.
  await phone.restart(phone.at)
  await phone.sees('您之前提交的订单待付款')
  await phone.tap('查看')
  await phone.arrives(ORDERS.path)
  expect(phone.orders()).toHaveLength(2)
})

test('points are spent after a question, and nothing else is asked', async () => {
  const phone = await checkout('points')
  // Copied before the order, because the purse changes with it.
  const before = phone.me.purse.points
  const { points } = phone.goods.styles[0]
  await phone.sees(`合计：${points}积分 `)
  expect(phone.text()).not.toContain('优惠券')
  await phone.tap('提交订单')
  await phone.sees(`是否确认消耗${points}积分兑换`)
  await phone.tap('确定')
  await phone.arrives(RESULT.path)
  expect(phone.me.purse.points).toBe(before - points)
})

test('what one fetches needs a store, and no address', async () => {
  const phone = await checkout('offline')
  await phone.sees(`合计：${yuan(phone.price)}`)
  expect(phone.text()).not.toContain('收货地址')
  // No store is chosen yet, so the checkout names the obstacle and sends no order.
  await phone.tap('提交订单')
  await phone.sees('请选择自提门店')
  await phone.tap(/^自提门店/)
  await phone.tap(/静安店/)
  await phone.sees('自提门店 vexo购 静安店')
  await phone.tap('提交订单')
  await phone.sees('去支付')
  expect(phone.orders()[0].store?.name).toContain('静安店')
})

test('what was chosen for an order is still chosen when the phone has ended the app, also over a picker', async () => {
  const phone = await checkout()
  await phone.tap(/^优惠券/)
  await phone.tap(/永久有效的老朋友券/)
  await phone.tap('收件人')
  await phone.sees('手动添加')
  // The pages lose their state while the picker lies on top, so the checkout below can no longer
  // be waiting for an answer. The tap must still reach it, with the coupon kept.
  phone.page().$pages.renew()
  await phone.tap('杭州市')
  const total = `合计：${yuan(phone.price + FREIGHT - 300)}`
  await phone.sees(`杭州市`)
  await phone.sees(total)
  // Starting from nothing but the address of the top page shows that address and coupon are both
  // written into it.
  await phone.restart(phone.page().$pages.stack().at(-1).address)
  await phone.sees(`杭州市`)
  await phone.sees(total)
})

test('couriers ride only so far: the goods say so, unless another address is within reach', async () => {
  const phone = await checkout('city', {
    world: ({ accounts, addresses }) => {
      const [{ id }] = accounts.all
      const isNear = ({ city }: Address) => city === '上海市'
      // Without the addresses in 上海市 none is left that a courier can reach. The filter makes an
      // array of its own, so removing does not disturb the loop.
      for (const near of addresses.of(id, { type: addressTypes.located }).filter(isNear)) addresses.remove(id, near.id)
    },
  })
  await phone.sees('不在配送范围内')
  await phone.tap('提交订单')
  await phone.sees('部分商品不在配送范围内')
  expect(phone.orders()).toEqual([])

  const { addresses } = phone.world
  const [far] = addresses.of(phone.me.id, { type: addressTypes.located })
  const place = { location: '上海市静安区南京西路1515号 静安嘉里中心', detail: '北区办公楼18层' }
  // A new address within reach is added while the far one is made the default. The checkout must
  // prefer the reachable one of its own accord.
  addresses.save(phone.me.id, 0, { ...far, ...place, latitude: 31.2235, longitude: 121.4522 })
  addresses.setDefault(phone.me.id, far.id, true)
  void phone.page().$pages.relaunch(phone.at)
  await phone.sees('上海市静安区南京西路1515号 静安嘉里中心 北区办公楼18层')
  await phone.tap('提交订单')
  await phone.sees('去支付')
})

test('nothing is asked of an endpoint that a link brings along', async () => {
  const mch_list = [{ mch_id: 0, goods_list: [{ id: 5001, num: 1 }] }]
  // One foreign endpoint is enough: the submission is a proper one, yet the page reports the goods
  // as wrong and does not send the preview.
  const phone = await visit(
    linkTo(CHECKOUT, { mch_list, preview_url: api.user.address_destroy, submit_url: api.mch.order_submit }),
    {
      as: 'collector',
    },
  )
  await phone.sees('商品信息有误')
  expect(phone.asked('user.address_destroy')).toEqual([])
})

test('a scanned voucher brings its goods for nothing, once', async () => {
  const phone = await visit('/pages/user-center/user-center', { as: 'collector', pages: [ORDERS] })
  const print = `/pages/index/index?scene=${phone.world.vouchers.all[0].print}`
  await phone.restart(print)
  await phone.sees('快递送货上门，包邮')
  // The link to the goods page is kept now, so that another account can try it later without
  // scanning.
  const page = linkTo('/pages/goods/goods', phone.page().$pages.stack().at(-1).options)
  await phone.tap('立即领取')
  await phone.sees(`合计：￥0.00`)
  await phone.tap('提交订单')
  // The total is zero, so the checkout asks for confirmation and goes to the result with no
  // payment page between.
  await phone.tap('确定')
  await phone.arrives(RESULT.path)
  const [me, , other] = phone.world.accounts.all
  expect(phone.world.sales.of(me)).toMatchObject([{ state: 'paid', win: 'voucher/LIPIN-2026' }])
  // Another account scans the same print, then opens the kept link. The scan shows the voucher as
  // taken, and the link has to be refused as well.
  phone.page().$user.loginByToken(other.token)
  await phone.restart(print)
  await phone.sees(/ 已领取 [\d:]+$/)
  await phone.restart(page)
  await phone.tap('立即领取')
  await phone.sees('该奖品已领取')
})
