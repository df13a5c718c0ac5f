/*
 * Visits the list of orders that go through the partner: choosing what is to be sent, cancelling,
 * following a parcel, receiving it and asking for an exchange. Orders are bought directly in the
 * simulated world before the page opens, and moving the clock makes them travel. Where another
 * page takes over, its params are read from the page stack to see what was handed on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readParams } from '@/domain/params'
import type { Order } from '../../../../service/world/sales/order'
import { buy } from '../../../../tests/buy'
import { emptyPage, visit } from '../../../../tests/visit'

const ORDERS = '/plugins/jingdong/advancedCar/advancedCar'
const EXCHANGES = '/plugins/jingdong/requestExchange/requestExchange'
const MINUTE = 60_000

// The second test moves the date with setSystemTime, which needs a faked one; real timers go on.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))

test('what prizes were turned into is chosen, and goes to the checkout for its freight', async () => {
  let orders: Order[] = []
  const phone = await visit(ORDERS, {
    as: 'collector',
    world(world) {
      const waiting = { from: 'partner', given: true, waits: true, address: undefined } as const
      // One order with two kinds and one with a single kind, so that the number on the button
      // tells which was chosen.
      orders = [buy(world, { ...waiting, kinds: 2 }), buy(world, waiting)]
      // A percent sign and a space are what a link handles badly when it is not encoded properly;
      // the name is read back from the params below.
      orders[1].lines[0].name = '100%纯棉 浴巾'
    },
  })
  const [two, one] = orders
  await phone.tap('去发货(0)')
  await phone.sees('请选择商品~')
  await phone.tap(/^选择 100%/)
  await phone.tap('去发货(1)')
  await phone.arrives('/plugins/jingdong/advancedOrder/advancedOrder')
  // Takes the params of the topmost page. `more` has to be empty, or goods nobody chose would have
  // come along.
  const [line, ...more] = readParams<{ sku_id: string; sku_name: string }[]>(phone.page().$pages.stack().at(-1)!.options.params)!
  expect([line.sku_id, line.sku_name, more.length]).toEqual([one.no, expect.stringContaining('100%纯棉'), 0])

  await phone.back()
  await phone.sees('去发货(0)')
  // The goods of one order leave together.
  await phone.tap(new RegExp(`^选择 ${two.lines[0].name}`))
  // One tap on one of the goods takes the count from 0 to 2, as its order has two kinds.
  await phone.sees('去发货(2)')
  await phone.tap('取消订单')
  await phone.tap('确定')
  await phone.sees('去发货(0)')
  await phone.tap('已取消')
  const cancelled = await phone.until(() => phone.element.querySelector('.advanced-cancel-order li'))
  expect(cancelled.textContent).not.toContain('已完成')
})

test('what has left is followed and received, and leaves its list', async () => {
  let order!: Order
  const phone = await visit(`${ORDERS}?selectedTypeId=2`, {
    as: 'collector',
    pages: [emptyPage(EXCHANGES)],
    world: (world) => void (order = buy(world, { from: 'partner' })),
  })
  await phone.sees(order.no)
  // It hasn't left yet.
  await phone.misses('确认收货')
  // The same order has left after these four minutes, so it can be followed and then received.
  vi.setSystemTime(Date.now() + 4 * MINUTE)
  await phone.tap('查看物流')
  await phone.sees('正在派件')
  await phone.back()

  await phone.tap('确认收货')
  await phone.tap('确定')
  await phone.misses(order.no)
  await phone.tap('已完成')
  await phone.sees(order.no)
  // The buttons are compared as one run of text, which fixes their order too.
  expect(phone.text()).toMatch(/申请换货 查看物流 产品/)
  await phone.tap('产品咨询热线')
  // Refusing the permission has to end in a hint and not in silence.
  await phone.tap('不允许拨号')
  await phone.sees('请开启拨号权限')
  await phone.tap(/换货 ?申请/)
  await phone.arrives(EXCHANGES)
})

test('where the partner replaces single goods only, each has its own way there, and the card itself none', async () => {
  let order!: Order
  const phone = await visit(`${ORDERS}?selectedTypeId=2`, {
    as: 'collector',
    pages: [emptyPage(EXCHANGES)],
    world(world) {
      world.partner.exchanges = false
      // The purchase is entered thirty minutes in the past, so the order is well under way when
      // the page opens. catchUp() carries it out at once; until then `order` has no value.
      world.agenda.at(world.now() - 30 * MINUTE, () => void (order = buy(world, { from: 'partner', kinds: 2 })))
      world.agenda.catchUp()
    },
  })
  await phone.sees(order.no)
  // HTML doesn't allow a button within a button, so a card holding buttons for single goods can't
  // be one itself.
  expect(phone.element.querySelector('button button')).toBeNull()
  await phone.tap('申请换货')
  await phone.arrives(EXCHANGES)
  expect(phone.page().$pages.stack().at(-1)!.options.params).toContain('child_order_sn')
})
