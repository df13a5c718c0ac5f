import { Canvas, circle, rect, sparkle } from './svg'

const WIDTH = 702
const HEIGHT = 168
/** Where the coloured stub ends and the white part begins. */
const STUB = 216

/** The ground of a coupon card, as high as its words make it; "off" is one that can't be used. */
export function drawCoupon(name: string): string {
  const canvas = new Canvas()
  const usable = name !== 'off'
  const paint = canvas.fade(usable ? ['#d91e1d', '#c24a00'] : ['#868a94', '#9a9ea8'], 'slant')
  const teeth = Array.from({ length: 7 }, (_, index) => circle(STUB, 12 + index * 24, 7, '#fff')).join('')
  const ticket = canvas.finish(
    WIDTH,
    HEIGHT,
    rect(0, 0, WIDTH, HEIGHT, 0, '#fff') +
      rect(0, 0, STUB, HEIGHT, 0, paint) +
      circle(18, 150, 54, '#fff', 'opacity=".1"') +
      circle(196, 8, 40, '#fff', 'opacity=".1"') +
      (usable ? sparkle(26, 26, 10, '#fff3b8') : '') +
      teeth,
  )
  return ticket.replace('<svg', '<svg preserveAspectRatio="none"')
}
