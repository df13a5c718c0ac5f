import type { Handlers } from '../handler'
import { levels } from '../world/accounts'
import { receiveCoupon } from './coupon'

export const member = {
  receive: receiveCoupon,
  /** A person's level, and the experience that their draws have brought: one point for a yuan. */
  index({ world, me }) {
    const account = me()
    const rank = levels.findIndex(({ name }) => name === account.level)
    const spent = world.lottery.draws.log.filter(({ person }) => person === account).reduce((sum, { paid }) => sum + paid, 0)
    return {
      member_pic_url: `/img/badge/${account.level}.png`,
      user_info: { ep: levels[rank].min_ep + Math.floor(spent / 100) },
      mall_member: levels[rank],
      next_consume_upgrade_member: levels[rank + 1],
    }
  },
} satisfies Handlers<'member'>
