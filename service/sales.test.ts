/*
 * Checks that money, stock and coupons are conserved by the shop's sales. One test performs
 * thousands of random deeds on orders and compares snapshots: around each refused deed, and from
 * the very start to the end, once all paid orders are refunded. The other follows a single
 * pre-sale order from its deposit to the payment of the rest. Both move the clock by hand and call
 * `world.agenda.catchUp()` so that what has fallen due takes effect.
 */
import { beforeEach, expect, test } from 'vitest'
import { Refusal, refuse } from './refusal'
import { openShop, type Shop } from './test-shop'
import type { Account } from './world/accounts'
import type { Goods } from './world/goods'
import { paymentOf, type Order, type Seller, type Spendable } from './world/sales/order'

let shop: Shop
beforeEach(() => void (shop = openShop()))

const HOUR = 3_600_000

/** Everything that can get lost: what people have, what the bank holds for the shop, and what is left of the goods. */
function picture({ world }: Shop, people: Account[], goods: Goods[]) {
  // The purses are spread into new objects, or else a later booking could alter a snapshot already
  // taken. Coupons count only while no order holds them, so one that an order never gives back
  // shows up as missing.
  return {
    purses: people.map(({ purse }) => ({ ...purse })),
    bank: world.bank.taken(),
    stock: goods.map(({ stock, sales }) => [stock, sales]),
    coupons: people.map(({ id }) => world.coupons.of(id).filter(({ order }) => !order).length),
  }
}

test('after hundreds of orders in every state the books, the bank and the shelves add up', () => {
  const { world, time, random, me, other } = shop
  const { sales, bank, goods } = world
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]
  const shelves: [Seller, Goods[]][] = [
    ['market', goods.market.goods.slice(0, 12)],
    ['partner', goods.partner.goods.slice(0, 8)],
    ['points', goods.points.goods.slice(0, 6)],
  ]
  const onSale = shelves.flatMap(([, list]) => list)
  const people = [me, other]
  for (const person of people) world.books.open(person, { points: 90_000, beans: 800_000, cash: 300_000, experience: 0 })
  // Taken after the purses were filled: the final comparison expects exactly these amounts back.
  const before = picture(shop, people, onSale)

  const made: Order[] = []
  const bills = ['']
  const purses = () => (['points', 'beans', 'cash'] as Spendable[]).filter(() => random() < 0.2)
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
    bill: (order) => bills.push(sales.bill(order) || refuse('paid before')),
    // Any of the last four bills, paid or not, so one may be paid twice or after its order has
    // changed. A falsy result becomes a `Refusal`, and the loop then checks that nothing moved.
    pay: () => bank.pay(pick(bills.slice(-4))) || refuse('paid before'),
    change: (order) => sales.change(order, { coupon: coupon(order.person), purses: purses(), outside: true }),
    cancel: (order) => random() < 0.3 && sales.cancel(order),
    // Either a single line or, without a list, the order as a whole.
    refund: (order) => sales.refund(order, random() < 0.7 ? [pick(order.lines)] : undefined),
    wait() {
      // At most 0.1 hours, which is six minutes a turn.
      time.now += random() * 0.1 * HOUR
      world.agenda.catchUp()
    },
  }
  const done: Record<string, number> = {}
  for (let turn = 0; turn < 3000; turn++) {
    // The other deeds need an order to work on, so the first turn has to make one.
    const deed = made.length ? pick(Object.keys(deeds)) : 'order'
    const known = JSON.stringify(picture(shop, people, onSale))
    try {
      // Only the twelve latest orders are touched, so that one order goes through several deeds
      // instead of the turns being spread over all of them.
      deeds[deed](pick(made.slice(-12)))
      done[deed] = (done[deed] ?? 0) + 1
    } catch (refusal) {
      // A refusal is an expected outcome here; any other failure is a bug and ends the test.
      if (!(refusal instanceof Refusal)) throw refusal
      // Whatever is refused has changed nothing.
      expect(JSON.stringify(picture(shop, people, onSale))).toBe(known)
    }
  }
  expect(made.length).toBeGreaterThan(100)
  // Guards against a run that proves nothing because nearly everything was refused. A deed counts
  // once it returns, even where chance made it do nothing, as in `cancel`.
  for (const deed in deeds) expect(done[deed], deed).toBeGreaterThan(30)

  // What is still paid is all that is missing.
  time.now += HOUR
  world.agenda.catchUp()
  const paid = made.filter(({ state }) => state === 'paid')

  expect(paid.length).toBeGreaterThan(20)
  // Only paid orders are given back by hand: the unpaid and closed ones must hold nothing any more
  // by now, or the comparison fails.
  for (const order of paid) sales.refund(order)
  expect(picture(shop, people, onSale)).toEqual(before)
})

test('a deposit holds the goods, and the rest is paid in its time', () => {
  const { world, time, me } = shop
  const { sales, bank, goods, addresses } = world
  // The deposit has to be payable right now, so the pre-sale must have begun and not yet ended.
  const wanted = goods.market.goods.find(({ preSale }) => preSale?.deposit && preSale.from < time.now && preSale.to > time.now)!
  const { deposit, worth, due } = wanted.preSale!
  const address = addresses.defaultOf(me.id)
  const order = sales.order(me, {
    ...{ seller: 'market', address, outside: true },
    pieces: [{ goods: wanted, style: wanted.styles[0], count: 2 }],
  })
  expect(paymentOf(order).price).toMatchObject({ due: 2 * deposit, money: 2 * deposit })
  bank.pay(sales.bill(order))
  // Paying the deposit leaves the order unpaid and only moves it on to its second part, which
  // can't be billed before `due`.
  expect([order.state, paymentOf(order).part]).toEqual(['unpaid', 'rest'])
  expect(() => sales.bill(order)).toThrow('尾款将于')

  time.now = due
  world.agenda.catchUp()
  const { freight, goods: price } = paymentOf(order).price
  // Each deposit takes off its `worth`, which may differ from what was paid. With a deposit of 10
  // worth 20, goods at 200 and no freight, two pieces leave 200 - 40 = 160 to pay, and the bank
  // ends up with 20 + 160 = 180.
  expect(paymentOf(order).price.due).toBe(price + freight - 2 * worth)
  bank.pay(sales.bill(order))
  expect(order.state).toBe('paid')
  expect(bank.taken()).toBe(2 * deposit + price + freight - 2 * worth)
})
