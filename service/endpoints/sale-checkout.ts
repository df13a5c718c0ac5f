/*
 * Previews and places the order for one piece from a flash sale. Both steps build the wish anew
 * with saleWish, so its checks on the goods, the delivery and the stock run again at submission,
 * and nothing has to be kept between the two.
 */
import type { Value } from '../../src/domain/answers'
import { NEARBY_ONLY } from '../../src/domain/goods/market-goods'
import { inYuan } from '../../src/domain/money/money'
import { answer, type Call, type Handlers } from '../handler'
import { saleStyle } from '../world/goods/goods'
import { refuse } from '../world/refusal'
import { pursesIn } from './order-terms'

/** One piece of a goods in its flash sale, which each person can have once. */
function saleWish({ world, number, me }: Call<{ goods_id: Value }>) {
  const goods = world.goods.byId(number('goods_id'))
  if (!goods?.flashSale || goods.withdrawn) return refuse('该商品已删除或已下架')
  if (goods.delivery !== 'express') refuse(NEARBY_ONLY)
  // The count is fixed here and not read from the form. The stock is checked for this person
  // together with the pieces, before either endpoint goes on.
  const pieces = [{ goods, style: saleStyle(goods), count: 1, inSale: true }]
  world.stock.check(me().id, pieces)
  return { seller: 'sale', pieces } as const
}

interface SaleOrderForm {
  goods_id: Value
  address_id: Value
  coupon_id: Value
  coupon_discount_price: Value
  pay_type: string
}

export const saleCheckout = {
  order_preview(call: Call<{ goods_id: Value }>) {
    const { pieces } = saleWish(call)
    const { name, pictures, flashSale } = pieces[0].goods
    return {
      price: inYuan(flashSale?.price ?? 0),
      goods_name: name,
      cover_pic: pictures.map((pic_url) => ({ pic_url })),
      address: call.world.addresses.of(call.me().id).map((address) => ({ ...address, is_default: String(address.is_default) })),
    }
  },
  order_submit(call: Call<SaleOrderForm>) {
    const { world, number, me, shown } = call
    // The properties are worked out from top to bottom, so a goods that saleWish refuses ends the
    // request before the address, coupon or purses are looked at, and nothing is ordered.
    world.sales.order(me(), {
      ...saleWish(call),
      address: world.addresses.get(me().id, number('address_id')),
      coupon: number('coupon_id'),
      purses: pursesIn(call, ['beans', 'cash']),
      shown,
    })
    return answer({ msg: '抢购成功' })
  },
} satisfies Handlers
