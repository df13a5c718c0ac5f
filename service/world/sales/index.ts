import { DAY, MINUTE, dayStart, localDateTime } from '../../../src/domain/dates'
import type { OrderState } from '../../../src/domain/deeds'
import type { Agenda } from '../agenda'
import type { Books } from '../books'
import type { Env } from '../env'
import { issueCard } from '../goods/card-goods'
import { memberPrice, saleAt, styleName } from '../goods/goods'
import type { createStock, Pieces } from '../goods/stock'
import { addTo } from '../grouped'
import type { Journal, Period } from '../journal'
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
import { createTimeline, createTimelines } from '../timeline'
import type { createCoupons } from './coupons'
import { comingWith } from './goods-coupons'
import {
  hasLeft,
  isBegun,
  isLapsed,
  paidFor,
  paymentOf,
  restTime,
  settlesAt,
  spendable,
  whyOver,
  type Cart,
  type Amounts,
  type Line,
  type News,
  type Order,
  type Payment,
  type Price,
  type Refund,
  type Seller,
  type Terms,
  type Wish,
} from './order'
import { createPrices } from './prices'
import { atMost, divide, share, worthOf } from './shares'
import { holdTo } from './shown'

/** An order that isn't paid by then is over; money that comes later goes back. */
const TIME_TO_PAY_GOODS = 30 * MINUTE
/** Whoever is at the cashier when the time for the rest ends can finish: it would cost them their deposit. */
const AT_CASHIER = 10 * MINUTE
const FIRST_ID = 800_001
/** Mall and market sell the same goods, out of one cart, and everybody there is a member. */
const sharing: readonly Seller[] = ['mall', 'market']
/** What these sell is not brought by anybody. */
const withoutAddress: readonly Seller[] = ['cards', 'tmall']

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
  journal: Journal
  parcels: Parcels
  payAccounts: PayAccounts
  people: People
  receipts: Receipts
  stock: ReturnType<typeof createStock>
}

/** What comes later goes back. */
const endOf = ({ part, until, bill }: Payment): number => until + (part === 'rest' && bill ? AT_CASHIER : 0)

/** Which goods of an order are still in the shop: neither sent nor fetched. */
const stays = (order: Order) => (line: Line) => !line.secrets.length && !hasLeft(order, line)

const digits = (time: number) => localDateTime(time).replace(/\D/g, '').slice(2)
export const titleOf = ({ lines }: { lines: readonly Pick<Line, 'name'>[] }) =>
  lines.length > 1 ? `${lines[0].name} 等${lines.length}种商品` : lines[0].name

/** Something that came with an order before it was final. It goes back with the money. */
interface Companion {
  /** What of it is used up, in cents: so much of the money stays. */
  usedUp(order: Order): number
  takeBack(order: Order): void
}

/**
 * Goods that are sold, by whichever shop and checkout. An order sets its goods, its coupon and what the purses give aside when
 * it is made; all of it is spent when it is paid, and goes back when it is given up or nobody pays in time. What buying brings,
 * such as experience, waits until it is final: then nothing of it can be given back any more.
 */
