const DESIGN_WIDTH = 750

/** A length in units of 1/750 of the phone's width, for styles that are worked out at run time. Texts may carry their unit: "36rpx". */
export function rpx(size: number | string): string {
  const units = typeof size === 'number' ? size : /^-?[\d.]+(rpx)?$/.test(size) ? parseFloat(size) : undefined
  return units === undefined ? String(size) : `${+((units / DESIGN_WIDTH) * 100).toFixed(4)}vw`
}
