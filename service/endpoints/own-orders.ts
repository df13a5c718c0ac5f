/*
 * Shows people their orders and their lottery shipments in one list, and lets them confirm or
 * cancel. ownIn finds one of them by its id, forAction also checks that the action is possible
 * now, and the records module turns the result into what the app reads. isShipment tells the two
 * kinds apart where they differ, as in the field that holds their time.
 */
import type { Value } from '../../src/domain/answers'
import { DAY, readDate } from '../../src/domain/dates'
import { buyerActions, type BuyerAction } from '../../src/domain/sales/own-order'
import { finder } from '../../src/domain/search'
import { answer, rowsOf, type Call, type Handlers } from '../handler'
import {
  isShipment,
  ownOrder,
  ownOrderDetail,
  ownOrderOf,
  ownOrders,
  receiverOf,
  type OrderOrShipment,
} from '../records/own-orders'
import { payResult } from '../records/pay-result'
import { nameOf } from '../world/parcels/parcels'
import { refuse } from '../world/refusal'

const PARCEL_NOTICE = '赏品包裹请当面验收，如有破损请及时联系客服'

/** By the numbers of the tabs; 0 shows everything. */
const tabs: Record<number, OrderOrShipment['state']> = { 1: 'unpaid', 2: 'paid', 3: 'sent', 4: 'done' }

/** What somebody looks for: a number, a goods, who gets it, and from which day to which. */
function filterIn({ text, texts }: Call<{ dateArr: Value; keyword: Value }>): (own: OrderOrShipment) => boolean {
  // Made once for each request and then used for every order in the list.
  const isWanted = finder(text('keyword'))
  // Without dates both stay 0, which means no first and no last day.
  const [from = 0, to = 0] = texts('dateArr').map((date) => readDate(date))
  return (own) => {
    const { no, lines } = own
    const { name, mobile } = receiverOf(own)
    const at = isShipment(own) ? own.at : own.madeAt
    const holds = isWanted(no, name, mobile, ...lines.map(nameOf))
    // `to` is the start of the last day, so a DAY is added to count it in full: with October 1 as
    // both days, an order from 23:59 is found and one from midnight on October 2 is not.
    return at >= from && at < (to ? to + DAY : Infinity) && holds
  }
}

/**
 * The refusal reads the same whether the order belongs to somebody else or doesn't exist.
 */
const ownIn = ({ world, me, number }: Call<{ id: Value }>): OrderOrShipment =>
  ownOrderOf(world, me(), number('id')) ?? refuse('订单不存在')

/** An order with which its buyer may do this now. */
function forAction(call: Call<{ id: Value }>, action: BuyerAction): OrderOrShipment {
  // The actions are derived from the same record that the app is sent, with the time of this call.
  // An order that changed since the page was loaded is therefore refused, before anything is done
  // to it.
  const own = ownIn(call)
  return buyerActions(ownOrder(own, call.world.now())).includes(action) ? own : refuse('订单状态已变化，请刷新后重试')
}

export const ownOrderLists = {
  list(call: Call<{ dateArr: Value; keyword: Value; page: Value; status: Value }>) {
    const { world, me, number } = call
    // A status without an entry gives undefined and shows everything, just as 0 does.
    const wanted = tabs[number('status')]
    const isFound = filterIn(call)
    // Tab and search are applied before the page is cut out, so page 1 holds the first matches.
    const rows = rowsOf(ownOrders(world, me()), (own) => (!wanted || own.state === wanted) && isFound(own), number('page', 1))
    // Looks at all shipments of the person, so the notice appears in any tab and with any search.
    const isExpecting = world.lottery.shipments.of(me()).some(({ state }) => state === 'sent')
    return answer({ msg: isExpecting ? PARCEL_NOTICE : '', data: rows.map((own) => ownOrder(own, world.now())) })
  },
  /** Its page, and the list of its parcels, which shows those of the market, too. */
  detail(call: Call<{ id: Value }>) {
    const { world, me, number } = call
    const order = world.sales.find(number('id'))
    // A market order is let in here only for the person it belongs to; everything else, including
    // a market order of somebody else, has to pass ownIn.
    const own = order?.seller === 'market' && order.person === me() ? order : ownIn(call)
    // payResult is for orders; a shipment gets null.
    return { detail: ownOrderDetail(own, call.world.now()), result: isShipment(own) ? null : payResult(call.world, own) }
  },
} satisfies Handlers

export const ownOrderActions = {
  confirm(call: Call<{ id: Value }>) {
    call.world.parcels.receive(forAction(call, 'confirm'))
    return answer({ msg: '已确认收货' })
  },
  cancel(call: Call<{ id: Value }>) {
    const own = forAction(call, 'cancel')
    if (!isShipment(own)) call.world.sales.cancel(own)
    return answer({ msg: '订单已取消' })
  },
  /** At the counter: whose order this is; posted, it is handed over. */
  clerk_qr_code({ world, method, text }: Call<{ id: Value }>) {
    const order = world.sales.find(text('id')) ?? refuse('订单不存在')
    if (method === 'POST') world.parcels.handOver(order)
    return { detail: ownOrderDetail(order, world.now()) }
  },
} satisfies Handlers

/** How many orders wait for what. */
export function overview({ world, me }: Call) {
  // Collected into an array once, because the states are gone through four times below.
  const states = [...ownOrders(world, me())].map(({ state }) => state)
  const count = (wanted: OrderOrShipment['state']) => states.filter((state) => state === wanted).length
  return { prePay: count('unpaid'), preDeliver: count('paid'), preReceive: count('sent'), complete: count('done') }
}
