/*
 * Puts one shop through thousands of random orders, payments, claims and shop decisions, then
 * settles the accounts. The deeds share one world, and the test moves its clock itself through
 * wait, which also runs whatever has come due. Refusals on the way are expected and passed over.
 * What counts is the end, where the money of the orders, the purses, the bank, the stock and the
 * messages have to agree with one another. A second test follows a single exchange that cannot be
 * delivered and is paid back instead.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '../src/domain/endpoints'
import { sellerActions } from '../src/domain/sales/own-order'
import { deskOrder } from './records/desk-orders'
import { openShop } from './test-shop'
import type { PurseName } from './world/books'
import { stores } from './world/parcels/places'
import { Refusal, refuse } from './world/refusal'
import { freightOf, hasLeft, isLapsed, paidFor, type Line, type Order, type Seller } from './world/sales/order'
import { worthOf } from './world/sales/shares'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

test('whatever buyers and the shop do with orders, nobody ends up with both the goods and the money', async () => {
  const { world, time, random, me, other: owner, ask } = openShop()
  const { addresses, advancements, bank, books, claims, goods, lottery, messages, sales } = world
  // An empty list gives undefined, because index 0 does not exist there. The helper `one` relies
  // on that to turn "nothing fits" into a refusal.
  const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]
  const wait = (ms: number) => {
    time.now += ms
    world.agenda.catchUp()
  }
  const address = addresses.defaultOf(me.id)!
  const plain = (shelf: 'mall' | 'market') =>
    goods[shelf].goods.filter(
      ({ least, limit, preSale, sellsFrom, sellsTo, withdrawn, noDeliveryTo, negotiable, stock }) =>
        least === 1 &&
        !limit &&
        !preSale &&
        !withdrawn &&
        !sellsTo &&
        !negotiable &&
        !noDeliveryTo.length &&
        sellsFrom <= time.now &&
        stock > 40,
    )
  const shelves = { mall: plain('mall').slice(0, 9), market: plain('market').slice(0, 9) }
  const inAdvance = goods.market.goods.filter(
    ({ preSale }) => preSale?.deposit && preSale.from < time.now && preSale.to > time.now,
  )
  const partner = goods.partner.goods.find(
    ({ least, limit, stock, sellsFrom }) => least === 1 && !limit && stock > 60 && sellsFrom < time.now,
  )!
  const turned = partner.styles.find(({ stock }) => stock > 20)!
  // The set keeps a goods that stands in several of the lists from being counted twice when the
  // stock is compared at the end.
  const shelf = [...new Set([...shelves.mall, ...shelves.market, ...inAdvance, partner])]

  // The gift for a first purchase comes with this one, which is kept.
  const [gift] = shelves.mall
  sales.order(me, { seller: 'mall', pieces: [{ goods: gift, style: gift.styles[0], count: 1 }], address, purses: ['cash'] })
  wait(DAY / 24)
  books.open(me, { points: 900_000, beans: 900_000, cash: 900_000 })
  // These snapshots have to follow the opening order and the filling of the purses. Taken earlier,
  // they would mix that order's money and stock into the differences checked below.
  const [begin, before, taken, known] = [time.now, shelf.map(({ stock }) => stock), bank.taken(), sales.all.length]
  const mine = () => sales.all.slice(known).filter(({ person }) => person === me)

  // A refused request resolves to false instead of throwing, so the main loop does not count it as
  // done.
  const deed = async (name: EndpointName, data: object, as = me) => (await ask(name, data, { as })).code === 0
  const shop = (name: EndpointName, data: object) => deed(name, data, owner)
  const claimed = (...states: string[]) => claims.of(me).filter(({ state }) => states.includes(state))
  /** One of the latest orders that fit. */
  const one = (fits: (order: Order) => unknown): Order => pick(mine().filter(fits).slice(-6)) ?? refuse('there is none')
  const isFrom =
    (...sellers: Seller[]) =>
    ({ seller, state }: Order) =>
      sellers.includes(seller) && state !== 'closed'
  // Lines handed over at a store from an order's toFetch list. The stock check at the end needs
  // them to tell fetched replacements from those that stayed on the shelf.
  const fetchedAnew: object[] = []
  const isWaiting = ({ seller, state, address }: Order) => seller === 'partner' && state === 'paid' && !address
  const deeds: Record<string, () => unknown> = {
    buy() {
      const seller = pick(['mall', 'market'] as const)
      // Doubles fall out, so an order has one to three different goods: picking A, B and A leaves
      // A and B.
      const wanted = [...new Set([pick(shelves[seller]), pick(shelves[seller]), pick(shelves[seller])])]
      const pieces = wanted.map((goods) => ({
        goods,
        style: goods.styles.find(({ stock }) => stock > 3)!,
        count: 1 + Math.floor(random() * 2),
      }))
      const where = seller === 'mall' && random() < 0.4 ? { store: pick(stores) } : { address }
      // One purse for each, so that every share of it is exact.
      const order = sales.order(me, {
        seller,
        pieces,
        ...where,
        purses: [pick(['points', 'beans', 'cash'] as const)],
        outside: true,
      })
      // An order that is still unpaid counts as not done here, yet it stays among `mine()`, where
      // cancelUnpaid can find it.
      return order.state === 'paid'
    },
    payOutside() {
      // Listing the pre-sale goods twice doubles their chance against the ordinary market goods.
      const wanted = pick([...shelves.market, ...inAdvance, ...inAdvance])
      const order = sales.order(me, {
        seller: 'market',
        pieces: [{ goods: wanted, style: wanted.styles[0], count: 1 }],
        address,
        outside: true,
      })
      // About one bill in five is left unpaid on purpose and still counts as done. This keeps
      // unpaid orders coming, to be cancelled or to run out of time.
      return random() < 0.2 || bank.pay(sales.bill(order))
    },
    turn() {
      // The prize is made valuable enough that 30% of it covers the price and 50 more: a price of
      // 1000 gives a value of 3500, and 30% of that is 1050.
      const prize = { ...world.series[0].prizes[0], id: 99, value: Math.ceil((turned.price + 50) / 0.3) }
      lottery.bag.put({ at: time.now, person: me, series: world.series[0], won: [{ prize, num: 1 }] })
      advancements.advance(me, advancements.find(turned.id), [lottery.bag.lying(me.id).at(-1)!.id])
      return true
    },
    async sendOut() {
      const orders = mine()
        .filter(isWaiting)
        .slice(0, 1 + Math.floor(random() * 3))
      if (!orders.length) return false
      const isOutside = random() < 0.5
      const { beans } = me.purse
      // With no beans left the postage has to be met by an outside bill. The balance read
      // beforehand is put back right after the request, so later deeds can spend beans again.
      if (isOutside) books.open(me, { beans: 0 })
      const bill = world.dispatch.request(me, orders, address)
      if (isOutside) books.open(me, { beans })
      // Some of it may be cancelled before the money comes.
      if (bill && random() < 0.3) await deed('jd.cancelle_order', { order_sn: orders[0].no })
      return !bill || bank.pay(bill.text)
    },
    cancelUnpaid: () => deed('vexo_shopping_market.order_cancel', { id: one(({ state }) => state === 'unpaid').id }),
    cancelPaid: () => deed('order.cancel', { id: one(isFrom('mall')).id, cause: '不想要了' }),
    turnBack: () => deed('jd.cancelle_order', { order_sn: one(isWaiting).no }),
    wantBack() {
      const { id, lines } = one((order) => isFrom('mall')(order) && (order.parcels.length || order.doneAt))
      const { id: detail_id, price, count } = pick(lines)
      // Prices are kept in hundredths while the form takes whole units, so two pieces at 1250 are
      // asked back as 25.
      return deed('order.refund', { id, detail_id, type: pick([1, 2, 3]), cause: '其他', refund_price: (price * count) / 100 })
    },
    wantBackFromMarket() {
      const { id, lines } = one(isFrom('market'))
      return deed('vexo_shopping_market.refund_apply', {
        order_id: id,
        refund_way: pick([1, 2]),
        detail: [{ detail_id: pick(lines).id }],
        refund_type: pick([1, 2]),
        apply_refund_reason: '不喜欢',
      })
    },
    withdraw: () => deed('order.refund_cancel', { refund_id: claimed('asked')[0]?.id }),
    sendBack: () =>
      deed('order.refund_express', {
        refund_id: claimed('agreed')[0]?.id,
        refund_phone: me.mobile,
        refund_express: 'YT100',
        refund_express_name: '圆通',
      }),
    receive: () => deed('vexo_shopping_market.received', { id: one(({ state }) => state === 'sent').id }),
    shopCancels: () => random() < 0.4 && shop('app_admin.order_cancel', { id: one(isFrom('mall', 'market', 'partner')).id }),
    shopSends() {
      // Only one line is sent at a time, so orders with several lines also pass through the state
      // of being partly sent.
      const { id, lines } = one(({ state }) => state === 'paid')
      return shop('app_admin.order_send', { id, ids: [pick(lines).id], is_express: 0, express_content: '同事顺路带去' })
    },
    /** Whatever the desk offers can be done. */
    async takeOffer() {
      // The expectations in this deed throw assertion errors, not a Refusal, so an offered action
      // that fails ends the whole test instead of passing as a refusal.
      const order = one(({ state }) => state !== 'closed')
      const action = pick(sellerActions(deskOrder(order, time.now)))
      if (!action || random() < 0.7) return false
      const id = { id: order.id }
      if (action === 'address') expect((await ask('app_admin.order_address', id, { as: owner, method: 'GET' })).code).toBe(0)
      else if (action !== 'send') expect(await shop('app_admin.order_cancel', id), action).toBe(true)
      else {
        const { detail } = (await ask('app_admin.order_send', id, { as: owner, method: 'GET' })).data.detail
        // Only lines the desk marks with choose 1 are sent. Where there are none, the empty list
        // has to be turned down, which is why the expected result depends on the length.
        const ids = detail.filter(({ choose }: { choose: unknown }) => choose === 1).map((line: { id: number }) => line.id)
        const sending = { ...id, ids, is_express: 0, express_content: '同事顺路带去' }
        expect(await shop('app_admin.order_send', sending)).toBe(ids.length > 0)
      }
      return true
    },
    async handOver() {
      const { id, toFetch = [] } = one(({ store, state, toFetch }) => store && (state === 'paid' || toFetch?.length))
      const isDone = await shop('order.clerk_qr_code', { id })
      if (isDone) fetchedAnew.push(...toFetch)
      return isDone
    },
    decide() {
      const [claim] = claimed('asked')
      // Money alone for what somebody has would be a present.
      const isPresent = claim?.kind === 'refund' && claim.lines.some((line) => hasLeft(claim.order, line))
      return shop('app_admin.order_refund', { id: claim?.id, status: isPresent ? 2 : 1, content: '好的' })
    },
    getBack: () => shop('app_admin.order_refund', { id: claimed('returning')[0]?.id, status: 3 }),
    wait: () => wait(random() * 2 * MINUTE),
  }
  const done: Record<string, number> = {}
  for (let turn = 0; turn < 4000; turn++) {
    const name = pick(Object.keys(deeds))
    // Starting from a resolved promise brings errors thrown at once and rejections of async deeds
    // into the same catch. Anything other than a Refusal is a real failure and is thrown on.
    const outcome = await Promise.resolve()
      .then(() => deeds[name]())
      .catch((refusal) => {
        if (!(refusal instanceof Refusal)) throw refusal
        return false
      })
    // Only false means "not done". The deed `wait` returns undefined and so counts each time.
    if (outcome !== false) done[name] = (done[name] ?? 0) + 1
  }
  // Without this floor of ten successes for each deed, the checks below could hold simply because
  // hardly anything had happened.
  for (const name in deeds) expect(done[name], name).toBeGreaterThan(9)
  // The random waits add up to only a few hours, so this long one lets the remaining deadlines
  // pass before the states are checked.
  wait(60 * DAY)

  const cameBack = new Set(
    claims.of(me).flatMap(({ kind, state, lines }) => (kind !== 'refund' && state === 'done' ? lines : [])),
  )
  // A line has left when it lies in a parcel, or when its store order was handed over and the line
  // had not been refunded before that moment.
  const went = ({ parcels, store, doneAt }: Order, line: Line) =>
    parcels.some(({ lines }) => lines.includes(line)) || (store && doneAt && !(line.refund && line.refund.at < doneAt))
  for (const order of mine()) {
    if (!order.store && order.seller !== 'partner') expect(['done', 'closed'], order.no).toContain(order.state)
    const back = order.refunds.reduce((sum, { amounts }) => sum + worthOf(amounts), 0)
    const kept = worthOf(paidFor(order)) - back
    const sent = order.lines.some((line) => went(order, line))
    // A line that left stops being owed only if it was refunded and also came back. With lines
    // worth 2000 and freight of 500, the buyer paid 2500; after a return refunded with 2000, 500
    // is kept, which equals nothing owed plus the freight.
    const isKept = (line: Line) =>
      (went(order, line) && !(line.refund && cameBack.has(line))) || (order.state === 'paid' && !line.refund)
    const owed = order.lines.filter(isKept).reduce((sum, line) => sum + line.price * line.count, 0)
    // Freight is owed once something was sent, or while a paid order still waits. An order closed
    // before any sending has to give it back too.
    const freight = sent || (order.state === 'paid' && order.payments[0].state === 'paid') ? freightOf(order) : 0
    if (!isLapsed(order)) expect(kept, order.no).toBe(owed + freight)
  }

  const all = mine().map((order) => ({ paid: paidFor(order), refunds: order.refunds }))
  const kept = (name: 'points' | 'beans' | 'cash' | 'money') =>
    all.reduce((sum, { paid, refunds }) => sum + paid[name] - refunds.reduce((back, { amounts }) => back + amounts[name], 0), 0)
  // Spending is negative in the books, hence the minus: a purchase of -3000 and a refund of 1000
  // make 2000 spent. Entries of other kinds are left out.
  const spent = (purse: PurseName) =>
    -books
      .of(me, purse, { since: begin })
      .filter(({ kind }) => ['purchase', 'refund', 'postage'].includes(kind))
      .reduce((sum, { amount }) => sum + amount, 0)
  expect((['points', 'beans', 'cash'] as const).map(spent)).toEqual([kept('points'), kept('beans'), kept('cash')])
  expect(bank.taken() - taken).toBe(kept('money'))

  const held = (order: Order, line: Line) => order.state === 'paid' && !line.refund
  // Lines are counted once for each parcel they lie in, and refunded ones stay in the count, so
  // returned goods are not expected back in stock. Paid lines that still wait are included because
  // their stock is already taken.
  const gone = mine().flatMap((order) => [
    ...order.parcels.flatMap(({ lines }) => lines),
    ...order.lines.filter((line) => held(order, line) || (order.store && went(order, line))),
  ])
  // A finished exchange at a store takes a further piece that no parcel shows, so it is added
  // separately.
  const exchanged = claims
    .of(me)
    .flatMap(({ kind, state, refund, order, lines }) =>
      kind === 'exchange' && state === 'done' && !refund && order.store ? lines : [],
    )
  // What was paid back while it waited at the store lies on the shelf again.
  const stayed = [...new Set(exchanged)].filter(
    (line) => line.refund && exchanged.filter((one) => one === line).length > fetchedAnew.filter((one) => one === line).length,
  )
  const count = (lines: readonly { count: number }[]) => lines.reduce((sum, { count }) => sum + count, 0)
  expect(count(shelf.map(({ stock }, index) => ({ count: before[index] - stock })))).toBe(
    count([...gone, ...exchanged]) - count(stayed),
  )

  // A buyer has to hear about money paid back and also about a lapsed order that is not refunded,
  // so the pattern accepts either wording.
  const told = messages.of(me, 2).filter(({ text }) => /退款|不予退还/.test(text))
  for (const order of mine())
    if (order.seller !== 'partner' && (order.refunds.length || isLapsed(order)))
      expect(
        told.some(({ link }) => link?.endsWith(`id=${order.id}`)),
        order.no,
      ).toBe(true)
})

test('an exchange that ended with money stands among those that are done, also when it closed the order', async () => {
  const { world, time, me, ask } = openShop()
  const wait = (ms: number) => {
    time.now += ms
    world.agenda.catchUp()
  }
  const address = world.addresses.defaultOf(me.id)!
  const goods = world.goods.partner.goods.find(({ least, limit, stock }) => least === 1 && !limit && stock > 9)!
  const [style] = goods.styles
  const order = world.sales.order(me, { seller: 'partner', pieces: [{ goods, style, count: 1 }], address, purses: ['beans'] })
  wait(DAY)
  const pickUp = { at: time.now + DAY, text: '明天', address }
  world.claims.ask(order, order.lines, { kind: 'exchange', reason: '坏了', pickUp })
  // Emptying the stock after the exchange was asked for leaves no replacement when it comes due.
  // The claim then ends with money, and as the order has a single line, the order closes with it.
  style.stock = 0
  for (let day = 0; day < 3; day++) wait(DAY)
  expect(order.state).toBe('closed')
  const done = await ask('jd.after_sales_list', { page: 1, status: 3 }, { method: 'GET' })
  expect(done.data).toContainEqual(expect.objectContaining({ child_order_sn: `${order.no}-1`, status_name: '已退款' }))
})
