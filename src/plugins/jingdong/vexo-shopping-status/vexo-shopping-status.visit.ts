/*
 * Walks a phone through the order list, the order detail page and the choice of goods to give
 * back, against orders that stand in a simulated world. `ordered` and `paidDeposit` place their
 * order while the world is made, before the page opens, so the page reads it like one that existed
 * already. From there a test taps, moves the clock, or changes the order in the world, and
 * compares what the page shows with what was asked of the servers. Orders travel from tab to tab
 * by time alone, so each jump of the clock has to come before the step that counts on it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readParams } from '@/domain/params'
import type { World } from '../../../../service/world/index'
import type { Order } from '../../../../service/world/sales/order'
import { buy } from '../../../../tests/buy'
import { emptyPage, visit, type VisitOptions } from '../../../../tests/visit'

const ORDERS = '/plugins/jingdong/vexo-shopping-status/vexo-shopping-status'
const DETAIL = '/plugins/jingdong/vexo-shopping-order-detail/vexo-shopping-order-detail'
const APPLICATION = '/plugins/jingdong/vexo-shopping-after-sales/vexo-shopping-after-sales'
const MINUTE = 60_000

// With `Date` faked and timers left real, the date stands still until a test moves it, while
// waiting for the page works as usual.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
/**
 * Reads the faked date, so calls add up: `wait(3)` and later `wait(10)` end 13 minutes after the
 * start.
 */
const wait = (minutes: number) => vi.setSystemTime(Date.now() + minutes * MINUTE)

async function ordered(options: Parameters<typeof buy>[1] = {}, more: VisitOptions & { at?: string } = {}) {
  // Filled by the `world` callback, so `visit` has to run that before its promise resolves.
  let order!: Order
  const world = (made: World) => void (order = buy(made, { from: 'market', ...options }))
  // `more` is spread last and may replace `as` or `pages`. A `world` given there would replace the
  // one that buys, and `order` would stay undefined.
  const phone = await visit(more.at ?? ORDERS, { as: 'collector', world, pages: [emptyPage(APPLICATION)], ...more })
  return { phone, order }
}

test('an unpaid order is cancelled on its page, and its list knows', async () => {
  const { phone, order } = await ordered({ unpaid: true })
  await phone.tap(`订单 ${order.no}`)
  await phone.sees(/待付款 待发货 待收货 已完成 配送信息 .*下单状态：待支付/)
  await phone.tap('取消订单')
  await phone.tap('暂不取消')
  // Backing out of the dialog must leave the order untouched in the world, not just on the page.
  expect(order.state).toBe('unpaid')
  await phone.tap('取消订单')
  await phone.tap('确认取消')
  await phone.arrives(ORDERS)
  await phone.sees('订单已取消')
  await phone.sees('暂无数据')
})

test('an order that was cancelled on another phone stands as it is once somebody tries to change it', async () => {
  const { phone, order } = await ordered({ unpaid: true })
  await phone.tap(`订单 ${order.no}`)
  await phone.sees('取消订单')
  // Happens behind the page's back: the button is still there, and the next taps act on a state
  // that is out of date.
  phone.world.sales.cancel(order)
  await phone.tap('取消订单')
  await phone.tap('确认取消')
  await phone.sees('订单状态已变化')
  // The button goes once the page has taken over the state it was told of.
  await phone.until(() => !phone.text().includes('取消订单'))
})

test('an order is paid again at the checkout, and shows in the tab where it then stands', async () => {
  const { phone, order } = await ordered({ unpaid: true })
  await phone.tap('继续付款')
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.tap('确认付款')
  await phone.tap('确定')
  await phone.arrives(ORDERS)
  await phone.sees(new RegExp(`${order.no} .*申请售后`))
  // Nobody tapped a tab here, so the page itself has to move to status 3 after the payment.
  expect(phone.page().currentStatus).toBe(3)
  // Starts over at the address on top of the stack, so the order has to be found without anything
  // the page held in memory.
  await phone.restart(phone.page().$pages.stack().at(-1).address)
  await phone.sees(new RegExp(`${order.no} .*申请售后`))
})

test('goods are chosen to be given back: all of them, or some', async () => {
  const { phone, order } = await ordered({ kinds: 2 }, { at: `${ORDERS}?status=3` })
  // Looks at the top of the stack, so it tells something useful after `arrives(APPLICATION)`.
  const claim = () => readParams(phone.page().$pages.stack().at(-1)!.options.params)
  await phone.tap('申请售后')
  await phone.tap('下一步')
  await phone.arrives(APPLICATION)
  // `toEqual` doesn't convert: `refund_way` is the string '1' for a whole order, but the number 2
  // for a part of it further down.
  const whole = { order_id: order.id, currentStatus: 3, scaleType: 1, refund_way: '1' }
  expect(claim()).toEqual(whole)

  await phone.back()
  // Ten minutes send the goods on their way, which is why the second claim starts from 待收货 and
  // carries `currentStatus` 4 instead of 3.
  wait(10)
  await phone.tap('待收货')
  await phone.tap('申请售后')
  await phone.tap(`选择 ${order.lines[0].name}`)
  await phone.tap('下一步')
  await phone.arrives(APPLICATION)
  // Goods start out chosen, so the tap on the first of the two kinds takes it out, and `detail_id`
  // 2 is what remains.
  expect(claim()).toEqual({ ...whole, currentStatus: 4, scaleType: 2, refund_way: 2, detail: [{ detail_id: 2, num: 1 }] })
})

