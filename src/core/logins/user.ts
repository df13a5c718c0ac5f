import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import { need } from '@/core/asking/until-there'
import { constants, event } from '@/core/event'
import { codes } from '@/domain/api-response'
import type { UserInfo } from '@/domain/people/user'
import { phone } from '@/kit'
import { fetchCode } from '@/kit/code'
import { perRun } from '@/kit/run'
import { listen, topPage } from '@/kit/stack'
import { store } from '@/store'
import { loginPrompt, type LoginQuestion } from './login-prompt'
import type { ProfileEvent } from './mini-program-login'
import { token } from './token'

interface Waiting {
  resolve(token: string): void
  reject(reason: unknown): void
}

/** Who has heard on this phone what they were given for coming. The servers tell of it until they know that. */
const WELCOMED = 'welcomed'

const run = perRun(() => ({
  /** The request for the person's record that is under way; the record itself lives in the store. */
  asking: undefined as Promise<UserInfo> | undefined,
  /** How often it was asked for: only the latest answer counts. */
  asked: 0,
  /** Everyone who needs a token and has to wait for a login. */
  waiting: new Set<Waiting>(),
}))

function settle(how: (waiting: Waiting) => void) {
  const settled = [...run.waiting]
  run.waiting.clear()
  settled.forEach(how)
}

loginPrompt.onGivenUp(() => settle((waiting) => waiting.reject('no login')))

token.onChange((value, before) => {
  run.asking = undefined
  // What one person was given is no news for the next.
  store.commit('share/shareSuccess', false)
  // Nor are their messages.
  if (value !== before) phone.push.bindAlias('')
  if (!value) return
  loginPrompt.end()
  settle((waiting) => waiting.resolve(value))
})

async function askForRecord(accessToken: string): Promise<UserInfo> {
  const mine = ++run.asked
  const endLoading = phone.feedback.showTitleLoading()
  const data = { welcomed: phone.storage.get(WELCOMED) || undefined }
  const asked = obtain({ url: api.user.user_info, data, shape: { options: { user_id: 0 } } })
  const { data: record } = await asked.finally(endLoading)
  if (accessToken !== token.get()) throw 'the login has changed'
  if (record.user_id) phone.push.bindAlias(String(record.user_id))
  phone.storage.set('platform', record.platform)
  if (mine === run.asked) store.commit('user/info', record)
  event.trigger(constants.EVENT_USER_REGISTER, record)
  // It may come long after the login, with a phone number or the first order.
  if (record.share_success) store.commit('share/invite', record)
  const granted = record.register?.coupon_list
  const hasHeard = phone.storage.get(WELCOMED) === record.user_id
  if (granted && !hasHeard) void store.dispatch('page/actionSetCoupon', { list: granted, type: 'register' })
  if (granted?.length) phone.storage.set(WELCOMED, record.user_id)
  return record
}

export const user = {
  /** The stored token. Without one the login prompt comes up, and the promise waits for any login. */
  async getAccessToken({ cacheOnly = false, ...question }: { cacheOnly?: boolean } & LoginQuestion = {}): Promise<string> {
    const stored = token.get()
    if (stored || cacheOnly) return stored
    loginPrompt.raise(question)
    return new Promise((resolve, reject) => {
      const waiting = { resolve, reject }
      run.waiting.add(waiting)
      const page = topPage()
      if (page) listen(page, 'unload', () => run.waiting.delete(waiting) && reject('page closed'))
    })
  },

  /** Logs in with a WeChat profile. Present only while somebody waits for a login. */
  get getUserInfoResolve(): ((profile: ProfileEvent) => Promise<void>) | undefined {
    if (!run.waiting.size) return undefined
    return async (profile) => (await fetchCode(() => import('./mini-program-login'))).miniProgramLogin(profile)
  },
  get getUserInfoReject(): ((reason: unknown) => void) | undefined {
    return run.waiting.size ? (reason) => settle((waiting) => waiting.reject(reason)) : undefined
  },

  /** The person's record, kept in the store until the token changes or `refresh` asks for a new one. */
  async getInfo({ refresh = false } = {}): Promise<UserInfo> {
    if (refresh) {
      run.asking = undefined
      store.commit('user/isOutdated', true)
    }
    const { info, isOutdated } = store.state.user
    if (info && !isOutdated) return info
    const accessToken = await user.getAccessToken({ byTheWay: true })
    const asking = (run.asking ??= askForRecord(accessToken))
    return asking.finally(() => {
      if (run.asking === asking) run.asking = undefined
    })
  },

  async getCentre(): Promise<{ layout: Record<string, any>; info: UserInfo | null } | undefined> {
    const answer = await need({ url: api.user.config })
    const layout = answer.code === codes.ok && answer.data?.config?.user_center
    return layout ? { layout, info: answer.data.user_info } : undefined
  },

  isLogin: (): boolean => Boolean(store.state.user.accessToken || token.get()),
  loginByToken: (value: string): void => token.set(value),
  silentLogin: (): void => {},
}
