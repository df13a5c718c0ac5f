import type { Encoded } from '../../src/domain/answers'
import { inYuan } from '../../src/domain/money/money'
import type { MerchantForm, MerchantPreview, OrderPreview, SentOrderForm, SubmitGoods } from '../../src/domain/sales/order-form'
import type { Fields } from '../fields'
import { answer, type Call, type Handler } from '../handler'
import { choiceOf } from '../records/goods'
import { leavesAt } from '../records/market-goods'
import type { Pieces } from '../world/goods/stock'
import { isReached } from '../world/parcels/freight'
import { stores } from '../world/parcels/places'
import { Refusal, refuse } from '../world/refusal'
import { waresOf, type Line as CouponLine } from '../world/sales/coupons'
import { paymentOf, type Line, type Price, type Wish } from '../world/sales/order'
import { piecesOf, sold } from './market-goods'

const GONE = '该商品已删除或已下架'
/** The mall itself; no other merchant sells here. */
const MALL = 0

type Goods = Pick<Wish, 'seller' | 'pieces' | 'cart' | 'given' | 'win'>

/** What is ordered of a merchant; refuses what this person can't have. */
type Source = (call: Call, merchant: Fields<MerchantForm>) => Goods

/** Goods that are bought. What can be had for points costs points, whoever asks. */
const bought: Source = ({ world, me }, merchant) => {
  const wanted = merchant.records('goods_list')
  if (!wanted.length) refuse('请选择商品')
  const pieces = wanted.map(({ number }) => {
    const goods = world.goods.points.byId(number('id')) ?? sold(world, number('id'))
    if (!goods) return refuse(GONE)
    return piecesOf(goods, number('goods_attr_id'), number('num'), wanted.length === 1)
  })
  const forPoints = pieces.some(({ goods }) => world.goods.points.byId(goods.id))
  if (forPoints && pieces.length > 1) refuse('积分商品请单独兑换')
  const ids = wanted.map((line) => line.number('cart_id')).filter(Boolean)
  return { seller: forPoints ? 'points' : 'mall', pieces, cart: ids.length ? { lines: world.carts.of(me().id), ids } : undefined }
}

/** What coupons see of it. */
const couponLine = ({ price, count, goods }: Line): CouponLine => ({ cents: price * count, is: waresOf(goods) })
export function couponLinesIn(call: Call<{ form_data: Encoded<MerchantForm> }>): CouponLine[] {
  const merchant = call.record('form_data')
  if (!merchant.records('goods_list').length) return []
  return call.world.sales.lines(call.me(), bought(call, merchant)).map(couponLine)
}

interface Wanted {
  wish: Wish
  delivery: MerchantPreview['delivery']
  /** The goods that aren't brought to the address. */
  outOfReach: Line[]
}

/** Prices are told for whatever address there is. An order goes to the one that the person has seen, or nowhere. */
function wantedIn(call: Call<SentOrderForm>, source: Source, isOrder = false): Wanted {
  const { world, me } = call
  const form = call.record('form_data')
  const [merchant, ...others] = form.records('list')
  if (!merchant || others.length || merchant.number('mch_id') !== MALL) return refuse('商品信息有误，请重新选择')
  const goods = source(call, merchant)
  const { given } = goods
  // What was won comes by parcel, however the shop sells it by now.
  const [delivery, ...rest] = goods.pieces.map((piece) => (given ? 'express' : piece.goods.delivery))
  if (rest.some((way) => way !== delivery)) refuse('配送方式不同的商品请分开结算')

  const type = Number(delivery === 'city')
  const own = world.addresses.of(me().id, { type })
  const wantedId = type ? merchant.number('address_id') : form.number('address_id')
  const chosen =
    own.find(({ id }) => id === wantedId) ?? (isOrder && wantedId ? world.addresses.get(me().id, wantedId) : undefined)
  const proposed = isOrder ? undefined : (own.find((one) => !type || world.addresses.isInRange(one)) ?? own[0])
  const address = delivery === 'offline' ? undefined : (chosen ?? proposed)
  const store = delivery === 'offline' ? stores.find(({ id }) => id === merchant.number('store_id')) : undefined
  const isTooFar = (line: Line) =>
    Boolean(address) && !given && (type ? !world.addresses.isInRange(address!) : !isReached(line.goods, address!.province_id))
  const coupon = merchant.number('user_coupon_id')
  const wish: Wish = { ...goods, address, store, coupon, outside: true, shown: call.shown }
  return { wish, delivery, outOfReach: world.sales.lines(me(), wish).filter(isTooFar) }
}

