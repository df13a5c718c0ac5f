/*
 * Drives small made-up pages through the app layout and checks which prompts come up over a page,
 * in what order, how they are left, and when the tab bar is drawn. A test opens an address through
 * `open`, acts by taps, by the device's page stack or by commits to the store, and then waits for
 * texts to come or go. The imported store is the one the page under test uses, so a commit here
 * shows up on the page, and what the page did can be read back from the state.
 */
import { expect, test } from 'vitest'
import { defineComponent, h, markRaw, resolveComponent } from 'vue'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { phone as device } from '@/kit'
import type { Route } from '@/kit/pages'
import { store } from '@/store'
import { visit, type VisitOptions } from '../../../../tests/visit'

/** A page whose one button needs a login. */
const shop = (path: string): Route => ({
  path,
  meta: {},
  window: {},
  // `markRaw` keeps Vue from wrapping the component definition in a reactive proxy, should the
  // route end up in reactive state.
  load: async () =>
    markRaw(
      defineComponent({
        name: 'shop-page',
        methods: {
          // With a login the tap ends in a toast. Without one it dispatches the action that the
          // tests rely on to bring up the login popup; nothing waits for its result, so a test has
          // to wait for the popup itself.
          buy() {
            if (this.$user.isLogin()) this.$tips.showToast({ title: '已购买' })
            else void this.$store.dispatch('user/accessToken')
          },
        },
        // `resolveComponent` finds the layout among the registered components and works only
        // during render or setup. The path is part of the button's text, so that '/two 购买' proves
        // which page is on top.
        render() {
          return h(resolveComponent('app-layout'), null, { default: () => h('button', { onClick: this.buy }, `${path} 购买`) })
        },
      }),
    ),
})
const REAL_NAME = '/plugins/blind_box/real-name/index'
const shops = ['/one', '/two', REAL_NAME, '/pages/binding/binding', '/plugins/blind_box/bag/bag'].map(shop)
/**
 * The options are spread last, so a test that passes `pages` of its own replaces the shops.
 */
const open = (address: string, options: VisitOptions = {}) => visit(address, { pages: shops, ...options })

test('the login popup belongs to the page that asked for it, and cancelling it changes nothing there', async () => {
  const phone = await open('/one')
  await phone.tap('购买')
  await phone.sees('立即登录')

  // The second page is put on top while the popup of the first is still open. The popup must not
  // follow, yet it must still be there after going back.
  await device.pages.open('/two')
  await phone.sees('/two 购买')
  await phone.misses('立即登录')
  await phone.back()
  await phone.sees('立即登录')

  await phone.tap('取消')
  await phone.misses('立即登录')
  expect(phone.route()).toBe('one')
  expect(phone.asked('user.user_info')).toHaveLength(0)
  await phone.tap('购买')
  await phone.sees('立即登录')
  // With the popup open, going back closes only the popup: the route is still 'one' afterwards.
  await phone.back()
  await phone.misses('立即登录')
  expect(phone.route()).toBe('one')
})

test('who comes back from the login without one is not asked again, until they want something', async () => {
  const phone = await open('/one')
  await phone.tap('购买')
  await phone.tap('立即登录')
  await phone.arrives('/pages/user-center/one-login/index')
  await phone.back()
  await phone.arrives('/one')
  await phone.misses('立即登录')
  await phone.tap('购买')
  await phone.sees('立即登录')
})

test('a page that has nothing to show without a login is left when the popup is cancelled', async () => {
  const phone = await open('/one')
  for (const path of ['/pages/address/address', '/plugins/set_up/select-login/index']) {
    await device.pages.open(path)
    // Cancelling must lead back to '/one', which is also where the next round of the loop starts
    // from.
    await phone.tap('取消')
    await phone.arrives('/one')
    expect(phone.text()).not.toContain('取消')
  }
})

