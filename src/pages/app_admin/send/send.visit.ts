/*
 * Sends goods from the owner's list: part of an order, an order whose answer is slow, an order
 * that changed meanwhile, and goods given in exchange. The sending page starts with everything
 * sendable selected, so tapping a name takes it out. What counts in the end is which lines the
 * order's parcels hold, and whether the list shows the new state without being asked.
 */
import { expect, test } from 'vitest'
import { buy } from '../../../../tests/buy'
import { visit } from '../../../../tests/visit'

test('goods leave with a number that the carrier gives, and the list shows it', async () => {
  const phone = await visit('/pages/app_admin/order/order', { as: 'owner', world: (world) => void buy(world, { kinds: 2 }) })
  const [order] = phone.world.sales.all.slice(-1)
  await phone.type('订单号', order.no)
  await phone.tap('搜索')
  await phone.tap('发货')
  await phone.tap('确认发货')
  await phone.sees('请选择快递公司')
  await phone.tap('请选择')
  // The wheel is confirmed as it stands, which chooses the entry it rests on.
  await phone.tap('确定')
  await phone.tap('获取面单')
  // The number has to be requested before the goods can be sent with it.
  await phone.until(() => phone.asked('app_admin.order_waybill').length)
  // Takes the second of the two lines out, so that only the first leaves.
  await phone.tap(order.lines[1].name)
  await phone.tap('确认发货')
  await phone.sees('部分发货')
  expect(order.parcels.map(({ lines }) => lines)).toEqual([[order.lines[0]]])
})

test('whoever goes back before it is known that goods have left sees it in the list', async () => {
  const phone = await visit('/pages/app_admin/order/order?num=1', { as: 'owner', world: (world) => void buy(world) })
  const [order] = phone.world.sales.all.slice(-1)
  await phone.tap('发货')
  await phone.tap('无需物流')
  await phone.type('请输入物流内容', '同事顺路带去')
  // The answer to the sending is held back until answer() is called, which leaves time to return
  // to the list.
  const answer = phone.holds('app_admin.order_send')
  await phone.tap('确认发货')
  await phone.back()
  await phone.sees(order.no)
  answer()
  // The order leaves the list once the answer is in, without a further tap.
  await phone.misses(order.no)
})

test('whoever is told that something has left meanwhile sees what, and sends the rest', async () => {
  const phone = await visit('/pages/app_admin/order/order', { as: 'owner', world: (world) => void buy(world, { kinds: 3 }) })
  const [order] = phone.world.sales.all.slice(-1)
  const [first, second, third] = order.lines
  await phone.type('订单号', order.no)
  await phone.tap('搜索')
  await phone.tap('发货')
  // With the third line taken out, the first and second are about to be sent.
  await phone.tap(third.name)
  await phone.tap('无需物流')
  await phone.type('请输入物流内容', '同事顺路带去')
  // The first line leaves behind the open page, so the request that still includes it is refused.
  phone.world.parcels.sendNow(order, [first], { content: '已自提' })
  await phone.tap('确认发货')
  await phone.sees('请刷新后重试')
  // A disabled entry shows that the page has taken in the new state. Confirming before that would
  // send the first line again.
  await phone.until(() => phone.element.querySelector('[aria-label][disabled]'))
  await phone.tap('确认发货')
  await phone.sees('部分发货')
  // The second attempt sends only the second line; the third stays unselected, as the owner left
  // it.
  expect(order.parcels.map(({ lines }) => lines)).toEqual([[first], [second]])
})

test('what came back to be exchanged is sent anew, though it left before', async () => {
  const phone = await visit('/pages/app_admin/order/order', {
    as: 'owner',
    world(world) {
      const order = buy(world, { kinds: 2 })
      const sending = { carrier: '云鹿速运', no: 'YL1234567' }
      world.parcels.sendNow(order, order.lines, { ...sending, remark: '' })
      // Its buyer has had it for a while.
      for (const stop of order.parcels[0].stops) stop.at -= 86_400_000
      // Only the first of the two lines is to be exchanged, so the new parcel must not contain the
      // second.
      const claim = world.claims.ask(order, [order.lines[0]], { kind: 'exchange', reason: '商品破损' })
      world.claims.agree(claim)
      world.claims.sendBack(claim, { ...sending, mobile: '' })
    },
  })
  const [order] = phone.world.sales.all.slice(-1)
  await phone.tap('售后')
  await phone.tap('处理售后')
  // Agreeing that the goods came back leads on to the choice of a carrier for the new ones.
  await phone.tap('确认')
  await phone.tap('请选择')
  await phone.tap('确定')
  // The number differs from that of the earlier parcels, so the new one can be told apart.
  await phone.type('快递单号', 'YL7654321')
  await phone.tap('确认发货')
  await phone.sees('换新商品已发出')
  expect(order.parcels.at(-1)).toMatchObject({ no: 'YL7654321', lines: [order.lines[0]] })
})
