/*
 * Shows what a tmall order would cost with the chosen purses, and then has it paid. Both handlers
 * find the order through orderIn and read purse choices through termsIn. tmallTrail reports the
 * repriced amounts, while createOrder settles with pieces or purses and ends in due.
 */
import type { Value } from '../../src/domain/answers'
import { localDateTime } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import type { TickedPurses } from '../../src/domain/sales/order-form'
import type { Call, Handlers } from '../handler'
import { refuse } from '../world/refusal'
import { paymentOf, type Order } from '../world/sales/order'
import { due, paymentResult } from './market-checkout'
import { tickedTerms } from './order-terms'

const BY_PIECES = 1

function orderIn({ world, me, text }: Call<{ order_no: Value }>): Order {
  const order = world.sales.own(me(), text('order_no'))
  return order.seller === 'tmall' ? order : refuse('订单不存在')
}

const termsIn = (call: Call<TickedPurses>) => tickedTerms(call, 'cash')

/** Orders of the partner's shop on the web are paid in the app. */
export const partnerShopCheckout = {
  tmallTrail(call: Call<TickedPurses & { order_no: Value; pay_type?: Value; material?: Value[] }>) {
    const order = orderIn(call)
    const { cash, points, money, due: amount } = call.world.sales.reprice(order, termsIn(call))
    const { purse } = call.me()
    // What this order already holds from the purses is added back to what can be spent. With 3000
    // in the cash purse and 2000 held, has_balance is made from 5000.
    const { price: held } = paymentOf(order)
    return {
      has_balance: inYuan(purse.cash + held.cash),
      has_integral: purse.points + held.points,
      use_balance: inYuan(cash),
      use_integral: points,
      need_pay: money > 0,
      order_amount: inYuan(amount),
      trade_time: localDateTime(order.madeAt),
    }
  },
  createOrder(
    call: Call<{
      app_id: Value
      material: Value
      order_no: Value
      pay_type: Value
      pay_way: Value
      platform: Value
      use_balance: Value
      use_integral: Value
    }>,
  ) {
    const { sales, advancements } = call.world
    const order = orderIn(call)
    if (call.number('pay_type') === BY_PIECES) {
      // Pieces pay without help from the purses, so the price is worked out with empty terms. The
      // agreement comes before payFor, so a refused price uses up no pieces, and paymentOf is read
      // after it.
      call.agree(sales.reprice(order, {}).due)
      advancements.payFor(order, call.numbers('material'))
      return due(call, order, paymentOf(order))
    }
    // Here the purse terms are applied to the order, and the payment that results goes on to due.
    return due(call, order, sales.change(order, termsIn(call)))
  },
  result: paymentResult,
} satisfies Handlers
