import { MINUTE, dayStart } from '../../../src/domain/dates'
import type { Books } from '../books'
import type { Endings } from '../endings'
import type { Env } from '../env'
import type { Journal } from '../journal'
import type { createBank } from '../money/bank'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import type { Receipts } from '../receipts'
import { refuse } from '../refusal'
import type { createCoupons } from '../sales/coupons'
import { newNumber } from '../secrets'
import { mayMultiply, withoutLast, type Box, type Boxes } from './boxes'
import { isOpen, openingHours } from './calendar'
import { placeOf, type Draw, type Draws } from './draws'
import type { Props } from './props'
import { ALL_PACKS, announced, drawCost, hasLeft, hasPlaces, isFor, NOT_FOR_ALL, soldOut, whyNotOf, type Series } from './series'
import type { Stay, Turns } from './turns'

/** An order that isn't paid by then is over; money that comes later goes back. */
const TIME_TO_PAY_DRAWS = 15 * MINUTE
const MOST_AT_ONCE = 10_000

/** What somebody wants to buy: draws to open later, or prizes at once. */
export interface Choice {
  kind: 'chances' | 'draw'
  series: Series
  count: number
  times: number
  coupon: number
  /** Points pay as far as they go. */
  usePoints: boolean
  /** No more of them than the person has seen: they may have got some since. */
  mostPoints?: number
}

interface Prepaid {
  cents: number
  money: number
}

/** Draws to be opened later, and what was paid for them. */
interface Chances extends Prepaid {
  count: number
}

/** In cents; a point is worth one. */
export interface Price {
  original: number
  coupon: number
  points: number
  due: number
}

export interface Order extends Choice {
  no: string
  /** The same order, as the live channel and the partners know it. */
  id: number
  account: Account
  price: Price
  /** Where it is drawn; the round matters where a box is filled again. */
  box?: Box
  round: number
  /** How its box was laid when it was made, and how often draws of its series had become something else. */
  laid: number
  terms: number
  places: number[]
  /** The prop card that is played with it; 0 is none. */
  card: number
  /** The points that the card has brought back. */
  back?: number
  /** Its owner had the box to themselves when it was made. */
  stay?: Stay
  madeAt: number
  state: 'open' | 'done' | 'failed'
  /** Why it failed. */
  trouble?: Trouble
  purse: Purse
  /** Money from outside was asked for. */
  isBilled: boolean
  paidAt?: number
  /** What its draws cost when they were bought ahead, and how much of it was money from outside. */
  prepaid?: Prepaid
  draw?: Draw
}

/** Where the rest of a price is paid from: in Alipay, or from a wallet of the app. */
export type Purse = 'outside' | 'cash' | 'beans'

export const troubles = {
  late: '订单已超时',
  stock: '来晚了，赏品已被抽走',
  gone: '该箱已被商家撤下',
  changed: '该箱赏品或玩法已更新',
  turn: '该箱正在排队或锁箱中，还没轮到您',
  over: '本轮抽赏时间已结束，订单未及时付款',
  points: '积分或优惠券已不可用',
  times: '本箱余下赏品价值较高，暂不能倍开',
  card: '道具卡已在其他订单中使用',
  cash: '余额不足',
  beans: '岚豆不足',
}
export type Trouble = keyof typeof troubles

interface Parts {
  bank: ReturnType<typeof createBank>
  books: Books
  boxes: Boxes
  draws: Draws
  endings: Endings
  turns: Turns
  coupons: ReturnType<typeof createCoupons>
  journal: Journal
  props: Props
  receipts: Receipts
}

