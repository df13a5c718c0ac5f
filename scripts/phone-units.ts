import type { Plugin } from 'postcss'

const DESIGN_WIDTH = 750
const LIBRARY_WIDTH = 375

const toScreenWidth = (value: string, unit: string, width: number) =>
  value.replace(new RegExp(`(?<![\\w#-])(-?\\d*\\.?\\d+)${unit}\\b`, 'g'), (_, size) =>
    Number(size) === 0 ? '0' : `${+((Number(size) / width) * 100).toFixed(4)}vw`,
  )

/** Sizes grow with the phone: our rpx are 1/750 of its width, the library's px were drawn for 375. */
export function phoneUnits(): Plugin {
  return {
    postcssPlugin: 'phone-units',
    Declaration(declaration) {
      const fromLibrary = declaration.source?.input.file?.includes('/node_modules/vant/')
      if (declaration.value.includes('rpx')) declaration.value = toScreenWidth(declaration.value, 'rpx', DESIGN_WIDTH)
      if (fromLibrary && /\dpx/.test(declaration.value)) declaration.value = toScreenWidth(declaration.value, 'px', LIBRARY_WIDTH)
    },
  }
}
