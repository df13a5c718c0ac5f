/*
 * Lets the shop find, read, give up and pay back orders. Sales and shipments of prizes are treated
 * as one kind of order nearly throughout, and part ways where one is given up. Reading goes from a
 * filter over the merged orders or the claims to the records that shape the rows. Changes look at
 * the state anew before they touch anything, and refuse if it no longer allows them.
 */
import type { Value } from '../../../src/domain/answers'
import { DAY, readDate } from '../../../src/domain/dates'
import { is, type Flag } from '../../../src/domain/flags'
import { orderTabs } from '../../../src/domain/sales/desk-order'
import { claimDecisions, ownClaimStates } from '../../../src/domain/sales/own-claim'
import { sellerActions, type SellerAction } from '../../../src/domain/sales/own-order'
import { finder } from '../../../src/domain/search'
import { answer, pageOf, rowsOf, type Call, type Handlers } from '../../handler'
import { deskClaim, deskOrder, deskOrderDetail, exchangeInWords } from '../../records/desk-orders'
import { isShipment, madeAt, ownOrder, type OrderOrShipment } from '../../records/own-orders'
import { backwards, merged } from '../../world/grouped'
import type { World } from '../../world/index'
import { isClaimed, nameOf } from '../../world/parcels/parcels'
import { refuse } from '../../world/refusal'
import { isPaidWhole, type Claim, type ClaimState } from '../../world/sales/claims'
import { worthOf } from '../../world/sales/shares'
import { refundIn } from '../own-claims'

const CHANGED = '订单状态已变化，请刷新后重试'

/**
 * Paid is not enough: there has to be an address, and sending must be among what the seller may do
 * now.
 */
const canSend = (own: OrderOrShipment, now: number) =>
  own.state === 'paid' && own.address !== undefined && sellerActions(ownOrder(own, now)).includes('send')

/** By the numbers of the list's filters; any other shows all. */
const orderFilters: Record<string, (own: OrderOrShipment, now: number) => boolean> = {
  0: ({ state }) => state === 'unpaid',
  1: canSend,
  2: ({ state }) => state === 'sent',
  3: ({ state }) => state === 'done',
  // Wanted back before any parcel was made. Once one has left, the order is no longer found here.
  4: (own) => own.state === 'paid' && !own.parcels.length && isClaimed(own),
  5: ({ state }) => state === 'closed',
}
/** Nothing happens without somebody of the shop. */
const awaitsShop = ({ state, needsPeople }: Claim) => state === 'asked' || (state === 'returning' && Boolean(needsPeople))

const isIn =
  (...states: ClaimState[]) =>
  ({ state }: Claim) =>
    states.includes(state)
const claimFilters: Record<string, (claim: Claim) => boolean> = {
  0: awaitsShop,
  1: isIn('agreed', 'returning'),
  2: isIn('done', 'refused', 'withdrawn', 'lapsed'),
}

/** Everything that people have ordered, with prizes that they have sent out of their bags; the latest first. */
const allOrders = ({ sales, lottery }: World): Iterable<OrderOrShipment> =>
  merged<OrderOrShipment>(madeAt, backwards(sales.all), backwards(lottery.shipments.all))

export function orderIn({ world: { sales, lottery }, text }: Call<{ id: Value; order_no?: Value }>): OrderOrShipment {
  // Sales are searched first, and shipments of prizes just where no sale has the number.
  const find = (number: string): OrderOrShipment | undefined => sales.find(number) ?? lottery.shipments.find(number)
  return find(text('id')) ?? find(text('order_no')) ?? refuse('订单不存在')
}

export const claimIn = (world: World, wanted: string): Claim =>
  world.claims.all().find(({ id, no }) => String(id) === wanted || no === wanted) ?? refuse('售后申请不存在')

/** What the shop looks for: a number, somebody, a goods, and from which day to which. */
function filterIn({ text }: Call<{ date_end: Value; date_start: Value; keyword: Value }>) {
  // The search and the dates are read once here, and the function returned is then run for many
  // orders.
  const [isNamed, from, to] = [finder(text('keyword')), readDate(text('date_start')), readDate(text('date_end'))]
  return (own: Pick<OrderOrShipment, 'no' | 'address' | 'person' | 'lines'>, at: number): boolean => {
    // The end day counts in full: a moment has to be before the midnight that follows it. Without
    // an end there is no limit.
    if (at < from || at >= (to ? to + DAY : Infinity)) return false
    const { no, address, person, lines } = own
    return isNamed(no, address?.name, address?.mobile, person.nickname, person.mobile, ...lines.map(nameOf))
  }
}

/** An order with which the shop may do this now. */
export function orderFor(call: Call<{ id: Value }>, ...wanted: SellerAction[]): { own: OrderOrShipment; action: SellerAction } {
  const own = orderIn(call)
  // Takes the first action in the seller's own order that the caller wants, so the order of
  // `wanted` makes no difference.
  const action = sellerActions(ownOrder(own, call.world.now())).find((one) => wanted.includes(one))
  return { own, action: action ?? refuse(CHANGED) }
}

