/*
 * Turns an order of the market into the record its list shows and the fuller one for its own page.
 * Both are put together from the same two helpers, one for the state of paying, refunding and
 * pre-sale, the other for each of the goods, so list and page agree for the same moment. Nothing
 * is stored or changed here: whatever depends on time uses the `now` that the caller hands in.
 * Amounts go out through inYuan.
 */
import { localDateTime } from '../../src/domain/dates'
import { preSaleKinds } from '../../src/domain/goods/market-goods'
import { inYuan } from '../../src/domain/money/money'
import {
  marketStates,
  marketStateName,
  payStates,
  type MarketOrder,
  type MarketOrderDetail,
} from '../../src/domain/sales/market-order'
import { isClaimed } from '../world/parcels/parcels'
import {
  hasLeft,
  isBegun,
  isLapsed,
  isSettled,
  ownFreightOf,
  paidFor,
  paymentOf,
  type Line,
  type Order,
} from '../world/sales/order'
import { leavesBefore } from './own-orders'

/**
 * Closed has no number of its own in marketStates, so it gets 0 here; marketOrderDetail falls back
 * to 已关闭 when marketStateName has no word for a number.
 */
const states: Record<Order['state'], number> = { ...marketStates, closed: 0 }

const icons: Record<Order['state'], string> = {
  unpaid: 'wallet',
  paid: 'bag',
  sent: 'rider',
  done: 'gift',
  closed: 'close',
}

/**
 * Both numbers are truthy, so whoever reads such a flag has to compare it with 1. showRefund and
 * is_pre further down use 1 and 0 instead.
 */
const [YES, NO] = [1, 2]
/**
 * In refund_status 2 says that a claim is running, although the same number means no in the flags
 * above.
 */
const RUNNING = 2

/**
 * Of two goods in a paid order, one may have left already. That one counts as sent first and can't
 * be given back until the order's state moves on from paid.
 */
const isSentFirst = (order: Order, line: Line) => order.state === 'paid' && hasLeft(order, line)
/** While others still wait to be sent, goods that have left can't be given back. */
const isReturnable = (order: Order, line: Line) => !line.refund && !isSentFirst(order, line)

/**
 * is_refund takes no notice of a running claim: claimed goods can read yes in both is_refund and
 * refunding. progressOf therefore checks `claimed` itself before it offers a refund.
 */
const lineOf = (order: Order, line: Line, now: number) => ({
  id: line.id,
  logo: line.picture,
  goods_name: line.name,
  rule: line.options,
  cart_num: line.count,
  price: inYuan(line.price),
  refund: { is_refund: isReturnable(order, line) ? YES : NO },
  refunding: line.claimed ? YES : NO,
  refunded: line.refund ? YES : NO,
  sent_first: isSentFirst(order, line) ? YES : NO,
  delivery_time: leavesBefore(order, line, now),
})

/** Nobody has paid what was closed, and nobody will. */
const NOT_PAID = 0

/** Somebody still has to pay it, or it was closed with their deposit. */
export const isInPayment = (order: Order): boolean => order.state === 'unpaid' || isLapsed(order)

function payStateOf(order: Order): number {
  const { refunds, lines } = order
  const isPaid = isBegun(order)
  // Refunds outrank whatever was paid. With three goods and one refund the order is partly
  // refunded; it becomes refunded when the last line has its refund too.
  if (refunds.length) return lines.every(({ refund }) => refund) ? payStates.refunded : payStates.partlyRefunded
  // An order closed with its deposit is caught here as well, so it never reaches the last line,
  // which would call it paid or not paid.
  if (isInPayment(order)) return isPaid ? payStates.partlyPaid : payStates.open
  return isPaid ? payStates.paid : NOT_PAID
}

/**
 * While the payment at hand is the rest, pay_progress is 0 before `from`, 1 from then on, and 2 as
 * soon as `until` is reached. For other payments the spread adds neither field.
 */
const progressOf = (order: Order, now: number) => {
  const { state, lines, payments, parcels } = order
  // The first line speaks for the whole order, which therefore needs at least one line.
  const { preSale } = lines[0]
  // The payment at hand may already be the rest, so the deposit is looked for among all payments.
  const isPartPaid = payments.some(({ part, state }) => part === 'deposit' && state === 'paid')
  const payment = paymentOf(order)
  return {
    ...(payment.part === 'rest' && {
      pay_progress: now < payment.from ? 0 : now < payment.until ? 1 : 2,
      start_time: localDateTime(payment.from),
    }),
    status: isLapsed(order) ? marketStates.unpaid : states[state],
    parcel_num: parcels.length,
    pay_status: payStateOf(order),
    refund_status: isClaimed(order) ? RUNNING : 1,
    showRefund: !isSettled(order, now) && lines.some((line) => !line.claimed && isReturnable(order, line)) ? 1 : 0,
    is_pre: preSale ? 1 : 0,
    is_deposit: preSale && (preSale.deposit ? preSaleKinds.deposit : preSaleKinds.everything),
    pre_paid: preSale?.deposit ? (isPartPaid ? YES : NO) : undefined,
  }
}

/** An order of the market, as its list shows it. */
export function marketOrder(order: Order, now: number): MarketOrder {
  const { id, no, lines } = order
  const payment = paymentOf(order)
  const isRest = payment.part === 'rest'
  const [from, until] = [payment.from, payment.until].map(localDateTime)
  // Used only for a rest payment that hasn't lapsed: before `from` it says when paying starts,
  // afterwards by when it must be done.
  const restText = now < payment.from ? `定金已付，${from}开始支付尾款` : `请在${until}前支付尾款，逾期定金不予退还`
  return {
    ...progressOf(order, now),
    id,
    order_no: no,
    detail: lines.map((line) => lineOf(order, line, now)),
    ...(isRest && {
      pre_pay_text: isLapsed(order) ? `${until}前未支付尾款，定金不予退还` : restText,
      end_time: until,
    }),
    delivery_time: lines.map((line) => leavesBefore(order, line, now)).find(Boolean) ?? '',
  }
}

/** The same with everything about it. */
export function marketOrderDetail(order: Order, now: number): MarketOrderDetail {
  const { state, lines, address, madeAt, no, parcels, remark } = order
  // Between deposit and rest it is the deposit's.
  const { points, beans } = state === 'unpaid' && !isBegun(order) ? paymentOf(order).price : paidFor(order)
  const { cash, money } = paidFor(order)
  // Carrier and number come from the first parcel alone; an order in three parcels shows one of
  // them here, while parcel_num says 3.
  const [parcel] = parcels
  return {
    ...progressOf(order, now),
    detail: lines.map((line) => lineOf(order, line, now)),
    address: address && {
      user_name: address.name,
      phone: address.mobile,
      province: address.province ?? '',
      city: address.city ?? '',
      county: address.district ?? '',
      detail: address.detail ?? address.address,
    },
    create_time: localDateTime(madeAt),
    order_no: no,
    icon: `/img/icon/${icons[state]}-light.png`,
    desc: isLapsed(order) ? '尾款支付已结束' : marketStateName(states[state]) || '已关闭',
    delivery_code: parcel?.carrier.code ?? '',
    delivery_no: parcel?.no ?? '',
    integral_discount: inYuan(points),
    balance_discount: inYuan(beans),
    pay_price: inYuan(cash + money),
    pay_postage: inYuan(ownFreightOf(order)),
    remark,
  }
}
