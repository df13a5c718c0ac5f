import { awardTypes, roomStates, type RoomPrize } from '@/domain/campaigns/roll-room'
import { is, type Flag } from '@/domain/flags'
import { awardFace, type Coupon, type CouponFace } from '@/domain/sales/coupon'

/** A room as a list shows it. */
export interface RollRoom {
  id: number | string
  title: string
  status: number | string
}

export interface PrizeRoom extends RollRoom {
  award_type: Flag
  award: RoomPrize[]
}

export const isEnded = ({ status }: Pick<RollRoom, 'status'>): boolean => Number(status) >= roomStates.drawn
export const isGoods = ({ award_type }: { award_type: Flag }): boolean => is(award_type, awardTypes.goods)

export const stateWord = (status: number | string): string =>
  ({ [roomStates.waiting]: '未开始', [roomStates.running]: '进行中' })[Number(status)] ?? '已结束'

/** A prize that is a coupon, in the words of its card. */
export const couponOf = (prize: RoomPrize): CouponFace => awardFace(prize as Coupon)
