import { api } from '@/core/api'
import { ask } from '@/core/dialogs'
import { request } from '@/core/request'
import { codes } from '@/domain/api-response'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'

/** WeChat vouches for the person: gives what it calls them, or nothing when they or the servers don't want it. */
async function askWechat(): Promise<string | undefined> {
  const available = await phone.logins.providers().catch(() => [] as string[])
  if (!available.includes('weixin')) return undefined
  const authorised = await phone.logins.authorize('weixin').catch(() => undefined)
  if (!authorised) return undefined
  const data = {
    code: authorised.code,
    appid: appIdentity.wechatAppId,
    platform: 'app',
    source: 'app',
    login_type: 2,
  }
  const answer = await request({ url: api.app_api.wx_app_login, method: 'POST', data }).catch(() => undefined)
  return answer?.code === codes.ok ? answer.data?.post?.openid : undefined
}

/** Lets the person log in with their WeChat, too. Tells how it went; undefined when it came to nothing, and they know why. */
export async function bindWechat(): Promise<{ isBound: boolean; title: string } | undefined> {
  const { confirm } = await ask('是否绑定微信？', { cancelText: '取消', confirmText: '确认', title: '' })
  const openid = confirm && (await askWechat())
  if (!openid) return undefined
  const answer = await request({ url: api.app_api.bind_open_id, method: 'POST', data: { openid } }).catch(() => undefined)
  if (answer?.code === codes.ok) return { isBound: true, title: '绑定成功' }
  return { isBound: false, title: ['绑定失败', answer?.msg].filter(Boolean).join('，') }
}
