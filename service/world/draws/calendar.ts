import { DAY, dayStart, HOUR, MINUTE, momentOf, timeOf } from '../../../src/domain/dates'
import type { Agenda, Appointment } from '../agenda'
import type { Env } from '../env'
import type { Box } from './boxes'
import { announced, hasLeft, onSale, plays, soldOut, type Series } from './series'

/** New boxes come in the morning, replacements for empty ones in the evening. */
const MORNING = 10
const EVENING = 18
const NEW_FOR = 30 * DAY
/** In days: guests stay so long and are away for longer, which is announced. They come and go at this hour. */
const STAY = 5
const AWAY = 7
const OPENING = 20

export interface Refill {
  kind: 'daily' | 'replacement'
  series: Series
  at: number
  boxes: number
  /** So many at most, in place of boxes that ran out: as long as none did, none come. */
  isTopUp?: boolean
  /** The merchant wants them: they also come to a series that was called sold out. */
  isOrdered?: boolean
}

/** The next time that a clock shows this. */
export function nextTime(hour: number, now: number, minute = 0): number {
  const today = dayStart(now) + hour * HOUR + minute * MINUTE
  return today > now ? today : today + DAY
}

/** When series open, and when boxes arrive. What is announced here happens, and whoever tells people of it listens. */
export function createCalendar({ now }: Env, agenda: Agenda, all: Series[]) {
  const openings = new Map<Series, Appointment>()
  /** Announced, and never open since. */
  const awaited = new Set<Series>()
  const refills = new Map<Refill, Appointment>()
  /** Boxes that ran out in series that have new ones every day. */
  const missing = new Map<Series, number>()
  const openers = new Set<(series: Series) => void>()
  const listeners = new Set<(failed: Refill, reason: unknown) => void>()
  let addBoxes: (series: Series, boxes: number) => void = () => {}
  const isNumbered = ({ endless, playId, status }: Series) => !endless && playId !== plays.flipCards && status !== soldOut

  /** A new series becomes an ordinary one after a while. */
  function age(series: Series): void {
    series.isNew = true
    agenda.at(now() + NEW_FOR, () => void (series.isNew = false))
  }

  const later = (days: number) => dayStart(now(), days) + OPENING * HOUR

  /** The days of a guest are over, or everything is sold: it is announced for the next time. */
  function leave(series: Series): void {
    if (!series.isGuest || !all.includes(series)) return
    const isEmpty = series.status === soldOut
    Object.assign(series, { status: announced, opensAt: later(AWAY), closesAt: 0 })
    expect(series)
    if (isEmpty) addBoxes(series, series.planned)
  }

  function open(series: Series): void {
    openings.delete(series)
    awaited.delete(series)
    if (!all.includes(series)) return
    series.status = onSale
    age(series)
    if (series.isGuest) {
      series.closesAt = later(STAY)
      agenda.at(series.closesAt, () => leave(series))
    }
    for (const tell of openers) tell(series)
  }

  /** Waits for the opening of an announced series: it may be another time than before, or the merchant has opened it by hand. */
  function expect(series: Series): void {
    openings.get(series)?.cancel()
    openings.delete(series)
    if (series.status === announced) {
      awaited.add(series)
      openings.set(
        series,
        agenda.at(series.opensAt, () => open(series)),
      )
    } else if (awaited.has(series) && series.status === onSale) open(series)
  }

  /** How many boxes a refill brings: none as long as the series needs no more. */
  function boxesIn({ series, boxes, isTopUp, isOrdered }: Refill): number {
    if (series.endless || (series.status === soldOut && !isOrdered)) return 0
    return isTopUp ? Math.min(boxes, missing.get(series) ?? 0) : boxes
  }

  function plan(refill: Refill): void {
    refills.set(
      refill,
      agenda.at(refill.at, () => arrive(refill)),
    )
  }
  function arrive(refill: Refill): void {
    const { kind, series, at, isTopUp } = refill
    const boxes = boxesIn(refill)
    refills.delete(refill)
    if (!all.includes(series)) return
    if (kind === 'daily') plan({ ...refill, at: at + DAY })
    if (isTopUp) missing.set(series, (missing.get(series) ?? 0) - boxes)
    try {
      if (boxes) addBoxes(series, boxes)
    } catch (reason) {
      for (const tell of listeners) tell({ ...refill, boxes }, reason)
    }
  }

  const find = (wanted: Partial<Refill>) =>
    [...refills.keys()].find((refill) => Object.entries(wanted).every(([key, value]) => refill[key as keyof Refill] === value))

  /** Gives whether there was such a refill. */
  function cancel(wanted: Partial<Refill>): boolean {
    const refill = find(wanted)
    if (!refill) return false
    refills.get(refill)?.cancel()
    return refills.delete(refill)
  }

  for (const series of all) {
    expect(series)
    const { dailyBoxes: boxes, status } = series
    if (series.isNew && status !== announced) age(series)
    if (series.isGuest) agenda.at(series.closesAt || later(AWAY), () => leave(series))
    if (boxes && status !== announced) plan({ kind: 'daily', series, at: nextTime(MORNING, now()), boxes, isTopUp: true })
  }

  return {
    expect,
    /** Hears of every series that has just opened. */
    onOpen: (listener: (series: Series) => void): void => void openers.add(listener),
    /** Makes the boxes when their time has come. */
    onRefill: (listener: typeof addBoxes): void => void (addBoxes = listener),
    /** Hears of boxes that couldn't be made. */
    onFailure: (listener: (failed: Refill, reason: unknown) => void): void => void listeners.add(listener),
    /** What buyers can look forward to: no boxes of a series that has left by then. */
    refills: (kind: Refill['kind']): Refill[] =>
      [...refills.keys()]
        .map((refill) => ({ ...refill, boxes: boxesIn(refill) }))
        .filter(({ kind: own, boxes, series, at }) => own === kind && boxes && all.includes(series) && !hasLeft(series, at))
        .sort((one, other) => one.at - other.at),

    /** The merchant orders boxes, for once or for every day; what was ordered for every day before is over. */
    order(refill: Refill): void {
      if (refill.kind === 'daily') cancel({ kind: 'daily', series: refill.series })
      plan({ ...refill, isOrdered: true })
    },
    /** No boxes come any more that the merchant had ordered for later, or for every day; false when there were none. */
    endOrdered(series: Series): boolean {
      let found = false
      while (cancel({ series, isOrdered: true })) found = true
      return found
    },

    /** A box is empty: another one comes. */
    replace({ series, remain }: Box): void {
      if (remain || !isNumbered(series)) return
      if (find({ series, isTopUp: true })) return void missing.set(series, (missing.get(series) ?? 0) + 1)
      const at = nextTime(EVENING, now())
      const known = find({ kind: 'replacement', series, at })
      if (known) known.boxes++
      else plan({ kind: 'replacement', series, at, boxes: 1 })
    },
  }
}

