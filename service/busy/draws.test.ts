/*
 * Lets the crowd draw in invented time and compares what was drawn before and after. Two clocks
 * are moved by hand: vitest's timers drive the seconds while somebody watches a box, and
 * `time.now` drives the agenda, which does what is due when `catchUp` is called.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { dayStart } from '../../src/domain/dates'
import { plays } from '../../src/domain/draws/series'
import { openShop } from '../test-shop'
import type { World } from '../world/index'
import { letCrowdDraw } from './draws'

afterEach(() => void vi.useRealTimers())

const drawsIn = ({ lottery }: World) => lottery.draws.all().length

test('other people draw around the box that somebody looks at, not only there, and need no timer when nobody looks', () => {
  vi.useFakeTimers()
  const { world: others, time } = openShop()
  letCrowdDraw(others, () => time.now)
  const { boxes } = others.lottery
  const [series] = others.lottery.series
  // Box numbers run from 1, so box `id` stands at index `id - 1` here and in `lookFor`.
  const left = () => boxes.numbers(series).map((id) => boxes.boxOf(series.id, id).remain)
  const lookFor = (minutes: number, box_id: number) => {
    const before = left()
    const connection = others.live.connect(() => {})
    connection.receive(JSON.stringify({ service: 'lottery', series_id: series.id, box_id }))
    vi.advanceTimersByTime(minutes * 60_000)
    connection.close()
    vi.advanceTimersByTime(1000)
    const taken = left().map((remain, at) => before[at] - remain)
    return { here: taken[box_id - 1], elsewhere: taken.reduce((sum, pieces) => sum + pieces, 0) - taken[box_id - 1] }
  }
  const begun = lookFor(10, 2)
  expect(begun.here).toBeGreaterThan(0)
  expect(begun.elsewhere).toBeGreaterThan(begun.here)
  // A box with all 80 pieces left has the highest share remaining, so `choose` prefers any begun
  // box among those it looks into.
  const fresh = left().indexOf(80) + 1
  const untouched = lookFor(10, fresh)
  expect(untouched.elsewhere).toBeGreaterThan(untouched.here * 3)
  expect(vi.getTimerCount()).toBe(0)
})

test('the shop was busy while nobody asked for anything, but a month of silence is caught up with at once', () => {
  const { world: others, time } = openShop()
  letCrowdDraw(others, () => time.now)
  // Runs the opening burst first, so that it doesn't count among the draws of the next five
  // minutes.
  others.agenda.catchUp()
  const before = drawsIn(others)
  time.now += 5 * 60_000
  others.agenda.catchUp()
  const soon = drawsIn(others) - before
  expect(soon).toBeGreaterThan(5)
  // At one visit in 15 seconds a month would bring 172,800 of them; `MOST` stops a single pass at
  // 100.
  time.now += 30 * 24 * 60 * 60_000
  others.agenda.catchUp()
  const late = drawsIn(others) - before - soon
  expect(late).toBeGreaterThan(soon)
  expect(late).toBeLessThan(200)
})

test('however busy a day was, some of the others have spent little, and some much: each of its prizes finds its winners', () => {
  const { world: others, time } = openShop()
  letCrowdDraw(others, () => time.now)
  // Small steps matter: one jump over the day would be cut to 100 visits. The second midnight
  // ahead ensures that a whole day has passed.
  for (const midnight = dayStart(time.now, 2); time.now <= midnight; time.now += 60_000) others.agenda.catchUp()
  const { rulesOf, lastDraw } = others.turnoverDraws
  const rules = [0, plays.infinite].flatMap(rulesOf)
  expect(rules.map((rule) => lastDraw(rule).ranks.length)).toEqual(rules.map(({ winners }) => winners))
})
