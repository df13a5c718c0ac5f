import { DAY } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'

/** How long a campaign lasts before it begins anew. */
export interface Season {
  from: number
  /** The next one begins then. */
  to: number
}

const asLong = ({ from, to }: Season): number => to + (to - from)

/** One season follows the other, with the same terms; what was achieved in the last one doesn't count in the next. */
export function goOn(agenda: Agenda, season: Season, endOfNext = asLong): void {
  agenda.at(season.to, () => {
    Object.assign(season, { from: season.to, to: endOfNext(season) })
    goOn(agenda, season, endOfNext)
  })
}

/** A day before each season ends: what people have reached and not fetched by then is lost with it. */
export function onLastDay(agenda: Agenda, season: Readonly<Season>, act: () => void): void {
  agenda.at(season.to - DAY, () => {
    agenda.at(season.to, () => onLastDay(agenda, season, act))
    act()
  })
}
