import { GOLD, glowColour, isTier } from '@/domain/tier'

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
const LONGEST = 2200

interface Prize {
  kinds: string
  boxShadow?: string
}

/** 0: what a draw usually brings; 1: a good prize; 2: one that people talk about. */
export function rankOf({ kinds, boxShadow }: Prize): number {
  const colour = glowColour(boxShadow)
  if (!colour || isTier(kinds, 'C', 'D')) return 0
  return colour === GOLD || isTier(kinds, 'SP', 'SSR', 'UR') ? 2 : 1
}

/** When each card turns, in milliseconds: the ordinary ones in a row, then a hush, and the best last. */
export function turningTimes(prizes: readonly Prize[]): number[] {
  const ranks = prizes.slice(0, FACE_DOWN).map(rankOf)
  const times: number[] = []
  let now = START
  rhythm.forEach(({ hush, pause }, rank) => {
    if (ranks.includes(rank)) now += hush
    ranks.forEach((own, index) => {
      if (own !== rank) return
      times[index] = now
      now += pause
    })
  })
  const slower = Math.max(1, ...times.map((time) => time / LONGEST))
  return times.map((time) => Math.round(time / slower))
}
