import { dayStart, isWithin, type Span } from '../../../src/domain/dates'
import type { Draw } from '../draws/draws'
import type { Lottery } from '../draws/index'
import type { Purse } from '../draws/orders'
import { costOf } from '../draws/prizes'
import type { Series } from '../draws/series'
import type { Period } from '../journal'
import type { Account } from '../people/accounts'
import type { Sales } from '../sales/index'
import type { PaidGoods } from '../sales/payments'
import { worthOf } from '../sales/shares'
import { createTimeline, createTimelines } from '../timeline'
import type { Bank, PayWay } from './bank'

/** Money and points that came in at one time, all in cents. */
export interface Payment {
  at: number
  person: Account
  /** What was drawn; nothing where goods were bought. */
  series: Series | undefined
  total: number
  /** What a coupon took off beside that. */
  off: number
  points: number
  beans: number
  cash: number
  /** Through Alipay, WeChat or a bank. */
  money: number
  way: PayWay | undefined
  /** What has gone back of it since, where goods were bought. */
  back: number
}

/** What the draws of a series have brought on a day and what their prizes have cost, all in cents. */
export interface Takings extends Record<'total' | 'off' | 'points' | 'beans' | 'cash' | 'cost', number> {
  series: Series
  money: Record<PayWay, number>
  buyers: Set<Account>
}

/** What is left of a payment after refunds. */
export const keptOf = ({ total, back }: Pick<Payment, 'total' | 'back'>): number => total - back

/** What the shop takes in, out of the orders that were paid. */
export function createTurnover({ bank, lottery, sales }: { bank: Bank; lottery: Lottery; sales: Sales }) {
  const ofDraws = createTimeline<Payment>()
  const ofEach = createTimelines<Account, Payment>()
  /** By the midnights with which days begin. Nothing of it ever goes back. */
  const days = new Map<number, Map<Series, Takings>>()

  function takingsOf(at: number, series: Series): Takings {
    const day = days.get(dayStart(at)) ?? new Map<Series, Takings>()
    days.set(dayStart(at), day)
    const nothing = { total: 0, off: 0, points: 0, beans: 0, cash: 0, cost: 0 }
    const known = day.get(series) ?? { ...nothing, series, money: { alipay: 0, wechat: 0, card: 0 }, buyers: new Set() }
    day.set(series, known)
    return known
  }

  function takeIn(payment: Payment & { series: Series }): void {
    const { at, series, person, total, off, points, beans, cash, money, way = 'alipay' } = payment
    ofDraws.add(payment)
    ofEach.of(person).add(payment)
    const takings = takingsOf(at, series)
    takings.total += total
    takings.off += off
    takings.points += points
    takings.beans += beans
    takings.cash += cash
    takings.money[way] += money
    takings.buyers.add(person)
  }

  function handOut({ at, series, won }: Draw): void {
    takingsOf(at, series).cost += won.reduce((sum, { prize, num }) => sum + costOf(prize) * num, 0)
  }

  // Before the first order there was only the shop's past.
  for (const draw of lottery.draws.all()) {
    const { at, person, series, paid } = draw
    handOut(draw)
    if (paid)
      takeIn({ at, person, series, total: paid, off: 0, points: 0, beans: 0, cash: 0, money: paid, way: undefined, back: 0 })
  }
  lottery.draws.onDraw(handOut)

  lottery.orders.onSettled(({ no, state, paidAt: at = 0, account: person, series, purse, price }) => {
    const { original, coupon: off, points, due } = price
    if (state !== 'done' || !original) return
    const from = (name: Purse) => (purse === name ? due : 0)
    const [beans, cash, money] = [from('beans'), from('cash'), from('outside')]
    takeIn({ at, person, series, total: original - off, off, points, beans, cash, money, way: bank.wayOf(no), back: 0 })
  })

  /** What went back of an order went back of its first payments. */
  function ofGoods({ order, payment }: PaidGoods): Payment {
    const { person, payments, refunds } = order
    const before = payments.slice(0, payments.indexOf(payment)).filter(({ state }) => state === 'paid')
    const left =
      refunds.reduce((sum, { amounts }) => sum + worthOf(amounts), 0) - before.reduce((sum, { price }) => sum + price.due, 0)
    const { due, off, points, beans, cash, money } = payment.price
    const back = Math.min(Math.max(left, 0), due)
    const { no, paidAt: at = 0 } = payment
    return { at, person, series: undefined, total: due, off, points, beans, cash, money, way: bank.wayOf(no), back }
  }

  return {
    /** What was drawn, by days and series. */
    takings: (span: Span): Takings[] =>
      [...days].flatMap(([day, ofSeries]) => (isWithin(day, span) ? [...ofSeries.values()] : [])),
    /** In order of time. */
    payments({ by, ...span }: Period = {}): Payment[] {
      const draws = (by ? ofEach.of(by) : ofDraws).read(span)
      return [...draws, ...sales.paid({ by, ...span }).map(ofGoods)].sort((one, other) => one.at - other.at)
    },
  }
}
