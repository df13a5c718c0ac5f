/*
 * Plays a customer of a test shop who turns pieces of the bag into other things, and checks what
 * the rules in advancements.ts leave behind. Pieces are put straight into the bag with a chosen
 * worth, requests then go through `ask` as the app sends them, and the bag, the purses, the stock
 * and the orders are compared with the figures worked out by hand. A refusal has to leave the bag
 * and the purses as they were, so many tests try a refused request first and a good one on the
 * same pieces after it. Time stands still unless a test moves `time.now`.
 */
import { beforeEach, expect, test } from 'vitest'
import { buyEarlier } from '../../../tests/buy'
import { openShop, type Shop } from '../../test-shop'
import { boards } from '../people/messages'
import { prizesOf } from './collections'
import { plays } from './series'

const DAY = 24 * 3_600_000
/**
 * `find` looks up the offer by `advance_id` and its variant by `detail_id`; without the second it
 * takes the first variant.
 */
const RED_PACKET = { advance_id: 50_001, detail_id: 501 }
/** What a piece counts for, and what the packet needs; in cents. */
const PIECE = 400
/**
 * Two pieces of 400 fall short of it, three pay for one packet with 200 over, and five would pay
 * for two, which one request may not have.
 */
const PACKET = 1000

/**
 * The helpers below read these bindings when they are called, so they follow the shop that
 * `beforeEach` puts in their place.
 */
let { world, time, me, other, ask }: Shop = openShop()

// Stock, journal and clock are changed by the tests, so a new shop is opened before each of them.
beforeEach(() => {
  ;({ world, time, me, other, ask } = openShop())
  // With an empty bag and no beans, `left()` and the purse can be compared with absolute numbers.
  world.lottery.bag.forget(me)
  world.books.open(me, { beans: 0 })
})

/** Puts pieces of one worth into my bag. */
function win(num: number, worth = PIECE, playId: number = plays.classic): number[] {
  // The prize is priced backwards from what the piece shall count for: 400 / 0.3, rounded up,
  // gives a value of 1334, which brings 400 beans again. The worth is part of the id too, so
  // pieces of different worth from one series are different prizes.
  const series = world.series.find((entry) => entry.playId === playId)!
  const prize = { ...series.prizes[0], id: series.id * 100_000 + 99_000 + worth, value: Math.ceil(worth / 0.3) }
  world.lottery.bag.put({ at: time.now, person: me, series, won: [{ prize, num }] })
  // The pieces just put in lie at the end of the bag, so the last `num` are the new ones even when
  // older pieces are still there.
  return world.lottery.bag
    .lying(me.id)
    .slice(-num)
    .map(({ id }) => id)
}
const account = { username: '林小满', account: '13800000001' }
/**
 * The ids travel as base64 of a JSON list. `more` takes the place of the red packet as a whole, so
 * a caller who names another target without a `detail_id` gets its first variant.
 */
const exchange = (ids: unknown[], more: object = RED_PACKET) =>
  ask('blind_box.advance_exchange', { uuids: btoa(JSON.stringify(ids)), ...account, ...more })
const left = () => world.lottery.bag.lying(me.id).length

test('pieces pay for a target, and what they are worth beyond it comes back in beans', async () => {
  // Four pieces, of which three are spent: 1200 - 1000 leaves 200 beans and one piece.
  const ids = win(4)
  expect(await exchange(ids.slice(0, 2))).toMatchObject({ code: 1, msg: '材料不足,请抽赏' })
  expect(await exchange(ids.slice(0, 3))).toMatchObject({ code: 0, data: { num: 1 } })
  expect([me.purse.beans, left()]).toEqual([3 * PIECE - PACKET, 1])
  // The same ids once more: these pieces are spent, so they can't be found in the bag again, and
  // nothing may move.
  expect(await exchange(ids.slice(0, 3))).toMatchObject({ code: 1 })
  expect([me.purse.beans, left()]).toEqual([3 * PIECE - PACKET, 1])
})

