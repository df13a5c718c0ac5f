import type { Account } from '../people/accounts'
import type { Box, Boxes } from './boxes'
import type { Rule } from './draws'
import type { Prize } from './prizes'
import type { Series } from './series'

/** Draws that lift the big prize from each level to the next. */
const STEPS = [20, 40, 80, 120]

export interface Ladder {
  level: number
  hits: number
  winner?: { person: Account; prize: Prize }
  reveller?: Account
}

/** The big prize that grows, as the merchant calls it; buyers win it as Max. One that isn't in effect keeps this name, and nobody wins it. */
export const GROWING = 'Bigger'

/** Whether a prize is the big one of its series that grows. */
export const isGrowing = ({ levels }: Pick<Series, 'levels'>, { tier, gift, id }: Prize): boolean =>
  tier === 'Max' && !gift && levels.some((level) => level.id === id)

/** A big prize that grows with every draw, until somebody wins it. */
export function createLadders({ exchange }: Pick<Boxes, 'exchange'>) {
  const ladders = new Map<Series, Ladder>()

  const of = (series: Series): Ladder => {
    let ladder = ladders.get(series)
    if (!ladder) ladders.set(series, (ladder = { level: 1, hits: 0 }))
    return ladder
  }
  /** The prize lies in the box as it is at its present level. */
  const show = (box: Box, level: number) => {
    const { series, prizes } = box
    const { levels } = series
    const place = prizes.findIndex((prize) => isGrowing(series, prize))
    if (place < 0) return
    const { count, big, desk } = prizes[place]
    exchange(box, place, Object.assign(levels[level - 1], { count, big, desk }))
  }

  const rule: Rule = {
    each({ draw: { person, series }, box, won, add }) {
      if (!series.ladder) return
      const ladder = of(series)
      if (isGrowing(series, won.prize)) {
        ladder.winner = { person, prize: won.prize }
        ladder.level = 1
        ladder.hits = 0
      } else if (++ladder.hits >= STEPS[ladder.level - 1]) {
        ladder.level++
        ladder.hits = 0
        if (series.party) {
          ladder.reveller = person
          add(series.partyPrize, 'party')
        }
      }
      show(box, ladder.level)
    },
  }
  return { rule, of, needed: ({ level }: Ladder) => STEPS[level - 1] ?? 0 }
}
