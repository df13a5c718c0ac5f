/*
 * Dresses and poses a figure's body as SVG text, in two layers: what hangs behind it, and legs,
 * torso and arms in front. A tailor turns the look into a drawn torso and the colours of sleeves,
 * legs and shoes; body then draws the limbs in those colours, sets them in a picked pose and tells
 * where the hand on the right ends up. The parts share one set of axes with x = 0 as the middle
 * line, so that one leg or wing can be drawn and mirrored.
 */
import type { Dice } from '../../world/dice'
import { shade, tint } from '../colour'
import { type Canvas, circle, ellipse, group, heart, line, path, rect, star } from '../svg'
import type { Look } from './look'

/**
 * Everything below the head. The neck is at 0,0, the soles stand at y = 108.
 */
const TORSO = 'M-24-12C-38 6-47 34-45 64Q0 80 45 64C47 34 38 6 24-12Z'
/**
 * Reaches to 62 on either side, past the torso's 45 or so, and hangs over the tops of the legs,
 * which begin at y = 50.
 */
const SKIRT = 'M-28 18C-40 34-58 54-62 70Q-46 82-31 74Q-15 86 0 76Q15 86 31 74Q46 82 62 70C58 54 40 34 28 18Z'

interface Outfit {
  /** Colour of the sleeves, the skin if there are none. */
  sleeve: string
  legs: string
  shoes: string
  torso: string
}

/**
 * Gets no dice: the outfit follows from the look, and chance lies in which tailor is picked.
 */
type Tailor = (canvas: Canvas, look: Look) => Outfit

const collar = (colour: string) => path('M-30-6Q0 26 30-6L36 10Q20 26 0 22T-36 10Z', colour)

/**
 * Each torso starts with the body shape, and the trimmings have to follow it or they would be
 * covered. Robe and raincoat bring a wider outline of their own in place of TORSO. An entry added
 * or moved can change what dice with a given seed pick.
 */
