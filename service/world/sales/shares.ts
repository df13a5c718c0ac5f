import { ownFreightOf, spendable, type Amounts, type Line, type Order } from './order'

/** What was paid, and what of it counts as spent. */
type Paid = Amounts & { spent: number }

/** Divides an amount by weight. The parts add up to it, to the cent: each ends where the next begins. */
export function divide(amount: number, weights: readonly number[]): number[] {
  const whole = weights.reduce((sum, weight) => sum + weight, 0)
  let before = 0
  return weights.map((weight) => {
    const [from, to] = [before, before + weight].map((place) => (whole ? Math.round((amount * place) / whole) : 0))
    before += weight
    return to - from
  })
}

/** The share of some lines in what was paid. The shares of all lines and the postage add up to it. */
export function share(paid: Paid, order: Order, wanted: readonly Line[], postage: boolean): Paid {
  const { lines } = order
  const weights = [...lines.map((line) => (line.price + line.points) * line.count), ownFreightOf(order)]
  const isWanted = [...lines.map((line) => wanted.includes(line)), postage]
  const shared = { ...paid }
  for (const name of Object.keys(paid) as (keyof Paid)[])
    shared[name] = divide(paid[name], weights).reduce((sum, part, index) => sum + (isWanted[index] ? part : 0), 0)
  return shared
}

/** In cents; a point is worth one. */
export const worthOf = ({ points, beans, cash, money }: Amounts): number => points + beans + cash + money

/** Of what was paid no more than so many cents: money goes back first, then the purse that was emptied last. */
export function atMost(paid: Amounts, cents: number): Amounts {
  let left = cents
  const back = { ...paid }
  for (const name of ['money', ...[...spendable].reverse()] as const) {
    back[name] = Math.min(paid[name], left)
    left -= back[name]
  }
  return back
}
