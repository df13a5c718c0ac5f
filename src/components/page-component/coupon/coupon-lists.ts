/*
 * Adapts an endpoint for purchase coupons to the loader the coupon picker expects. The caller
 * supplies the request; the loader sends it, throws the message of a refusal and picks the usable
 * or unusable half of the answer.
 */
import type { PreparedRequest } from '@/core/asking/prepared'
import { request } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import type { PickableCoupon } from '@/domain/sales/coupon'
import type { LoadCoupons } from './coupon-picker.vue'
import type { CouponOrder } from './sort-bar.vue'

interface CouponChoice {
  coupon_list_can_use: PickableCoupon[]
  coupon_list_cannot_use: PickableCoupon[]
  coupon_list_can_use_count: number | string
  coupon_list_cannot_use_count: number | string
}

/** Loads from an endpoint that lists the coupons for a purchase by page and order. */
export const couponLists =
  (ask: (page: number, order: CouponOrder) => PreparedRequest<CouponChoice>): LoadCoupons =>
  async (usable, page, order) => {
    const { code, msg, data } = await request(ask(page, order))
    if (code !== codes.ok) throw { msg }
    const counts = { usable: Number(data.coupon_list_can_use_count), unusable: Number(data.coupon_list_cannot_use_count) }
    const [rows, count] = usable ? [data.coupon_list_can_use, counts.usable] : [data.coupon_list_cannot_use, counts.unusable]
    // Both counts are returned whichever half is loaded. With 10 rows on page 1 and a count of 13,
    // 10 is less than 13 and more follows; an empty page ends the list whatever the count says.
    return { rows, last: !rows.length || page * rows.length >= count, counts }
  }
