/*
 * Sells electronic cards and shows people the orders that they have made for them. A purchase
 * finds goods and style, then places an order with the seller 'cards', and the handlers for orders
 * read back only what the caller has bought from that seller. Detail and confirmation share one
 * lookup, which refuses an order that is not among these. The secrets of a card are given out by
 * the detail alone, not by the list.
 */
import type { Value } from '../../src/domain/answers'
import { localDateTime } from '../../src/domain/dates'
import type { ShownPrice } from '../../src/domain/sales/order-form'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { refuse } from '../world/refusal'
import type { Order, OrderState } from '../world/sales/order'
import { pursesIn, shownIn } from './order-terms'

const NOTICE = '请先核对卡密能否正常使用，确认收货后不支持退换'

/** 1 not valid yet, 2 to be received, 3 done. */
const statuses: Partial<Record<OrderState, number>> = { unpaid: 1, paid: 1, sent: 2, done: 3 }
/**
 * A state without an entry gives 0. As ordersOf filters by this number, such an order is neither
 * listed nor found by its id.
 */
const statusOf = ({ state }: Order) => statuses[state] ?? 0

interface CardOrderForm extends ShownPrice {
  advance_id: Value
  detail_id: Value
  coupon_id: Value
  pay_type: string
}

/** How the cards of an order are used: the mall sells none among its goods. */
export const ecard = {
  index: (_: Call<{ order_id: Value }>): { content: string } => refuse('该订单没有使用说明'),
}

export function buyCard(call: Call<CardOrderForm>) {
  const { world, me, number } = call
  const goods = world.advancements.cards.find(({ id }) => id === number('advance_id'))
  // The style is looked for within the goods just found, so a detail_id that belongs to other
  // goods is refused like an unknown one.
  const style = goods?.styles.find(({ id }) => id === number('detail_id'))
  if (!goods || !style) return refuse('该商品不存在或已下架')
  const purses = pursesIn(call, ['beans', 'cash'])
  const pieces = [{ goods, style, count: 1 }]
  world.sales.order(me(), { seller: 'cards', pieces, coupon: number('coupon_id'), purses, shown: shownIn(call) })
  return answer({ msg: '购买成功，卡密已发放' })
}

const ordersOf = ({ world, me }: Call) => world.sales.of(me(), 'cards').filter(statusOf)
const orderIn = (call: Call<{ id: Value }>) => ordersOf(call).find(({ id }) => id === call.number('id')) ?? refuse('订单不存在')

const record = (order: Order) => {
  // The first line can stand for the whole order because buyCard puts a single piece into each.
  const [{ name, options, count, picture }] = order.lines
  return {
    id: order.id,
    order_sn: order.no,
    status: statusOf(order),
    image: picture,
    coupon_name: `${name} ${options}`,
    num: count,
  }
}

export const cardOrders = {
  list(call: Call<{ order_sn: Value; page: Value; status: Value }>) {
    const wanted = call.number('status')
    // A status of 0 filters nothing, while 2 leaves just the orders that were sent.
    const orders = ordersOf(call).filter((order) => !wanted || statusOf(order) === wanted)
    return answer({ msg: NOTICE, data: pageOf(orders, call.number('page', 1)).rows.map(record) })
  },
  detail(call: Call<{ id: Value; order_sn: Value }>) {
    const order = orderIn(call)
    const [{ goods, secrets }] = order.lines
    // The offer may be gone by the time somebody opens the order. The two defaults then leave
    // use_info empty instead of failing.
    const { rules = [] } = call.world.advancements.offers.find(({ id }) => id === goods.id) ?? {}
    return {
      ...record(order),
      created_at: localDateTime(order.madeAt),
      info: { square_colour_icon: goods.cover, use_info: rules.map((name) => ({ name })) },
      detail: secrets,
    }
  },
  confirmOrder(call: Call<{ id: Value }>) {
    call.world.parcels.receive(orderIn(call))
    return answer({ msg: '已确认收货' })
  },
} satisfies Handlers
