import { DAY, MINUTE, localDateTime } from '../../../src/domain/dates'
import { addressShown } from '../../../src/domain/parcels/address'
import type { Agenda } from '../agenda'
import type { Books } from '../books'
import type { Env } from '../env'
import { issueCard } from '../goods/card-goods'
import type { createStock } from '../goods/stock'
import type { Journal } from '../journal'
import type { createBank } from '../money/bank'
import { isServed, type PayAccounts } from '../money/pay-accounts'
import { createConsignments } from '../parcels/consignments'
import type { Parcels } from '../parcels/parcels'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import type { People } from '../people/people'
import type { Receipts } from '../receipts'
import { refuse } from '../refusal'
import { newNumber } from '../secrets'
import { holdTo } from '../shown'
import { createTimeline } from '../timeline'
import type { createCoupons } from './coupons'
import { createLines } from './lines'
import {
  isBegun,
  isLapsed,
  paidFor,
  paidOf,
  paymentOf,
  restTime,
  settlesAt,
  spendable,
  spentFor,
  stays,
  titleOf,
  type Cart,
  type Line,
  type News,
  type Order,
  type Payment,
  type Price,
  type Receiver,
  type Seller,
  type Terms,
  type Wish,
} from './order'
import { createPayments } from './payments'
import { createPrices } from './prices'
import { createRefunds } from './refunds'
import { createUnpaid } from './unpaid'
import { createWins } from './wins'

/** An order that isn't paid by then is over; money that comes later goes back. */
const TIME_TO_PAY_GOODS = 30 * MINUTE
const FIRST_ID = 800_001
/** What these sell is not brought by anybody. */
const withoutAddress: readonly Seller[] = ['cards', 'tmall']

interface Parts {
  agenda: Agenda
  bank: ReturnType<typeof createBank>
  books: Books
  coupons: ReturnType<typeof createCoupons>
  journal: Journal
  parcels: Parcels
  payAccounts: PayAccounts
  people: People
  receipts: Receipts
  stock: ReturnType<typeof createStock>
}

const digits = (time: number) => localDateTime(time).replace(/\D/g, '').slice(2)

/**
 * Goods that are sold, by whichever shop and checkout. An order sets its goods, its coupon and what the purses give aside when
 * it is made; all of it is spent when it is paid, and goes back when it is given up or nobody pays in time. What buying brings,
 * such as experience, waits until it is final: then nothing of it can be given back any more.
 */
