import { rewardNames } from '../../src/domain/campaigns/reward'
import type { World } from '../world/index'
import type { Reward } from '../world/rewards'

/** What a reward is called: a coupon and a prize have names of their own. */
export function rewardName({ coupons, lottery }: World, { kind, id = 0 }: Reward): string {
  if (kind === 'coupon') return coupons.kind(id).name
  return kind === 'goods' ? lottery.boxes.prize(id).name : rewardNames[kind]
}

/** "积分x200、抽赏满减券x1" */
export const rewardsInWords = (world: World, rewards: readonly Reward[]): string =>
  rewards.map((reward) => `${rewardName(world, reward)}x${reward.amount}`).join('、')
