import { spendable, type Amounts, type Line, type Order } from './order'

type Paid = Amounts & { experience: number }

/**
 * The share of some lines in what was paid. The shares of all lines and the postage add up to it, to the cent:
 * each ends where the next begins.
 */
export function share(paid: Paid, { lines, payments }: Order, wanted: readonly Line[], postage: boolean): Paid {
  const weights = [...lines.map((line) => (line.price + line.points) * line.count), payments[0].price.freight]
  const whole = weights.reduce((sum, weight) => sum + weight, 0)
  const isWanted = [...lines.map((line) => wanted.includes(line)), postage]
  const shared = { ...paid }
  for (const name of Object.keys(paid) as (keyof Paid)[]) {
    let before = 0
    shared[name] = 0
    weights.forEach((weight, index) => {
      const [from, to] = [before, before + weight].map((place) => (whole ? Math.round((paid[name] * place) / whole) : 0))
      before += weight
      if (isWanted[index]) shared[name] += to - from
    })
  }
  return shared
}

/** In cents; a point is worth one. */
export const worthOf = ({ points, beans, cash, money }: Amounts): number => points + beans + cash + money

/** The same, but no more than so many cents: money goes back first, then what was emptied last. */
export function atMost(paid: Paid, cents: number): Paid {
  let left = cents
  const back = { ...paid, experience: Math.min(paid.experience, cents) }
  for (const name of ['money', ...[...spendable].reverse()] as const) {
    back[name] = Math.min(paid[name], left)
    left -= back[name]
  }
  return back
}
