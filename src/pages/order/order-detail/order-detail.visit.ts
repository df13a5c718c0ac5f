/*
 * Walks through the order detail page and the pages behind it as a customer or the shop would,
 * against a simulated world in which `buy` places the order directly. Parcels progress with the
 * clock, so a test moves the faked date forward and then opens or loads a page again to see the
 * next stage. `ordered` supplies the phone, the order and a way to open its page. The checks read
 * words on the screen, requests that were sent, or the order itself.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { World } from '../../../../service/world/index'
import { stores } from '../../../../service/world/parcels/places'
import type { Order } from '../../../../service/world/sales/order'
import { buy } from '../../../../tests/buy'
import { visit, type VisitOptions } from '../../../../tests/visit'

const MINUTE = 60_000

// Only `Date` is faked; real timeouts go on running, so pages and helpers that wait for something
// still get there.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
/**
 * Counts from the present faked time, so calls add up: `wait(4)` and then `wait(5)` leave the
 * clock nine minutes past the start.
 */
const wait = (minutes: number) => vi.setSystemTime(Date.now() + minutes * MINUTE)

/** The page of something that was just ordered. */
async function ordered(order: (world: World) => Order, options: VisitOptions = {}) {
  let made!: Order
  // `options` is spread last, so a test may enter as the owner instead. A `world` given there
  // would replace the callback that places the order, and `made` would stay unset.
  const phone = await visit('/pages/user-center/user-center', {
    as: 'collector',
    world: (world) => void (made = order(world)),
    ...options,
  })
  return { phone, order: made, open: () => phone.page().$pages.open('/pages/order/order-detail/order-detail', { id: made.id }) }
}

test('an order of one parcel leads to its way, and grows with every return', async () => {
  const { phone, order, open } = await ordered((world) => buy(world))
  await open()
  await phone.sees(new RegExp(`待发货 配送信息 .*${order.address!.name}.*申请售后`))
  wait(4)
  await phone.back()
  await open()
  await phone.sees(/待收货 快递公司：.+发货方式： ?快递发货/)
  await phone.tap('快递公司')
  await phone.sees(/物流状态: ?派送中.+快递单号: ?\w+ 复制 .*正在派件.*等待.+揽收/)
  wait(5)
  await phone.page().load()
  await phone.sees(/物流状态: ?已送达/)
})

test('several parcels stand in a list, also while the rest is still being packed', async () => {
  const { phone, order, open } = await ordered((world) => buy(world, { kinds: 5 }))
  wait(2)
  await open()
  await phone.sees('部分发货')
  await phone.tap('该订单已拆成多个包裹发货')
  await phone.sees('1个包裹已发出')
  wait(10)
  await phone.back()
  await phone.tap('该订单已拆成多个包裹发货')
  await phone.sees(/3个包裹已发出 .*共2件商品 .*共1件商品/)
  await phone.tap(`包裹 ${order.parcels[2].no}`)
  await phone.sees(order.parcels[2].no)
  expect(phone.asked('question.express')).toMatchObject([{ customer_name: order.address!.name }])
})

test('the courier within the city is seen on the map', async () => {
  // Takes the first address that is in range, which is what brings the order to a courier instead
  // of a carrier.
  const near = ({ addresses, accounts }: World) => addresses.of(accounts.all[0].id, { type: 1 }).find(addresses.isInRange)
  const { phone, order, open } = await ordered((world) => buy(world, { address: near(world) }))
  wait(2)
  await open()
  await phone.tap('快递公司')
  await phone.sees('等待分配骑手')
  await phone.back()
  await phone.back()
  await phone.page().$pages.open('/pages/order/express-list/express-list', { order_id: order.id })
  await phone.tap(/^包裹/)
  await phone.sees('等待分配骑手')
  await phone.sees(/预计\d\d:\d\d送达/)
  wait(10)
  await phone.back()
  await phone.tap(/^包裹/)
  // The estimate is looked for at once, without waiting, so this line has to see the delivered
  // state first.
  await phone.sees(/已送达 .*配送员 .+ 1\d{10}/)
  expect(phone.text()).not.toContain('预计')
})

test('an order that is fetched names its store, and is handed over once, by the shop', async () => {
  const fetched = (world: World) => buy(world, { store: stores[0], address: undefined })
  const { phone, order, open } = await ordered(fetched)
  await open()
  await phone.sees(`门店名称：${stores[0].name}`)
  expect(phone.text()).not.toContain('收货地址')
  await phone.page().$pages.open('/pages/order/clerk/clerk', { id: order.no })
  await phone.sees('您没有管理权限')

  // A second visit runs `fetched` again, so the desk hands over an order of its own, `desk.order`,
  // and not the one above.
  const desk = await ordered(fetched, { as: 'owner' })
  await desk.phone.page().$pages.open('/pages/order/clerk/clerk')
  await desk.phone.type('请输入订单号', desk.order.no)
  await desk.phone.tap('搜索')
  await desk.phone.tap('确认核销')
  await desk.phone.tap('确定')
  await desk.phone.sees('核销成功')
  // The lookahead refuses the text if the button for handing over still stands anywhere in it, so
  // a second handover can't be started.
  await desk.phone.sees(/^(?!.*确认核销).*已完成/)
  expect(desk.order.state).toBe('done')
})
