import { DAY, dayStart, HOUR, MINUTE } from '../../../src/domain/dates'
import type { Env } from '../env'
import { createTally } from '../tally'
import type { Phones } from './phones'

/** Whoever tries the app has no phone that rings. */
const CODE = '123456'

const VALID = 10 * MINUTE
const TRIES = 5

/** The first moment that counts. */
const before = (span: number) => (now: number) => now - span + 1

/** What the carrier allows for one number. The app itself waits a minute after each code, so the first is a little shorter. */
const limits = [
  { since: before(MINUTE - 5000), codes: 1, refusal: '验证码刚刚发送过，请一分钟后再试（分钟级流控）' },
  { since: before(HOUR), codes: 5, refusal: '验证码发送太频繁，请一小时后再试（小时级流控）' },
  { since: dayStart, codes: 10, refusal: '今天的验证码已用完，请明天再试（天级流控）' },
]

/**
 * Whoever begins here is given something: nobody comes with a crowd of numbers. Far more than a family that shares a line. Those who
 * are here already count as well, unless they have their own phone: or else anybody could find out whose numbers the shop knows.
 */
const newcomers = [
  { since: before(HOUR), most: 20, refusal: '当前网络的新用户过多，请一小时后再试' },
  { since: dayStart, most: 60, refusal: '当前网络的新用户过多，请明天再试' },
]

/** Text messages with a code that proves whose number it is: to the phone that asked for it, once. */
export function createSms(env: Env, { phones }: { phones: Phones }) {
  const { now } = env
  const sent = createTally(env, DAY)
  /** By the line that they came over: first codes to numbers that nobody has used on that phone. */
  const begun = createTally(env, DAY)
  const codes = new Map<string, { at: number; wrong: number }>()

  return {
    /** Why none is sent, or nothing when one is on its way. */
    send(mobile: string, phone: string, line: string): string | undefined {
      const counter = phones.counterOf(mobile, phone)
      const times = sent.of(counter)
      const lately = (all: readonly number[], since: (now: number) => number) => all.filter((time) => time >= since(now())).length
      const limit = limits.find(({ since, codes }) => lately(times, since) >= codes)
      if (limit) return limit.refusal
      if (!times.length && !phones.isOwn(mobile, phone)) {
        const crowd = newcomers.find(({ since, most }) => lately(begun.of(line), since) >= most)
        if (crowd) return crowd.refusal
        begun.add(line)
      }
      sent.add(counter)
      for (const [name, { at }] of codes) if (now() - at > VALID) codes.delete(name)
      codes.set(phones.nameOf(mobile, phone), { at: now(), wrong: 0 })
      return undefined
    },
    accepts(mobile: string, phone: string, typed: string): boolean {
      const name = phones.nameOf(mobile, phone)
      const code = codes.get(name)
      if (!code || now() - code.at > VALID || code.wrong >= TRIES) return false
      if (typed === CODE) codes.delete(name)
      else code.wrong++
      return typed === CODE
    },
  }
}
