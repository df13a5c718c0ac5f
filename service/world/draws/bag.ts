import { grouped } from '../grouped'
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
  /** The draw that won it; 0 for what came otherwise. */
  draw: number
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

const seriesIn = (pieces: readonly Piece[]) => [...new Set(pieces.map(({ series }) => series))]

/**
 * What people have won and not used up. Whatever uses pieces finds them here, `take`s them in one go and may `giveBack`
 * what it took. A prize is known by what it is, series, goods, tier and worth, whichever record it was made from: with each
 * change of a pool there are new ones.
 */
export function createBag() {
  const pieces = new Map<number, Piece[]>()
  const numbers = new Map<string, number>()
  const goods = new Map<number, number>()
  const locked = new Set<string>()
  const listeners = new Set<(owner: number, series: readonly Series[]) => void>()
  let count = 0

  const of = (owner: number): Piece[] => {
    let own = pieces.get(owner)
    if (!own) pieces.set(owner, (own = []))
    return own
  }
  const lying = (owner: number) => of(owner).filter(({ taken }) => !taken)

  /** Names what a piece is: by its goods, unless these have been something else before. */
  function numberOf({ series, prize }: Pick<Piece, 'series' | 'prize'>): number {
    const is = [series.id, prize.id, prize.tier, prize.value].join('/')
    let number = numbers.get(is)
    if (number) return number
    number = goods.has(prize.id) ? FIRST_OTHER + numbers.size : prize.id
    numbers.set(is, number)
    goods.set(number, prize.id)
    return number
  }
  /** Pieces of the same prize together, by its number. */
  const alike = (some: readonly Piece[]) => grouped(some, numberOf)

  const tell = (owner: number, arrived: readonly Series[]) => {
    for (const listener of listeners) listener(owner, arrived)
  }

  const isLocked = (piece: Piece) => locked.has(`${piece.owner}/${numberOf(piece)}`)

  /** What of this can be taken out of the bag: locked prizes stay. */
  const free = (owner: number, wanted: Omit<Wanted, 'num'>) =>
    lying(owner).filter((piece) => piece.series.id === wanted.series && numberOf(piece) === wanted.goods && !isLocked(piece))

  return {
    /** Hears whose bag prizes have come into, and of which series, however they came. */
    onArrival: (listener: (owner: number, series: readonly Series[]) => void) => void listeners.add(listener),
    of,
    lying,
    free,
    numberOf,
    alike,
    /** The goods that a number stands for. */
    goodsOf: (number: number): number => goods.get(number) ?? number,
    /** How these pieces are asked for. */
    wanted: (some: readonly Piece[]): Wanted[] =>
      alike(some).map(([number, own]) => ({ series: own[0].series.id, goods: number, num: own.length })),

    put({ person, series, won, id = 0, at }: Received): void {
      for (const { prize, num } of won)
        for (let piece = 0; piece < num; piece++)
          of(person.id).push({ id: ++count, owner: person.id, series, prize, draw: id, at })
      tell(person.id, [series])
    },

    isLocked,
    setLock(owner: number, number: number, shut: boolean): void {
      if (!lying(owner).some((piece) => numberOf(piece) === number)) refuse('赏袋里没有该赏品')
      if (shut) locked.add(`${owner}/${number}`)
      else locked.delete(`${owner}/${number}`)
    },

    /** Finds all wanted pieces in the bag, or refuses. */
    pick(owner: number, wanted: readonly Wanted[]): Piece[] {
      const found = new Set<Piece>()
      for (const { num, ...prize } of wanted) {
        if (locked.has(`${owner}/${prize.goods}`)) refuse('赏品已锁，操作前请先解锁')
        const more = free(owner, prize).filter((piece) => !found.has(piece))
        if (!Number.isInteger(num) || num < 1 || more.length < num) refuse(CHANGED)
        for (const piece of more.slice(0, num)) found.add(piece)
      }
      return [...found]
    },
    /** The same for pieces that are asked for by their own numbers. */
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
      return taken
    },
    /** Puts back what was taken; once, and never what has been taken for something else since. */
    giveBack(taken: Taken): void {
      const back = taken.pieces.filter((piece) => piece.taken === taken)
      for (const piece of back) delete piece.taken
      for (const [owner, own] of grouped(back, (piece) => piece.owner)) tell(owner, seriesIn(own))
    },
    forget: (owner: number): void => void pieces.delete(owner),
    /** What was taken goes into somebody else's bag. */
    hand(taken: Taken, to: number): void {
      const handed = taken.pieces.filter((piece) => piece.taken === taken)
      for (const piece of handed) {
        of(piece.owner).splice(of(piece.owner).indexOf(piece), 1)
        piece.owner = to
        delete piece.taken
        of(to).push(piece)
      }
      if (handed.length) tell(to, seriesIn(handed))
    },
  }
}

export type Bag = ReturnType<typeof createBag>

/** What the shop gives for a piece, in hundredths of a bean. */
export const beansFor = ({ value }: Prize): number => Math.floor(value * 0.3)
