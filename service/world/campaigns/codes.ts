/*
 * Exchanges a typed code for a reward and records the exchange. A request has to pass the check of
 * the person, the limit on recent misses, the lookup in the table and two tests for earlier use,
 * in that order, before anything is given. Redemptions, used codes and misses are shared by all
 * requests to one createCodes result.
 */
import { HOUR } from '../../../src/domain/dates'
import { codeIn } from '../../../src/domain/typed'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { createBelongings } from '../people/belongings'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import type { Reward, Rewards } from '../rewards'
import { createTally } from '../tally'

interface Code extends Reward {
  /** What is received. */
  name: string
  /** Every person may redeem it once; others are used up by the first. */
  isForAll?: boolean
}

/** On flyers and cards. */
const codes: Record<string, Code> = {
  VEXO2026: { name: '积分', kind: 'points', amount: 500, isForAll: true },
  YUNDUOTU: { name: '包裹免邮券', kind: 'coupon', amount: 1, id: 7, isForAll: true },
  'C7K2-MX94-R3TA': { name: '岚豆', kind: 'beans', amount: 20 },
  'H5WN-8QZD-V6PE': { name: '岚豆', kind: 'beans', amount: 50 },
}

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

export function createCodes(env: Env, { people, rewards }: { people: People; rewards: Rewards }) {
  const redeemed = createBelongings<Redemption>(people)
  const used = new Set<string>()
  let lastId = 0
  const misses = createTally(env, HOUR)

  return {
    /** The latest first. */
    of: (person: Account): Redemption[] => redeemed.ofAccount(person).reverse(),

    redeem(person: Account, typed: string): Redemption {
      people.check(person)
      // Misses are noted by account but added up over all accounts of the person, so switching
      // accounts brings no fresh guesses.
      const recent = people.accountsOf(person).flatMap((id) => misses.of(`${id}`))
      if (recent.length >= MISSES) refuse('兑换码错误次数过多，请一小时后再试')
      // Both sides go through codeIn, so c7k2-mx94-r3ta finds its key. From here on the key
      // counts, not what was typed.
      const code = Object.keys(codes).find((one) => codeIn(one) === codeIn(typed))
      if (!code) {
        misses.add(`${person.id}`)
        return refuse('兑换码不存在，请核对后重试')
      }
      const { name, isForAll, ...reward } = codes[code]
      // Comes before the test of used codes, so whoever redeemed a single-use code hears that it
      // was them. For public codes this is the only bar to a second use.
      if (redeemed.of(person).some((one) => one.code === code)) refuse('您已使用过该兑换码')
      if (used.has(code) && !isForAll) refuse('该兑换码已被使用')
      const redemption = { id: ++lastId, at: env.now(), person, code, name, num: reward.amount }
      // If giving throws, nothing below is recorded and the code stays usable.
      rewards.give(person, [reward], '兑换码兑换')
      redeemed.add(person, redemption)
      used.add(code)
      return redemption
    },
  }
}
