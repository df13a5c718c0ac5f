import type { Env } from '../env'
import { addTo } from '../grouped'
import type { Journal, Period } from '../journal'
import type { Account } from '../people/accounts'
import type { Box, Boxes } from './boxes'
import type { Gift, Prize } from './prizes'
import type { Proof, Proofs } from './proofs'
import { isProvable, pagePlay, plays, type Series } from './series'

/** Why somebody has a prize: drawn, or on top of what was drawn. */
export type Reason = 'drawn' | 'gift' | 'duel' | 'pledge' | 'party'

export interface Won {
  prize: Prize
  num: number
  reason: Reason
  /** The lucky number that it hit, so that the prize came several times. */
  lucky?: { number: number; times: number }
  /** How its number came about, where draws can be checked. */
  proof?: Proof
}

/** What one person drew at one time. */
export interface Draw {
  id: number
  at: number
  person: Account
  series: Series
  box: number
  round: number
  /** The number of its last draw in the box. */
  number: number
  /** 0 for a prize that came without a draw. */
  count: number
  times: number
  /** In cents, points included. */
  paid: number
  /** What came back in beans, in hundredths. */
  bonus: number
  won: Won[]
  /** The retail value of all that, in cents. */
  worth: number
}

export interface Wish {
  person: Account
  box: Box
  count: number
  times?: number
  paid: number
  /** Chosen places, counted from 1. */
  places?: number[]
  /** The past threw ordinary dice. */
  unchecked?: boolean
}

/** One prize that has just come out of a box. */
export interface Moment {
  draw: Draw
  box: Box
  won: Won
  /** Adds something to what the person wins. */
  add(prize: Prize, reason: Reason): void
}

/** What a kind of play adds to a draw. */
export interface Rule {
  /** After every single prize. */
  each?(moment: Moment): void
  /** Once, when everything is drawn. */
  after?(draw: Draw, box: Box): void
}

/** How other records name the page of a draw. */
export const placeOf = ({ series, box }: Pick<Draw, 'series' | 'box'>) => ({
  seriesId: series.id,
  playId: pagePlay(series),
  boxId: box,
})

/** So many draws from a full box have a chance of what is given for the beginning. */
export const FIRST_DRAWS = 10

interface Parts {
  boxes: Boxes
  proofs: Proofs
  journal: Journal
  rules: Rule[]
}

const boxKey = ({ id }: Series, box: number, round: number) => `${id}/${box}/${round}`

