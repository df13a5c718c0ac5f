import { isWithin, type Span } from '../../src/domain/dates'
import type { QuizResult } from './campaigns/quiz/index'
import type { Advancement, PaidAdvancement } from './draws/advancements'
import type { Gathered } from './draws/collections'
import type { Draw } from './draws/draws'
import type { Shipment } from './draws/shipments'
import type { Synthesis } from './draws/synthesizer'
import type { Transfer } from './draws/transfers'
import type { Env } from './env'
import type { Account } from './people/accounts'

/** Anything that was bought and stays bought: draws at once, goods when they can't be given back any more. */
export interface Purchase {
  /** What it is worth after coupons, in cents. */
  cents: number
  of: 'draws' | 'goods'
  /** The way to play that draws are for. */
  play?: number
}

/** What people do, and what is kept of it. Add the kinds that you need. */
export interface Deeds {
  login: null
  checkIn: null
  draw: Draw
  purchase: Purchase
  shipment: Shipment
  present: Transfer
  advancement: Advancement
  paidAdvancement: PaidAdvancement
  synthesis: Synthesis
  /** A collection that is complete. */
  collection: Gathered
  /** Who came by this person's invitation. */
  invitation: Account
  /** Which reward was claimed: a campaign's own name for it. */
  claim: string
  quiz: QuizResult
  /** A new name. */
  rename: null
  /** The page that was shared. */
  share: string
}

export interface Deed<K extends keyof Deeds> {
  at: number
  person: Account
  what: Deeds[K]
}

/** Whose deeds, and when. */
export interface Period extends Span {
  by?: Account
}

/** What people did, in order. Tasks, rankings, turnover and a merchant's figures are worked out from it. */
export function createJournal({ now }: Env) {
  const deeds: { [K in keyof Deeds]?: Deed<K>[] } = {}
  const listeners = new Set<(person: Account, kind: keyof Deeds) => void>()
  const all = <K extends keyof Deeds>(kind: K): Deed<K>[] => (deeds[kind] ??= [] as (typeof deeds)[K]) as Deed<K>[]

  return {
    note<K extends keyof Deeds>(person: Account, kind: K, what: Deeds[K]): void {
      all(kind).push({ at: now(), person, what })
      for (const tell of listeners) tell(person, kind)
    },
    /** Hears of everybody who has just done something. */
    onDeed: (listener: (person: Account, kind: keyof Deeds) => void) => void listeners.add(listener),

    /** All deeds of a kind, or those of one person or time; the first comes first. */
    read: <K extends keyof Deeds>(kind: K, { by, ...span }: Period = {}): Deed<K>[] =>
      all(kind).filter(({ at, person }) => (!by || by === person) && isWithin(at, span)),
  }
}

export type Journal = ReturnType<typeof createJournal>
