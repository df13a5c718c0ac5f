import { phone } from '@/kit'

const KEY = '_USER_ACCESS_TOKEN'

const listeners: ((token: string) => void)[] = []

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
    for (const follow of listeners) follow(value)
  },
  onChange(follow: (token: string) => void): void {
    listeners.push(follow)
  },
}
