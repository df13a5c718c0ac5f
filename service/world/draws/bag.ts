import { addTo, grouped } from '../grouped'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'
import type { Prize } from './prizes'
import type { Series } from './series'

/** Pieces that left a bag together, and what for. */
export interface Taken {
  use: 'shipped' | 'spent' | 'sent'
  pieces: readonly Piece[]
}

export interface Piece {
  id: number
  owner: number
  series: Series
  prize: Prize
  /** Names what it is, whichever record it was made from. */
  number: number
  /** The draw that won it; 0 for what came otherwise. */
  draw: number
  /** Whom it belonged to before it was given away. */
  formerOwners?: number[]
  at: number
  /** Where it is when it doesn't lie in the bag: one place at most. */
  taken?: Taken
}

/** What somebody gets into their bag. */
export interface Received {
  person: Account
  series: Series
  won: readonly { prize: Prize; num: number }[]
  /** The draw that won it, if there was one. */
  id?: number
  at: number
}

/** So many pieces of one prize. */
export interface Wanted {
  series: number
  /** The number that the bag has for it. */
  goods: number
  num: number
}

const CHANGED = '赏袋里的赏品数量已变化，请刷新后重试'

/** Above the numbers of all goods. */
const FIRST_OTHER = 1_000_000_000

/** Some pieces of the same prize, the oldest first. */
export type Pile = readonly Piece[]

const isHere = ({ taken }: Piece) => !taken
const byAge = (one: Piece, other: Piece) => one.id - other.id
const seriesIn = (pieces: readonly Piece[]) => [...new Set(pieces.map(({ series }) => series))]

/**
 * What people have won and not used up. Whatever uses pieces finds them here, `take`s them in one go and may `giveBack`
 * what it took. A prize is known by what it is, series, goods, tier and worth, whichever record it was made from: with each
 * change of a pool there are new ones.
 */
