import { addTo } from '../grouped'
import { refuse } from '../refusal'
import { stays, type Order, type Wish } from './order'

/** Goods that somebody has won are ordered once. */
export function createWins() {
  const ordered = new Map<string, Order[]>()
  /** One that was given up before anything left leaves the win as it was. */
  const isOrdered = (win?: string) =>
    win !== undefined && Boolean(ordered.get(win)?.some((order) => order.state !== 'closed' || !order.lines.every(stays(order))))
  return {
    isOrdered,
    checkWin({ win }: Wish): void {
      if (isOrdered(win)) refuse('该奖品已领取')
    },
    note(order: Order): void {
      if (order.win) addTo(ordered, order.win, order)
    },
  }
}
