import { api } from '@/core/asking/api'
import { newAttempt } from '@/core/asking/attempt'
import { insist } from '@/core/asking/insist'
import { prepared, type PreparedRequest } from '@/core/asking/prepared'
import { NO_ANSWER, request } from '@/core/asking/request'
import { invitation } from '@/core/invitation'
import type { Endpoint, SentTo } from '@/domain/answers'
import { codes, type ApiResponse } from '@/domain/api-response'
import type { LoginResult } from '@/domain/people/user'
import { phone } from '@/kit'
import type { SystemInfo } from '@/kit/device'
import { inTime, isCancelled } from '@/kit/other-apps'
import { perRun } from '@/kit/run'
import type { Failure, OneTapResult, OneTapStyle, Provider } from '@/kit/shell'
import { topPage } from '@/kit/stack'
import { restTaps } from '@/kit/taps'
import { appIdentity, picture, webAddresses } from '@/siteinfo'
import { loginPrompt } from './login-prompt'
import { chooseAccount, finishLogin, type WayToLogIn } from './session'
import { token } from './token'

const authorisationScreen: OneTapStyle = {
  fullScreen: false,
  icon: { path: picture('new-home/logo.png') },
  authButton: {
    title: '本机号码一键登录',
    normalColor: '#EE1515',
    highlightColor: '#b70d0d',
    disabledColor: '#999999',
    textColor: '#ffffff',
    borderRadius: '10px',
  },
  otherLoginButton: { visible: true, title: '其他登录方式', textColor: '#656565', borderRadius: '0px' },
  privacyTerms: {
    defaultCheckBoxState: true,
    checkBoxSize: 12,
    textColor: '#BBBBBB',
    termsColor: '#5496E3',
    prefix: '我已阅读并同意',
    suffix: '并使用本机号码登录',
    privacyItems: [{ title: '用户协议', url: webAddresses.userAgreement }],
  },
}

const OTHER_LOGIN = '30002'
const WECHAT_LOGIN = '30008'
const REFUSAL_SHOWN = 800
const SCREEN_OPENS = 500

const toast = (title: string) => phone.feedback.showToast({ title })
const wordsOf = (refusal?: Partial<Failure>) => refusal?.msg || NO_ANSWER.msg
/** The person has agreed; from here on the servers are asked. */
const showWait = () => phone.feedback.showLoading({ title: '登录中', mask: true })

const deviceData = ({ deviceId, deviceBrand, system }: SystemInfo) => ({ device_id: deviceId, device_name: deviceBrand, system })

const run = perRun(() => ({
  /** Counts the logins that were begun here, and those that somebody has finished: only the last one may go on. */
  begun: 0,
  /** The carrier's screen stays while the servers are asked; a second tap on it changes nothing. */
  underWay: undefined as Promise<void> | undefined,
}))

token.onChange(() => void run.begun++)

/** Tells whether the login is still wanted: other apps may answer late, and again. */
function begin(): () => boolean {
  const mine = ++run.begun
  // A second tap would open the other app once more.
  restTaps()
  return () => mine === run.begun
}

/** What a login brings is told once: a lost answer is asked for again. */
function logInWith(asked: PreparedRequest<LoginResult>): Promise<ApiResponse<LoginResult>> {
  const attempt = newAttempt()
  return insist(() => request({ ...asked, attempt }))
}

const quickLogin = ({ access_token, openid }: OneTapResult['authResult'], device: ReturnType<typeof deviceData>) =>
  logInWith(
    prepared({
      url: api.app_api.quick_login,
      method: 'POST',
      data: { access_token, openid, login_type: 0, app_id: appIdentity.wechatAppId, ...device, ...invitation.told() },
    }),
  )

async function oneTapAuthorised({ errMsg, authResult }: OneTapResult): Promise<void> {
  const { logins } = phone
  if (errMsg !== 'login:ok') {
    void logins.closeAuthView()
    return toast(errMsg)
  }
  let number: { code: number; data?: { phoneNumber: string } }
  let answer: ApiResponse<LoginResult>
  const begunOn = topPage()
  const endWait = showWait()
  try {
    number = await inTime(logins.phoneNumber(authResult))
    if (number.code !== 0) return toast('授权失败~')
    answer = await quickLogin(authResult, deviceData(phone.device.systemInfo()))
  } catch {
    toast(NO_ANSWER.msg)
    return logins.closeAuthView()
  } finally {
    endWait()
  }
  if (answer.code !== codes.ok) {
    toast(answer.msg)
    return void setTimeout(logins.closeAuthView, REFUSAL_SHOWN)
  }
  // Whatever else the screen says comes too late.
  run.begun++
  if (answer.data.related_accounts?.length === 1) finishLogin('oneTap', answer.data, { begunOn })
  else void chooseAccount(answer.data, { phoneNumber: number.data?.phoneNumber })
  void logins.closeAuthView()
}

