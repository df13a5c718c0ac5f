import { dayStart } from '../../../src/domain/dates'
import type { Env } from '../env'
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
  let all: Feedback[] = []
  let lastId = FIRST_ID - 1

  return {
    give(feedback: Omit<Feedback, 'id' | 'at'>): void {
      const isOfToday = ({ person, at }: Feedback) => person === feedback.person && at >= dayStart(now())
      leaveRoom('feedbackToday', all.filter(isOfToday).length)
      all.push({ ...feedback, id: ++lastId, at: now() })
    },
    /** The latest first. */
    of: (person: Account): Feedback[] => all.filter((feedback) => feedback.person === person).reverse(),
    forget(person: Account): void {
      all = all.filter((feedback) => feedback.person !== person)
    },
    own: (person: Account, wanted: number): Feedback =>
      all.find(({ id, person: giver }) => id === wanted && giver === person) ?? refuse('反馈不存在'),
  }
}
