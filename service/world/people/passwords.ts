import { HOUR } from '../../../src/domain/dates'
import type { Env } from '../env'
import type { Journal } from '../journal'
import { refuse } from '../refusal'
import { createTally } from '../tally'
import type { Account, createAccounts } from './accounts'
import type { Phones } from './phones'

const SHORTEST = 6
/** Passwords are no game of chance. */
const MISSES = 10

interface Parts {
  accounts: ReturnType<typeof createAccounts>
  journal: Journal
  phones: Phones
}

/** Logging in with a number and its password. */
export function createPasswords(env: Env, { accounts, journal, phones }: Parts) {
  const misses = createTally(env, HOUR)
  const lastLogin = (by: Account) => journal.read('login', { by }).at(-1)?.at ?? 0

  return {
    /** Refuses what anybody could guess. */
    checkNew: (password: string): void => void (password.length < SHORTEST && refuse('请输入6位以上的密码')),
    /** The account of a number that has this password; where several have it, the one that was used last. */
    check(mobile: string, phone: string, password: string): Account {
      const counter = phones.counterOf(mobile, phone)
      if (misses.of(counter).length >= MISSES) refuse('密码错误次数过多，请使用验证码登录')
      const [account] = accounts
        .ofMobile(mobile)
        .filter((one) => one.password && one.password === password)
        .sort((one, other) => lastLogin(other) - lastLogin(one))
      if (account) misses.clear(counter)
      else misses.add(counter)
      return account ?? refuse('手机号或密码错误')
    },
    /** Whoever has proven a number gives all its accounts a new password. Only the login that they did it with goes on. */
    renew(mobile: string, phone: string, password: string, login: string): void {
      const own = accounts.ofMobile(mobile)
      if (!own.length) refuse('该手机号尚未注册')
      for (const account of own) {
        account.password = password
        accounts.endLogins(account, login)
      }
      misses.clear(phones.counterOf(mobile, phone))
    },
  }
}
