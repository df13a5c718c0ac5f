import { Canvas, group, path, rect, sparkle } from './svg'

/** A carton that stands on one corner, around 0,0. */
const carton =
  path('M0-60L56-30V34L0 64L-56 34V-30Z', '#fff', 'opacity=".16"') +
  path('M0-60L56-30L0 0L-56-30Z', '#fff', 'opacity=".22"') +
  path('M0 0L56-30V34L0 64Z', '#16307f', 'opacity=".14"')

/** Divides the description of a goods. */
const divider = (canvas: Canvas) =>
  canvas.finish(
    646,
    40,
    path('M0 20H272M374 20H646', 'none', 'stroke="#cfd6ea" stroke-width="2"') +
      path('M323 6L337 20L323 34L309 20Z', '#6f92ff') +
      path('M292 13L299 20L292 27L285 20ZM354 13L361 20L354 27L347 20Z', '#bccaff'),
  )

/** A picture that is yet to come: with a plus where somebody adds it, with an arrow while it is sent. */
const frame = (canvas: Canvas, mark: string) =>
  canvas.finish(
    240,
    200,
    rect(30, 24, 180, 140, 20, '#e8edff') +
      path('M48 146L98 92L128 122L152 100L192 146Z', '#bccaff') +
      path('M166 52A14 14 0 1 1 165.900 52Z', '#ffd98a') +
      path('M196 122A32 32 0 1 1 195.900 122Z', '#446dfd', 'stroke="#fff" stroke-width="6"') +
      path(mark, 'none', 'stroke="#fff" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"'),
  )

const small: Record<string, (canvas: Canvas) => string> = {
  line: divider,
  add: (canvas) => frame(canvas, 'M196 140V168M182 154H210'),
  sending: (canvas) => frame(canvas, 'M196 168V140M184 151L196 139L208 151'),
}

/** What lies behind the head of the merchant's desk, where words are written over it, and its small pictures. */
export function drawDesk(name: string): string {
  const canvas = new Canvas()
  if (Object.hasOwn(small, name)) return small[name](canvas)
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
