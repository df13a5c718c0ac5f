/*
 * Checks that purses and their entries agree, whatever moves them. Before each test a new shop is
 * opened and two people get known amounts, which the numbers in the tests build on. The tests then
 * book movements straight through `world.books`, setting the clock by hand where the order of
 * entries matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { openShop, type Shop } from '../test-shop'
import type { PurseName } from './books'
import type { Account } from './people/accounts'

let { world, time, me, other }: Shop = openShop()
beforeEach(() => {
  ;({ world, time, me, other } = openShop())
  // `open` books the difference to what they had as an entry of its own, so the sums of the books
  // still match the purses.
  for (const person of [me, other]) world.books.open(person, { points: 1000, beans: 500, cash: 0 })
})

const trade = { kind: 'purchase', title: '积分交易', order: 'T1' } as const
const sumOf = (person: Account, purse: PurseName) => world.books.of(person, purse).reduce((sum, { amount }) => sum + amount, 0)

test('everybody’s books add up to their purses, after a past full of draws', () => {
  for (const person of world.accounts.all)
    for (const [purse, held] of Object.entries(person.purse)) expect(sumOf(person, purse as PurseName)).toBe(held)
  // Sums would also agree in empty books, so this makes sure that there was a past to add up.
  expect(world.journal.read('draw', { by: me }).length).toBeGreaterThan(3)
})

test('movements of several purses and people happen together or not at all', () => {
  const before = world.books.of(me, 'points').length
  const sell = { ...trade, person: me, points: -600, beans: 300 }
  // The other person has 500 beans, so -501 is refused. By then the first movement is already
  // planned, but entries are written after all of them have passed.
  expect(() => world.books.move(sell, { ...trade, person: other, points: 600, beans: -501 })).toThrow('岚豆不足')
  expect([me.purse.points, me.purse.beans, world.books.of(me, 'points').length]).toEqual([1000, 500, before])
  world.books.move(sell, { ...trade, person: other, points: 600, beans: -300 })
  expect([me.purse.points, me.purse.beans, other.purse.points, other.purse.beans]).toEqual([400, 800, 1600, 200])
  // Either half could be paid from 400 points alone. The second is measured against what the first
  // leaves: 400 - 300 = 100, then 100 - 300 = -200.
  expect(() => world.books.move({ ...trade, person: me, points: -300 }, { ...trade, person: me, points: -300 })).toThrow(
    '积分不足',
  )
  expect(me.purse.points).toBe(400)
})

test('each entry says what was in the purse at its time, also where one is written down late', () => {
  const give = (points: number) => world.books.move({ person: me, kind: 'reward', title: '活动奖励', points })
  time.now += 2000
  give(50)
  // The next two entries are booked after the 50 but dated before it. The 20 gets 1070 - 50 = 1020
  // and raises the later entry to 1070; the -5 gets 1015 and lowers it to 1065.
  time.now -= 1000
  give(20)
  give(-5)
  expect(world.books.of(me, 'points').slice(0, 4)).toMatchObject([
    { amount: 50, after: 1065 },
    { amount: -5, after: 1015 },
    { amount: 20, after: 1020 },
    { after: 1000 },
  ])
})

test('what an order has set aside comes back once', () => {
  world.books.move({ person: me, kind: 'purchase', title: '商城订单', order: 'M1', points: -1000, beans: -20 })
  time.now += 1000
  // The refund is booked under the same order, so the second time its entries add up to 0 and
  // nothing moves.
  for (let asked = 0; asked < 2; asked++) world.books.giveBack('M1')
  expect([me.purse.points, me.purse.beans]).toEqual([1000, 500])
  expect(world.books.of(me, 'points', { since: time.now })).toMatchObject([
    { amount: 1000, after: 1000, kind: 'refund', order: 'M1' },
  ])
})
