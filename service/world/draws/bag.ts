import { refuse } from '../../refusal'
import type { Draw } from './draws'
import type { Prize } from './prizes'
import type { Series } from './series'

/** Where a piece is: it is never in two places. */
export type Place = 'bag' | 'shipped' | 'spent' | 'sent'

export interface Piece {
  id: number
  owner: number
  series: Series
  prize: Prize
  /** The draw that won it. */
  draw: number
  at: number
  place: Place
}

/** So many pieces of one prize. */
export interface Wanted {
  series: number
  goods: number
  num: number
}

/** What people have won and not used up. */
export function createBag() {
  const pieces = new Map<number, Piece[]>()
  const locked = new Set<string>()
  let count = 0

  const of = (owner: number): Piece[] => {
    let own = pieces.get(owner)
    if (!own) pieces.set(owner, (own = []))
    return own
  }
  const lying = (owner: number) => of(owner).filter((piece) => piece.place === 'bag')
  const lock = (owner: number, goods: number) => `${owner}/${goods}`

  return {
    of,
    lying,

    put({ person, series, won, id, at }: Draw): void {
      for (const { prize, num } of won)
        for (let piece = 0; piece < num; piece++)
          of(person.id).push({ id: ++count, owner: person.id, series, prize, draw: id, at, place: 'bag' })
    },

    /** Pieces go over to somebody else. */
    hand(handed: Piece[], to: number): void {
      for (const piece of handed) {
        of(piece.owner).splice(of(piece.owner).indexOf(piece), 1)
        piece.owner = to
        piece.place = 'bag'
        of(to).push(piece)
      }
    },

    isLocked: (owner: number, goods: number) => locked.has(lock(owner, goods)),
    setLock(owner: number, goods: number, shut: boolean): void {
      if (!lying(owner).some(({ prize }) => prize.id === goods)) refuse('赏袋里没有该赏品')
      if (shut) locked.add(lock(owner, goods))
      else locked.delete(lock(owner, goods))
    },

    /** Finds all wanted pieces in the bag, or refuses the whole request. */
    pick(owner: number, wanted: Wanted[]): Piece[] {
      const free = lying(owner)
      return wanted.flatMap(({ series, goods, num }) => {
        const found = free.filter((piece) => piece.series.id === series && piece.prize.id === goods).slice(0, num)
        if (!Number.isInteger(num) || num < 1 || found.length < num) refuse('赏袋里的赏品数量已变化，请刷新后重试')
        if (locked.has(lock(owner, goods))) refuse('赏品已锁，操作前请先解锁')
        for (const piece of found) free.splice(free.indexOf(piece), 1)
        return found
      })
    },
  }
}

export type Bag = ReturnType<typeof createBag>

/** What the shop gives for a piece, in hundredths of a bean. */
export const beansFor = ({ value }: Prize): number => Math.floor(value * 0.3)
