/*
 * Runs complaints about orders through a simulated shop, from the purchase to a refund, an
 * exchange, a refusal or a lapse, partly by direct calls to `world` and partly through the
 * endpoints behind `ask`. A test buys, moves the clock with `wait` so that the agenda packs,
 * delivers and decides, and then looks at claims, purses, parcels and stock. Money is checked by
 * comparing `assets()` from before and after. The shop, its clock and its two people are shared
 * variables that are replaced before each test, so nothing carries over from one to the next.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EndpointName } from '../../../src/domain/endpoints'
import { pickUpDays, pickUpText, slotsOf } from '../../../src/domain/parcels/pick-up'
import { marketClaimActions } from '../../../src/domain/sales/market-claim'
import { ownClaimActions } from '../../../src/domain/sales/own-claim'
import { buyEarlier } from '../../../tests/buy'
import { openShop, type Shop } from '../../test-shop'
import { styleName } from '../goods/goods'
import { stores } from '../parcels/places'
import type { ClaimKind } from './claims'
import type { Order, Seller, Wish } from './order'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
/**
 * The same thirty days in which claims.ts counts how often and for how much somebody was believed.
 */
const MONTH = 30 * DAY

/**
 * These are `let` because the helpers below read them when called: a helper that kept its own copy
 * of `world` or `me` would go on working with the shop of an earlier test.
 */
let { world, time, me, other, ask }: Shop = openShop()
beforeEach(() => {
  ;({ world, time, me, other, ask } = openShop())
  // Somebody is believed only up to the worth of what they bought before and kept. Without earlier
  // orders the claims below would wait for people, as in the test that opens its shop without this
  // step.
  buyEarlier(world)
  // The gift for a first purchase comes with this one, which is kept.
  buy('mall')
  // Three different amounts, so that money which goes back to the wrong purse shows up in
  // `assets()`.
  world.books.open(me, { points: 300, beans: 500, cash: 700, experience: 0 })
})

/**
 * Packing, delivery, the two-minute review and the deadlines all happen inside this call. The
 * clock has to move first, since `catchUp` runs what is due by then.
 */
function wait(ms: number): void {
  time.now += ms
  world.agenda.catchUp()
}

/** Everything that a refund has to bring back. */
const assets = () => ({ ...me.purse, taken: world.bank.taken() })

/**
 * Buys and pays in one go, by default one piece each of the first `kinds` goods that fit. `more`
 * replaces any part of the wish, so a test can set its own pieces, coupon, store or prize.
 */
function buy(seller: 'mall' | 'market' | 'partner', kinds = 1, more: Partial<Wish> = {}): Order {
  // Leaves out whatever has conditions of its own: a minimum above one, a limit, a pre-sale, or an
  // end of sale, even one still to come. The stock left has to cover several purchases within one
  // test.
  const pieces = world.goods[seller].goods
    .filter(
      ({ least, limit, preSale, sellsFrom, sellsTo, withdrawn }) =>
        least === 1 && !limit && !preSale && !withdrawn && !sellsTo && sellsFrom <= time.now,
    )
    .filter(({ stock }) => stock > 5)
    .slice(0, kinds)
    .map((goods) => ({ goods, style: goods.styles.find(({ stock }) => stock > 2)!, count: 1 }))
  // `more` comes last on purpose: an explicit `address: undefined` removes the usual address,
  // which orders fetched at a store rely on.
  const wish = { seller: seller as Seller, pieces, address: world.addresses.defaultOf(me.id), outside: true, ...more }
  const order = world.sales.order(me, { purses: ['points', 'beans', 'cash'], ...wish })
  // The purses pay their share with the order and the bank pays the rest. `claims.ask` refuses an
  // unpaid order, so this can't be left out.
  world.bank.pay(world.sales.bill(order))
  return order
}

/**
 * The number of uploads makes each name new, so two calls in one list give two pictures. The entry
 * under `me` matters: a picture address that was not uploaded is turned away.
 */
function photo(): string {
  const url = `/img/upload/${world.uploads.size}.png`
  world.uploads.set(url, { by: me, file: new Blob(), points: 0 })
  return url
}

/**
 * Long enough for packing and the whole way. After ten minutes an order is still 'sent', and after
 * three or four its goods have not come yet.
 */
const arrive = () => wait(15 * MINUTE)