// The cases are functions because the table is built before `beforeEach` has opened the shop they
// need. In the third one `put` returns nothing, so `??` goes on to the id of the other person's
// newest piece. The three card pieces are worth 1200, enough for a packet, so it is their series
// that `accepts` turns down.
test.each([
  ['none', () => []],
  ['one of them twice', () => Array(3).fill(win(1)[0])],
  [
    "somebody else's",
    () =>
      world.lottery.bag.put({
        at: 0,
        person: other,
        series: world.series[0],
        won: [{ prize: world.series[0].prizes[0], num: 1 }],
      }) ??
      world.lottery.bag
        .lying(other.id)
        .slice(-1)
        .map(({ id }) => id),
  ],
  ['cards, which are for cards', () => win(3, PIECE, plays.cardPacks)],
  ['too much for one packet', () => win(5)],
  ['more than can be spent at once', () => win(2001, 1)],
])('pieces that are refused: %s', async (_, pieces) => {
  const ids = pieces()
  // Counted after `pieces()` has run, since most cases put pieces into my bag themselves.
  const before = left()
  expect((await exchange(ids)).code).toBe(1)
  expect([me.purse.beans, left()]).toEqual([0, before])
})

test('a day and the stock set a limit', async () => {
  // A red packet can be had three times a day. The fourth request has the pieces it needs and
  // fails on `perDay` alone; its pieces stay in the bag.
  for (const code of [0, 0, 0, 1]) expect((await exchange(win(3))).code).toBe(code)
  // `countToday` reads the journal from the start of the day, so a day later the three packets no
  // longer count.
  time.now += DAY
  expect((await exchange(win(3))).code).toBe(0)
  // The worth is checked before the limits, so the pieces must be able to pay for this variant, or
  // the answer would be that the material is short. 25 of them make 10,000.
  expect(await exchange(win(25), { ...RED_PACKET, detail_id: 503 })).toMatchObject({ msg: '该商品暂无库存， 请选择其他商品' })
})

test('goods of the shop front come into the bag, as many as the pieces pay for', async () => {
  const [goods] = world.goods.front.goods
  const [style] = goods.styles
  // Taken as numbers beforehand, because `give` changes the stock and the sales of these same
  // objects.
  const [stock, sales] = [style.stock, goods.sales]
  // One piece worth two prices and 50 over: it leaves the bag, two goods come in, and 50 beans are
  // returned at once, as there is no order to wait for.
  const ids = win(1, style.price * 2 + 50)
  expect(await exchange(ids, { advance_id: goods.id, detail_id: style.id })).toMatchObject({ data: { num: 2 } })
  expect([left(), me.purse.beans, style.stock, goods.sales]).toEqual([2, 50, stock - 2, sales + 2])
  // The bag holds nothing but the two new goods by now, so the first series listed is theirs.
  // Their prize id is the id of the style.
  const [series] = (await ask('question.bagCategoryList', { type: 'XH' })).data
  const { lottery_data_tj: prizes } = (await ask('blind_box.get_detail', { series_id: series.series_id })).data
  expect(prizes).toMatchObject([{ goods_id: style.id, num: 2, can_delivery: 1 }])
})

test('nobody gives a big card for the same one, whether or not its pool was saved since', async () => {
  const series = world.series.find(({ playId }) => playId === plays.cardPacks)!
  const big = series.prizes.reduce((best, prize) => (prize.value > best.value ? prize : best))
  // The copy has the same id but is another object, as a card from an earlier state of the pool
  // would be. `ofPack` compares ids, so neither lot is offered as material; a comparison of
  // objects would let the copies through.
  world.lottery.bag.put({ at: time.now, person: me, series, won: [big, { ...big }].map((prize) => ({ prize, num: 4 })) })
  expect((await ask('disassemble_cards.get_advance_bag', { advance_id: big.id })).data.all_bags).toEqual([])
})

test('a card that pieces were turned into lies among the orders, out of the same stock as those that are sold', async () => {
  const [film] = world.advancements.cards
  // `stock` is a plain number here, while `film.styles[0].stock` further down asks the variant
  // anew through its getter.
  const [{ id, stock, price }] = film.styles
  expect(await exchange(win(1, 2 * price), { advance_id: film.id, detail_id: id })).toMatchObject({ data: { num: 2 } })
  const [order] = (await ask('card.list', { status: 2 })).data
  expect(order).toMatchObject({ num: 2, coupon_name: '芒果影音会员 月卡' })
  expect((await ask('card.detail', { id: order.id })).data.detail).toHaveLength(2)
  expect(film.styles[0].stock).toBe(stock - 2)
})

