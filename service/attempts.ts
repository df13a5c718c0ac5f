import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { DAY } from '../src/domain/dates'
import type { Env } from './world/env'
import type { Account } from './world/people/accounts'
import type { Receipt } from './world/receipts'

/** What came of an attempt. Of what was asked, a hash is enough to know it again. */
interface Outcome {
  asked: string
  answer: string
  at: number
  /** What it has ordered, or begun to pay. */
  receipt?: Receipt
}

/** Those who log in or have just left have no account to keep anything for. */
type Owner = Account | 'passing'

/** Far more than one person does before they hear of the first, and many people log in. */
const most = { own: { count: 100, letters: 500_000 }, passing: { count: 5000, letters: 5_000_000 } }

/** Of all owners together. */
const MOST_LETTERS = 50_000_000

export const hashOf = (address: string, body: Uint8Array): string =>
  bytesToHex(sha256.create().update(utf8ToBytes(address)).update(body).digest())

/** The outcomes of attempts, kept for a day: a repeated one gets the same answer and changes nothing. */
export function createAttempts({ now }: Pick<Env, 'now'>) {
  /** Whoever did something last comes last. Of what was asked after `since`, nothing has been forgotten. */
  const owners = new Map<Owner, { outcomes: Map<string, Outcome>; letters: number; since: number }>()
  /** The letters of all, and the same `since` for those of whom nothing is left. */
  let held = 0
  let droppedSince = -Infinity

  function tidy(owner: Owner): void {
    const own = owners.get(owner)
    const { count, letters } = owner === 'passing' ? most.passing : most.own
    for (const [key, { answer, at }] of own?.outcomes ?? []) {
      const isTooMuch = own!.outcomes.size > count || (own!.letters > letters && own!.outcomes.size > 1)
      if (at > now() - DAY && !isTooMuch) break
      own!.outcomes.delete(key)
      own!.letters -= answer.length
      held -= answer.length
      own!.since = at
    }
    if (!own?.outcomes.size) owners.delete(owner)
  }

  /** Of people there is no end: whoever did nothing for the longest time makes room. */
  function makeRoom(): void {
    for (const [owner, { outcomes, letters }] of owners) {
      if (held <= MOST_LETTERS) return
      for (const { at } of outcomes.values()) droppedSince = Math.max(droppedSince, at)
      held -= letters
      owners.delete(owner)
    }
  }

  return {
    find: (owner: Owner, key: string): Outcome | undefined => owners.get(owner)?.outcomes.get(key),
    /** Whether something that was first asked then may have an outcome that nobody knows any more. */
    mayBeForgotten: (owner: Owner, askedAt: number): boolean =>
      askedAt <= Math.max(now() - DAY, droppedSince, owners.get(owner)?.since ?? -Infinity),

    keep(owner: Owner, key: string, { asked, answer, receipt }: Omit<Outcome, 'at'>): void {
      const own = owners.get(owner) ?? { outcomes: new Map<string, Outcome>(), letters: 0, since: -Infinity }
      own.outcomes.set(key, { asked, answer, receipt, at: now() })
      own.letters += answer.length
      held += answer.length
      owners.delete(owner)
      owners.set(owner, own)
      tidy(owner)
      const [idle] = owners.keys()
      tidy(idle)
      makeRoom()
    },

    /** Nothing is left of somebody who goes, nor of how they came in. */
    forget(person: Account): void {
      const isAbout = new RegExp(`"user_id":${person.id}\\b`)
      held -= owners.get(person)?.letters ?? 0
      owners.delete(person)
      const passing = owners.get('passing')
      for (const [key, { answer }] of passing?.outcomes ?? [])
        if (isAbout.test(answer)) {
          passing!.outcomes.delete(key)
          passing!.letters -= answer.length
          held -= answer.length
        }
    },
  }
}
