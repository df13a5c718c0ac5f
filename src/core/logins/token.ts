import { ACCESS_TOKEN } from '@/core/asking/client-headers'
import { phone } from '@/kit'
import { onNewRun } from '@/kit/run'
import { forgetPerson, store } from '@/store'

/** What somebody has searched for among their orders, and whether they agreed to the terms of draws. */
const ofOnePerson = ['search', 'agree']

type Listener = (token: string, before: string) => void

const listeners: Listener[] = []

/** The access token and its one owner: storage, store and the user's record follow its changes. */
export const token = {
  get(): string {
    const stored: unknown = phone.storage.get(ACCESS_TOKEN)
    return typeof stored === 'string' ? stored : ''
  },
  /** Empty text ends the login. */
  set(value: string): void {
    if (value) phone.storage.set(ACCESS_TOKEN, value)
    else phone.storage.remove(ACCESS_TOKEN)
    follow(value)
  },
  onChange(listener: Listener): void {
    listeners.push(listener)
  },
}

/** Whoever comes next must not see what was this person's: pages below are built anew when they come up. */
function follow(value: string) {
  const before = store.state.user.accessToken
  if (before && value !== before) {
    forgetPerson()
    ofOnePerson.forEach(phone.storage.remove)
    phone.pages.renew()
  }
  store.commit('user/accessToken', value)
  for (const listener of listeners) listener(value, before)
}

const bringStored = () => store.commit('user/accessToken', token.get())
bringStored()
onNewRun(bringStored)

/** Another window has logged in or out. What this one shows of somebody else goes, on the page on top as well. */
phone.storage.onChangeElsewhere(ACCESS_TOKEN, () => {
  const value = token.get()
  const before = store.state.user.accessToken
  if (value === before) return
  follow(value)
  if (before) phone.pages.renew({ withTop: true })
})
