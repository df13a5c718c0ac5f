/*
 * Plays the ways to log in, through the phone's own number, a code, a password or WeChat, and
 * checks where each leads and what is left behind when one is broken off. Quiet pages stand in for
 * the shop, the draw home and the user centre, so that the stack of pages can be compared without
 * their content. `stranger` brings the phone to the login page, and `byCode` and `byPassword` go
 * on from there. The store, the device and `user` are shared with the app, so tests can look at
 * the token directly or make the device answer late, twice or not at all.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h, markRaw, resolveComponent } from 'vue'
import { user } from '@/core/logins/user'
import { phone as device } from '@/kit'
import type { Route } from '@/kit/pages'
import { store } from '@/store'
import { visit, type Visit, type VisitOptions } from '../../../tests/visit'

const DRAW_HOME = '/pages/index/index'
const USER_CENTRE = '/pages/user-center/user-center'

/**
 * A page with two buttons: one asks for the access token and so makes the app ask for a login, the
 * other opens the login page directly. The path stands in the label, so a tap can be aimed at one
 * page of several in the stack.
 */
const page = (path: string): Route => ({
  path,
  meta: {},
  window: {},
  load: async () =>
    markRaw(
      defineComponent({
        name: 'quiet-page',
        render() {
          const ask = () => void store.dispatch('user/accessToken')
          const logIn = () => void this.$pages.open('/pages/user-center/one-login/index')
          const buttons = () => [h('button', { onClick: ask }, `购买 ${path}`), h('button', { onClick: logIn }, '我要登录')]
          // The layout is looked up by its registered name, which Vue allows only while rendering
          // or in `setup`.
          return h(resolveComponent('app-layout'), null, { default: buttons })
        },
      }),
    ),
})

/** A stranger goes to the login page by themselves: nothing waits for them elsewhere. */
async function stranger(options: VisitOptions = {}) {
  const phone = await visit('/shop', { pages: ['/shop', DRAW_HOME, USER_CENTRE].map(page), ...options })
  await phone.tap('我要登录')
  await phone.arrives('/pages/user-center/one-login/index')
  return phone
}

/**
 * The agreements are ticked before the code is asked for, which is refused otherwise, and the code
 * is typed once it is said to be sent.
 */
const byCode = async (phone: Visit, mobile: string) => {
  await phone.tap('其他号码登录')
  await phone.tap('同意协议')
  await phone.type('请输入手机号', mobile)
  await phone.tap('获取验证码')
  await phone.sees('验证码已发送')
  await phone.type('请输入验证码', '123456')
  await phone.tap('立即登录/注册')
}
const byPassword = async (phone: Visit, mobile: string, password: string) => {
  await phone.tap('其他号码登录')
  await phone.tap('使用密码登录')
  await phone.type('请输入手机号', mobile)
  await phone.type('请输入密码', password)
  await phone.tap('同意协议')
  await phone.tap('立即登录')
}

// `test.for` hands over a row as one array, unlike `test.each`, so the callback destructures it. A
// row holds the words for the name, the beginning of the nickname, the way to log in and the page
// it ends on.
test.for<[string, string, (phone: Visit) => Promise<unknown>, string]>([
  [
    'with the number of the phone',
    '盲盒收藏家',
    async (phone) => {
      await phone.tap('同意协议')
      await phone.tap('本机号码登录')
      await phone.tap('本机号码一键登录')
    },
    DRAW_HOME,
  ],
  ['with a code', '店长', (phone) => byCode(phone, '13800000003'), DRAW_HOME],
  ['with a code for a new number', '新朋友', (phone) => byCode(phone, '13912345678'), DRAW_HOME],
  ['with a password', '店长', (phone) => byPassword(phone, '13800000003', 'vexo123'), USER_CENTRE],
  [
    'into one of two accounts',
    '小号阿蓝',
    async (phone) => {
      await byCode(phone, '13800000004')
      await phone.sees('选择账号登录')
      await phone.tap('小号阿蓝')
      await phone.sees('是否登录账号id为10005')
      await phone.tap('确定')
    },
    USER_CENTRE,
  ],
])('a stranger logs in %s', async ([, name, logIn, landing]) => {
  const phone = await stranger()
  await logIn(phone)
  await phone.arrives(landing)
  await phone.until(() => store.state.user.info?.nickname.startsWith(name))
  expect(phone.text()).not.toContain('立即登录')
  // With a single page in the stack there is nothing to go back to; otherwise back must lead to
  // the shop and not into the login pages.
  if (phone.stack().length === 1) return
  // What somebody new got lies over the page: the back key would close it first.
  if (store.state.page.coupon.list.length) await phone.tap('关闭')
  await phone.back()
  await phone.arrives('/shop')
})

