/*
 * Puts a face together from interchangeable parts: eyes, now and then brows, a mouth and cheeks.
 * Eyes and cheeks are drawn around 0,0 and then copied to their places, while mouths and brows
 * carry head coordinates already. `face` takes its choices from the caller's dice, so the order of
 * its draws is part of the result; `plainFace` draws no lots at all.
 */
import type { Dice } from '../../world/dice'
import { type Canvas, circle, ellipse, heart, line, path, rect, star } from '../svg'
import type { Look, Species } from './look'

const INK = '#3a2a38'
const EYE_X = 40
const EYE_Y = 14

type Eye = (canvas: Canvas, colour: string) => string

const SHINE = circle(-4, -7, 5.4, '#fff') + circle(5, 7, 2.6, '#fff', 'opacity=".85"')

/** Eyes that look the same on both sides, drawn around 0,0. */
const EYES: Eye[] = [
  (canvas, colour) => ellipse(0, 0, 14, 18, canvas.fade(['#241a2b', '#2e2136', colour])) + SHINE,
  (canvas, colour) => ellipse(0, 0, 14, 18, canvas.fade(['#241a2b', '#2e2136', colour])) + SHINE,
  (canvas, colour) => ellipse(0, 0, 17, 17, canvas.fade(['#2e2136', colour, colour])) + circle(0, 1, 8, '#241a2b') + SHINE,
  () => ellipse(0, 0, 8.5, 11, INK) + circle(-2.5, -4, 3.2, '#fff'),
  (canvas, colour) =>
    ellipse(0, 0, 15, 18, canvas.fade(['#241a2b', colour])) + star(-1, -3, 7, '#fff') + circle(5, 9, 2.4, '#fff'),
  (canvas, colour) =>
    path('M-16-2H16C16 12 9 18 0 18S-16 12-16-2Z', canvas.fade(['#241a2b', colour])) +
    circle(-4, 4, 4, '#fff') +
    line('M-18-2H18', INK, 4.5),
  () => rect(-13, -18, 26, 34, 0, INK) + rect(-7, -12, 9, 10, 0, '#fff'),
]

const SMILING = line('M-13 5Q0-13 13 5', INK, 5.5)
const SLEEPING = line('M-13-2Q0 11 13-2', INK, 5.5)

const MOUTHS = [
  line('M-9 42Q0 51 9 42', INK, 4),
  line('M-13 40Q-7 49 0 41Q7 49 13 40', INK, 4),
  path('M-12 39Q0 43 12 39C12 62-12 62-12 39Z', '#8c2f45') + ellipse(0, 53, 6, 4, '#ff8b96'),
  ellipse(0, 45, 5, 6, '#8c2f45'),
  line('M-6 44H6', INK, 4),
  line('M-11 41Q0 50 11 41', INK, 4) + path('M3 45L10 43L8 51Z', '#fff'),
  line('M-10 41Q0 48 10 41', INK, 4) + path('M-1 46Q8 46 8 43Q11 56 4 56T-1 46Z', '#ff7d8e'),
  path('M-16 38Q0 42 16 38C15 66-15 66-16 38Z', '#8c2f45') + path('M-13 40Q0 44 13 40L12 45Q0 48-12 45Z', '#fff'),
]

function eyes(canvas: Canvas, dice: Dice, look: Look): string {
  // Copies the eye without flipping it, so the shine falls on the same side in both.
  const both = (eye: string) =>
    canvas.repeated(eye, [
      [-EYE_X, EYE_Y],
      [EYE_X, EYE_Y],
    ])
  // A missing `look.eyes` becomes -1, which finds no entry, and the dice choose instead. The slice
  // keeps the last entry, the square eyes, out of that choice, so they appear only when a look
  // names index 6.
  const open = (EYES[look.eyes ?? -1] ?? dice.pick(EYES.slice(0, -1)))(canvas, look.eye)
  const mood = dice.next()
  // The limits add up: for an even draw from 0 to 1 that is 10% smiling, 5% asleep, 8% winking and
  // the rest open. A mood of 0.2 passes the first two tests and winks with the eye at positive x.
  if (mood < 0.1) return both(SMILING)
  if (mood < 0.15) return both(SLEEPING)
  if (mood < 0.23) return canvas.repeated(open, [[-EYE_X, EYE_Y]]) + canvas.repeated(SMILING, [[EYE_X, EYE_Y]])
  return both(open)
}

function cheeks(canvas: Canvas, dice: Dice): string {
  const places: [number, number][] = [
    [-64, 37],
    [64, 37],
  ]
  const blush = ellipse(0, 0, 15, 9, '#ff6f8b', 'opacity=".42"')
  // Three of the five entries are empty, so most picks leave the blush plain.
  const extra = dice.pick(['', '', '', line('M-6 3L-3-3M1 3L4-3', '#e8506f', 2.5), heart(0, 0, 7, '#ff5d7d')])
  return canvas.repeated(blush + extra, places)
}

/** Two bright dots and a smile. A frog has its eyes elsewhere. */
export function plainFace(canvas: Canvas, species?: Species): string {
  const dot = circle(0, 0, 10, INK) + circle(-3, -4, 4, '#fff')
  return (
    canvas.mirrored(ellipse(62, 36, 13, 8, '#ff6f8b', 'opacity=".45"')) +
    (species === 'frog'
      ? ''
      : canvas.repeated(dot, [
          [-EYE_X, EYE_Y],
          [EYE_X, EYE_Y],
        ])) +
    MOUTHS[0]
  )
}

/** Eyes, mouth and cheeks on a head whose middle is 0,0. */
export function face(canvas: Canvas, dice: Dice, look: Look): string {
  // Rolled for a frog too, although it is dropped below; skipping it would shift the draws for the
  // mouth and cheeks.
  const gaze = eyes(canvas, dice, look)
  const brows = dice.chance(0.35) ? line(`M-48-14Q-40-20-31-16M48-14Q40-20 31-16`, INK, 4, 'opacity=".55"') : ''
  const mouth = dice.pick(MOUTHS)
  // A frog looks out of the bumps on its head.
  const frog = look.kind === 'animal' && look.species === 'frog'
  return cheeks(canvas, dice) + (frog ? '' : gaze + brows) + mouth
}
