import { Dice } from '../../world/dice'
import { shade, tint } from '../colour'
import { Canvas, ellipse, group, path } from '../svg'
import { backdrop, FLOOR } from './backdrop'
import { body } from './body'
import { ears, markings, nose } from './ears'
import { face, plainFace } from './face'
import { hair } from './hair'
import { LARGE_HATS, NO_HAT, SMALL_HATS } from './hats'
import { THINGS } from './held'
import { chooseLook, type Look, SPECIES } from './look'
import { SEATS } from './seats'

const HEADS = [
  'M0-78C60-78 94-46 94 4C94 54 58 77 0 77S-94 54-94 4C-94-46-60-78 0-78Z',
  'M0-78C54-78 84-50 90-4C100 50 64 77 0 77S-100 50-90-4C-84-50-54-78 0-78Z',
]
const HOOD = 'M0-90C70-90 106-52 106 4C106 60 66 88 0 88S-106 60-106 4C-106-52-70-90 0-90Z'
const OPENING = 'M0-52C50-52 80-28 80 12C80 52 50 70 0 70S-80 52-80 12C-80-28-50-52 0-52Z'
const LOCK = 'M-79 4C-74-40-40-53 0-53S74-40 79 4Q70-22 44-30Q20-10-8-34Q-40-4-60-26Q-72-14-79 4Z'

const gleam = (y: number) => ellipse(-46, y, 19, 9, '#fff', `opacity=".55" transform="rotate(-32 -46 ${y})"`)

interface Head {
  behind: string
  front: string
}

function childHead(canvas: Canvas, dice: Dice, look: Look): Head {
  const { back, front } = hair(canvas, dice, look.hair, look.accent)
  const hat = dice.pick(dice.chance(0.5) ? LARGE_HATS : SMALL_HATS)(canvas, look)
  return { behind: back, front: path(dice.pick(HEADS), canvas.vinyl(look.skin)) + face(canvas, dice, look) + front + hat }
}

function hoodedHead(canvas: Canvas, dice: Dice, look: Look): Head {
  const hood = dice.chance(0.5) ? look.main : tint(look.accent, 0.25)
  return {
    behind: ears(canvas, look.species, hood, look.second),
    front:
      path(HOOD, canvas.vinyl(hood)) +
      gleam(-62) +
      path(OPENING, shade(hood, 0.35), 'transform="translate(0 -3) scale(1.05)"') +
      path(OPENING, canvas.vinyl(look.skin)) +
      face(canvas, dice, look) +
      path(LOCK, canvas.vinyl(look.hair)) +
      dice.pick([...SMALL_HATS.slice(1, 3), NO_HAT, NO_HAT])(canvas, look),
  }
}

function animalHead(canvas: Canvas, dice: Dice, look: Look): Head {
  const { species, skin, accent } = look
  const head = dice.pick(HEADS)
  return {
    behind: ears(canvas, species, skin, tint(accent, 0.45)),
    front:
      path(head, canvas.vinyl(skin)) +
      canvas.within(head, markings(canvas, species, skin, accent)) +
      gleam(-50) +
      face(canvas, dice, look) +
      nose(species, accent) +
      dice.pick(SMALL_HATS)(canvas, look),
  }
}

const HEAD_OF = { child: childHead, hooded: hoodedHead, animal: animalHead }

export interface Character {
  look: Look
  drawing: string
}

function begin(canvas: Canvas, seed: string) {
  const dice = new Dice(`figure ${seed}`)
  const look = chooseLook(dice)
  return { dice, look, head: HEAD_OF[look.kind](canvas, dice, look) }
}

/** The head alone, its middle at 0,0: the same one that `character` carries. */
export function portrait(canvas: Canvas, seed: string): Character {
  const { look, head } = begin(canvas, seed)
  return { look, drawing: head.behind + head.front }
}

/** The whole character, its feet at 0,0, some 260 high and up to 340 with its ears. */
export function character(canvas: Canvas, seed: string): Character {
  const { dice, look, head } = begin(canvas, seed)
  const { behind, front, hand } = body(canvas, dice, look)
  const tilt = `translate(0 -180) rotate(${dice.between(-5, 5)})`
  const holds = hand.lifted > 40 && hand.lifted < 100 && dice.chance(0.75)
  const thing = holds ? group(`translate(${hand.x} ${hand.y - 108}) rotate(12)`, dice.pick(THINGS)(canvas, look)) : ''
  const seat = dice.chance(0.25) ? dice.pick(SEATS)(canvas, look) : ''
  return {
    look,
    drawing: group(tilt, head.behind) + group('translate(0 -108)', behind + front) + seat + group(tilt, head.front) + thing,
  }
}

/** The head of a little friend in the colours of `look`, light enough for company. */
export function companion(canvas: Canvas, seed: string, look: Look): string {
  const dice = new Dice(`companion ${seed}`)
  const species = dice.pick(SPECIES.filter((name) => name !== 'frog'))
  const fur = dice.pick([look.second, look.main, tint(look.accent, 0.35)])
  return (
    ears(canvas, species, fur, look.accent) +
    path(HEADS[1]!, canvas.vinyl(fur)) +
    canvas.within(HEADS[1]!, markings(canvas, species, fur, look.accent)) +
    plainFace(canvas) +
    nose(species, look.accent)
  )
}

export function drawFigure(seed: string, transparent: boolean): string {
  const canvas = new Canvas()
  const { look, drawing } = character(canvas, seed)
  const scene = transparent ? '' : backdrop(canvas, new Dice(`backdrop ${seed}`), look.backdrop)
  const shadow = ellipse(200, FLOOR, 104, 14, canvas.glow(['#43205c80', '#43205c00']))
  return canvas.finish(400, 400, scene + shadow + group(`translate(200 ${FLOOR}) scale(1.06)`, drawing))
}
