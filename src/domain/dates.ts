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

/** The shop's clocks are China's, which has one zone and no summer time. Whatever a phone is set to, nothing here asks it. */
const ZONE = 8 * HOUR

export interface Month {
  year: number
  /** 1 to 12 */
  month: number
}

/** What calendar and clock show in the shop. */
export interface Moment extends Month {
  day: number
  hour: number
  minute: number
  second: number
  /** 0 for Sunday. */
  weekday: number
}

export function momentOf(time: number): Moment {
  const date = new Date(time + ZONE)
  return {
    year: date.getUTCFullYear(),
    month: date.getUTCMonth() + 1,
    day: date.getUTCDate(),
    hour: date.getUTCHours(),
    minute: date.getUTCMinutes(),
    second: date.getUTCSeconds(),
    weekday: date.getUTCDay(),
  }
}

/** When they show this; a 13th month is the first of the next year, and so on. */
export const timeOf = (year: number, month: number, day = 1, hour = 0, minute = 0): number =>
  Date.UTC(year, month - 1, day, hour, minute) - ZONE

/** A server's "2026-12-31 20:00:00" as milliseconds; 0 for a text that is no date. */
export const readDate = (text: unknown): number => Date.parse(`${String(text ?? '').replace(/-/g, '/')} GMT`) - ZONE || 0

/** "2026-12-31". */
export function localDate(time: number): string {
  const { year, month, day } = momentOf(time)
  return `${year}-${twoDigits(month)}-${twoDigits(day)}`
}

/** "20:00". */
export function localTime(time: number): string {
  const { hour, minute } = momentOf(time)
  return `${twoDigits(hour)}:${twoDigits(minute)}`
}

/** "2026-12-31 20:00:00". */
export const localDateTime = (time: number): string => `${localDate(time)} ${localTime(time)}:${twoDigits(momentOf(time).second)}`

/** "2026-12-31 20:00". */
export const localMinute = (time: number): string => `${localDate(time)} ${localTime(time)}`

/** "2026-12". */
export const monthOf = (time: number): string => localDate(time).slice(0, 7)

/** When a month begins, or one so many months later. */
export const monthStart = ({ year, month }: Month, months = 0): number => timeOf(year, month + months)

const readMonth = (text: string): Month => {
  const [year, month] = text.split('-').map(Number)
  return { year, month }
}

/** The month so many months after (or before) another. */
export const monthAfter = (month: string, months: number): string => monthOf(monthStart(readMonth(month), months))

/** From one moment up to, but not including, another; without them it has no beginning or no end. */
export interface Span {
  since?: number
  until?: number
}

export const isWithin = (time: number, { since = 0, until = Infinity }: Span): boolean => time >= since && time < until

/** From when to when a month lasts, "2026-12"; without one that is always. */
export function monthSpan(month: string): Required<Span> {
  const named = readMonth(month)
  return named.year && named.month ? { since: monthStart(named), until: monthStart(named, 1) } : { since: 0, until: Infinity }
}

/** The midnight at which a day begins: that of `time`, or so many days later. */
export const dayStart = (time: number, days = 0): number => time - ((time + ZONE) % DAY) + days * DAY

/** The same for weeks, which begin on Monday. */
export const weekStart = (time: number, weeks = 0): number => dayStart(time, 7 * weeks - ((momentOf(time).weekday + 6) % 7))

/** A day, "2026-12-31", as the library's calendars and pickers take it: they count in the phone's own zone. */
export function pickerDate(text: string): Date {
  const [year, month = 1, day = 1] = text.split('-').map(Number)
  return new Date(year, month - 1, day)
}

/** As the headers of an answer tell the time. */
export const httpDate = (time: number): string => new Date(time).toUTCString()