test('goods of the shop front can be paid for, at the price that was shown and from the ticked purses alone', async () => {
  // A flash sale without an end, so the price can't change during the test, and goods without a
  // limit of their own.
  const goods = world.goods.front.goods.find(({ flashSale, limit }) => flashSale && !flashSale.to && !limit)!
  const [style] = goods.styles
  const { data } = await ask('disassemble_cards.advance_list', { flag: 2, page: 1 })
  const { goods_list, is_sale_out, stock } = data.list.find(({ id }: { id: number }) => id === goods.id)
  const { price, original_price } = goods_list[0]
  expect(Number(price)).toBeLessThan(Number(original_price))
  expect([is_sale_out, stock]).toEqual([0, goods.flashSale!.pieces])

  // The price is shown in whole units and the purses count in hundredths; rounding removes what
  // the decimal fraction adds.
  const worth = Math.round(price * 100)
  // No pieces are named, so the request is a purchase from the purses.
  const wanted = { advance_id: goods.id, uuids: '', detail_id: style.id }
  const pay = (purses: object, total = price) => ask('blind_box.advance_exchange', { ...wanted, ...purses }, { total })
  world.books.open(me, { points: worth - 1, beans: 100 })
  // Hides the helper `left` in this test: here it is the stock of the style and of the flash sale
  // before the purchase.
  const left = [style.stock, goods.flashSale!.stock]
  // Points alone are one short, no ticked purse pays nothing, and the last has enough in both
  // purses but names the price without the sale as its total.
  for (const refused of [pay({ useIntegral: 1, useBalance: 0 }), pay({}), pay({ useIntegral: 1, useBalance: 1 }, original_price)])
    expect((await refused).code).toBe(1)
  expect([me.purse.points, me.purse.beans]).toEqual([worth - 1, 100])
  expect(await pay({ useIntegral: 1, useBalance: 1 })).toMatchObject({ code: 0 })
  // Points go first, all `worth - 1` of them, and one bean covers the rest.
  expect([me.purse.points, me.purse.beans]).toEqual([0, 99])
  expect([style.stock, goods.flashSale!.stock]).toEqual(left.map((pieces) => pieces - 1))
  expect(world.lottery.bag.lying(me.id).map(({ prize }) => prize.id)).toEqual([style.id])
})

test('what a category allows in a day counts whatever was given for it', async () => {
  const { list } = (await ask('newHome.advance_config')).data
  const { id } = list.find(({ name }: { name: string }) => name === '收藏卡牌')
  const { buyNumberLimit } = (await ask('disassemble_cards.advance_list', { flag: 1, cats_id: id, page: 1 })).data
  const [first, second] = world.goods.front.goods.filter(({ categories, limit }) => categories.includes(id) && !limit)
  world.books.open(me, { points: 1_000_000 })
  const pay = ({ id: advance_id }: typeof first) => ask('blind_box.advance_exchange', { advance_id, uuids: '', useIntegral: 1 })
  // Stops one short of the limit: with a limit of 5, four are paid for.
  for (let bought = 1; bought < buyNumberLimit; bought++) expect((await pay(first)).code).toBe(0)
  // The piece would pay for three, but the category has room for one, so `num` is cut down to 1.
  // That one was made from a piece and the others were paid for, yet together they use up the day.
  const ids = win(1, second.styles[0].price * 3)
  expect(await exchange(ids, { advance_id: second.id })).toMatchObject({ data: { num: 1 } })
  expect((await pay(first)).code).toBe(1)
})

