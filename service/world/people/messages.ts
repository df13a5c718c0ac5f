import { DAY } from '../../../src/domain/dates'
import type { Env } from '../env'
import { refuse } from '../refusal'
import type { HeldCoupon } from '../sales/coupons'
import { newNumber } from '../secrets'
import { createTimeline, type Timeline } from '../timeline'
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
  /** Tells the page whenever the letter is read, where it says what changes. */
  linkNow?: () => string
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

interface Inbox {
  all: Map<number, Message>
  boards: Map<number, { messages: Timeline<Message>; unread: Set<Message> }>
}

/** What the shop tells each of its people. Everybody also finds the notices of the board. */
export function createMessages({ now }: Env, notices: readonly Notice[]) {
  const inboxes = new Map<Account, Inbox>()

  function boardOf({ boards }: Inbox, board: number) {
    const own = boards.get(board) ?? { messages: createTimeline<Message>(), unread: new Set<Message>() }
    boards.set(board, own)
    return own
  }

  function put(inbox: Inbox, message: Message): void {
    inbox.all.set(message.id, message)
    const { messages, unread } = boardOf(inbox, message.board)
    messages.add(message)
    if (!message.isRead) unread.add(message)
  }

  function inboxOf(person: Account): Inbox {
    const known = inboxes.get(person)
    if (known) return known
    const inbox: Inbox = { all: new Map(), boards: new Map() }
    inboxes.set(person, inbox)
    for (const { id, title: text, at = 0 } of notices)
      put(inbox, {
        id: newNumber(),
        at,
        isRead: now() - at > FRESH,
        text,
        board: boards.official,
        lead: leads.article,
        about: id,
      })
    return inbox
  }

  const own = (person: Account, id: number): Message => inboxOf(person).all.get(id) ?? refuse('消息不存在')

  function read(person: Account, message: Message): void {
    message.isRead = true
    boardOf(inboxOf(person), message.board).unread.delete(message)
  }

  return {
    own,
    send: (person: Account, letter: Letter): void =>
      put(inboxOf(person), { ...letter, id: newNumber(), at: now(), isRead: false }),

    /** The same for what is told again and again: the last letter that leads there says this now, and is new once more. */
    renew(person: Account, letter: Letter): void {
      const { board, lead, link } = letter
      const inbox = inboxOf(person)
      const { messages } = boardOf(inbox, board)
      const known = messages.read().find((old) => old.lead === lead && old.link === link)
      if (!known) return this.send(person, letter)
      messages.remove((one) => one === known)
      put(inbox, Object.assign(known, letter, { at: now(), isRead: false }))
    },

    /** What a letter says doesn't hold any more. It says this instead, which is no news, or has nothing left to say and goes. */
    correct(person: Account, message: Message, says?: Pick<Letter, 'text' | 'coupons'>): void {
      if (says) return void Object.assign(message, says)
      read(person, message)
      const inbox = inboxOf(person)
      inbox.all.delete(message.id)
      boardOf(inbox, message.board).messages.remove((one) => one === message)
    },

    /** The latest first. */
    of: (person: Account, board: number): Message[] => boardOf(inboxOf(person), board).messages.read().reverse(),
    /** Where something waits to be read. */
    unread: (person: Account): Board[] => Object.values(boards).filter((board) => boardOf(inboxOf(person), board).unread.size),
    read: (person: Account, id: number): void => read(person, own(person, id)),
    readAll(person: Account): void {
      for (const { unread } of inboxOf(person).boards.values()) for (const message of unread) read(person, message)
    },
    forget: (person: Account): void => void inboxes.delete(person),
  }
}
