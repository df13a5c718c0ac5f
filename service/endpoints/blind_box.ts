import { couponPages } from '../coupon-records'
import type { Handlers } from '../handler'
import { boxes } from './draws/boxes'
import { bulletComments } from './draws/lists'
import { resultOf } from './draws/orders'

export const blind_box = {
  ...boxes,
  user_coupon: (call) => couponPages(call, [{ cents: call.cents('payTotal'), is: [`series/${call.number('series_id')}`] }]),
  user_info: ({ me }) => ({ use_integral_num: me().integral }),
  infinite_series: (call) => bulletComments(call, ({ id }) => id === call.number('series_id')),
  lottery_result: (call) => resultOf(call, call.world.lottery.orders.byId(call.me(), call.number('id'))),
} satisfies Handlers<'blind_box'>
