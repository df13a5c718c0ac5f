import { request } from '@/core/asking/request'
import type { Endpoint } from '@/domain/answers'
import { codes } from '@/domain/api-response'
import type { PickableCoupon } from '@/domain/sales/coupon'
import type { LoadCoupons } from './coupon-picker.vue'

interface CouponChoice {
  coupon_list_can_use: PickableCoupon[]
  coupon_list_cannot_use: PickableCoupon[]
  coupon_list_can_use_count: number | string
  coupon_list_cannot_use_count: number | string
}

/** Loads from an endpoint that lists the coupons for a purchase by page and order. */
export const couponLists =
  (url: Endpoint<CouponChoice>, purchase: () => Record<string, unknown>): LoadCoupons =>
  async (usable, page, order) => {
    const { code, msg, data } = await request({ url, method: 'POST', data: { ...purchase(), page, ...order } })
    if (code !== codes.ok) throw { msg }
    const counts = { usable: Number(data.coupon_list_can_use_count), unusable: Number(data.coupon_list_cannot_use_count) }
    const [rows, count] = usable ? [data.coupon_list_can_use, counts.usable] : [data.coupon_list_cannot_use, counts.unusable]
    return { rows, last: !rows.length || page * rows.length >= count, counts }
  }
