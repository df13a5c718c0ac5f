/*
 * Tests the notice of a coming release with its coupon and its reminder. The component reports
 * changes by events and does not alter its own props, so the tests play the parent and set the new
 * props themselves. What the servers keep is read from the world.
 */
import { expect, test } from 'vitest'
import { h } from 'vue'
import { place } from '../../../../tests/visit'
import NewProduct from './new-product.vue'

const release = {
  fore_id: 17,
  fore_time: '2026-05-09 20:00:00',
  is_coupon: 1,
  coupon_name: '首发券',
  coupon_time: '2026-05-01 10:05:00',
  coupon_num: 12,
  sub_price: '9.90',
  coupon_min_price: '69.00',
  discount_limit: '0',
}

test('the release coupon says what it is worth, until when, and how many are left', async () => {
  const phone = await place(NewProduct, { foreDate: release }, { as: 'collector' })
  await phone.sees('2026-05-09 20:00:00')
  // The deadline for the coupon is the release itself, fore_time. Cents are cut off, so 9.90 shows
  // as 9.
  await phone.sees('领取截止：05-09 20:00 ￥9 首发券 满69可用 剩余12张 领取')
  // With this set, the line tells when the coupon can be had from, coupon_time, instead of until
  // when.
  phone.props.is_coupon_time = true
  await phone.sees('开抢时间：05-01 10:05')
  // -1 stands for a coupon without limit, and a minimum price of 0 for one without a threshold.
  phone.props.foreDate = { ...release, coupon_num: -1, coupon_min_price: 0 }
  await phone.sees('无门槛使用 无限 领取')
  // Type 1 is worth a discount, so coupon_discount is shown and sub_price is not.
  phone.props.foreDate = { ...release, coupon_type: 1, coupon_discount: 8.5, sub_price: '0.00', is_receive: 1 }
  await phone.sees('8.5折 首发券 满69可用 剩余12张 已领取')
  phone.props.foreDate = { ...release, coupon_num: '0' }
  await phone.tap('已领完')
  // A tap on a coupon that has run out is still told to the parent.
  expect(phone.events).toEqual([['npCouponReceive']])
  phone.props.foreDate = { ...release, is_coupon: '' }
  await phone.misses('首发券')
})

test('the reminder is kept by the servers, and only with consent', async () => {
  const phone = await place(NewProduct, { foreDate: release }, { as: 'collector' })
  await phone.tap('开售提醒')
  await phone.tap('拒绝')
  // Refusing consent must not send a request, so the servers never keep a reminder nobody agreed
  // to.
  expect(phone.asked('blind_box.subscribe_state')).toEqual([])
  await phone.tap('开售提醒')
  await phone.tap('允许')
  await phone.sees('订阅成功')
  expect(phone.world.reminders.size).toBe(1)
  // The parent's part: the event only announced the new state, and the next tap cancels because
  // the prop says so.
  phone.props.isSubscribe = 1
  await phone.tap('已订阅')
  await phone.sees('已取消')
  expect(phone.world.reminders.size).toBe(0)
  expect(phone.events).toEqual([
    ['changeIsSubscribe', 1],
    ['changeIsSubscribe', 0],
  ])
})

test('when the series goes on sale meanwhile, nothing keeps covering the page', async () => {
  const page = {
    props: { onSale: Boolean },
    // Stands in for the page around it: as soon as onSale is set, the notice is removed, even in
    // the middle of a request.
    render: ({ onSale }: any) => (onSale ? '去抽赏' : h(NewProduct, { foreDate: release, isSubscribe: 1 })),
  }
  const phone = await place(page, { onSale: false }, { as: 'collector' })
  // Held so that the loading sign is still up when the notice disappears; it has to go with it,
  // without waiting for the answer that is let through last.
  const answer = phone.holds('blind_box.subscribe_state_cancel')
  await phone.tap('已订阅')
  await phone.sees('加载中')
  phone.props.onSale = true
  await phone.sees('去抽赏')
  await phone.misses('加载中')
  answer()
})
