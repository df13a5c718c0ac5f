/*
 * Feeds `hearTime` with made-up answers under a faked `Date` and measures how far `serverNow` then
 * is from the phone's clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HOUR, httpDate, SECOND } from '../domain/dates'
import { hearTime, serverNow } from './clock'
import { startRun } from './run'
import { storage } from './storage'

const NOON = Date.UTC(2026, 9, 1, 12)

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: NOON })
  storage.clear()
  // Comes after the clearing, since a new run reads its first `ahead` from storage.
  startRun()
})
afterEach(() => void vi.useRealTimers())

/** An answer of servers whose clock is `ahead`, `took` ms after its question. */
function answer(ahead: number, took = 40) {
  const sentAt = Date.now()
  vi.setSystemTime(sentAt + took)
  hearTime(httpDate(Date.now() - took / 2 + ahead), sentAt)
}
const error = () => serverNow() - Date.now()

test.each([-365 * 24 * HOUR, -3 * HOUR, 700, 3 * HOUR])(
  'a phone that is %d ms behind knows the time better with every answer',
  (ahead) => {
    answer(ahead)
    expect(Math.abs(error() - ahead)).toBeLessThan(SECOND)
    // They fall into all parts of a second.
    for (let times = 0; times < 40; times++) answer(ahead, 127)
    // Steps of 127 ms send the answers at ever different parts of a second, so their one-second
    // bounds overlap less and less.
    expect(Math.abs(error() - ahead)).toBeLessThan(150)
  },
)

test('a clock that is right stays as it is, however slow the answers are, and one that is set anew is followed', () => {
  for (const took of [10, 900, 30_000]) answer(0, took)
  hearTime(null, Date.now())
  expect(error()).toBe(0)
  answer(2 * HOUR)
  expect(Math.abs(error() - 2 * HOUR)).toBeLessThan(SECOND)
  // The phone is set back while it waits.
  const sentAt = Date.now()
  vi.setSystemTime(sentAt - 5 * HOUR)
  // Here the lower bound is about 7 hours and the upper about 2, so `hearTime` drops the answer;
  // the next one replaces the old bounds.
  hearTime(httpDate(sentAt + 2 * HOUR), sentAt)
  answer(7 * HOUR)
  expect(Math.abs(error() - 7 * HOUR)).toBeLessThan(SECOND)
})

test('what one run has learned the next begins with', () => {
  answer(3 * HOUR)
  const known = error()
  startRun()
  expect(error()).toBe(known)
})
