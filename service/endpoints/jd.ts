import { couponPages } from '../coupon-records'
import type { Handlers } from '../handler'

export const jd = {
  user_coupon_jd: (call) => couponPages(call, [{ cents: call.cents('payTotal') }]),
} satisfies Handlers<'jd'>
