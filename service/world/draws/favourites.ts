import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import type { Box, Boxes } from './boxes'

export interface Favourite {
  person: Account
  box: Box
  at: number
}

/** Boxes that people want to find again, as long as the merchant has them. */
export function createFavourites({ now }: Env, boxes: Boxes) {
  let all: Favourite[] = []
  const has = (person: Account, box: Box) => all.some((one) => one.person === person && one.box === box)
  return {
    has,
    of: (person: Account) => all.filter((one) => one.person === person && boxes.has(one.box)),
    countOf: (box: Box) => all.filter((one) => one.box === box).length,
    add(person: Account, box: Box): void {
      if (has(person, box)) return
      leaveRoom('favouriteBoxes', all.filter((one) => one.person === person).length)
      all.push({ person, box, at: now() })
    },
    forget(person: Account): void {
      all = all.filter((one) => one.person !== person)
    },
    remove(person: Account, box: Box): void {
      all = all.filter((one) => one.person !== person || one.box !== box)
    },
  }
}
