/*
 * Runs the shop's desk against a whole world in memory. Tests act as the buyer through `buy` or
 * the world itself, act as the owner through `desk`, and compare the answers with what the world
 * holds. A new shop is opened before each test, so nothing carries over. Time stands still until
 * `wait` moves it, which is why goods leave just where a test waits.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EndpointName } from '../../../src/domain/endpoints'
import { inYuan } from '../../../src/domain/money/money'
import type { DeskOrderLine } from '../../../src/domain/sales/desk-order'
import { buy } from '../../../tests/buy'
import { openShop, type Shop } from '../../test-shop'
import { stores } from '../../world/parcels/places'
import type { Claim } from '../../world/sales/claims'
import { receiverOf } from '../order-terms'

/**
 * The helpers below read these variables when they are called, so they follow the shop that
 * `beforeEach` puts here.
 */
let { world, time, me, other: owner, ask }: Shop = openShop()
beforeEach(() => {
  ;({ world, time, me, other: owner, ask } = openShop())
  // The gift for a first purchase comes with this one, which is kept.
  buy(world)
})

/**
 * Asks as the owner. Names that both show a form and save it need 'GET' for the showing.
 */
const desk = (name: EndpointName, data: object = {}, method?: string) => ask(name, data, { as: owner, method })
const shown = async (id: number) => (await desk('app_admin.order_detail', { id })).data.order
/**
 * The purse is spread into a new object. Without that copy, a later comparison would hold the
 * changed purse against itself.
 */
const assets = () => ({ ...me.purse, taken: world.bank.taken() })

/**
 * Moving the clock alone sets nothing going; the agenda has to catch up with what has fallen due
 * by then.
 */
function wait(minutes: number): void {
  time.now += minutes * 60_000
  world.agenda.catchUp()
}

test('the shop finds orders by their state, their buyer, a goods and a day', async () => {
  const unpaid = buy(world, { unpaid: true })
  const paid = buy(world, { kinds: 2 })
  const numbers = async (filter: object) =>
    (await desk('app_admin.order_list', filter)).data.list.map(({ id }: { id: number }) => id)
  // The latest comes first, and the purchase from `beforeEach` is in the list too, so just the top
  // two are compared.
  expect((await numbers({})).slice(0, 2)).toEqual([paid.id, unpaid.id])
  expect(await numbers({ num: '0' })).toContain(unpaid.id)
  expect(await numbers({ num: '0' })).not.toContain(paid.id)
  expect(await numbers({ keyword: paid.no })).toEqual([paid.id])
  // The words are turned around, with the nickname between them and two spaces in one place: order
  // and spacing don't matter, and the words may be found in different fields.
  const [series, kind] = paid.lines[1].name.split(' ')
  expect(await numbers({ keyword: `${kind}  ${me.nickname} ${series}` })).toContain(paid.id)
  expect(await numbers({ date_start: '2026-10-02' })).toEqual([])
  // The last day counts in full, so the same date at both ends finds what was bought on that day.
  expect(await numbers({ date_start: '2026-10-01', date_end: '2026-10-01', num: '1' })).toContain(paid.id)
})

