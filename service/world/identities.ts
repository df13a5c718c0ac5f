import { MINUTE } from '../../src/domain/dates'
import { isAdult, isIdNumber } from '../../src/domain/identity'
import { refuse } from '../refusal'
import type { Account } from './accounts'
import type { Env } from './env'
import { newSecret } from './secrets'

const PATIENCE = 10 * MINUTE

/** Alipay vouches for people: they agree there, and the shop exchanges the code for their word. */
export function createIdentities({ now }: Env) {
  const codes = new Map<string, { person: number; at: number }>()
  const vouched = new Set<number>()

  return {
    /** The person agrees in Alipay. */
    authorise(person: number): string {
      const code = newSecret()
      codes.set(code, { person, at: now() })
      return code
    },
    /** The code that waits for somebody who has come back. */
    codeOf: (person: number): string =>
      [...codes].find(([, entry]) => entry.person === person && now() - entry.at < PATIENCE)?.[0] ?? '',
    /** Each code is good once. */
    confirm(person: number, code: string): void {
      const entry = codes.get(code)
      if (entry?.person !== person || now() - entry.at >= PATIENCE) refuse('授权失败，请重新授权')
      codes.delete(code)
      vouched.add(person)
    },

    forget(person: number): void {
      for (const [code, entry] of codes) if (entry.person === person) codes.delete(code)
      vouched.delete(person)
    },

    prove(account: Account, name: string, number: string, everybody: Account[]): void {
      if (account.realName) refuse('您已完成实名认证')
      if (!vouched.has(account.id)) refuse('请先在支付宝中授权')
      if (!name) refuse('请输入姓名')
      if (!isIdNumber(number)) refuse('请输入正确的身份证号')
      if (!isAdult(number, now())) refuse('本平台不对未成年开放')
      if (everybody.some(({ cardNo, realName }) => cardNo === number && realName !== name)) refuse('姓名与身份证号不一致')
      account.realName = name
      account.cardNo = number
    },
  }
}
