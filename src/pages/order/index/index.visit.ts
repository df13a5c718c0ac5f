/*
 * Follows orders through the tabs of the order page: paying, receiving, cancelling, searching, and
 * opening with various queries. buy() puts the orders into the world before the page opens, and
 * the tests then change them by taps or behind the page's back. The screen has to keep up in
 * either case. inTabs() tells which tabs are chosen, and wait() moves the clock on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Order } from '../../../../service/world/sales/order'
import { buy } from '../../../../tests/buy'
import { visit, type Visit } from '../../../../tests/visit'

const CENTRE = '/pages/order/index/index'
const MINUTE = 60_000

// Just the Date is replaced. Timers stay real, so the waiting in sees() and until() goes on
// working.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
/**
 * Nothing is waited for: the clock jumps ahead, by 600,000 ms for ten minutes.
 */
const wait = (minutes: number) => vi.setSystemTime(Date.now() + minutes * MINUTE)

/** The tabs that the person is in. */
const inTabs = (phone: Visit, ...names: string[]) =>
  phone.until(() => {
    // The chosen tabs are joined in the order of the page, such as '盲盒,待发货'. Without names both
    // sides are empty text, so the check then asks that no tab is chosen.
    const chosen = [...phone.element.querySelectorAll<HTMLElement>('[role=tab][aria-selected=true]')]
    return chosen.map(({ innerText }) => innerText).join() === names.join()
  }, `Not in ${names.join()}`)

test('an order is paid, sent and received, and the page shows where it stands each time', async () => {
  let order!: Order
  const phone = await visit(CENTRE, { as: 'collector', world: (world) => void (order = buy(world, { unpaid: true })) })
  await phone.sees(order.no)
  await phone.tap('付款')
  await phone.tap('微信支付')
  await phone.tap('去支付')
  await phone.tap('确认付款')
  await inTabs(phone, '盲盒', '待发货')
  await phone.sees(order.no)
  expect(phone.text()).not.toContain('确认收货')

  // Nobody sends the order by hand; ten minutes later it is found among those on their way.
  wait(10)
  await phone.tap('待收货')
  await phone.sees(order.no)
  await phone.tap('确认收货')
  await phone.tap('确定')
  await inTabs(phone, '盲盒', '已完成')
  await phone.sees(/评价/)
  expect(order.state).toBe('done')
})

test('an unpaid order is cancelled, and leaves the person in the tab where they were', async () => {
  let order!: Order
  const phone = await visit(`${CENTRE}?status=1`, {
    as: 'collector',
    world: (world) => void (order = buy(world, { unpaid: true })),
  })
  await phone.sees(order.no)
  await phone.tap('取消')
  // The first tap opens the question and this one, on the button of the same name, turns it down.
  // The order must still be unpaid.
  await phone.tap('取消')
  expect(order.state).toBe('unpaid')
  await phone.tap('取消')
  phone.refuses('order.cancel', '订单已支付，不能取消')
  await phone.tap('确定')
  await phone.sees('订单已支付，不能取消')
  await phone.tap('确定')
  phone.recovers('order.cancel')
  await phone.tap('取消')
  await phone.tap('确定')
  await phone.sees('暂无相关订单')
  expect(order.state).toBe('closed')
  await inTabs(phone, '盲盒', '待付款')
})

test('an order that was cancelled on another phone leaves its tab once somebody tries to change it', async () => {
  let order!: Order
  const phone = await visit(`${CENTRE}?status=1`, {
    as: 'collector',
    world: (world) => void (order = buy(world, { unpaid: true })),
  })
  await phone.sees(order.no)
  // Cancelled in the world alone, so the page goes on showing the order until the attempt to pay
  // is refused and the list is renewed.
  phone.world.sales.cancel(order)
  await phone.tap('付款')
  await phone.sees('订单已关闭')
  await phone.sees('暂无相关订单')
})

