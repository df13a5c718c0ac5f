import { phone } from '@/kit'
import { onNewRun } from '@/kit/run'
import { store } from '@/store'

const KEY = '_USER_ACCESS_TOKEN'

const listeners: ((token: string) => void)[] = []

function tellStore(value: string) {
  // Another person may follow, who must not see what was this one's.
  if (value !== store.state.user.accessToken) {
    store.commit('user/info', null)
    store.commit('userCenter/userInfo', null)
    store.commit('cart/address', {})
    store.commit('bag/SELECT_LIST_CLEAR_MUT')
    store.commit('user/showPhoneModal', false)
    store.commit('user/showRealNameModal', false)
  }
  store.commit('user/accessToken', value)
  if (!value) return
  store.commit('user/showLoginModal', false)
  store.commit('user/isLoginLost', false)
}

/** The access token and its one owner: storage, store and the user's record follow its changes. */
export const token = {
  get(): string {
    const stored: unknown = phone.storage.get(KEY)
    return typeof stored === 'string' ? stored : ''
  },
  /** Empty text ends the login. */
  set(value: string): void {
    if (value) phone.storage.set(KEY, value)
    else phone.storage.remove(KEY)
    tellStore(value)
    for (const follow of listeners) follow(value)
  },
  onChange(follow: (token: string) => void): void {
    listeners.push(follow)
  },
}

const bringStored = () => store.commit('user/accessToken', token.get())
bringStored()
onNewRun(bringStored)
