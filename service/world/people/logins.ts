import { newSecret } from '../secrets'
import type { Account } from './accounts'

/** Nobody has more phones than that; the login that was opened first ends. */
const PHONES = 20

/** Who is logged in on which phone: each has a token of its own, which stays the same until that login ends. */
export function createLogins() {
  const owners = new Map<string, Account>()
  /** By phone: the tokens of an account. */
  const tokens = new WeakMap<Account, Map<string, string>>()
  const of = (account: Account): Map<string, string> => tokens.get(account) ?? new Map<string, string>()

  function end(account: Account, phone: string): void {
    owners.delete(of(account).get(phone) ?? '')
    of(account).delete(phone)
  }

  return {
    ownerOf: (token: string): Account | undefined => owners.get(token),
    open(account: Account, phone: string): string {
      const own = of(account)
      const token = own.get(phone) ?? newSecret()
      tokens.set(account, own.set(phone, token))
      owners.set(token, account)
      const [first] = own.keys()
      if (own.size > PHONES) end(account, first)
      return token
    },
    end,
    phoneOf: (account: Account, token: string): string | undefined => [...of(account)].find(([, own]) => own === token)?.[0],
    /** On all phones but the one with this token. */
    endAll(account: Account, but = ''): void {
      for (const [phone, token] of of(account)) if (token !== but) end(account, phone)
    },
  }
}