test('an order that has not left is paid back whole, to every purse it came from, and only once', async () => {
  const before = assets()
  const order = buy('mall', 2)
  expect(assets()).not.toEqual(before)
  const form = { id: order.id, cause: '不想要了', mobile: me.mobile }
  expect((await ask('order.cancel', form, { as: other })).code).toBe(1)
  expect(await ask('order.cancel', form)).toMatchObject({ code: 0 })
  // The first request has marked the lines as claimed, so the second is refused while that one is
  // open.
  expect(await ask('order.cancel', form)).toMatchObject({ code: 1 })
  expect((await ask('order.detail', { id: order.id })).data.detail).toMatchObject({
    cancel_status: 2,
    cancel_data: { cause: '不想要了' },
  })

  const [claim] = world.claims.all()
  world.claims.agree(claim)
  // This passes the two-minute review, which finds the claim already done and leaves it alone, and
  // also the time at which a parcel would have left.
  wait(10 * MINUTE)
  expect([order.state, order.parcels, order.refunds.length]).toEqual(['closed', [], 1])
  expect(assets()).toEqual(before)
  expect(() => world.claims.agree(claim)).toThrow('售后状态已变化')
})

test('withdrawn or refused, an order goes on and can be complained about again', async () => {
  const order = buy('mall')
  const refund_price = (await ask('order.detail', { id: order.id })).data.detail.refund_price_text
  const apply = () => ask('order.cancel', { id: order.id, cause: '不想要了' })
  await apply()
  const [{ id }] = world.claims.all()
  expect((await ask('order.refund_cancel', { refund_id: id }, { as: other })).code).toBe(1)
  expect(await ask('order.refund_cancel', { refund_id: id })).toMatchObject({ code: 0 })
  // Withdrawing sets `claimed` back to false on the lines; otherwise this second request would be
  // refused as a duplicate. Declining does the same.
  expect(await apply()).toMatchObject({ code: 0 })
  world.claims.decline(world.claims.all()[1], '商品正在打包')
  wait(10 * MINUTE)
  expect([order.state, order.refunds.length]).toEqual(['sent', 0])
  // The shop pays back directly, without a claim. The two earlier claims keep their own outcome
  // and the price they were made with, and the list shows the latest first.
  world.sales.refund(order, order.lines)
  const { data } = await ask('order.list', { status: 5, page: 1 })
  expect(data.list[0].refund_list).toMatchObject([
    { refund_status_cn: '商家已拒绝', seller_remark: '商品正在打包', refund_price },
    { refund_status_cn: '已撤销', refund_price },
  ])
})

