/*
 * Prices, places and repays orders of the market and tells what became of their payments. wishIn
 * turns the form into a wish, which trail only prices and create makes into an order; repay_trail
 * and re_create do the same two steps for an order that exists, found through orderIn. Both
 * previews end in trailRecord, and both orders end in due, which either reports success or hands
 * out the payment text. The app later asks paymentResult with the payment's number.
 */
import type { Value } from '../../src/domain/answers'
import { codes } from '../../src/domain/api-response'
import { localDateTime } from '../../src/domain/dates'
import {
  GONE,
  NEARBY_ONLY,
  preSaleKinds,
  type MarketOrderForm,
  type MarketTerms,
  type MarketWish,
} from '../../src/domain/goods/market-goods'
import { inYuan } from '../../src/domain/money/money'
import { answer, type Call, type Handlers } from '../handler'
import { aheadInWords } from '../records/market-goods'
import { refuse } from '../world/refusal'
import {
  isPaidFor,
  paymentOf,
  restTime,
  whyOver,
  type Line,
  type Order,
  type Payment,
  type Price,
  type Wish,
} from '../world/sales/order'
import { piecesOf, sold } from './market-goods'
import { tickedTerms } from './order-terms'

/**
 * A remark that is too long is cut to 200 characters, not refused.
 */
const remarkIn = ({ text }: Call<{ remark: string }>) => text('remark').slice(0, 200)
/**
 * The coupon comes after the spread, so postage_coupon_id decides it whatever tickedTerms returns.
 */
const termsIn = (call: Call<MarketTerms>) => ({ ...tickedTerms(call, 'beans'), coupon: call.number('postage_coupon_id') })

/**
 * Renames the fields of an order's address to those of the form. Parts that the address lacks
 * become empty text, and a missing id becomes 0.
 */
const receiverOf = ({
  id = 0,
  name,
  mobile,
  province = '',
  city = '',
  district = '',
  detail = '',
}: NonNullable<Order['address']>) => ({
  id,
  user_name: name,
  phone: mobile,
  province,
  city,
  county: district,
  detail,
})

/** What is bought in the market, whose cart the mall shares. Without an address it can still be priced, but not ordered. */
function wishIn(call: Call<MarketTerms & MarketWish>): Wish {
  const { world, records, me, number } = call
  const asked = records('goods')
  if (!asked.length) refuse('请选择商品')
  const pieces = asked.map((line) => {
    const goods = sold(world, line.number('goods_id'))
    if (!goods) return refuse(GONE)
    // The market sends by parcel only, so one goods with another way of delivery refuses the whole
    // wish.
    if (goods.delivery !== 'express') refuse(NEARBY_ONLY)
    return piecesOf(goods, line.number('rule_id'), line.number('num'), asked.length === 1)
  })
  // Goods bought straight from their page have no cart id. The zeros are dropped, and when none
  // are left the wish has no cart to check or clear.
  const ids = asked.map((line) => line.number('cart_id')).filter(Boolean)
  const id = number('address_id')
  return {
    ...termsIn(call),
    seller: 'market',
    pieces,
    cart: ids.length ? { lines: world.carts.of(me().id), ids } : undefined,
    address: world.addresses.of(me().id).find((one) => one.id === id),
  }
}

/**
 * The payStatus of an order whose deposit is what would be paid now; the other cases get 0.
 */
const DEPOSIT = 1

function depositText(line: Line, { later }: Price, now: number): string {
  const { from, until } = restTime(line, now)
  return `尾款￥${inYuan(later)}，支付时间：${localDateTime(from)}至${localDateTime(until)}，逾期未付尾款，定金不予退还`
}

