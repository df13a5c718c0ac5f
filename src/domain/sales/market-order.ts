import { readDate } from '../dates'
import { is, type Flag } from '../flags'
import { preSaleKinds } from '../goods/market-goods'

export const marketStates = { unpaid: 2, paid: 3, sent: 4, done: 6 } as const

/** The tabs of the list, which are also an order's steps. */
export const marketTabs = [
  { id: marketStates.unpaid, name: '待付款' },
  { id: marketStates.paid, name: '待发货' },
  { id: marketStates.sent, name: '待收货' },
  { id: marketStates.done, name: '已完成' },
]

export const marketStateName = (status: Flag | undefined): string => marketTabs.find(({ id }) => is(status, id))?.name ?? ''

/** One goods of an order. */
export interface MarketOrderGoods {
  id: number | string
  logo: string
  goods_name: string
  /** The chosen style, in words. */
  rule: string
  cart_num: number | string
  price: number | string
  /** `is_refund`: 1 can be given back, 2 can't. */
  refund: { is_refund: Flag }
  /** 1: its money is on the way back, 2: not. */
  refunding: Flag
  /** 1: its money went back. */
  refunded: Flag
  /** 1: it has left, and others still wait. */
  sent_first: Flag
  /** Before which day it leaves, where it was ordered ahead. */
  delivery_time: string
}

/** What decides what can be done with an order of the market. */
export interface MarketProgress {
  /** One of `marketStates`. */
  status: Flag
  pay_status: Flag
  /** 2: all of it is being given back. */
  refund_status: Flag
  /** 1: its goods can still be given back. */
  showRefund: Flag
  is_pre: Flag
  /** One of `preSaleKinds`. */
  is_deposit: Flag | undefined
  /** 1: the deposit is paid, 2: not. */
  pre_paid: Flag | undefined
  /** 1: the rest can be paid, 2: its time is over; before that any other value. */
  pay_progress?: Flag
  /** From when on the rest can be paid. */
  start_time?: string
  /** So many parcels have left. */
  parcel_num: Flag
}

export interface MarketOrder extends MarketProgress {
  id: number | string
  order_no: string
  pre_pay_text?: string
  end_time?: string
  /** Before which goods that were ordered in advance go out. */
  delivery_time: string
  detail: MarketOrderGoods[]
}

/** The same order on its own page. */
export interface MarketOrderDetail extends MarketProgress {
  detail: MarketOrderGoods[]
  address: { user_name: string; phone: string; province: string; city: string; county: string; detail: string } | undefined
  create_time: string
  order_no: string
  /** Picture and words of its state. */
  icon: string
  desc: string
  delivery_code: string
  delivery_no: string
  integral_discount: number | string
  balance_discount: number | string
  pay_price: number | string
  pay_postage: number | string
  remark: string
}

/** Where an order goes, in one line. */
export const placeOf = ({ province, city, county, detail }: NonNullable<MarketOrderDetail['address']>): string =>
  [province, city, county, detail].join(' ')

export const payStates = {
  open: 1,
  paid: 2,
  refunded: 3,
  partlyRefunded: 4,
  partlyPaid: 5,
  failed: 6,
  soldOut: 7,
  coupon: 8,
  purse: 9,
}

const payStateNames: Record<number, string> = {
  [payStates.open]: '待支付',
  [payStates.paid]: '已支付',
  [payStates.refunded]: '已退款',
  [payStates.partlyRefunded]: '部分退款',
  [payStates.partlyPaid]: '部分支付',
  [payStates.failed]: '支付异常',
  [payStates.soldOut]: '库存不足',
  [payStates.coupon]: '免邮券异常',
  [payStates.purse]: '岚豆/积分不足',
}

export const payStateName = (status: Flag | undefined): string => payStateNames[Number(status)] ?? ''

const DEPOSIT = { paid: 1, due: 2 }
const RUNNING = 2

const isOneOf = (flag: Flag | undefined, ...values: number[]) => values.some((value) => is(flag, value))

/** The deposit is there, and the rest isn't. */
export function isRestDue({ pay_status, pre_paid }: MarketProgress): boolean {
  const { partlyPaid, failed, coupon, purse } = payStates
  return is(pay_status, partlyPaid) || (is(pre_paid, DEPOSIT.paid) && isOneOf(pay_status, failed, coupon, purse))
}

/** Whether the rest can't be paid yet. The servers' own word counts most. */
export const isRestLater = (order: MarketProgress, now: number): boolean =>
  isRestDue(order) && !isOneOf(order.pay_progress, 1, 2) && readDate(order.start_time) > now

