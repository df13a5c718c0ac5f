/*
 * Runs login, waiting, logging out and changes of account against a simulated phone and servers.
 * Each test starts with visit, which opens a page and gives the handle for steering answers,
 * tapping and counting requests; the real session, token and user modules do the work in between.
 * Results are read from the shared store, the device storage, the page stack and the alias bound
 * for push messages. Much of that work isn't awaited by its callers, so the tests pause or poll
 * before they look.
 */
import { expect, test, vi } from 'vitest'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { constants, event } from '@/core/event'
import { phone as device } from '@/kit'
import { store } from '@/store'
import { visit } from '../../../tests/visit'
import { finishLogin, logOut, type WayToLogIn } from './session'
import { token } from './token'
import { user } from './user'

/** A page that asks for nothing itself. */
const QUIET = '/pages/web/pay'
/**
 * The marker 'old' tells afterwards whether a login replaced the limits: new or default ones have
 * an empty need_check_appid.
 */
const OLD_LIMITS = { is_recharge_true: 0, need_check_appid: ['old'] }
const DRAW_HOME = '/pages/index/index'
const USER_CENTRE = '/pages/user-center/user-center'

/** Whose messages the phone gets. */
function heardByPush() {
  // The spy lets calls through and only remembers them. The returned function gives the latest
  // alias, '' once nobody is to get messages, and undefined before the first call.
  const bindAlias = vi.spyOn(device.push, 'bindAlias')
  return () => bindAlias.mock.lastCall?.[0]
}

/**
 * finishLogin returns before its requests have been answered; this gives them time to settle.
 */
const pause = () => new Promise((done) => setTimeout(done, 30))

// `heard` has one entry a round: in the first the servers answer, in the second the limits can't
// be fetched. So oneTap, which announces 'withLimits', is [true, false], and miniProgram, which
// announces 'atOnce', is [true, true]. `keepsLimits` marks the ways without default limits, where
// the old ones outlast the failed fetch.
test.each<[WayToLogIn, { heard: boolean[]; keepsLimits?: true; record?: true; isNew?: string; landing?: unknown[] }]>([
  ['oneTap', { heard: [true, false], keepsLimits: true, record: true, isNew: 'newHome.userNew', landing: ['open', DRAW_HOME] }],
  ['oneTapAgain', { heard: [true, false], keepsLimits: true, landing: ['open', DRAW_HOME] }],
  ['wechat', { heard: [false, false], record: true, isNew: 'user.is_new_user', landing: ['relaunch', DRAW_HOME] }],
  ['apple', { heard: [false, false], record: true, isNew: 'newHome.userNew', landing: ['relaunch', USER_CENTRE] }],
  ['miniProgram', { heard: [true, true] }],
])('what follows a login by %s', async (way, { heard, keepsLimits, record, isNew, landing }) => {
  for (const [round, expected] of heard.entries()) {
    const messagesFor = heardByPush()
    const phone = await visit(QUIET)
    // The visit's own limits must be in first, or they could arrive later and overwrite the
    // marker.
    await phone.until(() => store.state.mallConfig.limitUser)
    store.commit('mallConfig/setLimitUser', OLD_LIMITS)
    if (round) phone.behaves('index.new_config', 'unreachable')
    const landed: unknown[] = []
    // Navigation is recorded instead of carried out, so the quiet page stays. The push gives the
    // new length, above 0, hence true as for a page that opened. 'redirect' isn't replaced, as no
    // row here lands that way.
    for (const how of ['open', 'relaunch'] as const)
      vi.spyOn(device.pages, how).mockImplementation(async (url) => landed.push(how, url) > 0)
    let told = ''
    // Keeps the token that a listener can read when it hears of the login; `told` stays empty if
    // nothing is announced.
    void event.on(constants.EVENT_USER_LOGIN).then(() => (told = token.get()))

    const { token: access_token, id } = phone.world.accounts.all[0]
    finishLogin(way, { access_token, user_id: id })
    await pause()
    expect(token.get()).toBe(access_token)
    expect(store.state.user.accessToken).toBe(access_token)
    expect(told).toBe(expected ? access_token : '')
    expect(store.state.mallConfig.need_check_appid).toEqual(round && keepsLimits ? ['old'] : [])
    // The token change first binds '' and finishLogin binds the new id after it; in the other
    // order the person would get no messages.
    expect(messagesFor()).toBe(String(id))
    expect(phone.asked('user.user_info')).toHaveLength(record ? 1 : 0)
    for (const name of ['newHome.userNew', 'user.is_new_user'] as const)
      expect(phone.asked(name)).toHaveLength(name === isNew ? 1 : 0)
    expect(landed).toEqual(landing ?? [])
  }
})

