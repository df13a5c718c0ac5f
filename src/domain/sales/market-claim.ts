import type { Value } from '../answers'
import { is, type Flag } from '../flags'
import { claimTypes, type MarketClaim, type MarketOrderDetail, type MarketOrderGoods } from './market-order'

export const marketClaimStates = { asked: 1, agreed: 2, refused: 3, withdrawn: 4 } as const

export const marketClaimTabs = [
  { id: marketClaimStates.asked, name: '待审批' },
  { id: marketClaimStates.agreed, name: '已通过' },
  { id: marketClaimStates.refused, name: '已拒绝' },
  { id: marketClaimStates.withdrawn, name: '已取消' },
]

const typeNames: Record<number, string> = { [claimTypes.refund]: '退款', [claimTypes.return]: '退货退款' }

export const marketClaimTypeName = (type: Flag | undefined): string => typeNames[Number(type)] ?? '换货'

/** What an application is about. */
export interface MarketClaimWish {
  order_id: Value
  /** One of `claimTypes`. */
  refund_type: Value
  /** 1: the whole order, 2: what is in `detail`. */
  refund_way: Flag | undefined
  detail?: MarketClaim['detail']
}

/** What an application would come to. */
export interface RefundTrail {
  order_price: number | string
  total_num: number | string
  /** Empty where it is only about the money. */
  goods_list: MarketOrderGoods[]
}

/** Somebody's application, as the list shows it. */
export interface MarketClaimEntry {
  id: number | string
  refund_order_no: string
  /** A stamp that tells its state. */
  refund_img: string
  orderInfo: { detail: MarketOrderGoods[]; total_num: number | string; order_price: number | string }
}

export interface MarketClaimProgress {
  /** One of `marketClaimStates`. */
  status: Flag
  /** 3: the goods have to be sent back. */
  step: Flag
  /** One of `claimTypes`. */
  refund_type: Flag
}

export interface MarketClaimDetail extends MarketClaimProgress {
  step_text: string
  icon: string
  order_no: string
  order_id: number | string
  apply_refund_reason: string
  /** The shop's words. */
  unrefund_reason: string
  refund_integral: number | string
  refund_balance: number | string
  refund_price: number | string
  orderData: Pick<MarketOrderDetail, 'pay_status' | 'address' | 'create_time' | 'detail'> & { total_num: number | string }
}

const TO_SEND_BACK = 3

export type MarketClaimAction = 'send' | 'cancel'

/** What its buyer can do with an application. An exchange can't be taken back. */
export function marketClaimActions({ status, step, refund_type }: MarketClaimProgress): MarketClaimAction[] {
  if (!is(status, marketClaimStates.asked) && !is(status, marketClaimStates.agreed)) return []
  const isRefund = is(refund_type, claimTypes.refund)
  const isReturn = is(refund_type, claimTypes.return)
  const actions: MarketClaimAction[] = []
  if (is(step, TO_SEND_BACK) && !isRefund) actions.push('send')
  if (isReturn ? Number(step) <= TO_SEND_BACK : isRefund && Number(step) < TO_SEND_BACK) actions.push('cancel')
  return actions
}