test('an order says what has paid it, or nothing where there was nothing to pay', async () => {
  const { shipments, bag } = world.lottery
  const [series] = world.series
  const address = world.addresses.defaultOf(me.id)!
  // Puts prizes of the given worth into the bag, sends them out with the given cash in the purse,
  // and returns how the newest shipment says it was paid.
  const ship = async (cash: number, ...worth: number[]) => {
    world.books.open(me, { cash })
    // The cash is part of the id, so the prizes of one call differ from those of the next: 90,
    // 5090 and 6090.
    const prizes = worth.map((value, index) => ({ ...series.prizes[0], id: 90 + cash + index, value }))
    bag.put({ at: time.now, person: me, series, won: prizes.map((prize) => ({ prize, num: 1 })) })
    const form = { wanted: prizes.map(({ id: goods }) => ({ series: series.id, goods, num: 1 })), address, coupon: 0, remark: '' }
    const bill = shipments.request(me, form, { token: shipments.token(me), shown: shipments.price(me, form).price })
    // There may be no bill, and then nothing goes through the bank.
    if (bill) world.bank.pay(bill.order)
    return (await shown(shipments.of(me).at(-1)!.id)).pay_type
  }
  const [outside, purse, nothing] = [1, 3, 0]
  // The calls run one after another. An empty purse leaves the postage to be paid outside, 5000 in
  // cash covers it, and prizes worth 9,000,000 leave nothing to pay although there is cash.
  expect([await ship(0, 100), await ship(5000, 100), await ship(6000, 9_000_000)]).toEqual([outside, purse, nothing])
  expect((await shown(buy(world).id)).pay_type).toBe(outside)
})

test('the lines of a price add up to what was paid', async () => {
  // A member price is needed for a discount to show up below, and the stock has to cover the two
  // pieces.
  const goods = world.goods.front.goods.find(({ memberPrice, preSale, stock }) => memberPrice && !preSale && stock > 5)!
  const own = world.sales.order(me, {
    seller: 'mall',
    pieces: [{ goods, style: goods.styles[0], count: 2 }],
    address: world.addresses.defaultOf(me.id),
    outside: true,
  })
  expect(Number((await shown(own.id)).member_discount_price)).toBeGreaterThan(0)
  const { list } = (await desk('app_admin.order_list')).data
  // Goes through the first page of the list, so other kinds of orders have to add up as well as
  // the one just made.
  for (const { id } of list) {
    const order = await shown(id)
    const lines = order.detail.reduce((sum: number, line: DeskOrderLine) => sum + Number(line.total_original_price), 0)
    // The amounts are read from text into floating point, so they are compared closely and not
    // exactly. The order's number tells which one failed.
    expect(lines, order.order_no).toBeCloseTo(Number(order.total_goods_original_price))
    const off = order.plugin_data.discount_list.reduce((sum: number, { value }: { value: number }) => sum + value, 0)
    // What was paid is the goods and the postage, less the member discount, the coupon and
    // whatever the list of discounts adds up to.
    const total =
      Number(order.total_goods_original_price) +
      Number(order.express_price) -
      Number(order.member_discount_price) -
      Number(order.coupon_discount_price) -
      off
    expect(total, order.order_no).toBeCloseTo(Number(order.total_pay_price))
  }
})

test('a coupon that the buyer took back before they paid is no part of the price', async () => {
  const coupon = world.coupons.of(me.id).find(({ kind }) => kind.name === '包裹免邮券')!.id
  const order = buy(world, { from: 'market', unpaid: true, coupon })
  // The change names no coupon, which takes it off the order before the bill is made.
  world.bank.pay(world.sales.bill(order, world.sales.change(order, { outside: true })))
  expect(await shown(order.id)).toMatchObject({ coupon_discount_price: '0.00', plugin_data: { discount_list: [] } })
})

test.each(['unpaid', 'paid', 'wanted back'])('an order is given up once and brings everything back: %s', async (how) => {
  // Noted before the purchase, so the order has to bring back both what the purse gave and what
  // the bank took.
  const before = assets()
  const order = buy(world, { unpaid: how === 'unpaid', kinds: 2 })
  // The buyer asks first here, so the same request of the shop agrees with them and doesn't cancel
  // by itself.
  if (how === 'wanted back') await ask('order.cancel', { id: order.id, cause: '不想要了', mobile: me.mobile })
  expect(await desk('app_admin.order_cancel', { id: order.id })).toMatchObject({ code: 0 })
  expect(assets()).toEqual(before)
  expect(await desk('app_admin.order_cancel', { id: order.id })).toMatchObject({ code: 1 })
  // The refused second try must not pay anything back again.
  expect(assets()).toEqual(before)
  expect(await shown(order.id)).toMatchObject({ cancel_status: 1 })
})

