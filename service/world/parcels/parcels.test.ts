/*
 * Drives orders through a complete test shop, on a clock that the tests move by hand. An order is
 * placed with buy or directly through the world's sales, wait moves the clock and lets the agenda
 * do what has fallen due, and then the order's state and parcels are read. A state of 'paid' means
 * that something is still here, 'sent' that everything has left, and 'done' that it was received.
 * The waits are chosen to land before or after the deadlines in parcels.ts, so changing its
 * PACKING, LEG or TIME_TO_RECEIVE shifts what these tests see.
 */
import { beforeEach, expect, test } from 'vitest'
import { advanceTypes } from '../../../src/domain/goods/advancement'
import { openShop, type Shop } from '../../test-shop'
import type { Order, Wish } from '../sales/order'
import { passed, positionOf } from './parcels'
import { shop, stores } from './places'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

let { world, time, me, other: owner, ask }: Shop = openShop()
// Assigns the same variables again instead of declaring new ones, because wait and buy read them
// when called and must see the shop of the running test.
beforeEach(() => void ({ world, time, me, other: owner, ask } = openShop()))

function wait(ms: number): void {
  time.now += ms
  // Moving the clock alone sends nothing: parcels leave and orders are received in jobs on the
  // agenda. One wait may cover several of them, as the 5 minutes in the first test bring two more
  // parcels.
  world.agenda.catchUp()
}

/** So many kinds of goods, paid from the purses. */
function buy(kinds: number, more: Partial<Wish> = {}): Order {
  const address = world.addresses.defaultOf(me.id)
  // Takes only goods that can be bought singly, without a limit and already on sale, so that a
  // count of 1 is a valid order. If fewer kinds qualify, the order has fewer lines than asked for.
  const pieces = world.goods.points.goods
    .filter(({ limit, least, stock, sellsFrom }) => !limit && least === 1 && stock > 5 && sellsFrom <= time.now)
    .slice(0, kinds)
    .map((goods) => ({ goods, style: goods.styles.find(({ stock }) => stock > 0)!, count: 1 }))
  // The overrides come last, so even an explicit undefined replaces the default address.
  return world.sales.order(me, { seller: 'points', pieces, address, given: true, purses: ['beans'], ...more })
}

test('an order leaves in several parcels within minutes, travels, and is received by itself', () => {
  const order = buy(5)
  wait(MINUTE)
  expect(order.parcels).toHaveLength(0)
  wait(MINUTE)
  expect([order.state, order.parcels.length]).toEqual(['paid', 1])
  expect(() => world.parcels.receive(order)).toThrow('商品尚未全部发出')
  // Parcels leave at minutes 2, 4 and 6, and it is minute 7 now. Five lines make max(2, ceil(5 /
  // 3)) = 2 to a parcel, hence 2, 2 and 1.
  wait(5 * MINUTE)
  expect([order.state, order.parcels.map(({ lines }) => lines.length)]).toEqual(['sent', [2, 2, 1]])

  const [first] = order.parcels
  const seen = () => passed(first, time.now)[0].leg
  const legs = [seen()]
  for (let minute = 0; minute < 10; minute++) {
    wait(MINUTE)
    if (seen() !== legs.at(-1)) legs.push(seen())
  }
  expect(legs.at(-1)).toBe('there')
  // The seven days count from the arrival of the last parcel, not from the order. That parcel left
  // at minute 6 and arrived during the loop, so six days are too few and eight are enough.
  wait(6 * DAY)
  expect(order.state).toBe('sent')
  wait(2 * DAY)
  expect(order.state).toBe('done')
  expect(() => world.parcels.receive(order)).toThrow('该订单已确认收货')
})

test('what was paid back, or is to be decided, does not leave', () => {
  const order = buy(3)
  const [back, open, other] = order.lines
  world.sales.refund(order, [back])
  open.claimed = true
  // The claimed line keeps the order 'paid', and packing is tried again every two minutes. That is
  // why clearing the claim is enough below, with no new call to pack.
  wait(10 * MINUTE)
  expect([order.state, order.parcels.map(({ lines }) => lines)]).toEqual(['paid', [[other]]])
  open.claimed = false
  wait(10 * MINUTE)
  expect([order.state, order.parcels[1].lines]).toEqual(['sent', [open]])

  // A claim on goods that have already left puts off the automatic receipt by a day, again and
  // again, so even 20 days don't finish the order.
  other.claimed = true
  wait(20 * DAY)
  expect(order.state).toBe('sent')
})