test.each([
  ['newHome.userNew', 'oneTap', 1],
  ['user.is_new_user', 'wechat', 0],
] as const)('a refusal of %s counts as new only where it should', async (endpoint, way, isNew) => {
  // Storage and store both start at 0, so a 1 at the end can only come from the refusal being
  // counted as new.
  const phone = await visit(QUIET, { storage: { is_new_user: 0 } })
  store.commit('cart/is_new_user', 0)
  phone.refuses(endpoint, '稍后再试')
  finishLogin(way, { access_token: 'x', user_id: 1 }, { landing: false })
  await pause()
  expect([store.state.cart.is_new_user, device.storage.get('is_new_user')]).toEqual([isNew, isNew])
})

test('whoever needs a login waits for one, and any login will do', async () => {
  const phone = await visit(QUIET)
  expect(await user.getAccessToken({ cacheOnly: true })).toBe('')
  // With `cacheOnly` a missing token gives '' at once: no prompt is raised and nobody joins the
  // waiting set, so the getter stays undefined.
  expect([store.state.user.showLoginModal, user.getUserInfoResolve]).toEqual([false, undefined])
  const waiting = [user.getAccessToken(), user.getInfo(), user.getInfo()]
  await pause()
  expect(store.state.user.showLoginModal).toBe(true)
  token.set(phone.world.accounts.all[0].token)
  const [accessToken, record, same] = await Promise.all(waiting)
  expect(accessToken).toBe(token.get())
  expect(record).toMatchObject({ nickname: '盲盒收藏家' })
  // Both getInfo calls wait for the token, then share one request through `run.asking`, hence the
  // very same object. The later plain call is served from the store; only `refresh` makes the
  // count 2.
  expect(same).toBe(record)
  await user.getInfo()
  expect(phone.asked('user.user_info')).toHaveLength(1)
  await user.getInfo({ refresh: true })
  expect(phone.asked('user.user_info')).toHaveLength(2)
})

test('a wait ends when the person declines, and with the page that waits', async () => {
  await visit(QUIET)
  // The catches are attached at once, so that no rejection goes unhandled. getInfo waits through
  // getAccessToken and therefore fails with the same reason.
  const declined = [user.getAccessToken(), user.getInfo()].map((wait) => wait.catch((reason) => reason))
  await pause()
  user.getUserInfoReject?.('getUserInfo fail: cancel.')
  expect(await Promise.all(declined)).toEqual(Array(2).fill('getUserInfo fail: cancel.'))

  // A wait belongs to the page on top when it begins, so this page has to be open before the token
  // is asked for. Its unload rejects the wait and empties the set.
  await device.pages.open('/pages/disabled/disabled')
  const left = user.getAccessToken().catch((reason) => reason)
  device.pages.back()
  expect(await left).toBe('page closed')
  expect(user.getUserInfoReject).toBeUndefined()
})

const profile = { detail: { encryptedData: 'e', iv: 'i', rawData: 'r', signature: 's', iscopyuser: '' } }

test('a WeChat profile logs in, tells who invited, and brings the reward', async () => {
  const phone = await visit(QUIET, { storage: { share_user_id: 7, invite_id: 3 } })
  // Someone must be waiting first: without that getUserInfoResolve is undefined, and the optional
  // call below would quietly do nothing.
  const waiting = user.getAccessToken()
  await pause()
  phone.behaves('passport.login', {
    data: {
      access_token: 'new',
      user_id: 5,
      share_success: 1,
      share_data: { new_eward_type: 0, new_reward: '[{"value":"5","num":2}]' },
    },
  })
  // Not awaited, because the login needs the tap on the next line before it can finish.
  void user.getUserInfoResolve?.(profile)
  await phone.tap('允许')
  expect(await waiting).toBe('new')
  expect(phone.asked('passport.login')[0]).toMatchObject({
    share_user_id: 7,
    share_type: '',
    invite_id: 3,
    iscopyuser: 0,
    iv: 'i',
  })
  expect([device.storage.get('share_user_id'), device.storage.get('newcomer_tips')]).toEqual(['', true])
  // The token change commits `share/shareSuccess` as false, so the reward has to reach the store
  // after it to be seen here. `new_reward` came as JSON text and is kept parsed.
  expect(store.state.share).toMatchObject({ share_success: 1, inviteData: { new_reward: [{ value: '5', num: 2 }] } })
})

test.each([
  ['the person refuses', '拒绝', {}, { errMsg: 'login:fail cancel,user refused' }],
  ['the service refuses', '允许', { code: 1, msg: '账号已停用' }, '账号已停用'],
])('a WeChat profile login that fails because %s ends the wait', async (_, choice, answer, reason) => {
  const phone = await visit(QUIET)
  const waiting = user.getAccessToken().catch((failure) => failure)
  await pause()
  phone.behaves('passport.login', answer)
  void user.getUserInfoResolve?.(profile)
  await phone.tap(choice)
  expect(await waiting).toEqual(reason)
  expect(token.get()).toBe('')
})

const ADDRESSES = '/pages/address/address'
const RECORDS = '/plugins/blind_box/lottery/record'

/** The collector's addresses stand below their draw records. */
async function withThingsOfTheirs() {
  const phone = await visit(ADDRESSES, { as: 'collector' })
  await phone.sees('漕溪北路')
  await device.pages.open(RECORDS)
  // Both pages must have shown their contents, or their absence later would prove nothing.
  await phone.sees('抽赏次数')
  return phone
}