/** How much waits for the shop. */
export const waitingFor = (world: World) => ({
  order_num: [...world.sales.waiting(), ...world.lottery.shipments.waiting()].filter((own) => canSend(own, world.now())).length,
  refund_num: world.claims.all().filter(awaitsShop).length,
})

export const orders = {
  order_list(call: Call<{ date_end: Value; date_start: Value; keyword: Value; num: Value; page: Value; status: Value }>) {
    const { world, number } = call
    const fits = filterIn(call)
    const page = number('page', 1)
    if (number('status', orderTabs.orders) === orderTabs.claims) {
      const isWanted = call.choice('num', claimFilters) ?? (() => true)
      const found = world.claims
        .all()
        .filter((claim) => isWanted(claim))
        .filter(({ at, order, no }) => fits(order, at) || fits({ ...order, no }, at))
      return { list: pageOf([...found].reverse(), page).rows.map((claim) => deskClaim(world, claim)) }
    }
    // A number without a filter shows everything.
    const isWanted = call.choice('num', orderFilters) ?? (() => true)
    const rows = rowsOf(allOrders(world), (own) => isWanted(own, world.now()) && fits(own, madeAt(own)), page)
    return { list: rows.map((own) => deskOrder(own, world.now())) }
  },

  /** An order, or with `status` 2 what somebody wants back of one. Messages know them by their number alone. */
  order_detail(call: Call<{ id: Value; order_no: Value; status: Value }>) {
    const { world, text, number } = call
    // A number that begins with SH is taken for that of a claim, even without `status`.
    const isClaim = number('status') === orderTabs.claims || text('order_no').startsWith('SH')
    if (!isClaim) return { order: deskOrderDetail(orderIn(call), world.now()) }
    const claim = claimIn(world, text('id') || text('order_no'))
    return { order: deskOrderDetail(claim.order, world.now()), detail: deskClaim(world, claim) }
  },

  /** The shop gives an order up, or agrees when its buyer wants to; not if it has been paid for, or its buyer has thought better of it, since it was shown. */
  order_cancel(call: Call<{ cancel_status: Value; id: Value; is_pay: Value }>) {
    const { claims, lottery, sales } = call.world
    const { own, action } = orderFor(call, 'agree', 'cancel')
    const { is_pay, cancel_status } = ownOrder(own, call.world.now())
    // A field that was not sent is no objection; just a value that differs from the present one
    // is.
    const isOther = (key: 'is_pay' | 'cancel_status', now?: Flag) => call.text(key) !== '' && !is(now, call.number(key))
    if (isOther('is_pay', is_pay) || isOther('cancel_status', cancel_status)) refuse(CHANGED)
    // Shipments come first, as they go back through the lottery whether the shop agrees or
    // cancels.
    if (isShipment(own)) lottery.shipments.cancel(own)
    else if (action === 'agree') claims.agreeToAll(own)
    else sales.giveUp(own)
    if (action === 'agree') return answer({ msg: '已同意取消，款项已退回' })
    // An order of which something has left doesn't close, so the words tell of the goods that were
    // still here.
    return answer({ msg: own.state === 'closed' ? '订单已取消' : '已取消未发出的商品，款项已退回' })
  },

  order_refund(call: Call<{ content: Value; id: Value; refund_price?: Value; status: Value }>) {
    const { world, text, number, agree } = call
    const { claims, sales } = world
    const claim = claimIn(world, text('id'))
    agree({ state: String(ownClaimStates[claim.state]) })
    const wanted = number('status')
    if (wanted === claimDecisions.decline) {
      claims.decline(claim, text('content').trim())
      return answer({ msg: '已拒绝' })
    }
    if (wanted === claimDecisions.received) {
      claims.takeBack(claim)
      return answer({ msg: claim.kind === 'exchange' ? exchangeInWords(claim) : '已确认收到退货' })
    }
    if (wanted !== claimDecisions.agree) refuse('请选择处理结果')
    // Lines that have their refund already are left out, so they are not paid back twice.
    const open = claim.lines.filter(({ refund }) => !refund)
    // The claim's own limit caps what the lines are worth: with 2000 owed and a limit of 1000,
    // 1000 is owed here.
    const owed = open.length ? Math.min(worthOf(sales.owed(claim.order, open).amounts), claim.most ?? Infinity) : 0
    // An exchange pays nothing back, so it has no amount, and the check below passes it by.
    const most = claim.kind === 'exchange' ? undefined : refundIn(call, owed)
    // Where everything has to be paid back, less than what is owed is refused before the claim
    // changes.
    if (most !== undefined && most < owed && isPaidWhole(claim)) refuse('商品尚未发出，须全额退款')
    claims.agree(claim, { answer: text('content').trim(), most })
    // The state is read after agreeing: a claim that is done by then has been paid back, and any
    // other still waits for the goods.
    return answer({ msg: claim.state === 'done' ? '已退款' : '已同意，等待买家寄回商品' })
  },
} satisfies Handlers