test('the number of the phone may have several accounts, too', async () => {
  // Both accounts get the same number before the phone starts, so the login can't decide by itself
  // which one is meant.
  const phone = await stranger({ world: ({ accounts }) => void (accounts.all[1].mobile = accounts.all[0].mobile) })
  await phone.tap('同意协议')
  await phone.tap('本机号码登录')
  await phone.tap('本机号码一键登录')
  await phone.sees('选择账号登录')
  // The number must not travel in the address of the page that offers the accounts.
  expect(
    device.pages
      .stack()
      .map(({ address }) => address)
      .join(),
  ).not.toContain('13800000001')
  await phone.tap('新来的小南')
  // Tapping an account just asks for confirmation; the login happens with the next tap.
  expect(user.isLogin()).toBe(false)
  await phone.tap('确定')
  await phone.arrives(USER_CENTRE)
  await phone.until(() => store.state.user.info?.nickname === '新来的小南')
})

test('whoever goes back while the servers are still asked is logged in there, and led nowhere', async () => {
  const phone = await stranger()
  await phone.tap('同意协议')
  await phone.tap('本机号码登录')
  // The answer is held from before the tap and let go by calling `answer`, which puts the way back
  // surely in between.
  const answer = phone.holds('app_api.quick_login')
  await phone.tap('本机号码一键登录')
  device.pages.back()
  await phone.arrives('/shop')
  answer()
  await phone.until(() => store.state.user.info)
  expect(phone.stack()).toEqual(['shop'])
})

test.each(['comes late', 'fails late'])('a phone that %s to say its number asks nobody who has gone elsewhere', async (how) => {
  const phone = await stranger()
  let answer = () => {}
  // The promise runs its function at once, so `answer` is already the real one when it is called
  // below.
  const number = new Promise<void>((resolve, reject) => (answer = how === 'comes late' ? resolve : () => reject(new Error(how))))
  const preLogin = vi.spyOn(device.logins, 'preLogin').mockReturnValue(number)
  await phone.tap('同意协议')
  await phone.tap('本机号码登录')
  // Leaves the page only after the device has been asked; otherwise there would be no late answer
  // to test.
  await phone.until(() => preLogin.mock.calls.length)
  await phone.sees('登录中')
  device.pages.back()
  await phone.arrives('/shop')
  answer()
  await phone.settles()
  expect(phone.stack()).toEqual(['shop'])
  expect(phone.text()).not.toContain('本机号码')
})

test('a phone that says nothing leaves nobody waiting, and whoever goes elsewhere sees no wait there', async () => {
  const phone = await stranger({ platform: 'android' })
  // A promise that never settles, for a device that neither agrees nor refuses.
  const silence = new Promise<never>(() => {})
  vi.spyOn(device.logins, 'preLogin').mockReturnValue(silence)
  vi.spyOn(device.logins, 'providers').mockReturnValue(silence)
  await phone.tap('同意协议')
  await phone.tap('微信号登录')
  await phone.sees('登录中')
  await phone.tap('其他号码登录')
  await phone.arrives('/pages/user-center/another-login/another-login')
  expect(phone.text()).not.toContain('登录中')
  await phone.back()
  // Ends the wait without sitting through it: the first way then reports a problem, and the second
  // falls back to the page for other numbers.
  phone.timeFlies()
  await phone.tap('微信号登录')
  await phone.sees('网络开了会儿小差')
  await phone.tap('本机号码登录')
  await phone.arrives('/pages/user-center/another-login/another-login')
})

