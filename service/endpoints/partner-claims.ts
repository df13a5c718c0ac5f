/*
 * Handles exchanges of the partner's goods: which can be asked for, how they stand, asking and
 * withdrawing. The unit is one line of an order, known to the app by its child number, and goodsOf
 * supplies the caller's own lines to every lookup. progressOf sorts a line into a tab, while
 * obstacle decides whether it can be exchanged now. A request passes all checks before
 * world.claims.ask is called.
 */
import type { Value } from '../../src/domain/answers'
import { isPickUpTime, readPickUp } from '../../src/domain/parcels/pick-up'
import { partnerClaimStates, type PartnerClaim } from '../../src/domain/sales/partner-claim'
import { lengthOf, plainText } from '../../src/domain/typed'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { childNumber, priceOf } from '../records/partner-orders'
import type { World } from '../world/index'
import { isReached } from '../world/parcels/freight'
import { nameOf } from '../world/parcels/parcels'
import { refuse } from '../world/refusal'
import { hasArrived, type Claim, type ClaimState } from '../world/sales/claims'
import { isSettled, type Line, type Order } from '../world/sales/order'
import { receiverOf } from './order-terms'
import { sentPictures } from './sent-pictures'

const MOST_PICTURES = 5
const LONGEST = 300

interface Goods {
  order: Order
  line: Line
}

/**
 * Starts from the person's own partner orders, so chosen can't find a line of somebody else's,
 * whatever number is sent.
 */
const goodsOf = ({ world, me }: Call): Goods[] =>
  world.sales.of(me(), 'partner').flatMap((order) => order.lines.map((line) => ({ order, line })))

const chosen = (call: Call<{ child_order_sn: Value }>): Goods =>
  goodsOf(call).find(({ order, line }) => childNumber(order, line) === call.text('child_order_sn')) ?? refuse('订单不存在')

const { none, underWay, asked, again, done } = partnerClaimStates

/**
 * Tab 1 holds what can be asked for, tab 2 what is under way, tab 3 what is finished. Refused,
 * withdrawn and lapsed claims go back to tab 1, so that the buyer can ask again.
 */
const states: Record<ClaimState, { tab: number; state: number; name: string }> = {
  asked: { tab: 2, state: asked, name: '待审核' },
  agreed: { tab: 2, state: asked, name: '待取件' },
  returning: { tab: 2, state: underWay, name: '商品寄回中' },
  done: { tab: 3, state: done, name: '换货完成' },
  refused: { tab: 1, state: again, name: '审核未通过' },
  withdrawn: { tab: 1, state: again, name: '已取消' },
  lapsed: { tab: 1, state: again, name: '超时未寄回' },
}

/** Where the exchange of a goods stands. */
function progressOf({ order, line }: Goods, [claim]: Claim[], { advancements, now }: World) {
  const isTurnedBack = advancements.isTurnedBack(order)
  // Money paid back outweighs the state of the claim. Without a claim, the refund of the line
  // itself decides.
  if (claim?.refund ?? line.refund) return { tab: 3, state: done, name: isTurnedBack ? '进阶材料已退回' : '已退款' }
  const progress = claim ? states[claim.state] : { tab: 1, state: none, name: '' }
  // Only tab 1 runs out of time: a refused claim in a settled order moves to tab 0, while one that
  // is under way stays in tab 2.
  return progress.tab === 1 && isSettled(order, now()) ? { tab: 0, state: none, name: '已超过售后期限' } : progress
}

/** Why it can't be exchanged now. */
function obstacle({ order, line }: Goods, now: number): string {
  // Returns the first reason that applies, or '' if nothing stands in the way, so callers can test
  // the text itself.
  if (line.refund || line.claimed) return '该商品已申请售后，请勿重复提交'
  if (isSettled(order, now)) return '已超过售后期限'
  return hasArrived(order, line, now) ? '' : '商品还在运送途中，送达后可申请换货'
}

interface ExchangeForm {
  child_order_sn: Value
  sku_name: Value
  reason: Value
  question_desc: Value
  question_img: string[]
  name: Value
  phone: Value
  /** Where a courier fetches the goods, and where the new ones go. */
  afs_address: Value
  /**
   * May be empty; the new goods then go to afs_address.
   */
  back_address: Value
  pick_up_date: Value
}

