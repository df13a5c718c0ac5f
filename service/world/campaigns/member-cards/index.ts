import { codes } from '../../../../src/domain/api-response'
import { DAY, dayStart, localDate, localDateTime, MINUTE } from '../../../../src/domain/dates'
import { cardStates, type CardState } from '../../../../src/domain/people/member-card'
import type { Agenda } from '../../agenda'
import type { Books } from '../../books'
import type { Env } from '../../env'
import type { Journal } from '../../journal'
import type { createBank } from '../../money/bank'
import { isRemoved, type Account } from '../../people/accounts'
import { createBelongings } from '../../people/belongings'
import type { People } from '../../people/people'
import type { Receipts } from '../../receipts'
import { refuse } from '../../refusal'
import type { Rewards } from '../../rewards'
import { newNumber } from '../../secrets'
import { createKinds, newEntry, nextDraw, type CardDraw, type CardKind, type DrawEntry } from './kinds'

/** So long an order holds its card. */
const TIME_TO_PAY_CARD = 15 * MINUTE
/** So long the winners of a draw can buy; then the next one begins, and lasts a day. */
const TO_BUY = 3 * DAY
/** How likely somebody else takes part. */
const INTEREST = 0.8

export interface OwnedCard {
  id: number
  /** Read by people, and named by a claim. */
  code: string
  kind: CardKind
  person: Account
  /** From its activation on. */
  from?: number
  to: number
  /** The days whose rewards were given. */
  given: Map<string, number>
}

/** 1 took part, 2 won, 3 has bought a card, 4 didn't win, 5 was given one. */
export type NewsType = 1 | 2 | 3 | 4 | 5

export interface CardNews {
  id: number
  person: Account
  kind: CardKind
  type: NewsType
  at: number
  seen: boolean
}

interface CardOrder {
  no: string
  at: number
  person: Account
  kind: CardKind
  /** Which has made it possible. */
  draw?: CardDraw
  /** What came of it. */
  card?: OwnedCard
  state: 'open' | 'paid' | 'closed'
}

interface Parts {
  agenda: Agenda
  bank: ReturnType<typeof createBank>
  books: Books
  journal: Journal
  people: People
  receipts: Receipts
  rewards: Rewards
  /** Others who have taken part in draws already, and somebody who has a card. */
  crowd: readonly Account[]
  collector: Account
}