test('goods of the market come back before their money does', async () => {
  const order = buy('market', 2)
  // Two goods are bought and one is claimed, so `kept` shows that the refund doesn't spill over to
  // the rest of the order.
  const [line, kept] = order.lines
  const wish = { order_id: order.id, refund_way: 2, detail: [{ detail_id: line.id, num: 1 }] }
  arrive()
  expect(await ask('vexo_shopping_market.refund_apply', { ...wish, refund_type: 1, apply_refund_reason: '破损' })).toMatchObject({
    code: 1,
  })
  const trail = await ask('vexo_shopping_market.refund_trail', { ...wish, refund_type: 2 })
  expect(trail.data).toMatchObject({ total_num: 1, goods_list: [{ id: line.id }] })
  const before = assets()
  const form = { ...wish, refund_type: 2, apply_refund_reason: '破损', refund_img: [photo(), photo()].join() }
  expect(await ask('vexo_shopping_market.refund_apply', { ...form, refund_img: 'https://example.com/x.png' })).toMatchObject({
    code: 1,
  })
  expect(await ask('vexo_shopping_market.refund_apply', form)).toMatchObject({ code: 0 })
  expect(await ask('vexo_shopping_market.refund_apply', form)).toMatchObject({ code: 1 })

  // Gives the number of the first tab from 1 to 4 that lists something. With nothing in any of
  // them `findIndex` gives -1, and the result is 0.
  const where = async () => {
    const tabs = await Promise.all([1, 2, 3, 4].map((status) => ask('vexo_shopping_market.refund_list', { status, page: 1 })))
    return tabs.findIndex(({ data }) => data.data.length) + 1
  }
  expect(await where()).toBe(1)
  // After two minutes the rule agrees to a return without asking for belief, because no money
  // moves until the goods are back.
  wait(2 * MINUTE)
  expect(await where()).toBe(2)
  const [{ id }] = world.claims.all()
  const detail = async () => (await ask('vexo_shopping_market.refund_detail', { id })).data
  // Kept for the end of the test: the amounts shown before the goods are sent back have to equal
  // those shown after the refund.
  const promised = await detail()
  expect(promised).toMatchObject({ step: 3, refund_type: 2 })
  const way = { refund_id: id, refund_phone: me.mobile, refund_express: 'YT100', refund_express_name: '圆通' }
  expect((await ask('vexo_shopping_market.refund_express', way, { as: other })).code).toBe(1)
  expect((await ask('vexo_shopping_market.refund_express', { ...way, refund_phone: '12345' })).code).toBe(1)
  expect((await ask('vexo_shopping_market.refund_express', way)).code).toBe(0)
  // `withdraw` accepts 'asked' and 'agreed' alone. The goods are on their way now, so the claim is
  // 'returning' and can't be stopped.
  expect((await ask('vexo_shopping_market.refund_cancel', { refund_id: id, order_id: order.id })).code).toBe(1)
  expect(assets()).toEqual(before)

  // The way back takes three minutes; then `comeBack` believes the typed number and pays.
  wait(3 * MINUTE)
  expect([line.refund, kept.refund]).toEqual([order.refunds[0], undefined])
  const { amounts } = order.refunds[0]
  const back = assets()
  // What the purses gained plus what the bank gave back, in cents. `taken` falls when money goes
  // back, so it is subtracted the other way round. Rounding is needed because a price like 19.99
  // times 100 gives 1998.9999999999998.
  expect(back.points - before.points + back.beans - before.beans + back.cash - before.cash + before.taken - back.taken).toBe(
    Math.round(Number(trail.data.order_price) * 100),
  )
  expect(await detail()).toMatchObject({
    step: 5,
    refund_integral: amounts.points,
    refund_price: (amounts.money / 100).toFixed(2),
  })
  const { refund_integral, refund_balance, refund_price } = promised
  expect(await detail()).toMatchObject({ refund_integral, refund_balance, refund_price })
})

test('whoever had the postage paid by a coupon gets back all that they paid for goods that had left', () => {
  const before = assets()
  const coupon = world.coupons.of(me.id).find(({ kind }) => kind.name === '包裹免邮券')!.id
  const order = buy('market', 1, { coupon })
  const { freight, off } = order.payments[0].price
  // The coupon takes off exactly the postage. The buyer has thus paid for nothing but the goods,
  // and even after the parcel has left there is no postage for the shop to keep.
  expect([freight > 0, off]).toEqual([true, freight])
  wait(10 * MINUTE)
  expect(order.state).toBe('sent')
  world.sales.refund(order, order.lines, { areBack: true })
  expect(assets()).toEqual(before)
})

test('goods that nobody sends back stay with their buyer', () => {
  const order = buy('market')
  arrive()
  const claim = world.claims.ask(order, order.lines, { kind: 'return', reason: '不合适' })
  // The deadline is the start of the eighth day after the agreement. Agreed on the 1st, the claim
  // lapses as the 9th begins: seven days later it is the 8th and still 'agreed', one day more and
  // it is over.
  wait(7 * DAY)
  expect(claim.state).toBe('agreed')
  wait(DAY)
  // A lapse frees the line without paying anything, so its buyer could claim it again.
  expect([claim.state, order.lines[0].claimed, order.refunds]).toEqual(['lapsed', false, []])
})

