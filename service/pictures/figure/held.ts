/*
 * Draws small props as strings of SVG, one function to a prop. Each function is given the canvas
 * and the figure's look, joins shapes with `+` and returns the result, keeping nothing between
 * calls. What comes later in the sum is painted over what came before, so the order of the terms
 * decides what hides what. Colours are taken from the look where a prop should match the clothes,
 * and are fixed where it has colours of its own.
 */
import { shade, tint } from '../colour'
import { type Canvas, circle, ellipse, heart, line, path, rect, star } from '../svg'
import type { Look } from './look'

/** Things to hold: the hand is at 0,0 and the thing stands above it. */
type Thing = (canvas: Canvas, look: Look) => string

/**
 * An entry has no key but its place, so one put in the middle shifts all that follow. Up is
 * negative y, and handles run on past 0 into the hand: the wand's stick goes from 10 to -40. The
 * straw of the bubble tea comes before the cup, which then covers its lower end at -34. Parts
 * given to `canvas.repeated` are drawn around 0,0, since the list supplies their places.
 */
export const THINGS: Thing[] = [
  // balloon
  (canvas, { accent }) =>
    line('M0 6Q-8-40 12-74', '#b9a9b8', 2.5) +
    path('M6-70L12-80L20-71Z', accent) +
    ellipse(14, -108, 26, 31, canvas.vinyl(accent)) +
    ellipse(5, -120, 5, 9, '#fff', 'opacity=".7" transform="rotate(24 5 -120)"'),
  // star wand
  (_, { second }) => line('M0 10L4-40', shade(second, 0.15), 6) + star(5, -54, 23, '#ffd045') + star(3, -57, 10, '#fff0ae'),
  // lollipop
  (canvas, { accent }) =>
    line('M0 10V-34', '#fff', 6) + circle(0, -50, 24, canvas.vinyl(accent)) + line('M0-50q7-8 9 2t-14 9t-9-17t22-8', '#fff', 4.5),
  // ice cream
  (canvas, { main, accent }) =>
    path('M-14-20L0 16L14-20Z', canvas.vinyl('#eab36b')) +
    circle(0, -28, 18, canvas.vinyl(tint(main, 0.3))) +
    circle(0, -50, 14, canvas.vinyl('#fff5e6')) +
    circle(3, -65, 6, accent),
  // bubble tea
  (canvas, { accent }) =>
    line('M4-34L12-62', accent, 6) +
    path('M-17-34H17L12 12Q0 16-12 12Z', canvas.vinyl('#e9bd8f')) +
    rect(-20, -40, 40, 9, 4, '#fff') +
    canvas.repeated(circle(0, 0, 3.4, '#5a3528'), [
      [-6, 6],
      [2, 8],
      [7, 2],
      [-2, 0],
    ]),
  // flower
  (canvas, { accent }) =>
    line('M0 12Q4-14 0-38', '#62ab57', 5) +
    path('M2-6Q20-24 24-12Q16 0 2-6Z', '#7cc66b') +
    canvas.repeated(circle(0, 0, 11, canvas.vinyl(tint(accent, 0.25))), [
      [0, -62],
      [13, -53],
      [8, -38],
      [-8, -38],
      [-13, -53],
    ]) +
    circle(0, -49, 8, '#ffd045'),
  // heart
  (_, { accent }) => heart(0, -16, 24, accent) + ellipse(-9, -27, 6, 4, '#fff', 'opacity=".7" transform="rotate(-30 -9 -27)"'),
  // little ghost friend
  (canvas) =>
    path('M-22 4V-22C-22-52 22-52 22-22V4Q15-6 7 4Q0-6-7 4Q-15-6-22 4Z', canvas.vinyl('#f4f1ff')) +
    circle(-8, -20, 3.5, '#3a2a38') +
    circle(8, -20, 3.5, '#3a2a38') +
    ellipse(0, -12, 3, 4, '#ff8ba0'),
  // parasol
  (canvas, { accent, second }) =>
    line('M0 12V-74', '#a87a56', 5) +
    path('M-50-58C-44-108 44-108 50-58Q38-68 25-58Q12-68 0-58Q-12-68-25-58Q-38-68-50-58Z', canvas.vinyl(accent)) +
    path('M-25-58Q-20-90 0-95Q20-90 25-58Q12-68 0-58Q-12-68-25-58Z', second, 'opacity=".75"'),
  // magic ball
  (canvas) =>
    circle(0, -22, 25, canvas.glow(['#fff', '#b8ecff', '#9f8cf5'])) + star(0, -22, 8, '#fff') + ellipse(0, 4, 17, 6, '#f2b94b'),
  // gift
  (canvas, { accent, second }) =>
    rect(-22, -34, 44, 40, 6, canvas.vinyl(accent)) +
    rect(-5, -34, 10, 40, 0, second) +
    rect(-25, -38, 50, 12, 5, canvas.vinyl(accent)) +
    rect(-5, -38, 10, 12, 0, second) +
    line('M0-39C-20-60-24-40 0-39C20-60 24-40 0-39', second, 6),
  // fish
  (canvas) =>
    path('M-4 4Q-18-20 0-46Q20-20 4 4L14 18H-14Z', canvas.vinyl('#7cc8ee')) +
    circle(-2, -30, 3.4, '#2c2433') +
    line('M-9-14Q0-9 10-14', '#fff', 3),
]
