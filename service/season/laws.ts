import { expect } from 'vitest'
import type { PurseName } from '../world/books'
import type { Piece, Taken } from '../world/draws/bag'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'
import { isLapsed, paidFor, spendable } from '../world/sales/order'

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)

/** Whatever pieces were taken for. */
const usesIn = ({ journal, lottery, accounts }: World): Taken[] => [
  ...lottery.shipments.all.filter(({ state }) => state !== 'closed').map(({ taken }) => taken),
  ...accounts.all
    .flatMap((person) => lottery.transfers.of(person))
    .flatMap(({ state, taken }) => (state === 'cancelled' ? [] : taken)),
  ...journal.read('advancement').map(({ what }) => what.taken),
  ...journal.read('synthesis').map(({ what }) => what.taken),
]

/**
 * What always holds, whatever people have done. Each is worked out from other records than those that it checks. Begins with the
 * season, and looks after every step.
 */
export function lawsOf(world: World, people: readonly Account[]): Record<string, () => void> {
  const { accounts, bank, books, journal, lottery, messages, sales } = world
  const pieces = new Set<Piece>()
  const told = new Map<Account, string>()
  const { send } = messages
  messages.send = (person, letter) => {
    told.set(person, `${told.get(person) ?? ''}\n${letter.text}`)
    send.call(messages, person, letter)
  }

  return {
    'every purse is the sum of its movements'() {
      for (const person of accounts.all)
        for (const [name, held] of Object.entries(person.purse)) {
          const moved = sum(books.of(person, name as PurseName).map(({ amount }) => amount))
          expect([person.nickname, name, moved]).toEqual([person.nickname, name, held])
          expect(held).toBeGreaterThanOrEqual(0)
        }
    },

    'what purses gave for goods is what their orders have kept'() {
      for (const person of people) {
        const orders = sales.of(person)
        const numbers = new Set(orders.flatMap(({ no, payments }) => [no, ...payments.map((payment) => payment.no)]))
        for (const name of spendable) {
          const given = books.of(person, name).filter(({ order, kind }) => order && numbers.has(order) && kind !== 'reward')
          const kept = orders.map((order) => {
            const open = order.payments.flatMap(({ state, price }) => (state === 'open' ? price[name] : []))
            return paidFor(order)[name] + sum(open) - sum(order.refunds.map(({ amounts }) => amounts[name]))
          })
          expect([person.nickname, name, sum(given.map(({ amount }) => amount)) + sum(kept)]).toEqual([person.nickname, name, 0])
        }
      }
    },

    'the bank has what the shop has sold'() {
      const draws = accounts.all.flatMap((person) => lottery.orders.of(person))
      const cards = accounts.all
        .flatMap((person) => books.of(person, 'experience'))
        .filter(({ order }) => order?.startsWith('HK'))
      const expected = [
        ...draws.map(({ state, purse, price }) => (state === 'done' && purse === 'outside' ? price.due : 0)),
        ...sales.all.map((order) => paidFor(order).money - sum(order.refunds.map(({ amounts }) => amounts.money))),
        ...lottery.shipments.all.map(({ state, money }) => (state === 'closed' ? 0 : money)),
        ...cards.map(({ amount }) => amount),
      ]
      expect(bank.taken()).toBe(sum(expected))
    },

    'every prize lies in one place'() {
      const bags = people.flatMap(({ id }) => lottery.bag.lying(id))
      const uses = usesIn(world)
      for (const piece of [...bags, ...uses.flatMap((taken) => taken.pieces)]) pieces.add(piece)
      for (const piece of pieces) {
        const { taken, owner, prize } = piece
        if (!people.some(({ id }) => id === owner)) continue
        const places = taken ? uses.filter((use) => use === taken) : bags.filter((one) => one === piece)
        expect([prize.name, taken?.use, places.length]).toEqual([prize.name, taken?.use, 1])
      }
      for (const { what } of people.flatMap((by) => journal.read('draw', { by }))) {
        const won = sum(what.won.map(({ num }) => num))
        expect([...pieces].filter(({ draw }) => draw === what.id)).toHaveLength(won)
      }
    },

    'whoever lost a deposit was told before'() {
      for (const { person, lines, closedAt } of sales.all.filter(isLapsed))
        expect([lines[0].name, closedAt, told.get(person)]).toEqual([
          lines[0].name,
          closedAt,
          expect.stringContaining('逾期订单关闭'),
        ])
    },
  }
}
