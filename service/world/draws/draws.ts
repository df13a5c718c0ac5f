import type { Account } from '../accounts'
import type { Env } from '../index'
import type { Box, Boxes } from './boxes'
import type { Gift, Prize } from './prizes'
import type { Series } from './series'

/** Why somebody has a prize: drawn, or on top of what was drawn. */
export type Reason = 'drawn' | 'gift' | 'duel' | 'pledge' | 'party'

export interface Won {
  prize: Prize
  num: number
  reason: Reason
  /** The draw's number ended in the lucky number: the prize came so many times. */
  lucky?: number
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
  won: Won[]
}

export interface Wish {
  person: Account
  box: Box
  count: number
  times?: number
  paid: number
  /** Chosen places, counted from 1. */
  places?: number[]
}

/** One prize that has just come out of a box. */
export interface Moment {
  draw: Draw
  box: Box
  prize: Prize
  /** Adds something to what the person wins. */
  add(won: Omit<Won, 'num'> & { num?: number }): void
  /** Gives something to anybody. */
  give(person: Account, won: Omit<Won, 'num'>): void
}

/** What a kind of play adds to a draw. */
export type Rule = (moment: Moment) => void

/** Draws: from what is really left in a box, one after the other, and each prize once. */
export function createDraws({ now, random }: Env, boxes: Boxes, rules: Rule[]) {
  const log: Draw[] = []
  const listeners = new Set<(draw: Draw, box: Box) => void>()
  const bySeries = new Map<Series, Draw[]>()

  function write(draw: Omit<Draw, 'id'>): Draw {
    const written = { ...draw, id: 500_001 + log.length }
    log.push(written)
    const ofSeries = bySeries.get(draw.series)
    if (ofSeries) ofSeries.push(written)
    else bySeries.set(draw.series, [written])
    return written
  }

  const of = (series: Series): readonly Draw[] => bySeries.get(series) ?? []
  const ofBox = ({ series, id, round }: Box) => of(series).filter((draw) => draw.box === id && draw.round === round)

  /** What lies beside the prizes that are drawn, and who gets it. */
  const gifts: Rule = ({ box, draw, add, give }) => {
    const grant = (gift: Gift, to = draw.person) => {
      const prize = boxes.takeGift(box, gift)
      if (!prize) return
      if (to === draw.person) add({ prize, reason: 'gift' })
      else give(to, { prize, reason: 'gift' })
    }
    if (box.series.endless) return
    if (box.drawn === 1) grant('first')
    if (box.remain === Math.floor(box.size / 2)) grant('half')
    if (box.remain) return
    grant('last')
    const everyone = ofBox(box)
    const counts = new Map<Account, number>()
    for (const { person, count } of everyone) counts.set(person, (counts.get(person) ?? 0) + count)
    const most = Math.max(...counts.values())
    grant('most', [...counts].find(([, count]) => count === most)?.[0])
    let lucky = Math.floor(random() * box.size)
    grant('lucky', everyone.find(({ count }) => (lucky -= count) < 0)?.person)
  }
  const all = [gifts, ...rules]

  return {
    log,
    of,
    ofBox,
    onDraw: (listener: (draw: Draw, box: Box) => void) => void listeners.add(listener),

    draw({ person, box, count, times = 1, paid, places = [] }: Wish): Draw {
      const { series, id, round } = box
      const draw = write({ at: now(), person, series, box: id, round, number: 0, count, times, paid, won: [] })
      const later: Draw[] = []
      for (let turn = 0; turn < count; turn++) {
        const prize = boxes.take(box, random(), places[turn])
        draw.number = box.drawn
        const won: Won = { prize, num: times, reason: 'drawn' }
        draw.won.push(won)
        const moment: Moment = {
          draw,
          box,
          prize,
          add: (more) => void draw.won.push({ num: 1, ...more }),
          give: (to, more) =>
            void later.push(write({ ...draw, person: to, count: 0, times: 1, paid: 0, won: [{ num: 1, ...more }] })),
        }
        for (const rule of all) rule(moment)
      }
      for (const done of [draw, ...later]) for (const tell of listeners) tell(done, box)
      if (series.playId === 13 && !box.remain) boxes.refill(box)
      return draw
    },
  }
}

export type Draws = ReturnType<typeof createDraws>
