import { DAY, dayStart, HOUR } from '../../../src/domain/dates'
import type { Goods, PreSale } from './goods'

/** A flash sale comes round again every week. */
const SALES = 7 * DAY
/** So do goods that are ordered ahead after six: between their release and the next edition they are sold like all others. */
const EDITIONS = 42 * DAY
/** In days: after so many everything comes out anew. */
export const RELEASED_WITHIN = 150
/** On that day, where people wait for it. */
const OPENING = 20 * HOUR

const later = ({ from, to, due, ...terms }: PreSale, by: number): PreSale => ({
  ...terms,
  from: from + by,
  to: to + by,
  due: due + by,
})

function renewSale(goods: Goods, today: number): void {
  const { flashSale: sale, stock } = goods
  if (sale?.to === undefined || sale.to > today) return
  const { from, to, pieces } = sale
  goods.flashSale = { ...sale, from: from + SALES, to: to + SALES, stock: Math.min(pieces, stock) }
}

function renewEdition(goods: Goods, today: number): void {
  const { preSale, nextPreSale } = goods
  if (preSale && dayStart(preSale.due) <= today)
    Object.assign(goods, { preSale: undefined, nextPreSale: later(preSale, EDITIONS) })
  else if (nextPreSale && nextPreSale.from <= today)
    Object.assign(goods, { preSale: nextPreSale, nextPreSale: undefined, released: nextPreSale.due })
}

function release(goods: Goods, today: number): void {
  const { released, preSale, isTimed } = goods
  if (preSale || dayStart(released, RELEASED_WITHIN) > today) return
  Object.assign(goods, { released: today, sellsTo: undefined })
  if (isTimed) goods.sellsFrom = today + OPENING
}

/** What becomes of a goods at midnight, so that there is always something new, something to come and something in a sale. */
export function beginDay(goods: Goods, today: number): void {
  renewSale(goods, today)
  renewEdition(goods, today)
  release(goods, today)
}
