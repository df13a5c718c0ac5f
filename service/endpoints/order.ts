import { goodsComments } from '../comment-records'
import { couponsFor } from '../coupon-records'
import type { Call, Handlers } from '../handler'
import { refuse } from '../refusal'
import { waresOf, type Line } from '../world/coupons'
import { paymentOf } from '../world/sales/order'
import { drawOrders } from './draws/orders'
import { ownOrderActions } from './own-orders'
import { delivery, store_list } from './stores'
import { couriers } from './tracking'

/** What a merchant's part of an order form costs, as far as the shop knows the goods. */
function linesOf({ world, data }: Call): Line[] {
  let form: { goods_list?: { id?: unknown; num?: unknown; goods_attr_id?: unknown }[] } | null = null
  try {
    form = JSON.parse(String(data.form_data))
  } catch {
    // A form that doesn't parse orders nothing.
  }
  const ordered = Array.isArray(form?.goods_list) ? form.goods_list : []
  return ordered.flatMap((entry) => {
    const goods = world.goods.byId(Number(entry?.id))
    if (!goods) return []
    const style = goods.styles.find(({ id }) => id === Number(entry.goods_attr_id)) ?? goods
    const count = Math.max(1, Math.trunc(Number(entry.num)) || 1)
    return [{ cents: style.price * count, is: waresOf(goods) }]
  })
}

export const order = {
  ...drawOrders,
  ...ownOrderActions,
  ...couriers,
  appraise: goodsComments,
  delivery,
  store_list,
  /** By which number an order is paid, on the payment page. */
  list_pay_data({ world, me, number }) {
    const order = world.sales.own(me(), number('id'))
    if (!world.sales.bill(order)) refuse('订单已支付')
    return { id: paymentOf(order).no }
  },
  usable_coupon_list(call) {
    const { usable, unusable } = couponsFor(call, linesOf(call))
    return { list: call.number('is_cant_use_list') ? unusable : usable }
  },
} satisfies Handlers<'order'>
