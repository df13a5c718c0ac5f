/** What campaigns give, in the words of the whole app. Each has a picture, "reward/points.png" and so on. */
export const rewardNames = {
  points: '积分',
  beans: '岚豆',
  cash: '红包',
  coins: 'Vexo币',
  experience: '经验值',
  coupon: '优惠券',
  prop: '道具卡',
  /** Of the nine-grid lottery. */
  draw: '抽奖次数',
  goods: '商品',
  playCard: 'vexo玩卡',
  vipCard: 'VIP卡',
  /** Of points into balance. */
  conversion: '转换次数',
  happyBeans: '欢乐豆',
} as const

export type RewardKind = keyof typeof rewardNames

/** The kinds by the numbers that a campaign gives them. */
export type RewardTable = readonly RewardKind[]

/** Of tasks, wherever they stand. */
export const taskRewards: RewardTable = [
  'points',
  'beans',
  'coupon',
  'experience',
  'draw',
  'prop',
  'goods',
  'playCard',
  'vipCard',
  'happyBeans',
]

/** Of the days of a check-in campaign. */
export const checkInRewards: RewardTable = [
  'points',
  'beans',
  'coupon',
  'experience',
  'coupon',
  'prop',
  'goods',
  'playCard',
  'vipCard',
  'conversion',
  'happyBeans',
]

/** Of its tasks, which give draws in place of a second kind of coupon. */
export const checkInTaskRewards: RewardTable = checkInRewards.map((kind, number) => (number === 4 ? 'draw' : kind))

/** Of the prizes that are drawn among those who have spent something, from 1 on. */
export const turnoverRewards: RewardTable = ['points', 'beans', 'coupon', 'goods', 'playCard', 'vipCard', 'happyBeans']
