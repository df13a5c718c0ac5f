/** So many pieces of one prize to be shipped. */
export interface PackOrderItem {
  series_id: number
  num: number
  goods_id: number
  kinds_name: string
  series_name: string
  cover_pic: string
  name: string
}

export type PackOrder = readonly PackOrderItem[]

/** What is shipped at one time. */
export const LARGEST_PACK_ORDER = 100

export const piecesIn = (order: PackOrder): number => order.reduce((sum, { num }) => sum + Number(num), 0)

export const ofSeries = (order: PackOrder, seriesId: number): PackOrderItem[] =>
  order.filter(({ series_id }) => Number(series_id) === Number(seriesId))

/** A series stands in the order once, with its latest choice at the end. */
export const withSeries = (order: PackOrder, seriesId: number, items: PackOrder): PackOrderItem[] => [
  ...order.filter(({ series_id }) => Number(series_id) !== Number(seriesId)),
  ...items,
]

/** What is needed to find a prize in the bag. */
export type PackEntry = Pick<PackOrderItem, 'series_id' | 'goods_id' | 'num'>

export const isSamePrize = (one: Omit<PackEntry, 'num'>, other: Omit<PackEntry, 'num'>): boolean =>
  Number(one.series_id) === Number(other.series_id) && Number(one.goods_id) === Number(other.goods_id)

const numOf = (list: readonly PackEntry[], item: PackEntry) => list.find((entry) => isSamePrize(entry, item))?.num ?? 0

/** What remains of an order when only so much is left in the bag. */
export const stillThere = (order: PackOrder, left: readonly PackEntry[]): PackOrderItem[] =>
  order.map((item) => ({ ...item, num: Math.min(item.num, numOf(left, item)) })).filter(({ num }) => num > 0)

/** An order without the prizes of another. */
export const without = (order: PackOrder, shipped: readonly PackEntry[]): PackOrderItem[] =>
  order.filter((item) => !numOf(shipped, item))
