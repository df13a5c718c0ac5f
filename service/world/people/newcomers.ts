import type { Invitations } from '../campaigns/invitations'
import type { Journal } from '../journal'
import type { createCoupons } from '../sales/coupons'
import type { Sales } from '../sales/index'
import type { Account, createAccounts } from './accounts'
import type { People } from './people'

/** "新人见面礼" of `sales/coupons`. */
const WELCOME = 2

interface Parts {
  accounts: ReturnType<typeof createAccounts>
  coupons: ReturnType<typeof createCoupons>
  invitations: Invitations
  journal: Journal
  people: People
  sales: Sales
}

/** Whose link has brought somebody. */
interface Invited {
  by?: Account
  campaign: number
}

/**
 * Somebody new begins with a gift, and with another one if a friend has sent them. Whoever comes by WeChat or Apple has them as
 * soon as they show a phone number that was never here.
 */
export function createNewcomers({ accounts, coupons, invitations, journal, people, sales }: Parts) {
  const expected = new WeakMap<Account, Invited>()
  /** The accounts that have paid for something. Those who have a level from before have. */
  const customers = new Set(accounts.all.filter(({ purse }) => purse.experience).map(({ id }) => id))
  journal.onDeed(({ id }, kind) => void (kind === 'purchase' && customers.add(id)))
  // Goods are no purchase before they can't be given back any more.
  sales.onChange(
    ({ person, paidAt, payments }) => void (paidAt && payments.some(({ price }) => price.due) && customers.add(person.id)),
  )

  function welcome(account: Account): void {
    const invited = expected.get(account)
    if (!invited || !people.isKnown(account)) return
    expected.delete(account)
    if (!people.isNew(account)) return
    coupons.receive(account.id, WELCOME)
    account.welcome.push(WELCOME)
    invitations.welcome(account, invited.by, invited.campaign)
  }
  accounts.onIdentified(welcome)

  return {
    /** Until the first order that somebody has paid, with whichever account. Strangers are new. */
    isNew: (account?: Account): boolean => !account || !people.had(account, customers),
    arrive(shown: Partial<Pick<Account, 'nickname' | 'mobile' | 'identities'>>, invited: Invited): Account {
      const account = accounts.register({ nickname: '', mobile: '', ...shown })
      account.nickname ||= `新朋友${account.id}`
      expected.set(account, invited)
      welcome(account)
      return account
    },
    /** Kinds of coupons that somebody was given for coming, until they have heard of them. */
    gifts: (account: Account): readonly number[] => account.welcome,
    hasHeard: (account: Account): void => void account.welcome.splice(0),
  }
}
