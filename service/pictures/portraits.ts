import { mix, tint } from './colour'
import { portrait } from './figure/figure'
import { Canvas, circle, group, path, rect } from './svg'

const ROUND = 'M80 8A72 72 0 1 1 80 152A72 72 0 1 1 80 8Z'

/** The round sign of a brand: its character before its colour. */
export function drawBrand(seed: string): string {
  const canvas = new Canvas()
  const { look, drawing } = portrait(canvas, `brand ${seed}`)
  return canvas.finish(
    160,
    160,
    circle(80, 80, 79, canvas.fade([tint(look.main, 0.35), look.main])) +
      path(ROUND, canvas.fade([tint(look.backdrop, 0.6), mix(look.backdrop, look.main, 0.35)])) +
      canvas.within(ROUND, group('translate(80 98) scale(.6)', drawing)),
  )
}

/** A user's picture fills its square: the page rounds it as it likes. */
export function drawAvatar(seed: string): string {
  const canvas = new Canvas()
  const { look, drawing } = portrait(canvas, `avatar ${seed}`)
  return canvas.finish(
    160,
    160,
    rect(0, 0, 160, 160, 0, canvas.fade([tint(look.backdrop, 0.3), mix(look.backdrop, look.accent, 0.25)])) +
      path('M18 160C24 128 50 122 80 122S136 128 142 160Z', canvas.vinyl(look.main)) +
      group('translate(80 88) scale(.62)', drawing),
  )
}
