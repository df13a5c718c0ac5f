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
const WIDTH = 690
const HEIGHT = 380

const groundOf = (seed: string) => new Dice(`member card ${seed}`).pick(GROUNDS)

/** The ground of a member card: a friend looks in from the right, and the left is free for words. */
function face(canvas: Canvas, seed: string): string {
  const [deep, middle, bright] = groundOf(seed)
  return (
    rect(0, 0, WIDTH, HEIGHT, 0, canvas.fade([deep, middle, bright], 'slant')) +
    circle(560, 210, 190, '#fff', 'opacity=".08"') +
    circle(560, 210, 140, '#fff', 'opacity=".1"') +
    path('M0 300Q190 230 400 300T690 270V380H0Z', shade(deep, 0.2), 'opacity=".45"') +
    path('M0 0H300L60 380H0Z', '#fff', 'opacity=".05"') +
    group('translate(556 252) scale(1.12)', portrait(canvas, `${seed} member`).drawing) +
    star(420, 74, 15, '#ffd76a') +
    sparkle(648, 56, 18, '#ffe9a8') +
    sparkle(388, 250, 10, '#ffe9a8') +
    rect(8, 8, WIDTH - 16, HEIGHT - 16, 24, 'none', 'stroke="#ffd76a" stroke-width="2" opacity=".55"')
  )
}

export function drawMemberCard(seed: string): string {
  const canvas = new Canvas()
  return canvas.finish(WIDTH, HEIGHT, face(canvas, seed))
}

/** The whole card where pictures are square. */
export function drawSquareMemberCard(seed: string): string {
  const canvas = new Canvas()
  const card = group(`translate(0 ${(WIDTH - HEIGHT) / 2})`, face(canvas, seed))
  return canvas.finish(WIDTH, WIDTH, rect(0, 0, WIDTH, WIDTH, 0, shade(groundOf(seed)[0], 0.2)) + card)
}
