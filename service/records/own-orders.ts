/*
 * Makes the mall's records of orders and of shipments, from a row in the list to the page of a
 * single one. Both kinds take the same path, and isShipment parts them where they differ, as in
 * time, price or whether they were paid. ownOrder works out the progress first and reads the name
 * of the stage from it; ownOrderDetail then adds the rest to that record. Orders whose sellers
 * have lists of their own are left out of the list and of the search by id alike.
 */
import { dayStart, localDate, localDateTime } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import { cancelStates, sendTypes, stageName, stageOf } from '../../src/domain/sales/own-order'
import type { OrderPackage, OrderProgress, OwnOrder, OwnOrderDetail } from '../../src/domain/sales/own-order'
import type { Shipment } from '../world/draws/shipments'
import { awaitsAppraisal } from '../world/goods/comments'
import { backwards, merged } from '../world/grouped'
import type { World } from '../world/index'
import { isClaimed, isRidden, keptBack, nameOf, type Carried, type Parcel } from '../world/parcels/parcels'
import { freightOf, isBegun, isSettled, type Order, type Seller } from '../world/sales/order'
import { worthOf } from '../world/sales/shares'

/** What stands in the mall's list of orders: goods, and prizes that were sent out of the bag. */
export type OrderOrShipment = Order | Shipment

/**
 * The key alone decides, even if its value is undefined: an Order that gained a `taken` would be
 * treated as a shipment everywhere here.
 */
export const isShipment = (own: OrderOrShipment): own is Shipment => 'taken' in own

/** Where an order comes from, as the app names it. */
const signs: Partial<Record<Seller, string>> = { points: 'integral_mall', sale: 'flash_sale', tmall: 'tmall' }
/**
 * Sellers without an entry above count as plain goods.
 */
export const signOf = (own: OrderOrShipment): string => (isShipment(own) ? 'blind_box' : (signs[own.seller] ?? 'goods'))

export const madeAt = (own: OrderOrShipment): number => (isShipment(own) ? own.at : own.madeAt)

/** Orders of these sellers have lists of their own. */
const elsewhere: readonly Seller[] = ['market', 'partner', 'cards']

const isHere = (own: OrderOrShipment): boolean => isShipment(own) || !elsewhere.includes(own.seller)

/** The latest first. */
export function* ownOrders({ sales, lottery }: World, person: Order['person']): Generator<OrderOrShipment> {
  // Yields one by one, so a caller that needs a single page can stop early. Orders left out here
  // don't count towards that page.
  const all = merged<OrderOrShipment>(madeAt, sales.of(person).values(), backwards(lottery.shipments.of(person)))
  for (const own of all) if (isHere(own)) yield own
}

export function ownOrderOf({ sales, lottery }: World, person: Order['person'], id: number): OrderOrShipment | undefined {
  // Shipments are searched only when no sale has this id, so the two must not share ids. An order
  // of somebody else gives undefined, just like an unknown id.
  const own = sales.find(id) ?? lottery.shipments.find(id)
  return own?.person === person && isHere(own) ? own : undefined
}

/** Before which day goods leave that were ordered ahead; nothing once they could. */
export function leavesBefore({ state, parcels }: OrderOrShipment, line: Carried, now: number): string {
  const { preSale, refund } = line
  // `includes` compares the objects themselves, so a parcel has to hold the very lines of its
  // order; with copies, goods already sent would still seem to wait.
  const isWaiting = state === 'paid' && !refund && !parcels.some(({ lines }) => lines.includes(line))
  return preSale && isWaiting && now < preSale.due ? localDate(dayStart(preSale.due, 1)) : ''
}

const lineOf = (own: OrderOrShipment, line: Carried) => {
  const { id, picture, count, refund, claimed } = line
  const name = isShipment(own) ? line.name : nameOf(line)
  const goods = { cover_pic: picture, name }
  const goods_attr = { ...goods, pic_url: picture, goods_name: name }
  const { none, done, wanted } = cancelStates
  // A refund outranks a claim: a line with both reads done, not wanted.
  const refund_status = refund ? done : claimed ? wanted : none
  return { id, goods, num: count, sign: signOf(own), refund_status, goods_info: { ...goods, pic_url: picture, goods_attr } }
}

/**
 * Marks a parcel that is described by its text; carrier and number then stay empty.
 */
const IN_WORDS = 2

