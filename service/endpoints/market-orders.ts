/*
 * Lists a buyer's market orders and lets them cancel one or confirm its arrival. Each call on a
 * single order goes through orderIn, and those that change it also through forAction, which checks
 * the action against the order as it stands now. The world is touched only after that.
 */
import type { Value } from '../../src/domain/answers'
import { marketActions, marketStates, type MarketAction } from '../../src/domain/sales/market-order'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { isInPayment, marketOrder, marketOrderDetail } from '../records/market-orders'
import { refuse } from '../world/refusal'
import type { Order } from '../world/sales/order'

/**
 * An order of another seller is refused as not existing, even if it belongs to this person.
 */
const orderIn = ({ world, me, number }: Call<{ id: Value }>): Order => {
  const order = world.sales.own(me(), number('id'))
  return order.seller === 'market' ? order : refuse('订单不存在')
}

/** An order with which its buyer may do this now. */
function forAction(call: Call<{ id: Value }>, action: MarketAction): Order {
  const order = orderIn(call)
  const isAllowed = marketActions(marketOrder(order, call.world.now())).includes(action)
  return isAllowed ? order : refuse('订单状态已变化，请刷新后重试')
}

export const marketOrders = {
  shop_list({ world, me, number }: Call<{ limit: Value; page: Value; status: Value }>) {
    // Finds the state's name from its number. An unknown number gives no name, so no order matches
    // and the list is empty.
    const state = (Object.keys(marketStates) as (keyof typeof marketStates)[]).find(
      (name) => marketStates[name] === number('status', marketStates.unpaid),
    )
    // Unpaid orders are picked by isInPayment instead of by their state alone.
    const isWanted = (order: Order) => (state === 'unpaid' ? isInPayment(order) : order.state === state)
    const found = world.sales.of(me(), 'market').filter(isWanted)
    const { rows, pages } = pageOf(found, number('page', 1), number('limit', 10))
    return { data: rows.map((order) => marketOrder(order, world.now())), last_page: Math.max(1, pages) }
  },
  shop_detail: (call: Call<{ id: Value }>) => marketOrderDetail(orderIn(call), call.world.now()),
  order_cancel(call: Call<{ id: Value }>) {
    call.world.sales.cancel(forAction(call, 'cancel'))
    return answer({ msg: '订单已取消' })
  },
  received(call: Call<{ id: Value }>) {
    call.world.parcels.receive(forAction(call, 'receive'))
    return answer({ msg: '已确认收货' })
  },
} satisfies Handlers
