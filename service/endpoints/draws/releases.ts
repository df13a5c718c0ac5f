import { localDateTime } from '../../../src/domain/dates'
import { releaseCoupon } from '../../records/coupons'
import type { Call, Handlers } from '../../handler'
import { seriesIn } from './boxes'

const reminderOf = (call: Call) => `${call.me().id}/${seriesIn(call, 'fore_id').id}`

/** What a series offers before it is on sale. */
export const releases = {
  fore_coupon(call) {
    const { world, account } = call
    const series = seriesIn(call)
    const coupon = world.coupons.kinds.find(({ release }) => release?.series === series.id)
    return {
      fore_id: series.id,
      fore_time: localDateTime(series.opensAt),
      is_subscribe: account && world.reminders.has(`${account.id}/${series.id}`) ? 1 : 0,
      template_message: 'series-opens',
      ...(coupon ? releaseCoupon(coupon) : { is_coupon: '' }),
    }
  },
  subscribe_state: (call) => void call.world.reminders.add(reminderOf(call)),
  subscribe_state_cancel: (call) => void call.world.reminders.delete(reminderOf(call)),
} satisfies Handlers<'blind_box'>
