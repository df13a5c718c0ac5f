import { phone } from '@/kit'

/*
 * Services that pages can count on by their `$` names, and that no page needs at present. Keep them; look elsewhere for what new
 * pages use: the live channel of a draw page, for one, is `composables/draw/live-channel.ts`.
 */

export { SocketClient } from './ws'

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
  createPushMessage: ({ title, content }: { title: string; content: string }): void =>
    phone.feedback.showToast({ title: `${title}\n${content}`, duration: 3000 }),
}