export function createSales(
  { now }: Env,
  { agenda, bank, books, coupons, journal, parcels, payAccounts, people, receipts, stock }: Parts,
) {
  const orders = createConsignments<Order>()
  /** By the number of the payment; what brought several orders together stands for the first of them. */
  const ofPayments = new Map<string, PaidFor>()
  const ofWins = new Map<string, Order[]>()
  const takings = createTimeline<PaidGoods>()
  const takingsOfEach = createTimelines<Account, PaidGoods>()
  const settled = createTimeline<{ at: number; order: Order }>()
  const listeners = new Set<(order: Order) => void>()
  const keepers = new Set<(order: Order) => void>()
  const companions = new Set<Companion>()
  const reporters = new Set<(order: Order, news: News) => void>()
  const prices = createPrices(coupons)

  function keep(order: Order, payment: Payment): void {
    order.payments.push(payment)
    if (!ofPayments.has(payment.no)) ofPayments.set(payment.no, { order, payment })
  }
  function takeIn(entry: PaidGoods): void {
    takings.add(entry)
    takingsOfEach.of(entry.order.person).add(entry)
  }

  function report(order: Order, news: News): void {
    for (const tell of reporters) tell(order, news)
  }

  /** In cents, for one. */
  const priceOfOne = (person: Account, seller: Seller, { goods, style, inSale }: Pieces): number => {
    if (inSale && goods.flashSale) return goods.flashSale.price
    return sharing.includes(seller) ? memberPrice(goods, style, person) : style.price
  }

  const linesOf = (person: Account, { seller, pieces, given }: Pick<Wish, 'seller' | 'pieces' | 'given'>): Line[] =>
    pieces.map(({ goods, style, count, inSale }, index) => {
      const price = given ? 0 : priceOfOne(person, seller, { goods, style, count, inSale })
      return {
        goods,
        style,
        count,
        inSale,
        id: index + 1,
        name: goods.name,
        options: styleName(goods, style),
        picture: style.picture || goods.cover,
        price,
        points: given ? 0 : style.points,
        saved: given || inSale ? 0 : style.price - price,
        secrets: [],
        coupons: comingWith(coupons, goods, now()),
        preSale: goods.preSale,
      }
    })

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

  function expire(order: Order, payment: Payment): void {
    if (payment.state !== 'open') return
    const end = endOf(payment)
    if (now() < end) return void agenda.at(end, () => expire(order, payment))
    // Whoever couldn't pay the rest keeps their deposit.
    if (payment.part === 'rest' && !isServed(payAccounts, 'app_alipay')) return void refund(order)
    lapse(order)
  }

  /** What counts as spent of everything that was paid: bringing goods that waited doesn't. */
  const spentFor = (order: Order) => paidOf(order).reduce((sum, { part, price }) => sum + (part === 'freight' ? 0 : price.due), 0)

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

  /** All of a payment is there. */
  function settle(order: Order, payment: Payment): void {
    const { person, lines, no } = order
    payment.state = 'paid'
    payment.paidAt = now()
    if (payment.price.due) takeIn({ at: now(), order, payment })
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

  /** The bank has the money: it counts for the payment that it was asked for, or goes back. */
  function arrive(order: Order, payment: Payment): void {
    if (payment.state === 'open' && now() < endOf(payment)) settle(order, payment)
    else bank.turnAway(payment.no, order.person)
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

  /** Refuses a price that the person hasn't seen, or can't pay. */
  function check(price: Price, { shown = {}, purses, outside }: Terms): void {
    holdTo(shown, price)
    if (price.money && !outside) refuse(purses?.length ? '余额不足' : '请选择支付方式')
  }

  /** Whoever has begun to pay learns what became of that, also when they pay in another way by now. */
  function handReceipt(order: Order, payment: Payment): void {
    const state = (): OrderState => {
      if (order.state === 'closed') return 'closed'
      return payment.state === 'paid' || order.state !== 'unpaid' ? 'paid' : 'unpaid'
    }
    receipts.hand({ no: payment.no, state })
  }

  const paidOf = ({ payments }: Order) => payments.filter(({ state }) => state === 'paid')

  /** What was paid for some lines, or for all that is left. The postage goes with the last line, as long as nothing was sent. */
  function owed(order: Order, lines: readonly Line[] = order.lines.filter(({ refund }) => !refund)) {
    if (!lines.length || lines.some((line) => line.refund || !order.lines.includes(line))) refuse('该商品已退款')
    if (!paidOf(order).length) refuse('订单尚未支付')
    const isLast = order.lines.every((line) => line.refund?.isUndone || lines.includes(line))
    const postage = isLast && order.lines.every(stays(order))
    const { spent, ...whole } = share({ ...paidFor(order), spent: spentFor(order) }, order, lines, postage)
    const usedUp = isLast ? [...companions].reduce((sum, one) => sum + one.usedUp(order), 0) : 0
    return {
      lines,
      postage,
      isLast,
      usedUp,
      amounts: atMost(whole, Math.max(0, worthOf(whole) - usedUp)),
      spent,
    }
  }

  /**
   * Gives back what is owed for some lines, or for all that is left: to each purse what came from it, and only once.
   * For goods that have left it may be less, `most` cents, also when they have come back.
   */
  function refund(order: Order, some?: readonly Line[], { most = Infinity, areBack = false } = {}): Refund {
    const { lines, postage, isLast, amounts: whole, spent } = owed(order, some)
    const paid = paidOf(order)
    const inShop = lines.filter(stays(order))
    const amounts = inShop.length ? whole : atMost(whole, most)
    const isUndone = inShop.length > 0 || areBack || most >= worthOf(whole)
    const refund: Refund = {
      no: `TK${order.no}-${order.refunds.length + 1}`,
      at: now(),
      isUndone,
      amounts,
      spent: isUndone ? spent : Math.min(spent, most),
    }
    const isOver = isLast && isUndone
    if (isOver) for (const companion of companions) companion.takeBack(order)
    const { money, ...purses } = amounts
    const reason = { kind: 'refund', title: `${lines[0].name} 退款`, order: order.no, refund: refund.no, isTold: true } as const
    books.move({ person: order.person, ...reason, ...purses })
    let left = money
    for (const { no } of paid) if (left) left -= bank.refund(no, left)

    order.refunds.push(refund)
    for (const line of lines) Object.assign(line, { refund, claimed: false })
    putBack(order, inShop)
    order.toFetch = order.toFetch?.filter((line) => !line.refund)
    if (isOver) {
      if (paymentOf(order).state === 'open') drop(paymentOf(order))
      if (postage) for (const { no } of paid) coupons.giveBack(no)
      close(order)
    } else parcels.settle(order)
    report(order, { kind: 'refund', lines, amounts })
    return refund
  }

  /** Whether there is an order for what was won. One that was given up before anything left leaves the win as it was. */
  const isOrdered = (win?: string) =>
    win !== undefined && Boolean(ofWins.get(win)?.some((order) => order.state !== 'closed' || !order.lines.every(stays(order))))

  function checkWin({ win }: Wish): void {
    if (isOrdered(win)) refuse('该奖品已领取')
  }

  const piecesOf = (all: readonly Line[]) => all.reduce((sum, { count }) => sum + count, 0)

  /** Others want to buy, too: nobody keeps much from them without paying, with whichever account. */
  function checkUnpaid(person: Account, lines: readonly Line[]): void {
    const lately = orders.all.slice(orders.all.findLastIndex(({ madeAt }) => madeAt <= now() - DAY) + 1)
    const unpaid = lately.filter((order) => !paidOf(order).length)
    const own = unpaid.filter((order) => people.isSame(order.person, person))
    const isOpen = ({ state }: Order) => state === 'unpaid'
    const heldBy = (some: readonly Order[]) => piecesOf(some.filter(isOpen).flatMap((order) => order.lines))
    leaveRoom('unpaidToday', own.filter(({ madeAt }) => madeAt >= dayStart(now())).length)
    leaveRoom('unpaidOrders', own.filter(isOpen).length)
    leaveRoom('unpaidPieces', heldBy(own), piecesOf(lines))
    const held = own.filter(isOpen).flatMap((order) => order.lines)
    for (const wanted of new Set(lines.map(({ goods }) => goods))) {
      const piecesIn = (all: readonly Line[]) => piecesOf(all.filter(({ goods }) => goods === wanted))
      // Whoever orders anew each time that an order closes would have it all day.
      const ofGoods = own.filter((order) => piecesIn(order.lines))
      const kept = ofGoods.reduce((sum, { madeAt, closedAt = now() }) => sum + closedAt - madeAt, 0)
      leaveRoom('unpaidTimeOfGoods', kept, 0)
      if (saleAt(wanted, now())) leaveRoom('unpaidPiecesInSale', piecesIn(held), piecesIn(lines))
    }
    if (people.isKnown(person)) return
    const strangers = unpaid.filter((order) => !people.isKnown(order.person))
    leaveRoom('unpaidPiecesOfStrangers', heldBy(strangers), piecesOf(lines))
  }

  /** A deposit keeps goods from others for weeks. */
  function checkAhead(person: Account, lines: readonly Line[]): void {
    const isAhead = ({ state, payments }: Order) => state === 'unpaid' && payments.some(({ part }) => part === 'deposit')
    const own = orders
      .waiting()
      .filter(isAhead)
      .filter((order) => people.isSame(order.person, person))
      .flatMap((order) => order.lines)
    for (const { goods } of lines) {
      const [held, more] = [own, lines].map((all) => piecesOf(all.filter((line) => line.goods === goods)))
      leaveRoom('piecesAhead', held, more)
    }
  }

  return {
    checkCart,
    checkWin,
    isOrdered,
    /** The goods as an order would name them. */
    lines: linesOf,
    price: (person: Account, wish: Wish) => priceOf(person, wish),
    reprice,
    /** Hears of every order that is paid or closed. */
    onChange: (listener: (order: Order) => void) => void listeners.add(listener),
    /** Hears of every order that is final: what buying it brings is given now. */
    onFinal: (listener: (order: Order) => void) => void keepers.add(listener),
    /** What comes with an order before that. */
    accompany: (companion: Companion) => void companions.add(companion),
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
    payment(person: Account, no: string): PaidFor {
      const found = ofPayments.get(no)
      return found?.order.person === person ? found : refuse('订单不存在')
    },
    /** Of everybody, for the merchant. */
    all: orders.all,
    find: orders.find,
    waiting: orders.waiting,
    /** The orders that are paid whole, the one that was paid last first. */
    latest: settled.latest,
    /** What has come in for orders, in a time. */
    paid: ({ by, ...span }: Period = {}): PaidGoods[] => (by ? takingsOfEach.of(by) : takings).read(span),

    /** Makes an order, and pays it when the purses cover everything; else `bill` tells what is left to pay. */
    order(person: Account, wish: Wish): Order {
      const { seller, address, store, waits, remark = '', cart, given, win } = wish
      const lines = linesOf(person, wish)
      const price = priceOf(person, wish, lines)
      check(price, wish)
      if (!address && !store && !waits && !withoutAddress.includes(seller)) refuse('请选择收货地址')
      checkCart(wish)
      checkWin(wish)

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
      if (win) addTo(ofWins, win, order)
      const part = price.later ? 'deposit' : 'all'
      const payment = open(order, price, wish, { part, from: now(), until: now() + TIME_TO_PAY_GOODS })
      if (!price.money) settle(order, payment)
      handReceipt(order, payment)
      return order
    },

    /** Pays an unpaid order in another way than was wanted first. The same way changes nothing. */
    change(order: Order, terms: Terms & Pick<Wish, 'remark'>): Payment {
      const price = reprice(order, terms)
      check(price, terms)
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

    /** Whoever leaves gives up what isn't paid whole, and what nobody knows where to bring. Nobody learns where the rest went. */
    forget(person: Account): void {
      for (const order of orders.of(person)) {
        if (order.state === 'unpaid') lapse(order)
        if (order.state === 'paid') refund(order)
        order.remark = ''
        for (const line of order.lines) line.secrets = []
        parcels.forget(order)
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