export type Calendar = ReturnType<typeof createCalendar>

/** Whether something of a series can be bought from now on until some time. */
export function isSoldBefore(series: Series, until: number, now: number): boolean {
  const { status, opensAt, isGuest } = series
  if (status === announced) return opensAt < until
  return isGuest || (status !== soldOut && !hasLeft(series, now))
}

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

/** When its opening hours begin or end next; 0 without any. */
export function hoursChange(series: Pick<Series, 'hours'>, now: number): number {
  const { year, month, day } = momentOf(now)
  const times = (series.hours?.times ?? []).flat().map(minutes)
  const moments = [...Array(8).keys()].flatMap((ahead) => times.map((minute) => timeOf(year, month, day + ahead, 0, minute)))
  const changes = moments.filter((moment) => moment > now && isOpen(series, moment) !== isOpen(series, now))
  return changes.length ? Math.min(...changes) : 0
}

const dayNames = '日一二三四五六'
export const weekDays = ({ hours }: Pick<Series, 'hours'>): string =>
  (hours?.days ?? []).map((day) => `周${dayNames[day]}`).join('、')

export const openingHours = (series: Pick<Series, 'hours'>): string =>
  `${weekDays(series) || '每天'} ${(series.hours?.times ?? []).map((time) => time.join('-')).join('、')}`
