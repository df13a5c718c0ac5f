import { is, type Flag } from '../flags'

/** One cell of the ring. */
export interface PondPrize {
  id: number | string
  name: string
  image_url: string
  type: Flag
  /** What is left of it today, and with how many the day began. */
  stock: number | string
  origin_stock: number | string
}

/** What prizes are, by the numbers that the servers give them. A blank is none. */
export const prizeKinds = { cash: 1, coupon: 2, points: 3, goods: 4, blank: 5 } as const

export const isBlank = ({ type }: Pick<PondPrize, 'type'>): boolean => is(type, prizeKinds.blank)

export const CELLS = 8
/** Where the cells stand around the button, clockwise from the upper left, in units of 1/750 of the phone's width. */
const places = [
  [18, 36],
  [18, 234],
  [18, 432],
  [198, 432],
  [378, 432],
  [378, 234],
  [378, 36],
  [198, 36],
]

export type RingCell = PondPrize & { topAward: string; leftAward: string }

/** Servers may name a ninth prize, for which there is no place. */
export const ringOf = (list: readonly PondPrize[]): RingCell[] =>
  list
    .slice(0, CELLS)
    .map((prize, place) => ({ ...prize, topAward: `${places[place][0]}rpx`, leftAward: `${places[place][1]}rpx` }))
