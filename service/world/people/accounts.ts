import type { UserInfo } from '../../../src/domain/people/user'
import { emptyPurse, type Books, type Purse } from '../books'
import { newSecret } from '../secrets'
import { createLogins } from './logins'
import type { People } from './people'

/** The number in the demo phone: one-tap login finds its account. */
export const SIM_NUMBER = '13800000001'

export interface Account {
  id: number
  /** Opens the account, for whoever doesn't say on which phone they are. Each phone that logs in has one of its own. */
  token: string
  nickname: string
  avatar: string
  mobile: string
  password: string
  /** Names the person among all apps of the house. */
  unionid: string
  /** What WeChat and Apple call the person who logs in with them. */
  identities: string[]
  isAdmin: boolean
  /** What the person has; only the books change it. */
  purse: Readonly<Purse>
  readonly level: string
  realName: string
  cardNo: string
  headFrame: string
  /** A member card of theirs is in force. */
  holdsCard: boolean
  /** Hosts a live room. */
  isAnchor: boolean
  /** How the draw pages treat them, as the app names it. */
  preferences: Pick<Required<UserInfo>, 'is_auto_pond' | 'is_show_all_record'>
  /** Kinds of coupons that were given for registering, until the person has heard of them. */
  welcome: number[]
}

const firstLevels = [0, 500, 2000, 8000, 30_000]
const HIGHEST = 30
/** The members' levels, and the experience that each begins with: a point for every yuan. */
export const levels = Array.from({ length: HIGHEST + 1 }, (_, rank) => ({
  name: `V${rank}`,
  min_ep: firstLevels[rank] ?? (rank - firstLevels.length + 1) * 100_000,
}))
export const levelOf = ({ experience }: Readonly<Purse>): number =>
  levels.findLastIndex(({ min_ep }) => experience >= min_ep * 100)
const experienceOf = (level: number) => levels[level].min_ep * 100

type Seed = Partial<Omit<Account, 'purse' | 'level'>> &
  Pick<Account, 'nickname' | 'mobile'> & { purse?: Partial<Purse>; level?: number }

/** The people one can log in as. */
const residents: Seed[] = [
  {
    nickname: '盲盒收藏家',
    mobile: SIM_NUMBER,
    password: 'vexo123',
    identities: ['weixin-demo'],
    purse: { cash: 100_000, beans: 50_000, points: 20_000 },
    realName: '林小满',
    cardNo: '110101199003070000',
    level: 3,
    isAnchor: true,
  },
  { nickname: '新来的小南', mobile: '13800000002', password: 'vexo123', identities: ['apple-demo'] },
  {
    nickname: '店长',
    mobile: '13800000003',
    password: 'vexo123',
    isAdmin: true,
    purse: { cash: 1_000_000, points: 100_000 },
    realName: '周掌柜',
    cardNo: '110101198001010000',
    level: 5,
  },
  { nickname: '大号阿蓝', mobile: '13800000004', password: 'vexo123', purse: { points: 500 }, level: 1 },
  { nickname: '小号阿蓝', mobile: '13800000004', password: 'vexo123' },
]

const FIRST_ID = 10_001

/** What is left of somebody who has gone. */
const nobody = (): Partial<Account> => ({
  nickname: '已注销用户',
  avatar: '/img/avatar/guest.png',
  headFrame: '',
  isAdmin: false,
  token: '',
  mobile: '',
  password: '',
  unionid: '',
  identities: [],
  realName: '',
  cardNo: '',
  welcome: [],
  purse: emptyPurse(),
})

/** Whether somebody has removed their account. Only then no token is left that would open it. */
export const isRemoved = ({ token }: Pick<Account, 'token'>): boolean => !token

type Proofs = Partial<Pick<Account, 'mobile' | 'identities' | 'realName' | 'cardNo'>>

