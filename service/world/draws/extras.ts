import { localDate } from '../../../src/domain/dates'
import type { Books } from '../books'
import { Dice } from '../dice'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { hit, type Box } from './boxes'
import { placeOf, type Rule } from './draws'
import type { Prize } from './prizes'
import { secondDice } from './proofs'
import { bonusFor, drawCost, LUCKY_NUMBERS, LUCKY_TIMES, type Series } from './series'

const pick = (prizes: Prize[], dice: number) => {
  const weight = ({ count }: Prize) => count
  const total = prizes.reduce((sum, prize) => sum + weight(prize), 0)
  return prizes[hit(prizes, weight, total, dice)]
}

/** A duel: every prize belongs to one side, whose pool gives a present on top. */
export const createDuel = ({ random }: Env): Rule => ({
  each({ box: { series }, won: { prize }, add }) {
    if (prize.side) add(pick(prize.side === 'win' ? series.winners : series.losers, random()), 'duel')
  },
})

/** Each draw throws a number, and wins double with the lucky one. An endless series has a new one every day. */
export function createLuck({ now, random }: Env) {
  const thrown = new WeakMap<Box, number>()
  const listeners = new Set<(box: Box, number: number) => void>()
  const tell = (box: Box) => listeners.forEach((listener) => listener(box, numberOf(box)))
  const none = -1

  const numberOf = (box: Box): number => {
    if (!box.series.luck) return none
    if (!box.series.endless) return thrown.get(box) ?? none
    return new Dice(`${localDate(now())} ${box.series.id}`).between(0, LUCKY_NUMBERS - 1)
  }

  const rule: Rule = {
    each({ box, won }) {
      const number = numberOf(box)
      if (number === none) return
      // Never its place in the row, which people could wait for.
      const dice = won.proof ? secondDice(won.proof) : random()
      if (Math.floor(dice * LUCKY_NUMBERS) !== number) return
      won.num *= LUCKY_TIMES
      won.lucky = { number, times: LUCKY_TIMES }
    },
    /** A box gets its number after its first ten draws. */
    after(_, box) {
      if (!box.series.luck || box.series.endless || thrown.has(box) || box.drawn < LUCKY_NUMBERS) return
      thrown.set(box, Math.floor(random() * LUCKY_NUMBERS))
      tell(box)
    },
  }
  return {
    numberOf,
    rule,
    /** Hears of every new number. */
    onNumber: (listener: (box: Box, number: number) => void) => void listeners.add(listener),
    /** An endless series has another one today. */
    beginDay: (box: Box): void => void (box.series.endless && box.series.luck && tell(box)),
  }
}

/** Part of the price comes back in beans, now and then or every time. */
export function createBonus({ random }: Env, { books, people }: { books: Books; people: People }) {
  const had = new Map<Series, Account[]>()

  /** Whether somebody can have it, or once more: there may be a limit. */
  function isOpen(series: Series, person?: Account): boolean {
    const { most = 0 } = series.bonus ?? {}
    const before = had.get(series) ?? []
    return !most || !person || before.filter((one) => people.isSame(one, person)).length < most
  }

  const rule: Rule = {
    after(draw) {
      const { series, count, person, paid } = draw
      const { bonus, pack } = series
      // Packs are counted as they are bought, not by what is in them.
      const value = bonus && isOpen(series, person) ? bonusFor(bonus, count / pack) : 0
      if (!bonus || !value || (!bonus.sure && random() * 100 >= value)) return
      if (bonus.most) had.set(series, [...(had.get(series) ?? []), person])
      // Never more than was paid.
      draw.bonus = Math.min(drawCost(series) * (bonus.sure ? value : 1), paid)
      if (draw.bonus)
        books.move({ person, kind: 'bonus', title: `消消乐返还 ${series.name}`, beans: draw.bonus, draw: placeOf(draw) })
    },
  }
  return { rule, isOpen }
}
