import { dayStart, localDate } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import { Dice } from '../dice'
import { plays } from '../draws/series'
import type { During, Env } from '../env'
import type { Journal } from '../journal'
import { isRemoved, type Account } from '../people/accounts'
import type { People } from '../people/people'
import { beans, coupon, goods, points, type Reward, type Rewards } from '../rewards'

/** Whoever draws for so much on a day, in yuan, may win something in the night. */
export interface TurnoverRule {
  id: number
  /** Only what was spent on this way to play; 0 is all of them. */
  play: number
  from: number
  to: number
  /** So many people are drawn. */
  winners: number
  prize: Reward
}

/** What somebody has spent on draws of a day, in cents, with all of their accounts. */
export interface Spender {
  /** The account that has spent most. */
  person: Account
  cents: number
}

export interface TurnoverDraw {
  /** Who had a chance, with their place among everybody. */
  standard: (Spender & { rank: number })[]
  /** The places that were drawn. */
  ranks: number[]
}

const rules: TurnoverRule[] = [
  { id: 1, play: 0, from: 50, to: 199.99, winners: 3, prize: points(100) },
  { id: 2, play: 0, from: 200, to: 499.99, winners: 2, prize: coupon(2, 2) },
  { id: 3, play: 0, from: 500, to: 999.99, winners: 2, prize: beans(20) },
  { id: 4, play: 0, from: 1000, to: 99_999.99, winners: 1, prize: goods(200_004) },
  { id: 5, play: plays.infinite, from: 50, to: 299.99, winners: 2, prize: points(100) },
  { id: 6, play: plays.infinite, from: 300, to: 99_999.99, winners: 1, prize: goods(300_014) },
]

interface Parts {
  agenda: Agenda
  during: During
  journal: Journal
  people: People
  rewards: Rewards
  /** Among these the prizes of the day before the opening are drawn: nobody else was there yet. */
  crowd: readonly Account[]
}

/** Who has drawn for how much on a day, and the prizes that are drawn among them at midnight. */
export function createTurnoverDraws({ now, random }: Env, { agenda, during, journal, people, rewards, crowd }: Parts) {
  const lastDraws = new Map<TurnoverRule, TurnoverDraw>()
  const listeners = new Set<(person: Account, prize: Reward) => void>()

  /** The most first. */
  function ranking(day: number, play = 0): Spender[] {
    const spent = new Map<Account, number>()
    for (const { person, what } of journal.read('purchase', { since: day, until: dayStart(day, 1) }))
      // Goods count weeks after they were paid: nobody would find them in a day's ranking.
      if (what.of === 'draws' && (!play || what.play === play)) spent.set(person, (spent.get(person) ?? 0) + what.cents)
    const most = (one: Spender, other: Spender) => other.cents - one.cents
    const accounts = [...spent].map(([person, cents]) => ({ person, cents })).filter(({ person }) => !isRemoved(person))
    return people
      .ofEach(accounts.sort(most))
      .map((own) => ({ person: own[0].person, cents: own.reduce((sum, { cents }) => sum + cents, 0) }))
      .sort(most)
  }

  /** Everybody has one chance, whichever accounts they pay with. */
  function draw({ play, from, to, winners }: TurnoverRule, day: number, mayWin: (person: Account) => boolean): TurnoverDraw {
    const standard = ranking(day, play)
      .map((spender, index) => ({ ...spender, rank: index + 1 }))
      .filter(({ cents }) => cents >= from * 100 && cents <= to * 100)
      .filter(({ person }) => people.isKnown(person))
    const left = standard.filter(({ person }) => mayWin(person)).map(({ rank }) => rank)
    const drawn = Math.min(winners, left.length)
    const ranks = Array.from({ length: drawn }, () => left.splice(Math.floor(random() * left.length), 1)[0])
    return { standard, ranks: ranks.sort((one, other) => one - other) }
  }

  /** Draws for the day that has just ended. */
  function endDay(mayWin = (_: Account) => true): void {
    const day = dayStart(now(), -1)
    for (const rule of rules) {
      const result = draw(rule, day, mayWin)
      lastDraws.set(rule, result)
      for (const { person } of result.standard.filter(({ rank }) => result.ranks.includes(rank))) {
        rewards.give(person, [rule.prize], '昨日流水抽奖')
        for (const tell of listeners) tell(person, rule.prize)
      }
    }
  }
  const midnight = dayStart(now())
  const dice = new Dice(`turnover ${localDate(midnight)}`)
  during({ now: () => midnight, random: () => dice.next() }, () => endDay((person) => crowd.includes(person)))
  agenda.daily(endDay)

  return {
    ranking,
    rulesOf: (play: number): TurnoverRule[] => rules.filter((rule) => rule.play === play),
    /** What was drawn at the last midnight. */
    lastDraw: (rule: TurnoverRule): TurnoverDraw => lastDraws.get(rule) as TurnoverDraw,
    /** Hears who has won what. */
    onWon: (listener: Parameters<(typeof listeners)['add']>[0]) => void listeners.add(listener),
  }
}
