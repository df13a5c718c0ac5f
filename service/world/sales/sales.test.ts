/*
 * Drives whole shops through orders, payments, refunds and claims and checks that money, points,
 * goods and coupons are neither lost nor made. Before each test a fresh shop is opened, so nothing
 * carries over. Time stands still until a test sets time.now, and what has fallen due only happens
 * with the agenda.catchUp() that follows, so the two belong together. The first test plays
 * thousands of random turns and balances the accounts at the end; the others follow single orders
 * through deposits, late payments and refunds.
 */
import { beforeEach, expect, test } from 'vitest'
import { MINUTE } from '../../../src/domain/dates'
import { toCents } from '../../../src/domain/money/money'
import { openShop, type Shop } from '../../test-shop'
import type { Goods } from '../goods/goods'
import type { Account } from '../people/accounts'
import { Refusal, refuse } from '../refusal'
import { paidFor, paymentOf, type Amounts, type Order, type Seller, type Spendable } from './order'

let shop: Shop
beforeEach(() => void (shop = openShop()))

const HOUR = 3_600_000

/** Everything that can get lost: what people have, what the bank holds for the shop, and what is left of the goods. */
function picture({ world }: Shop, people: Account[], goods: Goods[]) {
  // Purses are copied, so a picture taken earlier stays as it was while the world goes on. Coupons
  // count only while no order holds them, so one that is set aside is missing here until it is
  // given back.
  return {
    purses: people.map(({ purse }) => ({ ...purse })),
    bank: world.bank.taken(),
    stock: goods.map(({ stock, sales }) => [stock, sales]),
    coupons: people.map(({ id }) => world.coupons.of(id).filter(({ order }) => !order).length),
  }
}

