/*
 * Visits the whole app on a simulated phone and checks what it does around its pages: network
 * notices, settings that are asked for again, forced updates, launch and foreground events,
 * returns from outside payments, and dialogs. Most tests prepare the surroundings first, by spies
 * or by how endpoints behave, because the app reads them while it starts. They then send a browser
 * event or tap, and read the screen, the store, the page stack or the requests that were made.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { phone as device } from '@/kit'
import type { ModalOptions } from '@/kit/feedback'
import type { Route } from '@/kit/pages'
import { store } from '@/store'
import { visit } from '../tests/visit'

/**
 * Stands in wherever the test is about the app and any page will do.
 */
const QUIET = '/pages/web/pay'
const OFFLINE = '请检查网络~'

/**
 * A bare page that shows its own path. Its data become fields of the page, which is how
 * isPayStatus can be read from it later.
 */
const page = (path: string, data: object = {}): Route => ({
  path,
  meta: {},
  window: {},
  load: async () => ({ data: () => data, render: () => h('p', path) }),
})

test('without a network the app says so, at the start and whenever the network goes', async () => {
  // The browser's events carry no state of their own, so flag and event are changed together, the
  // flag first. At the start there is no event at all, and the flag alone has to be enough.
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  const phone = await visit(QUIET)
  await phone.sees(OFFLINE)
  // The notice from the start is put away, so that the one at the end can only come from the
  // second loss.
  device.feedback.hideToast()
  online.mockReturnValue(true)
  dispatchEvent(new Event('online'))
  await phone.misses(OFFLINE)
  online.mockReturnValue(false)
  dispatchEvent(new Event('offline'))
  await phone.sees(OFFLINE)
})

test.each([
  ['with the network', () => void dispatchEvent(new Event('online'))],
  ['by themselves', () => {}],
])('settings that were lost at the first start come %s', async (_, happen) => {
  const phone = await visit('/pages/comments/comments?goods_id=1', {
    behaves: { 'new_integral.config': 'unreachable', 'order.appraise': 'unreachable' },
  })
  await phone.sees('加载失败')
  // Only the settings recover; 'order.appraise' stays unreachable. In the second case nothing
  // happens from outside, so the app has to ask again of its own accord.
  phone.recovers('new_integral.config')
  happen()
  await phone.until(() => store.state.mallConfig.navbar.navs.length)
})

test('an iPhone with an old version has to update; others go on', async () => {
  const newer = { 'new_integral.version': { data: { version: '5.2.0' } } }
  const phone = await visit(QUIET, { behaves: newer })
  await phone.sees('当前App有版本更新')
  // The back key must not get anybody past the update.
  await phone.back()
  await phone.sees('当前App有版本更新')
  await phone.tap('确定')
  await phone.sees('打开 App Store')
  await phone.tap('完成')
  await phone.until(() => phone.element.querySelector('.desktop'))
  expect(phone.element.querySelector('.phone-screen')).toBeNull()

  const android = await visit(QUIET, { behaves: newer, platform: 'android' })
  const current = await visit(QUIET)
  for (const other of [android, current]) {
    // Text that is missing proves something only once the app has got past its start, so a request
    // from there is awaited first.
    await other.until(() => other.asked('question.monthlyAutoSend').length)
    expect(other.text()).not.toContain('版本更新')
  }
})

test('coming to the front again the app asks for what may have changed', async () => {
  const phone = await visit(QUIET)
  const asked = () => [phone.asked('new_recharge.get_api_version').length, phone.asked('question.monthlyAutoSend').length]
  // Both must stand at exactly one before the event, or the second round couldn't be told from a
  // late first one.
  await phone.until(() => asked().every((times) => times === 1))
  expect(device.storage.get('api_version')).toBe('2')
  document.dispatchEvent(new Event('visibilitychange'))
  await phone.until(() => asked().every((times) => times === 2))
  // The general settings are not among what is asked for again.
  expect(phone.asked('index.new_config')).toHaveLength(1)
})

test.each([
  ['', ''],
  ['15', '15'],
])('the launch query names the inviter %j', async (user_id, expected) => {
  // Has to be in place before the visit, since the app takes the inviter and the scene from the
  // launch.
  vi.spyOn(device.device, 'launch').mockReturnValue({ scene: 1045, query: { user_id } })
  const phone = await visit(QUIET)
  expect(store.state.user.tempParentId).toBe(expected)
  expect(phone.page().$appScene).toBe(1045)
})

