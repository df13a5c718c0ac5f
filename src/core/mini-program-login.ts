import type { ApiResponse } from '@/domain/api-response'
import type { LoginResult } from '@/domain/user'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'
import { store } from '@/store'
import { api } from './api'
import { loginPrompt } from './login-prompt'
import { request } from './request'
import { finishLogin } from './session'
import { user } from './user'

/** What WeChat tells of a person who lets the app know their profile. */
export interface ProfileEvent {
  detail: { encryptedData?: string; iv?: string; rawData?: string; signature?: string; iscopyuser?: unknown }
}

/** The invitation that brought the person here; the next login tells it to the servers. */
const invitationKeys = ['share_user_id', 'share_type', 'invite_type', 'invite_id'] as const
const HOME_AFTER_REFUSAL = 1000

/** Logs in with a WeChat profile; whoever waits for a login goes on, or learns why not. */
export async function miniProgramLogin({ detail }: ProfileEvent): Promise<void> {
  const iscopyuser = detail.iscopyuser ? 1 : 0
  if (iscopyuser) loginPrompt.end()
  phone.feedback.showLoading({ title: '正在登录', mask: true })
  const { deviceId, deviceBrand, system } = phone.device.systemInfo()
  const { encryptedData, iv, rawData, signature } = detail

  let answer: ApiResponse<LoginResult>
  try {
    const { code } = await phone.logins.authorize('weixin')
    const invitation = Object.fromEntries(invitationKeys.map((key) => [key, phone.storage.get(key)]))
    const data = {
      encryptedData,
      iv,
      rawData,
      signature,
      code,
      ...invitation,
      appid: appIdentity.wechatAppId,
      iscopyuser,
      device_id: deviceId,
      device_name: deviceBrand,
      system,
    }
    answer = await request<LoginResult>({ url: api.passport.login, method: 'post', data })
  } catch (failure) {
    phone.feedback.hideLoading()
    return user.getUserInfoReject?.(failure)
  }

  phone.feedback.hideLoading()
  if (answer.code !== 0) {
    phone.feedback.showToast({ title: answer.msg })
    setTimeout(() => {
      user.getUserInfoReject?.(answer.msg)
      void phone.pages.redirect('/pages/index/index')
    }, HOME_AFTER_REFUSAL)
    return
  }
  if (answer.data.share_success) store.commit('share/invite', answer.data)
  phone.storage.set('newcomer_tips', true)
  phone.storage.set('newcomer_tips_infinite', true)
  for (const key of invitationKeys) phone.storage.remove(key)
  finishLogin('miniProgram', answer.data)
}
