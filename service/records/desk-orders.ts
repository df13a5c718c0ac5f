/*
 * Turns orders, shipments and claims into the records that the shop's desk works with. deskOrder
 * extends the buyer's record with names, lines and totals; deskOrderDetail builds on it and adds
 * countdowns, the way of payment, couriers and the breakdown of the price. deskClaim does the same
 * on top of the buyer's claim record. Orders and shipments share these paths, and isShipment parts
 * them where their prices differ. Sums stay in cents until they are written out.
 */
import { localDateTime } from '../../src/domain/dates'
import { is } from '../../src/domain/flags'
import { inYuan } from '../../src/domain/money/money'
import type {
  DeskClaim,
  DeskOrder,
  DeskOrderDetail,
  DeskOrderLine,
  DeskParcel,
  OrderUnits,
} from '../../src/domain/sales/desk-order'
import { sendTypes } from '../../src/domain/sales/own-order'
import { styleName } from '../world/goods/goods'
import type { World } from '../world/index'
import { passed, type Carried, type Parcel } from '../world/parcels/parcels'
import { shop } from '../world/parcels/places'
import { isPaidWhole, type Claim } from '../world/sales/claims'
import {
  firstPrice,
  freightOf as postageOf,
  isBegun,
  paidFor,
  paymentOf,
  refundedFor,
  settlesAt,
  type Line,
  type Order,
  type Payment,
} from '../world/sales/order'
import { amountsInWords, ownClaimRecord, stateName } from './own-claims'
import { isShipment, leavesBefore, madeAt, ownOrder, sendTypeOf, signOf, type OrderOrShipment } from './own-orders'

const payTypes = { nothing: 0, outside: 1, cash: 3, beans: 4, points: 5 }
const WAITING = 101
const MOVING = 201

/**
 * Tells goods from other things that are carried, which have no price, points or style to read.
 * Whoever needs those fields has to ask this first.
 */
const isGoods = (line: Carried): line is Line => 'goods' in line

/** `leaves`: before which day, where it was ordered ahead and isn't there yet. */
function lineOf(line: Carried, leaves = ''): DeskOrderLine {
  const { id, name, options, picture, count, refund } = line
  // Both are for the whole line: two pieces at 1500, with 200 saved on each, give 3000 and 400, so
  // the original price is "34.00".
  const [price, saved] = isGoods(line) ? [line.price * line.count, line.saved * line.count] : [0, 0]
  // What it was called when it was ordered counts: so it has to be packed.
  const isAsOrdered = isGoods(line) && line.style.formerName === undefined && styleName(line.goods, line.style) === line.options
  // A choice holds one position per group: [1, 0] means the second value of the first group and
  // the first of the second. If the goods or style are called something else by now, those
  // positions would show the new names, so the text from the order is shown as one attribute
  // instead.
  const chosen = isAsOrdered
    ? line.style.choice.map((value, group) => {
        const { attr_group_name, attr_list } = line.goods.attrGroups[group]
        const { attr_id, attr_name } = attr_list[value]
        return { attr_id, attr_group_name, attr_name }
      })
    : options
      ? [{ attr_group_name: isGoods(line) ? '规格' : '赏品', attr_name: options }]
      : []
  // The day of dispatch goes along as one more attribute, so that whoever packs sees it beside the
  // style.
  return {
    id,
    num: count,
    is_refunded: refund ? 1 : 0,
    attr_list: leaves ? [...chosen, { attr_group_name: '预售', attr_name: `${leaves}前发货` }] : chosen,
    total_price: inYuan(price),
    total_original_price: inYuan(price + saved),
    goods_info: { goods_attr: { pic_url: picture, cover_pic: picture, name } },
  }
}

/** What goods cost beside their price. */
function unitsOf({ lines }: OrderOrShipment): OrderUnits {
  // One entry per line, zeros included, so that the list keeps step with the order's lines: two
  // pieces at 50 points and a line without any give 100 and 0. If the sum is 0 the fields are left
  // out altogether.
  const points = lines.map((line) => (isGoods(line) ? line.points * line.count : 0))
  const exchange_count = points.reduce((sum, value) => sum + value, 0)
  return exchange_count ? { exchange_list: points.map((value) => ({ value })), price_name: '积分', exchange_count } : {}
}

