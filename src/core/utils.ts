/*
 * Helpers for the clipboard and for query strings: the URL ones return new text, while `uniCopy`
 * reports through its callbacks.
 */
import { phone } from '@/kit'
import { onDemand } from '@/kit/on-demand'

export const utils = {
  ...onDemand<typeof import('./batch-save')>(() => import('./batch-save'), { batchSave: true }),

  async uniCopy({
    data,
    success,
    error,
  }: {
    data: string
    success?: () => void
    error?: (failure: unknown) => void
  }): Promise<void> {
    try {
      await phone.device.copy(String(data))
    } catch (failure) {
      return error?.(failure)
    }
    // Called outside the `try`, so that an exception from `success` isn't passed to `error` as a
    // failed copy.
    success?.()
  },

  /** The record's fields as `key=value`, values encoded. */
  objectToUrlParams: (record: object): string =>
    Object.entries(record)
      .map(([key, value]) => `${key}=${encodeURIComponent(String(value ?? ''))}`)
      .join('&'),

  deleteUrlParam(url: string, keys: string[], _flag?: boolean): string {
    const [path, query = ''] = url.split('?')
    // Empty pairs go too: "a?x=1&y=2" without x becomes "a?y=2", and without both just "a".
    const kept = query.split('&').filter((pair) => pair && !keys.includes(pair.split('=')[0]))
    return kept.length ? `${path}?${kept.join('&')}` : path
  },
}
