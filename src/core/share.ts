import { phone } from '@/kit'
import { store } from '@/store'
import { user } from './user'
import { utils } from './utils'

export interface ShareRecord {
  title?: string
  path?: string
  params?: Record<string, unknown>
  imageUrl?: string
}

const HOME = '/pages/index/index'

/** Shares the mall itself; who doesn't want to after all is not bothered. */
export function shareMall(): void {
  const { name, shareTitle, sharePic } = store.state.mallConfig.mallSetting
  phone.sharing.share({ title: shareTitle || name, imageUrl: sharePic }).catch(() => {})
}

/** Completes a share record with the person who shares. */
export function shareAppMessage(record: ShareRecord = { title: '这是一个分享页面', path: HOME }): ShareRecord {
  record.params ??= {}
  const sharer = (user.isLogin() && store.state.user.info?.options?.user_id) || 0
  if (!record.path || (record.path === HOME && !record.params.page_id)) {
    const more = utils.objectToUrlParams(record.params)
    record.path = `${HOME}?user_id=${sharer}${more && `&${more}`}`
  } else {
    record.params.path = record.path
    record.params.user_id = sharer
  }
  return record
}