test('a login that the servers no longer know is asked for again; who logs out is left alone', async () => {
  const phone = await open('/one', { as: 'collector' })
  // The user's record has to be there before the login is ended, or the check for null below would
  // prove nothing.
  await phone.until(() => store.state.user.info)
  phone.world.accounts.endLogins(phone.world.accounts.all[0])
  await store.dispatch('user/refresh')
  await phone.sees('立即登录')
  expect(store.state.user.info).toBeNull()

  const late = await open('/one', { storage: { _USER_ACCESS_TOKEN: 'of last month' } })
  await late.sees('立即登录')

  const other = await open('/one', { as: 'collector' })
  await other.until(() => store.state.user.info)
  await store.dispatch('user/logout')
  // That something stays away can't be waited for, so the popup gets 100 ms in which it could have
  // come.
  await new Promise((done) => setTimeout(done, 100))
  expect(other.text()).not.toContain('立即登录')
  expect(store.state.user.showLoginModal).toBe(false)
})

test('the phone prompt comes before the real-name prompt and leads to the binding page, where it is silent', async () => {
  const phone = await open('/one', { as: 'collector', world: ({ accounts }) => void (accounts.all[0].mobile = '') })
  await phone.sees('欢迎来到vexo购!')
  // The real-name prompt is called for while the phone prompt is open. It has to wait until that
  // one has been dealt with, further down.
  store.commit('user/showRealNameModal', true)
  await phone.tap('允许')
  await phone.arrives('/pages/binding/binding')
  // On the binding page neither flag may show its prompt. After going back the phone prompt is
  // there again, and cancelling it makes room for the real-name prompt.
  store.commit('user/showPhoneModal', true)
  await phone.misses('欢迎来到vexo购!')
  expect(phone.text()).not.toContain('账户安全提示')
  await phone.back()
  await phone.tap('取消')

  await phone.sees('账户安全提示')
  await phone.tap('去认证')
  await phone.sees('请先完成实名认证')
  await phone.arrives(REAL_NAME)
  expect(phone.text()).not.toContain('账户安全提示')
  await phone.back()
  await phone.tap('退出登录')
  await phone.tap('确定')
  await phone.misses('账户安全提示')
  expect(store.state.mallConfig.limitUser).toEqual({ is_recharge_true: 1, need_check_appid: [] })
})

test('the real-name prompt is put away until the servers ask again, and comes although the record was lost', async () => {
  const phone = await open('/one', { as: 'newcomer', behaves: { 'user.user_info': 'unreachable' } })
  const ask = () => request({ url: api.goods.detail })
  phone.refuses('goods.detail', '请先实名认证', 3)
  await ask()
  phone.recovers('user.user_info')
  // Both ways out close the prompt and stay on the page. The request at the end of a round calls
  // the prompt up again for the next one. The functions are called without their object, so they
  // must not depend on `this`.
  for (const leave of [phone.back, phone.tapBeside]) {
    await phone.sees('账户安全提示')
    await leave()
    await phone.misses('账户安全提示')
    expect(phone.route()).toBe('one')
    await ask()
  }
})

// A row gives the address, the tab and page settings, and whether the bar shows.
// '/one?user_id=5&gdt_vid=ad' still counts as the tab '/one', while '/one?type=1' does not. The
// bag page has the bar without being a tab.
test.for([
  ['/one', {}, false],
  ['/one?user_id=5&gdt_vid=ad', { tab: '/one' }, true],
  ['/one?type=1', { tab: '/one' }, false],
  ['/one', { tab: '/one', isDiy: true }, false],
  ['/plugins/blind_box/bag/bag?type=XH', { isDiy: true }, true],
  ['/plugins/blind_box/bag/bag?type=card', {}, true],
] as const)('%s with %o shows the tab bar: %s', async ([address, { tab = '', isDiy = false }, shown]: any) => {
  const phone = await open(address, {
    // The first entry is copied, so that just its address differs. Without a tab in the row it
    // points to '/elsewhere', which is none of the pages opened here.
    world: ({ settings }) => void (settings.navbar.navs = [{ ...settings.navbar.navs[0], url: tab || '/elsewhere' }]),
  })
  store.commit('mallConfig/setIsDiy', isDiy)
  await phone.until(() => store.state.mallConfig.navbar.navs.length)
  // Vue draws in a microtask after the state has changed; a timer runs later than that, so the bar
  // has been drawn or taken away by then.
  await new Promise((done) => setTimeout(done))
  expect(Boolean(phone.element.querySelector('.app-tab-bar'))).toBe(shown)
})