// A turn picks one deed and one recent order, whether or not they suit each other. Refusals are
// therefore expected, and each must leave the picture as it was.
test('after hundreds of orders in every state the books, the bank and the shelves add up', () => {
  const { world, time, random, me, other } = shop
  const { claims, sales, bank, goods } = world
  // An empty list gives undefined, so whoever picks from a list that may be empty handles that
  // with ?. or ??.
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]
  const shelves: [Seller, Goods[]][] = [
    ['market', goods.market.goods.slice(0, 12)],
    ['partner', goods.partner.goods.slice(0, 8)],
    ['points', goods.points.goods.slice(0, 6)],
  ]
  const onSale = shelves.flatMap(([, list]) => list)
  const people = [me, other]
  for (const person of people) world.books.open(person, { points: 90_000, beans: 800_000, cash: 300_000, experience: 0 })
  const before = picture(shop, people, onSale)

  const made: Order[] = []
  const bills = ['']
  const purses = () => (['points', 'beans', 'cash'] as Spendable[]).filter(() => random() < 0.2)
  // One time in five a coupon is asked for, which may be one that another order holds already; 0
  // stands for none.
  const coupon = (person: Account) => (random() < 0.2 ? (pick(world.coupons.of(person.id))?.id ?? 0) : 0)
  const deeds: Record<string, (order: Order) => unknown> = {
    order() {
      const person = pick(people)
      const [seller, list] = pick(shelves)
      const pieces = Array.from({ length: 1 + Math.floor(random() * 3) }, () => {
        const wanted = pick(list)
        return { goods: wanted, style: pick(wanted.styles), count: 1 + Math.floor(random() * 3) }
      })
      const address = world.addresses.defaultOf(me.id)
      const terms = { coupon: coupon(person), purses: purses(), outside: random() < 0.7 }
      made.push(sales.order(person, { seller, pieces, address, ...terms }))
    },
    // The bill is asked for before anything is pushed, so a refused one never gets into the list.
    // An empty text means that nothing is left to pay, and is made a refusal so that it does not
    // count as done.
    bill: (order) => bills.push(sales.bill(order) || refuse('paid before')),
    // One of the last four bills may be paid already or belong to a payment that was dropped or
    // has run out, so money that comes too late is tried as well.
    pay: () => bank.pay(pick(bills.slice(-4))) || refuse('paid before'),
    change: (order) => sales.change(order, { coupon: coupon(order.person), purses: purses(), outside: true }),
    cancel: (order) => random() < 0.3 && sales.cancel(order),
    refund: (order) => sales.refund(order, random() < 0.7 ? [pick(order.lines)] : undefined),
    // With a limit of at most 3000 cents, goods that have left may bring back less than was paid
    // for them. Goods still in the shop are given back in full.
    compensate: (order) => sales.refund(order, [pick(order.lines)], { most: Math.ceil(random() * 3000) }),
    receive: (order) => world.parcels.receive(order),
    // Mostly orders with a parcel are chosen, since a random recent one has often not been sent
    // yet.
    complain(latest) {
      const sent = made.filter(({ parcels, state }) => parcels.length && state !== 'closed')
      const order = pick([latest, ...sent.slice(-6)])
      const kind = pick(['refund', 'return', 'exchange'] as const)
      claims.ask(order, [pick(order.lines)], { kind, reason: '不喜欢', pictures: random() < 0.5 ? ['photo'] : [] })
    },
    withdraw: () => claims.withdraw(claims.all().findLast(({ state }) => state === 'asked') ?? refuse('nothing claimed')),
    sendBack() {
      const claim = pick(claims.all().filter(({ state }) => state === 'agreed')) ?? refuse('nothing to send back')
      claims.sendBack(claim, { carrier: '圆通', no: 'YT1', mobile: '' })
    },
    // Up to six minutes go by. Then the shop's side answers the claims that wait for people, or
    // they would stay asked or returning and the deeds that build on them would run dry.
    wait() {
      time.now += random() * 0.1 * HOUR
      world.agenda.catchUp()
      for (const claim of claims.all().filter(({ needsPeople }) => needsPeople))
        if (claim.state === 'asked') claims.agree(claim)
        else if (claim.state === 'returning') claims.takeBack(claim)
    },
  }
  const done: Record<string, number> = {}
  // The first turn has to be an order, as there is nothing yet for the other deeds to work on;
  // that deed ignores the undefined order it is handed.
  for (let turn = 0; turn < 15_000; turn++) {
    const deed = made.length ? pick(Object.keys(deeds)) : 'order'
    const known = JSON.stringify(picture(shop, people, onSale))
    try {
      // Only the last twelve orders are touched, so each one meets several deeds while it is young
      // and gets into mixed states.
      deeds[deed](pick(made.slice(-12)))
      done[deed] = (done[deed] ?? 0) + 1
    } catch (refusal) {
      // Only a refusal is an answer of the shop. Any other error is a failure of the code and ends
      // the test.
      if (!(refusal instanceof Refusal)) throw refusal
      // Whatever is refused has changed nothing.
      expect(JSON.stringify(picture(shop, people, onSale))).toBe(known)
    }
  }
  expect(made.length).toBeGreaterThan(100)
  // Guards the test itself: a deed that is nearly always refused would prove nothing about the
  // balance.
  for (const deed in deeds) expect(done[deed], deed).toBeGreaterThan(30)

  // What is still paid, and what has left, is all that is missing.
  time.now += HOUR
  // Orders that nobody paid have to run out first, because a refund is refused where nothing was
  // paid and would end the test here.
  world.agenda.catchUp()
  for (const order of made) if (order.state !== 'closed' && order.lines.some(({ refund }) => !refund)) sales.refund(order)
  // What the shop keeps of an order in one purse: all its payments less all its refunds. Summed
  // over the orders, this must explain every difference between the two pictures.
  const kept = (order: Order, name: keyof Amounts) =>
    paidFor(order)[name] - order.refunds.reduce((sum, { amounts }) => sum + amounts[name], 0)
  const total = (name: keyof Amounts, person?: Account) =>
    made.reduce((sum, order) => sum + (!person || order.person === person ? kept(order, name) : 0), 0)
  const after = picture(shop, people, onSale)
  const expected = people.map((person, index) => {
    const { points, beans, cash } = before.purses[index]
    return [points - total('points', person), beans - total('beans', person), cash - total('cash', person)]
  })
  expect(after.purses.map(({ points, beans, cash }) => [points, beans, cash])).toEqual(expected)
  expect(after.bank).toBe(total('money'))

  // A coupon stays spent only if its payment was paid and something of the order was sent. Dropped
  // payments and orders refunded before sending give theirs back.
  const spent = made.filter(({ parcels }) => parcels.length).flatMap(({ payments }) => payments.filter(({ coupon }) => coupon))
  const coupons = (list: number[]) => list.reduce((sum, count) => sum + count, 0)
  expect(coupons(after.coupons)).toBe(coupons(before.coupons) - spent.filter(({ state }) => state === 'paid').length)

  const gone = made.flatMap(({ parcels }) => parcels.flatMap(({ lines }) => lines))
  expect(gone.length).toBeGreaterThan(20)
  // Only goods still in the shop return to the shelf with a refund, so the stock lacks exactly the
  // pieces that went into parcels.
  const missing = onSale.reduce((sum, { stock }, index) => sum + before.stock[index][0] - stock, 0)
  expect(missing).toBe(gone.reduce((sum, { count }) => sum + count, 0))
  for (const order of made) {
    const back = ['points', 'beans', 'cash', 'money'] as const
    // All four amounts are in cents or worth one cent each, so they can be added. The one cent
    // allowed below is for rounding, as each purse is divided by itself.
    const left = back.reduce((sum, name) => sum + kept(order, name), 0)
    // The postage of what has left stays, and what somebody asked less for than they had paid.
    if (!order.parcels.length) expect(left).toBe(0)
    else if (order.refunds.every(({ isUndone }) => isUndone))
      expect(left).toBeLessThanOrEqual(order.payments[0].price.freight + 1)
  }
})

