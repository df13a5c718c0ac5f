/*
 * Orders draws for a person and settles them at once: the order that is created is paid as
 * 'outside', and what that gives goes on to the bank.
 */
import type { createBank } from '../money/bank'
import type { Account } from '../people/accounts'
import type { Box } from './boxes'
import type { Orders } from './orders'
import { hasPlaces } from './series'

/** Free places chosen at random, where a play has places. */
export function choosePlaces({ series, places }: Box, count: number, random: () => number): number[] {
  if (!hasPlaces(series)) return []
  const free = places.flatMap((tier, index) => (tier ? [] : [index + 1]))
  // Splicing takes each number out of the free ones, so none comes twice: of 1, 3 and 5 a random
  // 0.5 takes 3 and leaves 1 and 5. The count must not exceed the free places, or undefined ends
  // up among the numbers.
  return Array.from({ length: count }, () => free.splice(Math.floor(random() * free.length), 1)[0])
}

interface Till {
  orders: Orders
  bank: ReturnType<typeof createBank>
}

/** Buys draws with money from outside. */
export function buy({ orders, bank }: Till, person: Account, box: Box, count: number, random: () => number): void {
  const choice = { kind: 'draw', series: box.series, count, times: 1, coupon: 0, usePoints: false } as const
  const order = orders.create(person, choice, { box, places: choosePlaces(box, count, random) })
  bank.pay(orders.pay(order, 'outside'))
}
