/*
 * Turns the app's calls about draw orders into calls on the world's orders, and turns those orders
 * back into answers. create_order reads a choice, prices it, has the price agreed and only then
 * creates the order; pay settles it or hands out a bill, and resultOf reports how it ended.
 * Chances bought for later are listed by my_box and drawn by open_box, which gives an order number
 * as create_order does. The handlers in payments find an order by its id, pay and get_result by
 * its number.
 */
import type { Value } from '../../../src/domain/answers'
import { codes } from '../../../src/domain/api-response'
import { localDateTime } from '../../../src/domain/dates'
import type { DrawChoice, DrawnOrder, DrawOrderForm } from '../../../src/domain/draws/draw'
import { inYuan } from '../../../src/domain/money/money'
import { answer, bare, pageOf, type Call, type Handlers } from '../../handler'
import { cardText, orderTypes, payMethods, troubleText } from '../../records/draw-orders'
import { picturesOf, wonPrizes } from '../../records/draws'
import type { Box } from '../../world/draws/boxes'
import type { Choice, Order } from '../../world/draws/orders'
import { asOf, pagePlay, type Series } from '../../world/draws/series'
import { checkWay } from '../../world/money/pay-accounts'
import { refuse } from '../../world/refusal'
import { boxIn, seriesIn, type InBox, type InSeries } from './boxes'

/**
 * Doubles as the fallback in choiceIn, so a call that leaves use_pulse out asks to use points.
 */
const USE_POINTS = 1

/** What the app wants to buy; the multiplier counts for draws only. */
function choiceIn(call: Call<DrawChoice>): Choice {
  const { number } = call
  // Any type other than the one for chances is read as a draw, and times is then taken from the
  // call instead of being fixed at 1.
  const kind = number('type') === orderTypes.chances ? 'chances' : 'draw'
  return {
    kind,
    series: seriesIn(call),
    count: number('num'),
    times: kind === 'draw' ? number('times', 1) : 1,
    coupon: number('user_coupon_id'),
    usePoints: number('use_pulse', USE_POINTS) === USE_POINTS,
  }
}

/** Nobody draws from a box that brings something else than they have seen. */
function seenBoxIn(call: Call<InBox & { filling?: number }>): Box {
  const box = boxIn(call)
  // A call without filling falls back to box.laid and passes, as does an equal or higher number.
  // With box.laid at 3, a filling of 2 is refused and 3 goes through.
  return call.number('filling', box.laid) < box.laid ? refuse('该箱赏品或玩法已更新，请重新确认') : box
}

/** Prizes go to people who have proven who they are. */
export function known(call: Call) {
  // Hands the account back, so that a handler can write known(call) where it would write call.me()
  // and has the check done on the way.
  const account = call.me()
  return account.realName ? account : refuse('请先完成实名认证', codes.realName)
}

/** 0 settled, 200 paid but not settled yet, 203 not paid yet. */
export function resultOf({ world }: Call, order: Order) {
  // An open order has no outcome yet, so only the bank is asked about it; trouble and draw are
  // looked at once the order has left this state.
  if (order.state === 'open')
    return answer(world.bank.isPaid(order.no) ? { code: codes.paymentDue } : { code: codes.unconfirmed, msg: '订单尚未支付' })
  // refuse ends the call, so an order with trouble gets to neither of the success answers below.
  if (order.trouble) refuse(troubleText(order))
  // An order can be settled without a draw, as a purchase of chances is, and then there are no
  // prizes to list.
  if (!order.draw) return answer({ msg: '购买成功' })
  const { bonus } = order.draw
  const data: DrawnOrder = {
    pay_id: order.id,
    num: order.count,
    lottery_kinds: wonPrizes(order.draw, world.now()),
    prop_msg: cardText(order),
  }
  return answer({
    data,
    happyKill: bonus ? [{ amount: inYuan(bonus) }] : false,
  })
}

type ById = Call<{ id: Value }>
type ByNumber = Call<{ order_no: string }>

const orderById = (call: ById) => call.world.lottery.orders.byId(call.me(), call.number('id'))

/** Orders as the live channel and the partners know them: by a number. */
export const payments = {
  lottery_result: (call: Call<{ id: Value; need_prop: '' }>) => resultOf(call, orderById(call)),
  /** What WeChat needs to take the money for an order; nothing when there is none to take. */
  pay_data_wx(call: Call<{ id: Value; pay_type: string; appid?: string }>) {
    // The purse is fixed to 'outside' on this route, and the pay_type of the call isn't read.
    const bill = call.world.lottery.orders.pay(orderById(call), 'outside')
    return bill ? call.world.bank.weixin(bill) : null
  },

  get_my_valid_prop: ({ world, me }: Call<{ seriesId: Value }>) => ({
    available: world.lottery.props.of(me().id).map(({ id, kind: { type, name, desc } }) => ({ id, type, name, desc })),
  }),
  get_prop_timing: () => [],
  use_prop(call: Call<{ id: Value; prop_id: Value }>) {
    const points = call.world.lottery.props.use(orderById(call), call.number('prop_id'))
    return answer({ msg: `道具卡已使用，返还${points}积分` })
  },
} satisfies Handlers

/** 1 to be paid, 2 paid, 3 failed, 4 too late, 5 out of stock, 6 not enough points. */
const statusOf = (order: Order, isLate: boolean): number => {
  // While an order is open only its lateness counts. Afterwards its trouble picks the number, with
  // 'none' standing in for no trouble: 'stock' gives 5, no trouble gives 2.
  if (order.state === 'open') return isLate ? 4 : 1
  return { late: 4, over: 4, stock: 5, gone: 5, changed: 5, turn: 3, times: 3, points: 6, card: 3, cash: 3, beans: 3, none: 2 }[
    order.trouble ?? 'none'
  ]
}

