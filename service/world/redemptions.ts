/*
 * Trades a typed code for balances in a purse or a coupon, and remembers each trade. A code passes
 * the limit on wrong tries, the look-up and the checks on earlier use before anything is given,
 * and a refusal throws, so a refused try gives nothing. The list of trades decides whether a code
 * is used up, and it also numbers the next trade.
 */
import { refuse } from '../refusal'
import type { Account } from './accounts'
import type { Books, Purse } from './books'
import type { createCoupons } from './coupons'
import type { Env } from './env'

interface Code {
  /** What is received, and how much of it. */
  name: string
  /**
   * As people count it: 20 beans are 2000 in the purse, while 500 points are 500 in both.
   */
  num: number
  purse?: Partial<Purse>
  coupon?: number
  /** Everybody may redeem it once; others are used up by the first. */
  isForAll?: boolean
}

/** On flyers and cards. */
const codes: Record<string, Code> = {
  VEXO2026: { name: '积分', num: 500, purse: { points: 500 }, isForAll: true },
  YUNDUOTU: { name: '包裹免邮券', num: 1, coupon: 7, isForAll: true },
  'C7K2-MX94-R3TA': { name: '岚豆', num: 20, purse: { beans: 2000 } },
  'H5WN-8QZD-V6PE': { name: '岚豆', num: 50, purse: { beans: 5000 } },
}

const HOUR = 3_600_000
/** Codes are no game of chance. */
const MISSES = 10

export interface Redemption {
  id: number
  at: number
  person: Account
  code: string
  name: string
  num: number
}

interface Parts {
  books: Books
  coupons: ReturnType<typeof createCoupons>
}

export function createRedemptions({ now }: Env, { books, coupons }: Parts) {
  const redeemed: Redemption[] = []
  const misses: { person: Account; at: number }[] = []

  return {
    /** The latest first. */
    of: (person: Account): Redemption[] => redeemed.filter((one) => one.person === person).reverse(),

    redeem(person: Account, typed: string): Redemption {
      // The tenth wrong code within an hour still hears that it doesn't exist; the next try is
      // refused before the look-up, even with a right code.
      const recent = misses.filter(({ person: who, at }) => who === person && now() - at < HOUR)
      if (recent.length >= MISSES) refuse('兑换码错误次数过多，请一小时后再试')
      const code = typed.trim().toUpperCase()
      if (!Object.hasOwn(codes, code)) {
        // Noted first, because refuse throws.
        misses.push({ person, at: now() })
        refuse('兑换码不存在，请核对后重试')
      }
      const { name, num, purse, coupon, isForAll } = codes[code]
      const before = redeemed.filter((one) => one.code === code)
      if (before.some((one) => one.person === person)) refuse('您已使用过该兑换码')
      if (before.length && !isForAll) refuse('该兑换码已被使用')
      const redemption = { id: redeemed.length + 1, at: now(), person, code, name, num }
      if (purse) books.move({ person, kind: 'reward', title: '兑换码兑换', order: `DH${redemption.id}`, ...purse })
      if (coupon) coupons.give(person.id, coupon)
      redeemed.push(redemption)
      return redemption
    },
  }
}