export function createAccounts(books: Books, people: People) {
  const accounts: Account[] = []
  const listeners = new Set<(account: Account) => void>()
  const logins = createLogins()
  /** Of WeChat and Apple accounts there is no end: nobody is looked for among all of them. By number, token and identity. */
  const found = { ids: new Map<number, Account>(), tokens: new Map<string, Account>(), identities: new Map<string, Account>() }
  function list(account: Account): void {
    found.ids.set(account.id, account)
    found.tokens.set(account.token, account)
    for (const identity of account.identities) found.identities.set(identity, account)
  }
  function unlist({ id, token, identities }: Account): void {
    found.ids.delete(id)
    found.tokens.delete(token)
    for (const identity of identities) found.identities.delete(identity)
  }
  function change(account: Account, fields: Partial<Account>): void {
    unlist(account)
    Object.assign(account, fields)
    list(account)
  }
  let lastId = FIRST_ID - 1

  function register({ purse, level = 0, ...seed }: Seed): Account {
    const id = ++lastId
    const account: Account = {
      id,
      token: newSecret(),
      avatar: `/img/avatar/${id}.png`,
      password: '',
      unionid: newSecret(),
      identities: [],
      isAdmin: false,
      purse: emptyPurse(),
      get level() {
        return levels[levelOf(this.purse)].name
      },
      realName: '',
      cardNo: '',
      headFrame: '',
      holdsCard: false,
      isAnchor: false,
      preferences: { is_auto_pond: 0, is_show_all_record: 1 },
      welcome: [],
      ...seed,
    }
    accounts.push(account)
    list(account)
    people.meet(account)
    books.open(account, { ...purse, experience: experienceOf(level) })
    return account
  }
  residents.forEach(register)

  return {
    all: accounts,
    register,
    byToken: (token: string) => logins.ownerOf(token) ?? found.tokens.get(token),
    logIn: (account: Account, phone: string): string => (phone ? logins.open(account, phone) : account.token),
    /** Ends a login, and with it those of the number's other accounts on the same phone. */
    logOut(token: string): void {
      const account = this.byToken(token)
      if (!account) return
      const phone = logins.phoneOf(account, token)
      if (phone === undefined) change(account, { token: newSecret() })
      else for (const one of [account, ...(account.mobile ? this.ofMobile(account.mobile) : [])]) logins.end(one, phone)
    },
    /** On all phones but the one with this token. */
    endLogins(account: Account, but = ''): void {
      logins.endAll(account, but)
      if (account.token !== but) change(account, { token: newSecret() })
    },
    byId: (id: number) => found.ids.get(id),
    byIdentity: (identity: string) => found.identities.get(identity),
    /** Somebody has proven a phone number, an identity or a login of theirs: nothing else may change these. */
    identify(account: Account, proofs: Proofs): void {
      change(account, proofs)
      people.meet(account)
      for (const tell of listeners) tell(account)
    },
    onIdentified: (listener: (account: Account) => void) => void listeners.add(listener),
    /** Nobody can log in as this person or find them any more. What others have done with them names somebody unknown. */
    remove(account: Account): void {
      accounts.splice(accounts.indexOf(account), 1)
      this.endLogins(account)
      unlist(account)
      Object.assign(account, nobody())
      people.part(account)
    },
    /** All accounts of a phone number; a number may have several. */
    ofMobile: (mobile: string) => accounts.filter((account) => account.mobile === mobile),
  }
}

export const userInfo = (account: Account): UserInfo => ({
  user_id: account.id,
  nickname: account.nickname,
  avatar: account.avatar,
  mobile: account.mobile,
  unionid: account.unionid,
  platform: 'app',
  options: { user_id: account.id, avatar: account.avatar },
  identity: { is_admin: account.isAdmin ? 1 : 0, level_name: account.level },
  integral: account.purse.points,
  head_frame: account.headFrame,
  is_vip_card_user: account.holdsCard ? 1 : 0,
  bind_account_applies: 0,
  cardNo: account.cardNo.replace(/^(.{4}).*(.{2})$/, '$1************$2'),
  realName: account.realName,
  ...account.preferences,
  is_anchor: account.isAnchor ? 1 : 0,
})
