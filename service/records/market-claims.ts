/*
 * Turns a claim on a market order into an entry for lists and into the record of its own page.
 * Both take the order's part from `marketOrderDetail` and look up how the claim's state appears in
 * one table, `looks`. Two cases depart from that table: a claim settled by replacement, and an
 * agreed one with nothing to send back yet.
 */
import { inYuan } from '../../src/domain/money/money'
import { marketClaimStates, type MarketClaimEntry, type MarketClaimDetail } from '../../src/domain/sales/market-claim'
import { claimTypes } from '../../src/domain/sales/market-order'
import type { World } from '../world/index'
import { agreement, isThere, type Claim, type ClaimState } from '../world/sales/claims'
import { paidFor, type Order } from '../world/sales/order'
import { worthOf } from '../world/sales/shares'
import { marketOrderDetail } from './market-orders'
import { amountsOf } from './own-claims'

/**
 * How one state of a claim appears. `icon` and `stamp` are bare names, from which the records
 * build image paths.
 */
interface Look {
  status: number
  step: number
  text: string
  icon: string
  stamp: string
}

const { asked, agreed, refused, withdrawn } = marketClaimStates
/** The shop has agreed, but there is nothing yet that could be sent back. */
const ON_ITS_WAY = 2

/**
 * States may share a status: `agreed`, `returning` and `done` differ only in step, words and
 * pictures. The `Record` type makes the compiler demand an entry for each new state.
 */
const looks: Record<ClaimState, Look> = {
  asked: { status: asked, step: 1, text: '待商家审批', icon: 'record', stamp: '待审批' },
  agreed: { status: agreed, step: 3, text: '审核通过', icon: 'bag', stamp: '待寄回' },
  returning: { status: agreed, step: 4, text: '商品寄回中，待商家收货', icon: 'rider', stamp: '寄回中' },
  done: { status: agreed, step: 5, text: '退款成功', icon: 'wallet', stamp: '已退款' },
  refused: { status: refused, step: 2, text: '商家已拒绝', icon: 'close', stamp: '已拒绝' },
  withdrawn: { status: withdrawn, step: 2, text: '已取消申请', icon: 'close', stamp: '已取消' },
  lapsed: { status: withdrawn, step: 2, text: '未在期限内寄回，申请已关闭', icon: 'close', stamp: '已关闭' },
}

function textOf(claim: Claim): string {
  // Has to come before the table is read: a replaced claim is `done` too, and would otherwise be
  // told that money was returned.
  if (isReplaced(claim)) return claim.order.toFetch?.length ? '换新商品已备好，请到店领取' : '换新商品已寄出'
  return claim.state === 'agreed' ? agreement(claim) : looks[claim.state].text
}

/**
 * Finished without a refund means that new goods were given instead.
 */
const isReplaced = ({ state, refund }: Claim): boolean => state === 'done' && !refund

export const statusOf = ({ state }: Claim): number => looks[state].status

/**
 * Counts pieces, not lines: lines of 2 and 1 give 3.
 */
const countOf = ({ lines }: Order) => lines.reduce((sum, { count }) => sum + count, 0)

export function marketClaimEntry(claim: Claim, now: number): MarketClaimEntry {
  const { id, no, order, state } = claim
  return {
    id,
    refund_order_no: no,
    refund_img: `/img/stamp/${isReplaced(claim) ? '已换新' : looks[state].stamp}.png`,
    orderInfo: {
      detail: marketOrderDetail(order, now).detail,
      total_num: countOf(order),
      order_price: inYuan(worthOf(paidFor(order))),
    },
  }
}

export function marketClaimDetail(world: World, claim: Claim): MarketClaimDetail {
  const { kind, state, order, reason, answer } = claim
  const { status, step, icon } = looks[state]
  const { pay_status, address, create_time, detail } = marketOrderDetail(order, world.now())
  // Where no amounts can be told yet, zeros keep the three fields filled.
  const { points, beans, money } = amountsOf(world, claim) ?? { points: 0, beans: 0, money: 0 }
  // An agreed claim stays at step 2 until there is something to send back, then moves to 3; its
  // status is the same in both cases.
  return {
    status,
    step: state === 'agreed' && !isThere(claim, world.now()) ? ON_ITS_WAY : step,
    refund_type: claimTypes[kind],
    step_text: textOf(claim),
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
