import type { Value } from '../answers'
import { is, type Flag } from '../flags'
import type { OrderProgress } from './own-order'

/** What somebody wants for goods of the mall. */
export const ownClaimTypes = { return: 1, exchange: 2, refund: 3 } as const

export const ownClaimStates = { asked: 0, agreed: 1, returning: 2, done: 3, refused: 4, withdrawn: 5, lapsed: 6 } as const

/** What the shop says to it, and that the goods have come back. */
export const claimDecisions = { agree: 1, decline: 2, received: 3 } as const

/** Where goods are that somebody only wants their money for. */
export const goodsStates = ['未收到货', '已收到货']
export const refundCauses = [
  '不想要了',
  '买错了，重新下单',
  '商品质量问题',
  '与描述不符',
  '少件或发错货',
  '包装或商品破损',
  '其他',
]

/** One goods of an order that somebody isn't happy with. */
export interface ReturnLine {
  id: number | string
  page_url: string
  goods_info: { goods: { cover_pic: string; name: string }; num: number | string; pic_url: string }
  goods: { goodsWarehouse: { name: string; cover_pic: string } }
  plugin_data?: unknown
  /** At most so much goes back. */
  refund_price_text: string
  /** What goes back to other purses, and what came with the order and goes back with it. */
  refund_note: string
  /** Why nothing can be asked for it now, in words. */
  obstacle: string
  /** 1: it hasn't left, so that all of it goes back. */
  is_whole: Flag
  /** 1: its money went back before it left. */
  never_came: Flag
  order: { sign: string; is_confirm: Flag }
}

/** What was said with an application. */
export interface OwnClaimRequest {
  cause: string
  /** Where the goods are, one of `goodsStates`; empty where that wasn't asked. */
  goods_status: string
  remark: string
  mobile: string
  image_list: string[]
}

/** What somebody fills in who isn't happy with an order, or with a goods of it. */
export interface OwnClaimForm extends OwnClaimRequest {
  /** One of `ownClaimTypes`. */
  type: number
  /** In yuan; empty for everything that is owed. */
  refund_price: string
}

/** An application for goods of an order, with what became of it. */
export interface OwnClaim extends OwnClaimRequest {
  id: number | string
  /** Its own number. */
  order_no: string
  /** One of `ownClaimTypes`. */
  type: Flag
  refund_type_text: string
  /** One of `ownClaimStates`, and the same in words. */
  status: Flag
  refund_status_cn: string
  /** 1: the goods have come, and can be sent back. */
  is_there: Flag
  detail: ReturnLine['goods_info'][]
  refund_price: number | string
  /** The same as it goes back to the purses that had paid. */
  refund_parts: string
  /** 1: the money went back, so much of it. */
  is_refund: Flag
  reality_refund_price: number | string
  /** The shop's words. */
  seller_remark: string
  /** The latest first. */
  log: { time: string; text: string }[]
}

/** An order as far as it can be given back. */
export interface ReturnedOrder extends OrderProgress {
  id: number | string
  order_no: string
  status_text: string
  detail: ReturnLine[]
  refund_price_text: string
  refund_note: string
  /** Why all of it can't be asked back now, in words. */
  obstacle: string
  /** Where it was made, in words. */
  platform: string
  /** The application for all of it. */
  cancel_data: OwnClaimRequest | null
  refund_list: OwnClaim[]
}

/** Beside goods whose money went back. */
export const refundedMark = ({ is_refunded }: { is_refunded?: Flag }): string => (is(is_refunded) ? '已退款' : '')

/** The shop has something to decide, or goods that came back to confirm. */
export const awaitsShop = ({ status }: { status?: Flag }): boolean =>
  is(status, ownClaimStates.asked) || is(status, ownClaimStates.returning)

export type OwnClaimAction = 'send' | 'withdraw'

/** What its buyer can do with an application. */
export function ownClaimActions({ status, is_there }: Pick<OwnClaim, 'status' | 'is_there'>): OwnClaimAction[] {
  if (is(status, ownClaimStates.agreed)) return is(is_there) ? ['send', 'withdraw'] : ['withdraw']
  return is(status, ownClaimStates.asked) ? ['withdraw'] : []
}

export interface OwnClaimChoice {
  type: number
  title: string
  hint: string
}

const PRESENT = 'gift'

/** Presents can only be exchanged, and only what is there. Nothing comes back that hasn't left. */
export function ownClaimChoices({
  order: { sign, is_confirm },
  is_whole,
}: Pick<ReturnLine, 'order' | 'is_whole'>): OwnClaimChoice[] {
  const refund = [
    { type: ownClaimTypes.refund, title: '仅退款（无需退货）', hint: '没收到货，或与卖家协商同意无需退货只退款' },
    { type: ownClaimTypes.return, title: '退货退款', hint: '退还货物并且退款' },
  ]
  if (is(is_whole)) return refund.slice(0, 1)
  const exchange = { type: ownClaimTypes.exchange, title: '换货', hint: '已收到货，需要更换已收到的货物' }
  return [...(sign === PRESENT ? [] : refund), ...(is(is_confirm) ? [exchange] : [])]
}

/** How goods come back to the shop. */
export interface ReturnForm {
  refund_id: Value
  refund_phone: string
  refund_express: string
  /** Who carries them. */
  refund_express_name: string
}