/** Cards that bring something every day, for as long as they are in force. */
export function createMemberCards(
  { now, random }: Env,
  { agenda, bank, books, journal, people, receipts, rewards, crowd, collector }: Parts,
) {
  const owned = createBelongings<OwnedCard>(people)
  const orders = createBelongings<CardOrder>(people)
  const news = createBelongings<CardNews>(people)
  let lastNews = 0
  const listeners = new Set<(winner: Account, kind: CardKind) => void>()
  const kinds = createKinds(now(), [collector, ...crowd])

  const kindOf = (id: number): CardKind => kinds.find((kind) => kind.id === id) ?? refuse('会员卡不存在')
  const tell = (person: Account, kind: CardKind, type: NewsType, at = now()) =>
    void news.add(person, { id: ++lastNews, person, kind, type, at, seen: false })

  function stateOf({ from, to }: OwnedCard): CardState {
    if (from === undefined) return cardStates.waiting
    if (now() < from) return cardStates.ahead
    return now() < to ? cardStates.inForce : cardStates.over
  }
  const of = (person: Account): OwnedCard[] => owned.ofAccount(person).reverse()

  /** Prices ask whether somebody holds a card. */
  const look = (person: Account) => void (person.holdsCard = of(person).some((card) => stateOf(card) === cardStates.inForce))

  /** When a card that is activated now begins: at once, or when another one of the same kind ends. */
  function beginOf({ person, kind }: OwnedCard): number {
    const others = of(person).filter((other) => other.kind === kind && other.from !== undefined)
    return Math.max(now(), ...others.map(({ to }) => to))
  }

  function give(person: Account, kind: CardKind, news: NewsType = 3): OwnedCard {
    const id = newNumber()
    const card: OwnedCard = { id, code: `HY${String(id).slice(-10)}`, kind, person, to: 0, given: new Map() }
    owned.add(person, card)
    tell(person, kind, news)
    return card
  }

  /** How somebody takes part in a card's draw, with whichever account. */
  const entryIn = ({ draw }: CardKind, person: Account): DrawEntry | undefined =>
    draw?.entries.find((entry) => people.isSame(entry.person, person))
  const hasWon = (person: Account, kind: CardKind): boolean =>
    Boolean(kind.draw?.won?.some((entry) => entry === entryIn(kind, person)))
  const ordered = (person: Account, kind: CardKind) =>
    orders.of(person).filter((order) => order.kind === kind && order.state !== 'closed')
  /** Those that went with their account are over, too. */
  const isOver = (card: OwnedCard): boolean => isRemoved(card.person) || stateOf(card) === cardStates.over
  /** What counts for the limit: one card for each win, and of those that everybody can buy the ones that aren't over. */
  const held = (person: Account, kind: CardKind): number =>
    ordered(person, kind).filter(({ card, draw }) => (kind.draw ? draw === kind.draw : !card || !isOver(card))).length

  function check(person: Account, kind: CardKind): void {
    const { draw, limit, left } = kind
    if (draw && !draw.won) refuse('该会员卡需抽奖购买，请等待开奖')
    if (draw && !hasWon(person, kind)) refuse('您未中奖，暂不能购买')
    if (limit && held(person, kind) >= limit) refuse(draw ? '您已购买过该会员卡' : `每人限购${limit}张`)
    if (!left) refuse('该会员卡已售罄')
  }

  function close(order: CardOrder): void {
    if (order.state !== 'open') return
    order.state = 'closed'
    const { at, kind } = order
    // Of an earlier month or draw nothing comes back.
    if (kind.left >= 0 && at >= kind.stockedAt) kind.left++
  }

  /** Gives the number that it is paid by. */
  function handReceipt(order: CardOrder): string {
    receipts.hand({ no: order.no, state: () => (order.state === 'open' ? 'unpaid' : order.state) })
    return order.no
  }

  function arrive(order: CardOrder): void {
    const { person, kind, no, state } = order
    if (state !== 'open') return bank.turnAway(no, person)
    order.state = 'paid'
    books.move({ person, kind: 'purchase', title: kind.name, order: no, experience: kind.price })
    journal.note(person, 'purchase', { cents: kind.price, of: 'goods' })
    order.card = give(person, kind)
  }

  const restock = (kind: CardKind): void => void Object.assign(kind, { left: kind.stock, stockedAt: now() })
  agenda.monthly(() => kinds.filter(({ draw }) => !draw).forEach(restock))

  function drawWinners(kind: CardKind): void {
    const draw = kind.draw!
    const left = draw.entries.filter(({ person }) => !isRemoved(person))
    const count = draw.winners < 0 ? left.length : Math.min(draw.winners, left.length)
    draw.won = Array.from({ length: count }, () => left.splice(Math.floor(random() * left.length), 1)[0])
    announce(kind)
    for (const { person } of draw.won) for (const tell of listeners) tell(person, kind)
    expect(kind)
  }
  function announce(kind: CardKind): void {
    const { at, entries, won = [] } = kind.draw!
    for (const entry of entries) tell(entry.person, kind, won.includes(entry) ? 2 : 4, at)
  }
  /** What comes next: the winners, or another draw. */
  function expect(kind: CardKind): void {
    const { at, won } = kind.draw!
    if (won) agenda.at(at + TO_BUY, () => beginDraw(kind))
    else agenda.at(at, () => drawWinners(kind))
  }
  function beginDraw(kind: CardKind): void {
    const joined = crowd.filter(() => random() < INTEREST)
    kind.draw = nextDraw(kind.draw!, now() + DAY, joined)
    restock(kind)
    expect(kind)
  }
  for (const kind of kinds.filter(({ draw }) => draw)) {
    if (kind.draw?.won) announce(kind)
    expect(kind)
  }

  /** The rewards of today. */
  function giveToday({ person, kind, given }: OwnedCard): void {
    given.set(localDate(now()), now())
    rewards.give(person, kind.awards, `${kind.name}每日权益`)
  }
  const isGiven = ({ given }: OwnedCard): boolean => given.has(localDate(now()))

  /** What comes by itself. */
  function send(person: Account): void {
    for (const card of of(person)) if (card.kind.isSent && stateOf(card) === cardStates.inForce && !isGiven(card)) giveToday(card)
  }

  const own = (person: Account, id: number): OwnedCard => of(person).find((card) => card.id === id) ?? refuse('会员卡不存在')

  give(collector, kinds[0], 5)

  return {
    kinds,
    kindOf,
    of,
    own,
    beginOf,
    stateOf,
    isGiven,
    entryIn,
    hasWon,
    /** Whether somebody has bought what they could, with whichever account: one card for each draw that they have won. */
    hasBought: (person: Account, kind: CardKind): boolean =>
      ordered(person, kind).some(({ draw, state }) => state === 'paid' && draw === kind.draw),
    /** Hears who may buy a card now. */
    onWon: (listener: Parameters<(typeof listeners)['add']>[0]) => void listeners.add(listener),
    /** What somebody was told about cards, the latest first. */
    newsFor: (person: Account): CardNews[] => news.ofAccount(person).reverse(),

    /** Somebody has read these. */
    markRead(read: readonly CardNews[]): void {
      for (const entry of read) entry.seen = true
    },

    /** Sets a card aside, and gives the number under which it is paid. Asked again, it is the same order. */
    order(person: Account, id: number): string {
      people.check(person)
      const kind = kindOf(id)
      const open = orders.ofAccount(person).find((order) => order.kind === kind && order.state === 'open')
      if (open) return handReceipt(open)
      check(person, kind)
      if (kind.left > 0) kind.left--
      const no = `HK${localDateTime(now()).replace(/\D/g, '').slice(2)}${newNumber()}`
      const order: CardOrder = { no, at: now(), person, kind, draw: kind.draw, state: 'open' }
      orders.add(person, order)
      agenda.at(now() + TIME_TO_PAY_CARD, () => close(order))
      bank.bill({
        number: no,
        subject: kind.name,
        cents: kind.price,
        person,
        check: () => void (order.state === 'closed' && refuse('订单已关闭，请重新购买')),
        onPaid: () => arrive(order),
      })
      return handReceipt(order)
    },

    /** Whatever somebody who leaves still pays goes back, and they take part in no draw any more: who comes back can join anew. */
    forget(person: Account): void {
      orders.ofAccount(person).forEach(close)
      for (const { draw } of kinds) if (draw && !draw.won) draw.entries = draw.entries.filter((entry) => entry.person !== person)
    },

    activate(person: Account, id: number): void {
      const card = own(person, id)
      if (stateOf(card) !== cardStates.waiting) refuse('该会员卡已激活')
      card.from = beginOf(card)
      // Whole days, today being the first.
      card.to = dayStart(card.from, card.kind.days)
      for (const at of [card.from, card.to]) agenda.at(at, () => look(person))
      look(person)
      // The day of the activation is the first of those that were paid for.
      send(person)
    },

    claim(person: Account, code: string): void {
      const card = of(person).find((one) => one.code === code) ?? refuse('会员卡不存在')
      if (stateOf(card) !== cardStates.inForce) refuse('会员卡不在有效期内')
      if (isGiven(card)) refuse('今日权益已全部领取')
      giveToday(card)
    },
    /** Whenever its owner opens the app. */
    send,

    join(person: Account, id: number): void {
      const kind = kindOf(id)
      const { draw } = kind
      if (!draw || draw.won) return refuse('抽奖已结束')
      people.check(person)
      if (!person.realName) refuse('请先完成实名认证', codes.realName)
      if (entryIn(kind, person)) refuse('您已参与本次抽奖')
      draw.entries.push(newEntry(person))
      tell(person, kind, 1)
    },
  }
}
