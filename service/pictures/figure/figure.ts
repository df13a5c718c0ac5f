/*
 * Turns a seed into a finished figure. `begin` rolls a look and its face and hands both to the
 * head builder for that kind; `character` adds body, seat and a held thing, and `drawFigure` sets
 * the result on a backdrop. A head comes in two layers because the body is drawn between them. One
 * Dice runs through all these steps, so adding, removing or moving a draw changes what the same
 * seed gives from there on.
 */
import { Dice } from '../../world/dice'
import { shade, tint } from '../colour'
import { Canvas, ellipse, group, path } from '../svg'
import { backdrop, FLOOR } from './backdrop'
import { body } from './body'
import { ears, markings, nose } from './ears'
import { face, plainFace } from './face'
import { hair } from './hair'
import { LARGE_HATS, NO_HAT, SMALL_HATS } from './hats'
import { HEADS } from './heads'
import { THINGS } from './held'
import { chooseLook, type Look } from './look'
import { SEATS, type Seat } from './seats'

const HOOD = 'M0-90C70-90 106-52 106 4C106 60 66 88 0 88S-106 60-106 4C-106-52-70-90 0-90Z'
const OPENING = 'M0-52C50-52 80-28 80 12C80 52 50 70 0 70S-80 52-80 12C-80-28-50-52 0-52Z'
const LOCK = 'M-79 4C-74-40-40-53 0-53S74-40 79 4Q70-22 44-30Q20-10-8-34Q-40-4-60-26Q-72-14-79 4Z'

const gleam = (y: number) => ellipse(-46, y, 19, 9, '#fff', `opacity=".55" transform="rotate(-32 -46 ${y})"`)

interface Head {
  behind: string
  front: string
}

const outline = (dice: Dice, { head }: Look) => HEADS[head ?? dice.pick(['round', 'pear'] as const)]

function childHead(canvas: Canvas, dice: Dice, look: Look, features: string): Head {
  const { back, front } = hair(canvas, dice, look)
  // A hat given by the look skips both draws, the one for the list and the one within it.
  const hat = look.wears ?? dice.pick(dice.chance(0.5) ? LARGE_HATS : SMALL_HATS)
  return { behind: back, front: path(outline(dice, look), canvas.vinyl(look.skin)) + features + front + hat(canvas, look) }
}

function hoodedHead(canvas: Canvas, dice: Dice, look: Look, features: string): Head {
  const hood = look.hood ?? (dice.chance(0.5) ? look.main : tint(look.accent, 0.25))
  // The slice takes entries 1 and 2 of SMALL_HATS, the bow and the flower, so their positions in
  // that list matter. With two blanks beside them, half of the entries are bare.
  const hat = look.wears ?? dice.pick([...SMALL_HATS.slice(1, 3), NO_HAT, NO_HAT])
  return {
    behind: look.hood ? '' : ears(canvas, look.species, hood, look.second),
    front:
      path(HOOD, canvas.vinyl(hood)) +
      gleam(-62) +
      path(OPENING, shade(hood, 0.35), 'transform="translate(0 -3) scale(1.05)"') +
      path(OPENING, canvas.vinyl(look.skin)) +
      features +
      path(LOCK, canvas.vinyl(look.hair)) +
      hat(canvas, look),
  }
}

function animalHead(canvas: Canvas, dice: Dice, look: Look, features: string): Head {
  const { species, skin, trim } = look
  // Kept in a variable because it is needed twice: a second call could roll the other shape, and
  // the markings would no longer fit the head.
  const head = outline(dice, look)
  return {
    behind: ears(canvas, species, skin, trim),
    front:
      path(head, canvas.vinyl(skin)) +
      canvas.within(head, markings(canvas, species, skin, trim)) +
      gleam(-50) +
      features +
      nose(species, trim) +
      (look.wears ?? dice.pick(SMALL_HATS))(canvas, look),
  }
}

const HEAD_OF = { child: childHead, hooded: hoodedHead, animal: animalHead }

export interface Character {
  look: Look
  drawing: string
}

function begin(canvas: Canvas, seed: string) {
  const dice = new Dice(`figure ${seed}`)
  const look = chooseLook(dice, seed)
  // The face is an argument, so its draws come before those for the head's shape, hair and hat.
  return { dice, look, head: HEAD_OF[look.kind](canvas, dice, look, face(canvas, dice, look)) }
}

/** The head alone, its middle at 0,0: the same one that `character` carries. */
export function portrait(canvas: Canvas, seed: string): Character {
  const { look, head } = begin(canvas, seed)
  return { look, drawing: head.behind + head.front }
}

/** The whole character, its feet at 0,0, some 260 high and up to 340 with its ears. It may sit in something of its own. */
export function character(canvas: Canvas, seed: string, ownSeat?: Seat): Character {
  const { dice, look, head } = begin(canvas, seed)
  const { behind, front, hand } = body(canvas, dice, look)
  const tilt = `translate(0 -180) rotate(${dice.between(-5, 5)})`
  // The chance is rolled only if the hand is at a fitting height, strictly between 40 and 100.
  const holds = hand.lifted > 40 && hand.lifted < 100 && dice.chance(0.75)
  // The hand is measured in the body's coordinates, and the body is moved up by 108 below, so the
  // thing needs the same shift: a hand at y -20 holds it at -128.
  const thing = holds ? group(`translate(${hand.x} ${hand.y - 108}) rotate(12)`, dice.pick(THINGS)(canvas, look)) : ''
  const seat = (ownSeat ?? (dice.chance(0.25) ? dice.pick(SEATS) : undefined))?.(canvas, look) ?? ''
  return {
    look,
    drawing: group(tilt, head.behind) + group('translate(0 -108)', behind + front) + seat + group(tilt, head.front) + thing,
  }
}

/** The head of somebody who has been drawn, light enough for company. */
export function companion(canvas: Canvas, look: Look): string {
  // Without NO_HAT a look that wears nothing would be given a random hat by the head builder.
  const plain = { ...look, wears: look.wears ?? NO_HAT }
  const { behind, front } = HEAD_OF[look.kind](
    canvas,
    new Dice('companion'),
    plain,
    plainFace(canvas, look.kind === 'animal' ? look.species : undefined),
  )
  return behind + front
}

export function drawFigure(seed: string, transparent: boolean): string {
  const canvas = new Canvas()
  const { look, drawing } = character(canvas, seed)
  // The backdrop has dice of its own, so leaving it out does not alter the figure.
  const scene = transparent ? '' : backdrop(canvas, new Dice(`backdrop ${seed}`), look.backdrop)
  const shadow = ellipse(200, FLOOR, 104, 14, canvas.glow(['#43205c80', '#43205c00']))
  return canvas.finish(400, 400, scene + shadow + group(`translate(200 ${FLOOR}) scale(1.06)`, drawing))
}