test('quick changes of the tab never mix their lists', async () => {
  let orders: Order[] = []
  const phone = await visit(CENTRE, {
    as: 'collector',
    // The array is truthy, so the expression ends in undefined and the callback gives nothing
    // back.
    world: (world) => (orders = [buy(world, { unpaid: true }), buy(world)]) && undefined,
  })
  const [unpaid, paid] = orders
  await phone.sees(unpaid.no)
  // The list of 待付款 is held back until the next tab shows its own, and arrives late. It must
  // neither replace that list nor turn up when the tab is opened again.
  const release = phone.holds('new_order.list', 1)
  await phone.tap('待付款')
  await phone.tap('待发货')
  await phone.sees(paid.no)
  release()
  await phone.tap('已完成')
  await phone.sees('暂无相关订单')
  await phone.tap('待发货')
  await phone.sees(paid.no)
  expect(phone.text()).not.toContain(unpaid.no)
})

test('a search holds in every tab until the page is opened anew', async () => {
  let orders: Order[] = []
  const phone = await visit(CENTRE, { as: 'collector', world: (world) => void (orders = [buy(world), buy(world, { kinds: 2 })]) })
  const [one, two] = orders
  await phone.sees(one.no)
  await phone.tap('搜索订单')
  // The search takes the name of a goods as well as a number. The second line is chosen because
  // the other order has just one kind.
  await phone.type('请输入订单号', two.lines[1].name)
  await phone.tap('搜索')
  await phone.arrives(CENTRE)
  await phone.misses(one.no)
  await phone.sees(two.no)
  await phone.sees('您或许会喜欢')
  // Neither order is unpaid, and the text for an empty search shows that the search still holds in
  // this tab.
  await phone.tap('待付款')
  await phone.sees('暂无您搜索的订单')

  // The phone has ended the app while the number was copied elsewhere.
  await phone.tap('搜索订单')
  await phone.type('请输入订单号', one.no)
  phone.page().$pages.renew()
  await phone.tap('搜索')
  await phone.sees(one.no)
  expect(phone.text()).not.toContain(two.no)

  // Opening the page anew drops the search, so both orders are back.
  await phone.page().$pages.relaunch(CENTRE)
  await phone.sees(two.no)
  await phone.sees(one.no)
})

// Each row pairs a query with the tabs that must be chosen. Several values of isActive share a
// section: 1, 2 and 5 lead to 卡券, 3 and 4 to 京东. A status is read by its section: 3 is 待收货 in 盲盒,
// 已完成 in 卡券 and 待发货 in 商城. For 7 no tab is chosen at all.
test.each([
  ['', ['盲盒', '全部']],
  ['isActive=0&status=3', ['盲盒', '待收货']],
  ['isActive=6', ['盲盒', '全部']],
  ['isActive=1&status=3', ['卡券', '已完成']],
  ['isActive=2&status=0', ['卡券', '全部']],
  ['isActive=5&status=0', ['卡券', '全部']],
  ['isActive=3&status=2', ['京东', '待发货']],
  ['isActive=4&status=0', ['京东', '待发货']],
  ['isActive=8', ['商城', '待付款']],
  ['isActive=8&status=3', ['商城', '待发货']],
  ['isActive=7', []],
])('opened with "%s" it begins in %j', async (query, names) => {
  const phone = await visit(`${CENTRE}?${query}`, { as: 'collector' })
  await inTabs(phone, ...names)
})

test('what was paid elsewhere has moved on when its list comes back', async () => {
  let order!: Order
  const phone = await visit(`${CENTRE}?isActive=8`, {
    as: 'collector',
    world: (world) => void (order = buy(world, { from: 'market', unpaid: true })),
  })
  await phone.tap(`订单 ${order.no}`)
  await phone.sees('下单状态')
  // Paid in the world while the details lie over the list, so the list learns of it only by asking
  // again on the way back.
  phone.world.bank.pay(phone.world.sales.bill(order))
  await phone.back()
  await phone.misses(order.no)
  await phone.tap('待发货')
  await phone.sees(order.no)
})
