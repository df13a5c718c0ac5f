import type { Span } from '../../src/domain/dates'
import type { Env } from './env'
import { addTo } from './grouped'
import type { Account } from './people/accounts'
import { refuse } from './refusal'
import { createTimeline, createTimelines } from './timeline'

/** What a person has: whole points, everything else in hundredths. */
export interface Purse {
  points: number
  /** 岚豆 */
  beans: number
  cash: number
  /** Vexo币 */
  coins: number
  /** Makes the level; nobody spends it. */
  experience: number
}
export type PurseName = keyof Purse

const purseNames: Record<PurseName, string> = { points: '积分', beans: '岚豆', cash: '余额', coins: 'Vexo币', experience: '经验' }
const names = Object.keys(purseNames) as PurseName[]

export const emptyPurse = (): Purse => ({ points: 0, beans: 0, cash: 0, coins: 0, experience: 0 })

const FIRST_ID = 300_001

/** What the shop gives without being paid: at large, on a ring, for a place on a board, for friends, or for a loss. */
const gifts = ['reward', 'ring', 'ranking', 'invitation', 'rebate', 'compensation'] as const
export type GiftKind = (typeof gifts)[number]

/** What comes in by one of these is told to its owner in a letter (`news/letters.ts`); of all others the page tells that brings them. */
const letters = ['refund', 'bonus'] as const

/** What a movement was for. Add the kinds that you need. */
export type EntryKind =
  | GiftKind
  | (typeof letters)[number]
  | ('opening' | 'advancement' | 'purchase' | 'postage' | 'throne' | 'prop' | 'trade' | 'conversion')

export const isGift = ({ kind }: { kind: EntryKind }): boolean => (gifts as readonly EntryKind[]).includes(kind)

/** Whether its owner gets a letter about a movement. */
export const hasLetter = ({ kind, amount, isTold }: Entry): boolean =>
  amount > 0 && !isTold && (letters as readonly EntryKind[]).includes(kind)

interface Reason {
  kind: EntryKind
  /** What it was for, as its owner reads it. */
  title: string
  /** Who else had to do with it. The title ends with their name. */
  with?: Account
  /** The number of the order, claim or trade that it belongs to. */
  order?: string
  /** The number of the refund. */
  refund?: string
  /** Its owner hears of it together with what else happened. */
  isTold?: boolean
  /** The draw that it belongs to. */
  draw?: { seriesId: number; playId: number; boxId: number }
}

/** What comes into a person's purses and, with a minus, what goes out of them: `{ person, points: -200, cash: 50, … }`. */
export type Movement = { person: Account } & Reason & Partial<Purse>

export interface Entry extends Reason {
  id: number
  at: number
  person: Account
  purse: PurseName
  amount: number
  /** What was in the purse afterwards. */
  after: number
}

/**
 * The books of all purses. Nothing else changes what somebody has.
 *
 * An amount that an unpaid order sets aside is moved out when the order is made, under the number of that order;
 * `giveBack(number)` returns it if the order comes to nothing.
 */
export function createBooks({ now }: Env) {
  const given = createTimeline<Entry>()
  /** What each purse has seen, person by person. */
  const pages = Object.fromEntries(names.map((name) => [name, createTimelines<Account, Entry>()])) as Record<
    PurseName,
    ReturnType<typeof createTimelines<Account, Entry>>
  >
  let lastId = FIRST_ID - 1
  const byOrder = new Map<string, Entry[]>()
  const listeners = new Set<(entry: Entry) => void>()
  /** Nobody keeps books for them any more. */
  const gone = new WeakSet<Account>()

  const of = (person: Account, purse: PurseName, span?: Span): Entry[] => pages[purse].of(person).read(span).reverse()

  function write(entry: Entry): void {
    const { id, person, purse, order, kind } = entry
    lastId = id
    if (isGift(entry) || kind === 'throne') given.add(entry)
    const page = pages[purse].of(person)
    // What comes to light late has been in the purse all along.
    for (const later of page.latest(entry.at + 1)) {
      entry.after -= later.amount
      later.after += entry.amount
    }
    page.add(entry)
    if (order) addTo(byOrder, order, entry)
  }

  /** Moves everything, or refuses and moves nothing: no purse ever holds less than nothing. */
  function move(...movements: Movement[]): void {
    const planned: Entry[] = []
    const left = new Map<Account, Purse>()
    for (const { person, kind, title, with: other, order, refund, isTold, draw, ...amounts } of movements) {
      if (gone.has(person)) continue
      const purse = left.get(person) ?? { ...person.purse }
      left.set(person, purse)
      for (const name of names) {
        const amount = amounts[name] ?? 0
        if (!amount) continue
        if (!Number.isSafeInteger(amount)) throw new Error(`${amount} ${name} can't be booked`)
        purse[name] += amount
        if (purse[name] < 0) refuse(`${purseNames[name]}不足`)
        const id = lastId + planned.length + 1
        const [at, after] = [now(), purse[name]]
        planned.push({ id, at, person, purse: name, amount, after, kind, title, with: other, order, refund, isTold, draw })
      }
    }
    for (const entry of planned) write(entry)
    for (const [person, purse] of left) Object.assign(person.purse, purse)
    for (const entry of planned) for (const tell of listeners) tell(entry)
  }

  return {
    move,
    /** Hears of everything that has moved. */
    onEntry: (listener: (entry: Entry) => void) => void listeners.add(listener),

    /** Everything that an order has moved goes back. Asked again, it does nothing. */
    giveBack(order: string, title = '订单取消退回', isTold = false): void {
      const returns = new Map<string, Movement>()
      for (const { person, purse, amount, draw } of byOrder.get(order) ?? []) {
        const key = `${person.id}/${purse}`
        const back = returns.get(key) ?? { person, kind: 'refund', title, order, refund: `TK${order}`, isTold, draw }
        back[purse] = (back[purse] ?? 0) - amount
        returns.set(key, back)
      }
      move(...returns.values())
    },

    /** What moved a purse in a time, the latest first. */
    of,

    /** What people had from the shop without paying for it: its gifts, and the points of thrones. */
    given: given.read,

    own: (person: Account, purse: PurseName, id: number): Entry =>
      of(person, purse).find((entry) => entry.id === id) ?? refuse('记录不存在'),

    /** Closes all books of somebody who leaves. */
    forget(person: Account): void {
      for (const { order = '' } of names.flatMap((purse) => of(person, purse)))
        byOrder.set(
          order,
          (byOrder.get(order) ?? []).filter((entry) => entry.person !== person),
        )
      given.remove((entry) => entry.person === person)
      for (const name of names) pages[name].forget(person)
      gone.add(person)
    },

    /** Lets somebody begin with these amounts, whatever they had before. */
    open(person: Account, amounts: Partial<Purse>): void {
      const difference = names.flatMap((name) => {
        const wanted = amounts[name]
        return wanted === undefined ? [] : [[name, wanted - person.purse[name]]]
      })
      move({ person, kind: 'opening', title: '期初余额', ...Object.fromEntries(difference) })
    },
  }
}

export type Books = ReturnType<typeof createBooks>
