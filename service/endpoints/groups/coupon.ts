/*
 * Gives out coupons and shows people their own ones and those that changed hands. The log reads a
 * single list of gifts from either end: the status decides whether the caller is looked for as
 * giver or as receiver, and the nickname shown is that of the other side.
 */
import type { Value } from '../../../src/domain/answers'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { couponRecord, heldDetail, heldFields } from '../../records/coupons'
import type { Gift } from '../../world/sales/coupons'

/** 4: what the person gave away; 5: what they were given. */
const GIVEN = 4

export function receiveCoupon({ world, number, me }: Call<{ coupon_id: Value; fore_id?: Value }>) {
  // The message promises another coupon next month only if this kind comes again for its owner.
  const { kind, owner } = world.coupons.receive(me().id, number('coupon_id'))
  return answer({
    msg: world.coupons.comesAgain(kind, owner) ? '领取成功，下月1日可再领一张' : '领取成功',
    data: { total_count: kind.left },
  })
}

export const coupon = {
  receive: receiveCoupon,
  user_coupon_detail: ({ world, number, me }: Call<{ user_coupon_id: Value }>) => ({
    list: heldDetail(world.coupons.own(me().id, number('user_coupon_id')), world.now()),
  }),
  present_log({ world, number, me }: Call<{ page: Value; status: Value }>) {
    // A missing status counts as 4. Any other number, not just 5, shows the gifts received.
    const given = number('status', GIVEN) === GIVEN
    const mine = me().id
    // A coupon with an order counts as used, and it is expired from the very moment of its end. If
    // the other side's account cannot be found, a fixed text stands in for the nickname.
    const record = ({ id, coupon: held, from, to }: Gift) => {
      const { coupon_min_price, start_time, end_time } = heldFields(held)
      return {
        id,
        coupon_data: { ...couponRecord(held.kind), coupon_min_price },
        is_use: held.order ? 1 : 0,
        isExpired: world.now() < held.end ? 0 : 1,
        start_time,
        end_time,
        nickname: world.accounts.byId(given ? to : from)?.nickname ?? '已注销用户',
      }
    }
    // The filter makes a new array, so reverse does not turn the world's own list round.
    const gifts = world.coupons.gifts.filter((gift) => (given ? gift.from : gift.to) === mine).reverse()
    return { list: pageOf(gifts, number('page', 1)).rows.map(record) }
  },
} satisfies Handlers
