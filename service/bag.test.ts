/*
 * Sends pieces out of the bag through the shop's endpoints and checks what becomes of the purse,
 * the bag and the shipments. `win` lays pieces into a bag that was emptied before the test.
 * `quote` asks for the postage and hands back `complete`, which fills its form with the quote's
 * address and token, so quoting comes first. Purses count in cents, while prices arrive as text in
 * yuan.
 */
import { beforeEach, expect, test } from 'vitest'
import { openShop, type Shop } from './test-shop'

const DAY = 24 * 3_600_000
const CLASSIC = 1
const CHEAP = 'D'
const DEAR = 'SP'

let { world, time, me, other, ask }: Shop = openShop()

beforeEach(() => {
  ;({ world, time, me, other, ask } = openShop())
  // Emptied in place, so that the counts below start from zero whatever the new shop had put
  // there.
  world.lottery.bag.of(me.id).splice(0)
})

/** Puts pieces of a tier into my bag, and tells how a pack order names one of them. */
function win(tier: string, num = 1, series = world.lottery.boxes.seriesOf(CLASSIC)) {
  const prize = series.prizes.find((one) => one.tier === tier)!
  const draw = { id: 1, at: time.now, person: me, series, won: [{ prize, num, reason: 'drawn' as const }] }
  world.lottery.bag.put(draw as Parameters<typeof world.lottery.bag.put>[0])
  return { series_id: series.id, goods_id: prize.id, num }
}
const bag = (owner = me) => world.lottery.bag.lying(owner.id).length
const shipped = () => world.lottery.shipments.of(me).length

/**
 * `more` goes into the quote and the form alike, `again` into a single completion. The token stays
 * the same, so calling `complete` twice repeats one request.
 */
async function quote(pieces: object[], more: object = {}) {
  const quoted = await ask('blind_box.pack_order', { pack_order: JSON.stringify(pieces), ...more })
  const address = JSON.stringify(quoted.address)
  const form = { pack_order: JSON.stringify(pieces), address, token: quoted.token, order_no: '', postage_coupon_id: 0, ...more }
  return { quoted, complete: (again: object = {}) => ask('blind_box.complete_order', { ...form, ...again }) }
}

test.each([
  ['a cheap piece', CHEAP, {}, '12.00'],
  ['a dear piece', DEAR, {}, '0.00'],
  ['a cheap piece to a far province', CHEAP, { address_id: 1 }, '20.00'],
])('postage of %s', async (_, tier, more, price) => {
  const { quoted } = await quote([win(tier)], more)
  expect(quoted).toMatchObject({ code: 0, express_price: price, needPay: false })
})

test('the balance pays the postage, and the pieces are on their way once', async () => {
  world.books.open(me, { cash: 2000 })
  // Two cheap pieces share one parcel and one postage: 2000 - 1200 leaves 800. The second
  // completion is refused and takes nothing more.
  const { complete } = await quote([win(CHEAP, 2)])
  expect((await complete()).code).toBe(0)
  expect((await complete()).code).toBe(1)
  expect([me.purse.cash, bag(), shipped()]).toEqual([800, 0, 1])
})

test('postage that is paid in Alipay is paid once, however often the request is sent', async () => {
  world.books.open(me, { cash: 200 })
  const { quoted, complete } = await quote([win(CHEAP)])
  expect(quoted.needPay).toBe(true)
  // The purse holds 200 of the 1200, so this answers 200 with an Alipay order, whose number stands
  // in `msg`. The repeat names the same number, and the piece stays in the bag until the paid
  // order is completed with its new token.
  const first = await complete()
  const again = await complete()
  expect([first.code, again.msg, bag()]).toEqual([200, first.msg, 1])
  world.bank.pay(first.data.order_str)
  const paid = await ask('blind_box.express_info', { order_no: first.msg })
  expect(paid.data.status).toBe(2)
  expect((await complete({ order_no: first.msg, token: paid.data.token })).code).toBe(0)
  expect([me.purse.cash, bag(), shipped()]).toEqual([0, 0, 1])
})

