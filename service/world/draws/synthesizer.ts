import type { Env } from '../env'
import { grouped } from '../grouped'
import type { Journal } from '../journal'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'
import type { Bag, Piece, Pile, Taken } from './bag'
import { hit, isDrawn } from './boxes'
import type { Prize } from './prizes'
import type { Series } from './series'

/** So many prizes make one. */
export const PIECES = 3
/** On average a synthesis gives back this share of what was put in. */
const RETURN = 0.8
/** Chances are shown, and used, in hundredths of a per cent. */
const WHOLE = 10_000

export const CHANGED = '合成信息已变化，请重新放入赏品'

export interface Chance {
  tier: string
  share: number
}

export interface Synthesis {
  taken: Taken
  prize: Prize
}

interface Forecast {
  series: Series
  pieces: Piece[]
  chances: Chance[]
  /** What can come of them. */
  prizes: Prize[]
}

const mean = (prizes: readonly Prize[]) => prizes.reduce((sum, { value }) => sum + value, 0) / prizes.length

interface Tier {
  tier: string
  worth: number
  prizes: Prize[]
}

/** The tiers that are drawn in a series, from the cheapest to the dearest. */
export function tiersOf({ prizes }: Series): Tier[] {
  return grouped(prizes.filter(isDrawn), ({ tier }) => tier)
    .map(([tier, own]) => ({ tier, worth: mean(own), prizes: own }))
    .sort((one, other) => one.worth - other.worth)
}

/** The dearest tier that isn't worth more than this. */
const stepFor = (tiers: readonly Tier[], cents: number) => tiers.findLastIndex(({ worth }) => worth <= cents)

/** Where a prize stands among them. The merchant may have taken its tier out of the pool: then what it is worth decides. */
function stepOf(tiers: readonly Tier[], { tier, value }: Prize): number {
  const own = tiers.findIndex((one) => one.tier === tier)
  return own < 0 ? stepFor(tiers, value) : own
}

/**
 * What can come of prizes: their lowest tier and those above it, each by the same factor rarer than the one before.
 * The factor is the one at which the average outcome is worth what the synthesis gives back.
 */
export function chancesFor(series: Series, pieces: readonly Piece[]): Chance[] {
  const tiers = tiersOf(series)
  const wanted = pieces.reduce((sum, { prize }) => sum + prize.value, 0) * RETURN
  const lowest = Math.min(stepFor(tiers, wanted), ...pieces.map(({ prize }) => stepOf(tiers, prize)))
  const possible = tiers.slice(Math.max(0, lowest))
  const average = (factor: number) => {
    const weights = possible.map((_, step) => factor ** step)
    const total = weights.reduce((sum, weight) => sum + weight)
    return possible.reduce((sum, { worth }, step) => sum + (worth * weights[step]) / total, 0)
  }
  let [low, high] = [0, 1]
  for (let round = 0; round < 30; round++) {
    const middle = (low + high) / 2
    if (average(middle) > wanted) high = middle
    else low = middle
  }
  const total = possible.reduce((sum, _, step) => sum + low ** step, 0)
  const rarer = possible.slice(1).map(({ tier }, step) => ({ tier, share: Math.floor((low ** (step + 1) / total) * WHOLE) }))
  const rest = WHOLE - rarer.reduce((sum, { share }) => sum + share, 0)
  return [{ tier: possible[0].tier, share: rest }, ...rarer].filter(({ share }) => share > 0)
}

/** Turns three prizes of a series into one of the same series, which may be a better one. */
export function createSynthesizer({ now, random }: Env, { bag, journal }: { bag: Bag; journal: Journal }) {
  const forecasts = new Map<Account, Forecast>()

  return {
    /** What somebody can put in. The dearest tier has nothing above it, and nothing becomes more than it was worth. */
    materials(person: Account, of?: Series): Pile[] {
      const known = new Map<Series, Tier[]>()
      return bag.piles(person.id, of?.id).filter(([piece]) => {
        const { series, prize } = piece
        const tiers = known.get(series) ?? tiersOf(series)
        known.set(series, tiers)
        const isPossible = stepFor(tiers, prize.value * PIECES * RETURN) >= 0 && stepOf(tiers, prize) < tiers.length - 1
        return isDrawn(prize) && isPossible && !bag.isLocked(piece)
      })
    },

    /** Tells what can come of three prizes, and remembers it until they are put together. */
    review(person: Account, series: Series, goods: number[]): Forecast {
      if (goods.length !== PIECES) refuse(`请放入${PIECES}件赏品`)
      const free = this.materials(person, series).flat()
      const pieces = goods.map((id) => {
        const place = free.findIndex((piece) => piece.number === id)
        return place < 0 ? refuse('赏袋里的赏品数量已变化，请重新放入') : free.splice(place, 1)[0]
      })
      const forecast = { series, pieces, chances: chancesFor(series, pieces), prizes: series.prizes.filter(isDrawn) }
      forecasts.set(person, forecast)
      return forecast
    },
    forget: (person: Account): void => void forecasts.delete(person),
    forecastOf: (person: Account): Forecast => forecasts.get(person) ?? refuse(CHANGED),

    /** Spends the prizes of the last forecast, at its chances. */
    start(person: Account): Synthesis {
      const { series, pieces, chances, prizes: possible } = this.forecastOf(person)
      const ids = pieces.map(({ id }) => id)
      const taken = bag.take(bag.find(person.id, ids), 'spent')
      forecasts.delete(person)
      const { tier } = chances[hit(chances, ({ share }) => share, WHOLE, random())]
      const prizes = possible.filter((prize) => prize.tier === tier)
      const prize = prizes[Math.floor(random() * prizes.length)]
      bag.put({ person, series, won: [{ prize, num: 1 }], at: now() })
      const synthesis = { taken, prize }
      journal.note(person, 'synthesis', synthesis)
      return synthesis
    },
  }
}
