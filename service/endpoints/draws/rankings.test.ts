/*
 * Asks the boards through their endpoints which draws they count and which figures they show. Each
 * test opens its own shop; the first sets the clock and buys a draw, the second uses the draws
 * that the shop comes with.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../../../src/domain/dates'
import { openShop } from '../../test-shop'

// An end without a time takes in its whole day, so 2026-10-02 includes noon, while 11:59:59 stops
// a second short of it.
test.each([
  ['2026-10-01', 0],
  ['2026-10-02', 1],
  ['2026-10-02 11:59:59', 0],
  ['2026-10-02 12:00:01', 1],
])('a board that ends on %s counts %i of the draws at noon of the 2nd', async (date_end, count) => {
  const { world, me, ask, time } = openShop()
  time.now = timeOf(2026, 10, 2, 12)
  world.lottery.buy(me, world.lottery.boxes.openBox(world.series[0]), 1)
  time.now = timeOf(2026, 10, 3, 12)
  // Status 3 is neither today nor yesterday, so the named dates count.
  const dates = { status: 3, date_start: '2026-10-01 20:00:00', date_end }
  const { data } = await ask('blind_box.ranking', { ...dates, type: 0 })
  expect(data.my.total_num).toBe(count)
})

test('the loss board gives figures on its podium alone, and of whole days', async () => {
  const { ask } = openShop()
  // One second apart, yet the podium must have figures, since the board widens this to the whole
  // day.
  const times = { status: 3, date_start: '2026-10-01 12:00:30', date_end: '2026-10-01 12:00:31' }
  const { list, my, topThree } = (await ask('blind_box.loss_ranking', times)).data
  expect(list.length).toBeGreaterThan(3)
  expect([my, ...list].filter(({ total_num }) => total_num)).toEqual([])
  expect(topThree[0].total_num).toBeGreaterThan(0)
})
