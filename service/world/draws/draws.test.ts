/*
 * Drives the shop through ask, the way a client would, and then compares the answers with the
 * state of the world behind it. A draw takes three steps: create an order, pay it, fetch its
 * result. Where no purse covers the price, paying only hands out a bill in order_str, and the box
 * stays as it is until the bank settles that bill. Many tests use this gap: they move the clock,
 * empty a purse or change the box, then let the money arrive and look whether the order still
 * holds or the money goes back.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { drawWish } from '../../../tests/draw-wish'
import { openShop, type Shop } from '../../test-shop'
import { boards } from '../people/messages'
import type { Box } from './boxes'

const MINUTE = 60_000
const CLASSIC = 1
/**
 * In cents, as the purses count; requests and messages write the same price as 59.00.
 */
const PRICE = 5900

let { world, time, random, me, other, ask }: Shop = openShop()

// Tests drain boxes, move the clock and spend coupons, so each one starts with a new shop. The
// variables are replaced here, so whatever reads them has to do so inside a test or a helper.
beforeEach(() => {
  ;({ world, time, random, me, other, ask } = openShop())
  // Points would be taken off the price. At zero the whole price is due, unless a test fills a
  // purse itself.
  for (const account of [me, other]) world.books.open(account, { points: 0 })
})

/**
 * For orders that should be accepted, as it reads the number straight from the answer. Tests that
 * expect a refusal call ask themselves to see code and message.
 */
const order = async (num: number, more: object = {}, as = me): Promise<string> =>
  (await ask('order.create_order', drawWish(num, more), { as })).data.order_no
/**
 * Answers with code 0 when points cover the whole price, and with code 200 and a bill in order_str
 * when money is still due.
 */
const pay = (order_no: string, as = me) => ask('order.pay', { order_no, pay_type: 'app_alipay' }, { as })
const result = (order_no: string, as = me) => ask('order.get_result', { order_no }, { as })
const box = (series = CLASSIC, id = 1): Box => world.lottery.boxes.boxOf(series, id)
const bag = (account = me) => world.lottery.bag.lying(account.id)
const emptyBags = () => [me, other].forEach((account) => world.lottery.bag.forget(account))

test('a box gives each of its prizes once, and then nothing more', async () => {
  // Whatever already lies in the bags would spoil the count of pieces further down.
  emptyBags()
  // Reads remain before the first draw: the number is copied and keeps the full 80, while
  // box().remain goes down.
  const { series, remain } = box()
  const people = [me, other]
  for (let turn = 0; box().remain; turn++) {
    const as = people[turn % 2]
    // Refilled on each turn, so points pay for the order at once and no bill is needed: ten draws
    // cost 59,000 of 590,000.
    world.books.open(as, { points: 100 * PRICE })
    await pay(await order(Math.min(10, box().remain), {}, as), as)
  }
  expect(remain).toBe(80)
  const won = people.flatMap(bag).map(({ prize }) => prize.id)
  // One piece too many or too few of a single prize fails here, even if the total were right.
  for (const { id, count } of series.prizes) expect(won.filter((goods) => goods === id)).toHaveLength(count)
  expect(await ask('order.create_order', drawWish(1))).toMatchObject({ code: 1, msg: '该箱已抽完，请换箱' })
})

test.each([
  ['what is left in a box', 1],
  ['an endless series', 3],
  ['a card pack', 5],
])('the chances shown are those of the draw: %s', async (_, series) => {
  const drawnFrom = box(series)
  const { currentBoxesData } = await ask('blind_box.boxes', { series_id: series, box_id: 1 })
  // Tiers marked 附赠 come on top of a draw. They have no chance of their own and would not fit into
  // the sum of 100.
  const shown = currentBoxesData.bind_kinds.filter((tier: any) => tier.refresh_probability !== '附赠')
  const draws = 40_000
  const hits = new Map<number, number>()
  // A copy, because taking a prize changes the stock of the box.
  const left = [...drawnFrom.left]
  for (let draw = 0; draw < draws; draw++) {
    const { id } = world.lottery.boxes.take(drawnFrom, random())
    hits.set(id, (hits.get(id) ?? 0) + 1)
    // Puts the stock back after each take, so that all 40,000 draws meet the same chances. Without
    // it a box would run empty, and its chances would shift with each prize. The list is copied
    // once more to keep the saved one intact.
    Object.assign(drawnFrom, { left: [...left], remain: currentBoxesData.cardRemain })
  }
  const sum = shown.reduce((total: number, tier: any) => total + parseFloat(tier.refresh_probability), 0)
  // The shown chances are rounded, so their sum may miss 100 by less than 0.05.
  expect(sum).toBeCloseTo(100, 1)
  for (const { goods_id, refresh_probability } of shown) {
    const chance = parseFloat(refresh_probability) / 100
    // The standard deviation of a binomial count. A chance of 1% gives 400 expected hits and a
    // deviation of about 20, so between roughly 300 and 500 hits pass.
    const deviation = Math.sqrt(chance * (1 - chance) * draws)
    expect(Math.abs((hits.get(goods_id) ?? 0) - chance * draws)).toBeLessThan(5 * deviation)
  }
})