/**
 * Name and pictures come from look, but play_id from the series itself. That lets buy_log show a
 * series as it was when the order was made.
 */
const series = (one: Series, look: Pick<Series, 'name' | 'pictures'> = one) => ({
  name: look.name,
  ...picturesOf(look),
  play_id: pagePlay(one),
})

/**
 * Cuts the page before mapping, so record runs for the rows of that page only. Without page and
 * limit these are the first 10.
 */
const listed = <T, Row>(call: Call<{ limit?: Value; page?: Value }>, all: T[], record: (entry: T) => Row) => {
  const { rows, pages } = pageOf(all, call.number('page', 1), call.number('limit', 10))
  return { data: rows.map(record), pagination: { pages } }
}

export const drawOrders = {
  /** Series of which somebody holds draws to be opened later. */
  my_box(call: Call<{ limit: Value; page: Value }>) {
    // Series without chances drop out before paging; otherwise they would leave gaps in the pages
    // and raise the page count.
    const held = call.world.series
      .map((entry) => ({ entry, count: call.world.lottery.orders.chances(call.me(), entry) }))
      .filter(({ count }) => count)
    return listed(call, held, ({ entry, count }) => ({ series_id: entry.id, t_total: count, series: series(entry) }))
  },
  buy_log(call: Call<{ limit: Value; page: Value }>) {
    const { orders } = call.world.lottery
    const bought = orders.of(call.me()).filter(({ kind }) => kind === 'chances')
    // filter has made a new array, so reversing it in place leaves the order of the list it came
    // from alone.
    return listed(call, bought.reverse(), (one) => ({
      order_no: one.no,
      create_time: localDateTime(one.madeAt),
      status: statusOf(one, orders.isLate(one)),
      num: one.count,
      pay_amount: inYuan(one.price.due),
      series: series(one.series, asOf(one.series, one.madeAt)),
    }))
  },

  check_chance: (call: Call<InSeries>) => ({ num: call.world.lottery.orders.chances(call.me(), seriesIn(call)) }),

  // The ids are places counted from 1, so 1, 5, 10, 30 and 50 get the ids 1 to 5.
  package: () => bare([1, 5, 10, 30, 50].map((num, index) => ({ id: index + 1, num }))),

  trail(call: Call<DrawChoice>) {
    // Reads the choice as create_order does, but without mostPoints. The points go out as
    // userBalance, which create_order takes back to compare.
    const { due, points, coupon, original } = call.world.lottery.orders.price(call.me(), choiceIn(call))
    return {
      totalAmount: inYuan(due),
      userBalance: points,
      couponAmount: inYuan(coupon),
      originalAmount: inYuan(original),
    }
  },

  create_order(call: Call<DrawOrderForm>) {
    const account = known(call)
    // The points that the app has shown are the most that may be used; Infinity sets no such bound
    // when the call names none.
    const choice = { ...choiceIn(call), mostPoints: call.number('userBalance', Infinity) }
    // Only a draw has a box, places and a card. For chances this stays empty, and no box is looked
    // up.
    const at =
      choice.kind === 'draw' ? { box: seenBoxIn(call), places: call.numbers('sort_arr'), card: call.number('prop_id') } : {}
    const { due, points } = call.world.lottery.orders.price(account, choice)
    // Both the money and the points are compared before the order is created. If the app showed
    // 500 points and the price now takes 300, the call is refused; without userBalance the points
    // are compared with themselves and pass.
    call.agree(due)
    // Points are money, too.
    if (call.number('userBalance', points) !== points) refuse('价格已变化，请重新确认')
    return { order_no: call.world.lottery.orders.create(account, choice, at).no }
  },

  pay(call: Call<{ order_no: string; pay_type: string; appid?: string }>) {
    const { orders } = call.world.lottery
    const wanted = orders.own(call.me(), call.text('order_no'))
    const purse = payMethods.get(call.text('pay_type'))
    // A missing or unknown pay_type matters only when money is due; an order that costs nothing
    // goes on and counts as 'outside' below.
    if (!purse && wanted.price.due) refuse('请选择支付方式')
    // The way to pay is checked only where money from outside is still to come: something is due
    // and the order is open.
    if (purse === 'outside' && wanted.price.due && wanted.state === 'open')
      checkWay(call.world.payAccounts, call.text('pay_type'))
    // A bill means that the app still has to collect the money, so it goes out with paymentDue and
    // the order number as msg. Without a bill the answer is null.
    const bill = orders.pay(wanted, purse ?? 'outside')
    return bill ? answer({ code: codes.paymentDue, msg: wanted.no, data: { order_str: bill } }) : null
  },

  open_box(call: Call<InBox & { filling?: number; num: number; play_id: Value; sort_arr?: number[] }>) {
    // Arguments are worked out in order, so somebody without a proven name is refused before the
    // box is compared.
    const opened = call.world.lottery.orders.openChances(
      known(call),
      seenBoxIn(call),
      call.number('num'),
      call.numbers('sort_arr'),
    )
    return { order_no: opened.no }
  },

  get_result: (call: ByNumber) => resultOf(call, call.world.lottery.orders.own(call.me(), call.text('order_no'))),
} satisfies Handlers
