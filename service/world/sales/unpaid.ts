/*
 * Limits what one person, or all strangers together, can keep from other buyers before paying.
 * Both checks compare what is held already with the new lines and refuse through leaveRoom; they
 * change nothing, so they have to run before the order is made.
 */
import { DAY, dayStart } from '../../../src/domain/dates'
import type { Env } from '../env'
import { saleAt } from '../goods/goods'
import type { createConsignments } from '../parcels/consignments'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import type { People } from '../people/people'
import { paidOf, type Line, type Order } from './order'

/** How much somebody may have ordered without having paid for it. */
export function createUnpaid(
  { now }: Env,
  { orders, people }: { orders: ReturnType<typeof createConsignments<Order>>; people: People },
) {
  const piecesOf = (all: readonly Line[]) => all.reduce((sum, { count }) => sum + count, 0)

  /** Others want to buy, too: nobody keeps much from them without paying, with whichever account. */
  function checkUnpaid(person: Account, lines: readonly Line[]): void {
    // Relies on the orders standing in the order they were made. If none is a day old, the index
    // is -1 and all are kept.
    const lately = orders.all.slice(orders.all.findLastIndex(({ madeAt }) => madeAt <= now() - DAY) + 1)
    // A paid deposit takes an order out of this check; checkAhead still counts it.
    const unpaid = lately.filter((order) => !paidOf(order).length)
    const own = unpaid.filter((order) => people.isSame(order.person, person))
    const isOpen = ({ state }: Order) => state === 'unpaid'
    const heldBy = (some: readonly Order[]) => piecesOf(some.filter(isOpen).flatMap((order) => order.lines))
    leaveRoom('unpaidToday', own.filter(({ madeAt }) => madeAt >= dayStart(now())).length)
    leaveRoom('unpaidOrders', own.filter(isOpen).length)
    leaveRoom('unpaidPieces', heldBy(own), piecesOf(lines))
    const held = own.filter(isOpen).flatMap((order) => order.lines)
    // Two lines may name the same goods in different styles; the set checks them once, with their
    // pieces added.
    for (const wanted of new Set(lines.map(({ goods }) => goods))) {
      const piecesIn = (all: readonly Line[]) => piecesOf(all.filter(({ goods }) => goods === wanted))
      // Whoever orders anew each time that an order closes would have it all day.
      const ofGoods = own.filter((order) => piecesIn(order.lines))
      // Closed orders count for as long as they were open: two of 30 minutes and one open for 10
      // make 70.
      const kept = ofGoods.reduce((sum, { madeAt, closedAt = now() }) => sum + closedAt - madeAt, 0)
      leaveRoom('unpaidTimeOfGoods', kept, 0)
      if (saleAt(wanted, now())) leaveRoom('unpaidPiecesInSale', piecesIn(held), piecesIn(lines))
    }
    if (people.isKnown(person)) return
    // Strangers share one allowance, so many new accounts together get no more than one.
    const strangers = unpaid.filter((order) => !people.isKnown(order.person))
    leaveRoom('unpaidPiecesOfStrangers', heldBy(strangers), piecesOf(lines))
  }

  /** A deposit keeps goods from others for weeks. */
  function checkAhead(person: Account, lines: readonly Line[]): void {
    // An order stays unpaid until its rest is paid, so it counts before and after the deposit.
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

  return { checkUnpaid, checkAhead }
}