describe('money', () => {
  test('points, coupon and stock change hands together with the prize', async () => {
    world.books.open(me, { points: 1000 })
    // The nine-grid lottery adds nothing.
    me.preferences.is_auto_pond = 1
    const [coupon] = world.coupons.of(me.id).filter((held) => world.coupons.off(held, [{ cents: 2 * 10 * PRICE }]))
    const wanted = { user_coupon_id: coupon.id }
    const { data: price } = await ask('order.trail', drawWish(10, wanted))
    // The answer is in yuan with decimals; rounding after the multiplication removes what floating
    // point leaves behind.
    const off = Math.round(price.couponAmount * 100)
    expect(price).toMatchObject({ originalAmount: '590.00', userBalance: 1000 })
    // A point is worth one cent, so 1000 points take 10.00 off what the coupon has left of 590.00.
    expect(Math.round(price.totalAmount * 100)).toBe(59_000 - off - 1000)

    const before = bag().length
    const number = await order(10, wanted)
    const { code, data } = await pay(number)
    // Having a bill changes nothing yet: points, box and bag are as before.
    expect([code, me.purse.points, box().remain, bag().length]).toEqual([200, 1000, 80, before])
    expect(await result(number)).toMatchObject({ code: 203 })

    world.bank.pay(data.order_str)
    expect([me.purse.points, box().remain, coupon.order]).toEqual([0, 70, number])
    const prizes = (await result(number)).data.lottery_kinds
    // Compared with the bag and not with 10, since gifts may come on top: the tenth draw from a
    // full box is the moment of the gifts for its beginning.
    expect(prizes.reduce((sum: number, { num }: any) => sum + num, 0)).toBe(bag().length - before)
  })

  test.each([
    ['cash', 'market'],
    ['beans', 'bag'],
  ] as const)('the %s pays the rest, if there is enough of it', async (purse, pay_type) => {
    world.books.open(me, { [purse]: PRICE })
    // Both orders exist before either is paid. Creating one sets no money aside, so only the
    // second payment finds the purse empty.
    const [one, two] = [await order(1), await order(1)]
    expect(await ask('order.pay', { order_no: one, pay_type })).toMatchObject({ code: 0 })
    expect(await ask('order.pay', { order_no: two, pay_type })).toMatchObject({ code: 1 })
    expect([me.purse[purse], box().remain]).toEqual([0, 79])
  })

  test('two people pay for the last prize: one gets it, the other the money back', async () => {
    world.lottery.boxes.leave(box(), { A: 1 })
    const mine = await order(1)
    const theirs = await order(1, {}, other)
    const bills = [(await pay(mine)).data.order_str, (await pay(theirs, other)).data.order_str]
    // Reversed, so the later order is paid first. The last piece goes by the arrival of the money,
    // not by the time of ordering.
    for (const bill of bills.reverse()) world.bank.pay(bill)
    expect(await result(theirs, other)).toMatchObject({ code: 0 })
    expect(await result(mine)).toMatchObject({ code: 1, msg: '来晚了，赏品已被抽走，已付的￥59.00已原路退回' })
    expect([world.bank.isRefunded(theirs), world.bank.isRefunded(mine), box().remain]).toEqual([false, true, 0])
  })

  test('nobody pays for a box that the merchant has changed since they ordered; one saved as it was is no other', async () => {
    // Saves the box between the bill and the money, with so many pieces more in its first tier.
    const saveWith = async (more: number) => {
      const number = await order(1)
      const { data } = await pay(number)
      const { edit_box_data } = await ask('app_admin.load_boxes_data', { id: box().no }, { as: other, method: 'GET' })
      edit_box_data[0].total += more
      await ask('app_admin.load_boxes_data', { id: box().no, edit_box_data }, { as: other })
      world.bank.pay(data.order_str)
      return [(await result(number)).msg, world.bank.isRefunded(number), box().remain]
    }
    expect(await saveWith(0)).toEqual(['', false, 79])
    // The first call left 79. One piece was added and the refunded order drew nothing, which makes
    // 80.
    expect(await saveWith(1)).toEqual(['该箱赏品或玩法已更新，已付的￥59.00已原路退回', true, 80])
  })

  test('money that comes too late goes back, and takes nothing', async () => {
    const number = await order(1)
    const { data } = await pay(number)
    // Past the time limit of an order, while the bill itself can still be paid.
    time.now += 16 * MINUTE
    world.bank.pay(data.order_str)
    expect(await result(number)).toMatchObject({ code: 1, msg: '订单已超时，已付的￥59.00已原路退回' })
    expect([world.bank.isRefunded(number), box().remain]).toEqual([true, 80])
  })

  test('an order that was paid from the wallet meanwhile sends the other money back', async () => {
    world.books.open(me, { cash: PRICE })
    const number = await order(1)
    const { data } = await pay(number)
    await ask('order.pay', { order_no: number, pay_type: 'market' })
    world.bank.pay(data.order_str)
    // The wallet paid for the one draw, hence 79 and not 78; the bank's money for the same order
    // goes back.
    expect([world.bank.isRefunded(number), me.purse.cash, box().remain]).toEqual([true, 0, 79])
  })

  test('the same points pay for one order only', async () => {
    world.books.open(me, { points: PRICE })
    const [one, two] = [await order(1), await order(1)]
    expect((await pay(one)).code).toBe(0)
    expect(await pay(two)).toMatchObject({ code: 1, msg: '积分或优惠券已不可用' })
    expect([me.purse.points, box().remain]).toEqual([0, 79])
  })

  test('a card goes with the order that it was chosen for, and with no other', async () => {
    world.books.open(me, { points: PRICE })
    const [card] = world.lottery.props.of(me.id)
    // With use_pulse 2 the points stay out of the price. Both orders therefore get a bill, and the
    // purse still holds the full PRICE afterwards.
    const [one, two] = [await order(1, { prop_id: card.id, use_pulse: 2 }), await order(1, { prop_id: card.id, use_pulse: 2 })]
    const [first, second] = [await pay(one), await pay(two)]
    // Two orders name the card and both have a bill, yet it stays with its owner until one of them
    // is settled.
    expect(world.lottery.props.of(me.id)).toContain(card)
    world.bank.pay(first.data.order_str)
    expect((await result(one)).data.prop_msg).toBe('道具卡已使用，返还500积分')
    expect([world.lottery.props.of(me.id).includes(card), me.purse.points]).toEqual([false, PRICE + 500])
    world.bank.pay(second.data.order_str)
    expect(await result(two)).toMatchObject({ code: 1, msg: '道具卡已在其他订单中使用，已付的￥59.00已原路退回' })
    expect(await ask('order.create_order', drawWish(1, { prop_id: card.id }))).toMatchObject({ code: 1 })
  })

  test('what was good when the order was made pays for it, though it ends before the money comes', async () => {
    const [card, spare] = world.lottery.props.of(me.id)
    const coupon = world.coupons.of(me.id).find((held) => held.kind.name === '抽赏满减券' && world.coupons.isUsable(held))!
    coupon.start = 0
    // All three end within a minute, but only the coupon and the first card are named in an order
    // before that. The spare shows that the end does count for a new order.
    coupon.end = card.end = spare.end = time.now + MINUTE
    const numbers = [await order(5, { user_coupon_id: coupon.id }), await order(1, { prop_id: card.id })]
    const bills = [await pay(numbers[0]), await pay(numbers[1])]
    time.now += 2 * MINUTE
    for (const { data } of bills) world.bank.pay(data.order_str)
    expect(await Promise.all(numbers.map((number) => result(number)))).toMatchObject([{ code: 0 }, { code: 0 }])
    expect([coupon.order, card.usedFor]).toEqual(numbers)
    expect(world.bank.isRefunded(numbers[0])).toBe(false)
    expect((await ask('order.create_order', drawWish(1, { prop_id: spare.id }))).msg).toContain('道具卡不可用')
  })

  test.each([
    [{ type: 1, num: 0 }, '请选择购买数量'],
    [{ times: 0 }, '请重新选择倍数'],
  ])('nothing is ordered for nothing: %o', async (more, refusal) => {
    expect(await ask('order.create_order', drawWish(1, more))).toMatchObject({ code: 1, msg: refusal })
  })

  test('nobody pays another total than the one they were shown', async () => {
    world.books.open(me, { points: PRICE })
    const create = (total: string) => ask('order.create_order', drawWish(1), { total })
    const { data } = await create('0.00')
    await pay(data.order_no)
    // The first order used up the points that had made the total 0.00. Now 59.00 is due, so the
    // old total is refused.
    expect(await create('0.00')).toMatchObject({ code: 1, msg: '价格已变化，请重新确认' })
    expect((await create('59.00')).code).toBe(0)
  })

  test('whoever gets points while they look at the price pays what they saw, and asks again when they have fewer', async () => {
    world.books.open(me, { points: 900 })
    const wish = { ...drawWish(1), userBalance: 900 }
    const create = () => ask('order.create_order', wish, { total: '50.00' })
    world.books.open(me, { points: 901 })
    const { data } = await create()
    // 59.00 less 900 points is the 50.00 that was shown. The 901st point stays in the purse, or
    // the total would be 49.99.
    expect(world.lottery.orders.own(me, data.order_no).price).toMatchObject({ points: 900, due: 5000 })
    // With 899 points 50.01 would be due, more than the person agreed to.
    world.books.open(me, { points: 899 })
    expect((await create()).msg).toBe('价格已变化，请重新确认')
  })

  test('a payment that was begun in WeChat may turn out to be paid by points', async () => {
    world.books.open(me, { points: PRICE })
    const id = world.lottery.orders.own(me, await order(1)).id
    // Null data means there is nothing left to pay in WeChat, as points covered the price.
    expect(await ask('blind_box.pay_data_wx', { id })).toMatchObject({ code: 0, data: null })
    expect(await ask('blind_box.lottery_result', { id })).toMatchObject({ code: 0, data: { num: 1 } })
  })

  test('asking again changes nothing', async () => {
    world.books.open(me, { points: 3 * PRICE })
    const attempt = 'once'
    const first = await ask('order.create_order', drawWish(1), { attempt })
    // The same attempt brings back the first order instead of making a second one.
    expect(await ask('order.create_order', drawWish(1), { attempt })).toEqual(first)
    const { order_no } = first.data
    await pay(order_no)
    const prizes = await result(order_no)
    await pay(order_no)
    expect(await result(order_no)).toEqual(prizes)
    expect([me.purse.points, box().remain]).toEqual([2 * PRICE, 79])
    expect(await result(order_no, other)).toMatchObject({ code: 1, msg: '订单不存在' })
  })
})

