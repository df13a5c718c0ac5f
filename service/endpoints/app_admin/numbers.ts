import { refuse } from '../../world/refusal'

const MOST = 9_999_999
const DECIMAL = /^(\d+\.?\d*|\.\d+)$/

interface Bounds {
  least?: number
  most?: number
  /** What an empty field counts as. Without it something has to be there. */
  empty?: number
}

/** A number as the merchant has typed it. What can't be read is refused by its name, and never taken for another number. */
export function numberIn(typed: string, name: string, { least = 0, most = MOST, empty }: Bounds = {}): number {
  if (!typed && empty !== undefined) return empty
  const number = DECIMAL.test(typed) ? Number(typed) : NaN
  return number >= least && number <= most ? number : refuse(`请输入正确的${name}`)
}

export function wholeIn(typed: string, name: string, bounds?: Bounds): number {
  const number = numberIn(typed, name, bounds)
  return Number.isInteger(number) ? number : refuse(`请输入正确的${name}`)
}

/** A price in yuan, in cents. */
export const centsIn = (typed: string, name: string, bounds: Bounds = { least: 0.005 }): number =>
  Math.round(numberIn(typed, name, bounds) * 100)
