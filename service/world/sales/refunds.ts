import type { Books } from '../books'
import type { Env } from '../env'
import type { createBank } from '../money/bank'
import type { Parcels } from '../parcels/parcels'
import { refuse } from '../refusal'
import type { createCoupons } from './coupons'
import { paidFor, paidOf, paymentOf, spentFor, stays, type Line, type News, type Order, type Payment, type Refund } from './order'
import { atMost, share, worthOf } from './shares'

/** Something that came with an order before it was final. It goes back with the money. */
interface Companion {
  /** What of it is used up, in cents: so much of the money stays. */
  usedUp(order: Order): number
  takeBack(order: Order): void
}

interface Parts {
  bank: ReturnType<typeof createBank>
  books: Books
  coupons: ReturnType<typeof createCoupons>
  parcels: Parcels
}

/** What becomes of the order. */
interface Ends {
  drop(payment: Payment): void
  putBack(order: Order, lines: Line[]): void
  close(order: Order): void
  report(order: Order, news: News): void
}

/** What goes back of orders that were paid. */
export function createRefunds({ now }: Env, { bank, books, coupons, parcels }: Parts, { drop, putBack, close, report }: Ends) {
  const companions = new Set<Companion>()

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

  return { owed, refund, accompany: (companion: Companion) => void companions.add(companion) }
}