test('a carrier that answers again after the login logs nobody in once more', async () => {
  const phone = await stranger()
  const oneTap = vi.spyOn(device.logins, 'oneTap')
  await phone.tap('同意协议')
  await phone.tap('本机号码登录')
  await phone.tap('本机号码一键登录')
  await phone.arrives(DRAW_HOME)
  const authResult = { access_token: 'carrier-13800000001', openid: '13800000001' }
  // The second argument of the first call holds the callbacks the app gave to the carrier. Both
  // are called again after the login is over, with a success and with a failure, and neither may
  // send a request or change the page.
  oneTap.mock.calls[0][1].success({ errMsg: 'login:ok', authResult })
  oneTap.mock.calls[0][1].fail({ code: 30002 })
  await phone.settles()
  expect(phone.asked('app_api.quick_login')).toHaveLength(1)
  expect(phone.route()).toBe(DRAW_HOME.slice(1))
})

test('a login in another window leads on from the login pages of this one', async () => {
  const phone = await stranger()
  await phone.tap('其他号码登录')
  await phone.arrives('/pages/user-center/another-login/another-login')
  localStorage.setItem('vexo:_USER_ACCESS_TOKEN', JSON.stringify(phone.world.accounts.all[0].token))
  // Browsers fire `storage` only in the other windows, so the event is sent by hand after the
  // token has been written.
  dispatchEvent(new StorageEvent('storage', { key: 'vexo:_USER_ACCESS_TOKEN' }))
  await phone.arrives('/shop')
  expect(phone.stack()).toEqual(['shop'])
})

test('a login that began where it ends leads back there', async () => {
  const phone = await visit('/shop', { pages: ['/shop', USER_CENTRE].map(page) })
  await device.pages.open(USER_CENTRE)
  await phone.tap(`购买 ${USER_CENTRE}`)
  await phone.tap('立即登录')
  await byPassword(phone, '13800000003', 'vexo123')
  // The user centre is where the login began and also where a password leads, so it must stand in
  // the stack once and not twice.
  await phone.until(() => phone.stack().length === 2)
  expect(phone.stack()).toEqual(['shop', USER_CENTRE.slice(1)])
})

test('nobody is logged in before they have chosen one of their accounts', async () => {
  const phone = await stranger()
  let waited = ''
  // Waits for a token like any part of the app that needs one. `waited` stays empty until somebody
  // is really logged in, so it shows a login that came too early.
  void user.getAccessToken().then((token) => (waited = token))
  phone.behaves('app_api.related_accounts', 'lost', 1)
  await byCode(phone, '13800000004')
  await phone.sees('选择账号登录')
  await phone.back()
  await phone.arrives('/pages/user-center/another-login/another-login')
  // Going back without a choice leaves no trace in any of the three places: the state, those who
  // wait and the storage.
  expect([user.isLogin(), waited, device.storage.get('_USER_ACCESS_TOKEN')]).toEqual([false, '', ''])
  // The number and the code are still filled in, so one tap brings the choice back.
  await phone.tap('立即登录/注册')
  await phone.tap('小号阿蓝')
  await phone.tap('确定')
  await phone.until(() => waited)
  expect(phone.world.accounts.byToken(waited)?.nickname).toBe('小号阿蓝')
})

test('a stranger is told that a list of their own needs a login, and is led back to it', async () => {
  const BAG = '/plugins/blind_box/bag/bag'
  const phone = await visit(BAG)
  await phone.tap('取消')
  await phone.tap('点击登录后查看')
  await phone.tap('同意协议')
  await phone.tap('本机号码登录')
  await phone.tap('本机号码一键登录')
  await phone.arrives(BAG)
  await phone.sees('共计')
})

