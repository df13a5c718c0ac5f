/*
 * Places the jump button alone on a page, taps it and checks where each kind of jump ends: a page
 * with its query, a call, the administration, a mini program or a cleared cache. The props choose
 * the kind and the address; the result is read from the page stack, the screen, the storage or the
 * store.
 */
import { expect, test } from 'vitest'
import { phone as phones } from '@/kit'
import { place, type VisitOptions } from '../../../tests/visit'
import AppJumpButton from './app-jump-button.vue'

const link = (props: Record<string, unknown>, options: VisitOptions = {}) =>
  place(AppJumpButton, props, { slot: () => '去看看', ...options })

const web = '/pages/web/web'

// Pairs replace the old query entirely: x=1 with id 5 leaves only id, as the string '5'. In the
// last case %2526 must be decoded once, to %26; a second time would make it & and split the
// address differently.
test.each([
  ['the pairs take the place of the address’s own query', { url: `${web}?x=1`, params: [{ key: 'id', value: 5 }] }, { id: '5' }],
  ['two quotes mean no pairs', { url: `${web}?x=1`, params: '""' }, { x: '1' }],
  [
    'a web address survives its own query',
    { open_type: 'web', url: web, params: [{ key: 'link', value: 'https://a.example/?a=1&b=2' }] },
    { url: 'https://a.example/?a=1&b=2' },
  ],
  [
    'a web address that was stored encoded is the same one',
    { open_type: 'web', url: web, params: [{ key: 'link', value: encodeURIComponent('https://a.example/?a=1&b=2%263') }] },
    { url: 'https://a.example/?a=1&b=2%263' },
  ],
])('%s', async (_, props, query) => {
  const phone = await link(props)
  await phone.tap('去看看')
  await phone.arrives(web)
  expect(phones.pages.stack().at(-1)?.options).toEqual(query)
})

// Each case offers a lower-ranking number as well, so the order is pairs, then number, then
// address.
test.each([
  ['the only pair', { params: [{ key: 'tel', value: '400-1' }], number: '400-2' }, '呼叫 400-1'],
  ['the number', { number: '400-2', url: '/x?tel=400-3' }, '呼叫 400-2'],
  ['the address', { url: '/x?tel=400-3' }, '呼叫 400-3'],
])('a call goes to %s', async (_, props, said) => {
  const phone = await link({ open_type: 'tel', ...props })
  await phone.tap('去看看')
  await phone.sees(said)
})

test('only administrators reach the administration', async () => {
  for (const [as, route] of [
    ['collector', 'stage'],
    ['owner', 'pages/web/web'],
  ] as const) {
    const phone = await link({ open_type: 'app_admin', url: web }, { as })
    // The person's details are loaded before the tap, so that the button can judge by them.
    await phone.page().$store.dispatch('user/info')
    await phone.tap('去看看')
    // For the collector nothing should happen, and that can't be awaited by a condition; a short
    // wait gives a wrong jump time to show.
    await new Promise((done) => setTimeout(done, 100))
    expect(phone.route()).toBe(route)
  }
})

test('a partner’s plugin opens as a mini program', async () => {
  const phone = await link({ url: 'plugin-private://wx1/pages/a', jump_id: 'gh_1' })
  await phone.tap('去看看')
  await phone.sees(/gh_1.*plugin-private/)
})

test('clearing the cache empties the storage and keeps the login and what was begun', async () => {
  const deeds = [{ endpoint: 'order.pay', attempt: `${Date.now()}-1`, order_no: 'N1', user_id: 10_001 }]
  const phone = await link({ open_type: 'clear_cache' }, { as: 'collector', storage: { modeAgain: true, deeds } })
  const { $storage, $store, $user } = phone.page()
  // Changed from what a fresh start gives, so that the true at the end shows that this state was
  // reset too.
  $store.state.open.featureOpen.jifen.isShow = false
  await phone.tap('去看看')
  await phone.tap('取消')
  expect($storage.getStorageSync('modeAgain')).toBe(true)

  await phone.tap('去看看')
  await phone.tap('确认')
  await phone.sees('清理完成')
  // A key that is gone reads as an empty string, which is why the token below is compared with
  // one.
  expect($storage.getStorageSync('modeAgain')).toBe('')
  expect($storage.getStorageSync('deeds')).toEqual(deeds)
  expect($user.isLogin()).toBe(true)
  expect($storage.getStorageSync('_USER_ACCESS_TOKEN')).not.toBe('')
  expect($store.state.open.featureOpen.jifen.isShow).toBe(true)
})
