/*
 * Pins down which days and slots a courier offers at given moments, and that a chosen slot
 * survives being written as text and read back.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../dates'
import { pickUpDays, pickUpText, readPickUp, slotsOf } from './pick-up'

const at = (...parts: [year: number, month: number, day: number, hour: number, minute?: number]) => {
  const [year, month, day, hour, minute = 0] = parts
  return timeOf(year, month, day, hour, minute)
}

// The last column counts the first day's slots: at 14:59 the morning one, ending at 15:00, still
// counts; at 16:00 only the afternoon is left.
test.each([
  ['before the couriers start, at the end of a month', at(2026, 6, 30, 8, 30), '7月1日', '7月6日', 6, 2],
  ['while they are on their way', at(2026, 12, 24, 14, 59), '12月24日', '12月30日', 7, 2],
  ['in the afternoon', at(2026, 12, 24, 16), '12月24日', '12月30日', 7, 1],
  ['after they have stopped, at the end of a year', at(2026, 12, 31, 18, 30), '1月1日', '1月7日', 7, 2],
])('what can be chosen %s', (_, now, first, last, count, slots) => {
  const days = pickUpDays(now)
  expect([days[0].label, days.at(-1)!.label, days.length]).toEqual([first, last, count])
  expect(slotsOf(days[0], now)).toHaveLength(slots)
})

test('a time travels as a text', () => {
  const now = at(2026, 12, 31, 19)
  const [day] = pickUpDays(now)
  const text = pickUpText(day, slotsOf(day, now)[1])
  expect(text).toBe('2027-  01-01周五  15:00--19:00')
  expect(readPickUp(text)).toEqual({ from: at(2027, 1, 1, 15), until: at(2027, 1, 1, 19) })
  // The last text has the right shape, but its hours match no known slot.
  for (const wrong of ['', '2027-01-01 15:00', '2027-  01-01周五  3:00--4:00']) expect(readPickUp(wrong)).toBeUndefined()
})
