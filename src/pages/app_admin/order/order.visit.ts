/*
 * Covers the owner's list of orders: claims decided in place, the filter by day, the search with
 * its history, and loading more while scrolling. Most setups are purchases made in the world
 * before the page opens. Where timing matters, the world or the clock is changed while the page is
 * already open, and the list must cope with that.
 */
import { expect, test, vi } from 'vitest'
import { dayStart, SECOND } from '@/domain/dates'
import type { World } from '../../../../service/world'
import { stores } from '../../../../service/world/parcels/places'
import { buy } from '../../../../tests/buy'
import { visit } from '../../../../tests/visit'

const PAGE = '/pages/app_admin/order/order'

function askBack(world: World) {
  const order = buy(world)
  world.claims.ask(order, order.lines, { kind: 'refund', reason: '不想要了' })
}

test('what somebody wants back is decided in the list', async () => {
  const phone = await visit(PAGE, { as: 'owner', world: askBack })
  const [claim] = phone.world.claims.all()
  await phone.sees('买家申请取消')
  await phone.tap('售后')
  await phone.sees('仅退款')
  await phone.tap('处理售后')
  await phone.sees('同意后全额退款')
  // An order that has not been sent is refunded in full, so no amount can be entered.
  expect(phone.element.querySelector('[aria-label="退款金额"]')).toBeNull()
  await phone.tap('拒绝')
  await phone.tap('确认')
  await phone.sees('请填写拒绝理由')
  // The missing reason is caught in the form, before anything is sent.
  expect(phone.asked('app_admin.order_refund')).toHaveLength(0)
  await phone.tap('同意')
  await phone.tap('确认')
  await phone.sees('已退款')
  expect(claim.refund).toBeDefined()
  await phone.misses('处理售后')
})

test('goods that never came back are refused, with a word to whoever says that they sent them', async () => {
  const phone = await visit(PAGE, {
    as: 'owner',
    world(world) {
      // With a store and no address the goods are collected, so handing them over is enough for
      // the buyer to have them.
      const order = buy(world, { store: stores[0], address: undefined })
      world.parcels.handOver(order)
      const claim = world.claims.ask(order, order.lines, { kind: 'return', reason: '不喜欢' })
      // The claim must be agreed to before the buyer can send goods back, and only then can the
      // owner say that nothing arrived.
      world.claims.agree(claim)
      world.claims.sendBack(claim, { carrier: 'x', no: '1', mobile: '' })
    },
  })
  const [claim] = phone.world.claims.all()
  await phone.tap('售后')
  await phone.tap('处理售后')
  await phone.tap('未收到')
  await phone.tap('确认')
  await phone.sees('请填写拒绝理由')
  await phone.type('给买家的留言', '快递单号查无此件')
  await phone.tap('确认')
  await phone.sees('商家已拒绝')
  // The message to the buyer is stored as the answer, and no refund comes about.
  expect([claim.state, claim.answer, claim.refund]).toEqual(['refused', '快递单号查无此件', undefined])
})

test('after midnight "今天" is the new day', async () => {
  const phone = await visit(PAGE, { as: 'owner', world: (world) => void buy(world) })
  await phone.sees('待发货')
  await phone.tap('时间：全部时间')
  await phone.tap('今天')
  await phone.tap('确认')
  await phone.misses('全部时间')
  await phone.sees('联系买家')
  // Only Date is replaced, so timers go on running and the open page can notice the change. Two
  // seconds into the next day, the order bought before counts as yesterday's and leaves the list.
  vi.useFakeTimers({ toFake: ['Date'], now: dayStart(Date.now(), 1) + 2 * SECOND })
  await phone.sees('暂无订单')
})

test('whoever thinks better of a search has the orders as they were', async () => {
  const phone = await visit(PAGE, { as: 'owner', world: (world) => void buy(world) })
  await phone.type('订单号', '小熊')
  await phone.tap('搜索')
  await phone.sees('全部时间')
  // The history of searches opens with the focus, and typing alone sends no search.
  phone.element.querySelector('input')!.focus()
  await phone.type('订单号', '另一个')
  await phone.sees('历史搜索')
  await phone.tap('取消')
  await phone.misses('历史搜索')
  // The last request still has the first keyword, so the abandoned one never reached the list.
  expect(phone.asked('app_admin.order_list').at(-1)).toMatchObject({ keyword: '小熊' })
})

test('an order that comes in while somebody scrolls puts no other one there twice', async () => {
  const phone = await visit(PAGE, { as: 'owner', world: (world) => void Array.from({ length: 12 }, () => buy(world)) })
  await phone.sees('联系买家')
  // An order that arrives after the first rows are shown may push the others down by one, so that
  // the next page could begin with a row already listed.
  buy(phone.world)
  await phone.scrollDown()
  const numbers = () => phone.page().list.rows.map(({ order_no }: { order_no: string }) => order_no)
  await phone.until(() => numbers().length > 10)
  // A Set keeps the first of equal numbers in their order, so the two lists differ only if some
  // number occurs twice.
  expect(numbers()).toEqual([...new Set(numbers())])
})