test('whoever has to log in again comes back to their page', async () => {
  const phone = await visit('/shop', { pages: ['/shop', DRAW_HOME, USER_CENTRE].map(page), as: 'collector' })
  await phone.until(() => store.state.user.info)
  // The login ends on the side of the servers; the phone notices only with the refresh below.
  phone.world.accounts.endLogins(phone.world.accounts.all[0])
  await store.dispatch('user/refresh')
  await phone.tap('立即登录')
  await byPassword(phone, '13800000001', 'vexo123')
  await phone.arrives('/shop')
  expect(phone.stack()).toEqual(['shop'])
})

test('WeChat logs in on Android alone, and only after the agreements', async () => {
  const phone = await stranger({ platform: 'android' })
  await phone.tap('微信号登录')
  await phone.sees('请阅读并勾选协议政策')
  await phone.tap('同意协议')
  await phone.tap('微信号登录')
  await phone.tap('拒绝')
  await phone.misses('申请使用你的微信登录')
  // Declining is a choice and not an error, so nothing about a failure may be shown.
  expect(phone.text()).not.toMatch(/fail|失败|重试/)
  await phone.tap('微信号登录')
  await phone.tap('授权失败')
  await phone.sees('授权失败，请稍后重试')
  // Here WeChat agrees but the shop refuses: its own words are shown, and no token may remain.
  phone.refuses('app_api.wx_app_login', '账号已被冻结，请联系客服')
  await phone.tap('微信号登录')
  await phone.tap('允许')
  await phone.sees(/^账号已被冻结，请联系客服$/)
  expect(store.state.user.accessToken).toBe('')
  phone.recovers('app_api.wx_app_login')
  await phone.tap('微信号登录')
  await phone.tap('允许')
  await phone.arrives(DRAW_HOME)
  await phone.until(() => store.state.user.info?.nickname === '盲盒收藏家')

  const other = await stranger()
  expect(other.text()).not.toContain('微信')
})

test('somebody new is asked for the number that WeChat has not told, and then greeted with a gift', async () => {
  const phone = await stranger({ platform: 'android' })
  await phone.tap('同意协议')
  await phone.tap('微信号登录')
  await phone.tap('换个新账号')
  await phone.arrives(DRAW_HOME)
  await phone.sees('请您输入手机号码')
  // The gift would lie over the question for the number, so it has to wait until the number is
  // bound.
  expect(phone.text()).not.toContain('新人见面礼')
  await phone.tap('允许')
  await phone.type('输入手机号', '13912345678')
  await phone.tap('获取验证码')
  await phone.sees('60s')
  await phone.type('输入验证码', '123456')
  await phone.tap('确认')
  await phone.sees('新人见面礼')
  await phone.picture('greeting')
  await phone.tap('关闭')
  await phone.sees('已绑定手机 13912345678')
  await phone.back()
  await phone.sees('购买')
  expect(phone.text()).not.toMatch('新人见面礼|请您输入手机号码')
})

test('a login that is left in the middle changes nothing, and another way can follow', async () => {
  const phone = await stranger()
  await phone.tap('同意协议')
  await phone.tap('本机号码登录')
  await phone.tap('关闭')
  await phone.tap('本机号码登录')
  await phone.tap('授权失败')
  await phone.sees('运营商授权失败')
  // Leaving, a refusal by the carrier and servers out of reach follow one another on the same
  // page. After each the button has to work again, and in the end no token is left.
  phone.behaves('app_api.quick_login', 'unreachable')
  await phone.tap('本机号码登录')
  await phone.tap('本机号码一键登录')
  await phone.misses('本机号码一键登录')
  await phone.tap('本机号码登录')
  await phone.tap('其他登录方式')
  await phone.arrives('/pages/user-center/another-login/another-login')
  await phone.back()
  await phone.back()
  await phone.arrives('/shop')
  expect(store.state.user.accessToken).toBe('')
  // The page asks for a login again, as it would if none had been tried.
  await phone.tap('购买')
  await phone.sees('立即登录')
})