test('within the city a rider comes from the shop to the door', () => {
  const address = world.addresses.of(me.id, { type: 1 }).find(world.addresses.isInRange)!
  const order = buy(1, { address })
  wait(2 * MINUTE)
  const [parcel] = order.parcels
  const place = () => positionOf(parcel, time.now)
  expect([parcel.rider?.name, place()]).toEqual([expect.any(String), { latitude: shop.latitude, longitude: shop.longitude }])
  // The rider leaves the shop one minute after the parcel is sent and is halfway at two. At 1.5
  // minutes he is midway between these stops, a quarter of the whole way.
  wait(1.5 * MINUTE)
  const half = place().latitude
  wait(10 * MINUTE)
  expect(place()).toEqual({ latitude: Number(address.latitude), longitude: Number(address.longitude) })
  expect(Math.abs(half - shop.latitude)).toBeLessThan(Math.abs(place().latitude - shop.latitude))
})

test('goods that are fetched are handed over once, and not while their money is asked back', async () => {
  const order = buy(1, { address: undefined, store: stores[0] })
  wait(DAY)
  expect([order.state, order.parcels]).toEqual(['paid', []])
  const shown = async () => (await ask('order.clerk_qr_code', { id: order.no }, { as: owner, method: 'GET' })).data.detail
  // An open claim on a line makes keptBack give a reason, which blocks the handover until the
  // claim is withdrawn.
  const claim = world.claims.ask(order, order.lines, { kind: 'refund', reason: '不想要了', pictures: ['photo'] })
  expect(await shown()).toMatchObject({ is_clerk: 0, status_text: '申请取消中' })
  expect(await ask('order.clerk_qr_code', { id: order.no }, { as: owner })).toMatchObject({ code: 1 })
  world.claims.withdraw(claim)
  expect(await shown()).toMatchObject({ is_clerk: 1, status_text: '待自提' })
  world.parcels.handOver(order)
  expect(order.state).toBe('done')
  expect(() => world.parcels.handOver(order)).toThrow('请勿重复核销')
  expect(() => world.parcels.handOver(buy(1))).toThrow('该订单不是自提订单')
})

test('goods of the partner that prizes were turned into wait to be sent out, and can be turned back until then', () => {
  const { advancements, lottery, goods, sales, parcels } = world
  const [wanted] = goods.partner.goods.filter(({ least, stock, sellsFrom }) => least === 1 && stock && sellsFrom <= time.now)
  const style = wanted.styles.find(({ stock }) => stock > 1)!
  const series = world.series[0]
  const target = advancements.find(style.id)
  expect(target.kind).toBe(advanceTypes.partner)
  const turn = () => {
    const prize = { ...series.prizes[0], id: 99, value: Math.ceil((style.price + 50) / 0.3) }
    lottery.bag.put({ at: time.now, person: me, series, won: [{ prize, num: 1 }] })
    const { id } = lottery.bag.lying(me.id).at(-1)!
    // Counted after the prize was put in and before it is turned, so this number includes the
    // prize.
    const left = lottery.bag.lying(me.id).length
    advancements.advance(me, target, [id])
    const [order] = sales.of(me, 'partner')
    return { order, left }
  }
  const { beans } = me.purse
  const given = turn()
  wait(DAY)
  expect([given.order.state, given.order.parcels]).toEqual(['paid', []])
  sales.refund(given.order)
  expect([lottery.bag.lying(me.id).length, me.purse.beans]).toEqual([given.left, beans])

  const kept = turn()
  // The address is read when the parcel leaves, so it has to be there before the packing round
  // comes.
  Object.assign(kept.order, { address: world.addresses.defaultOf(me.id) })
  parcels.pack(kept.order)
  wait(5 * MINUTE)
  expect(me.purse.beans).toBe(beans)
  parcels.receive(kept.order)
  expect(me.purse.beans).toBeGreaterThan(beans)
  expect(lottery.bag.lying(me.id).length).toBe(kept.left - 1)
})

test('what was ordered ahead leaves when it is made, and holds up nothing else', () => {
  const { goods, sales, addresses, bank } = world
  const later = goods.market.goods.find(
    ({ preSale, stock }) => preSale && !preSale.deposit && preSale.from <= time.now && preSale.to > time.now && stock > 2,
  )!
  const now = goods.market.goods.find(({ preSale, least, limit, stock }) => !preSale && least === 1 && !limit && stock > 20)!
  const pieces = [later, now].map((one) => ({ goods: one, style: one.styles.find(({ stock }) => stock > 1)!, count: 1 }))
  const order = sales.order(me, { seller: 'market', pieces, address: addresses.defaultOf(me.id), outside: true })
  bank.pay(sales.bill(order))
  const [first, second] = order.lines
  wait(5 * MINUTE)
  expect([order.state, order.parcels.map(({ lines }) => lines)]).toEqual(['paid', [[second]]])
  // Stops one minute short of the due time. The next round was set for that time itself, so the
  // last minute releases the parcel.
  wait(later.preSale!.due - time.now - MINUTE)
  expect(order.parcels).toHaveLength(1)
  wait(MINUTE)
  expect([order.state, order.parcels[1].lines]).toEqual(['sent', [first]])
})