const CARDS = '/plugins/benefitCenter/cardsPay/cardsPay'
const BALANCE = '/pages/balance/balance'
/**
 * The way to a payment, from the bottom up. Only the card page has an isPayStatus, so on other
 * pages it reads as undefined.
 */
const stack = [page('/shop'), page(CARDS, { isPayStatus: '' }), page('/between'), page('/pay', { pay_key: 'third_pay' })]

// After each name come the query, the reported status, the pages that are left and the isPayStatus
// of the top one. A member card leads back to its page, dropping the two above it, and anything
// but success makes it 'ask'. A paid balance replaces only the payment page; without any word the
// stack stays as it is.
test.each<[string, object, string | undefined, string[], unknown]>([
  ['paid for a member card', { fromType: 'cardsPay' }, 'success', ['/shop', CARDS], 1],
  ['not paid for a member card', { fromType: 'cardsPay' }, 'fail', ['/shop', CARDS], 'ask'],
  ['no word about a member card', { fromType: 'cardsPay' }, undefined, ['/shop', CARDS], 'ask'],
  ['paid for the balance', {}, 'success', ['/shop', CARDS, '/between', BALANCE], undefined],
  ['no word at all', {}, undefined, ['/shop', CARDS, '/between', '/pay'], undefined],
])('back from an outside payment: %s', async (_, query, status, left, outcome) => {
  // The spy lets the call through and keeps the listener that the app registers during the visit,
  // so the test can call it as the device would.
  const onForeground = vi.spyOn(device.device, 'onForeground')
  const phone = await visit('/shop', { pages: [...stack, page(BALANCE)] })
  const comeBack = onForeground.mock.calls[0][0]
  // The visit has already opened the first page.
  for (const next of stack.slice(1)) await device.pages.open(next.path)
  comeBack({ query: { ...query }, referrerInfo: status ? { extraData: { status } } : undefined })
  expect(phone.stack()).toEqual(left.map((path) => path.slice(1)))
  expect(phone.page()?.isPayStatus).toBe(outcome)
})

/**
 * Gives back a list that is empty until the dialog is answered. Comparing the whole list also
 * shows that the answer came only once.
 */
const ask = (options: ModalOptions) => {
  const heard: unknown[] = []
  void device.feedback.showModal({ ...options, success: (result) => heard.push(result) })
  return heard
}

// The shape of the answer depends on the platform: Android gives only the chosen key, with the
// number 1, but both keys as booleans when there is no cancel button.
test.each([
  ['ios', { title: '删除吗', confirmText: '确认' }, ['取消', '确认'], '确认', { confirm: true, cancel: false }],
  ['android', { title: '删除吗', confirmText: '确认' }, ['取消', '确认'], '确认', { confirm: 1 }],
  ['android', { title: '删除吗' }, ['取消', '确定'], '取消', { cancel: 1 }],
  ['android', { title: '提示', showCancel: false, confirmText: '收到' }, ['收到'], '收到', { confirm: true, cancel: false }],
] as const)('a dialog on %s: %j', async (platform, options, buttons, tapped, result) => {
  const phone = await visit(QUIET, { platform })
  const heard = ask(options)
  await phone.sees(options.title)
  const shown = [...phone.element.querySelectorAll<HTMLElement>('.dialog footer button')]
  // Sorted by where they stand on the screen, because the order in the document need not be the
  // order that is seen.
  const fromLeft = shown.sort((one, other) => one.getBoundingClientRect().x - other.getBoundingClientRect().x)
  expect(fromLeft.map((button) => button.innerText)).toEqual(buttons)
  await phone.tap(tapped)
  expect(heard).toEqual([result])
})

test('leaving an Android dialog by the back key is a cancel, and typed text arrives', async () => {
  const phone = await visit(QUIET, { platform: 'android' })
  const left = ask({ title: '备注', editable: true, placeholderText: '写点什么' })
  await phone.sees('备注')
  await phone.back()
  const typed = ask({ title: '备注', editable: true, placeholderText: '写点什么' })
  await phone.type('写点什么', '小心轻放')
  await phone.tap('确定')
  expect([left, typed]).toEqual([[{ cancel: 1, content: '' }], [{ confirm: 1, content: '小心轻放' }]])
})

// The spies sit on objects that all tests share, such as navigator and the device, and would
// otherwise reach into the next test.
afterEach(() => vi.restoreAllMocks())
