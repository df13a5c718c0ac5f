import { linkTo } from '../../kit/query'
import { dayStart, HOUR, MINUTE } from '../dates'
import type { Flag } from '../flags'
import { inYuan, toCents } from '../money/money'
import { paramsText } from '../params'
import type { Coupon } from '../sales/coupon'

type Amount = number | string

/** A coupon that is offered for points or for 岚豆. */
export interface PointsCoupon {
  id: number | string
  coupon: Coupon
  integral_num: Amount
  price: Amount
  not_get_num: Flag
  /** Of a daily one: whether today's round is open, and a date with its time of the day. */
  open_status?: Flag
  start_time?: string
}

export interface PointsPropCard {
  id: number | string
  prop_id: number | string
  name: string
  integral_num: Amount
  price: Amount
}

/** A goods of which there are only so many pieces a day. */
export interface LimitedExchangeGoods {
  id: number | string
  goods_pic: string
  goods_name: string
  integral: Amount
  left_stock: Flag
}

/** A goods for points, and perhaps some money. */
export interface PointsGoods {
  id: number | string
  name: string
  cover_pic: string
  integralMallGoods: { integral_num: Amount }
  price: Amount
  original_price: Amount
  goods_stock: Amount
  buy_goods_auth: number | boolean
  goodsWarehouse: { video_url: string } | null
}

/** The same counter takes points or 岚豆. */
export type PointsPurse = 'points' | 'beans'

export const payTypes: Record<PointsPurse, number> = { beans: 1, points: 2 }

export const priceIn = (purse: PointsPurse, { integral_num, price }: { integral_num: Amount; price: Amount }): string =>
  purse === 'beans' ? `${price}岚豆` : `${integral_num}积分`

/** "580积分", or "580积分+￥12.90". */
export const pointsPrice = ({ integralMallGoods, price }: Pick<PointsGoods, 'integralMallGoods' | 'price'>, unit = ''): string =>
  `${integralMallGoods.integral_num}积分${Number(price) > 0 ? `+￥${price}${unit}` : ''}`

/** What the partner's price in yuan comes to in points. */
export const inPoints = (yuan: Amount): string => inYuan(toCents(yuan) * 100)

/** The time of the day at which a daily offer opens. */
export const openingTime = ({ start_time = '' }: Pick<PointsCoupon, 'start_time'>): string => start_time.split(' ')[1] ?? ''

/** When that is today. */
export function openingToday(time: string, now: number): number {
  const [hour = 0, minute = 0] = time.split(':').map(Number)
  return dayStart(now) + hour * HOUR + minute * MINUTE
}
/** Whether it has come today. */
export const isOpenAt = (time: string, now: number): boolean => now >= openingToday(time, now)

/** Where a limited goods is exchanged. */
export const shipmentPage = (goods: LimitedExchangeGoods): string =>
  linkTo('/plugins/integral_mall/shipment/shipment', { parms: paramsText(goods) })
