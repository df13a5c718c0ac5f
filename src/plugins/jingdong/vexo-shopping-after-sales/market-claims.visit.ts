/*
 * Gives back goods that were bought in the market, for money alone or by post, and follows the
 * application until it is sent or given up. ordered buys two goods at a chosen time in the past
 * and opens the list at a chosen status. The shop's side has no page here: the tests act for it
 * directly on the world's claims, after which the page has to load again to show the change.
 */
import { expect, test } from 'vitest'
import type { Order } from '../../../../service/world/sales/order'
import { buy } from '../../../../tests/buy'
import { visit } from '../../../../tests/visit'

const MINUTE = 60_000
/**
 * The routes have no leading slash, so that they compare with route() and stack(); it is added
 * where a page is opened.
 */
const ORDERS = 'plugins/jingdong/vexo-shopping-status/vexo-shopping-status'
const APPLICATIONS = 'plugins/jingdong/vexo-shopping-status/vexo-shopping-returned-status'
const DETAIL = 'plugins/jingdong/vexo-shopping-order-detail/vexo-shopping-order-returned'

/** The list with an order of two goods that was paid so long ago. */
async function ordered(ago: number, status: number) {
  let order!: Order
  const phone = await visit(`/${ORDERS}?status=${status}`, {
    as: 'collector',
    world(world) {
      // The time since payment decides how far the order has got: with 0 it still waits to be
      // sent, after thirty minutes it is there.
      world.agenda.at(world.now() - ago, () => void (order = buy(world, { from: 'market', kinds: 2 })))
      world.agenda.catchUp()
    },
  })
  return { phone, order }
}

test('an order that has not left is given back for its money', async () => {
  const { phone, order } = await ordered(0, 3)
  await phone.tap('申请售后')
  await phone.tap('下一步')
  await phone.sees('申请退款金额')
  await phone.sees('待发货')
  await phone.type('补充描述', '   ')
  await phone.tap('提交审核')
  // Blanks alone are no reason. Those around a real one are cut off before sending, as the request
  // below shows.
  await phone.sees('请填写有效的申请理由')
  await phone.type('补充描述', ' 买错了 ')
  phone.hasPhotos(100, 100, 100, 100, 100)
  await phone.tap('添加图片')
  // Of five photos only four are taken. One is deleted afterwards, which leaves the three that
  // refund_img must list.
  await phone.until(() => phone.world.uploads.size === 4)
  await phone.tap('删除图片1')
  await phone.tap('提交审核')
  await phone.tapsAgain()
  await phone.until(() => phone.route() === ORDERS)
  await phone.sees('待发货，退款中')
  const [sent, ...more] = phone.asked('vexo_shopping_market.refund_apply')
  expect(sent).toMatchObject({ order_id: String(order.id), refund_type: '1', apply_refund_reason: '买错了', remark: '' })
  // For a whole order no single goods are named in the request, and the repeated tap has sent
  // nothing more.
  expect([sent.refund_img.split(','), 'detail[0][detail_id]' in sent, more]).toEqual([
    expect.objectContaining({ length: 3 }),
    false,
    [],
  ])
})

test('one of the goods that are there goes back by post', async () => {
  const { phone, order } = await ordered(30 * MINUTE, 4)
  await phone.tap('申请售后')
  // Goods start out chosen, so this tap takes the second one out and leaves the first for the
  // claim.
  await phone.tap(`选择 ${order.lines[1].name}`)
  await phone.tap('下一步')
  await phone.sees('选择退货退款商品')
  await phone.misses(order.lines[1].name)
  await phone.type('补充描述', '有划痕')
  await phone.tap('提交审核')
  await phone.until(() => phone.route() === ORDERS)
  const [claim] = phone.world.claims.all()
  expect(claim.lines).toEqual([order.lines[0]])

  await phone.page().$pages.open(`/${APPLICATIONS}`)
  await phone.tap(`订单 ${claim.no}`)
  await phone.arrives(DETAIL)
  await phone.sees('取消售后')
  // Until the shop has agreed there is nothing to send back, but the application can still be
  // cancelled.
  await phone.misses('去退货')
  phone.world.claims.agree(claim, { answer: '请寄回' })
  await phone.back()
  await phone.tap('已通过')
  await phone.tap(`订单 ${claim.no}`)
  await phone.sees('商家备注：请寄回')
  await phone.tap('去退货')
  await phone.type('联系电话', '12800000000')
  await phone.sees('*请填写正确的手机号')
  await phone.type('联系电话', '13800000001')
  await phone.misses('*请填写正确的手机号')
  await phone.type('快递单号', 'YT100')
  await phone.tap('提交')
  // A parcel number without a courier is not enough to submit.
  await phone.sees('*请填写正确的快递公司')
  await phone.type('快递公司', '圆通')
  await phone.tap('提交')
  await phone.tap('确认')
  await phone.until(() => phone.route() === APPLICATIONS)
  // Coming back, the list is asked for anew from its first page and under the tab that was open.
  expect(phone.asked('vexo_shopping_market.refund_list').at(-1)).toMatchObject({ status: '2', page: '1' })
  await phone.tap(`订单 ${claim.no}`)
  await phone.sees('商品寄回中')
  // Once the parcel is on its way, the application can't be cancelled any more.
  await phone.misses('取消售后')
})

test('an application is given up, and the list hears of it', async () => {
  const { phone, order } = await ordered(0, 3)
  phone.world.claims.ask(order, order.lines, { kind: 'refund', reason: '买错了' })
  await phone.page().$pages.open(`/${APPLICATIONS}`)
  await phone.tap(/^订单 SH/)
  await phone.tap('取消售后')
  await phone.tap('确认')
  await phone.until(() => phone.route() === APPLICATIONS)
  await phone.sees('暂无数据')
  // Giving up must also free the goods in the order, not just empty the list.
  expect(order.lines.some(({ claimed }) => claimed)).toBe(false)
})

test('opened by a link, the form comes back to what there is', async () => {
  const { phone, order } = await ordered(0, 3)
  const params = JSON.stringify({ scaleType: 1, currentStatus: 3, refund_way: 1, order_id: order.id })
  // Relaunching leaves the form alone on the stack, with no list to go back to. After submitting,
  // the orders must take its place rather than lie on top of it.
  await phone.page().$pages.relaunch('/plugins/jingdong/vexo-shopping-after-sales/vexo-shopping-after-sales', { params })
  await phone.type('补充描述', '买错了')
  await phone.tap('提交审核')
  await phone.until(() => phone.route() === ORDERS)
  expect(phone.stack()).toEqual([ORDERS])
})
