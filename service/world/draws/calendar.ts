import { DAY, dayStart, HOUR, MINUTE, momentOf } from '../../../src/domain/dates'
import type { Env } from '../env'
import type { Box } from './boxes'
import { announced, onSale, plays, soldOut, type Series } from './series'

/** New boxes come in the morning, replacements for empty ones in the evening. */
const MORNING = 10
const EVENING = 18

export interface Refill {
  kind: 'daily' | 'replacement'
  series: Series
  at: number
  boxes: number
}

/** The next time that a clock shows this. */
export function nextTime(hour: number, now: number, minute = 0): number {
  const today = dayStart(now) + hour * HOUR + minute * MINUTE
  return today > now ? today : today + DAY
}

/** When series open, and when boxes arrive. What is announced here happens. */
export function createCalendar({ now }: Env, all: Series[]) {
  const isNumbered = ({ endless, playId, status }: Series) => !endless && playId !== plays.flipCards && status !== soldOut
  const refills: Refill[] = all
    .filter((series) => series.dailyBoxes && series.status !== announced)
    .map((series) => ({ kind: 'daily', series, at: nextTime(MORNING, now()), boxes: series.dailyBoxes }))

  let addBoxes: (series: Series, boxes: number) => void = () => {}
  const listeners = new Set<(failed: Refill, reason: unknown) => void>()

  /** Brings the shop up to the present. */
  function catchUp(): void {
    for (const series of all) if (series.status === announced && now() >= series.opensAt) series.status = onSale
    for (let due = refills.find(({ at }) => at <= now()); due; due = refills.find(({ at }) => at <= now())) {
      const { kind, series, boxes, at } = due
      refills.splice(refills.indexOf(due), 1)
      if (!all.includes(series)) continue
      if (kind === 'daily') refills.push({ kind, series, boxes, at: at + DAY })
      try {
        addBoxes(series, boxes)
      } catch (reason) {
        // Whoever happens to ask next has nothing to do with it.
        for (const tell of listeners) tell(due, reason)
      }
    }
  }

  return {
    catchUp,
    /** Makes the boxes when their time has come. */
    onRefill: (listener: typeof addBoxes): void => void (addBoxes = listener),
    /** Hears of boxes that couldn't be made. */
    onFailure: (listener: (failed: Refill, reason: unknown) => void): void => void listeners.add(listener),
    refills: (kind: Refill['kind']): Refill[] =>
      refills.filter((refill) => refill.kind === kind && all.includes(refill.series)).sort((one, other) => one.at - other.at),

    /** The merchant orders boxes, for once or for every day; what was ordered for every day before is over. */
    order(refill: Refill): void {
      const before = refills.find(({ kind, series }) => kind === 'daily' && series === refill.series)
      if (refill.kind === 'daily' && before) refills.splice(refills.indexOf(before), 1)
      refills.push(refill)
    },

    /** A box is empty: another one is ordered. */
    replace({ series, remain }: Box): void {
      if (remain || !isNumbered(series)) return
      const at = nextTime(EVENING, now())
      const known = refills.find((refill) => refill.kind === 'replacement' && refill.series === series && refill.at === at)
      if (known) known.boxes++
      else refills.push({ kind: 'replacement', series, at, boxes: 1 })
    },
  }
}

export type Calendar = ReturnType<typeof createCalendar>

/** "20:00" as minutes of the day. */
const minutes = (time: string) => {
  const [hour, minute] = time.split(':').map(Number)
  return hour * 60 + minute
}

/** Whether a series or a shop with opening hours is open. */
export function isOpen({ hours }: Pick<Series, 'hours'>, now: number): boolean {
  if (!hours) return true
  const { hour, minute: past, weekday } = momentOf(now)
  const minute = hour * 60 + past
  const isOn = (day: number) => !hours.days.length || hours.days.includes(day)
  const [today, yesterday] = [weekday, (weekday + 6) % 7]
  return hours.times.some(([start, end]) => {
    const [from, to] = [minutes(start), minutes(end)]
    if (from < to) return isOn(today) && minute >= from && minute < to
    // Past midnight it is still the evening before.
    return (isOn(today) && minute >= from) || (isOn(yesterday) && minute < to)
  })
}

const dayNames = '日一二三四五六'
export const weekDays = ({ hours }: Series): string => (hours?.days ?? []).map((day) => `周${dayNames[day]}`).join('、')

export const openingHours = (series: Series): string =>
  `${weekDays(series) || '每天'} ${(series.hours?.times ?? []).map((time) => time.join('-')).join('、')}`