test('prizes are turned into goods and sent out in one step, or neither happens', async () => {
  const found = world.goods.partner.goods.find(({ price, limit, stock }) => price < 9000 && !limit && stock > 20)!
  // Whoever buys it needs five at least; for prizes any number can be had.
  found.least = 5
  const [style] = found.styles
  const ids = win(1, style.price * 2)
  const receiver = { consignee_name: '林小满', consignee_mobile: '13800000001', consignee_address: '上海市徐汇区漕溪北路88号' }
  // Two pieces cost 600 + 200 cents to deliver, which is the 8.00 in the form.
  const form = { ...receiver, sku_id: style.id, sku_num: 2, uuids: btoa(JSON.stringify(ids)), price: '8.00' }
  // There are no beans for the delivery yet, so the pieces must stay and no order may be left
  // behind.
  expect((await ask('jd.Jd_send_out_order_merge', form)).code).toBe(1)
  expect([left(), world.sales.of(me, 'partner').length]).toEqual([1, 0])
  world.books.open(me, { beans: 800 })
  const { stock } = style
  // The delivery could be paid now, but one piece in stock can't fill a form that asks for two.
  style.stock = 1
  expect((await ask('jd.Jd_send_out_order_merge', form)).code).toBe(1)
  expect([left(), me.purse.beans]).toEqual([1, 800])
  style.stock = stock
  expect(await ask('jd.Jd_send_out_order_merge', form)).toMatchObject({ code: 0 })
  expect([left(), me.purse.beans]).toEqual([0, 0])
  expect(world.sales.of(me, 'partner')).toMatchObject([{ address: { name: '林小满' }, lines: [{ count: 2 }] }])
})

test.each([
  { of: 'exactly its price', times: 1, back: 1, state: '进阶材料已退回', letters: [/已无货可换，进阶材料已退回赏袋$/] },
  { of: 'more', times: 5, back: 0, state: '已退款', letters: [/岚豆已到账$/, /已无货可换$/] },
])('a goods that came back gives back what it took: pieces worth $of', async ({ times, back, state, letters }) => {
  const found = world.goods.partner.goods.find(({ limit, stock }) => !limit && stock > 20)!
  const [style] = found.styles
  // Cheap enough for the shop to believe that it was sent back, from somebody who has bought before.
  buyEarlier(world)
  // The single piece in stock caps the advancement at one, and once it is ordered there is nothing
  // left to exchange it for, so the claim has to end in giving back.
  Object.assign(style, { stock: 1, price: 20_000 })
  const ids = win(1, style.price * times)
  expect(await ask('jd.save_advance', { sku_id: style.id, uuids: btoa(JSON.stringify(ids)) })).toMatchObject({ data: { num: 1 } })
  const [order] = world.sales.of(me, 'partner')
  const address = world.addresses.defaultOf(me.id)!
  world.dispatch.request(me, [order], address)
  // Moving the clock does nothing by itself; the agenda has to be told to run what has fallen due.
  const wait = (minutes: number) => {
    time.now += minutes * 60_000
    world.agenda.catchUp()
  }
  wait(20)
  world.parcels.receive(order)
  // What is over comes back on receipt. With five times the price that is 80,000 beans, with
  // exactly the price it is nothing.
  expect(me.purse.beans).toBe(style.price * (times - 1))

  const claim = world.claims.ask(order, order.lines, { kind: 'exchange', reason: '坏了' })
  wait(2)
  world.claims.sendBack(claim, { carrier: '圆通', no: 'YT1', mobile: me.mobile })
  wait(3)
  // After five times the price, 80,000 beans are already paid out, so the pieces can't return and
  // the remaining 20,000 follow in beans. After exactly the price nothing was paid out, and the
  // piece itself comes back.
  expect([order.state, left(), me.purse.beans]).toEqual(['closed', back, style.price * (times - back)])
  expect((await ask('jd.after_sales_list', { status: 3 })).data[0].status_name).toBe(state)
  const told = world.messages.of(me, boards.system).slice(0, letters.length)
  // The newest message comes first, so the list is turned round to compare it in the order of
  // arrival.
  expect(told.map(({ text }) => text).reverse()).toEqual(letters.map((words) => expect.stringMatching(words)))
})

test('a price that has risen since it was shown is refused, and takes nothing', async () => {
  const goods = world.goods.front.goods.find(({ flashSale, limit }) => flashSale && !flashSale.to && !limit)!
  const [style] = goods.styles
  const form = { advance_id: goods.id, detail_id: style.id }
  const ids = win(1, style.price + 100)
  const uuids = btoa(JSON.stringify(ids))
  const shown = async () => (await ask('disassemble_cards.get_advance_bag', form)).data.advance_total
  const total = await shown()
  // Ends the sale just before now, which puts the goods back to their full price while `total`
  // still holds the lower one.
  goods.flashSale!.to = time.now - 1
  expect(await ask('blind_box.advance_exchange', { ...form, uuids }, { total })).toMatchObject({ code: 1 })
  expect([left(), me.purse.beans]).toEqual([1, 0])
  expect(await ask('blind_box.advance_exchange', { ...form, uuids }, { total: await shown() })).toMatchObject({ code: 0 })
  // The piece was worth the full price and 100 more, so this also shows that the full price was
  // taken.
  expect(me.purse.beans).toBe(100)
})