test('a deposit holds the goods, and the rest is paid in its time', async () => {
  const { world, time, me, ask } = shop
  const { sales, bank, goods, addresses } = world
  const wanted = goods.market.goods.find(({ preSale }) => preSale?.deposit && preSale.from < time.now && preSale.to > time.now)!
  const { deposit, worth, due } = wanted.preSale!
  const address = addresses.defaultOf(me.id)
  const orderOf = (count: number) =>
    sales.order(me, { seller: 'market', address, outside: true, pieces: [{ goods: wanted, style: wanted.styles[0], count }] })
  const order = orderOf(2)
  // Nobody keeps them all from others, whether or not they have paid for them yet.
  expect(() => orderOf(9)).toThrow('最多同时预购10件')
  // Without purses the whole deposit is asked in money. Two pieces are held, so nine more would
  // make eleven, over the limit of ten.
  expect(paymentOf(order).price).toMatchObject({ due: 2 * deposit, money: 2 * deposit })
  bank.pay(sales.bill(order))
  // Paying the deposit does not make the order paid: its current payment is now the rest, which
  // cannot be billed before its time begins.
  expect([order.state, paymentOf(order).part]).toEqual(['unpaid', 'rest'])
  expect(() => orderOf(9)).toThrow('最多同时预购10件')
  expect(() => sales.bill(order)).toThrow('尾款将于')

  time.now = due
  world.agenda.catchUp()
  const { freight, goods: price } = paymentOf(order).price
  // The deposit counts for its worth, not for what it cost. If 1000 cents count for 2000, two
  // pieces at 10000 without postage leave 20000 - 4000 = 16000, and the bank gets 18000 in all.
  expect(paymentOf(order).price.due).toBe(price + freight - 2 * worth)
  const { data } = await ask('vexo_shopping_market.repay_trail', { id: order.id, use_integral: 1 })
  const [whole, postage, forDeposit, points, left] = [
    data.totalPrice,
    data.postageFee,
    data.depositDiscount,
    data.integralDiscount,
    data.realPay,
  ].map(toCents)
  // The page's own figures have to add up to what it asks. Looking at it with points switched on
  // spends none: the bank gets the full rest below.
  expect([forDeposit, whole + postage - forDeposit - points]).toEqual([2 * worth, left])
  bank.pay(sales.bill(order))
  expect(order.state).toBe('paid')
  expect(bank.taken()).toBe(2 * deposit + price + freight - 2 * worth)
})

