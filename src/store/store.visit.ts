/*
 * Checks the store's modules through the store itself, by commits, dispatches and getters. Tests
 * that depend on the device or on answers first call `visit`, which starts the app on a page with
 * the phone, login or storage they ask for. The simpler ones commit straight away and look at the
 * state.
 */
import { expect, test } from 'vitest'
import { phone as device } from '@/kit'
import { store } from '@/store'
import { visit } from '../../tests/visit'

const QUIET = '/pages/web/pay'

test('every part of the app finds its module', () => {
  // Compares the order too, so a module that is added or moved has to be entered here at its
  // place.
  expect(Object.keys(store.state)).toEqual([
    ...['mallConfig', 'user', 'gConfig', 'index', 'orderSubmit', 'pagination', 'loading', 'payment', 'scanCode', 'page'],
    ...['userCenter', 'iPhoneX', 'gift', 'cart', 'share', 'appid', 'open', 'bag', 'phone', 'payNum'],
  ])
})

// The first two are ordinary numbers, counted from 1. The others find no theme, being too low, too
// high or no number, and get the first one.
test.each([
  [2, 'romantic-powder-gift', 'c'],
  [6, 'business-blue-gift', 'h'],
  [0, 'streamer-gold-gift', 'd'],
  [7, 'streamer-gold-gift', 'd'],
  ['text', 'streamer-gold-gift', 'd'],
])('gift theme %s is %s', (number, theme, theme_id) => {
  store.commit('gift/setTheme', number)
  expect(store.state.gift).toMatchObject({ theme, theme_id })
})

// The empty type in the second row is read as 0, so its text is parsed too; type 1 leaves 30
// alone.
test.each([
  [0, '[{"value":"5","num":2}]', [{ value: '5', num: 2 }]],
  ['', '[]', []],
  [0, 'no JSON', []],
  [1, 30, 30],
])('an invitation of type %j brings %j', (new_eward_type, new_reward, reward) => {
  store.commit('share/invite', { share_success: 1, share_data: { new_eward_type, new_reward } })
  expect(store.state.share).toMatchObject({ share_success: 1, inviteData: { new_reward: reward } })
})

test('the phone tells the store how much room it keeps free', async () => {
  await visit(QUIET)
  // A status bar of 44 gives 44 - 40 + 44 + 10 = 58; on Android below, 24 gives 18 and there is no
  // inset at the bottom.
  expect([store.getters['phone/phoneHieght'], store.getters['iPhoneX/getBoolEmpty']]).toEqual(['58px', true])
  await visit(QUIET, { platform: 'android' })
  expect([store.getters['phone/phoneHieght'], store.getters['iPhoneX/getBoolEmpty']]).toEqual(['18px', false])
})

test('the user centre changes only with a whole answer', async () => {
  const layout = { menus: [1] }
  const phone = await visit(QUIET, { as: 'collector' })
  phone.behaves('user.config', { data: { config: { user_center: layout }, user_info: { mobile: '1' } } })
  await store.dispatch('userCenter/data')
  // One answer lacks the layout and the person, the other is a failure. Neither may wipe what the
  // first, whole answer brought.
  for (const behaviour of [{ data: { config: {}, user_info: null } }, { code: 1 }]) {
    phone.behaves('user.config', behaviour)
    await store.dispatch('userCenter/data')
  }
  expect(store.state.userCenter).toEqual({ data: layout, userInfo: { mobile: '1' } })
})

test('display switches outlive the app, and a switch it has never heard of does no harm', async () => {
  await visit(QUIET)
  const switches = store.state.open.featureOpen
  // Spreads the current switches first, since the mutation replaces and stores the whole set.
  await store.dispatch('open/featureOpen', { ...switches, jifen: { ...switches.jifen, isShow: false } })
  const stored = device.storage.get('featureOpen')
  // Only `jifen` is stored properly. The text under `vexo` is no record, so the default takes its
  // place, and the unknown `more` must not disturb the others.
  await visit(QUIET, { storage: { featureOpen: { jifen: stored.jifen, vexo: 'broken', more: stored.jifen } } })
  expect(store.state.open.featureOpen).toMatchObject({ jifen: { isShow: false }, vexo: { isShow: true, name: '自组赏' } })
})