test('what was undone can be had again on the same day, and the records tell', async () => {
  const goods = world.goods.partner.goods.find(({ limit, stock }) => limit && stock > 9)!
  const [{ id: sku_id, price }] = goods.styles
  // Pays for two more than the limit, so it is the limit that decides `num`.
  const ids = win(1, price * (goods.limit + 2))
  const advance = () => ask('jd.save_advance', { sku_id, uuids: btoa(JSON.stringify(ids)) })
  // The same ids serve in each round: a cancelled order that was not received has paid out no
  // surplus, so the very same pieces return to the bag. An undone advancement no longer counts
  // towards the day either.
  for (let round = 0; round < 3; round++) {
    expect(await advance()).toMatchObject({ code: 0, data: { num: goods.limit } })
    const [{ no: order_sn }] = world.sales.of(me, 'partner')
    if (round < 2) expect(await ask('jd.cancelle_order', { order_sn })).toMatchObject({ code: 0 })
  }
  const { data: records } = await ask('jd.user_avdance_order', { month: '2026-10' })
  // Newest first: the last round was kept, the two before it were cancelled.
  expect(records.map(({ is_cancel }: { is_cancel: number }) => is_cancel)).toEqual([0, 1, 1])
})

test('nobody has more of what is limited for having two accounts', async () => {
  const [one, two] = world.accounts.ofMobile('13800000004')
  const packet = (as: typeof one) => {
    // One piece is worth exactly one packet, so no surplus comes into it.
    const prize = { ...world.series[0].prizes[0], value: Math.ceil(PACKET / 0.3) }
    world.lottery.bag.put({ at: time.now, person: as, series: world.series[0], won: [{ prize, num: 1 }] })
    const uuids = btoa(JSON.stringify([world.lottery.bag.lying(as.id).at(-1)!.id]))
    return ask('blind_box.advance_exchange', { ...RED_PACKET, ...account, uuids }, { as })
  }
  for (const person of [one, two, one]) expect(await packet(person)).toMatchObject({ code: 0 })
  // Only the second packet for this account, but the fourth for the person: `isSame` counts both
  // accounts together.
  expect(await packet(two)).toMatchObject({ code: 1, msg: '今日进阶次数已用完，请明天再来' })

  const series = world.series.find(({ collections, playId }) => collections.length && playId === plays.classic)!
  const won = prizesOf(series, series.collections[0]).map((prize) => ({ prize, num: 1 }))
  // Both accounts complete the same collection, and the journal may hold its reward once, for the
  // account that was first.
  for (const person of [one, two]) world.lottery.bag.put({ at: time.now, person, series, won })
  const paid = world.journal.read('collection').filter(({ person }) => person === one || person === two)
  expect(paid.map(({ person, what }) => [person, what.collection])).toEqual([[one, series.collections[0]]])
})

test('prizes pay an order at last, however often somebody wanted to pay it otherwise', async () => {
  const goods = world.goods.mall.goods.find(({ limit, stock, least }) => !limit && stock && least === 1)!
  const order = world.sales.order(me, { seller: 'tmall', pieces: [{ goods, style: goods.styles[0], count: 1 }], outside: true })
  const { due } = order.payments[0].price
  world.books.open(me, { points: 100 })
  const payWith = (...purses: 'points'[]) => world.sales.change(order, { purses, outside: true })
  // Ticks and unticks the points in turn, 49 times in all, which uses up the changes allowed to
  // somebody who pays outside; the next one throws.
  for (let change = 0; change < 49; change++) payWith(...(change % 2 ? [] : (['points'] as const)))
  expect(() => payWith()).toThrow('该订单更换支付方式次数过多')
  const [material] = win(1, due + 500)
  // `payFor` changes the order once more, this time without `outside`, and that has to go through.
  // The due sum is taken from beans in full, so 500 of `due + 500` remain.
  expect(await ask('newHome.createOrder', { order_no: order.no, pay_type: 1, material })).toMatchObject({ code: 0 })
  expect([order.state, left(), me.purse.beans]).toEqual(['paid', 0, 500])
})
