import { chancesOf, GIVEN_AWAY, numbersOf, percent } from './chances'
import type { BlindBox, BoxAnswer, PrizeTier } from './draw'
import type { BoxLock } from './queue'

/** How a box stands, for those who have seen it before: all but its prizes, and of these only what has changed. */
export interface BoxNews extends Omit<BlindBox, 'bind_kinds'> {
  /** Who has seen the box after so many pieces were taken, or later, needs no more than this. */
  since: number
  /** So many pieces are left of a prize, by its place in the list. */
  left: [place: number, total: number][]
}

/** The same prizes with the chance that each has now. */
function withChances(kinds: readonly PrizeTier[]): PrizeTier[] {
  const isGiven = ({ refresh_probability }: PrizeTier) => refresh_probability === GIVEN_AWAY
  const pieces = kinds.map((kind) => (isGiven(kind) ? 0 : Number(kind.total)))
  const isNumbered = kinds.some(({ lottery_max_no }) => lottery_max_no !== undefined)
  const [chances, numbers] = [chancesOf(pieces), isNumbered ? numbersOf(pieces) : []]
  // Of thousands of prizes most have the same chance.
  const inWords = new Map([...new Set(chances)].map((chance) => [chance, percent(chance)]))
  return kinds.map((kind, place) => {
    if (isGiven(kind)) return kind
    const changed: PrizeTier = { ...kind, refresh_probability: inWords.get(chances[place]) }
    if (isNumbered) [changed.lottery_min_no, changed.lottery_max_no] = numbers[place]
    return changed
  })
}

/** A box after its news; nothing when too much of what came before was missed, and the whole box is needed. */
export function follow(box: BlindBox, { since, left, ...news }: BoxNews): BlindBox | undefined {
  if (news.filling < box.filling || (news.filling === box.filling && news.taken < box.taken)) return box
  if (news.filling > box.filling || since > box.taken) return undefined
  if (news.taken === box.taken) return { ...box, ...news }
  const bind_kinds = [...box.bind_kinds]
  for (const [place, total] of left) bind_kinds[place] = { ...bind_kinds[place], total }
  return { ...box, ...news, bind_kinds: withChances(bind_kinds) }
}

/** A box as the servers answer it: whole, or its news for those who say how they have seen it. */
export type BoxAsSent = Omit<BoxAnswer, 'currentBoxesData'> & { currentBoxesData: BlindBox | BoxNews }

/** What is pushed to all who look at a box. Endless series only count their draws. */
export interface PushedBox {
  code: number
  pay_count_total: number
  currentBoxesData?: BoxNews
  lock_user_current?: BoxLock['lock_user_current']
}
