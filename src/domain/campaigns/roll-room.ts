import type { Coupon } from '../sales/coupon'

/** How far a room in which prizes are given away has come. Both of the last are ended; only a drawn one has winners. */
export const roomStates = { waiting: 1, running: 2, drawn: 3, over: 4 } as const
export type RoomState = (typeof roomStates)[keyof typeof roomStates]

/** What a room gives away. */
export const awardTypes = { goods: 1, coupons: 2 } as const

/** With coupons: whether everybody takes one at once, or joins and waits for the draw. */
export const openTypes = { take: 1, join: 2 } as const

/** The `join_tips` of a room that is joined with a word. */
export const NEEDS_CODE = 4

export interface GoodsPrize {
  cover_pic: string
  name: string
  cost_price: string
  /** Who has won it. */
  reward: { userInfo: { avatar: string } } | ''
}
export type RoomPrize = GoodsPrize | Coupon
