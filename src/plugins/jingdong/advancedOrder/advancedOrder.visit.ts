/*
 * Sends out partner goods that wait for their freight, paid in 岚豆 or through Alipay, and breaks
 * the way at different points: a cancelled payment, an unreachable server, a lost answer, an app
 * that is closed. checkout() builds the orders and opens the page with them in its link, as the
 * list of orders would. After the trouble the tests compare what the bank or the purse has given
 * with one single freight, and look at where the goods went.
 */
import { expect, test } from 'vitest'
import { paramsText } from '@/domain/params'
import { linkTo } from '@/kit/query'
import type { Order } from '../../../../service/world/sales/order'
import { emptyPage, visit, type VisitOptions } from '../../../../tests/visit'

const CHECKOUT = '/plugins/jingdong/advancedOrder/advancedOrder'
const ORDERS = emptyPage('/plugins/jingdong/advancedCar/advancedCar')

/** Orders that wait to be sent out, with so many pieces each, whose owner has so much in 岚豆. */
async function checkout(beans: number, { world, counts = [1, 2], ...options }: VisitOptions & { counts?: number[] } = {}) {
  let orders: Order[] = []
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    pages: [ORDERS],
    ...options,
    world(all) {
      const [me] = all.accounts.all
      // Leaves out goods that are limited, scarce or not delivered everywhere, so that no refusal
      // comes from the goods themselves.
      const found = all.goods.partner.goods.filter(
        ({ price, limit, stock, noDeliveryTo }) => price < 6000 && !limit && stock > 20 && !noDeliveryTo.length,
      )
      orders = counts.map((count, at) => {
        // Starts again from the first goods when there are more orders than goods, as with 600 of
        // them.
        const goods = found[at % found.length]
        // What is bought is added to the stock first, so many orders don't use it up.
        goods.styles[0].stock += count
        const pieces = [{ goods, style: goods.styles[0], count }]
        return all.sales.order(me, { seller: 'partner', pieces, given: true, waits: true })
      })
      all.books.open(me, { beans })
      // The test's own changes come last and can replace what was set up here.
      world?.(all)
    },
  })
  const lines = orders.map(({ no, lines: [{ goods, style, count }] }) => {
    // Prices are in hundredths in the world and in whole units in the link: 5900 becomes 59. The
    // 100% in the name tests that the link is encoded and decoded once.
    const about = { image: style.picture, sku_name: `100% ${goods.name}`, sellPrice: style.price / 100 }
    return { sku_id: no, id: style.id, sku_num: count, ...about, isSelected: true }
  })
  const at = linkTo(CHECKOUT, { params: paramsText(lines) })
  void phone.page().$pages.open(at)
  // The total shows that the page has loaded, so the tests can tap straight away.
  await phone.sees(/合计：￥\d/)
  return { ...phone, at, orders, me: phone.world.accounts.all[0] }
}
/**
 * This is 1000 in hundredths, which the page shows as 10.00元.
 */
const FREIGHT = 600 + 2 * 200

test('goods leave for their freight, which the 岚豆 pay once', async () => {
  const phone = await checkout(5000)
  await phone.sees('100% ')
  // After this tap no way of paying is chosen, and confirming is refused. The second tap brings
  // the 岚豆 back.
  await phone.tap(/^使用岚豆/)
  await phone.tap('确认订单')
  await phone.sees('请选择支付方式')
  await phone.tap(/^使用岚豆/)
  await phone.tap('确认订单')
  await phone.sees('需支付运费10.00元，请确认支付')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  expect(phone.me.purse.beans).toBe(5000 - FREIGHT)
  expect(phone.orders.map(({ address: to }) => Boolean(to))).toEqual([true, true])
})

test('goods go where their owner chose here, not where they once were to go, also when the phone has ended the app in between', async () => {
  const phone = await checkout(5000, {
    world({ advancements }) {
      const friend = { name: '小南', mobile: '13800000009', address: '浙江省杭州市西湖区文三路1号', province_id: 0 }
      // Gives the page an earlier receiver to begin with; the goods must not go there once another
      // address is chosen.
      advancements.receiverOf = ({ length }) => (length ? friend : undefined)
    },
  })
  await phone.sees('杭州市西湖区')
  await phone.tap('收货地址')
  await phone.tap('上海市徐汇区')
  await phone.sees(/上海市徐汇区.*合计：￥\d/)
  // Opens the topmost page again by its own address, so the chosen address has to come from what
  // the phone has kept.
  await phone.restart(phone.page().$pages.stack().at(-1).address)
  await phone.sees(/上海市徐汇区.*合计：￥\d/)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  expect(phone.orders[0].address?.address).toContain('上海市徐汇区')
})

