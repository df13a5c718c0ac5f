import { readable, wordsOn } from './readable-colour'
import type { ThemeColor } from './settings'

const colors: Record<string, string> = {
  'streamer-gold-gift': '#dfa245',
  'romantic-powder-gift': '#ff547b',
  'taste-red-gift': '#ff4544',
  'elegant-purple-gift': '#7783ea',
  'fresh-green-gift': '#63be72',
  'business-blue-gift': '#4a90e2',
}

const hexByte = (share: number) =>
  Math.round(share * 255)
    .toString(16)
    .padStart(2, '0')

/** A component's theme: the mall's record, or the name of a gift theme, which brings colours of its own. */
export function themeColors(theme: Partial<ThemeColor> | string | undefined): Partial<ThemeColor> {
  if (typeof theme !== 'string') return theme ?? {}
  const color = colors[theme]
  if (!color) return {}
  const faint = (share: number) => color + hexByte(share)
  return {
    color,
    border: color,
    background: color,
    main_text: '#ffffff',
    background_o: faint(0.1),
    background_p: faint(0.2),
    background_q: faint(0.8),
  }
}

/**
 * A theme as the variables that styles are written with. Small words in the theme's colour take `--theme-text`,
 * small white words stand on `--theme-deep`: both are as deep as reading needs.
 */
export function themeVariables(theme: Partial<ThemeColor> | string | undefined): Record<string, string | undefined> {
  const { background, background_s, background_gradient } = themeColors(theme)
  const text = background && readable(background)
  return {
    '--theme': background,
    '--theme-second': background_s,
    '--theme-gradient': background_gradient,
    '--theme-text': text,
    '--theme-deep': text && `linear-gradient(140deg, ${text}, ${readable(background, background_s)})`,
  }
}

/** The two ways to buy side by side: at once, and first into the cart. */
export function buyingColors({ background, main_text, background_s, background_s_gradient_btn }: ThemeColor) {
  return {
    first: { background: readable(background), color: main_text },
    second: { background: background_s_gradient_btn, color: wordsOn(background_s) },
  }
}