test('an order that was shown in another state is not given up', async () => {
  const order = buy(world, { unpaid: true })
  const unpaid = await shown(order.id)
  world.bank.pay(world.sales.bill(order))
  // Sends along the state that the shop had on its screen, which the endpoint compares with the
  // present one.
  const cancel = ({ id, is_pay, cancel_status }: typeof unpaid) => desk('app_admin.order_cancel', { id, is_pay, cancel_status })
  // Shown as unpaid but paid since, so `is_pay` no longer fits.
  expect(await cancel(unpaid)).toMatchObject({ code: 1 })
  await ask('order.cancel', { id: order.id, cause: '不想要了', mobile: me.mobile })
  const unwanted = await shown(order.id)
  // The buyer thinks better of it after the shop has seen the wish, so now `cancel_status` is out
  // of date.
  world.claims.withdraw(world.claims.about(order)[0])
  expect(await cancel(unwanted)).toMatchObject({ code: 1 })
  expect(order.state).toBe('paid')
  // With a fresh copy the same order can be given up, so it was the old copy that stood in the way
  // before.
  expect(await cancel(await shown(order.id))).toMatchObject({ code: 0 })
})

test('the shop pays back less than was asked for, never more, or says why not', async () => {
  const order = buy(world, { kinds: 2 })
  // The goods have to be on their way by now: an order that has not left can't be paid back in
  // part, as the end of this test shows.
  wait(15)
  const claim = (line: number) =>
    world.claims.ask(order, [order.lines[line]], { kind: 'refund', reason: '少件或发错货', most: 1000 })
  const [first, second] = [claim(0), claim(1)]
  const taken = world.bank.taken()
  const decide = (id: number, form: object) => desk('app_admin.order_refund', { id, ...form })
  // The claim is for 1000 cents at most, so 10.01 is one cent too many.
  expect(await decide(first.id, { status: 1, refund_price: '10.01' })).toMatchObject({ code: 1 })
  expect(await decide(first.id, { status: 1, refund_price: '6.50' })).toMatchObject({ code: 0 })
  expect(await decide(first.id, { status: 1, refund_price: '6.50' })).toMatchObject({ code: 1 })
  // A blank is no reason, since the text is trimmed.
  expect(await decide(second.id, { status: 2, content: ' ' })).toMatchObject({ code: 1 })
  expect(await decide(second.id, { status: 2, content: '商品完好' })).toMatchObject({ code: 0 })
  wait(15)
  // Just the 6.50 has gone back, as 650 cents. The refused repeat and the declined claim add
  // nothing.
  expect(taken - world.bank.taken()).toBe(650)
  const unsent = buy(world)
  const { id } = world.claims.ask(unsent, unsent.lines, { kind: 'refund', reason: '不想要了' })
  expect((await decide(id, { status: 1, refund_price: '6.50' })).msg).toBe('商品尚未发出，须全额退款')
  const { list } = (await desk('app_admin.order_list', { status: 2, num: '2' })).data
  // The claim made later, which was declined, comes first. The one on the unsent order is still
  // open after its refusal, so this filter leaves it out.
  expect(list.map((row: { refund_status_cn: string }) => row.refund_status_cn)).toEqual(['商家已拒绝', '已退款'])
})

test('an order that needs something of its buyer says so to the shop', async () => {
  const [store] = stores
  const fetched = buy(world, { store, address: undefined })
  const advanced = buy(world, { from: 'partner', given: true, waits: true, address: undefined })
  const awaited = async ({ id }: { id: number }) => (await shown(id)).awaits
  // Goods to be fetched from a store wait for the pickup, a gift without an address waits for one,
  // and an ordinary order asks nothing of its buyer.
  expect([await awaited(fetched), await awaited(advanced), await awaited(buy(world))]).toEqual(['pickup', 'address', undefined])
  world.parcels.handOver(fetched)
  expect(await awaited(fetched)).toBeUndefined()
})

