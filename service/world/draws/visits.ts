import { isWithin, type Span } from '../../../src/domain/dates'
import type { Env } from '../env'
import type { Draws } from './draws'
import type { Series } from './series'

interface Visit {
  at: number
  series: Series
  /** Their number, or their phone's where nobody is logged in. */
  who: number | string
}

/** The merchant's figures are about the latest. */
const MOST = 200_000
/** Phones have short names. */
const LONGEST_NAME = 64

/** Who looked at which series. Whoever drew in the shop's past has looked, too, mostly more than once. */
export function createVisits({ now }: Env, draws: Draws) {
  const visits: Visit[] = draws
    .all()
    .flatMap(({ at, series, person, id }) => Array.from({ length: 1 + (id % 4) }, () => ({ at, series, who: person.id })))
  return {
    note(series: Series, who: Visit['who']): void {
      visits.push({ at: now(), series, who: typeof who === 'string' ? who.slice(0, LONGEST_NAME) : who })
      if (visits.length > MOST) visits.splice(0, MOST / 10)
    },
    all: (span: Span): Visit[] => visits.filter(({ at }) => isWithin(at, span)),
  }
}
