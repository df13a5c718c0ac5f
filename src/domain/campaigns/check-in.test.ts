/*
 * Holds the calendar arithmetic to known months: their length, rows and leading blanks, the days
 * that are already past, and the edges of a campaign.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../dates'
import { gridOf, isCampaignDay, lastDayIn, shifted } from './check-in'

test.each([
  [2000, 2, 29],
  [2024, 2, 29],
  [1900, 2, 28],
  [2023, 2, 28],
  [2026, 4, 30],
  [2026, 12, 31],
])('%i-%i has %i days', (year, month, days) => {
  expect(
    gridOf({ year, month })
      .filter(({ date }) => date)
      .at(-1)?.date,
  ).toBe(days)
})

test.each([
  ['a month from Sunday to Saturday', 2015, 2, 4, 0],
  ['a long month that starts on a Saturday', 2026, 8, 6, 6],
])('%s has its rows', (_, year, month, rows, before) => {
  // August 2026: 6 blanks and 31 days make 37 cells, rounded up to 6 rows of 7.
  const cells = gridOf({ year, month })
  expect([cells.length, cells.findIndex(({ date }) => date === 1)]).toEqual([rows * 7, before])
})

test('days before today count in every month, later ones in none', () => {
  const today = timeOf(2026, 1, 15)
  const here = { year: 2026, month: 1 }
  // 32 lies above every date, so a past month counts whole; 0 lies below them all.
  expect([-1, 0, 1].map((months) => lastDayIn(shifted(here, months), today))).toEqual([32, 15, 0])
  expect(shifted(here, -1)).toEqual({ year: 2025, month: 12 })
})

test('a campaign begins and ends with whole days', () => {
  // The hours must not matter: a start at 18:00 still leaves that whole day in.
  const period = { start_time: '2026-01-15 18:00:00', end_time: '2026-02-10 09:00:00' }
  const dates = ['2026-01-14', '2026-01-15', '2026-02-10', '2026-02-11']
  expect(dates.map((date) => isCampaignDay(date, period))).toEqual([false, true, true, false])
})
