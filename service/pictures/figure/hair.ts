/*
 * Draws hair in two layers of one colour, so that the head can go between them: a back that hangs
 * or stands behind it and a fringe that covers the crown. `hair` takes both from the look's
 * hairstyle, or else rolls the back first and the fringe second.
 */
import type { Dice } from '../../world/dice'
import { tint } from '../colour'
import { type Canvas, circle, line, path } from '../svg'
import type { Look } from './look'

/** The fringe: over the crown of the head and down to its own lower edge, given from right to left. */
const CROWN = 'M-96 22C-108-62-60-95 0-95S108-62 96 22'
/**
 * Each entry is only the tail of a path. CROWN stops at 96,22, so a fringe has to begin from
 * there, work its way left to -96,22 and close; on its own it is no valid shape.
 */
const FRINGES = [
  'Q88 0 80-20Q40-32 0-30T-80-20Q-88 0-96 22Z',
  'Q90-6 78-20Q66-8 50-22Q36-6 18-24Q2-8-16-24Q-34-6-50-22Q-66-8-78-20Q-90-6-96 22Z',
  'C88-10 66-40 34-62C16-30-40-12-82-14Q-90 0-96 22Z',
  'C92-12 50-26 2-68C-40-26-90-14-96 22Z',
  'Q92-10 82-24L66-4L52-32L32-8L16-36L-6-8L-22-36L-42-8L-56-32L-72-6L-82-24Q-92-10-96 22Z',
  'Q92-20 76-42Q0-62-76-42Q-92-20-96 22Z',
  'C90-4 76-26 60-40C40-14 0-14-30-52Q-50-22-82-10Q-90 4-96 22Z',
]

/** What hangs or stands behind the head. */
const BACKS: ((canvas: Canvas, paint: string, ribbon: string) => string)[] = [
  () => '',
  (_, paint) => path('M-98-20C-120 50-104 92-66 90H66C104 92 120 50 98-20Z', paint),
  (_, paint) => path('M-98-20C-122 60-116 120-92 146Q-80 134-66 144H66Q80 134 92 146C116 120 122 60 98-20Z', paint),
  (canvas, paint, ribbon) =>
    canvas.mirrored(path('M78-40C130-70 158 0 142 52Q136 84 112 92Q122 50 84 4Z', paint) + circle(90, -28, 11, ribbon)),
  (canvas, paint, ribbon) => canvas.mirrored(circle(62, -80, 33, paint) + line('M42-62Q58-50 76-52', ribbon, 8)),
  (canvas, paint) =>
    canvas.repeated(circle(0, 0, 34, paint), [
      [-84, -30],
      [84, -30],
      [-58, -70],
      [58, -70],
      [0, -86],
      [-94, 14],
      [94, 14],
      [-84, 52],
      [84, 52],
    ]),
  (canvas, paint, ribbon) =>
    canvas.mirrored(
      circle(92, 34, 18, paint) +
        circle(98, 60, 17, paint) +
        circle(98, 84, 15, paint) +
        circle(96, 101, 8, ribbon) +
        path('M88 104H104L108 124H84Z', paint),
    ),
  (_, paint, ribbon) => path('M20-80C60-150 140-110 134-40Q130-6 108 8Q116-50 60-70Z', paint) + circle(48, -84, 13, ribbon),
]

export interface Hair {
  back: string
  front: string
}

/**
 * A hairstyle is a pair of positions, back and then fringe: [2, 3] means the third back with the
 * fourth fringe. Reordering either list therefore changes looks that name one, while adding at the
 * end does not.
 */
export function hair(canvas: Canvas, dice: Dice, { hair: colour, accent: ribbon, hairstyle }: Look): Hair {
  const paint = canvas.vinyl(colour)
  const gloss = line('M-62-52Q-44-74-14-80', tint(colour, 0.6), 8, 'opacity=".7"')
  return {
    back: (hairstyle ? BACKS[hairstyle[0]] : dice.pick(BACKS))(canvas, paint, ribbon),
    front: path(CROWN + (hairstyle ? FRINGES[hairstyle[1]] : dice.pick(FRINGES)), paint) + gloss,
  }
}
