/** What stands in place of a chance for prizes that come on top and aren't drawn. */
export const GIVEN_AWAY = '附赠'

/** The chance of each prize, from 0 to 1, where so many numbers win it. */
export function chancesOf(widths: readonly number[]): number[] {
  const total = widths.reduce((sum, width) => sum + width, 0)
  return widths.map((width) => (total ? width / total : 0))
}

/** The numbers that win each prize, from the first to the last; none where nothing is left. */
export function numbersOf(widths: readonly number[]): number[][] {
  let last = 0
  return widths.map((width) => {
    last += width
    return width ? [last - width + 1, last] : []
  })
}

/** "12.5%" for an eighth: three decimals, more where they would say nothing. */
export function percent(chance: number): string {
  const share = chance * 100
  return `${Number(share && share < 0.001 ? share.toPrecision(2) : share.toFixed(3))}%`
}
