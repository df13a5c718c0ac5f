import { DAY } from '../../../src/domain/dates'
import type { Env } from '../env'
import { refuse } from '../refusal'
import type { HeldCoupon } from '../sales/coupons'
import { newNumber } from '../secrets'
import type { Account } from './accounts'

/** The parts of the notice centre, as the app numbers them. */
export const boards = { activity: 1, system: 2, official: 3 } as const
type Board = (typeof boards)[keyof typeof boards]

/** What a message leads to, as the app numbers it. */
export const leads = {
  article: 2,
  series: 3,
  endingCoupons: 4,
  page: 5,
  turnover: 6,
  endedCoupons: 7,
  orders: 8,
  partnerOrders: 9,
  points: 12,
  beans: 13,
  rollRoom: 14,
  cards: 15,
} as const
export type Lead = (typeof leads)[keyof typeof leads]

export interface Letter {
  board: Board
  text: string
  lead: Lead
  /** A page of the app. */
  link?: string
  /** The article or the series. */
  about?: number
  playId?: number
  coupons?: HeldCoupon[]
}

export interface Message extends Letter {
  id: number
  at: number
  isRead: boolean
}

interface Notice {
  id: number
  title: string
  at?: number
}

const FRESH = 7 * DAY

/** What the shop tells each of its people. Everybody also finds the notices of the board. */
export function createMessages({ now }: Env, notices: readonly Notice[]) {
  const inboxes = new Map<Account, Message[]>()

  const inboxOf = (person: Account): Message[] => {
    let inbox = inboxes.get(person)
    if (!inbox) {
      inbox = notices.map(({ id, title, at = 0 }) => ({
        id: newNumber(),
        at,
        isRead: now() - at > FRESH,
        text: title,
        board: boards.official,
        lead: leads.article,
        about: id,
      }))
      inboxes.set(person, inbox)
    }
    return inbox
  }
  const own = (person: Account, id: number): Message =>
    inboxOf(person).find((message) => message.id === id) ?? refuse('消息不存在')

  return {
    own,
    send: (person: Account, letter: Letter): void =>
      void inboxOf(person).push({ ...letter, id: newNumber(), at: now(), isRead: false }),

    /** The same for what is told again and again: the last letter that leads there says this now, and is new once more. */
    renew(person: Account, letter: Letter): void {
      const { board, lead, link } = letter
      const known = inboxOf(person).find((old) => old.board === board && old.lead === lead && old.link === link)
      if (known) Object.assign(known, letter, { at: now(), isRead: false })
      else this.send(person, letter)
    },

    /** The latest first. */
    of: (person: Account, board: number): Message[] =>
      inboxOf(person)
        .filter((message) => message.board === board)
        .sort((one, other) => other.at - one.at),
    /** Where something waits to be read. */
    unread: (person: Account): Board[] => [
      ...new Set(
        inboxOf(person)
          .filter(({ isRead }) => !isRead)
          .map(({ board }) => board),
      ),
    ],
    read: (person: Account, id: number): void => void (own(person, id).isRead = true),
    readAll(person: Account): void {
      for (const message of inboxOf(person)) message.isRead = true
    },
    forget: (person: Account): void => void inboxes.delete(person),
  }
}