const OUTFITS: Tailor[] = [
  // striped shirt
  (canvas, { main, second, skin, accent }) => ({
    sleeve: main,
    legs: skin,
    shoes: accent,
    torso:
      path(TORSO, canvas.vinyl(main)) +
      line('M-36 17Q0 27 36 17M-41 34Q0 45 41 34', second, 7) +
      path('M-45 52Q0 66 45 52V66Q0 82-45 66Z', canvas.vinyl(accent)),
  }),
  // dungarees
  (canvas, { main, second, accent }) => ({
    sleeve: second,
    legs: main,
    shoes: accent,
    torso:
      path(TORSO, canvas.vinyl(second)) +
      path('M-25 20H25L30 36Q40 38 45 40L45 64Q0 80-45 64L-45 40Q-40 38-30 36Z', canvas.vinyl(main)) +
      line('M-24 22L-25 0M24 22L25 0', main, 8) +
      circle(-22, 24, 4.5, '#ffd766') +
      circle(22, 24, 4.5, '#ffd766') +
      rect(-13, 36, 26, 18, 6, shade(main, 0.18)),
  }),
  // hoodie
  (canvas, { main, second, accent }) => ({
    sleeve: main,
    legs: shade(second, 0.3),
    shoes: accent,
    torso:
      path(TORSO, canvas.vinyl(main)) +
      path('M-38 0Q0 34 38 0Q34 24 0 26T-38 0Z', shade(main, 0.15)) +
      line('M-9 20V36M9 20V36', second, 4) +
      path('M-22 42H22L30 62Q0 68-30 62Z', shade(main, 0.15)),
  }),
  // dress with a wide skirt
  (canvas, { main, second, skin, accent }) => ({
    sleeve: second,
    legs: skin,
    shoes: accent,
    torso:
      path(TORSO, canvas.vinyl(main)) +
      path(SKIRT, canvas.vinyl(main)) +
      line('M-60 68Q-46 80-31 72Q-15 84 0 74Q15 84 31 72Q46 80 60 68', second, 6) +
      canvas.repeated(circle(0, 0, 4, second), [
        [-24, 42],
        [0, 50],
        [24, 42],
        [-38, 60],
        [38, 60],
      ]) +
      path('M0 14L-16 4V24ZM0 14L16 4V24Z', accent, `stroke="${accent}" stroke-width="5" stroke-linejoin="round"`),
  }),
  // sailor
  (canvas, { main, second, skin, accent }) => ({
    sleeve: '#ffffff',
    legs: skin,
    shoes: shade(main, 0.35),
    torso:
      path(TORSO, canvas.vinyl('#ffffff')) +
      path('M-44 46Q0 58 44 46L50 66Q0 84-50 66Z', canvas.vinyl(main)) +
      collar(main) +
      line('M-33 7Q-18 20 0 17T33 7', second, 2.5) +
      path('M0 22L-15 40L-3 38L0 46L3 38L15 40Z', accent, `stroke="${accent}" stroke-width="4" stroke-linejoin="round"`),
  }),
  // crossed robe with a sash
  (canvas, { main, second, accent }) => ({
    sleeve: main,
    legs: main,
    shoes: accent,
    torso:
      path('M-24-12C-40 6-50 44-52 78Q0 92 52 78C50 44 40 6 24-12Z', canvas.vinyl(main)) +
      line('M-22-6L12 30M22-6L-8 28', second, 8) +
      path('M-44 30Q0 42 44 30L47 48Q0 60-47 48Z', accent) +
      circle(0, 45, 7, tint(accent, 0.6)) +
      canvas.repeated(circle(0, 0, 3.5, second), [
        [-32, 66],
        [-12, 72],
        [12, 72],
        [32, 66],
      ]),
  }),
  // space suit
  (canvas, { accent, main }) => ({
    sleeve: '#f4f6fc',
    legs: '#f4f6fc',
    shoes: main,
    torso:
      path(TORSO, canvas.vinyl('#f4f6fc')) +
      path('M-34 0Q0 20 34 0L36 12Q0 30-36 12Z', main) +
      rect(-20, 28, 40, 26, 8, '#dfe4f2') +
      circle(-9, 38, 5, accent) +
      rect(1, 34, 13, 4, 2, '#5ecbd8') +
      rect(1, 42, 13, 4, 2, '#ffcf40'),
  }),
  // raincoat
  (canvas, { main, second, accent }) => ({
    sleeve: main,
    legs: tint(accent, 0.2),
    shoes: accent,
    torso:
      path('M-24-12C-40 6-54 44-56 70Q0 84 56 70C54 44 40 6 24-12Z', canvas.vinyl(main)) +
      line('M0 8V76', shade(main, 0.2), 3) +
      canvas.repeated(circle(0, 0, 5, second), [
        [-10, 26],
        [-10, 44],
        [-10, 62],
      ]) +
      line('M24 50H40', shade(main, 0.25), 5),
  }),
  // jumper with an emblem
  (canvas, { main, second, accent }) => ({
    sleeve: main,
    legs: shade(main, 0.45),
    shoes: second,
    torso:
      path(TORSO, canvas.vinyl(main)) +
      path('M-44 56Q0 70 44 56L45 66Q0 82-45 66Z', second) +
      collar(second) +
      heart(0, 42, 13, accent),
  }),
  (canvas, { main, second, accent }) => ({
    sleeve: second,
    legs: main,
    shoes: accent,
    torso: path(TORSO, canvas.vinyl(main)) + path('M-30-6Q0 22 30-6L32 6Q0 28-32 6Z', accent) + star(0, 42, 15, second),
  }),
  // evening suit
  (canvas, { main, accent }) => ({
    sleeve: main,
    legs: shade(main, 0.3),
    shoes: '#4a4352',
    torso:
      path(TORSO, canvas.vinyl(main)) +
      path('M-18-4L0 52L18-4Z', '#fff') +
      path('M-20-8L-30 14L0 54ZM20-8L30 14L0 54Z', shade(main, 0.25)) +
      path('M0 16L-15 7V25ZM0 16L15 7V25Z', accent, `stroke="${accent}" stroke-width="5" stroke-linejoin="round"`),
  }),
]

