/*
 * Runs the coupon picker in its three settings: draws, partner goods and one merchant of an order.
 * The first two are judged by their requests and events, the last also by the order form in the
 * store, where the choice is written. The store is imported directly and is shared by the tests,
 * so those for a merchant set the form anew before mounting.
 */
import { describe, expect, test } from 'vitest'
import type { PickableCoupon } from '@/domain/sales/coupon'
import type { MerchantForm } from '@/domain/sales/order-form'
import { store } from '@/store'
import { place } from '../../../../tests/visit'
import DrawCouponPick from './draw-coupon-pick.vue'
import MerchantCouponPick from './merchant-coupon-pick.vue'
import PartnerCouponPick from './partner-coupon-pick.vue'

const draws = { series_id: 1, originalAmount: '118.00', payCount: 2, buyType: 1 }

/**
 * Reduces each event to the names of the coupons ticked at that moment, so a series of taps reads
 * as a list of choices.
 */
const ticked = (events: unknown[][]) =>
  events.map(([, coupons]) =>
    (coupons as PickableCoupon[]).filter(({ checked }) => checked).map(({ coupon_data }) => coupon_data?.name),
  )

describe('the coupons for draws', () => {
  test('are asked for by series, amount and count, and split by whether they can be used', async () => {
    const phone = await place(DrawCouponPick, draws, { as: 'collector' })
    await phone.sees('可用优惠券(13) 不可用优惠券(4)')
    // The whole list of requests is compared, so opening the picker must ask exactly once, newest
    // order settings included.
    expect(phone.asked('blind_box.user_coupon')).toEqual([
      { series_id: 1, payTotal: '118.00', payCount: 2, type: 1, page: 1, sort_type: 'created_at', sort: '1' },
    ])
    // The anchor matters: 可用优惠券 is also part of 不可用优惠券, so without it a pattern could match the
    // wrong tab.
    await phone.tap(/^不可用/)
    await phone.sees('满999元可用')
    await phone.misses('新人见面礼')
  })

  test('let one be ticked, and tell every change', async () => {
    const phone = await place(DrawCouponPick, draws, { as: 'collector' })
    await phone.tap(/抽赏满减券/)
    await phone.tap(/抽赏折扣券/)
    await phone.tap(/抽赏折扣券/)
    // At most one coupon is ticked: the second tap moves the tick and the third, on the same
    // coupon, removes it.
    expect(ticked(phone.events)).toEqual([['抽赏满减券'], ['抽赏折扣券'], []])
  })

  test('have one order for both tabs, which a second tap turns', async () => {
    const phone = await place(DrawCouponPick, draws, { as: 'collector' })
    await phone.tap('优惠券金额')
    await phone.tap('优惠券金额')
    await phone.tap(/^不可用/)
    await phone.sees('满999元可用')
    await phone.tap(/^可用/)
    const orders = () => phone.asked('blind_box.user_coupon').map(({ sort_type, sort }) => `${sort_type} ${sort}`)
    await phone.until(() => orders().length === 5)
    // The first request comes from opening, the next two from the taps on the amount, of which the
    // second turns the order. Each change of tab then asks again and keeps sub_price -1.
    expect(orders()).toEqual(['created_at 1', 'sub_price 1', 'sub_price -1', 'sub_price -1', 'sub_price -1'])
  })

  test('come page by page, and a page that failed can be asked for again', async () => {
    const phone = await place(DrawCouponPick, draws, { as: 'collector' })
    await phone.sees('可用优惠券(13)')
    // Set once the first page is there, so the failure hits the second. The 10 rows already loaded
    // must stay, and the retry brings the remaining 3.
    phone.behaves('blind_box.user_coupon', 'unreachable', 1)
    const rows = () => phone.element.querySelectorAll('.coupon-card').length
    const toTheEnd = () => phone.element.querySelector('.coupon-picker__scroller')?.scrollTo(0, 99_999)
    toTheEnd()
    await phone.sees('加载失败，点击重试')
    expect(rows()).toBe(10)
    ;(phone.element.querySelector('.van-list__error-text') as HTMLElement).click()
    await phone.until(() => rows() === 13)
  })

  test('say so when there are none', async () => {
    const phone = await place(DrawCouponPick, { ...draws, originalAmount: 0 }, { as: 'newcomer' })
    await phone.sees('暂无可用优惠券')
  })
})

test('the checkouts for partner goods open the same list as a sheet', async () => {
  const phone = await place(PartnerCouponPick, { paytotal: '199' }, { as: 'collector' })
  await phone.tap(/抽赏满减券/)
  expect(phone.asked('jd.user_coupon_jd')[0]).toMatchObject({ payTotal: '199', payCount: 1, page: 1 })
  await phone.tap('关闭')
  // Ticking a coupon reports `change` but leaves the sheet open; closing it is a separate event.
  expect(phone.events.map(([name]) => name)).toEqual(['change', 'closeCoupon'])
})

describe('the coupons for a merchant of an order', () => {
  const merchant = (...goods_list: MerchantForm['goods_list']): MerchantForm => ({
    mch_id: 0,
    address_id: '',
    store_id: 0,
    user_coupon_id: 0,
    goods_list,
  })
  // The number of pieces is what sets the two merchants apart: the picker below belongs to the one
  // with 99.
  const pieces = (num: number) => ({ id: 5002, attr: [], num, goods_attr_id: 5002000 })
  /** The picker on a page whose order form has these merchants. */
  const pickFor = (...list: MerchantForm[]) => ({
    ...MerchantCouponPick,
    // Fills the store before the picker is created, so the merchant it looks up by index exists
    // from the start.
    beforeCreate: () => store.commit('orderSubmit/mutSetFormData', { address_id: '', list }),
  })

  test('go into that part of the order form', async () => {
    const phone = await place(pickFor(merchant(pieces(1)), merchant(pieces(99))), { mchIndex: 1 }, { as: 'collector' })
    const chosen = () => store.state.orderSubmit.formData.list.map(({ user_coupon_id }) => user_coupon_id)
    await phone.tap(/端盒大额券/)
    // Only the entry at `mchIndex` 1 changes; the first merchant keeps 0, which stands for no
    // coupon.
    expect(chosen()).toEqual([0, expect.any(Number)])
    await phone.tap(/端盒大额券/)
    expect(chosen()).toEqual([0, 0])
    // Whether there are coupons is reported once after loading, while both ticking and unticking
    // report `change`.
    expect(phone.events).toEqual([['update:noCoupons', false], ['change'], ['change']])
  })

  test('are reported as missing to the page and the store', async () => {
    const phone = await place(pickFor(merchant()), {}, { as: 'newcomer' })
    await phone.sees('可用优惠券(0)')
    await phone.sees('暂无可用优惠券')
    expect(phone.events).toEqual([['update:noCoupons', true]])
    // The getter holds one entry for each merchant, here a single one, so the page can ask the
    // store as well as listen to the event.
    expect(store.getters['orderSubmit/getMchNoCouponStatusList']).toEqual([true])
  })
})
