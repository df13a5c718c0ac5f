import { localDateTime } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import { partnerStates, type PartnerParcel, type SentOrder, type WaitingOrder } from '../../src/domain/sales/partner-order'
import { nameOf, passed } from '../world/parcels/parcels'
import { hasArrived } from '../world/sales/claims'
import { isSettled, type Line, type Order } from '../world/sales/order'
import { partnerPath } from './partner'

/** In which list an order stands. What was bought goes out by itself; what prizes were turned into waits for its owner. */
export function tabOf({ state, address }: Order): number | undefined {
  if (state === 'unpaid') return undefined
  if (state === 'closed') return partnerStates.cancelled
  if (state === 'done') return partnerStates.done
  return state === 'paid' && !address ? partnerStates.waiting : partnerStates.sent
}

/** What a goods is worth; those that prizes were turned into have cost no money. */
export const priceOf = ({ price, style }: Line) => inYuan(price || style.price)

/** One row for each goods that waits to be sent out, or was given back. */
export const waitingOrders = (order: Order): WaitingOrder[] =>
  order.lines.map((line) => ({
    order_sn: order.no,
    sku_id: line.style.id,
    sku_name: nameOf(line),
    price: priceOf(line),
    sku_num: line.count,
    image: line.picture,
    // Nobody has to check what is given back: that it was cancelled says all.
    status: tabOf(order) ?? 0,
  }))

/** Names one goods of an order. */
export const childNumber = ({ no }: Order, { id }: Line): string => `${no}-${id}`

export const sentOrder = (order: Order, now: number): SentOrder => ({
  order_sn: order.no,
  is_send: order.state === 'paid' ? 0 : 1,
  order_detail: order.lines.map((line) => ({
    child_order_sn: childNumber(order, line),
    image_path: partnerPath(line.picture),
    sku_name: nameOf(line),
    sku_num: line.count,
    sku_price: priceOf(line),
    is_refunded: line.refund ? 1 : 0,
    is_after: line.refund || line.claimed || isSettled(order, now) || !hasArrived(order, line, now) ? 0 : 1,
  })),
})

/** The parcels of an order with their way, the latest stop first; one without a number while nothing has left. */
export function partnerParcels({ parcels }: Order, now: number): PartnerParcel[] {
  if (!parcels.length) return [{ logisticInfoList: [] }]
  return parcels.map((parcel) => ({
    logisticInfoList: [{ deliveryOrderId: parcel.content ? parcel.carrier.name : parcel.no }],
    trackInfoList: passed(parcel, now).map(({ text, at }) => ({ trackContent: text, trackMsgTime: localDateTime(at) })),
  }))
}
