import { MINUTE } from '../../../src/domain/dates'
import type { Books } from '../books'
import type { Env } from '../env'
import type { Period } from '../journal'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { placeOf, type Rule } from './draws'
import type { Prize } from './prizes'
import { hasThrone, type Series } from './series'

export interface Reign {
  person: Account
  /** Milliseconds of earlier reigns. */
  before: number
  since: number
  /** Points. */
  earned: number
}

interface Parts {
  books: Books
  people: People
}

/** Whoever wins a big prize takes the throne, and earns a point for every draw of the others. */
export function createThrones({ now }: Env, { books, people }: Parts, isBig: (prize: Prize) => boolean) {
  const reigns = new Map<Series, Reign[]>()
  const kings = new Map<Series, Reign>()
  /** Who sat when; the last one of a series still does. */
  let sittings: { series: Series; person: Account; from: number; to: number }[] = []

  const of = (series: Series): Reign[] => reigns.get(series) ?? []

  function endSitting(series: Series): void {
    const last = sittings.findLast((sitting) => sitting.series === series)
    if (last) last.to = Math.min(last.to, now())
  }

  function crown(series: Series, person: Account): void {
    const old = kings.get(series)
    if (old) old.before += now() - old.since
    let reign = of(series).find((known) => known.person === person)
    if (!reign) {
      reign = { person, before: 0, since: 0, earned: 0 }
      reigns.set(series, [...of(series), reign])
    }
    reign.since = now()
    endSitting(series)
    kings.set(series, reign)
    sittings.push({ series, person, from: now(), to: Infinity })
  }

  const rule: Rule = {
    each({ draw, won }) {
      const { person, series } = draw
      if (!hasThrone(series)) return
      const king = kings.get(series)
      if (king && !people.isSame(king.person, person)) {
        king.earned++
        books.move({ person: king.person, kind: 'throne', title: `魔王收益 ${series.name}`, points: 1, draw: placeOf(draw) })
      }
      if (isBig(won.prize) && king?.person !== person) crown(series, person)
    },
  }

  const minutes = (series: Series, reign: Reign) =>
    Math.floor((reign.before + (kings.get(series) === reign ? now() - reign.since : 0)) / MINUTE)

  return {
    rule,
    /** The throne of somebody who leaves is free. */
    closeFor(person: Account): void {
      for (const [series, all] of reigns)
        reigns.set(
          series,
          all.filter((reign) => reign.person !== person),
        )
      for (const [series, reign] of kings) if (reign.person === person) kings.delete(series)
      sittings = sittings.filter((sitting) => sitting.person !== person)
    },
    /** With its series a throne is gone, too. */
    end(series: Series): void {
      kings.delete(series)
      endSitting(series)
    },
    king: (series: Series) => kings.get(series),
    /** How long people sat on any throne, from one moment to another; in milliseconds. */
    times({ since = 0, until = Infinity }: Period = {}): Map<Account, number> {
      const times = new Map<Account, number>()
      for (const { person, from, to } of sittings) {
        const time = Math.min(to, until, now()) - Math.max(from, since)
        if (time > 0) times.set(person, (times.get(person) ?? 0) + time)
      }
      return times
    },
    minutes,
    /** The longest first. */
    ranking: (series: Series) => [...of(series)].sort((one, other) => minutes(series, other) - minutes(series, one)),
  }
}