test('draws that were bought before are opened once', async () => {
  world.books.open(me, { points: 5 * PRICE })
  const number = await order(5, { type: 1 })
  await pay(number)
  const chances = async () => (await ask('order.check_chance', { series_id: CLASSIC })).data.num
  // Type 1 buys draws without opening them: five chances are held, and the box is still full.
  expect([await chances(), box().remain]).toEqual([5, 80])
  const open = (num: number) => ask('order.open_box', { series_id: CLASSIC, box_id: 1, num, play_id: 1 })
  expect((await open(3)).code).toBe(0)
  // Only two chances are left. A request for three is refused as a whole, not cut down to two, so
  // 2 and 77 remain.
  expect((await open(3)).code).toBe(1)
  expect([await chances(), box().remain]).toEqual([2, 77])
})

test('draws are sold in advance only as far as boxes can give them, the last piece of each aside', async () => {
  const TWO_BOXES = 15
  const OVER = 27
  const SOLD_OUT = 18
  const { boxes } = world.lottery
  for (const id of [1, 2]) boxes.leave(boxes.boxOf(TWO_BOXES, id), { C: 5 })
  const ahead = (num: number, series_id = TWO_BOXES) => ask('order.create_order', drawWish(num, { type: 1, series_id }))
  const isOffered = async (series_id: number) => (await ask('blind_box.boxes', { series_id })).open_preorder

  // Two boxes of five hold ten pieces; without the last of each, eight can be sold in advance.
  expect((await ahead(9)).msg).toBe('余量不足，该系列仅剩8个可购买')
  // Each order of five fits into the eight, as unpaid orders reserve nothing. Once the first is
  // paid only three are left, and the second gets its money back.
  const [mine, late] = [(await ahead(5)).data.order_no, (await ahead(5)).data.order_no]
  const bills = [(await pay(mine)).data.order_str, (await pay(late)).data.order_str]
  for (const bill of bills) world.bank.pay(bill)
  expect([(await result(mine)).code, (await result(late)).code, world.bank.isRefunded(late)]).toEqual([0, 1, true])
  expect([await isOffered(TWO_BOXES), await isOffered(SOLD_OUT), await isOffered(OVER)]).toEqual([1, 0, 1])
  // Takes the three that are left, so the series stops being offered although both boxes still
  // hold their pieces.
  world.bank.pay((await pay((await ahead(3)).data.order_no)).data.order_str)
  expect([(await ahead(1)).msg, await isOffered(TWO_BOXES)]).toEqual(['余下赏品不再预售，请到箱前抽取', 0])
  expect((await ahead(1, SOLD_OUT)).msg).toBe('该系列已售罄')
  time.now += 3 * 24 * 60 * MINUTE
  expect(await isOffered(OVER)).toBe(0)
})

