import type { Account } from '../accounts'
import type { Box } from './boxes'
import type { Rule } from './draws'
import type { Pledge, Series } from './series'

/** After so many draws of an endless series its guaranteed prizes are there again. */
const CYCLE = 1000

/** Whoever has no luck for long enough gets a prize for certain. */
export function createPledges(isBig: (tier: string) => boolean) {
  const blanks = new Map<string, number>()
  const given = new Map<string, Set<Account>>()

  const cycleOf = ({ series, id, drawn }: Box) => `${series.id}/${series.endless ? Math.floor(drawn / CYCLE) : id}`
  const holders = (box: Box, { after }: Pledge) => {
    const key = `${cycleOf(box)}/${after}`
    const known = given.get(key) ?? new Set<Account>()
    given.set(key, known)
    return known
  }
  const counter = (series: Series, person: Account) => `${series.id}/${person.id}`
  const blanksOf = (series: Series, person?: Account) => (person && blanks.get(counter(series, person))) || 0
  const leftOf = (box: Box, pledge: Pledge) => Math.max(0, pledge.pieces - holders(box, pledge).size)

  const rule: Rule = {
    each({ draw: { person }, box, won, add }) {
      const { series } = box
      if (!series.pledges.length) return
      const count = isBig(won.prize.tier) ? 0 : blanksOf(series, person) + 1
      const due = series.pledges.find(({ after }) => after === count)
      if (due && leftOf(box, due) && !holders(box, due).has(person)) {
        holders(box, due).add(person)
        add(due.prize, 'pledge')
      }
      const longest = Math.max(...series.pledges.map(({ after }) => after))
      blanks.set(counter(series, person), count >= longest ? 0 : count)
    },
  }

  return {
    rule,
    blanksOf,
    leftOf,
    has: (box: Box, pledge: Pledge, person?: Account) => Boolean(person && holders(box, pledge).has(person)),
    /** Draws until the next cycle; for numbered boxes it starts with the next one. */
    nextCycle: ({ series, drawn }: Box) => (series.endless ? CYCLE - (drawn % CYCLE) : 1),
  }
}
