/*
 * Checks that losses are made up for by person, not by account. Each test draws, overwrites what
 * the draw cost and was worth, applies, and lets the agenda catch up. The five minutes cover two
 * of waiting for the decision and two until payment, so the state read afterwards is final.
 */
import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'
import type { Account } from '../people/accounts'
import { removePerson } from '../removal'

const MINUTE = 60_000

test('bad luck is made up for by person: nobody draws their losses with one account and their luck with another', () => {
  const { world, time } = openShop()
  const { accounts, agenda, compensations, lottery } = world
  const [one, another] = accounts.ofMobile('13800000004')
  const [series] = world.series
  const lose = (person: Account) => {
    const draw = lottery.draws.draw({ person, box: lottery.boxes.openBox(series), count: 1, paid: series.price })
    draw.worth = 0
    draw.paid = 8000
    return draw
  }
  const apply = (person: Account) => {
    compensations.apply(person)
    time.now += 5 * MINUTE
    agenda.catchUp()
    return compensations.of(person)[0].state
  }
  lose(one)
  lose(another).worth = 20_000
  // Bonuses aside, both accounts together lost 8000 + (8000 - 20000) = -4000 cents, which is no
  // loss.
  expect(apply(one)).toBe('refused')
  lose(one)
  lose(one)
  // Two more losses make it 12000 cents, above the least of 5000, so a tenth is paid, whichever
  // account asks.
  expect(apply(another)).toBe('paid')
  // Counting starts after the last application that wasn't refused, so nothing is left to make up
  // for. This is the third of the month, and both accounts are now at the limit.
  expect(apply(one)).toBe('refused')
  expect(() => apply(one)).toThrow('本月申请次数已用完')
  expect(() => apply(another)).toThrow('本月申请次数已用完')
})

test('a loss that was made up for stays so when its account is gone', () => {
  const { world, time } = openShop()
  const { accounts, agenda, compensations, lottery } = world
  const [one, another] = accounts.ofMobile('13800000004')
  const [series] = world.series
  Object.assign(lottery.draws.draw({ person: one, box: lottery.boxes.openBox(series), count: 1, paid: series.price }), {
    worth: 0,
    paid: 80_000,
  })
  const apply = (person: Account) => {
    compensations.apply(person)
    time.now += 5 * MINUTE
    agenda.catchUp()
    return compensations.of(person)[0].state
  }
  expect(apply(one)).toBe('paid')
  removePerson(world, one)
  // The list leaves out what belonged to the removed account, but the monthly count and the start
  // of the next loss still include it.
  expect(compensations.of(another)).toEqual([])
  expect(apply(another)).toBe('refused')
  expect(compensations.count(another)).toBe(2)
})

test('a draw that cost nothing is no loss', () => {
  const { world, time } = openShop()
  const { accounts, agenda, compensations, lottery } = world
  const [person] = accounts.ofMobile('13800000004')
  const [series] = world.series
  const draw = lottery.draws.draw({ person, box: lottery.boxes.openBox(series), count: 1, paid: 0 })
  draw.worth = 0
  compensations.apply(person)
  time.now += 5 * MINUTE
  agenda.catchUp()
  // A loss of exactly 0 gets this reason; one from 1 to 4999 cents would be told that it is too
  // small.
  expect(compensations.of(person)[0].reason).toBe('本月抽赏没有亏损')
})