test('what is on its way is followed by the number of its receiver, and received', async () => {
  const { phone, order } = await ordered({}, { at: `${ORDERS}?status=4` })
  wait(3)
  await phone.page().$pages.open(DETAIL, { id: order.id })
  await phone.tap('查看物流')
  await phone.sees(/运输中.*已揽收/)
  // Extra fields are ignored, but the array must have the same length: one request, for this
  // receiver and carrier.
  expect(phone.asked('question.express')).toMatchObject([
    { mobile: order.address!.mobile, express: order.parcels[0].carrier.code },
  ])
  await phone.back()
  await phone.tap('确认收货')
  await phone.tap('确定')
  await phone.arrives(ORDERS)
  await phone.tap('已完成')
  await phone.sees(new RegExp(`${order.no} .*查看详情`))
  expect(phone.text()).not.toMatch(/申请售后|确认收货 /)
})

test('every parcel of an order can be followed, and what has left can not be paid back while others wait', async () => {
  const { phone, order } = await ordered({ kinds: 5 }, { at: `${ORDERS}?status=3` })
  wait(3)
  await phone.page().$pages.open(DETAIL, { id: order.id })
  // After three minutes two of the five kinds have left. That leaves 5 - 2 = 3 to be paid back,
  // the `detail_id`s 3, 4 and 5 below.
  await phone.until(() => phone.text().match(/已发货/g)?.length === 2)
  await phone.tap('查看物流')
  await phone.sees('1个包裹已发出')
  await phone.back()
  await phone.tapOn('.market-order > footer button')
  await phone.tap('下一步')
  await phone.arrives(APPLICATION)
  const { detail } = readParams<{ detail: { detail_id: number }[] }>(phone.page().$pages.stack().at(-1)!.options.params)!
  expect(detail.map(({ detail_id }) => detail_id)).toEqual([3, 4, 5])

  wait(10)
  await phone.back()
  await phone.tap('查看物流')
  await phone.sees('3个包裹已发出')
  await phone.tap(`包裹 ${order.parcels[2].no}`)
  await phone.sees(/派送中|运输中|已送达/)
  // Earlier requests may concern other parcels; the last one has to follow the parcel that was
  // tapped.
  expect(phone.asked('question.express').at(-1)).toMatchObject({ express_no: order.parcels[2].no })
})

/** An order whose deposit is paid, and when the rest is due. */
async function paidDeposit() {
  let due = 0
  const world = ({ accounts: { all }, addresses, bank, goods, now, sales }: World) => {
    const [me] = all
    // Needs goods with a deposit whose presale is running by the world's clock; without any, the
    // next line throws.
    const found = goods.market.goods.find(({ preSale }) => preSale?.deposit && preSale.from < now() && preSale.to > now())!
    const pieces = [{ goods: found, style: found.styles[0], count: 1 }]
    bank.pay(sales.bill(sales.order(me, { seller: 'market', pieces, address: addresses.defaultOf(me.id), outside: true })))
    due = found.preSale!.due
  }
  // The order of the properties matters: `due` is read after the awaited visit has run `world`.
  // Written first, it would still be 0.
  return { phone: await visit(ORDERS, { as: 'collector', world }), due }
}

test('a deposit whose rest nobody pays is lost, and its owner learns that', async () => {
  const { phone, due } = await paidDeposit()
  // `due` is when paying the rest begins, so the jump has to reach beyond the whole period: 4 × 24
  // × 60 minutes are four days.
  vi.setSystemTime(due + 4 * 24 * 60 * MINUTE)
  await phone.page().$pages.open('/pages/user-center/user-message/user-message')
  await phone.tap('系统通知')
  await phone.tap(/^您未在期限内支付.*不予退还/)
  await phone.arrives(DETAIL)
  await phone.sees(/尾款支付已结束.*下单状态：部分支付/)
  await phone.page().$pages.open(ORDERS)
  await phone.sees(/前未支付尾款，定金不予退还/)
  // The button is still offered, but now answers with the loss instead of a checkout.
  await phone.tap('付尾款')
  await phone.sees('尾款支付已结束，定金不予退还')
})

test('what is left after a deposit is paid in its time, not before', async () => {
  const { phone, due } = await paidDeposit()
  await phone.tap('付尾款')
  await phone.sees(/尾款将于.*开始支付 确定/)
  await phone.tap('确定')
  await phone.arrives(ORDERS)
  // One minute after `due` the same tap that was put off before leads to the checkout.
  vi.setSystemTime(due + MINUTE)
  await phone.tap('付尾款')
  await phone.sees(/收件人.*合计：￥\d/)
  expect(phone.text()).not.toContain('优惠券')
})