test('the shop finds in its list whatever waits for it', async () => {
  const order = buy(world, { kinds: 2 })
  // Lets the goods leave, so that they can be asked to be returned.
  wait(30)
  const [asked, returning] = order.lines.map((line) =>
    world.claims.ask(order, [line], { kind: 'return', reason: '商品破损', pictures: ['/img/a.png'] }),
  )
  world.claims.agree(returning)
  world.claims.sendBack(returning, { carrier: '云鹿速运', no: 'YL123456', mobile: '' })
  const waiting = async () => (await desk('app_admin.order_list', { status: 2, num: '0' })).data.list.map(({ id }: Claim) => id)
  // Goods on their way back need nobody yet, so just the new claim waits for the shop.
  expect(await waiting()).toEqual([asked.id])
  // The flag brings a returning claim into the same filter, and as the later of the two it stands
  // first.
  returning.needsPeople = true
  expect(await waiting()).toEqual([returning.id, asked.id])
})

test('the shop sends some goods by hand, and the others follow by themselves', async () => {
  const order = buy(world, { kinds: 3 })
  const { data } = await desk('app_admin.order_send', { id: order.id }, 'GET')
  expect(data.detail.detail.map(({ choose }: { choose: number }) => choose)).toEqual([1, 1, 1])
  const [{ name: express }] = data.express
  const { express_no } = (await desk('app_admin.order_waybill', { express })).data
  // What a call passes comes last, so it can replace the carrier, the number or the way of
  // sending.
  const send = (more: object) => desk('app_admin.order_send', { id: order.id, is_express: 1, express, express_no, ...more })
  // Each form has one thing wrong: no goods chosen, no carrier, a number that can't be one, and no
  // way of sending.
  for (const refused of [{ ids: [] }, { ids: [1], express: '' }, { ids: [1], express_no: '1' }, { ids: [1], is_express: 0 }])
    expect(await send(refused), JSON.stringify(refused)).toMatchObject({ code: 1 })
  expect(await send({ ids: [1], words: '易碎' })).toMatchObject({ code: 0 })
  // The first line has already left, so a new number doesn't help.
  expect(await send({ ids: [1], express_no: 'YL7777777' })).toMatchObject({ code: 1 })
  // The second line could still go, but the number belongs to the parcel from before.
  expect(await send({ ids: [2] }), 'a number names one parcel').toMatchObject({ code: 1 })
  // One line of three has left, so the order as a whole doesn't count as sent.
  expect(await shown(order.id)).toMatchObject({ is_send: 0, detailExpress: [{ express, express_no, merchant_remark: '易碎' }] })
  wait(30)
  expect(order.state).toBe('sent')
  // The lines of all parcels together are the three that were ordered: none was left behind, and
  // the one sent by hand didn't go twice.
  expect(order.parcels.flatMap(({ lines }) => lines.map(({ id }) => id)).sort()).toEqual([1, 2, 3])
})

test('the shop is told what it can not send yet, as that was ordered ahead', async () => {
  // Its sale has begun and it takes no deposit, so it can be paid whole at once and still not be
  // sent.
  const goods = world.goods.market.goods.find(({ preSale }) => preSale && !preSale.deposit && preSale.from < time.now)!
  const pieces = [{ goods, style: goods.styles[0], count: 1 }]
  const address = world.addresses.defaultOf(me.id)
  const order = world.sales.order(me, { seller: 'market', pieces, address, outside: true })
  world.bank.pay(world.sales.bill(order))
  const offered = async () => (await desk('app_admin.order_send', { id: order.id }, 'GET')).data.detail.detail[0]
  const ahead = { attr_group_name: '预售', attr_name: expect.stringMatching(/前发货$/) }
  // A 0 in `choose` marks a line that can't be picked, and the attribute beside it tells by when
  // it leaves.
  expect(await offered()).toMatchObject({ choose: 0, attr_list: expect.arrayContaining([ahead]) })
  expect((await shown(order.id)).detail[0].attr_list).toContainEqual(ahead)
})

