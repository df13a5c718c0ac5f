import { DAY, HOUR, MINUTE } from '../../src/domain/dates'
import type { Env } from './env'

/** Whoever tries the app has no phone that rings. */
const CODE = '123456'

const VALID = 10 * MINUTE
const TRIES = 5

/** What the carrier allows for one number. The app itself waits a minute after each code, so the first is a little shorter. */
const limits = [
  { within: MINUTE - 5000, codes: 1, refusal: '验证码刚刚发送过，请一分钟后再试（分钟级流控）' },
  { within: HOUR, codes: 5, refusal: '验证码发送太频繁，请一小时后再试（小时级流控）' },
  { within: DAY, codes: 10, refusal: '今天的验证码已用完，请明天再试（天级流控）' },
]

/** Text messages with a code that proves whose number it is. */
export function createSms({ now }: Env) {
  const sent = new Map<string, number[]>()
  const wrong = new Map<string, number>()

  return {
    /** Why none is sent, or nothing when one is on its way. */
    send(mobile: string): string | undefined {
      const times = sent.get(mobile) ?? []
      const limit = limits.find(({ within, codes }) => times.filter((time) => now() - time < within).length >= codes)
      if (limit) return limit.refusal
      sent.set(mobile, [...times, now()])
      wrong.delete(mobile)
      return undefined
    },
    forget(mobile: string): void {
      sent.delete(mobile)
      wrong.delete(mobile)
    },
    accepts(mobile: string, code: string): boolean {
      const last = sent.get(mobile)?.at(-1) ?? -Infinity
      const tries = wrong.get(mobile) ?? 0
      if (now() - last > VALID || tries >= TRIES) return false
      if (code !== CODE) wrong.set(mobile, tries + 1)
      return code === CODE
    },
  }
}
