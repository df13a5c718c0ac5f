/*
 * Paints what lies behind and under a figure on a 400 × 400 ground: first a fade of the given
 * colour, over it a scene picked by the dice, then a podium or a plain patch of floor. The shades
 * are mixed from that one colour, so the parts match.
 */
import type { Dice } from '../../world/dice'
import { shade, tint } from '../colour'
import { type Canvas, circle, ellipse, line, path, rect, sparkle } from '../svg'

/** The floor of a 400 × 400 studio, where the figure stands. */
export const FLOOR = 362

/**
 * The empty scene is a choice too and leaves the bare ground. Rays and waves run past the field,
 * so that their ends don't show at its edge.
 */
const SCENES: ((canvas: Canvas, colour: string) => string)[] = [
  () => '',
  (canvas, colour) => circle(200, 178, 146, canvas.fade([tint(colour, 0.75), tint(colour, 0.2)])),
  (canvas, colour) =>
    path('M62 400V186C62 92 124 38 200 38S338 92 338 186V400Z', canvas.fade([tint(colour, 0.7), tint(colour, 0.3)])),
  (_, colour) =>
    path(
      'M200 190L-60-60H60ZM200 190L130-60H270ZM200 190L340-60H460ZM200 190L-60 80V200ZM200 190L460 80V200Z',
      tint(colour, 0.6),
      'opacity=".55"',
    ),
  (canvas, colour) =>
    canvas.repeated(circle(0, 0, 9, tint(colour, 0.7)), [
      [44, 60],
      [110, 30],
      [292, 34],
      [356, 74],
      [30, 160],
      [372, 176],
      [52, 256],
      [350, 270],
    ]),
  (_, colour) =>
    [
      [52, 70, 18],
      [350, 96, 22],
      [40, 220, 12],
      [366, 236, 14],
      [300, 36, 11],
    ]
      .map(([x, y, r]) => sparkle(x!, y!, r!, tint(colour, 0.85)))
      .join(''),
  (_, colour) => line('M-10 96Q100 40 200 96T410 96M-10 150Q100 94 200 150T410 150', tint(colour, 0.45), 16),
]

export function backdrop(canvas: Canvas, dice: Dice, colour: string): string {
  // Thrown before the scene is picked; another order would hand the same throws to other choices
  // and could change the picture of a seed.
  const podium = dice.chance(0.4)
  return (
    rect(0, 0, 400, 400, 0, canvas.fade([tint(colour, 0.45), colour])) +
    dice.pick(SCENES)(canvas, colour) +
    (podium
      ? path(
          `M58 ${FLOOR - 4}V420H342V${FLOOR - 4}Z`,
          canvas.fade([tint(colour, 0.35), shade(colour, 0.1), tint(colour, 0.2)], 'right'),
        ) + ellipse(200, FLOOR - 4, 142, 24, tint(colour, 0.72))
      : ellipse(200, 372, 230, 60, tint(colour, 0.6), 'opacity=".6"'))
  )
}