export function createBag() {
  /** What lies in each bag: a pile for each prize, by its number. */
  const bags = new Map<number, Map<number, Piece[]>>()
  const numbers = new Map<string, number>()
  const goods = new Map<number, number>()
  const locked = new Set<string>()
  const listeners = new Set<(owner: number, series: readonly Series[]) => void>()
  const givers = new Set<(piece: Piece) => void>()
  const leavers = new Set<(taken: Taken) => void>()
  let count = 0

  const bagOf = (owner: number): Map<number, Piece[]> => {
    let own = bags.get(owner)
    if (!own) bags.set(owner, (own = new Map()))
    return own
  }
  /** The pile with the oldest piece comes first. */
  function piles(owner: number, series?: number): Pile[] {
    const own = [...bagOf(owner).values()]
    const wanted = series === undefined ? own : own.filter(([piece]) => piece.series.id === series)
    return wanted.sort(([one], [other]) => byAge(one, other))
  }
  /** Everything in a bag, piece by piece, the oldest first. */
  const lying = (owner: number): Piece[] => [...bagOf(owner).values()].flat().sort(byAge)

  /** A prize goes by the number of its goods, unless these have been something else before. */
  function numberOf(series: Series, prize: Prize): number {
    const is = [series.id, prize.id, prize.tier, prize.value].join('/')
    let number = numbers.get(is)
    if (number) return number
    number = goods.has(prize.id) ? FIRST_OTHER + numbers.size : prize.id
    numbers.set(is, number)
    goods.set(number, prize.id)
    return number
  }
  /** Pieces of the same prize together, by its number. */
  const alike = (some: readonly Piece[]) => grouped(some, ({ number }) => number)

  const tell = (owner: number, arrived: readonly Series[]) => {
    for (const listener of listeners) listener(owner, arrived)
  }

  const isLocked = ({ owner, number }: Piece) => locked.has(`${owner}/${number}`)

  /** What can be taken out of the bag of each of these, as far as it is there: locked prizes stay. */
  function free(owner: number, wanted: readonly Wanted[]): Pile[] {
    const found = new Map<number, number>()
    return wanted.map(({ series, goods, num }) => {
      const pile = bagOf(owner).get(goods)
      if (!pile || pile[0].series.id !== series || isLocked(pile[0]) || num < 1) return []
      const first = found.get(goods) ?? 0
      found.set(goods, first + num)
      return pile.slice(first, first + num)
    })
  }

  function putBack(owner: number, back: readonly Piece[]): void {
    const own = bagOf(owner)
    for (const [number, some] of alike(back)) own.set(number, [...(own.get(number) ?? []), ...some].sort(byAge))
  }

  return {
    /** Hears whose bag prizes have come into, and of which series, however they came. */
    onArrival: (listener: (owner: number, series: readonly Series[]) => void) => void listeners.add(listener),
    /** Hears of every piece that is given away, while it is still its owner's. */
    onGivenAway: (listener: (piece: Piece) => void) => void givers.add(listener),
    /** Hears of everything that is taken out of a bag. */
    onTaken: (listener: (taken: Taken) => void) => void leavers.add(listener),
    piles,
    lying,
    free,
    alike,
    /** The goods that a number stands for. */
    goodsOf: (number: number): number => goods.get(number) ?? number,
    /** How these pieces are asked for. */
    wanted: (some: readonly Piece[]): Wanted[] =>
      alike(some).map(([number, own]) => ({ series: own[0].series.id, goods: number, num: own.length })),

    put({ person, series, won, id = 0, at }: Received): void {
      for (const { prize, num } of won) {
        const number = numberOf(series, prize)
        for (let piece = 0; piece < num; piece++)
          addTo(bagOf(person.id), number, { id: ++count, owner: person.id, series, prize, number, draw: id, at })
      }
      tell(person.id, [series])
    },

    isLocked,
    setLock(owner: number, number: number, shut: boolean): void {
      if (!bagOf(owner).has(number)) refuse('赏袋里没有该赏品')
      if (shut) locked.add(`${owner}/${number}`)
      else locked.delete(`${owner}/${number}`)
    },

    /** Finds all wanted pieces in the bag, or refuses. */
    pick(owner: number, wanted: readonly Wanted[]): Piece[] {
      if (wanted.some(({ goods }) => locked.has(`${owner}/${goods}`))) refuse('赏品已锁，操作前请先解锁')
      const found = free(owner, wanted)
      if (wanted.some(({ num }, index) => num < 1 || found[index].length !== num)) refuse(CHANGED)
      return found.flat()
    },
    /** Finds pieces that are asked for by their own numbers; refuses when one is locked or gone. */
    find(owner: number, ids: readonly number[]): Piece[] {
      const wanted = new Set(ids)
      const found = lying(owner).filter(({ id }) => wanted.has(id))
      if (found.length < ids.length) refuse(CHANGED)
      if (found.some(isLocked)) refuse('赏品已锁，操作前请先解锁')
      return found
    },

    /** Takes pieces out of the bag: all of them, or none when one has gone meanwhile. */
    take(wanted: readonly Piece[], use: Taken['use']): Taken {
      if (!wanted.length || new Set(wanted).size < wanted.length || wanted.some(({ taken }) => taken)) refuse(CHANGED)
      const taken = { use, pieces: wanted }
      for (const piece of wanted) piece.taken = taken
      for (const [owner, own] of grouped(wanted, (piece) => piece.owner))
        for (const [number] of alike(own)) {
          const left = bagOf(owner).get(number)?.filter(isHere) ?? []
          if (left.length) bagOf(owner).set(number, left)
          else bagOf(owner).delete(number)
        }
      for (const tellLeaving of leavers) tellLeaving(taken)
      return taken
    },
    /** Puts back what was taken; once, and never what has been taken for something else since. */
    giveBack(taken: Taken): void {
      const back = taken.pieces.filter((piece) => piece.taken === taken)
      for (const piece of back) delete piece.taken
      for (const [owner, own] of grouped(back, (piece) => piece.owner)) {
        putBack(owner, own)
        tell(owner, seriesIn(own))
      }
    },
    forget: ({ id }: Account): void => void bags.delete(id),
    /** What was taken goes into somebody else's bag. */
    hand(taken: Taken, to: number): void {
      const handed = taken.pieces.filter((piece) => piece.taken === taken)
      for (const piece of handed) {
        for (const hear of givers) hear(piece)
        piece.formerOwners = [...(piece.formerOwners ?? []), piece.owner]
        piece.owner = to
        delete piece.taken
      }
      putBack(to, handed)
      if (handed.length) tell(to, seriesIn(handed))
    },
  }
}

export type Bag = ReturnType<typeof createBag>

/** What the shop gives for a piece, in hundredths of a bean. */
export const beansFor = ({ value }: Prize): number => Math.floor(value * 0.3)