test('the code page says what is missing, and a refused code leaves everything typed', async () => {
  const phone = await visit('/pages/user-center/another-login/another-login')
  // Taps and waits for the words that should follow. The steps below go through the checks in
  // order, filling one gap at a time.
  const told = async (tap: string, words: string) => {
    await phone.tap(tap)
    await phone.sees(words)
  }
  await told('立即登录/注册', '请输入手机号')
  await phone.type('请输入手机号', '12800000003')
  await told('立即登录/注册', '请输入正确的手机号')
  await told('获取验证码', '请阅读并同意vexo购《用户协议》')
  await phone.type('请输入手机号', '13800000003')
  await told('立即登录/注册', '请获取验证码')
  await phone.tap('同意协议')
  await told('获取验证码', '验证码已发送')
  // The same tap takes the agreement back, to show that it is also needed for the login and not
  // just for the code.
  await phone.tap('同意协议')
  await told('立即登录/注册', '登录/注册前请阅读并同意相关协议')
  await phone.tap('同意协议')
  await phone.type('请输入验证码', '000000')
  await told('立即登录/注册', '验证码错误或已过期')
  // The attempts with something missing were stopped on the page; the wrong code is the one that
  // was sent.
  expect(phone.asked('app_api.code_login')).toHaveLength(1)
  // Even if the list of accounts is refused, the login goes through with the account of the
  // number.
  phone.refuses('app_api.related_accounts', '稍后再试')
  await phone.type('请输入验证码', '123456')
  await phone.tap('立即登录/注册')
  await phone.until(() => store.state.user.info?.nickname === '店长')
})

test('a forgotten password is replaced with a code', async () => {
  const phone = await stranger()
  await byPassword(phone, '13800000002', 'forgotten')
  await phone.sees('手机号或密码错误')
  await phone.tap('忘记密码？')
  // A password typed before the number and the code is answered with a hint, so the order of the
  // fields matters here.
  await phone.type('请输入密码', 'too early')
  await phone.sees('请输入手机号或者验证码')
  await phone.type('请输入手机号', '13800000002')
  await phone.tap('获取验证码')
  await phone.sees('60s')
  await phone.type('请输入验证码', '123456')
  await phone.type('请输入密码', '12345')
  await phone.tap('立即登录')
  await phone.sees('请输入6位以上的密码')
  await phone.type('请输入密码', '123456')
  await phone.tap('立即登录')
  await phone.arrives(USER_CENTRE)
  // A new password doesn't log anybody in by itself, although the page leads on to the user
  // centre.
  expect(store.state.user.accessToken).toBe('')
  expect(phone.world.accounts.all[1].password).toBe('123456')
})

test('one changes to another account of the same number, not to the present one', async () => {
  const phone = await visit('/plugins/set_up/select-login/index', {
    pages: [page(USER_CENTRE)],
    as: 'owner',
    // The owner's number is given to a second account, so there is something to change to.
    world: ({ accounts }) => void (accounts.all[1].mobile = accounts.all[2].mobile),
  })
  await phone.sees(/店长.*当前登录/)
  await phone.tap('店长')
  // The present account asks for no confirmation, since there is nothing to change.
  expect(phone.text()).not.toContain('是否')
  await phone.tap('新来的小南')
  await phone.sees('是否切换账号id为10002')
  phone.refuses('new_integral.switchAccount', '账号已停用')
  await phone.tap('确定')
  await phone.sees('账号已停用')
  expect(store.state.user.info?.nickname).toBe('店长')
  phone.recovers('new_integral.switchAccount')
  // Puts something of the old account into the store, so the end of the test can show that the
  // change clears it.
  store.commit('cart/address', { name: '店长' })
  await phone.tap('新来的小南')
  await phone.tap('确定')
  await phone.arrives(USER_CENTRE)
  await phone.until(() => store.state.user.info?.nickname === '新来的小南')
  expect(store.state.cart.address).toEqual({})
})

test('nobody sees the accounts of a number that is not theirs', async () => {
  // The number in the address belongs to another account than the one logged in, so the list must
  // stay empty.
  const phone = await visit('/plugins/set_up/select-login/index?type=login&phoneNumber=13800000003', { as: 'collector' })
  await phone.sees('暂无数据')
  expect(phone.text()).not.toContain('店长')
})
