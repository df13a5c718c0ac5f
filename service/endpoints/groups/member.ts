/*
 * Reports membership: a person's level with what the next ones bring, the log of experience gained
 * or lost, and the table of levels above the first. A rank is an index into both `levels` and
 * `benefits`, so the two lists must stay in step. Experience is kept in hundredths and divided by
 * 100 on its way out.
 */
import type { Value } from '../../../src/domain/answers'
import { inYuan } from '../../../src/domain/money/money'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { directions, movement } from '../../records/purses'
import { levelOf, levels } from '../../world/people/accounts'
import { benefitPicture, benefitText, type Benefit } from '../../world/people/levels'
import { receiveCoupon } from './coupon'

/**
 * When the rank has no gift text, the third rule is empty and joins as nothing, so no blank
 * paragraph appears.
 */
const levelRecord = (rank: number, benefits: readonly Benefit[]) => {
  const { name, min_ep } = levels[rank]
  const gift = benefitText(benefits[rank])
  const rules = [
    `消费1元获得1个经验值，累计${min_ep}个经验值即为${name}会员。`,
    '购买商品的经验值在订单售后期结束后到账。',
    gift && `升级到${name}可获得：${gift}，每人限领一次。`,
  ]
  return {
    name,
    min_ep,
    level: rank,
    bg_pic_url: `/img/level-card/${name}.png`,
    rules: rules.map((line) => line && `<p>${line}</p>`).join(''),
  }
}

export const member = {
  receive: receiveCoupon,
  /** A person's level and experience. */
  index({ world, me }) {
    const account = me()
    const rank = levelOf(account.purse)
    const { benefits, benefitFor } = world.levels
    // `slice` drops the levels up to the person's own, so index 0 stands for `rank + 1`: at rank 2
    // the first entry is level 3. The first `map` swaps levels for benefits, which is why the
    // second fetches the level again by the same offset. At the highest rank `next_list` is empty
    // and the next member is undefined. Experience is rounded down, so 1999 shows as 19.
    return {
      member_pic_url: `/img/badge/${account.level}.png`,
      member_bg_pic_url: `/img/level-card/${account.level}.png`,
      user_info: { ep: Math.floor(account.purse.experience / 100) },
      ep_nickname: '经验值',
      mall_member: levelRecord(rank, benefits),
      next_consume_upgrade_member: levels[rank + 1],
      next_list: levels
        .slice(rank + 1)
        .map((_, index) => benefitFor(account, rank + 1 + index))
        .map((benefit, index) => ({
          ...levels[rank + 1 + index],
          gift: benefitText(benefit),
          cover_pic: benefitPicture(benefit),
        })),
      memberImg: { cardBottom: `/img/level-foot/${account.level}.png` },
      is_recharge: 1,
      balance: inYuan(account.purse.beans),
    }
  },
} satisfies Handlers

export const ep = {
  /** What has brought experience, or taken it back. */
  ep_log({ world, me, number }: Call<{ page: Value; type: Value }>) {
    // A missing type counts as incoming, and a value other than `directions.in` selects the rest.
    // The comparison with 0 binds first, so an entry of exactly 0 would be listed with the
    // outgoing ones.
    const incoming = number('type', directions.in) === directions.in
    const entries = world.books.of(me(), 'experience').filter(({ amount }) => amount > 0 === incoming)
    const { rows, pages } = pageOf(entries, number('page', 1))
    // The sign is dropped because a list holds one direction only. An entry of -250 that leaves
    // 1275 shows an amount of 2.5 and, rounded down, 12 as `old_amount`, which is thus the balance
    // after the movement.
    return {
      list: rows.map((entry) => ({
        ...movement(entry).record,
        amount: Math.abs(entry.amount) / 100,
        old_amount: Math.floor(entry.after / 100),
      })),
      pagination: { page_count: pages },
    }
  },
} satisfies Handlers

/** The levels that bring something, from the first on. */
export const levelList = {
  // The lowest level is skipped, so the index lags one behind the rank and 1 is added back for
  // both the number and the benefit.
  level_ist: ({ world }) =>
    answer({
      data: levels.slice(1).map(({ name }, index) => ({
        name,
        level: index + 1,
        cover_pic: benefitPicture(world.levels.benefits[index + 1]),
      })),
    }),
} satisfies Handlers
