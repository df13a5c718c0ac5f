import { HOUR } from '../../src/domain/dates'
import { refuse } from '../refusal'
import type { Account, createAccounts } from './accounts'
import type { Env } from './env'

/** Passwords are no game of chance. */
const MISSES = 10

/** Logging in with a number and its password. */
export function createPasswords({ now }: Env, accounts: ReturnType<typeof createAccounts>) {
  const misses = new Map<string, number[]>()

  return {
    /** The account of a number that has this password. */
    check(mobile: string, password: string): Account {
      const recent = (misses.get(mobile) ?? []).filter((at) => now() - at < HOUR)
      if (recent.length >= MISSES) refuse('密码错误次数过多，请使用验证码登录')
      const account = accounts.ofMobile(mobile).find((one) => one.password && one.password === password)
      if (account) misses.delete(mobile)
      else misses.set(mobile, [...recent, now()])
      return account ?? refuse('手机号或密码错误')
    },
    forget: (mobile: string): void => void misses.delete(mobile),
  }
}
