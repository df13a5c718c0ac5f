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

/** What one parcel takes. */
export const LARGEST_PARCEL = 100

export const piecesIn = (order: PackOrder): number => order.reduce((sum, { num }) => sum + Number(num), 0)

export const ofSeries = (order: PackOrder, seriesId: number): PackOrderItem[] =>
  order.filter(({ series_id }) => Number(series_id) === Number(seriesId))

/** A series stands in the order once, with its latest choice at the end. */
export const withSeries = (order: PackOrder, seriesId: number, items: PackOrder): PackOrderItem[] => [
  ...order.filter(({ series_id }) => Number(series_id) !== Number(seriesId)),
  ...items,
]

export const isSamePrize = (one: Pick<PackOrderItem, 'series_id' | 'goods_id'>, other: typeof one): boolean =>
  Number(one.series_id) === Number(other.series_id) && Number(one.goods_id) === Number(other.goods_id)

/** What remains of an order when only so much of it is left. */
export const stillThere = (
  order: PackOrder,
  left: readonly Pick<PackOrderItem, 'series_id' | 'goods_id' | 'num'>[],
): PackOrderItem[] =>
  order
    .map((item) => ({ ...item, num: Math.min(item.num, left.find((entry) => isSamePrize(entry, item))?.num ?? 0) }))
    .filter(({ num }) => num > 0)
