/*
 * Turns claims and orders of the world into the records that a buyer's after-sale pages work with.
 * afterSale describes one claim, with its words, goods, price and log. returnedOrder starts from
 * the buyer's own order record, adds what can still be paid back for the lines, and embeds the
 * earlier claims through afterSale. Nothing here changes the world.
 */
import { afterSaleStates, afterSaleTypes, type AfterSale, type ReturnedOrder, type ReturnLine } from '../../src/domain/after-sale'
import { localDateTime } from '../../src/domain/dates'
import { cancelStates } from '../../src/domain/own-order'
import { goodsPage } from '../goods-records'
import { yuan } from '../world/bank'
import { isPaidWhole, kindNames, type Claim, type ClaimState } from '../world/claims'
import type { World } from '../world/index'
import { paidFor, type Line, type Order } from '../world/sales/order'
import { worthOf } from '../world/sales/shares'
import { ownOrder } from './own-orders'

const stateNames: Record<ClaimState, string> = {
  asked: '待商家审核',
  agreed: '审核通过，请寄回商品',
  returning: '待商家收货',
  done: '售后完成',
  refused: '商家已拒绝',
  withdrawn: '已撤销',
}
const PAID_BACK = '已退款'

/**
 * A refund outweighs the state: a claim that is done reads "已退款" with one and "售后完成" without.
 */
const stateName = ({ state, refund }: Claim): string => (refund ? PAID_BACK : stateNames[state])

const goodsOf = ({ name, picture, count }: Line): ReturnLine['goods_info'] => ({
  goods: { cover_pic: picture, name },
  num: count,
  pic_url: picture,
})

const wordsOf = ({ reason, remark = '', mobile = '', pictures = [] }: Claim) => ({
  cause: reason,
  remark,
  mobile,
  image_list: pictures,
})

/** What went back, or would: an application that came to nothing keeps what it was about, whatever becomes of its goods. */
function priceOf({ sales }: World, { kind, state, order, lines, most = Infinity, refund, price }: Claim): number {
  // This has to come before the test for an exchange: one that ended in a refund shows what was
  // paid back, not 0.
  if (refund) return worthOf(refund.amounts)
  if (kind === 'exchange') return 0
  if (state === 'refused' || state === 'withdrawn') return price
  const open = lines.filter((line) => !line.refund)
  // The claim's own limit caps what the shop owes: 5000 owed with a limit of 3000 gives 3000, and
  // without a limit Infinity changes nothing. If all lines are refunded by now, there is nothing
  // to ask for.
  return open.length ? Math.min(worthOf(sales.owed(order, open).amounts), most) : 0
}

/** What somebody has asked for, as they and the shop see it. */
export function afterSale(world: World, claim: Claim): AfterSale {
  const { id, no, kind, state, lines, refund, answer, steps } = claim
  // refund_price says what is at stake from the beginning, while reality_refund_price stays 0
  // until there is a refund. The log starts with the last step; map has made a new array, so
  // reverse leaves the claim's own steps as they are.
  return {
    ...wordsOf(claim),
    id,
    order_no: no,
    type: afterSaleTypes[kind],
    refund_type_text: kindNames[kind],
    status: afterSaleStates[state],
    refund_status_cn: stateName(claim),
    detail: lines.map(goodsOf),
    refund_price: yuan(priceOf(world, claim)),
    is_refund: refund ? 1 : 0,
    reality_refund_price: yuan(refund ? worthOf(refund.amounts) : 0),
    seller_remark: answer,
    log: steps.map(({ at, text }) => ({ time: localDateTime(at), text })).reverse(),
  }
}

/** An order with what its buyer can get back, and what they have asked for before. */
export function returnedOrder(world: World, order: Order): ReturnedOrder {
  const { claims, sales, now } = world
  const own = ownOrder(order, now())
  const open = order.lines.filter(({ refund }) => !refund)
  // Nothing is owed before payment or for no lines, and a refunded line is passed as an empty list
  // to get 0. The test is against undefined, so a payment at moment 0 would count.
  const owed = (lines: Line[]) => yuan(order.paidAt !== undefined && lines.length ? worthOf(sales.owed(order, lines).amounts) : 0)
  // The first of these supplies the words of cancel_data, so the order in which they come matters.
  const applications = claims.about(order)
  return {
    ...own,
    detail: order.lines.map((line) => ({
      id: line.id,
      page_url: order.seller === 'mall' ? goodsPage(line.goods.id) : '',
      goods_info: goodsOf(line),
      goods: { goodsWarehouse: { name: line.name, cover_pic: line.picture } },
      refund_price_text: owed(line.refund ? [] : [line]),
      is_whole: isPaidWhole({ order, lines: [line] }) ? 1 : 0,
      order: { sign: own.sign, is_confirm: own.is_confirm ?? 0 },
    })),
    refund_price_text: owed(open),
    total_pay_price: yuan(worthOf(paidFor(order))),
    platform: 'APP订单',
    cancel_data: Number(own.cancel_status) === cancelStates.none || !applications.length ? null : wordsOf(applications[0]),
    refund_list: applications.map((claim) => afterSale(world, claim)),
  }
}
