import { Canvas, group, path, rect, sparkle } from './svg'

/** A carton that stands on one corner, around 0,0. */
const carton =
  path('M0-60L56-30V34L0 64L-56 34V-30Z', '#fff', 'opacity=".16"') +
  path('M0-60L56-30L0 0L-56-30Z', '#fff', 'opacity=".22"') +
  path('M0 0L56-30V34L0 64Z', '#16307f', 'opacity=".14"')

/** What lies behind the head of the merchant's desk: words are written over it. */
export function drawDesk(): string {
  const canvas = new Canvas()
  return canvas.finish(
    750,
    320,
    rect(0, 0, 750, 320, 0, canvas.fade(['#3f66f5', '#6f92ff'], 'right')) +
      group('translate(664 96) scale(1.25)', carton) +
      group('translate(548 150) scale(.8)', carton) +
      group('translate(604 40) scale(.45)', carton) +
      sparkle(486, 60, 12, '#dfe7ff') +
      sparkle(720, 200, 9, '#dfe7ff'),
  )
}