export const partnerClaims = {
  /** Whoever looks for an order or one of its goods, by either number, finds it in the first tab, whatever became of it. */
  after_sales_list(call: Call<{ child_order_sn?: Value; order_sn?: Value; page: Value; status: Value }>) {
    const { world, text, number } = call
    const tab = number('status', 1)
    // The order number is cleaned and put in capitals before it is compared, the child number is
    // taken as sent.
    const [wanted, wantedGoods] = [plainText(text('order_sn')).toUpperCase(), text('child_order_sn')]
    const rows = goodsOf(call)
      .map((goods) => ({ ...goods, claims: world.claims.about(goods.order, goods.line) }))
      .filter(({ order, line, claims }) => {
        // A number that was asked for outweighs the state of the order.
        if (wanted) return [order.no, childNumber(order, line)].includes(wanted)
        // Money that went back in place of new goods may have closed the order.
        return order.state === 'sent' || order.state === 'done' || (order.state === 'closed' && claims.length)
      })
      .filter(({ order, line }) => !wantedGoods || childNumber(order, line) === wantedGoods)
      .map((goods) => ({ ...goods, progress: progressOf(goods, goods.claims, world) }))
      .filter(({ progress }) => progress.tab === tab || (tab === 1 && (wanted || wantedGoods)))
    // The page is cut after all filters, so it isn't left short by lines that belong to another
    // tab.
    return pageOf(rows, number('page', 1)).rows.map(({ order, line, progress }): PartnerClaim => ({
      child_order_sn: childNumber(order, line),
      image_path: line.picture,
      sku_name: nameOf(line),
      sku_num: line.count,
      sku_total_price: priceOf(line),
      status_name: progress.name,
      after_sales_order_status: progress.state,
    }))
  },
  query_afs_enable(call: Call<{ child_order_sn: Value }>) {
    // Uses the same check as after_sales_lunch; null means that an exchange can be asked for.
    const why = obstacle(chosen(call), call.world.now())
    return why ? refuse(why) : null
  },
  after_sales_lunch(call: Call<ExchangeForm>) {
    const { world, text } = call
    const goods = chosen(call)
    // Checked again here, as time may have run out or a claim been made since query_afs_enable was
    // asked.
    const why = obstacle(goods, world.now())
    if (why) refuse(why)
    const [reason, remark] = [text('reason'), text('question_desc')]
    const [name, mobile, place] = [text('name'), text('phone'), text('afs_address')]
    // An empty remark is refused like one that is too long.
    if (!remark || lengthOf(remark) > LONGEST) refuse('请填写300字以内的换货原因详情')
    const pictures = sentPictures(call, call.texts('question_img'), MOST_PICTURES)
    if (!pictures.length) refuse('请上传换货商品的图片')
    if (!name || !mobile || !place) refuse('请选择收取件地址')
    const time = readPickUp(text('pick_up_date'))
    // Two things can fail: the text can't be read as a time, or the time is not one for a pick-up
    // as of now.
    if (!time || !isPickUpTime(time, world.now())) refuse('该时间无法上门取件，请重新选择')
    // Refuses a mobile that isn't valid, and works out the province that the next line needs.
    const address = receiverOf(name, mobile, text('back_address') || place)
    if (!isReached(goods.line.goods, address.province_id, 'partner')) refuse('抱歉，该地区暂不支持配送')
    // Keeps the start of the chosen time for reckoning and the text as the buyer sent it.
    const pickUp = { at: time.from, text: text('pick_up_date'), address }
    world.claims.ask(goods.order, [goods.line], { kind: 'exchange', reason, remark, mobile, pictures, pickUp })
    return answer({ msg: '申请已提交，请等待审核' })
  },
  cancel_after_sales(call: Call<{ child_order_sn: Value }>) {
    const { order, line } = chosen(call)
    // Takes the first claim, the same one from which progressOf tells the state.
    const [claim] = call.world.claims.about(order, line)
    call.world.claims.withdraw(claim ?? refuse('售后申请不存在'))
    return answer({ msg: '售后申请已取消' })
  },
} satisfies Handlers
