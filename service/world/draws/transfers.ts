/*
 * Moves prizes from one person to another in two steps: sending takes the pieces out of the
 * sender's bag and keeps them in the transfer, and accepting hands them to the recipient.
 * Withdrawing, or either side leaving, gives them back instead. The state guards these ways out,
 * so it has to change whenever the pieces move.
 */
import { dayStart } from '../../../src/domain/dates'
import type { Env } from '../env'
import { addTo } from '../grouped'
import type { Journal } from '../journal'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import { refuse } from '../refusal'
import type { Bag, Taken, Wanted } from './bag'

/** Valuable presents are looked at before they go out. */
const REVIEWED_FROM = 100_000

export interface Transfer {
  id: number
  from: Account
  to: Account
  taken: Taken
  at: number
  state: 'underway' | 'reviewed' | 'done' | 'cancelled'
}

/** Prizes that people give to each other. On their way they are in nobody's bag. */
export function createTransfers({ now }: Env, { bag, journal }: { bag: Bag; journal: Journal }) {
  // Filed under the sender; done and cancelled transfers stay in the list.
  const ofEach = new Map<Account, Transfer[]>()
  const of = (from: Account): readonly Transfer[] => ofEach.get(from) ?? []
  const own = (from: Account, id: number, state: Transfer['state']) =>
    of(from).find((transfer) => transfer.id === id && transfer.state === state) ?? refuse('该转赠已处理')
  let count = 0

  return {
    of,

    send(from: Account, to: Account, wanted: Wanted[]): Transfer {
      if (from === to) refuse('不能转赠给自己')
      // Counts by time alone, so a present withdrawn today still uses up one of the day's.
      leaveRoom('presentsToday', of(from).filter(({ at }) => at >= dayStart(now())).length)
      const pieces = bag.pick(from.id, wanted)
      const value = pieces.reduce((sum, { prize }) => sum + prize.value, 0)
      // A total of exactly 100,000 is already 'reviewed', which accept refuses; 99,999 goes out
      // 'underway'.
      const state = value >= REVIEWED_FROM ? 'reviewed' : 'underway'
      const transfer: Transfer = { id: ++count, from, to, taken: bag.take(pieces, 'sent'), at: now(), state }
      addTo(ofEach, from, transfer)
      journal.note(from, 'present', transfer)
      return transfer
    },
    accept(transfer: Transfer): void {
      if (transfer.state !== 'underway') refuse('该转赠已处理')
      transfer.state = 'done'
      bag.hand(transfer.taken, transfer.to.id)
    },
    /** Presents to somebody who leaves go back, and theirs don't arrive. */
    closeFor(person: Account): void {
      // The lists are kept by sender, so everybody's are searched for presents addressed to this
      // person.
      for (const transfer of [...ofEach.values()].flat()) {
        const isOpen = transfer.state === 'underway' || transfer.state === 'reviewed'
        if (!isOpen || (transfer.from !== person && transfer.to !== person)) continue
        transfer.state = 'cancelled'
        bag.giveBack(transfer.taken)
      }
    },
    /** Takes back what has not arrived yet. */
    withdraw(from: Account, id: number, state: 'underway' | 'reviewed'): void {
      // The caller names the state it expects. If that has changed, own refuses before anything is
      // given back.
      const transfer = own(from, id, state)
      transfer.state = 'cancelled'
      bag.giveBack(transfer.taken)
    },
  }
}

export type Transfers = ReturnType<typeof createTransfers>
