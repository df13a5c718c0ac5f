/*
 * Takes a buyer's claims: the money back for a paid order, or a refund or an exchange of a single
 * line; it also lists, shows and withdraws them. A new claim goes through fixed steps: find the
 * buyer's own order, check that its state still allows this claim, read the form, and only then
 * hand all of it to world.claims.ask. refuse ends the call, so a failed step leaves no claim
 * behind.
 */
import type { Value } from '../../src/domain/answers'
import { inYuan, typedAmount } from '../../src/domain/money/money'
import { ownClaimTypes, type OwnClaimForm } from '../../src/domain/sales/own-claim'
import { claimable } from '../../src/domain/sales/own-order'
import { lengthOf } from '../../src/domain/typed'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { returnedOrder } from '../records/own-claims'
import { ownOrder } from '../records/own-orders'
import { refuse } from '../world/refusal'
import type { ClaimKind, ClaimForm } from '../world/sales/claims'
import type { Order, Seller } from '../world/sales/order'
import { worthOf } from '../world/sales/shares'
import { sendBack } from './market-claims'
import { sentPictures } from './sent-pictures'

/**
 * An order of another seller, such as market, is refused in orderIn and left out of the list.
 */
const sellers: readonly Seller[] = ['mall', 'points', 'sale', 'tmall']
/**
 * The one status that the list answers to, and its default; other values are refused.
 */
const CLAIMS = 5
const MOST_PICTURES = 6
const LONGEST = 200

function orderIn({ world, me, number }: Call<{ id: Value }>): Order {
  const order = world.sales.own(me(), number('id'))
  return sellers.includes(order.seller) ? order : refuse('订单不存在')
}

function formIn(call: Call<Partial<OwnClaimForm>>, kind: ClaimKind): ClaimForm {
  const { text } = call
  const [reason, remark, mobile] = [text('cause'), text('remark'), text('mobile')]
  // Reason and remark are refused when too long, whereas goods_status is silently cut to the same
  // length.
  if ([reason, remark].some((words) => lengthOf(words) > LONGEST)) refuse(`最多可填${LONGEST}个字`)
  const pictures = sentPictures(call, call.texts('image_list'), MOST_PICTURES)
  return { kind, reason, goodsState: text('goods_status').slice(0, LONGEST), remark, mobile, pictures }
}

/** How much is to be paid back, in cents: everything that is owed, unless somebody means less. */
export function refundIn({ text, cents }: Call<{ refund_price?: Value }>, owed: number): number {
  // With 5000 cents owed, an empty price means 5000, '20.50' means 2050, and '60' is refused. Text
  // that typedAmount would change is refused, too. Zero passes only where nothing is owed.
  const price = text('refund_price')
  const most = price ? cents('refund_price') : owed
  if (typedAmount(price) !== price) refuse('退款金额最多两位小数')
  if (owed && !most) refuse('请填写退款金额')
  return most > owed ? refuse(`最多可退款${inYuan(owed)}`) : most
}

/** What can be asked for in an order of the mall now: all of it, or single goods. */
function check(call: Call, order: Order, wanted: ReturnType<typeof claimable>): void {
  // Worked out again from the order as it is now, because the page that the buyer acts on may be
  // out of date.
  if (claimable(ownOrder(order, call.world.now())) !== wanted) refuse('订单状态已变化，请刷新后重试')
}

/** Nothing has left yet: its buyer wants all of the money back. */
export function cancelPaid(call: Call<Partial<OwnClaimForm> & { id: Value }>) {
  const order = orderIn(call)
  check(call, order, 'order')
  // Lines that already have a refund stay out of the claim.
  const open = order.lines.filter(({ refund }) => !refund)
  call.world.claims.ask(order, open, formIn(call, 'refund'))
  return answer({ msg: '提交成功，请等待商家审核' })
}

export const ownClaims = {
  list(call: Call<{ page: Value; status: Value }>) {
    const { world, me, number } = call
    if (number('status', CLAIMS) !== CLAIMS) refuse('请在我的订单中查看')
    // The Set keeps an order with several claims from being listed more than once, so the pages
    // count orders, not claims.
    const orders = [...new Set(world.claims.of(me()).map(({ order }) => order))].filter(({ seller }) => sellers.includes(seller))
    const { rows, pages } = pageOf(orders, number('page', 1))
    return { list: rows.map((order) => returnedOrder(world, order)), pagination: { page_count: pages } }
  },
  detail: (call: Call<{ id: Value }>) => ({ detail: returnedOrder(call.world, orderIn(call)) }),

  refund(call: Call<OwnClaimForm & { id: Value; detail_id: Value }>) {
    const order = orderIn(call)
    check(call, order, 'line')
    const line = order.lines.find(({ id }) => id === call.number('detail_id')) ?? refuse('商品不存在')
    // Looks the kind up by its number. An unknown number gives undefined, which is refused on the
    // next line.
    const kind = (Object.keys(ownClaimTypes) as ClaimKind[]).find((kind) => ownClaimTypes[kind] === call.number('type'))
    const form = formIn(call, kind ?? refuse('请选择售后类型'))
    // A function, so that nothing is worked out for an exchange, which has no amount.
    const owed = () => worthOf(call.world.sales.owed(order, [line]).amounts)
    const most = kind === 'exchange' ? undefined : refundIn(call, owed())
    call.world.claims.ask(order, [line], { ...form, most })
    return answer({ msg: '提交成功，请等待商家审核' })
  },
  refund_cancel({ world, me, number }: Call<{ refund_id: Value }>) {
    // Found among the person's own claims first, so that a refund_id of somebody else's is not
    // passed on.
    world.claims.withdraw(world.claims.own(me(), number('refund_id')))
    return answer({ msg: '已撤销申请' })
  },
  refund_express: sendBack,
} satisfies Handlers
