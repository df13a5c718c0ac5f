import type { Plugin } from 'postcss'
import { forLetters, inWidth } from '../src/kit/sizes.ts'

const DESIGN_WIDTH = 750
const LIBRARY_WIDTH = 375
const LETTERS = /^font$|font-size/

const toScreenWidth = (value: string, unit: string, width: number, toSize: (share: number) => string) =>
  value.replace(new RegExp(`(?<![\\w#-])(-?\\d*\\.?\\d+)${unit}\\b`, 'g'), (_, size) =>
    Number(size) === 0 ? '0' : toSize(Number(size) / width),
  )

/** Sizes grow with the phone: our rpx are 1/750 of its width, the library's px were drawn for 375. */
export function phoneUnits(): Plugin {
  return {
    postcssPlugin: 'phone-units',
    // Each only once: letters keep their px.
    Once(root) {
      root.walkDecls((declaration) => {
        const fromLibrary = declaration.source?.input.file?.includes('/node_modules/vant/')
        const [unit, width] = fromLibrary ? ['px', LIBRARY_WIDTH] : ['rpx', DESIGN_WIDTH]
        if (!declaration.value.includes(unit)) return
        declaration.value = toScreenWidth(declaration.value, unit, width, LETTERS.test(declaration.prop) ? forLetters : inWidth)
      })
    },
  }
}
