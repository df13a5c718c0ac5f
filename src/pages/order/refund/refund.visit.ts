/*
 * Takes claims from the application to the refund: for whole orders, for a single goods and for
 * something that was won. The tests act as the customer through the phone, while the shop's side
 * is played by direct calls on the simulated world, such as agreeing, sending a parcel or taking
 * goods back. `ordered` places the order at a chosen distance in the past, and `openOrder` has to
 * come before the taps that apply. Many checks look at the world's orders and claims as well as
 * the screen, so that what was recorded counts and not just what is shown.
 */
import { expect, test } from 'vitest'
import type { Order } from '../../../../service/world/sales/order'
import { buy } from '../../../../tests/buy'
import { visit } from '../../../../tests/visit'

const MINUTE = 60_000

type Phone = Awaited<ReturnType<typeof visit>>

/** An order of the mall that was paid so long ago. */
async function ordered(ago: number): Promise<{ phone: Phone; order: Order }> {
  let order!: Order
  const phone = await visit('/pages/order/refund/index', {
    as: 'collector',
    world(world) {
      // The purchase is an entry in the agenda, dated `ago` milliseconds back, and exists only
      // after `catchUp` has run what is due. With `20 * MINUTE` the order is old enough for its
      // goods to be sent back; with 0 it hasn't left yet.
      world.agenda.at(world.now() - ago, () => void (order = buy(world)))
      world.agenda.catchUp()
    },
  })
  return { phone, order }
}

/**
 * Waits for the arrival, so that the next tap can't land on the page that is being left.
 */
const openOrder = async (phone: Phone, { id }: Order) => {
  await phone.page().$pages.open('/pages/order/order-detail/order-detail', { id })
  await phone.arrives('/pages/order/order-detail/order-detail')
}

/**
 * Opens the picker of the field whose text contains `field` and confirms without moving it, so the
 * option that is preselected gets chosen. The wait comes first because the click relies on the
 * field being there.
 */
async function chooses(phone: Phone, field: string) {
  await phone.until(() =>
    [...phone.element.querySelectorAll<HTMLElement>('.van-field')].find((line) => line.innerText.includes(field)),
  )
  ;[...phone.element.querySelectorAll<HTMLElement>('.van-field')].find((line) => line.innerText.includes(field))!.click()
  await phone.tap('确定')
}

test('a whole order is asked back before it leaves, and the application withdrawn', async () => {
  const { phone, order } = await ordered(0)
  await phone.sees('暂无数据')
  await openOrder(phone, order)
  await phone.tap('申请售后')
  // Sent without a reason, which must be told on the page and not reach the servers: the one
  // request expected below carries a cause.
  await phone.tap('提交')
  await phone.sees('请选择退款原因')
  await chooses(phone, '退款原因')
  await phone.tap('提交')
  await phone.tapsAgain()
  await phone.sees('待商家审核')
  // `toMatchObject` also compares the length of an array, so this proves that the double tap sent
  // a single request.
  expect(phone.asked('order.cancel')).toMatchObject([{ id: String(order.id), cause: '不想要了', image_list: [] }])

  await phone.tap('撤销申请')
  await phone.tap('确定')
  await phone.sees('上传凭证')
  expect(order.lines[0].claimed).toBe(false)
})

test('the application names what goes back, less what was used of the gift that came with the order', async () => {
  const { phone, order } = await ordered(0)
  await openOrder(phone, order)
  await phone.tap('申请售后')
  await chooses(phone, '退款原因')
  await phone.tap('提交')
  // Prices are kept in cents and shown in yuan with two decimals.
  const paid = order.payments[0].price.due
  await phone.sees(`￥${(paid / 100).toFixed(2)}`)
  const { person } = order
  // The movement is worked out so that the purse ends at exactly 30 points: from 100 it would be
  // -70. The refund is then expected to be 70 cents short, so 129.00 paid would come back as
  // 128.30.
  phone.world.books.move({ person, kind: 'reward', title: '积分兑换', points: 30 - person.purse.points })
  phone.world.claims.agreeToAll(order)
  await phone.back()
  await phone.page().$pages.open('/pages/order/refund/index')
  await phone.sees('查看Vexo商城的售后')
  await phone.page().$pages.open('/pages/order/refund/order-refund', { id: order.id })
  await phone.sees(`已退款 APP订单`)
  await phone.sees(`￥${((paid - 70) / 100).toFixed(2)}`)
})

test('an application whose answer got lost is made once, and a new one after it was withdrawn', async () => {
  const { phone, order } = await ordered(0)
  await openOrder(phone, order)
  await phone.tap('申请售后')
  await chooses(phone, '退款原因')
  phone.timeFlies()
  // The page can't know whether its application was made, so it says that the result is being
  // confirmed. Submitting again after the recovery must end at the application under review, not
  // in an error.
  phone.behaves('order.cancel', 'lost')
  await phone.tap('提交')
  await phone.sees('申请结果确认中')
  phone.recovers('order.cancel')
  await phone.tap('提交')
  await phone.sees('待商家审核')
  await phone.tap('撤销申请')
  await phone.tap('确定')
  await phone.sees('上传凭证')
  // After the withdrawal the same form counts as a new application, so the goods must end up
  // claimed again.
  await phone.tap('提交')
  await phone.sees('待商家审核')
  expect(order.lines[0].claimed).toBe(true)
})

