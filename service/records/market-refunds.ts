/*
 * Turns a claim on a market order into a row for the list of refunds and a page that shows how far
 * it has come. One table gives each state its status, step, text and icon, and both records read
 * from it. Goods, address and payment state are taken out of marketOrderDetail, so they look here
 * as they do on the order's page.
 */
import { refundStates, type MarketRefund, type MarketRefundDetail } from '../../src/domain/market-refund'
import { claimTypes } from '../../src/domain/market-order'
import { inYuan } from '../../src/domain/money'
import type { Claim, ClaimState } from '../world/sales/claims'
import { paidFor, type Order } from '../world/sales/order'
import { worthOf } from '../world/sales/shares'
import { marketOrderDetail } from './market-orders'

interface Look {
  status: number
  step: number
  text: string
  icon: string
}

const { asked, agreed, refused, withdrawn } = refundStates

/**
 * Agreed, returning and done share one status number; only step, text and icon tell them apart.
 * Refused and withdrawn end at step 2, which the agreed course skips.
 */
const looks: Record<ClaimState, Look> = {
  asked: { status: asked, step: 1, text: '待商家审批', icon: 'record' },
  agreed: { status: agreed, step: 3, text: '审核通过，请寄回商品', icon: 'bag' },
  returning: { status: agreed, step: 4, text: '商品寄回中，待商家收货', icon: 'rider' },
  done: { status: agreed, step: 5, text: '退款成功', icon: 'wallet' },
  refused: { status: refused, step: 2, text: '商家已拒绝', icon: 'close' },
  withdrawn: { status: withdrawn, step: 2, text: '已取消申请', icon: 'close' },
}

/** The stamp of each state. */
const stamps: Record<number, string> = { [asked]: '待审批', [agreed]: '已通过', [refused]: '已拒绝', [withdrawn]: '已取消' }

export const statusOf = ({ state }: Claim): number => looks[state].status

/**
 * Counts pieces and not rows: lines of 2 and 3 pieces give 5.
 */
const countOf = ({ lines }: Order) => lines.reduce((sum, { count }) => sum + count, 0)

export function marketRefund(claim: Claim, now: number): MarketRefund {
  // Number and price cover the whole order, even when the claim is about some of its goods.
  const { id, no, order } = claim
  return {
    id,
    refund_order_no: no,
    refund_img: `/img/stamp/${stamps[statusOf(claim)]}.png`,
    orderInfo: {
      detail: marketOrderDetail(order, now).detail,
      total_num: countOf(order),
      order_price: inYuan(worthOf(paidFor(order))),
    },
  }
}

export function marketRefundDetail(claim: Claim, now: number): MarketRefundDetail {
  const { kind, state, order, reason, answer, refund } = claim
  const { status, step, text, icon } = looks[state]
  const { pay_status, address, create_time, detail } = marketOrderDetail(order, now)
  // Until there is a refund the amounts read as zero. A claim that is done without one gets the
  // text about new goods, since the table's text speaks of money.
  const { points, beans, money } = refund?.amounts ?? { points: 0, beans: 0, money: 0 }
  return {
    status,
    step,
    refund_type: claimTypes[kind],
    step_text: state === 'done' && !refund ? '换新商品已寄出' : text,
    icon: `/img/icon/${icon}-light.png`,
    order_no: order.no,
    order_id: order.id,
    apply_refund_reason: reason,
    unrefund_reason: answer,
    refund_integral: points,
    refund_balance: inYuan(beans),
    refund_price: inYuan(money),
    orderData: { pay_status, address, create_time, detail, total_num: countOf(order) },
  }
}
