/**
 * Visits take place in the evening of the 20th, whatever the time is: much of what the shop shows is of today or of this month,
 * and early in either there is none of it yet. From there on the time passes as always.
 */
import { dayStart, HOUR, momentOf } from '@/domain/dates'

const RealDate = Date
const { timeOrigin } = performance
const isMoved = Math.abs(Date.now() - timeOrigin - performance.now()) > 60_000

if (!isMoved) {
  const today = RealDate.now()
  const ahead = dayStart(today, 20 - momentOf(today).day) + 20 * HOUR - today
  const now = () => RealDate.now() + ahead
  globalThis.Date = new Proxy(RealDate, {
    construct: (real, parts, made) => Reflect.construct(real, parts.length ? parts : [now()], made),
    get: (real, key) => (key === 'now' ? now : Reflect.get(real, key)),
  })
}