test('a bill that nobody has paid does not stand in the way of a balance that pays by now', async () => {
  world.books.open(me, { cash: 200 })
  const { complete } = await quote([win(CHEAP)])
  const { data } = await complete()
  // Now the balance covers the whole postage: 5000 - 1200 = 3800. Paying the old bill afterwards
  // neither changes the purse nor sends a second parcel.
  world.books.open(me, { cash: 5000 })
  expect((await complete()).code).toBe(0)
  expect([me.purse.cash, bag(), shipped()]).toEqual([3800, 0, 1])
  world.bank.pay(data.order_str)
  expect([me.purse.cash, shipped()]).toEqual([3800, 1])
})

test('postage for pieces that have left the bag meanwhile goes back', async () => {
  world.books.open(me, { cash: 0 })
  const piece = win(CHEAP)
  const { complete } = await quote([piece])
  const { msg, data } = await complete()
  // The present takes the piece away between bill and payment, so the payment is refunded and no
  // parcel leaves.
  world.lottery.transfers.send(me, other, [{ series: piece.series_id, goods: piece.goods_id, num: 1 }])
  world.bank.pay(data.order_str)
  expect((await ask('blind_box.express_info', { order_no: msg })).data.status).toBe(3)
  expect([world.bank.isRefunded(msg), shipped()]).toEqual([true, 0])
})

test('a parcel goes as a whole or not at all', async () => {
  const [cheap, dear] = [win(CHEAP), win(DEAR)]
  const { complete } = await quote([cheap, dear])
  // Locked only after the quote: completing has to look at the pieces again, and one locked piece
  // keeps the other back too.
  await ask('blind_box.bag_lock', { ...dear, is_lock: 1 })
  expect(await complete()).toMatchObject({ code: 1, msg: '赏品已锁，操作前请先解锁' })
  expect([bag(), shipped()]).toEqual([2, 0])
  expect((await quote([{ ...cheap, num: 2 }])).quoted.code).toBe(1)
  // All 101 pieces lie in the bag, so it is the limit of 100 that refuses them, not a lack of
  // pieces as in the line above.
  expect((await quote([win(CHEAP, 101)])).quoted).toMatchObject({ code: 1, msg: '发货赏品数量上限为100~' })
  expect((await quote([win(CHEAP, 1, world.lottery.boxes.seriesOf(16))])).quoted.code).toBe(1)
})

test("a present is in nobody's bag until it arrives or is taken back", async () => {
  const { series_id: series, goods_id: goods } = win(CHEAP, 2)
  // The other bag was not emptied, so it is compared with its own count from before.
  const before = bag(other)
  const [kept, given] = [1, 1].map((num) => world.lottery.transfers.send(me, other, [{ series, goods, num }]))
  expect([bag(), bag(other)]).toEqual([0, before])
  world.lottery.transfers.accept(given)
  expect((await ask('transfer.close_send_bags', { id: given.id })).code).toBe(1)
  expect((await ask('transfer.close_send_bags', { id: kept.id })).code).toBe(0)
  expect((await ask('transfer.close_send_bags', { id: kept.id })).code).toBe(1)
  expect([bag(), bag(other)]).toEqual([1, before + 1])
})

test('what is announced happens: series open, and boxes arrive', async () => {
  const status = async (id: number) => (await ask('blind_box.boxes', { series_id: id })).series_data.status
  const boxes = async () => (await ask('blind_box.boxes', { series_id: CLASSIC })).boxNum
  const coming = async (type: number): Promise<any[]> => (await ask('question.extraFore', { type, page: 1 })).data
  const all = [...(await coming(1)), ...(await coming(2))].filter(({ series_id }) => series_id === CLASSIC)
  const expected = all.reduce((sum, { box_num }) => sum + box_num, 0)
  const [opening] = await coming(0)
  // Both the sum of announced boxes and this count must be read before the clock moves, since
  // afterwards the boxes have arrived.
  const before = await boxes()
  expect(await status(opening.series_id)).toBe(4)
  time.now += DAY
  expect(await boxes()).toBe(before + expected)
  time.now += 2 * DAY
  expect(await status(opening.series_id)).toBe(1)
})
