import { isMobile } from '../../src/domain/address'
import { inYuan } from '../../src/domain/money'
import { answer, type Call, type Handlers } from '../handler'
import { refuse } from '../world/refusal'
import { freightTo, rates } from '../world/parcels/freight'
import { saleStyle } from '../world/goods/goods'
import type { Receiver, Spendable } from '../world/sales/order'
import type { Shown } from '../world/sales/shown'
import { partnerLines } from './partner-goods'

/** The ticked purses, as the app names them where two of them can pay. */
export const pursesIn = ({ text }: Call, both: readonly Spendable[]): readonly Spendable[] => {
  const alone: Record<string, Spendable> = { bag: 'beans', integral: 'points', market: 'cash' }
  const type = text('pay_type')
  return type === 'multiple' ? both : both.filter((purse) => purse === alone[type])
}

/** What was shown, where the order itself tells the price before the coupon, and what that takes off. */
export const shownIn = ({ cents, shown }: Call): Shown => ({
  ...shown,
  due: Math.max(0, cents('price') - cents('coupon_discount_price')),
})

/** An address that comes with the order, in one line. */
export function receiverIn({ text }: Call, prefix = 'consignee_'): Receiver {
  const [name, mobile, address] = ['name', 'mobile', 'address'].map((field) => text(prefix + field))
  if (!name || !isMobile(mobile)) refuse('请选择收货地址')
  return { name, mobile, address, province_id: Number(freightTo(address, 1).addressInfo.provinceId) }
}

export const partnerCheckout = {
  balance_pay(call) {
    const { world, text, number, me } = call
    const { sales, partner } = world
    if (!partner.sells) refuse('暂不支持余额支付！')
    const pieces = partnerLines(call)
    const lines = partner.carts.of(me().id)
    const ids = pieces.map(({ style }) => lines.find((line) => line.style === style)?.id ?? 0)
    const wish = {
      ...({ seller: 'partner', pieces, address: receiverIn(call), coupon: number('coupon_id') } as const),
      purses: pursesIn(call, ['points', 'beans']),
      shown: shownIn(call),
      cart: text('buy_type') === 'car' ? { lines, ids } : undefined,
    }
    sales.order(me(), wish)
    return answer({ msg: '支付成功' })
  },
} satisfies Handlers<'jd'>

/** One piece of a goods in its flash sale, which each person can have once. */
function saleWish({ world, number, me }: Call) {
  const goods = world.goods.byId(number('goods_id'))
  if (!goods?.flashSale || goods.withdrawn) return refuse('该商品已删除或已下架')
  const pieces = [{ goods, style: saleStyle(goods), count: 1, inSale: true }]
  world.stock.check(me().id, pieces)
  return { seller: 'sale', pieces } as const
}

export const saleCheckout = {
  order_preview(call) {
    const { pieces } = saleWish(call)
    const { name, pictures, flashSale } = pieces[0].goods
    return {
      price: inYuan(flashSale?.price ?? 0),
      goods_name: name,
      cover_pic: pictures.map((pic_url) => ({ pic_url })),
      address: call.world.addresses.of(call.me().id).map((address) => ({ ...address, is_default: String(address.is_default) })),
    }
  },
  order_submit(call) {
    const { world, number, me, shown } = call
    world.sales.order(me(), {
      ...saleWish(call),
      address: world.addresses.get(me().id, number('address_id')),
      coupon: number('coupon_id'),
      purses: pursesIn(call, ['beans', 'cash']),
      shown,
    })
    return answer({ msg: '抢购成功' })
  },
} satisfies Handlers<'panicBuying'>

/** What is missing for free freight, by the worth of the goods. */
export const freightPrompt = {
  jdFreightPrompt({ cents }) {
    const { freeFrom } = rates.partner
    const missing = Math.max(0, freeFrom - cents('price'))
    return { prompt: missing ? inYuan(missing) : 0, freight: inYuan(freeFrom) }
  },
} satisfies Handlers<'question'>
