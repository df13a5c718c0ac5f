import { NO_ANSWER } from '@/core/asking/request'
import { user } from '@/core/logins/user'
import { DRAW_HOME } from '@/domain/draws/series'
import { phone } from '@/kit'
import { isCancelled } from '@/kit/other-apps'
import type { Failure } from '@/kit/shell'
import { store } from '@/store'
import { utils } from './utils'

export interface ShareRecord {
  title?: string
  path?: string
  params?: Record<string, unknown>
  imageUrl?: string
}

/** Tells why something was not shared: the phone can't, or the network is gone. Whoever thinks better of it is told nothing. */
export function tellUnshared(failure: unknown): void {
  if (isCancelled(failure)) return
  const { errMsg, msg } = (failure ?? {}) as Partial<Failure>
  phone.feedback.showToast({ title: msg || (errMsg ? '您的账号暂时无法分享,请联系客服' : NO_ANSWER.msg) })
}

/** Shares the mall itself. */
export function shareMall(): void {
  const { name, shareTitle, sharePic } = store.state.mallConfig.mallSetting
  phone.sharing.share({ title: shareTitle || name, imageUrl: sharePic }).catch(tellUnshared)
}

/** Completes a share record with the person who shares. */
export function shareAppMessage(record: ShareRecord = { title: '这是一个分享页面', path: DRAW_HOME }): ShareRecord {
  record.params ??= {}
  const sharer = (user.isLogin() && store.state.user.info?.options?.user_id) || 0
  if (!record.path || (record.path === DRAW_HOME && !record.params.page_id)) {
    const more = utils.objectToUrlParams(record.params)
    record.path = `${DRAW_HOME}?user_id=${sharer}${more && `&${more}`}`
  } else {
    record.params.path = record.path
    record.params.user_id = sharer
  }
  return record
}