export function createSales(
  env: Env,
  { agenda, bank, books, coupons, journal, parcels, payAccounts, people, receipts, stock }: Parts,
) {
  const { now } = env
  const orders = createConsignments<Order>()
  const wins = createWins()
  const linesOf = createLines(env, coupons)
  const settled = createTimeline<{ at: number; order: Order }>()
  const listeners = new Set<(order: Order) => void>()
  const keepers = new Set<(order: Order) => void>()
  const reporters = new Set<(order: Order, news: News) => void>()
  const prices = createPrices(coupons)
  const payments = createPayments(env, { agenda, bank, books, coupons, receipts }, { onPaid, onOver })
  const { drop, handReceipt, open, settle } = payments
  const refunds = createRefunds(env, { bank, books, coupons, parcels }, { drop, putBack, close, report })
  const { owed, refund } = refunds
  const { checkAhead, checkUnpaid } = createUnpaid(env, { orders, people })

  function report(order: Order, news: News): void {
    for (const tell of reporters) tell(order, news)
  }

  /** Goods that haven't left can be sold again, and what was won waits for its winner. */
  function putBack({ no, win }: Order, lines: Line[]): void {
    if (!win) stock.giveBack(no, lines)
    else if (lines.length) stock.pass(no, win, lines)
  }

  function close(order: Order): void {
    order.state = 'closed'
    order.closedAt = now()
    putBack(order, order.lines.filter(stays(order)))
    for (const tell of listeners) tell(order)
  }

  /** Nothing more is paid. Whoever has paid a deposit loses it, but not the coupon, which was for the whole price. */
  function lapse(order: Order): void {
    drop(paymentOf(order))
    close(order)
    if (!isLapsed(order)) return
    for (const { no } of order.payments) coupons.giveBack(no)
    report(order, { kind: 'lapsed', amounts: paidFor(order) })
    conclude(order)
  }

  function onOver(order: Order, { part }: Payment): void {
    // Whoever couldn't pay the rest keeps their deposit.
    if (part === 'rest' && !isServed(payAccounts, 'app_alipay')) refund(order)
    else lapse(order)
  }

  /** Whatever was bought stays bought, once everything is decided that was asked for in time. */
  function conclude(order: Order): void {
    const { person, no } = order
    if (order.lines.some(({ claimed }) => claimed)) return void agenda.at(now() + DAY, () => conclude(order))
    const kept = order.lines.filter(({ refund }) => !refund)
    const cents = spentFor(order) - order.refunds.reduce((sum, { spent }) => sum + spent, 0)
    if (cents) {
      books.move({
        person,
        kind: 'purchase',
        title: titleOf(kept.length ? { lines: kept } : order),
        order: no,
        experience: cents,
      })
      journal.note(person, 'purchase', { cents, of: 'goods' })
    }
    for (const tell of keepers) tell(order)
  }
  parcels.onReceived((own) => {
    const order = orders.find(own.no)
    if (order === own && order.seller !== 'cards') agenda.at(settlesAt(order), () => conclude(order))
  })

  /** Whoever forgets the rest loses the deposit. */
  function remind(order: Order, until: number): void {
    if (order.state === 'unpaid') report(order, { kind: 'rest', until })
  }

  function onPaid(order: Order, payment: Payment): void {
    const { person, lines, no } = order
    if (payment.price.later) {
      const time = restTime(lines[0], now())
      open(order, prices.rest(person, payment, {}), {}, { part: 'rest', ...time })
      for (const at of [time.from, time.until - DAY]) agenda.at(at, () => remind(order, time.until))
      return
    }
    stock.take(no)
    order.state = 'paid'
    order.paidAt = now()
    settled.add({ at: now(), order })
    if (order.seller === 'cards')
      for (const line of lines) line.secrets = Array.from({ length: line.count }, () => issueCard(line.goods))
    if (order.seller === 'cards') parcels.expect(order)
    else if (order.seller === 'tmall') parcels.leaveToOthers(order)
    else if (order.address && !order.store) parcels.pack(order)
    for (const tell of listeners) tell(order)
    // Nobody takes back a card whose code is known.
    if (order.seller === 'cards') conclude(order)
  }

  const placeOf = ({ lines }: Cart, id: number) => lines.findIndex((line) => line.id === id)

  /** Refuses what was taken out of the cart meanwhile, perhaps by an order from another phone. */
  function checkCart({ cart }: Wish): void {
    if (cart?.ids.some((id) => placeOf(cart, id) < 0)) refuse('购物车已变化，这些商品可能已下单，请查看订单')
  }

  const priceOf = (person: Account, wish: Wish, lines = linesOf(person, wish)): Price =>
    prices.price(person, { ...wish, lines }, wish)

  /** What an unpaid order would come to if it were paid in another way. */
  function reprice(order: Order, terms: Terms): Price {
    const payment = paymentOf(order)
    if (order.state !== 'unpaid' || payment.state !== 'open') refuse(order.state === 'closed' ? '订单已关闭' : '订单已支付')
    if (now() < payment.from) refuse(`尾款将于${localDateTime(payment.from)}开始支付`)
    if (payment.part !== 'rest') return prices.price(order.person, order, terms, payment)
    const deposit = order.payments.find(({ part, state }) => part === 'deposit' && state === 'paid') as Payment
    return prices.rest(order.person, deposit, terms, payment)
  }

  const isSame = (one: Price, other: Price) =>
    one.due === other.due && one.off === other.off && spendable.every((name) => one[name] === other[name])

  /** Refuses a price and an address that the person hasn't seen, and what they can't pay. */
  function check(price: Price, { shown = {}, purses, outside }: Terms, address?: Receiver): void {
    holdTo(shown, { ...price, address: address && addressShown(address) })
    if (price.money && !outside) refuse(purses?.length ? '余额不足' : '请选择支付方式')
  }

  return {
    checkCart,
    checkWin: wins.checkWin,
    isOrdered: wins.isOrdered,
    /** The goods as an order would name them. */
    lines: linesOf,
    price: (person: Account, wish: Wish) => priceOf(person, wish),
    reprice,
    /** Hears of every order that is paid or closed. */
    onChange: (listener: (order: Order) => void) => void listeners.add(listener),
    /** Hears of every order that is final: what buying it brings is given now. */
    onFinal: (listener: (order: Order) => void) => void keepers.add(listener),
    /** What comes with an order before that. */
    accompany: refunds.accompany,
    /** Hears of what becomes of orders without their buyers. */
    onNews: (listener: (order: Order, news: News) => void) => void reporters.add(listener),

    /** The latest first. */
    of: (person: Account, ...sellers: Seller[]): Order[] =>
      orders
        .of(person)
        .filter(({ seller }) => !sellers.length || sellers.includes(seller))
        .reverse(),
    own(person: Account, wanted: number | string): Order {
      const order = orders.find(wanted)
      return order?.person === person ? order : refuse('订单不存在')
    },
    /** A payment of somebody's orders, by its number. */
    payment: payments.own,
    /** Of everybody, for the merchant. */
    all: orders.all,
    find: orders.find,
    waiting: orders.waiting,
    /** The orders that are paid whole, the one that was paid last first. */
    latest: settled.latest,
    /** What has come in for orders, in a time. */
    paid: payments.paid,
    bill: payments.bill,
    payFreight: payments.payFreight,

    /** Makes an order, and pays it when the purses cover everything; else `bill` tells what is left to pay. */
    order(person: Account, wish: Wish): Order {
      const { seller, address, store, waits, remark = '', cart, given, win } = wish
      const lines = linesOf(person, wish)
      const price = priceOf(person, wish, lines)
      check(price, wish, address)
      if (!address && !store && !waits && !withoutAddress.includes(seller)) refuse('请选择收货地址')
      checkCart(wish)
      wins.checkWin(wish)

      if (price.money) checkUnpaid(person, lines)
      if (price.later) checkAhead(person, lines)

      const id = FIRST_ID + orders.all.length
      const no = `SC${digits(now())}${newNumber()}`
      if (!win) stock.hold(no, person.id, lines, given)
      else if (!stock.pass(win, no, lines)) refuse('该奖品已失效')
      for (const id of new Set(cart?.ids)) cart?.lines.splice(placeOf(cart, id), 1)
      const order: Order = {
        id,
        no,
        person,
        seller,
        lines,
        win,
        remark,
        state: 'unpaid',
        madeAt: now(),
        address: address && { ...address },
        store,
        payments: [],
        parcels: [],
        refunds: [],
      }
      orders.add(order)
      wins.note(order)
      const part = price.later ? 'deposit' : 'all'
      const payment = open(order, price, wish, { part, from: now(), until: now() + TIME_TO_PAY_GOODS })
      if (!price.money) settle(order, payment)
      handReceipt(order, payment)
      return order
    },

    /** Pays an unpaid order in another way than was wanted first. The same way changes nothing. */
    change(order: Order, terms: Terms & Pick<Wish, 'remark'>): Payment {
      const price = reprice(order, terms)
      check(price, terms, order.address)
      const old = paymentOf(order)
      if (!isSame(price, old.price) || (price.off && old.part !== 'rest' && old.coupon !== terms.coupon)) {
        // Whoever pays it all now needs no other way any more.
        if (price.money) leaveRoom('waysToPay', order.payments.length)
        drop(old, true)
        open(order, price, terms, old)
      }
      const payment = paymentOf(order)
      if (!price.money) settle(order, payment)
      order.remark = terms.remark ?? order.remark
      handReceipt(order, payment)
      return payment
    },

    /** Whoever leaves gives up what isn't paid whole, and what nobody knows where to bring. Nobody learns where the rest went. */
    closeFor(person: Account): void {
      for (const order of orders.of(person)) {
        if (order.state === 'unpaid') lapse(order)
        if (order.state === 'paid') refund(order)
        order.remark = ''
        for (const line of order.lines) line.secrets = []
        parcels.takeDown(order)
      }
    },

    /** Its buyer doesn't want it any more, or the shop doesn't wait, before it is paid. */
    cancel(order: Order, by: 'buyer' | 'shop' = 'buyer'): void {
      if (order.state !== 'unpaid' || isBegun(order)) refuse('订单已支付，不能取消')
      drop(paymentOf(order))
      close(order)
      if (by === 'shop') report(order, { kind: 'dropped' })
    },

    /** The shop gives it up: what hasn't left goes back to its buyer. */
    giveUp(order: Order): void {
      if (order.state === 'unpaid' && !paidOf(order).length) return this.cancel(order, 'shop')
      const waiting = order.lines.filter((line) => !line.refund && !order.parcels.some(({ lines }) => lines.includes(line)))
      if (!waiting.length) refuse('订单状态已变化，请刷新后重试')
      refund(order, waiting)
    },

    owed,
    refund,
  }
}

export type Sales = ReturnType<typeof createSales>
