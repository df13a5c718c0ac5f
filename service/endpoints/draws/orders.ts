import { orderTypes, payMethods, troubleText } from '../../draw-orders'
import { wonPrizes } from '../../draw-records'
import { answer, bare, refuse, type Call, type Handlers } from '../../handler'
import { yuan } from '../../world/bank'
import type { Choice, Order } from '../../world/draws/orders'
import { boxIn, seriesIn } from './boxes'

const USE_POINTS = 1

/** What the app wants to buy; the multiplier counts for draws only. */
function choiceIn(call: Call): Choice {
  const { number } = call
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

const placesIn = ({ data }: Call): number[] => Object.values(data.sort_arr ?? []).map(Number)

/** Prizes go to people who have proven who they are. */
function known(call: Call) {
  const account = call.me()
  return account.realName ? account : refuse('请先完成实名认证', 3)
}

/** 0 settled, 200 paid but not settled yet, 203 not paid yet. */
export function resultOf({ world }: Call, order: Order) {
  if (order.state === 'open') return answer(world.bank.isPaid(order.no) ? { code: 200 } : { code: 203, msg: '订单尚未支付' })
  if (order.trouble) refuse(troubleText(order))
  if (!order.draw) return answer({ msg: '购买成功' })
  return answer({ data: { lottery_kinds: wonPrizes(order.draw, world.now()) }, happyKill: false })
}

export const drawOrders = {
  check_chance: (call) => ({ num: call.world.lottery.orders.chances(call.me(), seriesIn(call)) }),

  package: () => bare([5, 10, 30, 50, 100].map((num, index) => ({ id: index + 1, num }))),

  trail(call) {
    const { due, points, coupon, original } = call.world.lottery.orders.price(call.me(), choiceIn(call))
    return {
      totalAmount: yuan(due),
      userBalance: points,
      couponAmount: yuan(coupon),
      originalAmount: yuan(original),
    }
  },

  create_order(call) {
    const account = known(call)
    const choice = choiceIn(call)
    const at = choice.kind === 'draw' ? { box: boxIn(call), places: placesIn(call) } : {}
    return { order_no: call.world.lottery.orders.create(account, choice, at).no }
  },

  pay(call) {
    const { orders } = call.world.lottery
    const wanted = orders.own(call.me(), call.text('order_no'))
    const purse = payMethods.get(call.text('pay_type'))
    if (!purse && wanted.price.due) refuse('请选择支付方式')
    const bill = orders.pay(wanted, purse ?? 'outside')
    return bill ? answer({ code: 200, msg: wanted.no, data: { order_str: bill } }) : null
  },

  open_box(call) {
    const opened = call.world.lottery.orders.openChances(known(call), boxIn(call), call.number('num'), placesIn(call))
    return { order_no: opened.no }
  },

  get_result: (call) => resultOf(call, call.world.lottery.orders.own(call.me(), call.text('order_no'))),
} satisfies Handlers<'order'>
