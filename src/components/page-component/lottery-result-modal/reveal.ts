import { glowColour, isTier } from '@/domain/draws/tier'

/** These turn over one after another; the rest of a long list lies open from the start. */
const FACE_DOWN = 9

/** How long a good card trembles before it turns. */
export const GLIMMER = 450

const START = 150
/** By rank: the breath before the first card, and the pause after each. */
const rhythm = [
  { hush: 0, pause: 80 },
  { hush: 350, pause: 260 },
  { hush: 450, pause: 400 },
]
/** However lucky the draw, the last card turns by then. */
const LONGEST = 2600

/** Tiers that are more than a draw usually brings, up to the best one, and those among them that people talk about. */
const good = ['B', 'Safety', 'A', 'First', 'Flast']
const great = ['Happy', 'SSR', 'UR', 'SP', 'Last', 'LLast', 'LastLast', 'Max']
const better = [...good, ...great]

interface Prize {
  kinds: string
  boxShadow?: string
}

/** The higher, the better; 0 for all that doesn't glow, or is ordinary. */
const standing = ({ kinds, boxShadow }: Prize): number =>
  glowColour(boxShadow) ? better.findIndex((tier) => isTier(kinds, tier)) + 1 : 0

/** 0: what a draw usually brings; 1: a good prize; 2: one that people talk about. */
export function rankOf(prize: Prize): number {
  const place = standing(prize)
  return place > good.length ? 2 : Math.sign(place)
}

export interface Turn {
  /** The place of the card in the list. */
  index: number
  /** In milliseconds. */
  at: number
}

/** The cards that lie face down, the best ones among them, and when each turns: the ordinary ones in a row, then a hush, and the best last. */
export function turnsOf(prizes: readonly Prize[]): Turn[] {
  const places = prizes.map(standing)
  const chosen = [...places.keys()].sort((one, other) => places[other] - places[one]).slice(0, FACE_DOWN)
  let now = START
  let before = 0
  const turns = chosen
    .sort((one, other) => places[one] - places[other] || one - other)
    .map((index) => {
      const rank = rankOf(prizes[index])
      if (rank > before) now += rhythm[rank].hush
      before = rank
      const at = now
      now += rhythm[rank].pause
      return { index, at }
    })
  const slower = Math.max(1, (turns.at(-1)?.at ?? 0) / LONGEST)
  return turns.map(({ index, at }) => ({ index, at: Math.round(at / slower) }))
}
