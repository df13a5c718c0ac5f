/*
 * Keeps what people write to the shop, in memory and in a list for each person. A new message has
 * to pass the daily limit before it is numbered and stored.
 */
import { dayStart } from '../../../src/domain/dates'
import type { Env } from '../env'
import { addTo } from '../grouped'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import { refuse } from '../refusal'

/** What somebody has told us. */
export interface Feedback {
  id: number
  person: Account
  at: number
  /** The name of what it is about; empty when they didn't say. */
  subject: string
  text: string
  pictures: string[]
  mobile: string
}

const FIRST_ID = 700_001

export function createFeedback({ now }: Env) {
  const ofEach = new Map<Account, Feedback[]>()
  const of = (person: Account): readonly Feedback[] => ofEach.get(person) ?? []
  let lastId = FIRST_ID - 1

  return {
    give(feedback: Omit<Feedback, 'id' | 'at'>): void {
      const { person } = feedback
      // Counts this person's messages since midnight. It stands before the numbering, so a message
      // that is refused here uses up no number.
      leaveRoom('feedbackToday', of(person).filter(({ at }) => at >= dayStart(now())).length)
      addTo(ofEach, person, { ...feedback, id: ++lastId, at: now() })
    },
    /** The latest first. */
    of: (person: Account): Feedback[] => [...of(person)].reverse(),
    forget: (person: Account): void => void ofEach.delete(person),
    // Somebody else's message is refused just like one that doesn't exist.
    own: (person: Account, wanted: number): Feedback => of(person).find(({ id }) => id === wanted) ?? refuse('反馈不存在'),
  }
}
