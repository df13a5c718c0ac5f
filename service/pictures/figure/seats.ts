/*
 * Draws the seats as strings of SVG, each a function of the canvas and the figure's look. Shapes
 * are joined back to front: handles and bulk first, then rims, spots and faces on top. The
 * functions keep no state, so one seat can serve in several places, as the teacup does: it is an
 * entry of the list and is also exported by itself.
 */
import { shade, tint } from '../colour'
import { type Canvas, circle, ellipse, line, path, rect, star } from '../svg'
import type { Look } from './look'

/** What some figures sit in. It stands on the floor at y = 0 and hides the legs, up to y = -58 or so. */
export type Seat = (canvas: Canvas, look: Look) => string

/**
 * The handle comes first, so that the bowl covers both its ends, at x = 70 and 62, inside a rim
 * that reaches 82. The front edge sags from -60 at the sides to -50 in the middle, and the accent
 * line repeats that curve: change both together.
 */
export const TEACUP: Seat = (canvas, { second, accent }) =>
  line('M70-48C112-52 106-10 62-14', second, 13) +
  ellipse(0, 0, 86, 9, shade(second, 0.12)) +
  path('M-82-60Q0-40 82-60C82-16 52 2 0 2S-82-16-82-60Z', canvas.vinyl(second)) +
  line('M-82-60Q0-40 82-60', accent, 7) +
  canvas.repeated(circle(0, 0, 7, accent), [
    [-44, -28],
    [0, -20],
    [44, -28],
  ])

/**
 * Tall parts stand at the sides, clear of the figure in the middle: the duck's head is centred on
 * x = -88 and rises to -85, while its ring dips to about -50 at x = 0. Lids and rims overlap what
 * they close: the box begins at -50, its lid ends at -42.
 */
export const SEATS: Seat[] = [
  // cloud
  (canvas) =>
    canvas.repeated(circle(0, 0, 30, canvas.vinyl('#ffffff')), [
      [-78, -26],
      [78, -26],
      [-42, -34],
      [42, -34],
      [0, -30],
    ]) +
    path('M-78-34H78Q96 4 70 4H-70Q-96 4-78-34Z', canvas.fade(['#ffffff', '#e6e0f3'])) +
    canvas.repeated(circle(0, 0, 4, '#ffc2d4'), [
      [-30, -22],
      [30, -22],
    ]) +
    line('M-8-18Q0-11 8-18', '#b9a9c8', 4),
  TEACUP,
  // cracked egg
  (canvas, { accent }) =>
    path('M-78-44L-58-64L-38-44L-16-60L4-42L26-60L44-44L62-62L78-44C82-8 46 4 0 4S-82-8-78-44Z', canvas.vinyl('#fff6e6')) +
    circle(-42, -22, 9, tint(accent, 0.35)) +
    circle(38, -18, 12, tint(accent, 0.35)) +
    circle(0, -14, 6, tint(accent, 0.35)),
  // swimming ring with a duck's head
  (canvas) =>
    path('M-92-36C-92-62-60-56 0-44S92-62 92-36C92-8 46 2 0 2S-92-8-92-36Z', canvas.vinyl('#ffd23f')) +
    circle(-88, -58, 27, canvas.vinyl('#ffd23f')) +
    path('M-108-62Q-132-60-128-48Q-112-40-104-50Z', '#ff8a3d') +
    circle(-94, -66, 4.5, '#3a2a38') +
    line('M-40-30Q0-20 40-30', '#fff', 6, 'opacity=".6"'),
  // little car
  (canvas, { accent, second }) =>
    path('M-100-18Q-104-54-72-56Q0-42 72-56Q104-54 100-18Q100-6 88-6H-88Q-100-6-100-18Z', canvas.vinyl(accent)) +
    canvas.repeated(circle(0, 0, 17, '#3d3548') + circle(0, 0, 7, second), [
      [-60, -8],
      [60, -8],
    ]) +
    canvas.repeated(circle(0, 0, 9, '#fff3b5'), [
      [-80, -36],
      [80, -36],
    ]) +
    star(0, -26, 12, second),
  // saucer from space
  (canvas, { accent }) =>
    ellipse(0, -6, 46, 10, '#8d86b8') +
    path('M-116-28C-90-62-60-54 0-44S90-62 116-28C90-4 46 0 0 0S-90-4-116-28Z', canvas.vinyl('#c9cdf0')) +
    canvas.repeated(circle(0, 0, 8, accent) + circle(-2, -2, 3, '#fff'), [
      [-74, -28],
      [-26, -20],
      [26, -20],
      [74, -28],
    ]),
  // flower pot
  (canvas) =>
    path('M-64-46H64L50-4Q48 4 38 4H-38Q-48 4-50-4Z', canvas.vinyl('#e08a5b')) +
    rect(-74, -62, 148, 22, 9, canvas.vinyl('#ec9d6e')) +
    canvas.repeated(path('M0 0C-20-8-22-26-12-34C2-26 6-12 0 0Z', '#79c268'), [
      [-50, -60],
      [62, -60],
    ]),
  // gift box
  (canvas, { accent, second }) =>
    rect(-72, -50, 144, 54, 6, canvas.vinyl(accent)) +
    rect(-12, -50, 24, 54, 0, second) +
    rect(-80, -62, 160, 20, 6, canvas.vinyl(tint(accent, 0.15))) +
    path('M0-46C-34-72-44-36 0-44C44-36 34-72 0-46Z', second, `stroke="${shade(second, 0.15)}" stroke-width="3"`),
]
