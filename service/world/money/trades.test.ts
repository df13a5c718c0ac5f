/*
 * Checks that an offer with a zero, negative, infinite or unsafely large amount is refused before
 * anything happens: no trade is listed and the points stay.
 */
import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'

const { world, me, other } = openShop()
for (const person of [me, other]) world.books.open(person, { points: 1000, beans: 500, cash: 0 })

test.each([
  [0, 100],
  [-5, 100],
  [5, 0],
  [5, Infinity],
  [5, 1e300],
  [1e300, 100],
])('nobody is offered %s points for %s hundredths of a bean', (points, beans) => {
  expect(() => world.trades.offer(me, other, points, beans)).toThrow('请输入积分和岚豆数量')
  expect([world.trades.of(other), me.purse.points]).toEqual([[], 1000])
})
