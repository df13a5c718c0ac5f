import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { constants, event } from '@/core/event'
import { invitation } from '@/core/invitation'
import { codes } from '@/domain/api-response'
import { DRAW_HOME } from '@/domain/draws/series'
import { defaultLimitUser, type FriendsGift, type LoginResult, type RelatedAccount } from '@/domain/people/user'
import { phone } from '@/kit'
import { topPage, type Page } from '@/kit/stack'
import { appIdentity } from '@/siteinfo'
import { store } from '@/store'
import { endedLogins } from './ended-logins'
import { loginPrompt } from './login-prompt'
import { askWhetherNew, fromHome, type NewUserSource } from './new-user'
import { token } from './token'

interface AfterLogin {
  /** Who tells the rest of the app: nobody, at once, or only once the limit-user record is there. */
  announce?: 'atOnce' | 'withLimits'
  /** Without an answer the limits fall back to their defaults; otherwise the old ones stay. */
  defaultLimits?: boolean
  refreshUser?: boolean
  newUser?: NewUserSource
  landing?: { how: 'open' | 'redirect' | 'relaunch'; url: string }
}

const userCentre = '/pages/user-center/user-center'
const loginPages = [
  '/pages/user-center/one-login/index',
  '/pages/user-center/another-login/another-login',
  '/pages/user-center/password-login/index',
  '/pages/user-center/app-login-page/index',
]

const isLoginPage = (page?: Page) => loginPages.includes(`/${page?.route}`)

/** What follows a login, one row for each way to log in. */
const waysToLogIn = {
  oneTap: {
    announce: 'withLimits',
    refreshUser: true,
    newUser: fromHome,
    landing: { how: 'open', url: DRAW_HOME },
  },
  oneTapAgain: { announce: 'withLimits', landing: { how: 'open', url: DRAW_HOME } },
  wechat: {
    defaultLimits: true,
    refreshUser: true,
    newUser: { url: api.user.is_new_user, field: 'is_new', elseNew: false },
    landing: { how: 'relaunch', url: DRAW_HOME },
  },
  apple: {
    defaultLimits: true,
    refreshUser: true,
    newUser: fromHome,
    landing: { how: 'relaunch', url: userCentre },
  },
  miniProgram: { announce: 'atOnce', defaultLimits: true },
  phoneCode: { announce: 'withLimits', refreshUser: true, landing: { how: 'open', url: DRAW_HOME } },
  password: { announce: 'atOnce', defaultLimits: true, refreshUser: true, landing: { how: 'redirect', url: userCentre } },
  /** Another account of the same person. */
  otherAccount: { defaultLimits: true, refreshUser: true, landing: { how: 'relaunch', url: userCentre } },
} satisfies Record<string, AfterLogin>

export type WayToLogIn = keyof typeof waysToLogIn

/** Asks for the limit-user record again, as after every change of the account. Tells whether the servers answered. */
export async function reloadLimits({ defaultLimits = true } = {}): Promise<boolean> {
  const answer = await request({ url: api.index.new_config, data: { appid: appIdentity.appid } }).catch(() => undefined)
  const record = answer?.code === codes.ok && answer.data
  if (answer || defaultLimits) await store.dispatch('mallConfig/actionSetLimitUser', record || defaultLimitUser())
  return Boolean(answer)
}

/** What the account chooser gets in memory. */
export interface AccountChoice {
  /** Opens the number's first account; nobody is logged in with it before they have chosen. */
  access_token: string
  accounts?: RelatedAccount[]
  /** Or the number whose accounts they are. */
  phoneNumber?: string
}

/** One number may have several accounts: the login is finished with the one that is chosen. */
export const chooseAccount = (
  { access_token }: Pick<LoginResult, 'access_token'>,
  of: Omit<AccountChoice, 'access_token'>,
): Promise<boolean> =>
  phone.pages.open('/plugins/set_up/select-login/index', { type: 'login' }, { access_token, ...of } satisfies AccountChoice)

/** Goes on after a login. Where it began on the very page that it leads to, that page comes up again. */
function land({ how, url }: NonNullable<AfterLogin['landing']>): void {
  const askedOn = loginPrompt.takeOrigin()
  const stack = phone.pages.stack()
  const asked = stack.findIndex(({ id }) => id === askedOn)
  // They may have gone back to it already, while the servers were still asked.
  if (asked >= 0) return asked < stack.length - 1 ? phone.pages.back(stack.length - 1 - asked) : undefined
  const origin = stack.findLastIndex((page) => !isLoginPage(page))
  const isThere = how !== 'relaunch' && `/${stack[origin]?.route}` === url
  if (isThere && origin < stack.length - 1) phone.pages.back(stack.length - 1 - origin)
  else void phone.pages[how](url)
}

/**
 * Stores the token first, so that everyone who hears of the login can use it. `landing` false stays on the page.
 * So does whoever has gone from the page it was `begunOn` to one that is about something else.
 */
export function finishLogin(
  way: WayToLogIn,
  result: Pick<LoginResult, 'access_token' | 'user_id'> & FriendsGift,
  { landing = true, begunOn }: { landing?: boolean; begunOn?: Page } = {},
): void {
  const after: AfterLogin = waysToLogIn[way]
  const { access_token, user_id } = result
  token.set(access_token)
  invitation.settle(result)
  if (after.announce === 'atOnce') event.trigger(constants.EVENT_USER_LOGIN)
  if (after.refreshUser) void store.dispatch('user/refresh')
  void reloadLimits({ defaultLimits: after.defaultLimits === true }).then((answered) => {
    if (after.announce === 'withLimits' && answered) event.trigger(constants.EVENT_USER_LOGIN)
  })
  phone.push.bindAlias(String(user_id))
  if (after.newUser) void askWhetherNew(after.newUser)
  const top = topPage()
  const waits = !begunOn || begunOn === top || isLoginPage(top)
  if (landing && waits && after.landing) land(after.landing)
  else loginPrompt.takeOrigin()
}

/** Tells whether the servers answered. */
export async function endLogin(): Promise<boolean> {
  phone.storage.set('loginPath', '')
  phone.feedback.showLoading({ title: '退出中', mask: true })
  const as = token.get()
  if (as) endedLogins.keep(as)
  void endedLogins.tell()
  await store.dispatch('user/logout')
  void store.dispatch('cart/is_new_user', 1)
  const answered = await reloadLimits()
  phone.feedback.hideLoading()
  return answered
}

/**
 * Ends the login. Without a network the page stays, there is nothing to go on to: gives false.
 * Whoever has gone elsewhere meanwhile stays there.
 */
export async function logOut(landing: string): Promise<boolean> {
  const page = topPage()
  const answered = await endLogin()
  if (!answered) phone.feedback.showToast({ title: '已退出登录' })
  else if (page === topPage()) {
    const isBelow = `/${phone.pages.stack().at(-2)?.route}` === landing
    if (isBelow) phone.pages.back()
    else void phone.pages.redirect(landing)
  }
  return answered
}