test('an order whose deposit is paid is no unpaid one to the shop', async () => {
  // The sale has to be running now, as the deposit is paid with the order itself.
  const goods = world.goods.market.goods.find(
    ({ preSale }) => preSale?.deposit && preSale.from < time.now && preSale.to > time.now,
  )!
  const pieces = [{ goods, style: goods.styles[0], count: 1 }]
  const address = world.addresses.defaultOf(me.id)
  // Enough beans for the deposit, which this order takes from that purse.
  world.books.open(me, { beans: 100_000 })
  const order = world.sales.order(me, { seller: 'market', pieces, address, purses: ['beans'] })
  const [row] = (await desk('app_admin.order_list', { num: '0' })).data.list
  // The filter for unpaid orders still finds it, but `awaits` tells that just the rest is missing.
  expect(row).toMatchObject({ id: order.id, awaits: 'rest' })
  expect((await shown(order.id)).pay_type).toBe(4)
})

test('an address changes until everything has left', async () => {
  const order = buy(world)
  const { detail } = (await desk('app_admin.order_address', { id: order.id }, 'GET')).data
  const change = (more: object) => desk('app_admin.order_address', { ...detail, ...more, id: order.id })
  expect(await change({ mobile: '1' })).toMatchObject({ code: 1 })
  // Read before the change that follows, so this copy is out of date by the time it is sent.
  const { detail: other } = (await desk('app_admin.order_address', { id: order.id }, 'GET')).data
  expect(await change({ detail: '新家1号' })).toMatchObject({ code: 0 })
  // Only the name differs and it would do by itself; the old copy is what gets refused.
  expect(await change({ ...other, name: '李乐' }), 'a copy from before').toMatchObject({ code: 1 })
  expect((await shown(order.id)).address).toContain('新家1号')
  // The order has an address of its own, and the buyer's address book stays as it was.
  expect(world.addresses.defaultOf(me.id)?.detail).not.toBe('新家1号')
  // After this the parcel has left, and with it the last chance to change the address.
  wait(30)
  expect(await change({ detail: '旧家' })).toMatchObject({ code: 1 })
})

test('an address that came in one line can be changed in parts', async () => {
  const { name, mobile, address, district_id, detail } = world.addresses.defaultOf(me.id)!
  const order = buy(world, { from: 'partner', address: receiverOf(name, mobile, address) })
  const read = (await desk('app_admin.order_address', { id: order.id }, 'GET')).data.detail
  // The single line is taken apart into the same district and detail that the buyer's address has.
  expect(read).toMatchObject({ district_id, detail })
  expect(await desk('app_admin.order_address', { ...read, mobile: '13900000009', id: order.id })).toMatchObject({ code: 0 })
  // Put together again, the parts give the line from before; just the mobile number has changed.
  expect(await shown(order.id)).toMatchObject({ mobile: '13900000009', address })
})

test('riders tell their price first, and the shop may send its own courier', async () => {
  // Riders need an address that lies within their range.
  const address = world.addresses.of(me.id, { type: 1 }).find(world.addresses.isInRange)
  const order = buy(world, { address })
  // A preview sends nothing: the same line can still be sent right after it.
  expect((await desk('app_admin.order_send', { id: order.id, preview: 1 })).data).toEqual({ name: '同城骑士', fee: '6.00' })
  expect(await desk('app_admin.order_send', { id: order.id, ids: [1], is_express: 2, delivery: '陈师傅' })).toMatchObject({
    code: 0,
  })
  expect(await shown(order.id)).toMatchObject({
    send_type: 2,
    is_send: 1,
    detailExpress: [{ express: '商家配送', city_name: '陈师傅' }],
  })
})

