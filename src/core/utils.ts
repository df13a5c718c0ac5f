import { phone } from '@/kit'

const labels = { image: '图片', video: '视频' }

export const utils = {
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
    success?.()
  },

  /** Saves pictures or videos to the phone's album, all or "fail". */
  async batchSave(urls: string | string[], kind: 'image' | 'video' = 'image'): Promise<'success'> {
    const { feedback, files } = phone
    feedback.showLoading({ title: `${labels[kind]}保存中`, mask: true })
    try {
      const paths = await Promise.all(
        [urls].flat().map((url) => {
          // Browsers take an empty address for that of the page.
          if (!url) throw new Error('nothing to save')
          return files.download(url)
        }),
      )
      await files.saveToAlbum(paths, kind)
    } catch (failure) {
      feedback.hideLoading()
      if (!/cancel/.test((failure as { errMsg?: string }).errMsg ?? '')) feedback.showToast({ title: '下载失败' })
      throw 'fail'
    }
    feedback.hideLoading()
    return 'success'
  },

  /** The record's fields as `key=value`, values encoded. */
  objectToUrlParams: (record: object): string =>
    Object.entries(record)
      .map(([key, value]) => `${key}=${encodeURIComponent(String(value ?? ''))}`)
      .join('&'),

  deleteUrlParam(url: string, keys: string[], _flag?: boolean): string {
    const [path, query = ''] = url.split('?')
    const kept = query.split('&').filter((pair) => pair && !keys.includes(pair.split('=')[0]))
    return kept.length ? `${path}?${kept.join('&')}` : path
  },
}
