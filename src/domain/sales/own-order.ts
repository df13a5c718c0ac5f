import { linkTo } from '../../kit/query'
import { is, type Flag } from '../flags'

export const sendTypes = { express: 0, pickup: 1, rider: 2, automatic: 3 } as const

/** Goods that left together. */
export interface OrderPackage {
  id: number | string
  /** 1: by a carrier, with a number; any other way is told in `express_content`. */
  send_type: Flag
  express: string
  express_no: string
  customer_name: string
  merchant_remark: string
  express_content: string
  goods_num: number | string
  expressRelation: {
    id: number | string
    orderDetail: {
      num: number | string
      goods: { cover_pic: string }
      goods_info: { goods_attr: { cover_pic: string; goods_name: string } }
    }
  }[]
}

/** One goods of an order. */
export interface OwnOrderLine {
  id: number | string
  goods: { cover_pic: string; name: string }
  num: number | string
  goods_info: { pic_url: string }
  sign: string
  /** One of `cancelStates`, for this goods alone. */
  refund_status: Flag
  /** Before which day it leaves, where it was ordered ahead. */
  delivery_time: string
}

/** What an electronic card is redeemed with: its number, its password. */
export interface CardSecret {
  key: string
  value: string
}

/** What is known of an order's way from the payment to the receipt, to its buyer and to the shop alike. */
export interface OrderProgress {
  is_pay: Flag
  is_send: Flag
  is_confirm: Flag
  /** Nothing of it can be taken back any more. */
  is_sale: Flag
  /** One of `cancelStates`. */
  cancel_status: Flag
  /** What it needs of its buyer before it can go on. */
  awaits?: keyof typeof awaited
  detailExpress: OrderPackage[]
}

export const cancelStates = { none: 0, done: 1, wanted: 2 } as const

const lineStates: Record<number, string> = { [cancelStates.wanted]: '售后中', [cancelStates.done]: '已退款' }

/** What became of a goods that its buyer wanted their money back for; nothing for all others. */
export const lineState = ({ refund_status }: Pick<OwnOrderLine, 'refund_status'>): string =>
  lineStates[Number(refund_status)] ?? ''

/** When goods leave that were ordered ahead; nothing for all others. */
export const laterMark = ({ delivery_time }: Pick<OwnOrderLine, 'delivery_time'>): string =>
  delivery_time ? `预售，${delivery_time}前发货` : ''

/** An order of the mall, or prizes that were sent out of the bag. */
export interface OwnOrder extends OrderProgress {
  id: number | string
  order_no: string
  /** Where it comes from: "community" orders have a page of their own. */
  sign: string
  /** 1 as long as it is good. */
  status: Flag
  status_text: string
  /** 2: paid at the door. */
  pay_type: Flag
  /** One of `sendTypes`. */
  send_type: Flag
  /** How it was sent, where it has no packages. */
  express?: string
  express_no?: string
  customer_name?: string
  detail: OwnOrderLine[]
  action_status: { is_show_comment: Flag }
}

/** The tabs of the list. */
export const ownStates = { all: 0, unpaid: 1, paid: 2, sent: 3, done: 4 } as const

export const ownTabs = [
  { id: ownStates.all, name: '全部' },
  { id: ownStates.unpaid, name: '待付款' },
  { id: ownStates.paid, name: '待发货' },
  { id: ownStates.sent, name: '待收货' },
  { id: ownStates.done, name: '已完成' },
]

/** What somebody looks for among their orders: words, and the first and last day. */
export interface OrderFilter {
  keyword: string
  dateArr: string[]
}

export const noFilter: OrderFilter = { keyword: '', dateArr: [] }

export const isFiltered = ({ keyword, dateArr }: OrderFilter): boolean => Boolean(keyword || dateArr[0] || dateArr[1])

/** As it was stored; whatever is no filter counts as none. */
export function readFilter(stored: any): OrderFilter | undefined {
  if (typeof stored?.keyword !== 'string') return undefined
  return { keyword: stored.keyword, dateArr: Array.isArray(stored.dateArr) ? stored.dateArr.map(String) : [] }
}

/** The same on its own page. */
export interface OwnOrderDetail extends OwnOrder {
  created_at: string
  is_show_send_type: Flag
  name: string
  mobile: string
  address: string
  goods_type: string
  /** 1: its buyer can fetch it now. */
  is_clerk: Flag
  /** Where it is fetched. */
  store: { name: string; mobile: string; address: string; latitude: string; longitude: string } | undefined
  type_data: { ecard: CardSecret[][] }
  express_price: number | string
  /** What the shop took off afterwards; below 0 it asks for more. */
  back_price: number | string
  remark: string
  platform: string
}

/** Where an order stands. */
export type OrderStage = 'closed' | 'over' | 'returning' | 'partly' | 'unpaid' | 'paid' | 'sent' | 'received'

export function stageOf({
  is_sale,
  cancel_status,
  is_pay,
  is_send,
  is_confirm,
  detailExpress,
}: Partial<OrderProgress>): OrderStage {
  if (is(cancel_status, cancelStates.done)) return 'closed'
  if (is(is_sale)) return 'over'
  if (is(cancel_status, cancelStates.wanted)) return 'returning'
  if (!is(is_pay)) return 'unpaid'
  if (!is(is_send)) return detailExpress?.length ? 'partly' : 'paid'
  return is(is_confirm) ? 'received' : 'sent'
}