/** The payments that count: of an order that nobody paid, the last one. */
function counted({ payments }: Order): Payment[] {
  const kept = payments.filter(({ state }) => state !== 'dropped')
  // totalOf reads the last entry of this, so an order needs at least one payment, even if it was
  // dropped.
  return kept.length ? kept : payments.slice(-1)
}

/** What an order comes to, in cents, with what is due later. */
function totalOf(own: OrderOrShipment): number {
  if (isShipment(own)) return own.price
  const payments = counted(own)
  // Only the last payment's later part is still to come; the earlier ones have become payments of
  // their own. A deposit of 1000 with 4000 later makes 5000, and so does 1000 plus 4000 once the
  // second payment is there.
  return payments.reduce((sum, { price }) => sum + price.due, 0) + payments[payments.length - 1].price.later
}

/**
 * A shipment's price is its postage, so it is both the total and the freight.
 */
const freightOf = (own: OrderOrShipment): number => (isShipment(own) ? own.price : postageOf(own))

export function deskOrder(own: OrderOrShipment, now: number): DeskOrder {
  const { address, person, lines } = own
  const freight = freightOf(own)
  // The buyer's record comes first, so that the fields below win where both have them. Without an
  // address the name stays empty, but the mobile falls back to the person's own.
  return {
    ...ownOrder(own, now),
    seller_remark: '',
    name: address?.name ?? '',
    nickname: person.nickname,
    mobile: address?.mobile ?? person.mobile,
    detail: lines.map((line) => lineOf(line, leavesBefore(own, line, now))),
    total_pay_price: inYuan(totalOf(own)),
    express_price: inYuan(freight),
    is_show_express: freight ? 1 : 0,
    plugin_data: unitsOf(own),
  }
}

/** What paid it, in part or whole: the world outside before the purses. What cost nothing wasn't paid at all. */
function payTypeOf(own: OrderOrShipment): number {
  if (isShipment(own)) return own.money ? payTypes.outside : own.price ? payTypes.cash : payTypes.nothing
  // Once an order has begun, what was really paid counts; before that, the price of the payment it
  // has.
  const { money, cash, beans, points } = isBegun(own) ? paidFor(own) : paymentOf(own).price
  if (money) return payTypes.outside
  if (cash) return payTypes.cash
  if (beans) return payTypes.beans
  return points ? payTypes.points : payTypes.nothing
}

/**
 * Rounded up, so that the countdown doesn't reach 0 early: 1500 ms left are 2 seconds. A moment
 * that has passed, is missing or never comes gives 0.
 */
const secondsUntil = (moment: number | undefined, now: number) =>
  moment === undefined || moment === Infinity ? 0 : Math.max(0, Math.ceil((moment - now) / 1000))

function withCourier(record: DeskParcel, parcel: Parcel, now: number): DeskParcel {
  const { rider } = parcel
  if (!rider) return record
  // Only the first entry counts here. If nothing has passed yet, the parcel is shown as moving.
  const isWaiting = passed(parcel, now)[0]?.leg === 'waiting'
  return { ...record, status: isWaiting ? WAITING : MOVING, city_name: rider.name, city_mobile: rider.mobile }
}

/** Where a courier brings it, and from where. */
function cityOf({ address }: OrderOrShipment): DeskOrderDetail['city'] {
  if (!address) return null
  const { latitude, longitude } = address
  const place = { latitude: Number(latitude), longitude: Number(longitude) }
  // Address and contact are the shop's, latitude and longitude those of the place it is brought
  // to.
  return { address: shop.address, contact_way: shop.contact_way, explain: `${shop.range}公里内由骑手配送`, ...place }
}

