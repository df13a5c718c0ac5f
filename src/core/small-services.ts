import { phone } from '@/kit'
import type { ActionSheetOptions, ModalOptions, ToastOptions } from '@/kit/feedback'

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
    if (data === '') fail?.({ errMsg: 'getStorage:fail data not found' })
    else success?.({ data })
  },
  async removeStorage({ key }: { key: string }): Promise<void> {
    phone.storage.remove(key)
  },
}

export const tips = {
  showToast: (options: ToastOptions) => phone.feedback.showToast(options),
  hideToast: () => phone.feedback.hideToast(),
  showLoading: (options: { title?: string; mask?: boolean }) => phone.feedback.showLoading(options),
  hideLoading: () => phone.feedback.hideLoading(),
  showModal: (options: ModalOptions) => phone.feedback.showModal(options),
  showActionSheet: (options: ActionSheetOptions) => phone.feedback.showActionSheet(options),
}

export const validation = {
  array: (value: unknown): value is unknown[] => Array.isArray(value),
  isEmpty: (value: unknown): boolean => !value || Object.keys(value).length === 0,
}

export const popupAd = {
  list: {} as Record<string, boolean>,
  show: undefined as boolean | undefined,
  first: {},
  is_storage: false,
  setList(key: string): void {
    popupAd.list[key] ??= true
  },
}

/** A step that every page's load hook may take first; there is nothing to do in it at present. */
export const commonLoad = { onload(_query?: unknown): void {} }

export const push = {
  cidBindAlias: (user_id: number | string): void => phone.push.bindAlias(String(user_id)),
  createPushMessage: (message: { title: string; content: string }): void => phone.push.createMessage(message),
}

/** Text as the servers expect it in `uuids`: base64 of its UTF-8 bytes. */
export const base64Codec = { encode: (text: string): string => btoa(String.fromCharCode(...new TextEncoder().encode(text))) }
