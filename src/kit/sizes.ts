const DESIGN_WIDTH = 750

/** No phone is narrower, in px: where a window is, somebody has zoomed in, and letters don't shrink with it any more. */
const NARROWEST = 280

/** A share of the phone's width, for styles. On a screen that is wider than a phone that of the app's column. */
export const inWidth = (share: number): string => `${+(share * 100).toFixed(4)}cqw`
export const forLetters = (share: number): string => `max(${inWidth(share)}, ${+(share * NARROWEST).toFixed(2)}px)`

/** In pixels. */
export const phoneWidth = (): number => document.documentElement.offsetWidth

const toScreenWidth = (units: number) => inWidth(units / DESIGN_WIDTH)

/** The same units in pixels of this screen, for what is measured or painted. */
export const inPixels = (units: number): number => (units / DESIGN_WIDTH) * phoneWidth()

/** A length in units of 1/750 of the phone's width, for styles that are worked out at run time. Texts may carry their unit: "36rpx", "0 20rpx". */
export function rpx(size: number | string): string {
  const bare = typeof size === 'number' || /^-?[\d.]+$/.test(size)
  return bare ? toScreenWidth(Number(size)) : size.replace(/(-?[\d.]+)rpx/g, (_, units) => toScreenWidth(Number(units)))
}

/** The same for letters. */
export const letterSize = (size: number | string): string => forLetters(Number.parseFloat(String(size)) / DESIGN_WIDTH)
