/*
 * Ships prizes through the shop's API as a page would: pieces are won into the bag, `quote` asks
 * for address, token and postage, and the `complete` it returns sends these back. Tests override
 * single fields of that form to see what is refused, or let the wallet fall short so that a bill
 * has to be paid at the bank first. Results are then read from `world` directly: wallet, bag and
 * list of shipments. `beforeEach` reassigns the shared variables, so the helpers work on the
 * current test's shop.
 */
import { beforeEach, expect, test } from 'vitest'
import { MINUTE } from '../../../src/domain/dates'
import { win } from '../../../tests/win'
import { openShop, type Shop } from '../../test-shop'

const CHEAP = 'D'
const DEAR = 'SP'

let { world, time, me, other, ask }: Shop = openShop()

beforeEach(() => {
  ;({ world, time, me, other, ask } = openShop())
  // The counts below are exact, so the bag may hold only what the test itself wins.
  world.lottery.bag.forget(me)
})

const bag = (owner = me) => world.lottery.bag.lying(owner.id).length
const shipped = () => world.lottery.shipments.of(me).length

async function quote(pieces: object[], more: object = {}) {
  const quoted = await ask('blind_box.pack_order', { pack_order: JSON.stringify(pieces), ...more })
  const address = JSON.stringify(quoted.address)
  const { token, express_price } = quoted
  // `again` is spread last and can replace any field. Unless a test overrides it, each call
  // repeats the same token, which is how a second request is known to belong to the first
  // shipment.
  const form = { pack_order: JSON.stringify(pieces), address, token, express_price, order_no: '', postage_coupon_id: 0, ...more }
  return { quoted, complete: (again: object = {}) => ask('blind_box.complete_order', { ...form, ...again }) }
}

test.each([
  ['a cheap piece', CHEAP, {}, '12.00'],
  ['a dear piece', DEAR, {}, '0.00'],
  ['a cheap piece to a far province', CHEAP, { address_id: 1 }, '20.00'],
])('postage of %s', async (_, tier, more, price) => {
  const { quoted } = await quote([win(world, tier)], more)
  expect(quoted).toMatchObject({ code: 0, express_price: price, needPay: false })
})

test('the balance pays the postage, and the pieces are on their way once', async () => {
  world.books.open(me, { cash: 2000 })
  const { complete } = await quote([win(world, CHEAP, 2)])
  expect((await complete()).code).toBe(0)
  // Whoever never got that answer learns it, whatever they have typed since; another shipment is not told so.
  expect((await complete({ remark: '放门口' })).code).toBe(0)
  // The token remembers what it sent: two pieces, not one. A changed remark is not compared, but a
  // changed number is.
  expect((await complete({ pack_order: JSON.stringify([win(world, CHEAP)]) })).code).toBe(1)
  // 2000 less one postage of 1200 leaves 800. The piece still in the bag is the one won for the
  // refused form.
  expect([me.purse.cash, bag(), shipped()]).toEqual([800, 1, 1])
})

test.each([
  [CHEAP, '赏品和运费已退回', '已退款'],
  [DEAR, '赏品已退回赏袋', '已取消'],
])('whoever was to get a piece of %s that the shop does not send reads what came back', async (tier, back, state) => {
  world.books.open(me, { cash: 2000 })
  const { complete } = await quote([win(world, tier)])
  await complete()
  const { shipments } = world.lottery
  const [shipment] = shipments.of(me)
  // Cancelling works here because no parcel has left yet; it also hands back the postage, which
  // only the cheap piece had.
  shipments.cancel(shipment)
  expect(world.messages.of(me, 2).map(({ text }) => text)).toContainEqual(expect.stringContaining(back))
  const { data } = await ask('new_order.detail', { id: shipment.id }, { method: 'GET' })
  expect(data.detail.status_text).toBe(state)
})

test('once some of it has left, nothing of a shipment goes back into the bag', async () => {
  // No balance is needed: the SP piece alone lifts the value high enough for free postage.
  await (await quote(['SP', 'A', 'B'].map((tier) => win(world, tier)))).complete()
  const { shipments } = world.lottery
  const [shipment] = shipments.of(me)
  time.now += 2 * MINUTE
  world.agenda.catchUp()
  expect(shipment.parcels).toHaveLength(1)
  expect(() => shipments.cancel(shipment)).toThrow('赏品已发出')
  expect(bag()).toBe(0)
})

test('nothing ships to an address or at a price that nobody was shown', async () => {
  world.books.open(me, { cash: 5000 })
  const { quoted, complete } = await quote([win(world, CHEAP)])
  expect((await complete({ express_price: '0.00' })).code).toBe(1)
  const { id } = quoted.address
  // Puts another address under the same id, while the form still carries the text that was quoted.
  await ask('user.address', { ...world.addresses.get(me.id, 1), id })
  expect(await complete()).toMatchObject({ code: 1, msg: '收货地址已变化，请确认后重新提交' })
  world.addresses.remove(me.id, id)
  expect((await complete()).code).toBe(1)
  expect([quoted.express_price, me.purse.cash, shipped()]).toEqual(['12.00', 5000, 0])
})

test('a prize that is not out yet leaves with no others', async () => {
  const later = world.lottery.boxes.seriesOf(3)
  // A series counts as out once `releasedAt` is not after the clock, so moving the clock by 1 is
  // enough below.
  later.releasedAt = time.now + 1
  const pieces = [win(world, CHEAP), win(world, CHEAP, 1, later)]
  // Both orders are tried, because one unreleased piece has to stop the pack order wherever it
  // stands.
  for (const order of [pieces, pieces.toReversed()]) expect((await quote(order)).quoted.msg).toContain('未出荷')
  time.now++
  expect((await quote(pieces)).quoted.code).toBe(0)
})

