/*
 * Trades a WeChat authorisation code and the profile data for a login. The code is fetched first,
 * then sent with the device data and any kept invitation. A failure on the way or a refusing
 * answer goes to user.getUserInfoReject, if one is set; a success goes on to finishLogin.
 */
import { api } from '@/core/asking/api'
import { newAttempt } from '@/core/asking/attempt'
import { insist } from '@/core/asking/insist'
import { request } from '@/core/asking/request'
import { invitation } from '@/core/invitation'
import { codes, type ApiResponse } from '@/domain/api-response'
import { DRAW_HOME } from '@/domain/draws/series'
import type { LoginResult } from '@/domain/people/user'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'
import { loginPrompt } from './login-prompt'
import { finishLogin } from './session'
import { user } from './user'

/** What WeChat tells of a person who lets the app know their profile. */
export interface ProfileEvent {
  detail: { encryptedData?: string; iv?: string; rawData?: string; signature?: string; iscopyuser?: unknown }
}

/**
 * Spread before invitation.told(), so kept values win, and all four fields are still sent when it
 * returns an empty object.
 */
const uninvited = { share_user_id: '', share_type: '', invite_type: '', invite_id: '' }
const HOME_AFTER_REFUSAL = 1000

/** Logs in with a WeChat profile; whoever waits for a login goes on, or learns why not. */
export async function miniProgramLogin({ detail }: ProfileEvent): Promise<void> {
  const iscopyuser = detail.iscopyuser ? 1 : 0
  // Comes before the authorisation, so the question is gone even if the login then fails. Unlike
  // decline(), it keeps the page to lead back to.
  if (iscopyuser) loginPrompt.end()
  const { deviceId, deviceBrand, system } = phone.device.systemInfo()
  const { encryptedData, iv, rawData, signature } = detail

  let answer: ApiResponse<LoginResult>
  try {
    const code = await phone.logins.authorize('weixin')
    phone.feedback.showLoading({ title: '正在登录', mask: true })
    const data = {
      encryptedData,
      iv,
      rawData,
      signature,
      code,
      ...uninvited,
      ...invitation.told(),
      appid: appIdentity.wechatAppId,
      iscopyuser,
      device_id: deviceId,
      device_name: deviceBrand,
      system,
    }
    // Made outside the callback, so each repeat by insist carries the same attempt.
    const attempt = newAttempt()
    answer = await insist(() => request({ url: api.passport.login, method: 'POST', data, attempt }))
  } catch (failure) {
    phone.feedback.hideLoading()
    return user.getUserInfoReject?.(failure)
  }

  phone.feedback.hideLoading()
  if (answer.code !== codes.ok) {
    phone.feedback.showToast({ title: answer.msg })
    // The toast shows at once; the rejection and the redirect follow together after 1000 ms.
    setTimeout(() => {
      user.getUserInfoReject?.(answer.msg)
      void phone.pages.redirect(DRAW_HOME)
    }, HOME_AFTER_REFUSAL)
    return
  }
  phone.storage.set('newcomer_tips', true)
  phone.storage.set('newcomer_tips_infinite', true)
  finishLogin('miniProgram', answer.data)
}
