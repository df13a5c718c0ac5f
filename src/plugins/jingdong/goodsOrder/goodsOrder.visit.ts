/*
 * Plays the checkout for partner goods on a simulated phone and compares the screen with the
 * orders, purses, coupons and stock behind it. Most tests start from checkout(), which stores two
 * pieces of a goods and opens the page on them. They then disturb one thing, such as an answer, a
 * price or a coupon, and check that nobody pays twice or pays an amount they haven't seen.
 */
import { expect, test } from 'vitest'
import type { Goods } from '../../../../service/world/goods/goods'
import { emptyPage, visit, type Visit, type VisitOptions } from '../../../../tests/visit'

const CHECKOUT = '/plugins/jingdong/goodsOrder/goodsOrder'
const ORDERS = emptyPage('/plugins/jingdong/advancedCar/advancedCar')

/**
 * Below 90 yuan, two pieces and 8 yuan of freight stay under 188, so the 200 yuan in points can
 * pay for them without beans. The stock is well above the two pieces ordered.
 */
const cheap = ({ stock, limit, price, noDeliveryTo }: Goods) =>
  stock > 20 && !limit && price > 3000 && price < 9000 && !noDeliveryTo.length

/** Two pieces of a goods, in somebody's hands who has 500 yuan in beans and 200 in points. */
async function checkout({ world, ...options }: VisitOptions = {}, query = '') {
  let goods!: Goods
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    pages: [ORDERS],
    ...options,
    // The test's own changes come last, so they find the goods chosen and the purses filled.
    world(all) {
      goods = all.goods.partner.goods.find(cheap)!
      all.books.open(all.accounts.all[0], { beans: 50_000, points: 20_000 })
      world?.(all)
    },
  })
  const [style] = goods.styles
  const line = { sku_id: style.id, sku_num: 2, image: style.picture, sellPrice: style.price / 100, sku_name: goods.name }
  // The page reads its goods from here, so they must be stored before it opens.
  phone.page().$storage.setStorageSync('buy-data', JSON.stringify([line]))
  void phone.page().$pages.open(CHECKOUT + query)
  // A digit appears only when the freight is known; until then the total reads "￥--".
  await phone.sees(/合计：￥\d/)
  return { ...phone, goods, style, price: style.price * 2, me: phone.world.accounts.all[0] }
}

const orders = (phone: Visit) => phone.world.sales.of(phone.world.accounts.all[0])
const FREIGHT = 800

/** The time that somebody waits flies; then the shop can be reached again. */
async function orderInVain(phone: Visit, how: 'lost' | 'unreachable') {
  phone.timeFlies()
  // With 'lost' the order is made and just its answer is missing; with 'unreachable' it is never
  // made. The page can't tell which and says the same for both.
  phone.behaves('jd.balance_pay', how)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('订单结果确认中')
  phone.recovers('jd.balance_pay')
}

test('what the person has seen is paid once, from the ticked purses alone', async () => {
  const phone = await checkout()
  const total = phone.price + FREIGHT
  await phone.sees(`运费 ? ￥ 8.00`)
  // Takes the tick off the points, which must then still be 20000 at the end.
  await phone.tap(/^使用积分/)
  const release = phone.holds('jd.balance_pay')
  const { checkout: flow } = phone.page()
  // Two calls at once act as a double tap, and a third follows while the payment is held. Together
  // they may send one request.
  void flow.goToPay()
  void flow.goToPay()
  await phone.sees('元，请确认支付')
  await phone.tap('确定')
  void flow.goToPay()
  await phone.until(() => phone.asked('jd.balance_pay').length)
  await phone.back()
  expect(phone.route()).toBe(CHECKOUT.slice(1))
  release()
  await phone.arrives(ORDERS.path)
  await phone.sees('支付成功')
  // The array has to match in length too, so this also proves that a single request was sent. Two
  // pieces at 45.00 would give a price of "98.00".
  expect(phone.asked('jd.balance_pay')).toMatchObject([{ price: (total / 100).toFixed(2), pay_type: 'bag', buy_type: '' }])
  expect(phone.me.purse).toMatchObject({ beans: 50_000 - total, points: 20_000 })
  expect(orders(phone)).toMatchObject([{ state: 'paid', lines: [{ count: 2 }] }])
  // The orders take the place of the checkout, so going back can't lead to a paid order.
  expect(phone.stack()).not.toContain(CHECKOUT.slice(1))
})

test('an order whose answer got lost is not made again, whatever the person changes or does meanwhile', async () => {
  const phone = await checkout()
  phone.timeFlies()
  phone.behaves('jd.balance_pay', 'lost')
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('订单结果确认中')
  await phone.tap(/^使用积分/)
  phone.recovers('jd.balance_pay')
  // A restart loses what the page had in memory, yet the earlier order must still be found.
  await phone.restart(CHECKOUT)
  await phone.sees('您之前提交的订单已成功')
  await phone.tap('查看')
  await phone.arrives(ORDERS.path)
  expect(orders(phone)).toHaveLength(1)
})