/** What WeChat and Apple have in common. */
type ProvenLogin = Omit<SentTo<'app_api.wx_app_login'>, 'code'>

interface ProviderLogin {
  name: Provider
  way: WayToLogIn
  loginType: number
  ask(proof: string, told: ProvenLogin): PreparedRequest<LoginResult>
}

const providers: Record<'wechat' | 'apple', ProviderLogin> = {
  wechat: {
    name: 'weixin',
    way: 'wechat',
    loginType: 2,
    // Only those who are logged in already are told their openid instead.
    ask: (code, told) =>
      prepared({
        url: api.app_api.wx_app_login as Endpoint<LoginResult, unknown, SentTo<'app_api.wx_app_login'>, 'POST'>,
        method: 'POST',
        data: { ...told, code },
      }),
  },
  apple: {
    name: 'apple',
    way: 'apple',
    loginType: 3,
    ask: (unionid, told) => prepared({ url: api.app_api.apple_app_login, method: 'POST', data: { ...told, unionid } }),
  },
}

/** Mode "cash" binds the account from the settings instead of logging in. */
async function loginThrough({ name, way, loginType, ask }: ProviderLogin, mode?: 'cash'): Promise<void> {
  const { feedback, logins, pages } = phone
  const binding = mode === 'cash'
  const begunOn = topPage()
  const isLast = begin()
  const isWanted = () => isLast() && begunOn === topPage()
  const endQuestion = binding ? undefined : feedback.showLoading({ title: '登录中' })
  const available = await inTime(logins.providers()).catch((failure: Failure) => {
    if (isWanted()) toast(wordsOf(failure))
    return [] as Provider[]
  })
  endQuestion?.()
  if (!available.includes(name) || !isWanted()) return

  let proof: string
  try {
    proof = await logins.authorize(name)
  } catch (failure) {
    if (isLast() && name === 'weixin' && !isCancelled(failure)) toast(wordsOf(failure as Failure))
    return
  }
  if (!isLast()) return
  const told = {
    appid: appIdentity.wechatAppId,
    platform: 'app',
    source: 'app',
    login_type: loginType,
    ...deviceData(phone.device.systemInfo()),
    ...invitation.told(),
  }
  const endWait = binding ? undefined : showWait()
  // As nobody: to the servers a login is something else for whoever is logged in already.
  const answer = await logInWith({ ...ask(proof, told), as: '' }).catch(() => undefined)
  endWait?.()
  if (answer?.code !== codes.ok) {
    if (!binding) toast(wordsOf(answer))
    return
  }
  finishLogin(way, answer.data, { landing: !binding, begunOn })
  if (binding) {
    toast('绑定成功')
    void pages.open('/plugins/set_up/index')
  }
}

/** The logins that the phone itself offers. Each reports through toasts, navigation and the store. */
export const phoneLogins = {
  /** One tap with the number of the phone's carrier. `keepPrompt` leaves the login popup open. */
  async appLogin(keepPrompt = false): Promise<void> {
    const { logins } = phone
    const begunOn = topPage()
    const isWanted = begin()
    const endWait = phone.feedback.showLoading({ title: '登录中' })
    try {
      await inTime(logins.preLogin())
      if (!isWanted() || begunOn !== topPage()) return
      if (!keepPrompt) loginPrompt.end()
      // The screen may tell that it is open, or say nothing until somebody has answered.
      setTimeout(endWait, SCREEN_OPENS)
      await logins.oneTap(authorisationScreen, {
        success(result) {
          if (isWanted()) run.underWay ??= oneTapAuthorised(result).finally(() => (run.underWay = undefined))
        },
        fail({ code }) {
          if (!isWanted()) return
          if (String(code) === OTHER_LOGIN) phoneLogins.otherLogin()
          if (String(code) !== WECHAT_LOGIN) return
          void logins.closeAuthView()
          void phoneLogins.wxLogin()
        },
      })
    } catch {
      if (isWanted() && begunOn === topPage()) phoneLogins.otherLogin()
    } finally {
      endWait()
    }
  },
  otherLogin(): void {
    void phone.logins.closeAuthView()
    void phone.pages.open('/pages/user-center/another-login/another-login')
  },
  wxLogin: (mode?: 'cash'): Promise<void> => loginThrough(providers.wechat, mode),
  appleLogin: (mode?: 'cash'): Promise<void> => loginThrough(providers.apple, mode),
  /** Repeats the login for an authorisation that the person has already given. */
  async againLogin(
    { authResult }: OneTapResult,
    system: { deviceId: string; deviceName: string; system: string },
  ): Promise<void> {
    const answer = await quickLogin(authResult, {
      device_id: system.deviceId,
      device_name: system.deviceName,
      system: system.system,
    }).catch(() => undefined)
    if (answer?.code !== codes.ok) return
    finishLogin('oneTapAgain', answer.data)
    void phone.logins.closeAuthView()
  },
}
