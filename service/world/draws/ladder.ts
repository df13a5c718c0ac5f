import type { Account } from '../accounts'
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

/** A big prize that grows with every draw, until somebody wins it. */
export function createLadders() {
  const ladders = new Map<Series, Ladder>()

  const of = (series: Series): Ladder => {
    let ladder = ladders.get(series)
    if (!ladder) ladders.set(series, (ladder = { level: 1, hits: 0 }))
    return ladder
  }
  /** The prize lies in the box as it is at its present level. */
  const show = (series: Series, level: number) => {
    const place = series.prizes.findIndex(({ tier }) => tier === 'Max')
    series.prizes[place] = series.levels[level - 1]
  }

  const rule: Rule = {
    each({ draw: { person, series }, won, add }) {
      if (!series.ladder) return
      const ladder = of(series)
      if (won.prize === series.levels[ladder.level - 1]) {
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
      show(series, ladder.level)
    },
  }
  return { rule, of, needed: ({ level }: Ladder) => STEPS[level - 1] ?? 0 }
}
