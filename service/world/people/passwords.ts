import { HOUR } from '../../../src/domain/dates'
import type { Env } from '../env'
import type { Journal } from '../journal'
import { createRecent, type Recent } from '../recent'
import { refuse } from '../refusal'
import { sealed } from '../secrets'
import { createTally } from '../tally'
import type { Account, createAccounts } from './accounts'
import { keepLatest } from './limits'
import type { Phones } from './phones'

const SHORTEST = 6
/** Passwords are no game of chance. */
const MISSES = 10
/** Nor is one password that is tried on everybody: so many numbers in vain, from one phone or over one line. */
const NUMBERS = { phone: 5, line: 20 }
const MOST_PLACES = 10_000

interface Parts {
  accounts: ReturnType<typeof createAccounts>
  journal: Journal
  phones: Phones
}

/** The phone that asks, and the line that it comes over. */
interface Caller {
  phone: string
  line: string
}

/** Logging in with a number and its password. */
export function createPasswords(env: Env, { accounts, journal, phones }: Parts) {
  const misses = createTally(env, HOUR)
  /** The numbers that were tried in vain, by the phone and by the line that they were tried from. */
  const inVain = new Map<string, Recent<string>>()

  /** What counts against somebody who isn't known to hold the number: their phone, and their line. */
  function placesOf(mobile: string, caller: Caller): { most: number; numbers: Recent<string> }[] {
    if (phones.isOwn(mobile, caller.phone)) return []
    return (['phone', 'line'] as const)
      .filter((kind) => caller[kind])
      .map((kind) => {
        const name = `${kind} ${caller[kind]}`
        const numbers = inVain.get(name) ?? createRecent<string>(env.now, NUMBERS[kind])
        inVain.delete(name)
        inVain.set(name, numbers)
        keepLatest(inVain, MOST_PLACES)
        return { most: NUMBERS[kind], numbers }
      })
  }
  const lastLogin = (by: Account) => journal.read('login', { by }).at(-1)?.at ?? 0

  return {
    /** Refuses what anybody could guess. */
    checkNew: (password: string): void => void (password.length < SHORTEST && refuse('请输入6位以上的密码')),
    /** The account of a number that has this password; where several have it, the one that was used last. */
    check(mobile: string, caller: Caller, password: string): Account {
      const [counter, number] = [phones.counterOf(mobile, caller.phone), sealed(mobile)]
      const places = placesOf(mobile, caller)
      const lately = env.now() - HOUR
      const isGuess = places.some(({ numbers, most }) => numbers.all.filter(({ at }) => at > lately).length >= most)
      if (isGuess || misses.of(counter).length >= MISSES) refuse('密码错误次数过多，请使用验证码登录')
      const [account] = accounts
        .ofMobile(mobile)
        .filter((one) => one.password && one.password === password)
        .sort((one, other) => lastLogin(other) - lastLogin(one))
      if (account) misses.clear(counter)
      else misses.add(counter)
      for (const { numbers } of places)
        if (account) numbers.remove(number)
        else numbers.add(number)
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
