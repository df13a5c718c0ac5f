/*
 * Buys a flash-sale goods in the simulated shop and checks the purses, the stock and the orders
 * afterwards. `checkout` prepares a running sale at a fixed price and a buyer with given purses,
 * then waits until the total stands on the page. The tests go on from there to split payment, too
 * little money, and coupons or sales that vanish before the order arrives.
 */
import { expect, test } from 'vitest'
import type { Goods } from '../../../../service/world/goods/goods'
import { emptyPage, visit } from '../../../../tests/visit'

const CHECKOUT = '/plugins/flashSale/settlement/settlement'
const ORDERS = emptyPage('/pages/order/index/index')

/** A goods whose sale is on, in the hands of somebody with these purses. */
async function checkout(purses: { beans: number; cash: number }) {
  let goods!: Goods
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    pages: [ORDERS],
    world({ goods: { sale }, accounts, books, now }) {
      // The goods must be in stock and have more than a minute left, so that the sale doesn't end
      // during the test. A sale without an end is passed over, since a comparison with undefined
      // is false.
      goods = sale.goods.find(({ flashSale, stock }) => stock && flashSale!.from < now() && flashSale!.to! > now() + 60_000)!
      // Prices are in cents: 10,000 is the ￥100.00 awaited below.
      goods.flashSale!.price = 10_000
      books.open(accounts.all[0], purses)
    },
  })
  void phone.page().$pages.open(CHECKOUT, { goods_id: goods.id })
  await phone.sees(`合计：￥100.00`)
  const me = phone.world.accounts.all[0]
  // `orders` is a function, so each call reads the sales as they are at that moment.
  return { ...phone, goods, me, orders: () => phone.world.sales.of(me) }
}

test('one piece is paid from both purses, and nobody gets a second', async () => {
  const phone = await checkout({ beans: 6000, cash: 5000 })
  const left = phone.goods.flashSale!.stock
  await phone.tap('确认订单')
  await phone.sees('您当前订单总金额为100.00元，请确认支付')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  expect(phone.asked('panicBuying.order_submit')).toMatchObject([{ pay_type: 'multiple', coupon_discount_price: 0 }])
  // Of 10,000 cents the beans pay all their 6000 and the cash the other 4000, which leaves 1000 of
  // 5000.
  expect([phone.me.purse.beans, phone.me.purse.cash, phone.goods.flashSale!.stock]).toEqual([0, 1000, left - 1])
  void phone.page().$pages.open(CHECKOUT, { goods_id: phone.goods.id })
  await phone.sees('每人限购1件')
  expect(phone.text()).not.toContain('确认订单')
})

test('the ticked purses alone pay, and what they lack is said', async () => {
  const phone = await checkout({ beans: 6000, cash: 5000 })
  // With the cash unticked, 6000 beans face a price of 10,000. The cash would cover the rest, but
  // must not be touched without its tick.
  await phone.tap(/^使用余额/)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('余额不足')
  await phone.tap(/^使用岚豆/)
  await phone.tap('确认订单')
  await phone.sees('请选择支付方式')
  expect([phone.orders().length, phone.me.purse.beans, phone.me.purse.cash]).toEqual([0, 6000, 5000])
})

test('a coupon lowers the total, and the sale may end before the order', async () => {
  const phone = await checkout({ beans: 20_000, cash: 0 })
  await phone.tap(/^使用优惠券/)
  await phone.tap('优惠券金额')
  await phone.tap('优惠券金额')
  await phone.sees(/￥ ?2\d 满/)
  await phone.tapOn('.coupon-picker label')
  await phone.sees('合计：￥80.00')
  // The sale ends while the page still offers it. The order is refused, the preview is loaded
  // again and fails, and so the total of 80.00 gives way to dashes.
  phone.goods.flashSale!.to = Date.now()
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('当前不在抢购时间内')
  await phone.sees('合计：￥--')
  expect([phone.orders().length, phone.me.purse.beans]).toEqual([0, 20_000])
})

test('a coupon that was given away meanwhile is taken off the order', async () => {
  const phone = await checkout({ beans: 20_000, cash: 0 })
  await phone.tap(/^使用优惠券/)
  await phone.tapOn('.coupon-picker label')
  await phone.sees(/使用优惠券 ?\(优惠券id/)
  // The page still holds the coupon that the world has just forgotten. The first order is refused;
  // the second asks for the full 100.00.
  phone.world.coupons.forget(phone.me)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('该优惠券已不适用')
  await phone.tap('确认订单')
  await phone.sees('您当前订单总金额为100.00元')
})