/** A priced order. `part` is what would be paid now. */
const trailRecord = ({ me, world }: Call, price: Price, lines: readonly Line[], part: Payment['part'], held?: Price) => {
  // When an order is repriced, held is what it has already taken from the purse, and it is added
  // back before the new share comes off. With 300 points in the purse, 50 held and 80 wanted now,
  // 270 are left.
  const { purse } = me()
  // The first line speaks for the whole order, so lines must not be empty.
  const { preSale } = lines[0]
  // For the rest payment, depositDiscount is found backwards from what is still due: goods 10000,
  // freight 1000, coupon 500 and due 8500 cents leave 2000 that the deposit covered.
  return {
    realPay: inYuan(price.money),
    totalPrice: inYuan(price.goods),
    totalNum: lines.reduce((sum, { count }) => sum + count, 0),
    postageFee: inYuan(price.freight),
    couponDiscount: inYuan(price.off),
    balanceDiscount: inYuan(price.beans),
    integralDiscount: inYuan(price.points),
    // What the deposit counts for, often more than was paid.
    depositDiscount: inYuan(part === 'rest' ? price.goods + price.freight - price.off - price.due : 0),
    // What is left when this order has taken its part.
    leftBalance: inYuan(purse.beans + (held?.beans ?? 0) - price.beans),
    leftIntegral: purse.points + (held?.points ?? 0) - price.points,
    // A coupon goes with the first payment, or not at all.
    freePostage: !price.freight || part === 'rest',
    orderList: lines.map(({ picture, name, options, preSale: ahead, price: one, count }) => ({
      cover_pic: picture,
      name,
      rule: [options, aheadInWords({ preSale: ahead })].filter(Boolean).join(' '),
      price: inYuan(one),
      num: count,
    })),
    isPreGoods: Number(Boolean(preSale)),
    preGoodsType: preSale && (preSale.deposit ? preSaleKinds.deposit : preSaleKinds.everything),
    payStatus: part === 'deposit' ? DEPOSIT : 0,
    pre_pay_text: part === 'deposit' ? depositText(lines[0], price, world.now()) : '',
  }
}

/** 0 when nothing is left to pay, else the text for Alipay with the number that its result is asked by. */
export function due({ world }: Call, order: Order, payment: Payment) {
  // A payment can be settled already, with nothing left to bill; then the app gets no payment
  // page.
  if (payment.state === 'paid') return answer({ msg: '支付成功' })
  return answer({ code: codes.webPayment, msg: payment.no, data: { pay_html: world.sales.bill(order, payment) } })
}

/** What became of a payment, by its number. */
export function paymentResult({ world, me, text }: Call<{ order_no: string }>) {
  // The payment is looked up together with the person, not by its number alone.
  const { order, payment } = world.sales.payment(me(), text('order_no'))
  if (payment.state === 'paid') return answer({ msg: '支付成功' })
  if (payment.state === 'open') return answer({ code: codes.unconfirmed, msg: '订单尚未支付' })
  // Neither paid nor open means that this payment is over, so the text says why and whether the
  // money went back.
  const msg = `${whyOver(order, payment)}${world.bank.isRefunded(payment.no) ? '，本次付款已原路退回' : ''}`
  // The order may have been paid for all the same; then the text is told as a success and not as a
  // refusal.
  return isPaidFor(order, payment) ? answer({ msg }) : refuse(msg)
}

const orderIn = ({ world, me, number }: Call<{ id: Value }>) => world.sales.own(me(), number('id'))

export const marketCheckout = {
  trail(call: Call<MarketTerms & MarketWish>) {
    const { world, me } = call
    const wish = wishIn(call)
    const price = world.sales.price(me(), wish)
    // Only looks at the stock and the cart; trail makes no order.
    world.stock.check(me().id, wish.pieces)
    world.sales.checkCart(wish)
    // Something to pay later means that only the deposit is due now.
    return trailRecord(call, price, world.sales.lines(me(), wish), price.later ? 'deposit' : 'all')
  },
  repay_trail(call: Call<MarketTerms & { id: Value }>) {
    const order = orderIn(call)
    // held is the price as the order stands, while price below follows the terms in this call. The
    // page needs both to show what a change would do.
    const { part, price: held, coupon } = paymentOf(order)
    const price = call.world.sales.reprice(order, termsIn(call))
    const { address, remark, lines } = order
    // The ticks are read from the stored payment and not from the call, so the page can open with
    // what the order uses already.
    const chosen: MarketTerms = {
      use_balance: Number(held.beans > 0),
      use_integral: Number(held.points > 0),
      postage_coupon_id: coupon,
    }
    return { ...trailRecord(call, price, lines, part, held), remark, chosen, address: address && receiverOf(address) }
  },

  create(call: Call<MarketOrderForm & MarketWish>) {
    const { sales, addresses } = call.world
    const wish = wishIn(call)
    // It goes where the person wanted, or nowhere.
    const address = call.number('address_id') ? addresses.get(call.me().id, call.number('address_id')) : undefined
    // The address replaces the one in the wish, where an unknown id had quietly become undefined.
    // Here the id goes to addresses.get, and without an id the order is passed on with no address.
    const order = sales.order(call.me(), { ...wish, address, remark: remarkIn(call) })
    return due(call, order, order.payments[0])
  },
  re_create(call: Call<MarketOrderForm & { id: Value }>) {
    const { sales } = call.world
    const order = orderIn(call)
    // change runs first and returns the payment under the new terms; that one is billed, not the
    // payment from before.
    return due(call, order, sales.change(order, { ...termsIn(call), remark: remarkIn(call) }))
  },

  order_result: paymentResult,
} satisfies Handlers
