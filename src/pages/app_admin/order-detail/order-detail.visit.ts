/*
 * Opens orders from the owner's list and acts on them in the detail page. The orders, claims and
 * parcels are made in the world before the visit, so that each test starts from the state it
 * needs. The tests cover cancelling, deciding a claim and following a parcel.
 */
import { expect, test } from 'vitest'
import { buy } from '../../../../tests/buy'
import { visit } from '../../../../tests/visit'

const ORDERS = '/pages/app_admin/order/order'

test('an order is found, opened and given up, and the list shows it', async () => {
  const phone = await visit(ORDERS, { as: 'owner', world: (world) => void buy(world, { kinds: 2 }) })
  // The setup's purchase is taken from the end of all sales, since the world may hold others.
  const [order] = phone.world.sales.all.slice(-1)
  await phone.type('订单号', order.no)
  await phone.tap('搜索')
  await phone.sees('合计')
  await phone.tap(`订单 ${order.no}`)
  await phone.sees('商品总价')
  await phone.sees('复制地址')
  await phone.tap('取消订单')
  await phone.tap('确定')
  await phone.sees('已取消')
  await phone.misses('修改地址')
  expect(order.state).toBe('closed')
  await phone.back()
  // Nothing is searched again after going back, so the row itself has to take over the new state.
  await phone.sees(new RegExp(`${order.no} 已取消`))
})

test('what somebody wants back is decided beside all that is known of it', async () => {
  const phone = await visit(ORDERS, {
    as: 'owner',
    world(world) {
      const order = buy(world)
      world.claims.ask(order, order.lines, { kind: 'refund', reason: '不想要了' })
    },
  })
  await phone.tap('售后')
  await phone.sees('仅退款')
  await phone.tap(/^订单 /)
  await phone.sees('售后申请')
  await phone.tap('处理售后')
  await phone.tap('确认')
  await phone.misses('处理售后')
  // Confirming without touching the form agrees to the claim, and the refund is there at once.
  expect(phone.world.claims.all()[0].refund).toBeDefined()
})

test.each([
  [
    'a carrier',
    { carrier: '云鹿速运', no: 'YL683616319400010' },
    /云鹿速运 YL683616319400010/,
    '/pages/order/express-detail/express-detail',
  ],
  ["the shop's own courier", { courier: '陈师傅' }, /^商家配送/, '/pages/order/city-map/city-map'],
])('several goods in one parcel can be followed from their order, with %s', async (_, sending, row, page) => {
  const phone = await visit(ORDERS, {
    as: 'owner',
    world(world) {
      // The shop's own courier needs an address within reach, so one is looked up among those of
      // the first account.
      const near = world.addresses.of(world.accounts.all[0].id, { type: 1 }).find(world.addresses.isInRange)
      // For a carrier the spread is of false, which adds nothing, and the purchase keeps its
      // default address.
      const order = buy(world, { kinds: 2, ...('courier' in sending && { address: near }) })
      world.parcels.sendNow(order, order.lines, sending)
    },
  })
  const [order] = phone.world.sales.all.slice(-1)
  await phone.tap(`订单 ${order.no}`)
  await phone.sees(/\d天\d+小时\d+分后自动确认收货/)
  // The row is found by its words: carrier and number, or the words for the shop's delivery. It
  // leads to the parcel's steps or to the map.
  await phone.tap(row)
  await phone.arrives(page)
})
