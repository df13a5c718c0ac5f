/*
 * Turns what buyers ask back into records: a claim with its amounts, words and history, and an
 * order with what can still be asked for. Amounts come from the refund once there is one, and
 * until then from what the sales book says is owed at the moment, so the figure of an open claim
 * can still change. The order's record builds on ownOrder and adds amounts, notes and obstacles,
 * both for each of its goods and for the whole. An obstacle is the sentence that explains a no; an
 * empty one means that asking is possible.
 */
import { MINUTE, localDateTime, localMinute } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import {
  ownClaimStates,
  ownClaimTypes,
  type OwnClaim,
  type ReturnedOrder,
  type ReturnLine,
} from '../../src/domain/sales/own-claim'
import { cancelStates, claimable } from '../../src/domain/sales/own-order'
import { hasCome } from '../world/goods/comments'
import type { World } from '../world/index'
import { nameOf } from '../world/parcels/parcels'
import { hasArrived, isPaidWhole, isThere, kindNames, WINS_WAIT, type Claim, type ClaimState } from '../world/sales/claims'
import { isSettled, type Amounts, type Line, type Order } from '../world/sales/order'
import { atMost, worthOf } from '../world/sales/shares'
import { goodsPage } from './goods'
import { ownOrder } from './own-orders'

const stateNames: Record<ClaimState, string> = {
  asked: '待商家审核',
  agreed: '待买家寄回',
  returning: '待商家收货',
  done: '售后完成',
  refused: '商家已拒绝',
  withdrawn: '已撤销',
  lapsed: '超时未寄回，已关闭',
}
/**
 * Replaces the name of the state as soon as a refund exists: a claim that is done reads 已退款 with a
 * refund and 售后完成 without.
 */
const PAID_BACK = '已退款'

/** As the shop reads it. */
export const stateName = ({ state, refund }: Claim): string => (refund ? PAID_BACK : stateNames[state])

const goodsOf = (line: Line): ReturnLine['goods_info'] => ({
  goods: { cover_pic: line.picture, name: nameOf(line) },
  num: line.count,
  pic_url: line.picture,
})

/**
 * Also fills cancel_data of an order, so both have the same shape. What the claim leaves undefined
 * becomes empty text or an empty list.
 */
const wordsOf = ({ reason, goodsState = '', remark = '', mobile = '', pictures = [] }: Claim) => ({
  cause: reason,
  goods_status: goodsState,
  remark,
  mobile,
  image_list: pictures,
})

/**
 * Parts that are zero drop out: 250 beans and 30 points without money give 2.5岚豆、30积分, and nothing
 * at all gives an empty text.
 */
export const amountsInWords = ({ money, cash, beans, points }: Amounts): string =>
  [money && `￥${inYuan(money)}`, cash && `余额${inYuan(cash)}元`, beans && `${beans / 100}岚豆`, points && `${points}积分`]
    .filter(Boolean)
    .join('、')

const cameToNothing = (state: ClaimState) => state === 'refused' || state === 'withdrawn' || state === 'lapsed'

/** What went back to which purse, or would; nothing where it isn't about money any more. */
export function amountsOf({ sales }: World, { kind, state, order, lines, most = Infinity, refund }: Claim): Amounts | undefined {
  // What was really refunded comes before everything else, so later changes to the order or its
  // lines no longer alter the figure.
  if (refund) return refund.amounts
  // Goods that were refunded in the meantime are left out, or they would be counted again; when
  // none remain there is no amount.
  const open = lines.filter((line) => !line.refund)
  const isOver = kind === 'exchange' || cameToNothing(state) || !open.length
  return isOver ? undefined : atMost(sales.owed(order, open).amounts, most)
}

function statusInWords(claim: Claim, isHere: boolean): string {
  if (!claim.dueAt || claim.state !== 'agreed') return stateName(claim)
  // Names the last minute that still counts: a claim due at 18:00 reads 17:59. The cut drops the
  // first five characters of the time. Goods that haven't come yet get no deadline in words, as
  // nobody can send them back.
  return isHere ? `请在${localMinute(claim.dueAt - MINUTE).slice(5)}前寄回` : '请收到商品后寄回'
}