test.for<[string, () => unknown]>([
  ['they log out', () => void store.dispatch('user/logout')],
  ['the servers no longer know them', () => store.dispatch('user/refresh')],
  [
    'the phone has emptied its storage',
    () => {
      localStorage.clear()
      return request({ url: api.user.user_info })
    },
  ],
  [
    'they log out in another window',
    () => {
      localStorage.removeItem('vexo:_USER_ACCESS_TOKEN')
      // Browsers send storage events only to other windows, so a change made in this one has to be
      // announced by hand.
      dispatchEvent(new StorageEvent('storage', { key: 'vexo:_USER_ACCESS_TOKEN' }))
    },
  ],
])('nothing of a person is left on any page when %s', async ([, end]) => {
  const messagesFor = heardByPush()
  const phone = await withThingsOfTheirs()
  expect(messagesFor()).toBe('10001')
  phone.world.accounts.endLogins(phone.world.accounts.all[0])
  // The addresses can't be loaded again, so the page below must show its failure; old addresses
  // there would mean that it wasn't built anew.
  phone.behaves('user.address', 'unreachable')
  await end()
  await phone.sees('点击登录后查看')
  expect(phone.element.textContent).not.toMatch(/漕溪北路|抽赏次数/)
  expect(messagesFor()).toBe('')
  device.pages.back()
  await phone.arrives(ADDRESSES)
  await phone.sees('加载失败')
  expect(phone.element.textContent).not.toContain('漕溪北路')
})

test('a window follows a login of somebody else in another one', async () => {
  const messagesFor = heardByPush()
  const phone = await withThingsOfTheirs()
  const { token: access_token } = phone.world.accounts.all[1]
  // Stored values are JSON, so the token is written with its quotes.
  localStorage.setItem('vexo:_USER_ACCESS_TOKEN', JSON.stringify(access_token))
  dispatchEvent(new StorageEvent('storage', { key: 'vexo:_USER_ACCESS_TOKEN' }))
  await phone.back()
  await phone.sees('暂无有效地址信息')
  expect(phone.headersOf('user.address').at(-1)?.get('X-Access-Token')).toBe(access_token)
  // No finishLogin runs in this window: the alias is emptied by the token change and becomes
  // '10002' once the person's record is there.
  await phone.until(() => messagesFor() === '10002')
})

test('what lies over a page goes with the person whose it is', async () => {
  const phone = await withThingsOfTheirs()
  // A hidden preview has 0 rectangles and a missing one gives undefined; both count as gone.
  const preview = () => document.querySelector('.van-image-preview')?.getClientRects().length
  device.files.previewImage([phone.world.accounts.all[0].avatar])
  await phone.until(preview)
  // Kept as a promise, since it settles only when the question closes. Closing by a change of
  // person must count as a no, so that nothing is deleted.
  const question = device.feedback.showModal({ content: '确定删除该地址吗？' })
  await phone.sees('确定删除该地址吗？')
  localStorage.removeItem('vexo:_USER_ACCESS_TOKEN')
  dispatchEvent(new StorageEvent('storage', { key: 'vexo:_USER_ACCESS_TOKEN' }))
  expect((await question).confirm).toBe(false)
  await phone.until(() => !preview())
})

test('logging out forgets the person everywhere; another login knows nothing of them', async () => {
  const phone = await visit(QUIET, { as: 'collector' })
  await store.dispatch('user/info')
  expect(store.state.user.info?.nickname).toBe('盲盒收藏家')
  await store.dispatch('user/logout')
  expect([user.isLogin(), token.get(), store.state.user.info]).toEqual([false, '', null])
  token.set(phone.world.accounts.all[1].token)
  expect((await user.getInfo()).nickname).toBe('新来的小南')
})

test('whoever has gone back while a login or a log-out was under way stays where they are', async () => {
  const phone = await visit(ADDRESSES)
  await device.pages.open(QUIET)
  void user.getAccessToken()
  await device.pages.open('/pages/user-center/one-login/index')
  await phone.back()
  const { token: access_token, id } = phone.world.accounts.all[0]
  finishLogin('oneTap', { access_token, user_id: id })
  await pause()
  // The login was asked for on the quiet page, which is on top again, so `land` finds nothing to
  // go back over and doesn't open the draws. Stack routes have no leading slash, hence the slice.
  expect(phone.stack()).toEqual([ADDRESSES, QUIET].map((path) => path.slice(1)))

  // Holding the limits keeps logOut inside endLogin while the person goes back. Once released, the
  // top page is no longer the one it started on, so it doesn't redirect.
  const release = phone.holds('index.new_config')
  const leaving = logOut(USER_CENTRE)
  await phone.back()
  release()
  await leaving
  expect(phone.stack()).toEqual([ADDRESSES.slice(1)])
  // endLogin doesn't wait for the servers to be told of the ended login, so this polls.
  await phone.until(() => !phone.world.accounts.byToken(access_token))
})