/** The rest wasn't paid in time: the deposit is lost. */
export const isRestOver = (order: MarketProgress): boolean => isRestDue(order) && is(order.pay_progress, 2)

/** What the button says that pays an order; nothing where the servers don't say which part is due. */
export function payLabel(order: MarketProgress): string {
  const { is_pre, is_deposit, pay_status, pre_paid } = order
  const { open, failed, soldOut, purse } = payStates
  if (!is(is_pre) || is(is_deposit, preSaleKinds.everything)) return '继续付款'
  if (isRestDue(order)) return '付尾款'
  return is(pay_status, open) || (is(pre_paid, DEPOSIT.due) && isOneOf(pay_status, failed, soldOut, purse)) ? '付定金' : ''
}

/** Whether the words about its advance sale are shown. */
export const tellsPreSale = ({ is_pre, pay_status, pre_paid }: MarketProgress): boolean => {
  const { partlyPaid, failed, coupon, purse } = payStates
  return is(is_pre) && isOneOf(pay_status, partlyPaid, failed, coupon, purse) && !is(pre_paid, DEPOSIT.due)
}

/** All of it is being given back. */
export const isReturning = ({ refund_status }: MarketProgress): boolean => is(refund_status, RUNNING)

export type MarketAction = 'cancel' | 'pay' | 'claim' | 'track' | 'receive'

/** Whether its only parcel is on its way or there; of others people see the list. */
export const isOneParcel = ({ status, parcel_num }: MarketProgress): boolean =>
  isOneOf(status, marketStates.sent, marketStates.done) && !(Number(parcel_num) > 1)

/** What its buyer can do with an order, in the order of the buttons. */
export function marketActions(order: MarketProgress): MarketAction[] {
  const { status, is_pre, showRefund, parcel_num } = order
  const { unpaid, paid, sent, done } = marketStates
  if (is(status, unpaid)) return is(is_pre) ? ['pay'] : ['cancel', 'pay']
  const actions: MarketAction[] = []
  if (isOneOf(status, paid, sent) && is(showRefund) && !isReturning(order)) actions.push('claim')
  if (isOneOf(status, sent, done) || Number(parcel_num) > 0) actions.push('track')
  if (is(status, sent) && !isReturning(order)) actions.push('receive')
  return actions
}

/** Whether a goods of an order can be given back: 1 yes, 2 no; servers may leave it open. */
export const isReturnable = ({ refund }: MarketOrderGoods): boolean => is(refund?.is_refund)
const isPaidBack = ({ refunded }: MarketOrderGoods) => is(refunded)
export const isKept = (goods: MarketOrderGoods): boolean => is(goods.refund?.is_refund, 2) && !isPaidBack(goods)
export const isGoingBack = ({ refunding }: MarketOrderGoods): boolean => is(refunding)

/** What isn't plain about it, in a word: its money went back or will, or it leaves before or after the rest. */
export function goodsMark(goods: MarketOrderGoods): string {
  if (isPaidBack(goods)) return '已退款'
  if (isGoingBack(goods)) return '退款中'
  if (is(goods.sent_first)) return '已发货'
  return goods.delivery_time ? '预售' : ''
}

/** Whether one goods of an order can be given back by itself now. */
export const isClaimable = (order: MarketProgress, goods: MarketOrderGoods): boolean =>
  isOneOf(order.status, marketStates.paid, marketStates.sent) &&
  !isReturning(order) &&
  isReturnable(goods) &&
  is(goods.refunding, 2)

export const claimTypes = { refund: 1, return: 2, exchange: 3 } as const

/** What somebody wants to give back, as the page that asks for it gets it. */
export interface MarketClaim {
  /** One of `claimTypes`. */
  scaleType: number
  currentStatus: Flag
  /** 1: the whole order, 2: what is in `detail`. */
  refund_way: Flag
  order_id: number | string
  detail?: { detail_id: number | string; num: number | string }[]
  canChange?: boolean
}

const SOME = 2

/** Goods that have left come back first; others are just paid back. */
export function marketClaim(
  { id, status, way = 1 }: { id: number | string; status: Flag; way?: Flag },
  offered: readonly MarketOrderGoods[],
  chosen: readonly MarketOrderGoods[],
): MarketClaim {
  const scaleType = is(status, marketStates.paid) ? claimTypes.refund : claimTypes.return
  const claim = { scaleType, currentStatus: status, refund_way: way, order_id: id }
  if (!is(way, SOME) && chosen.length === offered.length) return claim
  const detail = chosen.map((goods) => ({ detail_id: goods.id, num: goods.cart_num }))
  return { ...claim, refund_way: SOME, detail }
}