test('goods of the partner are fetched and replaced', async () => {
  const order = buy('partner')
  const [line] = order.lines
  const child_order_sn = `${order.no}-${line.id}`
  const rows = async (status: number, more = {}) => (await ask('jd.after_sales_list', { status, page: 1, ...more })).data
  // The slot is chosen at the time of purchase, but the form is accepted only 19 minutes later (4
  // + 15). It has to be a slot that can still be booked by then.
  const [day] = pickUpDays(time.now)
  const form = {
    child_order_sn,
    reason: '商品质量/故障  其他',
    question_desc: '坏了',
    question_img: [photo()],
    sku_name: '',
    name: '林小满',
    phone: me.mobile,
    afs_address: '上海市徐汇区',
    back_address: '上海市徐汇区',
    pick_up_date: pickUpText(day, slotsOf(day, time.now)[1]),
  }
  wait(4 * MINUTE)
  expect(await ask('jd.query_afs_enable', { child_order_sn })).toMatchObject({ code: 1, msg: expect.stringContaining('送达后') })
  arrive()
  expect((await ask('jd.query_afs_enable', { child_order_sn })).code).toBe(0)
  expect(await rows(1)).toMatchObject([{ child_order_sn, status_name: '', sku_total_price: (line.price / 100).toFixed(2) }])
  // The search takes the number of the order or of one line, in capitals or not.
  for (const order_sn of [order.no, child_order_sn.toLowerCase()]) expect(await rows(1, { order_sn })).toHaveLength(1)
  for (const year of [2020, 2035])
    expect(await ask('jd.after_sales_lunch', { ...form, pick_up_date: `${year}-  01-01周三  9:00--15:00` })).toMatchObject({
      code: 1,
    })
  // An address was chosen, whether or not there is a usual one.
  world.addresses.setDefault(me.id, world.addresses.defaultOf(me.id)!.id, false)
  // Nor do others go where these are not brought.
  line.goods.noDeliveryTo = ['上海']
  expect(await ask('jd.after_sales_lunch', form)).toMatchObject({ code: 1, msg: '抱歉，该地区暂不支持配送' })
  line.goods.noDeliveryTo = []
  expect(await ask('jd.after_sales_lunch', form)).toMatchObject({ code: 0 })
  expect([await rows(1), await rows(2)]).toMatchObject([[], [{ after_sales_order_status: 3 }]])
  // With a number to search for, the first tab still finds the line that has moved to the second;
  // without one, the same tab is empty.
  expect(await rows(1, { order_sn: order.no })).toHaveLength(1)

  const stock = line.style.stock
  // Eight hours cover the review, the courier's slot and the way back. What a courier fetched is
  // taken back without `isBelieved`, so no picture limit applies here.
  wait(8 * 60 * MINUTE)
  // The stock ends one lower: a new piece left, and the broken one does not count as a piece to
  // sell.
  expect([order.parcels.length, order.parcels.at(-1)!.lines, line.style.stock]).toEqual([2, [line], stock - 1])
  expect(await rows(3)).toMatchObject([{ after_sales_order_status: 7, status_name: '换货完成' }])
})

test('what can not be replaced is paid back', () => {
  const before = assets()
  const order = buy('partner')
  const [line] = order.lines
  arrive()
  const claim = world.claims.ask(order, [line], { kind: 'exchange', reason: '坏了' })
  // Emptied after the claim was made, so the exchange is accepted and fails only in `takeBack`,
  // which then pays back instead.
  line.style.stock = 0
  wait(2 * MINUTE)
  world.claims.sendBack(claim, { carrier: '圆通', no: 'YT1', mobile: me.mobile })
  wait(3 * MINUTE)
  // `takeBack` demands the state 'returning', so this works only because `comeBack` has not
  // finished the claim by itself.
  world.claims.takeBack(claim)
  expect([claim.state, line.refund?.isUndone]).toEqual(['done', true])
  const { freight } = order.payments[0].price
  // The goods had left, so the shop may keep the postage, but nothing beyond it.
  expect(world.bank.taken() - before.taken).toBeLessThanOrEqual(freight)
})

test('what was fetched is exchanged at the store, and can be fetched once more', () => {
  const order = buy('mall', 1, { store: stores[0], address: undefined })
  world.parcels.handOver(order)
  const claim = world.claims.ask(order, order.lines, { kind: 'exchange', reason: '坏了' })
  wait(2 * MINUTE)
  world.claims.sendBack(claim, { carrier: '圆通', no: 'YT1', mobile: me.mobile })
  wait(3 * MINUTE)
  // Without an address no parcel can leave. The lines go to `order.toFetch` instead, and the claim
  // is done before the new goods are handed over.
  expect([claim.state, claim.refund, order.parcels]).toEqual(['done', undefined, []])
  // Works a second time because of `toFetch`; the next call finds nothing left to hand over.
  world.parcels.handOver(order)
  expect(() => world.parcels.handOver(order)).toThrow('请勿重复核销')
})

