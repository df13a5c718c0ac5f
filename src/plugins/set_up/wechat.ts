import { api } from '@/core/asking/api'
import { newAttempt } from '@/core/asking/attempt'
import { insist } from '@/core/asking/insist'
import { prepared, type PreparedRequest } from '@/core/asking/prepared'
import { NO_ANSWER, request } from '@/core/asking/request'
import { ask } from '@/core/dialogs'
import { NO_WECHAT } from '@/core/mini-program'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import { inTime } from '@/kit/other-apps'
import { appIdentity } from '@/siteinfo'

/** Gives the answer, or why none came. */
function send<T>(options: PreparedRequest<T>): Promise<Partial<ApiResponse<T>>> {
  const attempt = newAttempt()
  return insist(() => request({ ...options, attempt })).catch(() => NO_ANSWER)
}

/** WeChat vouches for the person: gives what the servers say to that, or nothing when the person doesn't want it. */
async function askWechat() {
  const available = await inTime(phone.logins.providers()).catch(() => undefined)
  if (available && !available.includes('weixin')) phone.feedback.showToast({ title: NO_WECHAT })
  if (!available?.includes('weixin')) return undefined
  const code = await phone.logins.authorize('weixin').catch(() => undefined)
  if (!code) return undefined
  const data = {
    code,
    appid: appIdentity.wechatAppId,
    platform: 'app',
    source: 'app',
    login_type: 2,
  }
  return send(prepared({ url: api.app_api.wx_app_login, method: 'POST', data }))
}

/** Lets the person log in with their WeChat, too. Tells how it went; undefined when it came to nothing, and they know why. */
export async function bindWechat(): Promise<{ isBound: boolean; title: string } | undefined> {
  const { confirm } = await ask('是否绑定微信？', { cancelText: '取消', confirmText: '确认', title: '' })
  const proven = confirm ? await askWechat() : undefined
  if (!proven) return undefined
  if (proven === NO_ANSWER) return { isBound: false, title: NO_ANSWER.msg }
  const openid = proven.data && 'post' in proven.data && proven.data.post.openid
  if (proven.code !== codes.ok || !openid) return undefined
  const answer = await send(prepared({ url: api.app_api.bind_open_id, method: 'POST', data: { openid } }))
  if (answer.code === codes.ok) return { isBound: true, title: '绑定成功' }
  // Nobody knows whether it is bound by now.
  if (answer === NO_ANSWER) return { isBound: false, title: NO_ANSWER.msg }
  return { isBound: false, title: ['绑定失败', answer.msg].filter(Boolean).join('，') }
}