/** In the words of its buyer. */
const stageNames: Record<OrderStage, string> = {
  closed: '已取消',
  over: '已完成',
  returning: '申请取消中',
  partly: '部分发货',
  unpaid: '待付款',
  paid: '待发货',
  sent: '待收货',
  received: '已完成',
}

const sellerStageNames: Record<OrderStage, string> = { ...stageNames, returning: '买家申请取消', received: '已收货' }

/** Goods that lie in a store have to be fetched, others stay until somebody says where they go, or pays what a deposit left. */
const awaited = { pickup: '待自提', address: '待买家申请发货', rest: '待付尾款' }

export const stageName = (order: OrderProgress): string => (order.awaits ? awaited[order.awaits] : stageNames[stageOf(order)])
/** In the words of the shop. */
export const sellerStageName = (order: OrderProgress): string =>
  order.awaits ? awaited[order.awaits] : sellerStageNames[stageOf(order)]

export type BuyerAction = 'logistics' | 'confirm' | 'cancel' | 'pay' | 'appraise'

const AT_THE_DOOR = 2
const COMMUNITY = 'community'

/** Whether its buyer is led to its parcels. */
function isTracked({ is_send, is_confirm, send_type, detailExpress = [] }: OwnOrder): boolean {
  const [first, ...more] = detailExpress
  const isOwnWay = first && !more.length && is(first.send_type, sendTypes.rider) && is(send_type, sendTypes.express)
  return is(is_send) && !isOwnWay && !is(send_type, sendTypes.automatic) && !is(is_confirm)
}

/** What its buyer can do with an order, in the order of the buttons. */
export function buyerActions(order: OwnOrder): BuyerAction[] {
  const { pay_type, status, is_pay, is_send, is_confirm, sign, cancel_status, action_status } = order
  const isPaidAtDoor = is(pay_type, AT_THE_DOOR)
  const actions: BuyerAction[] = []
  // Nobody gives up an order whose deposit they have paid.
  if (!isPaidAtDoor && !is(is_pay) && !is(cancel_status, cancelStates.done))
    actions.push(...(order.awaits === 'rest' ? [] : (['cancel'] as const)), 'pay')
  if (!is(status)) return actions
  if (!is(is_confirm) && (isPaidAtDoor || (is(is_pay) && sign !== COMMUNITY))) {
    if (isTracked(order)) actions.push('logistics')
    if (is(is_send)) actions.push('confirm')
  }
  if (is(action_status?.is_show_comment)) actions.push('appraise')
  return actions
}

const PRIZES = 'blind_box'
/** Goods that were won, and cards whose codes are known, are not taken back. */
const keptBySign = [PRIZES, 'vip_card', 'tmall']

/** What somebody can ask their money back for: the whole order until something has left, then each of its goods. */
export function claimable(order: Pick<OwnOrder, 'sign' | 'send_type'> & OrderProgress): 'order' | 'line' | undefined {
  if (keptBySign.includes(order.sign) || is(order.send_type, sendTypes.automatic)) return undefined
  const stage = stageOf(order)
  if (stage === 'paid' || stage === 'returning') return 'order'
  return stage === 'partly' || stage === 'sent' || stage === 'received' ? 'line' : undefined
}

export type SellerAction = 'agree' | 'cancel' | 'address' | 'send'

/** What the shop can do with an order. Only what it brings has an address; prizes go back together or not at all. */
export function sellerActions(order: Partial<OrderProgress & Pick<OwnOrder, 'send_type' | 'sign'>>): SellerAction[] {
  const { is_pay, is_send, cancel_status, send_type, sign, detailExpress } = order
  if (is(cancel_status, cancelStates.wanted)) return ['agree']
  if (!is(cancel_status, cancelStates.none) || is(is_send)) return []
  const isBrought = !is(send_type, sendTypes.pickup) && !is(send_type, sendTypes.automatic)
  const cancels: SellerAction[] = sign === PRIZES && detailExpress?.length ? [] : ['cancel']
  return is(is_pay) && isBrought ? [...cancels, 'address', 'send'] : cancels
}

/** The page that shows where an order is: its parcel, or the list of them. */
export function trackingPage({ id, is_send, send_type, detailExpress = [], detail, ...order }: OwnOrder): string | undefined {
  const [first, ...more] = detailExpress
  const isOneParcel = first && !more.length && is(is_send) && !is(send_type, sendTypes.rider)
  if (isOneParcel) return parcelPage(first)
  if (first) return linkTo('/pages/order/express-list/express-list', { order_id: id })
  if (!is(is_send)) return undefined
  const { express = '', express_no = '', customer_name = '' } = order
  return parcelPage({ express, express_no, customer_name }, detail[0]?.goods_info?.pic_url)
}

const pictureIn = ({ expressRelation }: Partial<OrderPackage>) => {
  const { goods, goods_info } = expressRelation?.[0]?.orderDetail ?? {}
  return goods_info?.goods_attr?.cover_pic ?? goods?.cover_pic
}

/** The page that shows the way of one parcel. */
export function parcelPage(
  parcel: Pick<OrderPackage, 'express' | 'express_no' | 'customer_name'> & Partial<OrderPackage>,
  cover_pic = pictureIn(parcel) ?? '',
): string {
  const { express, express_no, customer_name } = parcel
  return linkTo('/pages/order/express-detail/express-detail', { express, customer_name, express_no, cover_pic })
}
