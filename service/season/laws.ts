import { expect } from 'vitest'
import type { Season } from './life'

/** What always holds, whatever people have done. Each is worked out from other records than those that it checks. */
export const laws: Record<string, (season: Season) => void> = {
  'every purse is the sum of its movements'({ world }) {
    for (const person of world.accounts.all)
      for (const [name, held] of Object.entries(person.purse)) {
        const entries = world.books.of(person, name as keyof typeof person.purse)
        const sum = entries.reduce((total, { amount }) => total + amount, 0)
        expect([person.nickname, name, held]).toEqual([person.nickname, name, sum])
        expect(held).toBeGreaterThanOrEqual(0)
      }
  },

  'the bank has what the shop has sold'({ world: { accounts, bank, lottery, sales } }) {
    const draws = accounts.all
      .flatMap((person) => lottery.orders.of(person))
      .reduce((sum, { state, purse, price }) => sum + (state === 'done' && purse === 'outside' ? price.due : 0), 0)
    const goods = sales.all.reduce((sum, { payments, refunds }) => {
      const paid = payments.reduce((all, { state, price }) => all + (state === 'paid' ? price.money : 0), 0)
      return sum + paid - refunds.reduce((all, { amounts }) => all + amounts.money, 0)
    }, 0)
    expect(bank.taken()).toBe(draws + goods)
  },
}