test('nobody draws what others have bought in advance, and last pieces are for whoever stands before the box', async () => {
  const PLACES = 12
  const { boxes, draws, orders, pools } = world.lottery
  const series = boxes.seriesOf(PLACES)
  // Leaves two boxes, so that the draws sold in advance have nowhere else to come from.
  pools.remove(
    boxes
      .numbers(series)
      .slice(2)
      .map((id) => box(PLACES, id)),
  )
  for (const id of [1, 2]) boxes.leave(box(PLACES, id), { D: 5 })
  const wish = (num: number, box_id: number, sort_arr: number[]) =>
    ask('order.create_order', drawWish(num, { series_id: PLACES, box_id, sort_arr }))
  const places = [76, 77, 78, 79, 80]
  // Ordered while all five places were free, and paid only after the other person has bought six
  // draws.
  const late = (await wish(5, 1, places)).data.order_no
  const { order_str } = (await pay(late)).data
  const ahead = await pay(await order(6, { type: 1, series_id: PLACES }, other), other)
  world.bank.pay(ahead.data.order_str)
  // Box 2 can give four of the six without its last piece, so two must come from box 1. That
  // leaves three of its five.
  expect((await wish(5, 1, places)).msg).toBe('余量不足，该系列仅剩3个可购买')
  world.bank.pay(order_str)
  expect([(await result(late)).code, world.bank.isRefunded(late)]).toEqual([1, true])

  const before = bag(other).length
  const draw = async (...wanted: Parameters<typeof wish>) => {
    const { data } = await wish(...wanted)
    world.bank.pay((await pay(data.order_no)).data.order_str)
    return (await result(data.order_no)).data.lottery_kinds.map(({ kinds }: any) => kinds)
  }
  // Two more can go before the others are needed.
  expect([await draw(1, 1, [80]), await draw(1, 1, [79]), orders.chances(other, series)]).toEqual([['D'], ['D'], 6])
  // Before this draw the boxes hold three and five, just enough for six bought draws and two last
  // pieces. Two of the six are therefore opened from box 1 first, and this draw gets the last
  // piece.
  expect([await draw(1, 1, [77]), orders.chances(other, series)]).toEqual([['D', 'Last'], 4])
  expect([bag(other).length - before, boxes.openBox(series)]).toEqual([2, box(PLACES, 2)])
  expect(
    draws
      .ofBox(box(PLACES, 1))
      .slice(-4)
      .map(({ person, count }) => [person.id, count]),
  ).toEqual([
    [me.id, 1],
    [me.id, 1],
    [other.id, 2],
    [me.id, 1],
  ])
  expect(world.messages.of(other, boards.system)[0].text).toBe('您预购的纸片剧场 洞洞乐园有2抽已为您开启，赏品已放入赏袋')
  // Box 2 still holds five: the remaining four bought draws are opened first, and its last piece
  // goes to whoever draws here.
  expect([await draw(1, 2, [80]), box(PLACES, 2).remain, orders.sold(series)]).toEqual([['D', 'Last'], 0, 0])
})

test.each([
  ['a count that the box does not offer', { num: 7 }],
  ['no draws at all', { num: 0 }],
  ['less than nothing', { num: -1 }],
  ['a multiplier that the series does not have', { num: 1, times: 3 }],
  ["somebody else's coupon", { num: 1, user_coupon_id: 1 }],
  ['a box that does not exist', { num: 1, box_id: 99 }],
  ['an announced series', { num: 1, series_id: 17 }],
  ['a place that is taken', { num: 1, series_id: 12, sort_arr: [0] }],
  ['one place twice', { num: 2, series_id: 12, sort_arr: [80, 80] }],
])('nobody can order %s', async (_, more) => {
  // Each entry overrides one or more fields of an otherwise valid wish. Only the code is compared,
  // because the reasons for refusal differ.
  expect(await ask('order.create_order', drawWish(1, more))).toMatchObject({ code: 1 })
})
