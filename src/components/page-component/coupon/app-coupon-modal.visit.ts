/*
 * Follows the window that tells people which coupons or points they were given. It opens from the
 * `page.coupon` state of the store, filled either by refreshing the user or directly through
 * `page/actionSetCoupon`. The tests check that it comes once, where its button leads and that it
 * waits for other dialogs.
 */
import { expect, test } from 'vitest'
import { inform } from '@/core/dialogs'
import { emptyPage, visit } from '../../../../tests/visit'

const NUMBER = '13900000099'

test('somebody new is told once what they got, and may go and use it', async () => {
  const phone = await visit('', {
    world: ({ accounts }) => void accounts.register({ nickname: '新朋友', mobile: NUMBER, welcome: [2] }),
    as: 'collector',
    pages: [emptyPage('/pages/index/index')],
  })
  const { token } = phone.world.accounts.ofMobile(NUMBER)[0]
  // One loss of the user's data must not cost the newcomer the window.
  phone.behaves('user.user_info', 'lost', 1)
  phone.page().$user.loginByToken(token)
  await phone.page().$store.dispatch('user/refresh')
  await phone.sees(/新人见面礼.*优惠券已发放到账户，请到我的优惠券查看/)
  await phone.tap('去使用')
  await phone.misses('新人见面礼')
  await phone.arrives('/pages/index/index')
  await phone.back()

  await phone.page().$store.dispatch('user/refresh')
  // The gift was already told, so another refresh must leave the list empty.
  expect(phone.page().$store.state.page.coupon.list).toEqual([])
  // `share_type` 2 picks the wording for points in place of the one for coupons.
  phone.page().$store.dispatch('page/actionSetCoupon', { list: [{ name: '100积分', share_type: 2 }], type: 'award' })
  await phone.sees('100积分 积分已发放到账户，请到我的积分查看')
})

test('who is where coupons are used stays there', async () => {
  const phone = await visit('/pages/index/index', { as: 'collector' })
  phone.page().$store.dispatch('page/actionSetCoupon', { list: [{ name: '首单礼', share_type: 4 }], type: 'award' })
  await phone.tap('去使用')
  await phone.misses('首单礼')
  // The button leads to the page already open, so nothing may be stacked on it.
  expect(phone.page().$pages.stack()).toHaveLength(1)
})

test('what somebody got waits until they have read what the phone tells them', async () => {
  const phone = await visit('/pages/index/index', { as: 'collector' })
  // Not awaited, because the notice has to stay open while the coupon arrives.
  void inform('领取成功')
  phone.page().$store.dispatch('page/actionSetCoupon', { list: [{ name: '首单礼', share_type: 4 }], type: 'award' })
  await phone.sees('领取成功')
  expect(phone.text()).not.toContain('首单礼')
  await phone.tap('确定')
  await phone.sees('首单礼')
})