test('of what was fetched only as much is paid back as was asked for, and nobody else can buy it', () => {
  const order = buy('mall', 1, { store: stores[0], address: undefined })
  const [{ style }] = order.lines
  world.parcels.handOver(order)
  const stock = style.stock
  world.claims.ask(order, order.lines, { kind: 'refund', reason: '少件', pictures: [photo()], most: 150 })
  wait(2 * MINUTE)
  const { points, beans, cash, money } = order.refunds[0].amounts
  // `most` is in cents and caps the sum over all purses and the bank. The stock stays as it was,
  // because with a plain refund the goods remain with their buyer.
  expect([points + beans + cash + money, style.stock]).toEqual([150, stock])
})

test('a picture or a typed number is enough for so much in a month, whatever way it is asked for', () => {
  const claimFor = (kind: ClaimKind, price: number, given = false, points = 0) => {
    const { goods } = buy('mall').lines[0]
    // A copy with its own price, added to the goods, gives a claim of known worth without changing
    // the styles that are already there.
    const style = { ...goods.styles[0], price, points, stock: 9 }
    goods.styles.push(style)
    const order = buy('mall', 1, { pieces: [{ goods, style, count: 1 }], given })
    arrive()
    const claim = world.claims.ask(order, order.lines, { kind, reason: '商品破损', pictures: [photo()] })
    wait(2 * MINUTE)
    // A plain refund goes from 'asked' straight to its end, and `sendBack` would throw for it,
    // since it requires 'agreed'.
    if (kind !== 'refund') world.claims.sendBack(claim, { carrier: 'x', no: '1', mobile: me.mobile })
    wait(4 * MINUTE)
    return claim.state
  }
  // Both exceed the monthly 30,000 on their own. The second was given, but an exchange counts by
  // the price in the shop, so paying nothing for it doesn't help.
  expect([claimFor('return', 31_000), claimFor('exchange', 31_000, true)]).toEqual(['returning', 'returning'])
  expect(claimFor('exchange', 0, true, 31_000)).toBe('returning')
  // The claims above were not believed and used up nothing. 20,000 fits; 11,000 more would make
  // 31,000 and waits; 9000 makes 29,000 and fits again.
  expect([claimFor('exchange', 20_000, true), claimFor('refund', 11_000), claimFor('return', 9000)]).toEqual([
    'done',
    'asked',
    'done',
  ])
})

test('a picture or a typed number is enough three times a month; then somebody of the shop has to look, however long that takes', () => {
  const claimFor = (kind: ClaimKind) => {
    const order = buy('mall')
    arrive()
    const claim = world.claims.ask(order, order.lines, { kind, reason: '商品破损', pictures: [photo()] })
    wait(2 * MINUTE)
    if (kind !== 'refund') world.claims.sendBack(claim, { carrier: 'x', no: '1', mobile: me.mobile })
    wait(4 * MINUTE)
    return claim
  }
  const kinds = ['refund', 'return', 'exchange', 'refund', 'return', 'exchange'] as const
  const claims = kinds.map(claimFor)
  const states = () => claims.map(({ state }) => state)
  // The three beliefs of the month are shared by all kinds. From the fourth on, a refund stays
  // 'asked' and goods sent back stay 'returning'.
  expect(states()).toEqual(['done', 'done', 'done', 'asked', 'returning', 'returning'])
  wait(20 * DAY)
  expect(states().slice(3)).toEqual(['asked', 'returning', 'returning'])
  const [picture, parcel, invented] = claims.slice(3)
  // What people decide goes past `isBelieved`, so these three don't add to the count for the
  // month.
  world.claims.agree(picture)
  world.claims.takeBack(parcel)
  world.claims.decline(invented, '未收到退货')
  expect(states().slice(3)).toEqual(['done', 'done', 'refused'])

  // With the 20 days before, this makes 30, and the first three beliefs fall out of the window.
  wait(10 * DAY)
  expect(claimFor('return').state).toBe('done')
})

test('a picture from before the goods came shows nothing of them', () => {
  const order = buy('mall')
  wait(3 * MINUTE)
  // Made at three minutes, while the goods are on their way. The decision is put off until they
  // arrive, and then the picture is older than the arrival, which leads to a refusal.
  const claim = world.claims.ask(order, order.lines, { kind: 'refund', reason: '商品破损', pictures: [photo()] })
  arrive()
  expect([claim.state, order.refunds]).toEqual(['refused', []])
})

