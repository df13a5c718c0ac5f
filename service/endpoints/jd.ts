/*
 * Joins the partner's handlers into one group and adds its coupon list and freight. Where spread
 * parts share a key, the later one wins.
 */
import { couponPages } from '../coupon-records'
import type { Handlers } from '../handler'
import { refuse } from '../refusal'
import { yuan } from '../world/bank'
import { deliveryTo } from '../world/delivery'
import { partnerAdvancement } from './advancement'
import { partnerCheckout } from './checkout'
import { partnerCart } from './carts'
import { partnerDispatch } from './dispatch'
import { partnerClaims } from './partner-claims'
import { partnerGoods } from './partner-goods'
import { partnerLists } from './partner-lists'
import { partnerOrders } from './partner-orders'

export const jd = {
  ...partnerGoods,
  ...partnerAdvancement,
  ...partnerCheckout,
  ...partnerLists,
  ...partnerCart,
  ...partnerDispatch,
  ...partnerOrders,
  ...partnerClaims,
  // Coupons are measured against the total as one single line, not goods by goods.
  user_coupon_jd: (call) => couponPages(call, [{ cents: call.cents('payTotal') }]),
  freight({ me, number, text }) {
    // The result is dropped; the call itself is what ties the question to a person.
    me()
    const pieces = number('sku_num')
    // Fewer than one piece is refused before any delivery is worked out.
    if (pieces < 1) refuse('请选择商品数量')
    const { freight, addressInfo } = deliveryTo(text('addressDetailStr'), pieces)
    return { totalFreight: yuan(freight), addressInfo }
  },
} satisfies Handlers<'jd'>
