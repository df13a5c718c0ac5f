/*
 * Reports a person's level and experience, and passes on the receiving of coupons.
 */
import type { Handlers } from '../handler'
import { levelOf, levels } from '../world/accounts'
import { receiveCoupon } from './coupon'

export const member = {
  receive: receiveCoupon,
  /** A person's level and experience. */
  index({ me }) {
    const account = me()
    // At the highest rank there is no entry at rank + 1, so the next level is undefined.
    const rank = levelOf(account.purse)
    return {
      member_pic_url: `/img/badge/${account.level}.png`,
      user_info: { ep: Math.floor(account.purse.experience / 100) },
      mall_member: levels[rank],
      next_consume_upgrade_member: levels[rank + 1],
    }
  },
} satisfies Handlers<'member'>