test('whoever looks at the postage again and again can send in the end', async () => {
  world.books.open(me, { cash: 2000 })
  const pieces = [win(world, CHEAP)]
  // 110 quotes exceed the 100 that are kept for one account, so the newest token has to survive
  // the trimming.
  for (let look = 0; look < 110; look++) await quote(pieces)
  expect((await (await quote(pieces)).complete()).code).toBe(0)
})

test('postage that was paid is good for its own shipment only', async () => {
  world.books.open(me, { cash: 0 })
  const mine = win(world, CHEAP)
  const { complete } = await quote([mine])
  const { msg: order_no, data } = await complete()
  // Hides the shop's `other` within this test: here it is a form with a foreign pack order.
  const other = { order_no, pack_order: JSON.stringify([win(world, DEAR)]) }
  const elsewhere = { order_no, address: JSON.stringify(world.addresses.get(me.id, 1)) }
  // The first round tries the foreign forms on the open bill, the second after the payment has
  // already shipped the right piece.
  for (const pay of [() => {}, () => world.bank.pay(data.order_str)]) {
    pay()
    for (const form of [other, elsewhere]) expect((await complete(form)).code).toBe(1)
  }
  expect((await complete({ order_no })).code).toBe(0)
  expect([bag(), shipped()]).toEqual([1, 1])
})

test('postage that is paid in Alipay is paid once, however often the request is sent', async () => {
  // Of 1200 postage the balance covers 200, so the bill is for 1000.
  world.books.open(me, { cash: 200 })
  const { quoted, complete } = await quote([win(world, CHEAP)])
  expect(quoted.needPay).toBe(true)
  const first = await complete()
  const again = await complete()
  // The repeated request gets the open bill again instead of a second one, and the piece stays in
  // the bag until the money arrives.
  expect([first.code, again.msg, bag()]).toEqual([200, first.msg, 1])
  world.bank.pay(first.data.order_str)
  const paid = await ask('blind_box.express_info', { order_no: first.msg })
  expect(paid.data.status).toBe(2)
  // The payment has shipped the piece by itself; this request only learns of it and must not ship
  // or charge again.
  expect((await complete({ order_no: first.msg, token: paid.data.token })).code).toBe(0)
  expect([me.purse.cash, bag(), shipped()]).toEqual([0, 0, 1])
})

test('a parcel has the remark that stood there last', async () => {
  world.books.open(me, { cash: 0 })
  const { complete } = await quote([win(world, CHEAP)])
  await complete({ remark: '打电话' })
  // The second request finds the open bill and replaces its remark, which the payment then copies
  // into the shipment.
  const { data } = await complete({ remark: '放门口' })
  world.bank.pay(data.order_str)
  expect(world.lottery.shipments.of(me).at(-1)?.remark).toBe('放门口')
})

test('a bill that nobody has paid does not stand in the way of a balance that pays by now', async () => {
  world.books.open(me, { cash: 200 })
  const { complete } = await quote([win(world, CHEAP)])
  const { data } = await complete()
  // With nothing left to cover, the request ships under a number of its own and leaves the earlier
  // bill open: 5000 - 1200 = 3800.
  world.books.open(me, { cash: 5000 })
  expect((await complete()).code).toBe(0)
  expect([me.purse.cash, bag(), shipped()]).toEqual([3800, 0, 1])
  // The late payment finds the piece gone, so its bill fails and neither wallet nor shipments
  // change.
  world.bank.pay(data.order_str)
  expect([me.purse.cash, shipped()]).toEqual([3800, 1])
})

test('postage for pieces that have left the bag meanwhile goes back', async () => {
  world.books.open(me, { cash: 0 })
  const piece = win(world, CHEAP)
  const { complete } = await quote([piece])
  const { msg, data } = await complete()
  // The piece changes hands between bill and payment, so shipping is refused when the money comes
  // in and the bank returns it.
  world.lottery.transfers.send(me, other, [{ series: piece.series_id, goods: piece.goods_id, num: 1 }])
  world.bank.pay(data.order_str)
  expect((await ask('blind_box.express_info', { order_no: msg })).data.status).toBe(3)
  expect([world.bank.isRefunded(msg), shipped()]).toEqual([true, 0])
})

test('a pack order goes as a whole or not at all', async () => {
  const [cheap, dear] = [win(world, CHEAP), win(world, DEAR)]
  const { complete } = await quote([cheap, dear])
  // Asks for three where the bag holds one: the answer is an error, but its data lists what could
  // still be shipped.
  const look = () => ask('blind_box.get_delivery_detail', { pack_order: JSON.stringify([{ ...cheap, num: 3 }, dear]) })
  expect(await look()).toMatchObject({ code: 1, data: [cheap, dear] })
  await ask('blind_box.bag_lock', { ...dear, is_lock: 1 })
  expect(await look()).toMatchObject({ code: 1, data: [cheap] })
  // The quote dates from before the lock, so the pieces are checked again on completion, and the
  // unlocked one stays too.
  expect(await complete()).toMatchObject({ code: 1, msg: '赏品已锁，操作前请先解锁' })
  expect([bag(), shipped()]).toEqual([2, 0])
  expect((await quote([{ ...cheap, num: 2 }])).quoted.code).toBe(1)
  // All 101 pieces are in the bag, so it is the limit of 100 that refuses them.
  expect((await quote([win(world, CHEAP, 101)])).quoted).toMatchObject({ code: 1, msg: '发货赏品数量上限为100~' })
  expect((await quote([win(world, CHEAP, 1, world.lottery.boxes.seriesOf(16))])).quoted.code).toBe(1)
})
