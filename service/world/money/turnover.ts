import { isWithin } from '../../../src/domain/dates'
import type { Lottery } from '../draws/index'
import type { Series } from '../draws/series'
import type { Period } from '../journal'
import type { Account } from '../people/accounts'
import type { Sales } from '../sales/index'
import { worthOf } from '../sales/shares'
import type { Bank, PayWay } from './bank'

/** Money and points that came in at one time, all in cents. */
export interface Payment {
  at: number
  person: Account
  /** What was drawn; nothing where goods were bought. */
  series?: Series
  total: number
  /** What a coupon took off beside that. */
  off: number
  points: number
  beans: number
  cash: number
  /** Through Alipay, WeChat or a bank. */
  money: number
  way?: PayWay
  /** What has gone back of it since, where goods were bought. */
  back?: number
}

/** What is left of a payment after refunds. */
export const keptOf = ({ total, back = 0 }: Pick<Payment, 'total' | 'back'>): number => total - back

/** What the shop takes in, out of the orders that were paid. */
export function createTurnover({ bank, lottery, sales }: { bank: Bank; lottery: Lottery; sales: Sales }) {
  const ofDraws = (): Payment[] =>
    lottery.orders.paid().flatMap(({ no, paidAt: at = 0, account: person, series, purse, price }) => {
      const { original, coupon: off, points, due } = price
      if (!original) return []
      const outside = purse === 'outside' ? due : 0
      const purses = { beans: purse === 'beans' ? due : 0, cash: purse === 'cash' ? due : 0 }
      return [{ at, person, series, total: original - off, off, points, ...purses, money: outside, way: bank.wayOf(no) }]
    })

  /** Before the first order there was only the shop's past. */
  function ofPast(): Payment[] {
    const ordered = new Set(lottery.orders.paid().map(({ draw }) => draw))
    const nothing = { off: 0, points: 0, beans: 0, cash: 0 }
    return lottery.draws.all().flatMap((draw) => {
      const { at, person, series, paid } = draw
      return paid && !ordered.has(draw) ? [{ at, person, series, total: paid, ...nothing, money: paid }] : []
    })
  }

  const ofGoods = (): Payment[] =>
    sales.all.flatMap(({ person, payments, refunds }) => {
      let left = refunds.reduce((sum, { amounts }) => sum + worthOf(amounts), 0)
      return payments.flatMap(({ no, state, paidAt: at = 0, price: { due, off, points, beans, cash, money } }) => {
        if (state !== 'paid' || !due) return []
        const back = Math.min(left, due)
        left -= back
        return [{ at, person, total: due, off, points, beans, cash, money, way: bank.wayOf(no), back }]
      })
    })

  return {
    /** In order of time. */
    payments({ by, ...span }: Period = {}): Payment[] {
      return [...ofPast(), ...ofDraws(), ...ofGoods()]
        .filter(({ at, person }) => isWithin(at, span) && (!by || by === person))
        .sort((one, other) => one.at - other.at)
    },
  }
}