test('whoever is new, or has kept nothing, waits for the people of the shop', () => {
  ;({ world, time, me, other, ask } = openShop())
  const order = (price: number) => {
    const [goods] = world.goods.mall.goods
    const style = { ...goods.styles[0], price, stock: 9 }
    goods.styles.push(style)
    const made = buy('mall', 1, { pieces: [{ goods, style, count: 1 }] })
    arrive()
    return made
  }
  const claimFor = (price: number) => {
    const made = order(price)
    const claim = world.claims.ask(made, made.lines, { kind: 'refund', reason: '商品破损', pictures: [photo()] })
    wait(2 * MINUTE)
    return claim.state
  }
  // Nothing was kept before this order, so even a small claim is more than the picture is good
  // for.
  expect(claimFor(5000)).toBe('asked')
  order(12_000)
  // `keptBefore` counts orders in the state 'done', so the 12,000 helps only once that order has
  // got there.
  wait(20 * DAY)
  // 7000 fits into the 12,000 that was kept; a second 7000 makes 14,000 and doesn't.
  expect([claimFor(7000), claimFor(7000)]).toEqual(['done', 'asked'])
  wait(2 * MONTH)
  // The monthly count is empty again, but the sum against what was kept runs over all time: 7000 +
  // 7000 is still more than 12,000.
  expect(claimFor(7000)).toBe('asked')
})

test('what was won is exchanged, not given back for nothing', () => {
  const win = { given: true, win: 'pond/1' }
  world.stock.setAside(win.win, me.id, buy('mall').lines[0])
  const order = buy('mall', 1, win)
  const complain = (kind: 'refund' | 'return' | 'exchange') =>
    world.claims.ask(order, order.lines, { kind, reason: '坏了', pictures: [photo()] })
  arrive()
  // Nothing was paid for a prize, so a refund or a return would bring nothing, and `ask` refuses
  // it before a claim exists. The line stays free for the exchange below.
  for (const kind of ['refund', 'return'] as const) expect(() => complain(kind)).toThrow('请申请换货')
  const claim = complain('exchange')
  wait(2 * MINUTE)
  world.claims.sendBack(claim, { carrier: '圆通', no: 'YT1', mobile: me.mobile })
  const [{ style }] = order.lines
  style.stock = 0
  // `comeBack` finds no piece to send and tries again a day later. Taking it back by hand is
  // refused for the same reason, since there is no money to pay instead.
  wait(3 * MINUTE)
  expect(() => world.claims.takeBack(claim)).toThrow('暂无货可换')
  style.stock = 1
  // The next daily try finds the single piece and sends it, which leaves a second parcel and an
  // empty stock.
  wait(DAY)
  expect([claim.state, claim.refund, order.parcels.length, style.stock]).toEqual(['done', undefined, 2, 0])
  expect(() => buy('mall', 1, win)).toThrow('该奖品已领取')
})

test('the shop may pay back by itself what somebody complains about', () => {
  const before = assets()
  const order = buy('mall')
  world.claims.ask(order, order.lines, { kind: 'refund', reason: '不想要了' })
  // Pays while the claim is still 'asked'. The review then finds no line without a refund, links
  // the claim to the existing one and closes it, so nothing is paid twice.
  world.sales.refund(order)
  wait(10 * MINUTE)
  expect([world.claims.all()[0].state, order.refunds.length]).toEqual(['done', 1])
  expect(assets()).toEqual(before)
})

test('one goods of a mall order, and less than was paid for it', async () => {
  const order = buy('mall', 2)
  arrive()
  const form = {
    id: order.id,
    detail_id: order.lines[0].id,
    type: 3,
    cause: '少件',
    goods_status: '已收到货',
    refund_price: '1.50',
  }
  expect((await ask('order.refund', { ...form, refund_price: '99999' })).msg).toContain('最多可退款')
  expect((await ask('order.refund', form)).code).toBe(0)
  // Nobody has seen what is wrong with it.
  wait(2 * MINUTE)
  // The goods had come and no picture was sent, so the rule refuses. That frees the line for the
  // next request, which has one.
  expect(world.claims.all()[0].state).toBe('refused')
  expect((await ask('order.refund', { ...form, image_list: [photo()] })).code).toBe(0)
  wait(2 * MINUTE)
  const { points, beans, cash, money } = order.refunds[0].amounts
  expect(points + beans + cash + money).toBe(150)
})

