/*
 * Lists a person's partner orders by tab and lets them cancel, confirm receipt and follow parcels.
 * The handlers for a single order find it through orderIn, except that an admin's delivery_list
 * searches more widely. Cancelling and receiving check the order's tab first and change the world
 * only after that check.
 */
import type { Value } from '../../src/domain/answers'
import { partnerStates } from '../../src/domain/sales/partner-order'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { partnerParcels, sentOrder, tabOf, waitingOrders } from '../records/partner-orders'
import { refuse } from '../world/refusal'
import type { Order } from '../world/sales/order'

const orderIn = ({ world, me, text }: Call<{ order_sn: Value }>): Order => {
  const order = world.sales.own(me(), text('order_sn'))
  // An order of one's own from another seller gets the answer that it does not exist.
  return order.seller === 'partner' ? order : refuse('订单不存在')
}

export const partnerOrders = {
  order_list({ world, me, number }: Call<{ page: Value; status: Value }>) {
    // Without a status the waiting tab is shown.
    const tab = number('status', partnerStates.waiting)
    const found = world.sales.of(me(), 'partner').filter((order) => tabOf(order) === tab)
    const { rows } = pageOf(found, number('page', 1))
    const isSent = tab === partnerStates.sent || tab === partnerStates.done
    // Paging counts orders, but flatMap can turn one unsent order into several entries, so such a
    // page may hold more entries than orders.
    return isSent ? rows.map((order) => sentOrder(order, world.now())) : rows.flatMap(waitingOrders)
  },
  /** The prizes that it was made of come back. */
  cancelle_order(call: Call<{ order_sn: Value }>) {
    const order = orderIn(call)
    // Both the partner's setting and the order's tab must allow it, and this has to come before
    // the refund.
    if (!call.world.partner.cancels || tabOf(order) !== partnerStates.waiting) refuse('该订单已不能取消')
    call.world.sales.refund(order)
    return answer({ msg: '订单已取消，进阶材料已退回赏袋' })
  },
  receipt(call: Call<{ order_sn: Value }>) {
    const order = orderIn(call)
    if (tabOf(order) !== partnerStates.sent) refuse('订单状态已变化，请刷新后重试')
    call.world.parcels.receive(order)
    return answer({ msg: '已确认收货' })
  },
  delivery_list(call: Call<{ order_sn: Value }>) {
    const { world, me, text } = call
    // An admin may look up orders of other people and other sellers; that search can find nothing,
    // hence the refusal below.
    const order = me().isAdmin ? world.sales.find(text('order_sn')) : orderIn(call)
    return partnerParcels(order ?? refuse('订单不存在'), world.now())
  },
} satisfies Handlers
