import { awardFace, type Coupon, type CouponFace } from '@/domain/coupon'
import { is, type Flag } from '@/domain/flags'

/** How far a room has come. Both of the last are ended; only a drawn one has winners. */
export const states = { waiting: 1, running: 2, drawn: 3, over: 4 } as const
const GOODS = 1

export interface GoodsPrize {
  cover_pic: string
  name: string
  cost_price: string
  /** Who has won it. */
  reward?: { userInfo?: { avatar?: string } } | ''
}
type CouponPrize = Coupon & { reward?: undefined }

/** A room as a list shows it. */
export interface RollRoom {
  id: number | string
  title: string
  status: number | string
}

export interface PrizeRoom extends RollRoom {
  award_type: Flag
  award: (GoodsPrize | CouponPrize)[]
}

export const isEnded = ({ status }: Pick<RollRoom, 'status'>): boolean => Number(status) >= states.drawn
export const isGoods = ({ award_type }: { award_type: Flag }): boolean => is(award_type, GOODS)

export const stateWord = (status: number | string): string =>
  ({ [states.waiting]: '未开始', [states.running]: '进行中' })[Number(status)] ?? '已结束'

/** A prize that is a coupon, in the words of its card. */
export const couponOf = (prize: GoodsPrize | CouponPrize): CouponFace => awardFace(prize as Coupon)
