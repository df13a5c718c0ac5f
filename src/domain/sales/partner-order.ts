import { is, type Flag } from '../flags'

export const partnerStates = { waiting: 1, sent: 2, done: 3, cancelled: 4 } as const

export const partnerOrderTabs = [
  { id: partnerStates.waiting, name: '待发货' },
  { id: partnerStates.sent, name: '待收货' },
  { id: partnerStates.done, name: '已完成' },
  { id: partnerStates.cancelled, name: '已取消' },
]

/** Goods that wait to be sent out, or were given back. */
export interface WaitingOrder {
  order_sn: string
  sku_id: number | string
  sku_name: string
  price: number | string
  sku_num: number | string
  image: string
  /** Of what was given back: 2 done, 3 still to be checked. */
  status: Flag
}

/** One goods of an order that has left. */
export interface SentGoods {
  /** Names it for exchanges. */
  child_order_sn: string
  /** A path at the partner's. */
  image_path: string
  sku_name: string
  sku_num: number | string
  sku_price: number | string
  /** 1: it can be exchanged by itself. */
  is_after: Flag
  /** 1: its money went back. */
  is_refunded: Flag
}

export interface SentOrder {
  order_sn: string
  /** 0: some of it is still to leave, so that it can't be received yet. */
  is_send: Flag
  order_detail: SentGoods[]
}

export type SentAction = 'exchange' | 'track' | 'receive'

/** What its buyer can do with an order that has left; whole orders are exchanged only where the partner wants that. */
export const sentActions = (status: Flag, exchangesOrders: boolean, { is_send }: Pick<SentOrder, 'is_send'>): SentAction[] => [
  ...(exchangesOrders ? (['exchange'] as const) : []),
  'track',
  ...(is(status, partnerStates.sent) && !is(is_send, 0) ? (['receive'] as const) : []),
]

/** Whether a single goods can be exchanged. */
export const isExchangeable = ({ is_after }: SentGoods, exchangesOrders: boolean): boolean => !exchangesOrders && is(is_after)

/** A parcel of the partner. */
export interface PartnerParcel {
  logisticInfoList: { deliveryOrderId: string }[]
  trackInfoList?: { trackContent: string; trackMsgTime: string }[]
}
