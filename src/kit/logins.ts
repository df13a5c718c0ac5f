/*
 * Plays the phone's part in logging in: sheets ask the person, and `askPhoneService` supplies the
 * number or code that follows from the answer. `preLogin` has to come before `oneTap`, which shows
 * and hands over the number kept in between. `oneTap` answers through its callbacks, while
 * `authorize` and `identify` return a code or throw an object with an `errMsg`.
 */
import { device } from './device'
import { askPhoneService } from './phone-services'
import { askPhone, closePhoneSheet, openPhoneSheet } from './phone-sheet'
import { parseAddress } from './query'
import type { Logins } from './shell'

/**
 * Lets `fail` tell a wish for another login from a sheet that was merely closed.
 */
const OTHER_LOGIN = '30002'
const CLOSED = '30003'

const accounts = {
  weixin: { app: '微信', title: 'vexo购 申请使用你的微信登录' },
  apple: { app: 'Apple', title: '使用 Apple 账户登录 vexo购' },
}

/**
 * Empty until `preLogin` has run.
 */
let sim = ''

export const logins: Required<Logins> = {
  async preLogin() {
    sim = (await askPhoneService<{ number: string }>('sim')).number
  },
  async oneTap(style, { success, fail }) {
    const { prefix, suffix, privacyItems, defaultCheckBoxState } = style.privacyTerms
    // The title hides the middle of the number: 10012345678 becomes 100****5678.
    const sheet = {
      app: '本机号码',
      title: sim.replace(/^(\d{3})\d{4}/, '$1****'),
      picture: style.icon.path,
      terms: { checked: defaultCheckBoxState, prefix, items: privacyItems, suffix },
      choices: [
        { label: style.authButton.title, value: 'ok', kind: 'main' },
        { label: style.otherLoginButton.title, value: 'other' },
        { label: '关闭', value: 'close' },
        { label: '授权失败', value: 'fail', kind: 'quiet' },
      ],
    } as const
    // A failed authorisation goes to `success` too, with an empty `access_token`, so the caller
    // has to look at the token. Neither of these two answers closes the sheet here;
    // `closeAuthView` does.
    await openPhoneSheet(sheet, (choice) => {
      if (choice === 'ok') success({ errMsg: 'login:ok', authResult: { access_token: `carrier-${sim}`, openid: sim } })
      else if (choice === 'fail') success({ errMsg: '运营商授权失败', authResult: { access_token: '', openid: '' } })
      else {
        // The sheet is closed before the caller hears of it.
        closePhoneSheet()
        fail({ code: choice === 'other' ? OTHER_LOGIN : CLOSED })
      }
    })
  },
  closeAuthView: async () => closePhoneSheet(),
  phoneNumber: (authorisation) => askPhoneService('number', authorisation),
  providers: async () => ['weixin', 'apple'],
  async authorize(provider) {
    const choice = await askPhone({
      ...accounts[provider],
      choices: [
        { label: '允许', value: 'ok', kind: 'main' },
        { label: '拒绝', value: 'cancel' },
        { label: '授权失败', value: 'fail', kind: 'quiet' },
        { label: '换个新账号', value: 'fresh', kind: 'quiet' },
      ],
    })
    if (choice === 'cancel') throw { errMsg: 'login:fail cancel,user refused' }
    if (choice === 'fail') throw { errMsg: 'login:fail service unavailable', msg: '授权失败，请稍后重试' }
    // Both 允许 and 换个新账号 get here; only the latter asks for a fresh account.
    const { code } = await askPhoneService<{ code: string }>('account', { provider, fresh: choice === 'fresh' })
    return code
  },
  async identify({ url }) {
    const choice = await askPhone({
      app: '支付宝',
      title: 'vexo购 申请核验你的身份',
      lines: ['将核对姓名、证件类型和证件号码'],
      choices: [
        { label: '同意授权', value: 'ok', kind: 'main' },
        { label: '取消', value: 'cancel' },
        { label: '没有安装支付宝', value: 'missing', kind: 'quiet' },
      ],
    })
    if (choice === 'missing') throw { errMsg: 'launch:fail not installed' }
    // Unlike a missing app, a refusal doesn't throw: the caller gets an empty string.
    if (choice === 'cancel') return ''
    // One address lies within another: the outer one's `url` parameter is the page whose query
    // names the user.
    const page = parseAddress(parseAddress(url).query.url ?? '')
    const { code } = await askPhoneService<{ code: string }>('identity', { user_id: page.query.user_id })
    // Elsewhere than on Android the result is empty even after consent, the same as for a refusal.
    return device.systemInfo().platform === 'android' ? code : ''
  },
}