/** Draws: from what is really left in a box, one after the other, and each prize once. */
export function createDraws({ now, random }: Env, { boxes, proofs, journal, rules }: Parts) {
  let nextId = 500_001
  const listeners = new Set<(draw: Draw, box: Box) => void>()
  const roundListeners = new Set<(box: Box) => void>()
  const bySeries = new Map<Series, Draw[]>()
  const byBox = new Map<string, Draw[]>()

  const worthOf = (won: readonly Won[]) => won.reduce((sum, { prize, num }) => sum + prize.value * num, 0)

  /** Field by field: of copies there would be hundreds of thousands, each with a shape of its own. */
  function write({ at, person, series, box, round, number, count, times, paid, bonus, won }: Omit<Draw, 'id' | 'worth'>): Draw {
    const id = nextId++
    const written = { id, at, person, series, box, round, number, count, times, paid, bonus, won, worth: worthOf(won) }
    journal.note(person, 'draw', written)
    addTo(bySeries, series, written)
    addTo(byBox, boxKey(series, box, round), written)
    return written
  }

  const of = (series: Series): readonly Draw[] => bySeries.get(series) ?? []
  const ofBox = ({ series, id, round }: Box): readonly Draw[] => byBox.get(boxKey(series, id, round)) ?? []

  /** A prize that somebody gets without having drawn just now. */
  const award = (draw: Draw, person: Account, prize: Prize) =>
    write({ ...draw, person, count: 0, times: 1, paid: 0, bonus: 0, won: [{ prize, num: 1, reason: 'gift' }] })

  /** Gives away what lies in a box beside the prizes that are drawn. */
  function gifts(draw: Draw, box: Box, awards: Draw[]): void {
    const grant = (gift: Gift, to = draw.person) => {
      for (let prize = boxes.takeGift(box, gift); prize; prize = boxes.takeGift(box, gift))
        if (to === draw.person) draw.won.push({ prize, num: 1, reason: 'gift' })
        else awards.push(award(draw, to, prize))
    }
    /** By chance: whoever made one of the draws until now. */
    const anybody = () => {
      let place = Math.floor(random() * box.drawn)
      return ofBox(box).find(({ count }) => (place -= count) < 0)?.person
    }
    // Nobody can wait for these: what everybody sees coming would pay for the one draw that brings it.
    if (box.drawn === Math.min(FIRST_DRAWS, box.size)) grant('first', anybody())
    if (box.remain === Math.floor(box.size / 2)) grant('half', anybody())
    if (box.remain) return
    grant('last')
    const counts = new Map<Account, number>()
    for (const { person, count } of ofBox(box)) counts.set(person, (counts.get(person) ?? 0) + count)
    const most = Math.max(...counts.values())
    grant('most', [...counts].find(([, count]) => count === most)?.[0])
    grant('lucky', anybody())
    // The merchant may have changed what lies in the box, and its moment never came.
    for (const gift of ['first', 'half'] as const) if (boxes.hasGift(box, gift)) grant(gift, anybody())
  }

  return {
    of,
    ofBox,
    /** What people drew, from one moment to another. */
    all: (period?: Period): Draw[] => journal.read('draw', period).map(({ what }) => what),
    /** The latest first, for whoever needs only a few. */
    *latest(since?: number): Generator<Draw> {
      for (const { what } of journal.latest('draw', since)) yield what
    },
    /** Nobody checks the numbers of somebody who has left any more: they were made with a word of their own. */
    forget(person: Account): void {
      for (const { what } of journal.read('draw', { by: person })) for (const won of what.won) won.proof = undefined
    },
    onDraw: (listener: (draw: Draw, box: Box) => void) => void listeners.add(listener),
    /** Hears when a box of flip cards starts a new round. */
    onRound: (listener: (box: Box) => void) => void roundListeners.add(listener),

    draw({ person, box, count, times = 1, paid, places = [], unchecked }: Wish): Draw {
      const { series, id, round } = box
      const draw = write({ at: now(), person, series, box: id, round, number: 0, count, times, paid, bonus: 0, won: [] })
      const awards: Draw[] = []
      const checked = isProvable(series) && !unchecked ? proofs.start(person) : undefined
      for (let turn = 0; turn < count; turn++) {
        const thrown = checked?.(turn)
        const ranges = thrown && boxes.ranges(box)
        const prize = boxes.take(box, thrown?.dice ?? random(), places[turn])
        const won: Won = { prize, num: times, reason: 'drawn' }
        if (thrown && ranges) {
          // A spread would give each record a shape of its own, which takes more memory than the record.
          const { time, key, turn } = thrown.proof
          won.proof = { time, key, turn, range: ranges[box.prizes.indexOf(prize)].join(' - ') }
        }
        draw.number = box.drawn
        draw.won.push(won)
        const add: Moment['add'] = (prize, reason) => void draw.won.push({ prize, num: 1, reason })
        for (const rule of rules) rule.each?.({ draw, box, won, add })
        if (!series.endless) gifts(draw, box, awards)
      }
      for (const rule of rules) rule.after?.(draw, box)
      draw.worth = worthOf(draw.won)
      for (const done of [draw, ...awards]) for (const tell of listeners) tell(done, box)
      if (series.playId === plays.flipCards && !box.remain) {
        boxes.refill(box)
        for (const tell of roundListeners) tell(box)
      }
      return draw
    },
  }
}

export type Draws = ReturnType<typeof createDraws>
