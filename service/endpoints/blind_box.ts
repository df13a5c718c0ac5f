/*
 * Gathers the handlers of the draws into one group and adds four short ones, which come after the
 * spreads and would replace any of the same name.
 */
import { couponPages } from '../coupon-records'
import type { Handlers } from '../handler'
import { boxes } from './draws/boxes'
import { bulletComments } from './draws/lists'
import { favourites } from './draws/favourites'
import { infinite } from './draws/infinite'
import { resultOf } from './draws/orders'
import { queue } from './draws/queue'
import { records } from './draws/records'
import { releases } from './draws/releases'

export const blind_box = {
  ...boxes,
  ...records,
  ...queue,
  ...favourites,
  ...infinite,
  ...releases,
  // The whole total counts as a single line of the series: 30.00 for series 5 becomes 3000 cents
  // of "series/5".
  user_coupon: (call) => couponPages(call, [{ cents: call.cents('payTotal'), is: [`series/${call.number('series_id')}`] }]),
  user_info: ({ me }) => ({ use_integral_num: me().integral }),
  infinite_series: (call) => bulletComments(call, ({ id }) => id === call.number('series_id')),
  lottery_result: (call) => resultOf(call, call.world.lottery.orders.byId(call.me(), call.number('id'))),
} satisfies Handlers<'blind_box'>