export function deskOrderDetail(own: OrderOrShipment, now: number): DeskOrderDetail {
  const { address, person, store, remark, state } = own
  const record = deskOrder(own, now)
  const goods = own.lines.reduce((sum, line) => sum + (isGoods(line) ? line.price * line.count : 0), 0)
  const saved = own.lines.reduce((sum, line) => sum + (isGoods(line) ? line.saved * line.count : 0), 0)
  const off = isShipment(own) ? 0 : firstPrice(own).off
  // What the parts of the price leave unexplained: goods of 10000 with 500 off and a total of 9000
  // leave 500, listed below as 5 yuan. For a shipment, freight and total cancel each other out.
  const more = goods + freightOf(own) - off - totalOf(own)
  const isRidden = is(record.send_type, sendTypes.rider)
  // Each countdown runs in one state alone and is 0 in the others. Parcels are matched with their
  // records by position, so both lists must have the same order. plugin_data is merged with the
  // record's own, or the points in it would be lost.
  return {
    ...record,
    sign: signOf(own),
    goods_type: own.lines.some((line) => isGoods(line) && line.secrets.length) ? 'ecard' : 'goods',
    created_at: localDateTime(madeAt(own)),
    remark,
    auto_confirm: state === 'sent' ? secondsUntil(own.dueAt, now) : 0,
    auto_cancel: state === 'unpaid' && !isShipment(own) ? secondsUntil(paymentOf(own).until, now) : 0,
    auto_sales: state === 'done' ? secondsUntil(settlesAt(own), now) : 0,
    user: { nickname: person.nickname },
    address: address?.address ?? '',
    pay_type: payTypeOf(own),
    detailExpress: (record.detailExpress ?? []).map((parcel, place) => withCourier(parcel, own.parcels[place], now)),
    total_goods_original_price: inYuan(goods + saved),
    member_discount_price: inYuan(saved),
    integral_deduction_price: 0,
    full_reduce_price: 0,
    back_price: 0,
    coupon_discount_price: inYuan(off),
    refunded: isShipment(own) ? '' : amountsInWords(refundedFor(own)),
    plugin_data: { ...record.plugin_data, discount_list: more ? [{ label: '定金膨胀', value: more / 100 }] : [] },
    store: store ?? null,
    city: isRidden ? cityOf(own) : null,
  }
}

/** What became of an exchange. */
export function exchangeInWords({ order, refund }: Claim): string {
  // The refund is looked at first: it means that no new goods came of the exchange.
  if (refund) return '商品已无货可换，已为买家退款'
  return order.toFetch?.length ? '换新商品已备好，等待买家到店领取' : '换新商品已发出'
}

/**
 * Until the buyer has named a carrier there is no parcel. After that it is one for the whole
 * claim, under the claim's id, and goods_num counts pieces: lines of 2 and 1 make 3.
 */
function returnedIn({ id, lines, way }: Claim): DeskParcel[] {
  if (!way) return []
  const goods_num = lines.reduce((sum, { count }) => sum + count, 0)
  const untold = { customer_name: '', merchant_remark: '', express_content: '', expressRelation: [] }
  return [{ id, send_type: 1, express: way.carrier, express_no: way.no, goods_num, ...untold }]
}

export function deskClaim(world: World, claim: Claim): DeskClaim {
  const { order, lines } = claim
  const record = ownClaimRecord(world, claim)
  const { refund_price, reality_refund_price } = record
  const refund_status_cn = stateName(claim)
  // The record's prices are turned into text, and its state is replaced by the name the desk uses,
  // under both keys. lineOf is called with the line alone: handed to map directly, it would take
  // the position for a day of dispatch.
  return {
    ...record,
    refund_status_cn,
    refund_price: String(refund_price),
    is_whole: isPaidWhole(claim) ? 1 : 0,
    reality_refund_price: String(reality_refund_price),
    status_cn: refund_status_cn,
    order_id: order.id,
    send_type: sendTypeOf(order),
    order: { name: order.address?.name ?? order.person.nickname, mobile: order.address?.mobile ?? order.person.mobile },
    detail: lines.map((line) => lineOf(line)),
    detailExpress: returnedIn(claim),
    is_send: 1,
  }
}
