import { localDate, localDateTime } from '../../src/domain/dates'
import { marketStates, marketStateName, payStates, type MarketOrder, type MarketOrderDetail } from '../../src/domain/market-order'
import { preSaleKinds } from '../../src/domain/market-goods'
import { yuan } from '../world/bank'
import { isClaimed } from '../world/parcels'
import { isSettled, paidFor, paymentOf, type Line, type Order } from '../world/sales/order'

const states: Record<Order['state'], number> = { ...marketStates, closed: 0 }

const icons: Record<Order['state'], string> = {
  unpaid: 'wallet',
  paid: 'bag',
  sent: 'rider',
  done: 'gift',
  closed: 'close',
}

const [YES, NO] = [1, 2]
const RUNNING = 2

const lineOf = (line: Line) => ({
  id: line.id,
  logo: line.picture,
  goods_name: line.name,
  rule: line.options,
  cart_num: line.count,
  price: yuan(line.price),
  refund: { is_refund: line.refund ? NO : YES },
  refunding: line.claimed ? YES : NO,
})

function payStateOf({ state, payments, refunds, lines }: Order): number {
  if (refunds.length) return lines.every(({ refund }) => refund) ? payStates.refunded : payStates.partlyRefunded
  if (state !== 'unpaid') return payments.some((payment) => payment.state === 'paid') ? payStates.paid : payStates.open
  return payments.some((payment) => payment.state === 'paid') ? payStates.partlyPaid : payStates.open
}

const progressOf = (order: Order, now: number) => {
  const { state, lines, payments } = order
  const { preSale } = lines[0].goods
  const isPartPaid = payments.some(({ part, state }) => part === 'deposit' && state === 'paid')
  const payment = paymentOf(order)
  return {
    ...(payment.part === 'rest' && {
      pay_progress: now < payment.from ? 0 : now < payment.until ? 1 : 2,
      start_time: localDateTime(payment.from),
    }),
    status: states[state],
    pay_status: payStateOf(order),
    refund_status: isClaimed(order) ? RUNNING : 1,
    showRefund: !isSettled(order, now) && lines.some(({ refund, claimed }) => !refund && !claimed) ? 1 : 0,
    is_pre: preSale ? 1 : 0,
    is_deposit: preSale && (preSale.deposit ? preSaleKinds.deposit : preSaleKinds.everything),
    pre_paid: preSale?.deposit ? (isPartPaid ? YES : NO) : undefined,
  }
}

/** An order of the market, as its list shows it. */
export function marketOrder(order: Order, now: number): MarketOrder {
  const { id, no, state, lines } = order
  const { preSale } = lines[0].goods
  const payment = paymentOf(order)
  const isRest = payment.part === 'rest'
  const [from, until] = [payment.from, payment.until].map(localDateTime)
  return {
    ...progressOf(order, now),
    id,
    order_no: no,
    detail: lines.map(lineOf),
    ...(isRest && {
      pre_pay_text: now < payment.from ? `定金已付，${from}开始支付尾款` : `请在${until}前支付尾款`,
      end_time: until,
    }),
    delivery_time: preSale && state === 'paid' && now < preSale.due ? localDate(preSale.due) : '',
  }
}

/** The same with everything about it. */
export function marketOrderDetail(order: Order, now: number): MarketOrderDetail {
  const { state, lines, address, madeAt, no, parcels, remark, payments } = order
  const { points, beans } = state === 'unpaid' ? paymentOf(order).price : paidFor(order)
  const { cash, money } = paidFor(order)
  const [parcel] = parcels
  return {
    ...progressOf(order, now),
    detail: lines.map(lineOf),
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
    desc: marketStateName(states[state]) || '已关闭',
    delivery_code: parcel?.carrier.code ?? '',
    delivery_no: parcel?.no ?? '',
    integral_discount: yuan(points),
    balance_discount: yuan(beans),
    pay_price: yuan(cash + money),
    pay_postage: yuan(payments[0].price.freight),
    remark,
  }
}
