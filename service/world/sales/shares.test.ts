/*
 * Checks how a capped refund is split over money and purses.
 */
import { expect, test } from 'vitest'
import { atMost } from './shares'

const paid = { points: 100, beans: 200, cash: 300, money: 400 }

// Of 800, money takes 400 and cash 300, so beans get the last 100.
test.each([
  ['less than the money', 250, { points: 0, beans: 0, cash: 0, money: 250 }],
  ['more than the money', 800, { points: 0, beans: 100, cash: 300, money: 400 }],
  ['more than was paid', 5000, paid],
])('%s: money goes back first, then the purses, the points last', (_, cents, back) => {
  expect(atMost(paid, cents)).toEqual(back)
})