/** The price, without a coupon that doesn't fit any more. */
function priced({ world, me }: Call, wish: Wish): { price: Price; coupon: number } {
  const { coupon = 0 } = wish
  try {
    return { price: world.sales.price(me(), wish), coupon }
  } catch (refusal) {
    if (!coupon || !(refusal instanceof Refusal)) throw refusal
    return { price: world.sales.price(me(), { ...wish, coupon: 0 }), coupon: 0 }
  }
}

/** What was ordered ahead says when it leaves, and that a deposit isn't all of its price. */
function aheadTerms({ preSale }: Line, given = false): { attr_group_name: string; attr_name: string }[] {
  if (!preSale) return []
  const { deposit, worth } = preSale
  const rest = `￥${inYuan(deposit)}抵￥${inYuan(worth)}，尾款另付，逾期未付不予退还`
  return [
    { attr_group_name: '预售', attr_name: leavesAt(preSale) },
    ...(deposit && !given ? [{ attr_group_name: '定金', attr_name: rest }] : []),
  ]
}

const submitGoods = (line: Line, { address_disabled, given }: { address_disabled: boolean; given?: boolean }): SubmitGoods => {
  const { goods, style, name, count, price, points } = line
  const saved = style.price - price
  return {
    name,
    num: count,
    cover_pic: goods.cover,
    goods_attr: { pic_url: style.picture },
    address_disabled,
    attr_list: [...choiceOf(goods, style), ...aheadTerms(line, given)],
    custom_currency: points ? [`${points * count}积分`] : [],
    total_original_price: inYuan(style.price * count),
    total_price: inYuan(price * count),
    discounts: saved ? [{ name: given ? '奖品免单' : '会员优惠', value: inYuan(-saved * count) }] : [],
  }
}

function preview(call: Call<SentOrderForm>, source: Source): OrderPreview {
  const { wish, delivery, outOfReach } = wantedIn(call, source)
  const { world, me } = call
  // It costs the same at every address and in every store.
  const somewhere = { address: undefined, store: delivery === 'offline' ? stores[0] : undefined }
  const { price, coupon } = priced(call, { ...wish, ...somewhere })
  // What was won lies aside, whatever the shop sells now.
  if (!wish.win) world.stock.check(me().id, wish.pieces)
  world.sales.checkCart(wish)
  world.sales.checkWin(wish)
  const lines = world.sales.lines(me(), wish)
  const isOut = ({ id }: Line) => outOfReach.some((line) => line.id === id)
  const wares = lines.map(couponLine)
  const merchant: MerchantPreview = {
    mch_name: '商城自营',
    delivery,
    user_coupon_id: coupon,
    goods_list: lines.map((line) => submitGoods(line, { address_disabled: isOut(line), given: wish.given })),
    express_price: inYuan(price.freight),
    coupon_count: world.coupons.of(me().id).filter((held) => world.coupons.off(held, wares)).length,
    coupon_price: inYuan(price.off),
    store: wish.store && { id: wish.store.id, name: wish.store.name, address: wish.store.address },
  }
  const address = world.addresses.of(me().id, { type: Number(delivery === 'city') }).find(({ id }) => id === wish.address?.id)
  return { list: [merchant], address: address ?? null, total_integral: price.points, total_price: inYuan(price.money) }
}

/** Makes the order. What is left to pay is paid on the payment page, by the number in the answer. */
function submit(call: Call<SentOrderForm>, source: Source) {
  const { wish, delivery, outOfReach } = wantedIn(call, source, true)
  const { world, me } = call
  if (delivery === 'offline' && !wish.store) refuse('请选择自提门店')
  if (outOfReach.length) refuse('部分商品不在配送范围内，请更换收货地址')
  const order = world.sales.order(me(), wish)
  const isDue = Boolean(world.sales.bill(order, order.payments[0]))
  return answer({ msg: '提交成功', data: { id: order.id, pay_id: isDue ? paymentOf(order).no : '' } })
}

export const mallCheckout = {
  order_preview: (call: Call<SentOrderForm>) => preview(call, bought),
  order_submit: (call: Call<SentOrderForm>) => submit(call, bought),
} satisfies Record<string, Handler>

/** What somebody has won or exchanged, and what proves it. */
export interface Win {
  /** One of its kind, such as "pond/5": it brings its goods once. */
  name: string
  /** Set aside under that name since it was won. */
  piece?: Pieces
}

/** The checkout for goods that cost nothing any more. `winOf` finds what this person has won, or refuses. */
export const checkoutOfWins = (winOf: (call: Call, merchant: Fields<MerchantForm>) => Win) => {
  const won: Source = (call, merchant) => {
    const { name: win, piece = refuse('该奖品无需兑换') } = winOf(call, merchant)
    return { seller: 'mall', pieces: [piece], given: true, win }
  }
  return {
    order_preview: (call: Call<SentOrderForm>) => preview(call, won),
    order_submit: (call: Call<SentOrderForm>) => submit(call, won),
  } satisfies Record<string, Handler>
}
