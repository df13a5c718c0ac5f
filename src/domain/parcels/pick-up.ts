import { dayStart, HOUR, momentOf, timeOf, twoDigits } from '../dates'

export interface PickUpDay {
  label: string
  /** "12-24" */
  value: string
  /** Its midnight. */
  date: number
}

export interface PickUpSlot {
  text: string
  name: string
  /** The hours from which and until which the courier comes. */
  from: number
  until: number
}

const OPENS = 9
const CLOSES = 18
const DAYS_AHEAD = 6

export const pickUpSlots: PickUpSlot[] = [
  { text: '9:00--15:00', name: '上午', from: 9, until: 15 },
  { text: '15:00--19:00', name: '下午', from: 15, until: 19 },
]

const weekdays = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

/** When a courier can come: today only while they are on their way. */
export function pickUpDays(now: number): PickUpDay[] {
  const { hour } = momentOf(now)
  const first = hour < OPENS || hour >= CLOSES ? 1 : 0
  const last = hour >= CLOSES ? DAYS_AHEAD + 1 : DAYS_AHEAD
  return Array.from({ length: last - first + 1 }, (_, index) => {
    const date = dayStart(now, first + index)
    const { month, day } = momentOf(date)
    return { label: `${month}月${day}日`, value: `${twoDigits(month)}-${twoDigits(day)}`, date }
  })
}

/** What is left of a day. */
export const slotsOf = ({ date }: PickUpDay, now: number): PickUpSlot[] =>
  pickUpSlots.filter(({ until }) => date + until * HOUR > now)

/** "2026-  12-24周四  15:00--19:00" */
export function pickUpText({ value, date }: PickUpDay, { text }: PickUpSlot): string {
  const { year, weekday } = momentOf(date)
  return `${year}-  ${value}${weekdays[weekday]}  ${text}`
}

/** From when until when that is; nothing for any other text. */
export function readPickUp(text: string): { from: number; until: number } | undefined {
  const [, year, month, day, hours] = /^(\d{4})- {2}(\d\d)-(\d\d)周. {2}(\S+)$/.exec(text) ?? []
  const slot = pickUpSlots.find((known) => known.text === hours)
  if (!slot) return undefined
  const at = (hour: number) => timeOf(Number(year), Number(month), Number(day), hour)
  return { from: at(slot.from), until: at(slot.until) }
}

/** Whether a courier can still come then, or already: nobody has goods fetched years later. */
export const isPickUpTime = ({ from, until }: { from: number; until: number }, now: number): boolean =>
  until > now && from < dayStart(now, DAYS_AHEAD + 2)
