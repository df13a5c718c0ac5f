import { couponPages } from '../coupon-records'
import type { Handlers } from '../handler'

export const blind_box = {
  user_coupon: (call) => couponPages(call, [{ cents: call.cents('payTotal'), is: [`series/${call.number('series_id')}`] }]),
} satisfies Handlers<'blind_box'>