test('what was won is exchanged as soon as it is there, and never offered for money', async () => {
  let order!: Order
  const phone = await visit('/pages/order/refund/index', {
    as: 'collector',
    world(world) {
      const win = { given: true, win: 'pond/1' }
      const { lines } = buy(world)
      // The line of an ordinary order is set aside under the name of the win first; the second
      // order is then placed with that win. Swapping the two would leave the win without its
      // goods.
      world.stock.setAside(win.win, world.accounts.all[0].id, lines[0])
      order = buy(world, win)
      world.parcels.sendNow(order, order.lines, { carrier: '云鹿速运', no: 'YL1234567' })
    },
  })
  await openOrder(phone, order)
  await phone.tap('申请售后')
  await phone.sees('商品送达后可申请换货')
  await phone.tap('返回')
  // The stops of the parcel are moved half an hour back instead of moving the clock, so the parcel
  // counts as delivered the next time the page asks.
  for (const stop of order.parcels[0].stops) stop.at -= 30 * MINUTE
  await phone.tap('申请售后')
  await phone.sees('换货')
  await phone.misses('退款')
  await phone.tap('换货')
  await phone.type('换货原因', '盒子破了')
  await phone.tap('提交')
  await phone.arrives('/pages/order/refund-detail/refund-detail')
  expect(phone.world.claims.about(order)).toMatchObject([{ kind: 'exchange', state: 'asked' }])
})

test('a form that can never be sent any more leads back to the order', async () => {
  const { phone, order } = await ordered(0)
  await openOrder(phone, order)
  await phone.tap('申请售后')
  await chooses(phone, '退款原因')
  // The parcel leaves while the form is already open, so what was allowed when it was filled in is
  // refused when it is sent.
  phone.world.parcels.sendNow(order, order.lines, { carrier: '云鹿速运', no: 'YL1234567' })
  await phone.tap('提交')
  await phone.sees('商品已发出，请在订单详情中为需要的商品申请售后')
  await phone.tap('返回')
  await phone.arrives('/pages/order/order-detail/order-detail')
  await phone.sees('待收货')
})

test('a goods goes back, and its money follows', async () => {
  const { phone, order } = await ordered(20 * MINUTE)
  await openOrder(phone, order)
  await phone.tap('申请售后')
  await phone.sees('仅退款（无需退货）')
  await phone.misses('换货')
  await phone.tap('退货退款')
  await phone.misses('货物状态')
  await chooses(phone, '退款原因')
  const amount = phone.element.querySelector<HTMLInputElement>('.claim-fields__price input')!
  // The amount is prefilled with the price of the goods, not with all that was due for the order.
  expect(amount.value).toBe((order.payments[0].price.goods / 100).toFixed(2))
  await phone.type('最多可退款', '99999')
  await phone.tap('提交')
  await phone.sees('最多可退款')
  // Further decimals are cut off and not rounded, so 1.009 becomes 1.00. That is the 100 cents
  // refunded at the end of the test.
  await phone.type('最多可退款', '1.009')
  expect(amount.value).toBe('1.00')
  // What was filled in stays when the shop refuses it.
  phone.refuses('order.refund', '稍后再来')
  await phone.tap('提交')
  await phone.sees('之后不能再为该商品申请售后')
  await phone.tap('确定')
  await phone.sees('稍后再来')
  phone.recovers('order.refund')
  // Lets the refused attempt come to rest before the same form is sent again, with nothing filled
  // in anew.
  await phone.settles()
  await phone.tap('提交')
  await phone.tap('确定')
  await phone.arrives('/pages/order/refund-detail/refund-detail')
  // Back leads to the order, not to a choice that is made.
  expect(phone.stack().at(-2)).toBe('pages/order/order-detail/order-detail')

  const [claim] = phone.world.claims.all()
  phone.world.claims.agree(claim)
  await phone.back()
  await phone.tap('售后中')
  await phone.tap('填写退货单号')
  await phone.tap('提交')
  await phone.sees('*请填写正确的手机号')
  await phone.type('联系电话', '13800000001')
  await phone.type('快递单号', 'YT100')
  await phone.type('快递公司', '圆通')
  await phone.tap('提交')
  await phone.tap('确认')
  await phone.sees('商品已寄回，圆通 YT100')
  // The money follows only now that the goods are back; agreeing to the claim merely asked for the
  // return.
  phone.world.claims.takeBack(claim)
  await phone.back()
  await phone.sees('已退款')
  expect(order.refunds.map(({ amounts }) => amounts.money)).toEqual([100])
})
