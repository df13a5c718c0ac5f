import { request } from '@/core/request'
import { codes } from '@/domain/api-response'
import type { LoadCoupons } from './coupon-picker.vue'

/** Loads from an endpoint that lists the coupons for a purchase by page and order. */
export const couponLists =
  (url: string, purchase: () => Record<string, unknown>): LoadCoupons =>
  async (usable, page, order) => {
    const { code, msg, data } = await request({ url, method: 'POST', data: { ...purchase(), page, ...order } })
    if (code !== codes.ok) throw { msg }
    const counts = { usable: Number(data.coupon_list_can_use_count), unusable: Number(data.coupon_list_cannot_use_count) }
    const [rows, count] = usable ? [data.coupon_list_can_use, counts.usable] : [data.coupon_list_cannot_use, counts.unusable]
    return { rows, last: !rows.length || page * rows.length >= count, counts }
  }