test('goods of hundreds of orders leave together', async () => {
  const phone = await checkout(500_000, { counts: Array(600).fill(1) })
  await phone.tap(/^使用岚豆/)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  // A request that took just a part of the orders would leave some without an address.
  expect(phone.orders.every(({ address: to }) => to)).toBe(true)
})

test('a freight that the 岚豆 do not cover is paid in Alipay, and the goods leave', async () => {
  const phone = await checkout(0)
  await phone.sees('支付宝支付')
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.tap('取消付款')
  // The page is still busy for a moment after the payment is cancelled, and the next tap should
  // not fall into it.
  await phone.until(() => !phone.page().isBusy)
  expect(phone.orders[0].address).toBeUndefined()
  await phone.tap('确认订单')
  await phone.tap('确定')
  // Fails once and after the payment has begun, so the goods leave by a second attempt while the
  // bank has taken 1000 and not 2000.
  phone.behaves('jd.send_out_order', 'unreachable', 1)
  await phone.tap('确认付款')
  await phone.arrives(ORDERS.path)
  expect(phone.world.bank.taken()).toBe(FREIGHT)
  expect(phone.asked('jd.send_out_order').at(-1)).toMatchObject({ price: '10.00', order_no: expect.stringMatching(/^YF/) })
})

test('who closes the app after paying has the goods sent out, and pays nothing more', async () => {
  const phone = await checkout(0)
  await phone.tap('确认订单')
  await phone.tap('确定')
  // From here on the page can't learn what became of the payment, though the bank takes the money.
  phone.behaves('jd.jd_express', 'unreachable')
  await phone.tap('付款后无回应')
  await phone.until(() => phone.world.bank.taken())
  phone.recovers('jd.jd_express')
  // The same link again: the page has to find the paid freight by itself and send the goods
  // without another tap.
  await phone.restart(phone.at)
  await phone.arrives(ORDERS.path)
  expect([phone.world.bank.taken(), phone.orders[1].address?.name]).toEqual([FREIGHT, '林小满'])
})

test('who has paid the freight and chooses another address learns where the goods went, and nothing is sent there', async () => {
  const phone = await checkout(0)
  await phone.tap('确认订单')
  await phone.tap('确定')
  phone.behaves('jd.jd_express', 'unreachable')
  phone.timeFlies()
  await phone.tap('确认付款')
  await phone.sees('运费支付结果确认中')
  // Remembered before the address changes. The same number at the end proves that no new request
  // went out for the new address.
  const asked = phone.asked('jd.send_out_order').length
  await phone.tap('收货地址')
  // Recovers before the address is tapped, so that choosing it is the moment at which the earlier
  // outcome comes to light.
  phone.recovers('jd.jd_express')
  await phone.tap('杭州市')
  await phone.sees(/之前的申请已发货.*徐汇区/)
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  expect(phone.asked('jd.send_out_order')).toHaveLength(asked)
})

test('whoever has paid the freight is not asked for it again', async () => {
  const phone = await checkout(0)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('确认付款')
  // One refusal after the money has gone. The next confirmation has to lead straight to the
  // orders, with no question about paying in between.
  phone.behaves('jd.send_out_order', { code: 1, msg: '仓库繁忙，请稍后重试' }, 1)
  await phone.tap('确认付款')
  await phone.sees('仓库繁忙')
  await phone.tap('确认订单')
  await phone.arrives(ORDERS.path)
  expect(phone.world.bank.taken()).toBe(FREIGHT)
})

// With 5000 the lost request has already paid and sent the goods, so the page tells of success.
// With 0 the freight is still open after it, and the person goes on to pay.
test.each([5000, 0])('whoever lost the answer and comes back here hears once what came of it, with %i in 岚豆', async (beans) => {
  const phone = await checkout(beans)
  phone.timeFlies()
  await phone.tap('确认订单')
  phone.behaves('jd.send_out_order', 'lost')
  await phone.tap('确定')
  await phone.sees('结果确认中')
  phone.recovers('jd.send_out_order')
  await phone.restart(phone.at)
  if (beans) {
    await phone.sees('您之前提交的发货申请已成功')
    await phone.tap('知道了')
  } else {
    // The freight was still to be paid.
    await phone.sees(/合计：￥\d/)
    await phone.tap('确认订单')
    await phone.tap('确定')
    await phone.tap('确认付款')
    await phone.arrives(ORDERS.path)
  }
  // A start on another page checks that the outcome isn't told a second time.
  await phone.restart('/pages/order-submit/map')
  await phone.settles()
  expect(phone.text()).not.toContain('您之前')
  // The 岚豆 leave the bank untouched, while the other case takes one freight of 1000.
  expect(phone.world.bank.taken()).toBe(beans ? 0 : FREIGHT)
})
