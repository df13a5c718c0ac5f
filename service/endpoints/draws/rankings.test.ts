import { expect, test } from 'vitest'
import { timeOf } from '../../../src/domain/dates'
import { openShop } from '../../test-shop'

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
  const dates = { status: 3, date_start: '2026-10-01 20:00:00', date_end }
  const { data } = await ask('blind_box.ranking', { ...dates, type: 0 })
  expect(data.my.total_num).toBe(count)
})