/** An animal may come as nature made it, with a paler belly. */
const undressed: Tailor = (canvas, { skin, accent, species }) => {
  // A panda has dark limbs on a body in the skin colour; body uses the same dark for its paws, so
  // the two values have to agree.
  const fur = species === 'panda' ? '#4a4352' : skin
  return {
    sleeve: fur,
    legs: fur,
    shoes: fur,
    torso:
      path(TORSO, canvas.vinyl(skin)) +
      ellipse(0, 42, 29, 28, tint(skin, 0.6)) +
      collar(accent) +
      circle(0, 26, 8, canvas.vinyl('#ffd45c')),
  }
}

const CAPE = 'M-28-6C-60 30-78 70-74 96Q-50 88-36 98Q-18 88 0 98Q18 88 36 98Q50 88 74 96C78 70 60 30 28-6Z'

/** Capes, wings and tails: behind the body. */
function behind(canvas: Canvas, dice: Dice, look: Look): string {
  // Empty for a child; an animal's tail takes the skin colour, that of any other kind the main
  // one.
  const tail = look.kind === 'child' ? '' : line('M30 60Q76 74 74 40', look.kind === 'animal' ? look.skin : look.main, 17)
  // The tail stands three times among seven entries to make it likelier. For a child those three
  // are empty as well, so four of the seven show nothing. The entries are built before one is
  // picked, so the canvas is asked for the paints of the others too.
  return dice.pick([
    '',
    tail,
    tail,
    tail,
    path(CAPE, canvas.vinyl(look.accent)),
    canvas.mirrored(
      path(
        'M20 10C50-30 110-26 122-4Q118 14 100 16Q104 32 84 34Q82 48 62 46T20 30Z',
        canvas.fade(['#ffffff', tint(look.accent, 0.6)]),
      ),
    ),
    canvas.mirrored(
      path('M18 12C40-24 84-40 112-30Q104-10 116 12Q98 8 88 24Q72 16 60 36Q44 24 18 34Z', canvas.vinyl(shade(look.accent, 0.35))),
    ),
  ])
}

/** How far each arm is lifted from hanging down, in degrees: the one on the left, the one on the right. */
const POSES = [
  [22, 22],
  [30, 58],
  [112, 58],
  [30, 118],
  [116, 116],
  [62, 62],
  [-14, 50],
  [48, 30],
] as const

/**
 * The part behind has to be painted before the front, or a cape or wings would cover the body.
 */
export interface Body {
  behind: string
  front: string
  /** Where the hand on the right is. */
  hand: { x: number; y: number; lifted: number }
}

export function body(canvas: Canvas, dice: Dice, look: Look): Body {
  // Just animals throw for going undressed; for others && stops before that throw, and an outfit
  // is picked straight away.
  const outfit = (look.kind === 'animal' && dice.chance(0.35) ? undressed : dice.pick(OUTFITS))(canvas, look)
  // The -14 among the poses brings the left arm in towards the body instead of away from it.
  const [left, right] = dice.pick(POSES)
  const paw = look.kind === 'animal' && look.species === 'panda' ? '#4a4352' : look.skin
  // Hangs straight down from a shoulder at 0,0, so that a turn swings it about the shoulder. The
  // sleeve follows the hand and covers its upper edge.
  const arm = circle(0, 40, 11.5, canvas.vinyl(paw)) + path('M-10-2Q0-12 10-2L13 32Q0 40-13 32Z', canvas.vinyl(outfit.sleeve))
  const leg =
    rect(5, 50, 32, 52, 13, canvas.vinyl(outfit.legs)) +
    path('M2 96Q4 84 20 84Q42 84 44 100Q44 108 36 108H8Q1 108 2 96Z', canvas.vinyl(outfit.shoes))
  const angle = (right * Math.PI) / 180
  // The arms are joined last and lie over the torso, which covers the tops of the legs. A positive
  // turn swings a hanging arm to the left, hence the minus for the right one. The hand is reckoned
  // 42 from the shoulder at 32,10: lifted by 22 it is at 48,49, and by 118 at 69,-10, above the
  // shoulder.
  return {
    behind: behind(canvas, dice, look),
    front:
      canvas.mirrored(leg) +
      outfit.torso +
      group(`translate(-32 10) rotate(${left})`, arm) +
      group(`translate(32 10) rotate(${-right})`, arm),
    hand: { x: Math.round(32 + 42 * Math.sin(angle)), y: Math.round(10 + 42 * Math.cos(angle)), lifted: right },
  }
}