/** What somebody has asked for, as they and the shop see it. */
export function ownClaimRecord(world: World, claim: Claim): OwnClaim {
  const { id, no, kind, state, lines, refund, answer, steps, price } = claim
  // refund_price shows these amounts where there are any, the claim's own price where a claim for
  // money came to nothing, and otherwise 0. The log is reversed on the new array from map, so the
  // claim's own steps keep their order.
  const amounts = amountsOf(world, claim)
  // An application that came to nothing keeps what it was about, whatever becomes of its goods.
  const isNothing = cameToNothing(state)
  const isHere = isThere(claim, world.now())
  return {
    ...wordsOf(claim),
    id,
    order_no: no,
    type: ownClaimTypes[kind],
    refund_type_text: kindNames[kind],
    status: ownClaimStates[state],
    is_there: isHere ? 1 : 0,
    refund_status_cn: statusInWords(claim, isHere),
    detail: lines.map(goodsOf),
    refund_price: inYuan(amounts ? worthOf(amounts) : kind !== 'exchange' && isNothing ? price : 0),
    refund_parts: amounts ? amountsInWords(amounts) : '',
    is_refund: refund ? 1 : 0,
    reality_refund_price: inYuan(refund ? worthOf(refund.amounts) : 0),
    seller_remark: answer,
    log: steps.map(({ at, text }) => ({ time: localDateTime(at), text })).reverse(),
  }
}

/** Why an order can't be asked back whole now. */
function obstacleOf(order: Order, now: number): string {
  // claimable judges the finished record, not the order itself. It answers 'order' when the whole
  // can be asked back, something else when single goods can, and nothing when neither is possible.
  const open = claimable(ownOrder(order, now))
  if (open === 'order') return ''
  return open ? '商品已发出，请在订单详情中为需要的商品申请售后' : '该订单当前不能申请售后'
}

/** Why nothing can be asked for one of its goods now. */
function lineObstacleOf(order: Order, line: Line, now: number): string {
  const open = claimable(ownOrder(order, now))
  // What concerns these goods alone is told first, so refunded goods say so even when the time for
  // claims is over too.
  if (line.refund) return '该商品已退款'
  if (line.claimed) return '该商品已申请售后'
  if (open === 'order') return '商品尚未发出，请在订单详情中申请售后'
  if (!open) return isSettled(order, now) ? '已超过售后期限' : '该订单当前不能申请售后'
  // Here single goods can be asked for; only what was won has to arrive before it can be
  // exchanged.
  return order.win && !hasArrived(order, line, now) ? '商品送达后可申请换货' : ''
}

/** An order with what its buyer can get back, and what they have asked for before. */
export function returnedOrder(world: World, order: Order): ReturnedOrder {
  const { claims, purchaseGifts, sales, now } = world
  const own = ownOrder(order, now())
  const open = order.lines.filter(({ refund }) => !refund)
  /** What can be paid back for some lines, and what else goes then. */
  const owed = (lines: Line[]) => {
    // Before it is paid an order owes nothing, and the sales book isn't asked about an empty list.
    // That is why refunded goods below pass an empty list and show zero.
    if (order.paidAt === undefined || !lines.length) return { refund_price_text: inYuan(0), refund_note: '' }
    const { amounts, isLast, usedUp } = sales.owed(order, lines)
    const used = usedUp ? `，已使用的部分（￥${inYuan(usedUp)}）从退款中扣除` : ''
    // Notes that don't apply are falsy and drop out before the rest are joined. The purses are
    // listed only if more than money goes back.
    const notes = [
      order.win && isPaidWhole({ order, lines }) && WINS_WAIT,
      worthOf(amounts) > amounts.money && `全额退款将原路退回${amountsInWords(amounts)}`,
      isLast && purchaseGifts.goesWith(order) && `退款后，随订单赠送的首单礼将一并收回${used}`,
    ]
    return { refund_price_text: inYuan(worthOf(amounts)), refund_note: notes.filter(Boolean).join('。') }
  }
  // cancel_data takes the words of the first claim in this list, so the order in which
  // claims.about returns them matters.
  const applications = claims.about(order)
  return {
    ...own,
    detail: order.lines.map((line) => ({
      id: line.id,
      page_url: order.seller === 'mall' ? goodsPage(line.goods.id) : '',
      goods_info: goodsOf(line),
      goods: { goodsWarehouse: { name: nameOf(line), cover_pic: line.picture } },
      ...owed(line.refund ? [] : [line]),
      obstacle: lineObstacleOf(order, line, now()),
      is_whole: isPaidWhole({ order, lines: [line] }) ? 1 : 0,
      never_came: hasCome(order, line) ? 0 : 1,
      // What was won can only be exchanged, as soon as it is there.
      order: order.win ? { sign: 'gift', is_confirm: 1 } : { sign: own.sign, is_confirm: own.is_confirm ?? 0 },
    })),
    ...owed(open),
    obstacle: obstacleOf(order, now()),
    platform: 'APP订单',
    cancel_data: Number(own.cancel_status) === cancelStates.none || !applications.length ? null : wordsOf(applications[0]),
    refund_list: applications.map((claim) => ownClaimRecord(world, claim)),
  }
}