test.each<[EndpointName, object]>([
  ['order.detail', {}],
  ['vexo_shopping_market.refund_detail', {}],
  ['order.refund_express', { refund_phone: '13800000003', refund_express: 'YT1', refund_express_name: '圆通' }],
])('%s is for its owner alone', async (name, more) => {
  const order = buy('mall')
  arrive()
  const { id } = world.claims.ask(order, order.lines, { kind: 'return', reason: '不合适' })
  // The claim has to be 'agreed' by now, or sending back would fail for its owner too.
  wait(2 * MINUTE)
  const data = name === 'order.detail' ? { id: order.id } : { id, refund_id: id, ...more }
  // The stranger goes first: the owner's success afterwards shows that the refused call left the
  // claim as it was.
  expect((await ask(name, data, { as: other })).code).toBe(1)
  expect((await ask(name, data)).code).toBe(0)
})

test('what was won in a style that is no longer made keeps its name, and is exchanged for another one', async () => {
  // More than two styles, so that two or more remain once the first is gone and `made[1]` exists.
  const goods = world.goods.mall.goods.find(({ styles, stock }) => styles.length > 2 && stock > 20)!
  const [gone, ...made] = goods.styles
  const name = styleName(goods, gone)
  const piece = { goods, style: gone, count: 1 }
  // The prize is set aside in the style that the edit below removes, so the order is placed for
  // something the goods no longer list.
  world.stock.setAside('pond/1', me.id, piece)
  const { detail } = (await ask('app_admin.goods_edit', { id: goods.id }, { as: other, method: 'GET' })).data
  const attr = detail.attr.filter(({ id }: { id: number }) => id !== gone.id)
  await ask('app_admin.goods_edit', { form: JSON.stringify({ ...detail, attr }) }, { as: other })
  expect(goods.styles).not.toContain(gone)

  const order = buy('mall', 1, { pieces: [piece], given: true, win: 'pond/1' })
  expect([order.lines[0].options, name]).toEqual([name, expect.stringMatching(/./)])
  arrive()
  const claim = world.claims.ask(order, order.lines, { kind: 'exchange', reason: '坏了', pictures: [photo()] })
  wait(2 * MINUTE)
  world.claims.sendBack(claim, { carrier: '圆通', no: 'YT1', mobile: me.mobile })
  // With every remaining style empty, `changeStyles` finds nothing to switch to, and the claim
  // stays 'returning' instead of being paid back.
  for (const style of made) style.stock = 0
  wait(3 * MINUTE)
  expect(claim.state).toBe('returning')
  made[1].stock = 1
  wait(DAY)
  // The daily try has moved the line to the one style in stock and renamed its options to match,
  // then used up that piece.
  expect([claim.state, made[1].stock, order.lines[0].options]).toEqual(['done', 0, styleName(goods, made[1])])
})

test.each([
  ['mall', 'order.detail', ({ detail }: any) => ownClaimActions(detail.refund_list[0]).includes('send')],
  ['market', 'vexo_shopping_market.refund_detail', (detail: any) => marketClaimActions(detail).includes('send')],
] as const)('what is on its way from the %s can be claimed, and sent back once it is there', async (seller, name, isOffered) => {
  const order = buy(seller)
  // Steps by a minute to stop soon after the parcel leaves; a longer wait could pass the arrival,
  // and the time on the way is what this test is about.
  while (order.state !== 'sent') wait(MINUTE)
  const claim = world.claims.ask(order, order.lines, { kind: 'return', reason: '不想要了' })
  wait(2 * MINUTE)
  const look = async () => isOffered((await ask(name, { id: seller === 'mall' ? order.id : claim.id })).data)
  const way = { refund_id: claim.id, refund_phone: me.mobile, refund_express: 'YT1', refund_express_name: '圆通' }
  const send = async () => (await ask('order.refund_express', way)).code
  // A return is agreed while the goods are still travelling, but until all of them have come the
  // button is hidden and `sendBack` refuses as well.
  expect([claim.state, await look(), await send()]).toEqual(['agreed', false, 1])
  arrive()
  expect([await look(), await send()]).toEqual([true, 0])
})
