/*
 * Answers the app's calls for giving back goods of market orders, from the preview of a refund to
 * the return parcel. The preview and the application both pass through wishIn, so the goods shown
 * and the goods asked for are picked by the same rules. The later steps start from a claim's id
 * and look the claim up for the person calling. A refusal ends the call at once, so checks stand
 * ahead of the call that changes the world.
 */
import type { Value } from '../../src/domain/answers'
import { inYuan } from '../../src/domain/money/money'
import { isMobile } from '../../src/domain/parcels/address'
import type { MarketClaimWish, RefundTrail } from '../../src/domain/sales/market-claim'
import { claimTypes, marketActions } from '../../src/domain/sales/market-order'
import type { ReturnForm } from '../../src/domain/sales/own-claim'
import { lengthOf } from '../../src/domain/typed'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { marketClaimEntry, marketClaimDetail, statusOf } from '../records/market-claims'
import { marketOrder, marketOrderDetail } from '../records/market-orders'
import { refuse } from '../world/refusal'
import type { Claim, ClaimKind } from '../world/sales/claims'
import { hasLeft, type Line, type Order } from '../world/sales/order'
import { worthOf } from '../world/sales/shares'
import { sentPictures } from './sent-pictures'

const MOST_PICTURES = 4
const LONGEST = 300
/**
 * With this refund_way the lines named in detail are taken; with another value, the lines neither
 * refunded nor claimed yet.
 */
const SOME = 2

/**
 * Looks claimTypes up backwards, from the app's number to the name used inside. A number that
 * matches no entry is refused rather than given a default.
 */
const kindOf = ({ number }: Call<MarketClaimWish>): ClaimKind =>
  (Object.keys(claimTypes) as ClaimKind[]).find((kind) => claimTypes[kind] === number('refund_type')) ?? refuse('请选择售后类型')

/** What an application is about: goods of an order that can be given back now, in that way. */
function wishIn(call: Call<MarketClaimWish>): { order: Order; lines: Line[]; kind: ClaimKind } {
  const { world, me, number, records } = call
  const order = world.sales.own(me(), number('order_id'))
  const isOpen = order.seller === 'market' && marketActions(marketOrder(order, world.now())).includes('claim')
  if (!isOpen) refuse('订单状态已变化，请刷新后重试')
  const wanted = records('detail').map((line) => line.number('detail_id'))
  const lines = order.lines.filter(({ id, refund, claimed }) =>
    number('refund_way') === SOME ? wanted.includes(id) : !refund && !claimed,
  )
  const kind = kindOf(call)
  // Money alone can't be asked for once some of the chosen goods have left. An order still in
  // state paid has then been sent in part, which decides between the two messages.
  if (kind === 'refund' && lines.some((line) => hasLeft(order, line)))
    refuse(order.state === 'paid' ? '所选商品已有部分发出，请在全部发出后申请退货退款' : '商品已发出，请返回订单申请退货退款')
  return { order, lines, kind }
}

const ownClaim = ({ world, me }: Call, id: number): Claim => world.claims.own(me(), id)

export const marketClaims = {
  refund_trail(call: Call<MarketClaimWish>): RefundTrail {
    const { order, lines, kind } = wishIn(call)
    // The detail records must match order.lines one for one and in the same order, because
    // goods_list picks them by their place.
    const goods = marketOrderDetail(order, call.world.now()).detail
    return {
      order_price: inYuan(worthOf(call.world.sales.owed(order, lines).amounts)),
      total_num: lines.reduce((sum, { count }) => sum + count, 0),
      goods_list: kind === 'refund' ? [] : goods.filter((_, place) => lines.includes(order.lines[place])),
    }
  },
  refund_apply(call: Call<MarketClaimWish & { apply_refund_reason: string; refund_img: string; remark: string }>) {
    const { order, lines, kind } = wishIn(call)
    const reason = call.text('apply_refund_reason')
    if (!reason || lengthOf(reason) > LONGEST) refuse('请填写有效的申请理由')
    call.world.claims.ask(order, lines, { kind, reason, pictures: sentPictures(call, call.texts('refund_img'), MOST_PICTURES) })
    return answer({ msg: '提交成功，请等待商家审核' })
  },
  // An empty result still reports one page.
  refund_list({ world, me, number }: Call<{ limit: Value; page: Value; status: Value }>) {
    const found = world.claims
      .of(me())
      .filter(({ order }) => order.seller === 'market')
      .filter((claim) => statusOf(claim) === number('status', 1))
    const { rows, pages } = pageOf(found, number('page', 1), number('limit', 10))
    return { data: rows.map((claim) => marketClaimEntry(claim, world.now())), last_page: Math.max(1, pages) }
  },
  refund_detail: (call: Call<{ id: Value }>) => marketClaimDetail(call.world, ownClaim(call, call.number('id'))),
  refund_cancel(call: Call<{ order_id: Value; refund_id: Value }>) {
    call.world.claims.withdraw(ownClaim(call, call.number('refund_id')))
    return answer({ msg: '已取消申请' })
  },
  refund_express: sendBack,
} satisfies Handlers

/** Somebody has sent the goods back, and tells how. */
export function sendBack(call: Call<ReturnForm>) {
  const { number, text } = call
  const [mobile, no, carrier] = [text('refund_phone'), text('refund_express'), text('refund_express_name')]
  if (!isMobile(mobile)) refuse('请填写正确的手机号')
  if (!no) refuse('请填写正确的快递单号')
  if (!carrier) refuse('请填写正确的快递公司')
  call.world.claims.sendBack(ownClaim(call, number('refund_id')), { mobile, no, carrier })
  return answer({ msg: '提交成功，请等待商家收货' })
}
