/*
 * Lets one person set points aside for another, in return for beans, for two hours. A trade is
 * filed under both people, so either side can find it. It starts out open: accepting it moves
 * points and beans through the books, while refusal, withdrawal, closing and the timeout share one
 * function that gives the points back.
 */
import { dayStart, HOUR } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Books } from '../books'
import type { Env } from '../env'
import { addTo } from '../grouped'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import { refuse } from '../refusal'
import { newNumber } from '../secrets'

const OPEN_FOR = 2 * HOUR

/** Points for 岚豆, offered by one person to another. */
export interface Trade {
  id: number
  no: string
  from: Account
  to: Account
  points: number
  beans: number
  at: number
  until: number
  state: 'open' | 'done' | 'refused'
}

/** The points of an offer are set aside until it is taken, refused, withdrawn or too old. */
export function createTrades({ now }: Env, { agenda, books }: { agenda: Agenda; books: Books }) {
  const ofEach = new Map<Account, Trade[]>()
  const of = (person: Account): readonly Trade[] => ofEach.get(person) ?? []
  const kind = 'trade'
  const listeners = new Set<(trade: Trade) => void>()
  const tell = (trade: Trade) => listeners.forEach((listener) => listener(trade))

  // Does nothing once a trade is closed, so the timer set with the offer can fire after an
  // acceptance without giving the points back.
  function end(trade: Trade, title: string): void {
    if (trade.state !== 'open') return
    trade.state = 'refused'
    books.giveBack(trade.no, title)
    tell(trade)
  }

  // The side matters: who made an offer can't accept it, and who received it can't withdraw it.
  // Both are told that there is no such trade.
  const openFor = (side: 'from' | 'to', person: Account, id: number): Trade => {
    const trade = of(person).find((one) => one.id === id && one[side] === person) ?? refuse('交易不存在')
    return trade.state === 'open' ? trade : refuse('该交易已处理')
  }

  return {
    /** Hears of every offer, and how it ends. */
    onChange: (listener: (trade: Trade) => void) => void listeners.add(listener),
    /** What a person has offered or was offered, the latest first. */
    of: (person: Account): Trade[] => [...of(person)].reverse(),

    offer(from: Account, to: Account | undefined, points: number, beans: number): Trade {
      if (!to) refuse('对方账号不存在')
      if (to === from) refuse('不能与自己交易')
      if (![points, beans].every((amount) => Number.isSafeInteger(amount) && amount > 0)) refuse('请输入积分和岚豆数量')
      // Counts ended offers too, but not those received, which stand in the same list.
      leaveRoom('offersToday', of(from).filter((trade) => trade.from === from && trade.at >= dayStart(now())).length)
      const id = newNumber()
      const trade: Trade = { id, no: `JY${id}`, from, to, points, beans, at: now(), until: now() + OPEN_FOR, state: 'open' }
      // Booked first: if this throws, the trade has not been filed, announced or scheduled.
      books.move({ person: from, kind, title: '积分交易 赠送', with: to, order: trade.no, points: -points })
      for (const person of [from, to]) addTo(ofEach, person, trade)
      tell(trade)
      agenda.at(trade.until, () => end(trade, '积分交易超时退回'))
      return trade
    },

    accept(to: Account, id: number): Trade {
      const trade = openFor('to', to, id)
      const { from, no: order, points, beans } = trade
      // The points left the offerer earlier. With 100 points for 5 beans, the taker now gets 100
      // points and pays 5 beans, which the offerer gets. If this throws, the trade stays open.
      books.move(
        { person: to, kind, title: '积分交易 来自', with: from, order, points },
        { person: to, kind, title: '积分交易 回赠给', with: from, order, beans: -beans },
        { person: from, kind, title: '积分交易 回赠自', with: to, order, beans },
      )
      trade.state = 'done'
      tell(trade)
      return trade
    },
    refuse: (to: Account, id: number): void => end(openFor('to', to, id), '积分交易被拒绝退回'),
    /** What somebody who leaves has offered, or was offered, comes to nothing. */
    closeFor(person: Account): void {
      for (const trade of of(person)) end(trade, '积分交易对方已注销退回')
    },
    withdraw: (from: Account, id: number): void => end(openFor('from', from, id), '积分交易撤销退回'),
  }
}
