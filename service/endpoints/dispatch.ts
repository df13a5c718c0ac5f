/*
 * Sends goods that belong to partner orders to a receiver, once the person has accepted the
 * freight. Orders that exist already go through send_out_order, which answers with a bill when
 * freight is due; jd_express then reports on that bill by its number. The merge method turns
 * prizes into goods first and sends them in the same call, with beans to cover the freight. Both
 * ways work the freight out anew and refuse when it differs from the price the app sent.
 */
import { codes } from '../../src/domain/api-response'
import type { DispatchForm } from '../../src/domain/goods/partner-goods'
import { answer, type Call, type Handlers } from '../handler'
import { checkWay } from '../world/money/pay-accounts'
import { refuse } from '../world/refusal'
import type { Order } from '../world/sales/order'
import { piecesIn } from './advancement'
import { receiverIn } from './order-terms'
import { partnerStyle } from './partner-goods'

const SENT = '已申请发货，请留意物流信息'

/**
 * The Set drops an order number that was sent twice, so its lines count once in the freight.
 */
const ordersIn = ({ world, me, texts }: Call<DispatchForm>): Order[] =>
  [...new Set(texts('order_sn'))].map((no) => world.sales.own(me(), no))

/** Sends out goods that prizes were turned into. */
export const partnerDispatch = {
  send_out_order(call: Call<DispatchForm>) {
    const { world, me, text, cents, agree } = call
    const orders = ordersIn(call)
    // Has to come before the freight check: a repeated call for goods that have left gets the
    // success message again instead of a second request.
    if (text('order_no') && world.dispatch.hasLeft(me(), orders, text('order_no'))) return answer({ msg: SENT })
    const to = receiverIn(call)
    const freight = world.dispatch.freightOf(
      orders.flatMap(({ lines }) => lines),
      to,
    )
    if (cents('price') !== freight) refuse('运费已变化，请重新确认')
    agree(freight)
    const bill = world.dispatch.request(me(), orders, to)
    if (bill) checkWay(call.world.payAccounts, 'app_alipay')
    // With a bill the goods wait for payment: msg carries its number, which jd_express takes as
    // order_no, and order_str is the text to pay with.
    return bill ? answer({ code: codes.paymentDue, msg: bill.no, data: { order_str: bill.text } }) : answer({ msg: SENT })
  },

  /** Whether a freight is paid: then the goods have left, and where to. */
  jd_express({ world, me, text }: Call<{ order_no: string }>) {
    const { state, no, to } = world.dispatch.bill(me(), text('order_no'))
    if (state === 'failed') refuse('商品已不能发出，运费已原路退回')
    const { name, mobile, address } = to
    return state === 'sent'
      ? { token: no, receiver: { name, mobile, address } }
      : answer({ code: codes.unconfirmed, msg: '运费尚未支付' })
  },

  /** Turns prizes into goods and sends those out, in one step. */
  Jd_send_out_order_merge(call: Call<DispatchForm>) {
    const { world, me, text, number, cents } = call
    const { advancements, dispatch, sales } = world
    const { goods, style } = partnerStyle(call, text('sku_id'))
    const to = receiverIn(call)
    const freight = dispatch.freightOf([{ goods, style, count: number('sku_num') }], to)
    if (cents('price') !== freight) refuse('运费已变化，请重新确认')
    // Refused before advance runs, so a person short of beans keeps the prizes as they are.
    if (me().purse.beans < freight) refuse('岚豆不足，无法支付运费')
    const target = advancements.find(style.id)
    const ids = piecesIn(call)
    // Fewer would cost another freight.
    if (advancements.quote(me(), target, ids).num !== number('sku_num')) refuse('进阶材料与商品数量不符，请重新选择')
    advancements.advance(me(), target, ids)
    // Must follow advance, and relies on sales.of listing the newest order first: the first
    // partner order is taken to be the one just made.
    dispatch.request(me(), sales.of(me(), 'partner').slice(0, 1), to)
    return answer({ msg: SENT })
  },
} satisfies Handlers
