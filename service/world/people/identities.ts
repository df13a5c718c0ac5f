import { MINUTE } from '../../../src/domain/dates'
import { isAdult, isIdNumber } from '../../../src/domain/people/real-name'
import type { Env } from '../env'
import { refuse } from '../refusal'
import { newSecret } from '../secrets'
import type { Account, createAccounts } from './accounts'
import { keepLatest } from './limits'

const CODE_GOOD_FOR = 10 * MINUTE
/** Nobody knows yet who asks for a code. */
const MOST_WAITING = 10_000

/** Others vouch for people: they agree in Alipay, WeChat or with Apple, and the shop exchanges the code for their word. */
export function createIdentities({ now }: Env, accounts: ReturnType<typeof createAccounts>) {
  const codes = new Map<string, { person: number; at: number }>()
  const vouched = new Set<number>()
  const logins = new Map<string, { identity: string; at: number }>()

  return {
    /** Somebody logs in with the WeChat or Apple account of their phone. */
    vouch(identity: string): string {
      for (const [code, { at }] of logins) if (now() - at >= CODE_GOOD_FOR) logins.delete(code)
      const code = newSecret()
      logins.set(code, { identity, at: now() })
      keepLatest(logins, MOST_WAITING)
      return code
    },
    /** What WeChat or Apple call whoever brings this code, which is good once. */
    loginOf(code: string): string | undefined {
      const login = logins.get(code)
      logins.delete(code)
      return login && now() - login.at < CODE_GOOD_FOR ? login.identity : undefined
    },

    /** The person agrees in Alipay. */
    authorise(person: number): string {
      const code = newSecret()
      codes.set(code, { person, at: now() })
      keepLatest(codes, MOST_WAITING)
      return code
    },
    /** The code that waits for somebody who has come back. */
    codeOf: (person: number): string =>
      [...codes].find(([, entry]) => entry.person === person && now() - entry.at < CODE_GOOD_FOR)?.[0] ?? '',
    /** Each code is good once. */
    confirm(person: number, code: string): void {
      const entry = codes.get(code)
      if (entry?.person !== person || now() - entry.at >= CODE_GOOD_FOR) refuse('授权失败，请重新授权')
      codes.delete(code)
      vouched.add(person)
    },

    forget({ id }: Account): void {
      for (const [code, { person }] of codes) if (person === id) codes.delete(code)
      vouched.delete(id)
    },

    /** Alipay compares the name with the number. What others have typed before is no reason to doubt its word. */
    prove(account: Account, name: string, number: string): void {
      if (account.realName) refuse('您已完成实名认证')
      if (!vouched.has(account.id)) refuse('请先在支付宝中授权')
      if (!name) refuse('请输入姓名')
      if (!isIdNumber(number)) refuse('请输入正确的身份证号')
      if (!isAdult(number, now())) refuse('本平台不对未成年开放')
      accounts.identify(account, { realName: name, cardNo: number })
    },
  }
}
