/** In milliseconds. */
export const SECOND = 1000
export const MINUTE = 60 * SECOND
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

export const twoDigits = (value: number): string => String(Math.max(0, value)).padStart(2, '0')

export interface TimeParts {
  days: string
  hours: string
  minutes: string
  seconds: string
}

/** A number of seconds as two-digit parts; without `days` the hours go on past 24. */
export function timeParts(seconds: number, { days = false } = {}): TimeParts {
  const time = seconds * SECOND
  return {
    days: twoDigits(days ? Math.floor(time / DAY) : 0),
    hours: twoDigits(Math.floor((days ? time % DAY : time) / HOUR)),
    minutes: twoDigits(Math.floor((time % HOUR) / MINUTE)),
    seconds: twoDigits((time % MINUTE) / SECOND),
  }
}

/** A server's "2026-12-31 20:00:00", local time, as milliseconds; 0 for a text that is no date. */
export function readDate(text: unknown): number {
  const time = new Date(String(text ?? '').replace(/-/g, '/')).getTime()
  return Number.isNaN(time) ? 0 : time
}

/** A moment on this phone's clock, which may be ahead or behind: so many seconds from now, where the servers tell them. */
export const onThisClock = (moment: number, secondsLeft?: number | string): number =>
  secondsLeft === undefined ? moment : Date.now() + Number(secondsLeft) * SECOND

/** "2026-12-31", local time. */
export function localDate(time: number): string {
  const date = new Date(time)
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
}

/** "2026-12-31 20:00:00", local time. */
export function localDateTime(time: number): string {
  const date = new Date(time)
  return `${localDate(time)} ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}:${twoDigits(date.getSeconds())}`
}

/** "2026-12", local time. */
export const monthOf = (time: number): string => localDate(time).slice(0, 7)

export interface Month {
  year: number
  /** 1 to 12 */
  month: number
}

const readMonth = (text: string): Month => {
  const [year, month] = text.split('-').map(Number)
  return { year, month }
}

/** The day with which a month begins, or one so many months later. */
export const firstOf = ({ year, month }: Month, months = 0): Date => new Date(year, month - 1 + months)

/** The month so many months after (or before) another. */
export const monthAfter = (month: string, months: number): string => monthOf(firstOf(readMonth(month), months).getTime())

/** From one moment up to, but not including, another; without them it has no beginning or no end. */
export interface Span {
  since?: number
  until?: number
}

export const isWithin = (time: number, { since = 0, until = Infinity }: Span): boolean => time >= since && time < until

/** From when to when a month lasts, "2026-12"; without one that is always. */
export function monthSpan(month: string): Required<Span> {
  const named = readMonth(month)
  return named.year && named.month
    ? { since: firstOf(named).getTime(), until: firstOf(named, 1).getTime() }
    : { since: 0, until: Infinity }
}

/** The midnight, local time, at which a day begins: that of `time`, or so many days later. */
export function dayStart(time: number, days = 0): number {
  const date = new Date(time)
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime()
}

/** The same for weeks, which begin on Monday. */
export const weekStart = (time: number, weeks = 0): number => dayStart(time, 7 * weeks - ((new Date(time).getDay() + 6) % 7))
