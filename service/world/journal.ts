import type { Span } from '../../src/domain/dates'
import type { QuizResult } from './campaigns/quiz/index'
import type { Advancement, PaidAdvancement } from './draws/advancements'
import type { Gathered } from './draws/collections'
import type { Draw } from './draws/draws'
import type { Shipment } from './draws/shipments'
import type { Synthesis } from './draws/synthesizer'
import type { Transfer } from './draws/transfers'
import type { Env } from './env'
import type { Account } from './people/accounts'
import { createTimeline, type Timeline } from './timeline'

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

type Timelines = { [K in keyof Deeds]?: Timeline<Deed<K>> }

/** What people did, in order. Tasks, rankings, turnover and a merchant's figures are worked out from it. */
export function createJournal({ now }: Env) {
  const ofAll: Timelines = {}
  const ofEach = new Map<Account, Timelines>()
  const listeners = new Set<(person: Account, kind: keyof Deeds, what: Deeds[keyof Deeds]) => void>()

  const within = <K extends keyof Deeds>(deeds: Timelines, kind: K): Timeline<Deed<K>> =>
    (deeds[kind] ??= createTimeline<Deed<K>>() as (typeof deeds)[K]) as Timeline<Deed<K>>
  function deedsOf(person: Account): Timelines {
    const own = ofEach.get(person) ?? {}
    ofEach.set(person, own)
    return own
  }

  return {
    /** `at` is when it was done, where that is only known afterwards. */
    note<K extends keyof Deeds>(person: Account, kind: K, what: Deeds[K], at = now()): void {
      const deed = { at, person, what }
      for (const deeds of [ofAll, deedsOf(person)]) within(deeds, kind).add(deed)
      for (const tell of listeners) tell(person, kind, what)
    },
    /** Hears of everybody who has just done something. */
    onDeed: (listener: (person: Account, kind: keyof Deeds, what: Deeds[keyof Deeds]) => void) => void listeners.add(listener),

    /** All deeds of a kind, or those of one person or time; the first comes first. */
    read: <K extends keyof Deeds>(kind: K, { by, ...span }: Period = {}): Deed<K>[] =>
      within(by ? deedsOf(by) : ofAll, kind).read(span),
    /** The latest first, for whoever needs only a few. */
    latest: <K extends keyof Deeds>(kind: K, since?: number): Generator<Deed<K>> => within(ofAll, kind).latest(since),
  }
}

export type Journal = ReturnType<typeof createJournal>
