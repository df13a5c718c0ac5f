/*
 * Gives pages the phone's storage in two manners, plain calls and calls that report through
 * `success` and `fail`. Both work on the same keys, so a value set one way can be read the other
 * way. Loading the module also registers the keys that are kept by window.
 */
import { phone } from '@/kit'

/** What a page leaves to the next one: in another window somebody may buy, look for or change something else. */
phone.storage.keepByWindow([
  'buy-data',
  'search',
  'goods_attr',
  'goods_attr_groups',
  'goods_card',
  'goods_cat',
  'goods_detail',
  'goods_form',
  'temp_attr',
  'temp_attr_info',
])

export const storage = {
  setStorageSync: (key: string, value: unknown): void => phone.storage.set(key, value),
  getStorageSync: <T = any>(key: string): T | '' => phone.storage.get<T>(key),
  removeStorageSync: (key: string): void => phone.storage.remove(key),
  clearStorage: (): void => phone.storage.clear(),
  async setStorage({
    key,
    data,
    success,
  }: {
    key: string
    data: unknown
    success?: () => void
    fail?: (failure: unknown) => void
  }): Promise<void> {
    phone.storage.set(key, data)
    success?.()
  },
  async getStorage({
    key,
    success,
    fail,
  }: {
    key: string
    success?: (result: { data: any }) => void
    fail?: (failure: unknown) => void
  }): Promise<void> {
    const data = phone.storage.get(key)
    // Empty text means that nothing is kept, so a stored '' reports `fail` too, while 0 and false
    // reach `success`.
    if (data === '') fail?.({ errMsg: 'getStorage:fail data not found' })
    else success?.({ data })
  },
  async removeStorage({ key }: { key: string }): Promise<void> {
    phone.storage.remove(key)
  },
}
