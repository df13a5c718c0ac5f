import { MINUTE, localDateTime } from '../../../src/domain/dates'
import type { OrderState } from '../../../src/domain/deeds'
import type { Agenda } from '../agenda'
import type { Books } from '../books'
import type { Env } from '../env'
import type { Period } from '../journal'
import type { createBank } from '../money/bank'
import type { Account } from '../people/accounts'
import type { Receipts } from '../receipts'
import { refuse } from '../refusal'
import { createTimeline, createTimelines } from '../timeline'
import type { createCoupons } from './coupons'
import { paymentOf, titleOf, whyOver, type Amounts, type Order, type Payment, type Price, type Terms } from './order'
import { divide } from './shares'

/** Whoever is at the cashier when the time for the rest ends can finish: it would cost them their deposit. */
const AT_CASHIER = 10 * MINUTE

interface PaidFor {
  order: Order
  payment: Payment
}

/** An amount that has come in for an order. */
export interface PaidGoods extends PaidFor {
  at: number
}

interface Parts {
  agenda: Agenda
  bank: ReturnType<typeof createBank>
  books: Books
  coupons: ReturnType<typeof createCoupons>
  receipts: Receipts
}

/** What follows for the order. */
interface Ends {
  onPaid(order: Order, payment: Payment): void
  /** Nobody has paid in time. */
  onOver(order: Order, payment: Payment): void
}

/** What comes later goes back. */
const endOf = ({ part, until, bill }: Payment): number => until + (part === 'rest' && bill ? AT_CASHIER : 0)

/** What is due for orders: set aside when it is asked, spent when it is paid, given back when it is dropped. */
export function createPayments({ now }: Env, { agenda, bank, books, coupons, receipts }: Parts, { onPaid, onOver }: Ends) {
  /** By the number of the payment; what brought several orders together stands for the first of them. */
  const ofPayments = new Map<string, PaidFor>()
  const takings = createTimeline<PaidGoods>()
  const takingsOfEach = createTimelines<Account, PaidGoods>()

  function keep(order: Order, payment: Payment): void {
    order.payments.push(payment)
    if (!ofPayments.has(payment.no)) ofPayments.set(payment.no, { order, payment })
  }
  function takeIn(entry: PaidGoods): void {
    takings.add(entry)
    takingsOfEach.of(entry.order.person).add(entry)
  }

  /** Sets aside what a payment takes. Nothing can refuse it any more. */
  function open(
    order: Order,
    price: Price,
    terms: Terms,
    { part, from, until }: Pick<Payment, 'part' | 'from' | 'until'>,
  ): Payment {
    const { person, payments } = order
    const no = payments.length ? `${order.no}-${payments.length + 1}` : order.no
    const coupon = price.off && part !== 'rest' ? (terms.coupon ?? 0) : 0
    const payment: Payment = { no, part, state: 'open', price, coupon, from, until, bill: '' }
    const { points, beans, cash } = price
    books.move({ person, kind: 'purchase', title: titleOf(order), order: no, points: -points, beans: -beans, cash: -cash })
    coupons.take(person.id, coupon, no)
    keep(order, payment)
    agenda.at(until, () => expire(order, payment))
    return payment
  }

  /** `isReplaced`: another one is made in its place at once, so that nobody misses anything. */
  function drop(payment: Payment, isReplaced = false): void {
    books.giveBack(payment.no, undefined, isReplaced)
    coupons.giveBack(payment.no)
    payment.state = 'dropped'
  }

  function expire(order: Order, payment: Payment): void {
    if (payment.state !== 'open') return
    const end = endOf(payment)
    if (now() < end) return void agenda.at(end, () => expire(order, payment))
    onOver(order, payment)
  }

  /** All of a payment is there. */
  function settle(order: Order, payment: Payment): void {
    payment.state = 'paid'
    payment.paidAt = now()
    if (payment.price.due) takeIn({ at: now(), order, payment })
    onPaid(order, payment)
  }

  /** The bank has the money: it counts for the payment that it was asked for, or goes back. */
  function arrive(order: Order, payment: Payment): void {
    if (payment.state === 'open' && now() < endOf(payment)) settle(order, payment)
    else bank.turnAway(payment.no, order.person)
  }

  /** Whoever has begun to pay learns what became of that, also when they pay in another way by now. */
  function handReceipt(order: Order, payment: Payment): void {
    const state = (): OrderState => {
      if (order.state === 'closed') return 'closed'
      return payment.state === 'paid' || order.state !== 'unpaid' ? 'paid' : 'unpaid'
    }
    receipts.hand({ no: payment.no, state })
  }

  return {
    open,
    drop,
    settle,
    handReceipt,

    /** A payment of somebody's orders, by its number. */
    own(person: Account, no: string): PaidFor {
      const found = ofPayments.get(no)
      return found?.order.person === person ? found : refuse('订单不存在')
    },
    /** What has come in for orders, in a time. */
    paid: ({ by, ...span }: Period = {}): PaidGoods[] => (by ? takingsOfEach.of(by) : takings).read(span),

    /** The text for the phone's cashier; empty when nothing is left to pay. */
    bill(order: Order, payment = paymentOf(order)): string {
      if (order.state === 'closed') refuse('订单已关闭')
      if (payment.state !== 'open') return ''
      if (now() < payment.from) refuse(`尾款将于${localDateTime(payment.from)}开始支付`)
      const { no, price } = payment
      payment.bill ||= bank.bill({
        number: no,
        subject: titleOf(order),
        cents: price.money,
        person: order.person,
        check: () => void (payment.state === 'open' || refuse(whyOver(order, payment))),
        isReturned: () => order.state === 'closed',
        onPaid: () => arrive(order, payment),
      })
      return payment.bill
    },

    /** Bringing goods that waited with their seller is paid: once for several orders, each of which has its part in that. */
    payFreight(some: readonly Order[], no: string, purse: 'beans' | 'money', cents: number): void {
      const counts = some.map(({ lines }) => lines.reduce((sum, { count }) => sum + count, 0))
      divide(cents, counts).forEach((due, index) => {
        const paid: Amounts = { points: 0, beans: 0, cash: 0, money: 0 }
        paid[purse] = due
        const price = { ...paid, goods: 0, freight: due, off: 0, offFreight: 0, due, later: 0 }
        const at = now()
        const order = some[index]
        const payment: Payment = {
          no,
          part: 'freight',
          state: 'paid',
          price,
          coupon: 0,
          from: at,
          until: at,
          paidAt: at,
          bill: '',
        }
        keep(order, payment)
        if (due) takeIn({ at, order, payment })
      })
    },
  }
}
