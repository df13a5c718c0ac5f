/*
 * Tells the app when a series opens, whether a coupon comes with it and whether the caller wants
 * to be reminded, and sets or removes that reminder. fore_coupon also answers without an account,
 * with is_subscribe at 0; the other two act for call.me().
 */
import type { Value } from '../../../src/domain/answers'
import { localDateTime } from '../../../src/domain/dates'
import type { Call, Handlers } from '../../handler'
import { releaseCoupon } from '../../records/coupons'
import { seriesIn, seriesOf } from './boxes'

/** What a series offers before it is on sale. */
export const releases = {
  fore_coupon(call: Call<{ appid: Value; series_id: Value }>) {
    const { world, account } = call
    const series = seriesIn(call)
    const given = world.coupons.ofRelease(series.id)
    // A coupon that isn't good is treated as if there were none, so both cases give the same
    // answer.
    const coupon = given && world.coupons.isGood(given.id) ? given : undefined
    return {
      fore_id: series.id,
      fore_time: localDateTime(series.opensAt),
      is_subscribe: account && world.reminders.isWanted(account, series) ? 1 : 0,
      template_message: 'series-opens',
      ...(coupon
        ? releaseCoupon(coupon, Boolean(account && world.coupons.hasReceived(account.id, coupon.id)))
        : { is_coupon: '' }),
    }
  },
  subscribe_state: (call: Call<{ fore_id: Value }>) =>
    call.world.reminders.add(call.me(), seriesOf(call, call.number('fore_id'))),
  subscribe_state_cancel: (call: Call<{ fore_id: Value }>) =>
    call.world.reminders.remove(call.me(), seriesOf(call, call.number('fore_id'))),
} satisfies Handlers