export function createOrders({ now }: Env, parts: Parts) {
  const { bank, books, draws, coupons, journal, boxes, endings, props, receipts, turns } = parts
  const ofEach = new Map<Account, Map<string, Order>>()
  const byId = new Map<number, Order>()
  const ofDraws = new Map<Draw, Order>()
  /** Not paid yet, or given up today. */
  const unpaid = new Set<Order>()
  const listeners = new Set<(order: Order) => void>()
  const openers = new Set<(order: Order) => void>()
  /** Draws that were bought and not opened yet: whoever bought first stands first. */
  const owned = new Map<Series, Map<Account, Chances>>()
  const sold = new Map<Series, number>()
  /** Counts up with all that makes draws of a series something else. */
  const terms = new Map<Series, number>()
  const ownedBy = (account: Account, series: Series): Chances =>
    owned.get(series)?.get(account) ?? { count: 0, cents: 0, money: 0 }
  const chances = (account: Account, series: Series) => ownedBy(account, series).count

  /** Adds to somebody's draws, or takes some out. */
  function addChances(account: Account, series: Series, { count, cents, money }: Chances): void {
    const own = ownedBy(account, series)
    const all = owned.get(series) ?? new Map<Account, Chances>()
    owned.set(series, all.set(account, { count: own.count + count, cents: own.cents + cents, money: own.money + money }))
    if (own.count + count <= 0) all.delete(account)
    sold.set(series, soldOf(series) + count)
  }
  const soldOf = (series: Series): number => sold.get(series) ?? 0

  /**
   * How many draws can be sold. Those that were sold before need pieces, too, and in advance nobody gets the last one of a box: that
   * is for whoever stands before it.
   */
  function left(series: Series, kind: Choice['kind']): number {
    const spare = boxes.spare(series) - soldOf(series)
    return Math.max(0, kind === 'draw' && boxes.remaining(series) ? spare + 1 : spare)
  }

  /** Whoever stands before a box can buy so much of it. */
  const leftIn = ({ series, remain }: Box): number => (soldOf(series) ? Math.min(remain, left(series, 'draw')) : remain)

  function whyTooMany(series: Series, kind: Choice['kind']): string {
    if (left(series, kind)) return `余量不足，该系列仅剩${left(series, kind)}个可购买`
    return boxes.remaining(series) ? '余下赏品不再预售，请到箱前抽取' : '该系列已售罄'
  }

  const isLate = ({ state, madeAt }: Order) => state === 'open' && now() - madeAt > TIME_TO_PAY_DRAWS

  /** Why nothing of a series is sold now; empty when it is. */
  function whyUnsold(series: Series): string {
    if (series.status === announced) return '该系列还未开售'
    if (series.status === soldOut) return '该系列已售罄'
    if (hasLeft(series, now())) return '该系列已下架'
    return isOpen(series, now()) ? '' : `该系列仅在${openingHours(series)}开抽`
  }

  /** The one source of every total. */
  function price(account: Account, { kind, series, count, times, coupon, usePoints, mostPoints = Infinity }: Choice): Price {
    const reason = whyUnsold(series)
    if (reason) refuse(reason)
    if (!isFor(series, account)) refuse(NOT_FOR_ALL)
    const lacking = whyNotOf(series, account)
    if (lacking) refuse(lacking)
    if (count < 1) refuse('请选择购买数量')
    if (count > MOST_AT_ONCE) refuse(`单次最多购买${MOST_AT_ONCE}个`)
    if (count > left(series, kind)) refuse(whyTooMany(series, kind))
    const offered = times === 1 || series.times.includes(times) || (times > 1 && times <= series.timesUpTo)
    if (!offered) refuse('请重新选择倍数')
    const original = drawCost(series) * count * times
    if (series.inPoints)
      return original > account.purse.points ? refuse('积分不足') : { original, coupon: 0, points: original, due: 0 }
    const off = coupon ? coupons.price(account.id, coupon, [{ cents: original, is: [`series/${series.id}`] }]) : 0
    const points = usePoints ? Math.max(0, Math.min(account.purse.points, original - off, mostPoints)) : 0
    return { original, coupon: off, points, due: original - off - points }
  }

  /** Whether a box offers to draw so many at once. */
  function isOffered(box: Box, count: number): boolean {
    const { series } = box
    if (series.counts.includes(count) || hasPlaces(series)) return true
    return series.pack > 1 ? count === ALL_PACKS : series.buyAll && count === leftIn(box)
  }

  /** Whether this can be drawn from the box now; refuses with the reason. */
  function check(account: Account, box: Box, count: number, places: number[]): void {
    if (!boxes.has(box)) refuse('该箱不存在')
    if (box.series.endless) return
    if (box.remain < count) refuse(box.remain ? `余量不足，该箱仅剩${box.remain}个` : '该箱已抽完，请换箱')
    const reason = turns.whyNot(account, box, count)
    if (reason) refuse(reason)
    if (!places.length) return
    if (places.length !== count || new Set(places).size !== count) refuse('请重新选择位置')
    if (places.some((place) => box.places[place - 1] !== '')) refuse('您选的位置已被别人抽走，请重新选择')
  }

  function open(order: Pick<Order, keyof Choice | 'account' | 'price' | 'box' | 'places' | 'card'>): Order {
    const id = newNumber()
    const no = `VX${now()}${id}`
    const made: Order = {
      ...order,
      no,
      id,
      madeAt: now(),
      state: 'open',
      purse: 'outside',
      isBilled: false,
      round: order.box?.round ?? 0,
      laid: order.box?.laid ?? 0,
      terms: terms.get(order.series) ?? 0,
      stay: order.box && turns.stayOf(order.account, order.box),
    }
    made.stay?.orders.add(no)
    ofEach.set(made.account, (ofEach.get(made.account) ?? new Map<string, Order>()).set(no, made))
    byId.set(id, made)
    for (const old of unpaid) if (old.madeAt < dayStart(now()) && (old.state === 'failed' || isLate(old))) unpaid.delete(old)
    unpaid.add(made)
    return made
  }

  function isGone({ kind, series, box, count, round, places }: Order): boolean {
    if (count > left(series, kind)) return true
    if (!box || series.endless) return false
    return box.remain < count || box.round !== round || places.some((place) => box.places[place - 1] !== '')
  }

  /** A coupon that was good when the order was made may end before the money comes; it may also have been spent. */
  const holds = ({ id: owner }: Account, id: number) =>
    !id || coupons.of(owner).some((coupon) => coupon.id === id && !coupon.order)

  function whyNot(order: Order): Trouble | undefined {
    const {
      account,
      box,
      count,
      times,
      stay,
      purse,
      coupon,
      card,
      price: { points, due },
    } = order
    if (isLate(order)) return 'late'
    if (order.box && !boxes.has(order.box)) return 'gone'
    if (isGone(order)) return 'stock'
    if (box ? box.laid !== order.laid : (terms.get(order.series) ?? 0) !== order.terms) return 'changed'
    if (box && times > 1 && !mayMultiply(box)) return 'times'
    if (stay && turns.isOver(stay)) return 'over'
    if (stay ? count > stay.room : box && turns.whyNot(account, box, count)) return 'turn'
    if (account.purse.points < points || !holds(account, coupon)) return 'points'
    if (card && !props.has(account, card, order)) return 'card'
    return purse !== 'outside' && account.purse[purse] < due ? purse : undefined
  }

  /** Money, points, coupon, stock and prizes change hands together, or nothing does. */
  function settle(order: Order): void {
    const {
      no,
      account,
      price: { original, points, due, coupon: off },
      purse,
      coupon,
      series,
      box,
      count,
      times,
      places,
    } = order
    const cents = original - off
    order.paidAt = now()
    books.move({
      person: account,
      kind: 'purchase',
      title: series.name,
      order: no,
      points: -points,
      experience: cents,
      ...(purse !== 'outside' && { [purse]: -due }),
      ...(box && { draw: placeOf({ series, box: box.id }) }),
    })
    if (cents) journal.note(account, 'purchase', { cents, of: 'draws', play: series.playId })
    if (off) coupons.take(account.id, coupon, no)
    order.state = 'done'
    unpaid.delete(order)
    if (box) {
      makeRoom(order, box)
      const stay = order.stay ?? turns.stayOf(account, box)
      if (stay) stay.room = Math.max(0, stay.room - count)
      const prizes = count * series.pack
      order.draw = draws.draw({ person: account, box, count: prizes, times, places, paid: cents + (order.prepaid?.cents ?? 0) })
      ofDraws.set(order.draw, order)
    } else {
      addChances(account, series, { count, cents, money: purse === 'outside' ? due : 0 })
    }
    if (order.card) order.back = props.use(order, order.card)
    end(order)
  }

  /** Opens some of the draws that somebody has bought before. */
  function openOwn(account: Account, box: Box, count: number, places: number[]): Order {
    const { series } = box
    const own = ownedBy(account, series)
    const part = (value: number) => Math.round((value * count) / own.count)
    const order = open({
      kind: 'draw',
      series,
      count,
      times: 1,
      coupon: 0,
      usePoints: false,
      account,
      box,
      places,
      card: 0,
      price: { original: 0, coupon: 0, points: 0, due: 0 },
    })
    order.prepaid = { cents: part(own.cents), money: part(own.money) }
    addChances(account, series, { count: -count, cents: -order.prepaid.cents, money: -order.prepaid.money })
    settle(order)
    return order
  }

  /** Opens draws for those who have bought them, who read of it: so many from this box, none of them at these places. */
  function openFor(box: Box, count: number, taken: readonly number[] = []): void {
    const free = box.places.flatMap((tier, at) => (tier || taken.includes(at + 1) ? [] : at + 1))
    let open = count
    for (const [account, own] of [...(owned.get(box.series) ?? [])]) {
      const num = Math.min(own.count, open)
      if (!num) continue
      open -= num
      const order = openOwn(account, box, num, free.splice(0, num))
      for (const tell of openers) tell(order)
    }
  }

  /** Where an order would leave too little beside the last pieces for what was bought ahead, that is opened first. */
  function makeRoom({ series, count, places }: Order, box: Box): void {
    const rest = box.remain - count
    const spare = boxes.spare(series) - withoutLast(box.remain) + withoutLast(rest)
    if (soldOf(series) > spare) openFor(box, rest, places)
  }

  /** Opens all that was bought ahead, from the boxes as they are. */
  function openAll(series: Series): void {
    while (soldOf(series)) {
      const box = boxes.openBox(series)
      if (!box.remain) return
      openFor(box, Math.min(soldOf(series), box.remain))
    }
  }
  // What was sold is what comes: other prizes, or other ways to win them, are for those who buy then.
  endings.keep('draws', ({ series, left = Infinity, asSold = 0 }) => {
    const count = soldOf(series)
    if (left < count) refuse(`还有${count}抽已售未开，剩余赏品不足以开完，请先补箱`)
    const isOther = asSold === 0
    return () => {
      if (asSold < count) openAll(series)
      // Whoever is still paying for some has to decide anew.
      if (isOther) terms.set(series, (terms.get(series) ?? 0) + 1)
    }
  })
  endings.keep('series', (series) => {
    const count = soldOf(series)
    if (count) refuse(`还有${count}抽已售未开，开完后才能删除。可先在“是否预告”中将该系列设为售罄`)
  })

  function end(order: Order): void {
    for (const tell of listeners) tell(order)
    if (order.stay) turns.settle(order.stay, order.no)
  }

  /** The bank has the money: the order goes through, or the money goes back. */
  function arrive(order: Order): void {
    if (order.state !== 'open') return bank.turnAway(order.no, order.account)
    order.purse = 'outside'
    order.trouble = whyNot(order)
    if (!order.trouble) return settle(order)
    order.state = 'failed'
    bank.turnAway(order.no, order.account)
    end(order)
  }

  const of = (account: Account): Order[] => [...(ofEach.get(account)?.values() ?? [])]

  const handReceipt = (order: Order) =>
    receipts.hand({
      no: order.no,
      state: () => (order.state === 'open' && !isLate(order) ? 'unpaid' : order.state === 'done' ? 'paid' : 'closed'),
    })

  return {
    price,
    chances,
    leftIn,
    /** How many draws people have bought and not opened yet. */
    sold: soldOf,
    /** Hears of draws that were opened for those who had bought them ahead. */
    onOpened: (listener: (order: Order) => void) => void openers.add(listener),
    /** Why somebody can draw nothing of a series now; what was bought ahead can still be opened. */
    whyNone: (account: Account, series: Series): string => (chances(account, series) ? '' : whyUnsold(series)),
    /** Whether draws of a series can be bought in advance. */
    sellsAhead: (series: Series): boolean => !whyUnsold(series) && left(series, 'chances') > 0,
    own: (account: Account, no: string): Order => ofEach.get(account)?.get(no) ?? refuse('订单不存在'),
    /** Whether somebody has ordered draws of a box since then, and is still paying. */
    isWanted: (box: Box, since: number): boolean =>
      [...unpaid].some((order) => order.box === box && order.state === 'open' && order.madeAt >= since),
    of,
    byId(account: Account, id: number): Order {
      const order = byId.get(id)
      return order?.account === account ? order : refuse('订单不存在')
    },
    /** With which a draw was paid; none for those of the shop's past. */
    ofDraw: (draw: Draw): Order | undefined => ofDraws.get(draw),
    /** Nobody can pay it any more. */
    isLate,
    /** Hears of every order that is settled or has failed. */
    onSettled: (listener: (order: Order) => void) => void listeners.add(listener),

    /** Draws that somebody leaves behind can be sold again, and whatever they still pay goes back. */
    closeFor(account: Account): void {
      for (const order of of(account)) if (order.state === 'open') order.state = 'failed'
      for (const series of owned.keys()) addChances(account, series, { count: -chances(account, series), cents: 0, money: 0 })
    },

    /** Draws need a box; without one the order is for draws to be opened later. */
    create(
      account: Account,
      choice: Choice,
      { box, places = [], card = 0 }: { box?: Box; places?: number[]; card?: number } = {},
    ): Order {
      const total = price(account, choice)
      if (box) {
        check(account, box, choice.count, places)
        if (!isOffered(box, choice.count)) refuse(`该箱目前暂不开放岚×${choice.count}`)
        if (choice.times > 1 && !mayMultiply(box)) refuse(troubles.times)
      }
      if (card && !props.has(account, card)) refuse('道具卡不可用，请重新选择')
      const isOwnOfToday = (order: Order) => order.account === account && order.madeAt >= dayStart(now())
      leaveRoom('unpaidDrawsToday', [...unpaid].filter(isOwnOfToday).length)
      return open({ ...choice, account, price: total, box, places, card })
    },

    /** Gives the text for the cashier when something is left to pay outside. An order that is paid stays paid. */
    pay(order: Order, purse: Purse): string {
      handReceipt(order)
      if (order.state === 'done') return ''
      if (order.trouble) refuse(troubles[order.trouble])
      order.purse = purse
      const trouble = whyNot(order)
      if (trouble) refuse(troubles[trouble])
      if (!order.price.due || purse !== 'outside') {
        settle(order)
        return ''
      }
      const {
        no,
        series,
        price: { due },
      } = order
      order.isBilled = true
      return bank.bill({ number: no, subject: series.name, cents: due, onPaid: () => arrive(order) })
    },

    /** Opens draws that were bought before. */
    openChances(account: Account, box: Box, count: number, places: number[]): Order {
      const { series } = box
      if (count < 1 || chances(account, series) < count) refuse('未开盲盒数量不足')
      if (count > MOST_AT_ONCE) refuse(`单次最多开启${MOST_AT_ONCE}个`)
      check(account, box, count, places)
      const order = openOwn(account, box, count, places)
      handReceipt(order)
      return order
    },
  }
}

export type Orders = ReturnType<typeof createOrders>