test('whoever is at the cashier when the time for the rest ends can finish; others lose their deposit at once', () => {
  const { world, time, me } = shop
  const { sales, bank, goods, addresses } = world
  const wanted = goods.market.goods.find(({ preSale }) => preSale?.deposit && preSale.from < time.now && preSale.to > time.now)!
  const pass = (until: number) => {
    time.now = until
    world.agenda.catchUp()
  }
  const [inTime, late, away] = [1, 2, 3].map(() => {
    const pieces = [{ goods: wanted, style: wanted.styles[0], count: 1 }]
    const order = sales.order(me, { seller: 'market', address: addresses.defaultOf(me.id), outside: true, pieces })
    bank.pay(sales.bill(order))
    return order
  })
  // Read before the clock moves, while the rest is still the open payment. One time serves for all
  // three orders, as they are for the same goods and made at the same moment.
  const { until } = paymentOf(away)
  pass(until - MINUTE)
  // Asking for the bill is what puts somebody at the cashier and adds ten minutes to the end. The
  // third order never asks.
  const bills = [inTime, late].map((order) => sales.bill(order))
  pass(until + MINUTE)
  bank.pay(bills[0])
  expect([inTime, late, away].map(({ state }) => state)).toEqual(['paid', 'unpaid', 'closed'])
  // The end itself is already too late, so exactly ten minutes after the time the order closes,
  // and money that arrives then is turned away.
  pass(until + 10 * MINUTE)
  bank.pay(bills[1])
  expect([late.state, bank.isRefunded(paymentOf(late).no)]).toEqual(['closed', true])
})

test('whoever could not pay the rest, because the shop takes no money, has the deposit back', () => {
  const { world, time, me } = shop
  const { sales, bank, goods, addresses, payAccounts } = world
  const wanted = goods.market.goods.find(({ preSale }) => preSale?.deposit && preSale.from < time.now && preSale.to > time.now)!
  const [style] = wanted.styles
  const { stock } = style
  const wish = { seller: 'market', address: addresses.defaultOf(me.id), outside: true } as const
  const order = sales.order(me, { ...wish, pieces: [{ goods: wanted, style, count: 1 }] })
  bank.pay(sales.bill(order))
  // Emptied only once the deposit is paid, so that just the rest cannot be paid. No bill is asked
  // for it, so it ends at its time without the extra minutes.
  payAccounts.option.app.app_ali_pay_ids = []
  time.now = paymentOf(order).until
  world.agenda.catchUp()
  expect([order.state, bank.taken(), style.stock]).toEqual(['closed', 0, stock])
})

test('whoever asks what became of a payment hears that all was given back, also when a part of the money was kept', async () => {
  const { world, time, me, ask } = shop
  const { sales, bank, goods, addresses } = world
  const wanted = goods.mall.goods.find(({ stock, delivery, preSale }) => stock > 9 && delivery === 'express' && !preSale)!
  const pieces = [{ goods: wanted, style: wanted.styles[0], count: wanted.least }]
  const order = sales.order(me, { seller: 'mall', address: addresses.defaultOf(me.id), outside: true, pieces })
  // The same question is put three times, and its answer must follow the order from unpaid to paid
  // to closed.
  const pay = () => ask('new_recharge.pay_data', { id: order.no, pay_type: 'app_alipay' }, { attempt: 'one' })
  const bill = sales.bill(order)
  expect((await pay()).order.state).toBe('unpaid')
  bank.pay(bill)
  time.now += 24 * HOUR
  world.agenda.catchUp()
  expect((await pay()).order.state).toBe('paid')
  // The day that passed lets the goods leave, so the limit of 100 cents applies. As they count as
  // back, the order closes all the same, though the bank keeps the remainder.
  sales.refund(order, undefined, { most: 100, areBack: true })
  expect([bank.taken() > 0, (await pay()).order.state]).toEqual([true, 'closed'])
})
