import { turnoverRewards, type RewardKind } from '@/domain/campaigns/reward'

/** Somebody's place by what they spent on a day. */
export interface TurnoverRankRow {
  user_id: number | string
  rank: number | string
  avatar: string
  nickname: string
  payTotal: string
}

/** The same for the person who looks; empty without a place. */
export interface TurnoverMyRank {
  avatar?: string
  rank?: number | string
  pay_total?: number | string
}

export interface TurnoverRule {
  id: number | string
  no: number | string
  start_total: number | string
  end_total: number | string
  /** What the prize is, from 1 on. */
  type: number | string
  /** So many people are drawn. */
  send_num: number | string
  type_value: number | string
  num: number | string
}

/** What a prize reads like: how much of it, the words after that, and what it is on a line of its own. */
interface RewardLine {
  amount: number | string
  words: string
  below?: number | string
}

const lines: Partial<Record<RewardKind, (rule: TurnoverRule) => RewardLine>> = {
  points: ({ type_value }) => ({ amount: type_value, words: '积分' }),
  beans: ({ type_value }) => ({ amount: type_value, words: '岚豆' }),
  coupon: ({ num, type_value }) => ({ amount: num, words: '张', below: type_value }),
  goods: ({ num, type_value }) => ({ amount: num, words: '个', below: type_value }),
  playCard: ({ type_value }) => ({ amount: type_value, words: '张vexo玩卡' }),
  vipCard: ({ num, type_value }) => ({ amount: num, words: '张会员卡ID:', below: type_value }),
  happyBeans: ({ type_value }) => ({ amount: type_value, words: '个欢乐豆' }),
}

export const rewardLine = (rule: TurnoverRule): RewardLine =>
  lines[turnoverRewards[Number(rule.type) - 1]]?.(rule) ?? { amount: rule.type_value, words: '' }