test('who hears on the page that the order was made sees what is left to pay another one', async () => {
  const phone = await checkout()
  await orderInVain(phone, 'lost')
  await phone.tap(/^使用积分/)
  await phone.tap('确认订单')
  await phone.sees('您之前提交的订单已成功')
  await phone.tap('知道了')
  // Read after the order was made, so the page has to show the purses as the payment left them.
  // Beans are shown in yuan, points as a plain number.
  const { beans, points } = phone.me.purse
  await phone.sees(`使用岚豆：剩余${(beans / 100).toFixed(2)} 使用积分：剩余${points}`)
})

test('an order that never arrived can be made in another way', async () => {
  const phone = await checkout()
  await orderInVain(phone, 'unreachable')
  // Without beans the points pay alone, which the untouched 50000 confirms.
  await phone.tap(/^使用岚豆/)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  expect([orders(phone).length, phone.me.purse.beans]).toEqual([1, 50_000])
})

test('a place that the partner does not go to, and a price that has changed, are told before anybody pays', async () => {
  const phone = await checkout()
  await phone.tap('收件人')
  phone.refuses('jd.change_area', '抱歉，该地区暂不支持配送')
  await phone.tap('杭州市')
  await phone.sees('抱歉，该地区暂不支持配送')
  await phone.tap('确定')
  await phone.sees('合计：￥--')
  await phone.tap('确认订单')
  await phone.sees('该地区不支持发货')
  phone.recovers('jd.change_area')
  await phone.tap('收件人')
  await phone.tap('徐汇区')
  await phone.sees(/合计：￥\d/)

  // Each piece now costs one yuan more, while `phone.price` keeps the old sum; hence the 200 cents
  // added below. The first confirmation still carries the old total and is refused, the second the
  // new one.
  phone.style.price += 100
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('价格已变化，请重新确认')
  await phone.sees(`合计：￥${((phone.price + 200 + FREIGHT) / 100).toFixed(2)}`)
  expect([orders(phone).length, phone.me.purse.beans]).toEqual([0, 50_000])
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
})

test('a coupon can be chosen before there is an address', async () => {
  const phone = await visit('/pages/order-submit/map', { as: 'newcomer' })
  const [style] = phone.world.goods.partner.goods.find(cheap)!.styles
  void phone.page().$pages.open(CHECKOUT, { sku_id: style.id })
  await phone.sees('请选择收货地址')
  // Without an address there is no freight and so no total, but the coupons must be offered all
  // the same.
  await phone.tap(/^使用优惠券/)
  await phone.tapOn('.coupon-picker label')
  await phone.sees(/优惠券id:\d+\)\(-￥/)
})

test('a coupon counts as long as it fits, and the last piece goes to one person', async () => {
  const phone = await checkout()
  await phone.tap(/^使用优惠券/)
  await phone.tapOn('.coupon-picker label')
  await phone.sees(/优惠券id:\d+\)\(-￥/)
  const { coupon } = phone.page()
  expect(coupon.total).toBe(phone.price + FREIGHT - coupon.state.off)
  // The coupon goes to another order after it was chosen here. The refusal has to take its
  // discount out of the total again.
  phone.world.coupons.own(phone.me.id, coupon.state.id).order = 'used elsewhere'
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('该优惠券已不适用')
  expect(coupon.total).toBe(phone.price + FREIGHT)
  // One piece is left for an order of two: nothing may be ordered and no beans taken.
  phone.style.stock = 1
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('库存不足')
  expect([orders(phone).length, phone.me.purse.beans]).toEqual([0, 50_000])
})

test('two phones with one cart make one order', async () => {
  const phone = await checkout(
    {
      world: ({ partner, accounts, goods }) =>
        partner.carts.add(accounts.all[0].id, goods.partner.goods.find(cheap)!, goods.partner.goods.find(cheap)!.styles[0].id, 2),
    },
    '?buy_type=car',
  )
  // Empties the cart as the other phone's order would. This page still holds its two pieces, so it
  // learns of the change only when it orders.
  phone.world.partner.carts.of(phone.me.id).splice(0)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('购物车已变化')
  expect(orders(phone)).toEqual([])
})

test('a stranger logs in first, and without goods there is nothing to pay', async () => {
  const phone = await visit(CHECKOUT)
  await phone.until(() => phone.page().$store.state.user.showLoginModal)
  // The purses belong to a person, so they aren't asked for before somebody has logged in.
  expect(phone.asked('question.wallets')).toEqual([])
  phone.page().$user.loginByToken(phone.world.accounts.all[0].token)
  await phone.sees('暂无数据')
  expect(phone.asked('jd.change_area')).toEqual([])
})