const packageOf = ({ id, carrier, no, lines, remark = '', content = '' }: Parcel, own: OrderOrShipment): OrderPackage => ({
  id,
  send_type: content ? IN_WORDS : 1,
  express: content ? '' : carrier.name,
  express_no: content ? '' : no,
  customer_name: own.address?.name ?? '',
  merchant_remark: remark,
  express_content: content,
  goods_num: lines.reduce((sum, { count }) => sum + count, 0),
  expressRelation: lines.map((line) => {
    // Only the picture, name and count are used; sign and refund state stay with the order's own
    // lines.
    const { goods, num, goods_info } = lineOf(own, line)
    return { id: line.id, orderDetail: { goods, num, goods_info } }
  }),
})

export function sendTypeOf(own: OrderOrShipment): number {
  // The store is asked first, so an order with both store and address is picked up. With neither
  // there is nowhere to send it, and it counts as automatic.
  if (own.store) return sendTypes.pickup
  if (!own.address) return sendTypes.automatic
  return isRidden(own.address) ? sendTypes.rider : sendTypes.express
}

const REFUNDED = '已退款'

/** What was won costs nothing, and prizes are often brought for nothing. */
const isPaidBack = (own: OrderOrShipment): boolean =>
  own.state === 'closed' && (isShipment(own) ? own.price > 0 : own.refunds.some(({ amounts }) => worthOf(amounts) > 0))

function progressOf(own: OrderOrShipment, now: number): OrderProgress {
  const { state, store, parcels, toFetch = [] } = own
  const { none, done, wanted } = cancelStates
  // A claim makes the whole order wanted only while it is paid and has no parcel. From the first
  // parcel on, claims show on the single lines instead.
  const progress = {
    is_pay: isShipment(own) || own.paidAt !== undefined ? 1 : 0,
    is_send: state === 'sent' || state === 'done' ? 1 : 0,
    is_confirm: state === 'done' ? 1 : 0,
    is_sale: isSettled(own, now) ? 1 : 0,
    cancel_status: state === 'closed' ? done : state === 'paid' && !parcels.length && isClaimed(own) ? wanted : none,
    detailExpress: parcels.map((parcel) => packageOf(parcel, own)),
  }
  // The first reason that fits wins, and goods to fetch come before the stage is even looked at.
  if (toFetch.length) return { ...progress, awaits: 'pickup' }
  if (!isShipment(own) && state === 'unpaid' && isBegun(own)) return { ...progress, awaits: 'rest' }
  // From here on only orders at the stage paid can wait for something: for pickup if they have a
  // store, or for an address if they are a partner's and have none.
  if (stageOf(progress) !== 'paid') return progress
  if (store) return { ...progress, awaits: 'pickup' }
  return isShipment(own) || own.address || own.seller !== 'partner' ? progress : { ...progress, awaits: 'address' }
}

export function ownOrder(own: OrderOrShipment, now: number): OwnOrder {
  const { id, no, state, lines } = own
  const sign = signOf(own)
  // Has to come before the record, since stageName reads the progress and not the order. A closed
  // order that gave back something of worth reads 已退款 instead of its stage.
  const progress = progressOf(own, now)
  return {
    ...progress,
    id,
    order_no: no,
    sign,
    status: state === 'closed' ? 0 : 1,
    status_text: isPaidBack(own) ? REFUNDED : stageName(progress),
    pay_type: 1,
    send_type: sendTypeOf(own),
    detail: lines.map((line) => ({ ...lineOf(own, line), delivery_time: leavesBefore(own, line, now) })),
    action_status: { is_show_comment: !isShipment(own) && awaitsAppraisal(own) ? 1 : 0 },
  }
}

/** Who gets an order, or fetches it. */
export function receiverOf({ address, person }: OrderOrShipment): { name: string; mobile: string } {
  // Name and mobile fall back separately to the person's own, and only where they are missing; an
  // empty text in the address stays empty.
  return { name: address?.name ?? person.nickname, mobile: address?.mobile ?? person.mobile }
}

/** Everything about an order, for its own page. */
export function ownOrderDetail(own: OrderOrShipment, now: number): OwnOrderDetail {
  // express_price is the price of a shipment but the freight of an order. is_clerk turns 0 while
  // keptBack holds something against it.
  const { address, store, remark } = own
  return {
    ...ownOrder(own, now),
    created_at: localDateTime(madeAt(own)),
    is_show_send_type: 1,
    ...receiverOf(own),
    address: address?.address ?? '',
    goods_type: 'goods',
    is_clerk: keptBack(own) ? 0 : 1,
    store: store && { ...store, latitude: String(store.latitude), longitude: String(store.longitude) },
    type_data: { ecard: [] },
    express_price: inYuan(isShipment(own) ? own.price : freightOf(own)),
    back_price: 0,
    remark,
    platform: 'app',
  }
}
