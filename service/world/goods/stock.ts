import { momentOf, monthStart } from '../../../src/domain/dates'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { BY_TALKING, counted, isOffShelf, limitInWords, saleAt, type FlashSaleTime, type Goods, type GoodsStyle } from './goods'

/** A goods in one of its styles, and how much of it. */
export interface Pieces {
  goods: Goods
  style: GoodsStyle
  count: number
  /** Bought in its flash sale, as one of the pieces that are meant for that, at that price. */
  inSale?: boolean
}

interface Held {
  at: number
  userId: number
  pieces: Pieces[]
  paid: boolean
  /** Nobody has bought them: they were won. */
  isWon?: boolean
}

/**
 * What goods can still be sold. An order holds its pieces from the moment it is made until it is paid or given up.
 * `checkOpen` refuses goods of a shop that is closed, wherever they are bought.
 */
export function createStock({ now }: Env, people: People, checkOpen: (goods: Goods) => void) {
  const held = new Map<string, Held>()
  /** The same by the accounts that they are for. */
  const ofEach = new Map<number, Set<Held>>()

  function keep(name: string, own: Held): void {
    held.set(name, own)
    ofEach.set(own.userId, (ofEach.get(own.userId) ?? new Set<Held>()).add(own))
  }
  function drop(name: string): void {
    const own = held.get(name)
    if (own) ofEach.get(own.userId)?.delete(own)
    held.delete(name)
  }

  /** In the flash sale that the goods has now: it may have had others before. */
  const isInSale = ({ goods: { flashSale: sale }, inSale }: Pieces, at: number) => Boolean(inSale && sale && at >= sale.from)

  /** A flash sale sells some of the pieces that are there, and no more. */
  const sources = (entry: Pieces, at = now()): { stock: number }[] =>
    isInSale(entry, at) ? [entry.style, entry.goods.flashSale as FlashSaleTime] : [entry.style]

  /** How many pieces that count for its limit somebody has ordered, paid or not, with whichever account. */
  function orderedBy(userId: number, goods: Goods, inSale = false): number {
    const since = goods.isLimitMonthly ? monthStart(momentOf(now())) : 0
    return people
      .accountsOf({ id: userId })
      .flatMap((id) => [...(ofEach.get(id) ?? [])])
      .filter((order) => !order.isWon && order.at >= since)
      .flatMap(({ pieces, at }) => pieces.filter((entry) => entry.goods === goods && (!inSale || isInSale(entry, at))))
      .reduce((sum, { count }) => sum + count, 0)
  }

  /** How much an order wants in all, of each goods and out of each stock. */
  function totalsOf(order: readonly Pieces[]): Map<object, number> {
    const totals = new Map<object, number>()
    for (const entry of order)
      for (const one of [entry.goods, ...sources(entry)]) totals.set(one, (totals.get(one) ?? 0) + entry.count)
    return totals
  }

  /**
   * Why somebody can't have some of an order now; nothing while they can. Its pieces are looked at together, by its `totals`. What
   * prizes pay for is `given`: a single piece can be had of everything.
   */
  function objectionTo(userId: number, entry: Pieces, { totals = totalsOf([entry]), given = false } = {}): string | undefined {
    const { goods, inSale } = entry
    const wanted = totals.get(goods)!
    const isTooMuch = (source: { stock: number }) => totals.get(source)! > source.stock
    const sale = goods.flashSale
    if (!Number.isInteger(entry.count) || entry.count < 1) return '请选择商品数量'
    if (isOffShelf(goods, now())) return '该商品已删除或已下架'
    if (goods.negotiable && !given) return BY_TALKING
    if (goods.sellsFrom > now()) return '商品还未开售'
    if (inSale && (!sale || sale.from > now() || (sale.to !== undefined && sale.to <= now()))) return '当前不在抢购时间内'
    if (goods.preSale && (goods.preSale.from > now() || goods.preSale.to <= now())) return '当前预购不在活动期间内'
    if (!goods.styles.includes(entry.style)) return '该商品规格已变更，请重新选择'
    if (inSale && orderedBy(userId, goods, true)) return '每人限购1件，您已购买过该商品'
    if (sources(entry).some(isTooMuch)) return '库存不足'
    if (wanted < goods.least && !given && !inSale) return `该商品${counted(goods, goods.least)}起购`
    return goods.limit && orderedBy(userId, goods) + wanted > goods.limit ? limitInWords(goods) : undefined
  }

  /** Refuses an order that somebody can't have now, by the name of the goods where there are several. */
  function check(userId: number, order: Pieces[], given = false): void {
    const totals = totalsOf(order)
    for (const entry of order) {
      checkOpen(entry.goods)
      const why = objectionTo(userId, entry, { totals, given })
      if (why) refuse(order.length > 1 ? `${entry.goods.name}：${why}` : why)
    }
  }

  /** Whether the shelf has all of these. */
  function isThere(pieces: readonly Pieces[]): boolean {
    const totals = new Map<GoodsStyle, number>()
    for (const { style, count } of pieces) totals.set(style, (totals.get(style) ?? 0) + count)
    return [...totals].every(([style, count]) => style.stock >= count)
  }

  return {
    check,
    objectionTo,
    orderedBy,
    /** Sets everything in an order aside, or refuses it and sets nothing aside. */
    hold(order: string, userId: number, pieces: Pieces[], given = false): void {
      check(userId, pieces, given)
      // Of accounts there is no end: what is meant for many people asks who somebody is.
      if (pieces.some(({ goods }) => goods.limit || saleAt(goods, now()))) people.check({ id: userId })
      for (const entry of pieces) for (const source of sources(entry)) source.stock -= entry.count
      keep(order, { at: now(), userId, pieces, paid: false })
    },
    /** Takes off the shelf what somebody has won, under the name of the win. False when it isn't there. */
    setAside(win: string, userId: number, piece: Pieces): boolean {
      if (piece.style.stock < piece.count) return false
      piece.style.stock -= piece.count
      keep(win, { at: now(), userId, pieces: [piece], paid: false, isWon: true })
      return true
    },
    isAside: (win: string): boolean => held.has(win),
    /** What was set aside for a win goes into its order, or back when nothing comes of that. False when it isn't there. */
    pass(from: string, to: string, pieces: Pieces[]): boolean {
      const found = held.get(from)
      if (!found) return false
      if (found.paid) for (const { goods, count } of pieces) goods.sales -= count
      drop(from)
      keep(to, { ...found, pieces, paid: false })
      return true
    },
    /** Whoever leaves needs nothing set aside any more. */
    closeFor({ id }: Account): void {
      for (const [name, { userId: owner, isWon, paid }] of held) if (owner === id && isWon && !paid) this.giveBack(name)
    },
    /** The order was paid: its pieces are sold. */
    take(order: string): void {
      const found = held.get(order)
      if (!found || found.paid) return
      found.paid = true
      found.pieces.forEach(({ goods, count }) => (goods.sales += count))
    },
    isThere,
    /** Somebody gets others in place of what came back, unless there are none. */
    replace(pieces: readonly Pieces[]): boolean {
      if (!isThere(pieces)) return false
      pieces.forEach(({ style, count }) => (style.stock -= count))
      return true
    },
    /** The order was given up, or its money given back: others can have its pieces. Without a list, all that it still holds. */
    giveBack(order: string, pieces?: readonly Pieces[]): void {
      const found = held.get(order)
      if (!found) return
      const back = found.pieces.filter((entry) => !pieces || pieces.includes(entry))
      const left = found.pieces.filter((entry) => !back.includes(entry))
      drop(order)
      if (left.length) keep(order, { ...found, pieces: left })
      back.forEach((entry) => {
        for (const source of sources(entry, found.at)) source.stock += entry.count
        if (found.paid) entry.goods.sales -= entry.count
      })
    },
  }
}
