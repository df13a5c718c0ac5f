import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import type { Box } from './boxes'
import type { Rule } from './draws'
import type { Prize } from './prizes'
import { hasEmptyCar, type Pledge, type Series } from './series'

/** After so many draws of an endless series its guaranteed prizes are there again. */
export const CYCLE = 1000

/** Whoever has no luck for long enough gets a prize for certain. */
export function createPledges(isBig: (prize: Prize) => boolean, people: People) {
  const blanks = new Map<string, number>()
  /** By cycle and prize: everybody who had it. */
  const given = new Map<string, Account[]>()

  const cycleOf = ({ series, no, drawn }: Box) => `${no}/${series.endless ? Math.floor(drawn / CYCLE) : 0}`
  const holders = (box: Box, { after }: Pledge) => {
    const key = `${cycleOf(box)}/${after}`
    const known = given.get(key) ?? []
    given.set(key, known)
    return known
  }
  const counter = (series: Series, person: Account) => `${series.id}/${person.id}`
  const blanksOf = (series: Series, person?: Account) => (person && blanks.get(counter(series, person))) || 0
  /** From here on somebody's count starts anew. */
  const longest = ({ pledges }: Series) => Math.max(...pledges.map(({ after }) => after))
  const leftOf = (box: Box, pledge: Pledge) => Math.max(0, pledge.pieces - holders(box, pledge).length)
  /** An empty car fills up again; anything else comes to a person once in a cycle, with whichever account. */
  const has = (box: Box, pledge: Pledge, person?: Account) =>
    person !== undefined && !hasEmptyCar(box.series) && holders(box, pledge).some((one) => people.isSame(one, person))

  const rule: Rule = {
    each({ draw: { person }, box, won, add }) {
      const { series } = box
      if (!series.pledges.length) return
      const count = isBig(won.prize) ? 0 : blanksOf(series, person) + 1
      const due = series.pledges.find(({ after }) => after === count)
      if (due && leftOf(box, due) && !has(box, due, person)) {
        holders(box, due).push(person)
        add(due.prize, 'pledge')
      }
      blanks.set(counter(series, person), count >= longest(series) ? 0 : count)
    },
  }

  return {
    rule,
    blanksOf,
    leftOf,
    /** Draws without luck until the prize comes. A new cycle may find somebody past it, who has to go round once more. */
    dueIn(series: Series, { after }: Pledge, person?: Account): number {
      const count = blanksOf(series, person)
      return after - count + (count < after ? 0 : longest(series))
    },
    has,
    /** Draws until the next cycle; for numbered boxes it starts with the next one. */
    nextCycle: ({ series, drawn }: Box) => (series.endless ? CYCLE - (drawn % CYCLE) : 1),
  }
}