test('each step of a pay-out happens once, and a refusal brings the beans back', async () => {
  // By default this asks for pay-outs in any state, and for those of the blind boxes.
  const list = async (status = -1, model_type = 'blind_box') =>
    (await desk('app_admin.cash', { model_type, status, page: 1, keyword: '' })).data.list
  const rows = await list()
  const [first, second] = rows.map(({ id }: { id: number }) => world.cashOuts.find(id))
  // The fee is taken off what the person gets, not added to it.
  const left = inYuan(first.amount - first.fee)
  expect(first.fee).toBeGreaterThan(0)
  expect(rows[0]).toMatchObject({ money: left, cash: { price: inYuan(first.amount), actual_price: left } })
  const save = (id: number, status: number, content = '小程序端操作', model_type = 'blind_box') =>
    desk('app_admin.cash_save', { id, status, content, model_type })
  const pay = () => desk('app_admin.cash_apply', { id: first.id, model: 'blind_box', status: 2, type: 3, refund_price: '9999' })
  // Nothing is paid out before the shop has approved it.
  expect(await pay()).toMatchObject({ code: 1 })
  // The id is right but the kind isn't, so the pay-out is not found under it.
  expect(await save(first.id, 1, '', 'mch')).toMatchObject({ code: 1 })
  // Both requests are under way at once, as with a double tap, and one alone may succeed.
  expect((await Promise.all([save(first.id, 1), save(first.id, 1)])).map(({ code }) => code)).toEqual([0, 1])
  expect((await Promise.all([pay(), pay()])).map(({ code }) => code)).toEqual([0, 1])
  // Once paid, a pay-out can't be refused any more.
  expect(await save(first.id, 3, '反悔')).toMatchObject({ code: 1 })
  const before = second.person.purse.beans
  expect(await save(second.id, 3, '账号有误')).toMatchObject({ code: 0 })
  expect(await save(second.id, 3, '账号有误')).toMatchObject({ code: 1 })
  // The whole amount comes back, with the fee in it.
  expect(second.person.purse.beans - before).toBe(second.amount)
  const bound = (await list(0)).find(({ type }: { type: string }) => type === 'bank')
  await save(bound.id, 1)
  const form = { id: bound.id, model: 'blind_box', status: 2, type: 3 }
  // Someone who takes money by bank card can't be paid this way, even after approval.
  expect(await desk('app_admin.cash_apply', form)).toMatchObject({ code: 1, msg: '该用户仅限银行卡收款，请选择线下打款' })
  expect(await list(0)).toHaveLength(1)
  // The attempt that was refused has not marked the bank's pay-out as paid.
  expect((await list(2)).map(({ id }: { id: number }) => id)).toEqual([first.id])
})

test('messages tell of orders and draws, and lead to what was sent', async () => {
  const order = buy(world, { kinds: 2 })
  const read = async (status: number) => (await desk('app_admin.order_message', { status })).data.list
  // Orders and draws share this tab, and the purchase just made is the latest of them.
  const [latest, ...others] = await read(8)
  expect(latest).toMatchObject({ order_no: order.no, detail: [{}, {}] })
  expect(others.some(({ sign }: { sign: string }) => sign === 'blind_box')).toBe(true)
  const claim = world.claims.ask(order, order.lines, { kind: 'refund', reason: '不想要了' })
  expect(await read(4)).toMatchObject([{ order_no: claim.no }])
  // The claim is a refund, so the tab for other claims stays empty.
  expect(await read(1)).toEqual([])
  // A message knows just the claim's number. It is passed as `order_no` and leads to both the
  // order and the claim.
  expect((await desk('app_admin.order_detail', { order_no: claim.no })).data).toMatchObject({
    order: { id: order.id },
    detail: { id: claim.id },
  })
})

