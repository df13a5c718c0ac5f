/*
 * Draws a member card either as a wide picture or as a square with the same face in its middle.
 * The seed chooses the colours of the ground and the portrait alike, so both shapes of one seed
 * belong together. Words are left to whoever shows the card.
 */
import { Dice } from '../world/dice'
import { shade } from './colour'
import { portrait } from './figure/figure'
import { Canvas, circle, group, path, rect, sparkle, star } from './svg'

/** Dark enough for white words. */
const GROUNDS = [
  ['#2b2350', '#6a3fb5', '#b8559e'],
  ['#3a1622', '#a3273f', '#d8642f'],
  ['#10304a', '#1f6f8f', '#2f9e8f'],
  ['#2c2418', '#7a5a22', '#c2913a'],
  ['#1d2b4f', '#3558b0', '#6a7fe0'],
]
const WIDTH = 702
const HEIGHT = 340

/**
 * A square card calls this twice, in `face` and for the ground around it. Both calls build a new
 * Dice from the same words, and the colours agree only because that gives the same row again.
 */
const groundOf = (seed: string) => new Dice(`member card ${seed}`).pick(GROUNDS)

/** The ground of a member card: a friend in the middle, and words on both sides. */
function face(canvas: Canvas, seed: string): string {
  const [deep, middle, bright] = groundOf(seed)
  return (
    rect(0, 0, WIDTH, HEIGHT, 0, canvas.fade([deep, middle, bright], 'slant')) +
    circle(366, 178, 170, '#fff', 'opacity=".08"') +
    circle(366, 178, 124, '#fff', 'opacity=".1"') +
    path(`M0 270Q190 204 400 270T702 244V${HEIGHT}H0Z`, shade(deep, 0.2), 'opacity=".45"') +
    path(`M0 0H300L60 ${HEIGHT}H0Z`, '#fff', 'opacity=".05"') +
    group('translate(366 192) scale(.84)', portrait(canvas, `${seed} member`).drawing) +
    star(252, 112, 12, '#ffd76a') +
    sparkle(486, 62, 16, '#ffe9a8') +
    sparkle(252, 236, 10, '#ffe9a8') +
    rect(10, 10, WIDTH - 20, HEIGHT - 20, 18, 'none', 'stroke="#ffd76a" stroke-width="2" opacity=".55"')
  )
}

export function drawMemberCard(seed: string): string {
  const canvas = new Canvas()
  return canvas.finish(WIDTH, HEIGHT, face(canvas, seed))
}

/** The whole card where pictures are square. */
export function drawSquareMemberCard(seed: string): string {
  const canvas = new Canvas()
  // The shift is (702 - 340) / 2 = 181, so the face covers y 181 to 521 and leaves equal strips
  // above and below.
  const card = group(`translate(0 ${(WIDTH - HEIGHT) / 2})`, face(canvas, seed))
  // The square comes first because later shapes paint over earlier ones; it uses the deepest
  // colour of the row that `face` picked.
  return canvas.finish(WIDTH, WIDTH, rect(0, 0, WIDTH, WIDTH, 0, shade(groundOf(seed)[0], 0.2)) + card)
}
