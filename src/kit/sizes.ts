const DESIGN_WIDTH = 750

const toScreenWidth = (units: number) => `${+((units / DESIGN_WIDTH) * 100).toFixed(4)}vw`

/** The same units in pixels of this screen, for what is measured or painted. */
export const inPixels = (units: number): number => (units / DESIGN_WIDTH) * innerWidth

/** A length in units of 1/750 of the phone's width, for styles that are worked out at run time. Texts may carry their unit: "36rpx", "0 20rpx". */
export function rpx(size: number | string): string {
  const bare = typeof size === 'number' || /^-?[\d.]+$/.test(size)
  return bare ? toScreenWidth(Number(size)) : size.replace(/(-?[\d.]+)rpx/g, (_, units) => toScreenWidth(Number(units)))
}