test('a message about draws bought ahead says how those were paid', async () => {
  const { boxes, orders } = world.lottery
  const [person] = world.accounts.all
  const series = boxes.seriesOf(1)
  // Buys one chance and uses it at once, so the draw itself costs nothing and the message has to
  // look at the order behind it.
  const buyAhead = (usePoints: boolean) => {
    const order = orders.create(person, { kind: 'chances', series, count: 1, times: 1, coupon: 0, usePoints })
    world.bank.pay(orders.pay(order, 'outside'))
    orders.openChances(person, boxes.boxOf(1, 1), 1, [])
  }
  const latest = async () => (await desk('app_admin.order_message', { status: 8 })).data.list[0]
  buyAhead(true)
  expect(await latest()).toMatchObject({ sign: 'blind_box', pay_type: 3 })
  // A minute apart, so that the second draw is surely the latest.
  wait(1)
  buyAhead(false)
  expect(await latest()).toMatchObject({ sign: 'blind_box', pay_type: 1 })
})

test('new goods leave for those that came back, as the shop sends them, and once', async () => {
  const order = buy(world, { kinds: 2 })
  wait(30)
  const [line] = order.lines
  const claim = world.claims.ask(order, [line], { kind: 'exchange', reason: '商品破损' })
  await desk('app_admin.order_refund', { id: claim.id, status: 1 })
  // The shop can send the new goods once the buyer has sent the old ones back.
  world.claims.sendBack(claim, { carrier: '云鹿速运', no: 'YL123456', mobile: '' })
  const { data } = await desk('app_admin.order_detail', { id: claim.id, status: 2 })
  expect(data.detail.detailExpress).toMatchObject([{ express: '云鹿速运', express_no: 'YL123456' }])
  const { detail, express } = (await desk('app_admin.order_send', { id: order.id, order_refund_id: claim.id }, 'GET')).data
  // Just the line of the claim is offered, though the order has two.
  expect(detail.detail).toMatchObject([{ id: line.id, choose: 2 }])
  const form = { id: order.id, order_refund_id: claim.id, is_express: 1, express: express[1].name, express_no: 'XT7654321' }
  expect(await desk('app_admin.order_send', { ...form, ids: [] })).toMatchObject({ code: 1 })
  expect(await desk('app_admin.order_send', { ...form, ids: [line.id] })).toMatchObject({ code: 0 })
  // The number is a new one, but the claim has had its goods already.
  expect(await desk('app_admin.order_send', { ...form, ids: [line.id], express_no: 'XT7654322' })).toMatchObject({ code: 1 })
  expect(order.parcels.at(-1)).toMatchObject({ no: 'XT7654321', lines: [line] })
})

test('prizes that have not left go back into the bag with their postage', async () => {
  const { bag, boxes, shipments } = world.lottery
  const [person] = world.accounts.all
  world.lottery.buy(person, boxes.boxOf(1, 1), 3)
  // Prizes of a series that isn't released yet can't be sent, so one is picked that can.
  const [piece] = bag.lying(person.id).filter(({ series }) => series.releasedAt <= time.now)
  const wanted = [{ series: piece.series.id, goods: piece.prize.id, num: 1 }]
  const address = world.addresses.defaultOf(person.id)!
  // Noted after the draws and before the shipment, so the two have to be the same again once it is
  // given up.
  const [cash, lying] = [person.purse.cash, bag.lying(person.id).length]
  const form = { wanted, address, coupon: 0, remark: '' }
  shipments.request(person, form, { token: shipments.token(person), shown: shipments.price(person, form).price })
  const [shipment] = shipments.all.slice(-1)
  expect(await desk('app_admin.order_cancel', { id: shipment.id })).toMatchObject({ code: 0 })
  expect(await desk('app_admin.order_cancel', { id: shipment.id })).toMatchObject({ code: 1 })
  expect([person.purse.cash, bag.lying(person.id).length]).toEqual([cash, lying])
  // Gives the agenda time to send the parcel, which must not happen after the shipment was given
  // up.
  wait(10)
  expect(shipment.parcels).toEqual([])
})
