import { codes, type ApiResponse } from '@/domain/api-response'

export type Outcome<Answer = ApiResponse> =
  /** Paid and settled; the answer tells what came of it. */
  | { state: 'done'; answer: Answer }
  | { state: 'refused'; msg: string }
  /** Nothing was paid; the servers say so too. With a word to the person when it isn't their own doing. */
  | { state: 'unpaid'; msg?: string }
  /** Nobody knows yet what becomes of it, or whether it is paid at all. */
  | { state: 'open'; isPaid: boolean }

/** What the app that takes the money says: nothing for now, or nothing ever, where none was opened or the person is back without a word. */
export type Word = 'paid' | 'unpaid' | 'silence' | 'none'

export interface Evidence<Answer> {
  /** What the servers say of the order; missing when that got lost. */
  answer?: Answer
  /** Missing when it came only after they were asked. */
  word?: Word
  /** Since that word, in ms. */
  waited: number
  /** By what the servers have said last. */
  isPaid: boolean
  /** The person has the other app before them, or had when this was asked: what becomes of that is told afterwards. */
  mayStillPay: boolean
}

/** How long a person is asked to wait for an order that should be settled by now. */
const LONGEST_WAIT = 20_000
/** How long an order is watched while the app that takes the money says nothing. */
const SILENCE = 5 * 60_000

/** The servers know the order, and wait for its money or its end. */
export const isOpen = ({ code }: ApiResponse) => code === codes.paymentDue || code === codes.unconfirmed

/** What came of a payment; nothing while it is too early to say. */
export function verdict<Answer extends ApiResponse>(evidence: Evidence<Answer>): Outcome<Answer> | undefined {
  const { answer, word, waited, isPaid, mayStillPay } = evidence
  if (answer?.code === codes.loggedOut) {
    // The servers say nothing more; whoever has not paid knows that from the paying app.
    const isAtCashier = !word || (word === 'silence' && waited < SILENCE)
    if (isAtCashier && !isPaid) return undefined
    return word === 'unpaid' && !isPaid ? { state: 'unpaid' } : { state: 'open', isPaid }
  }
  if (answer && !isOpen(answer) && !mayStillPay)
    return answer.code === codes.ok ? { state: 'done', answer } : { state: 'refused', msg: answer.msg }
  if (!word) return undefined
  if (word === 'silence') return waited >= SILENCE ? { state: 'unpaid' } : undefined
  if (answer && !isPaid && word !== 'paid') return { state: 'unpaid' }
  return waited >= LONGEST_WAIT ? { state: 'open', isPaid } : undefined
}
