/*
 * Two visits place the picker as a collector, open it through its own `openCoupon` and judge it by
 * the words on screen and the events it emits. One empties the world of usable coupons between two
 * openings, the other lets the first request fail.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../tests/visit'
import PostageCouponPicker from './postage-coupon-picker.vue'

test('a postage coupon is reported by its number, and the next opening asks again', async () => {
  const phone = await place(PostageCouponPicker, {}, { as: 'collector' })
  phone.placed().openCoupon()
  await phone.tap(/包裹免邮券/)
  expect(phone.events).toEqual([['setCouponInfo', expect.any(Number)]])
  await phone.misses('包裹免邮券')

  // With an order on each coupon of this account none is usable, so a list kept from the first
  // opening would still show the old coupon.
  for (const held of phone.world.coupons.of(phone.world.accounts.all[0].id)) held.order = 'M1'
  phone.placed().openCoupon()
  await phone.sees('暂无可使用的免邮券')
  await phone.tap('关闭')
  await phone.misses('暂无可使用的免邮券')
  expect(phone.events).toHaveLength(1)
})

test('coupons that did not come are asked for again, and not taken for none', async () => {
  const phone = await place(PostageCouponPicker, {}, { as: 'collector' })
  phone.behaves('disassemble_cards.postageCoupon', 'unreachable', 1)
  phone.placed().openCoupon()
  await phone.tap('加载失败，点击重试')
  await phone.sees(/包裹免邮券/)
  expect(phone.text()).not.toMatch(/加载中|暂无/)
})
