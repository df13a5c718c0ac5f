/*
 * Merges the partner handlers for goods, carts, checkout, orders and claims into one group and
 * adds two of its own: the coupons for a checkout and the freight for a number of pieces. Both
 * look up the goods themselves and hand the real work to shared helpers.
 */
import type { Value } from '../../../src/domain/answers'
import { inYuan } from '../../../src/domain/money/money'
import type { Call, Handlers } from '../../handler'
import { freightTo } from '../../world/parcels/freight'
import { refuse } from '../../world/refusal'
import { waresOf } from '../../world/sales/coupons'
import { partnerAdvancement } from '../advancement'
import { partnerCart } from '../carts'
import { couponPages } from '../coupon-sheets'
import { partnerDispatch } from '../dispatch'
import { partnerCheckout } from '../partner-checkout'
import { partnerClaims } from '../partner-claims'
import { partnerGoods } from '../partner-goods'
import { partnerLists } from '../partner-lists'
import { partnerOrders } from '../partner-orders'

/**
 * When two spread groups share a key, the later one wins, and the methods written out below win
 * over them all. The order of the spreads therefore matters once names overlap.
 */
export const jd = {
  ...partnerGoods,
  ...partnerAdvancement,
  ...partnerCheckout,
  ...partnerLists,
  ...partnerCart,
  ...partnerDispatch,
  ...partnerOrders,
  ...partnerClaims,
  /** For checkouts of several kinds; those of a single goods say which. */
  user_coupon_jd(
    call: Call<{
      advance_id?: Value
      goods_id?: Value
      page: Value
      payCount: Value
      payTotal: Value
      sort: Value
      sort_type: Value
    }>,
  ) {
    const { world, number } = call
    // An advancement card is tried first and an ordinary goods only when no card matches. With
    // neither, `is` stays undefined and the line carries just the total.
    const goods = world.advancements.cards.find(({ id }) => id === number('advance_id')) ?? world.goods.byId(number('goods_id'))
    return couponPages(call, [{ cents: call.cents('payTotal'), is: goods && waresOf(goods) }])
  },
  freight({ world, me, number, text }: Call<{ addressDetailStr: Value; sku_id: Value; sku_num: Value }>) {
    me()
    const pieces = number('sku_num')
    // Refused before the price is worked out, so a count of zero or less does not reach the
    // freight calculation.
    if (pieces < 1) refuse('请选择商品数量')
    // An unknown style leaves `goods` undefined and the worth at 0, and the freight is still asked
    // for. With a known style priced 2500, three pieces are worth 7500.
    const { goods, style } = world.goods.byStyle(number('sku_id')) ?? {}
    const worth = (style?.price ?? 0) * pieces
    const { freight, addressInfo } = freightTo(text('addressDetailStr'), pieces, goods && [goods], worth)
    return { totalFreight: inYuan(freight), addressInfo }
  },
} satisfies Handlers
