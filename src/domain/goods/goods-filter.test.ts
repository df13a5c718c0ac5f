/*
 * Checks how taps on the sort bar change the filter, and which typed price ranges are refused.
 */
import { expect, test } from 'vitest'
import { afterTap, everything, rangeFault, type SortTab } from './goods-filter'

const sales: SortTab = { id: 2, name: '销量', directions: ['up', 'down'] }
const price: SortTab = { id: 3, name: '价格', directions: ['up', 'down'] }
const all: SortTab = { id: 1, name: '综合' }

test('a tab turns round at every second tap, and another one starts anew', () => {
  let filter = everything
  // Each tap builds on the filter before it; returning to price after sales gives "up" again.
  const directions = [price, price, price, sales, price, all].map((tab) => {
    filter = { ...filter, ...afterTap(tab, filter) }
    return filter.direction
  })
  expect(directions).toEqual(['up', 'down', 'up', 'up', 'up', ''])
})

// An empty text counts as 0, so 5 to "" fails as 5 > 0; the digit check comes first.
test.each([
  ['', '', ''],
  ['', '50', ''],
  ['5', '50', ''],
  ['5', '', '最高价不可小于最低价'],
  ['60', '50', '最高价不可小于最低价'],
  ['9.5', '50', '请输入正整数'],
  ['-1', '', '请输入正整数'],
])('from "%s" to "%s": %s', (lowest, highest, fault) => {
  expect(rangeFault({ lowest, highest })).toBe(fault)
})
