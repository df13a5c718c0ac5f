import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import { isEndlessBox, type Box, type Boxes } from './boxes'

export interface Favourite {
  person: Account
  box: Box
  at: number
}

/** Boxes that people want to find again, as long as the merchant has them. */
export function createFavourites({ now }: Env, boxes: Boxes) {
  let kept: Favourite[] = []
  /** Who likes an endless series likes it with other prizes, too: its one box is made anew then. */
  const isSame = (one: Box, other: Box) =>
    one === other || (one.series === other.series && isEndlessBox(one) && isEndlessBox(other))
  const standing = (one: Favourite): Favourite => {
    const box = isEndlessBox(one.box) && !boxes.has(one.box) ? boxes.at(one.box.series, one.box.id) : undefined
    return box && isEndlessBox(box) ? { ...one, box } : one
  }
  const has = (person: Account, box: Box) => kept.some((one) => one.person === person && isSame(one.box, box))
  return {
    has,
    of: (person: Account) =>
      kept
        .filter((one) => one.person === person)
        .map(standing)
        .filter(({ box }) => boxes.has(box)),
    countOf: (box: Box) => kept.filter((one) => isSame(one.box, box)).length,
    add(person: Account, box: Box): void {
      if (has(person, box)) return
      leaveRoom('favouriteBoxes', kept.filter((one) => one.person === person).length)
      kept.push({ person, box, at: now() })
    },
    forget(person: Account): void {
      kept = kept.filter((one) => one.person !== person)
    },
    remove(person: Account, box: Box): void {
      kept = kept.filter((one) => one.person !== person || !isSame(one.box, box))
    },
  }
}
