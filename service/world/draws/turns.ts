import { MINUTE, SECOND } from '../../../src/domain/dates'
import type { Agenda, Appointment } from '../agenda'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import type { Box, Boxes } from './boxes'
import type { Draws } from './draws'

/** A queue starts when so much of a box is left. */
const LAST_PART = 0.35
const TURN = 90 * SECOND
/** What was ordered in a turn can be paid until so long after it. */
const LAST_CALL = MINUTE
/** Before the queue opens to everyone, the box rests, and then those who drew much come first. */
const REST = 10 * SECOND
const HEAD_START = 60 * SECOND
const RECENTLY = 30 * MINUTE

const LOCK = 60 * SECOND
const IN_A_ROW = 0.1
const LATELY = 0.15

/** Seconds that draws add to a turn or a lock. */
const extra = (count: number) => (count >= 5 ? 30 : count >= 3 ? 20 : 0) * SECOND

/** Somebody has a box to themselves: it is their turn, or they have locked it. */
export interface Stay {
  person: Account
  box: Box
  /** When it is over, or was; 0 while waiting for it. */
  until: number
  /** So many can still be drawn in it. */
  room: number
  /** The numbers of orders that were made in it and may still be paid. */
  orders: Set<string>
  /** Draws made it longer, and its owner has not been told yet. */
  longer: boolean
  end?: Appointment
}

/** A place in a queue. */
export interface Ticket extends Stay {
  id: number
}

interface Parts {
  agenda: Agenda
  boxes: Boxes
  draws: Draws
  people: People
}

/** Near the end of a box people draw in turn, and whoever drew much may have a box alone for a while. */
export function createTurns({ now }: Env, { agenda, boxes, draws, people }: Parts) {
  /** The first has the turn, once it has begun. */
  const queues = new Map<Box, Ticket[]>()
  const openedAt = new Map<Box, number>()
  const locks = new Map<Box, Stay>()
  const hadLock = new Map<Box, Set<number>>()
  /** Over, but for orders that may still be paid. Nobody else has the box to themselves before that is settled. */
  const unsettled = new Map<Box, Stay>()
  let tickets = 0
  const listeners = new Set<(box: Box) => void>()
  const callers = new Set<(turn: Ticket) => void>()
  const tell = (box: Box) => listeners.forEach((listener) => listener(box))

  function isQueued(box: Box): boolean {
    const { series, remain, size } = box
    return series.queue && remain > 0 && remain <= size * LAST_PART && boxes.has(box)
  }
  const queueOf = (box: Box): Ticket[] => (isQueued(box) ? (queues.get(box) ?? []) : [])
  const ticketOf = (person: Account): Ticket | undefined =>
    [...queues.keys()].flatMap(queueOf).find((ticket) => ticket.person === person)

  /** Who has a box to themselves now. */
  const stayAt = (box: Box): Stay | undefined => locks.get(box) ?? queueOf(box).find(({ until }) => until)

  /** Near the end of a box everybody can draw so many in their turn. */
  const roomOfTurn = (box: Box): number => (isQueued(box) && box.series.turnDraws) || Infinity

  const drawnBy = (box: Box, person: Account, since = 0) =>
    draws.ofBox(box).reduce((sum, draw) => sum + (draw.person === person && draw.at >= since ? draw.count : 0), 0)

  function keepUntil(stay: Stay, until: number): void {
    stay.end?.cancel()
    stay.until = until
    stay.end = agenda.at(until, () => finish(stay))
  }

  /** The first in the queue of a box has their turn as soon as nobody else has the box. */
  function call(box: Box): Ticket | undefined {
    const [next] = queueOf(box)
    if (!next || next.until || locks.has(box) || unsettled.has(box)) return undefined
    keepUntil(next, now() + TURN)
    return next
  }
  function passOn(box: Box): void {
    const turn = call(box)
    if (turn) for (const hear of callers) hear(turn)
    tell(box)
  }

  function settle(stay: Stay): void {
    if (unsettled.get(stay.box) !== stay) return
    stay.end?.cancel()
    unsettled.delete(stay.box)
    passOn(stay.box)
  }
  function finish(stay: Stay): void {
    const { box, until, orders } = stay
    stay.end?.cancel()
    if (locks.get(box) === stay) locks.delete(box)
    else
      queues.set(
        box,
        queueOf(box).filter((ticket) => ticket !== stay),
      )
    if (until) stay.until = now()
    if (orders.size) {
      unsettled.set(box, stay)
      stay.end = agenda.at(now() + LAST_CALL, () => settle(stay))
    }
    passOn(box)
  }

  const newStay = (box: Box, person: Account, room = Infinity): Stay => ({
    person,
    box,
    until: 0,
    room,
    orders: new Set(),
    longer: false,
  })
  function add(box: Box, person: Account): Ticket {
    const ticket = { ...newStay(box, person, roomOfTurn(box)), id: ++tickets }
    queues.set(box, [...queueOf(box), ticket])
    return ticket
  }

  /** The queue opens: whoever drew most stands in it already, if they are still around. */
  function open(box: Box): void {
    openedAt.set(box, now())
    const all = new Set(draws.ofBox(box).map(({ person }) => person))
    const [first] = [...all].sort((one, other) => drawnBy(box, other) - drawnBy(box, one))
    if (!first || !drawnBy(box, first, now() - RECENTLY) || ticketOf(first)) return
    add(box, first)
    passOn(box)
  }
  /** Nobody needs it any more: the box is empty, or full again. */
  function close(box: Box): void {
    for (const ticket of queues.get(box) ?? []) {
      ticket.end?.cancel()
      ticket.until &&= now()
    }
    openedAt.delete(box)
    queues.delete(box)
  }
  /** Opens or closes the queue of a box when what lies in it has changed. Tells whether it has just opened. */
  function review(box: Box): boolean {
    const isNeeded = isQueued(box)
    if (isNeeded === openedAt.has(box)) return false
    if (isNeeded) open(box)
    else close(box)
    return isNeeded
  }

  draws.onDraw(({ person, count }, box) => {
    if (review(box)) return
    const stay = stayAt(box)
    if (stay?.person !== person) return
    if (!stay.room) finish(stay)
    else if (extra(count)) {
      keepUntil(stay, stay.until + extra(count))
      stay.longer = true
    }
  })

  function mayLock(box: Box, person: Account): boolean {
    const { series, remain } = box
    if (!series.lock || series.endless || !remain || isQueued(box) || people.had(person, hadLock.get(box))) return false
    let row = 0
    for (const draw of [...draws.ofBox(box)].reverse()) {
      if (draw.count && draw.person !== person) break
      row += draw.count
    }
    return row >= box.size * IN_A_ROW || drawnBy(box, person, now() - RECENTLY) >= box.size * LATELY
  }

  return {
    isQueued,
    /** The most draws that can be made at once now, and the most that somebody is offered: what is left of their own turn. */
    roomAt: (box: Box): number => stayAt(box)?.room ?? roomOfTurn(box),
    roomFor: (person: Account | undefined, box: Box): number => {
      const stay = stayAt(box)
      return stay && stay.person === person ? stay.room : roomOfTurn(box)
    },
    queueOf,
    ticketOf,
    lockOf: (box: Box): Stay | undefined => locks.get(box),
    mayLock,
    /** Whether the next turn has to wait for orders of the last one. */
    isUnsettled: (box: Box): boolean => unsettled.has(box),
    review,
    /** Hears when a queue has moved, and when a lock comes or goes. */
    onChange: (listener: (box: Box) => void) => void listeners.add(listener),
    /** Hears of everybody whose turn begins while they may be elsewhere. */
    onTurn: (listener: (turn: Ticket) => void) => void callers.add(listener),

    /** Why somebody may not draw from this box now; empty when they may. */
    whyNot(person: Account, box: Box, count = 0): string {
      const stay = stayAt(box)
      if (stay?.person === person) return count > stay.room ? `每轮排队最多抽${box.series.turnDraws}发` : ''
      if (locks.has(box)) return '其他大佬正在锁箱中，等他结束您再操作'
      if (!isQueued(box)) return ''
      return queueOf(box).some((ticket) => ticket.person === person) ? '请耐心等待排队' : '请先加入队列'
    },

    /** The time alone with a box that somebody has now. */
    stayOf(person: Account, box: Box): Stay | undefined {
      const stay = stayAt(box)
      return stay?.person === person ? stay : undefined
    },
    /** Whether what was ordered in a turn can't be paid any more. */
    isOver: ({ until }: Stay): boolean => now() >= until + LAST_CALL,
    /** Something has become of an order that was made in it. */
    settle(stay: Stay, order: string): void {
      stay.orders.delete(order)
      if (!stay.orders.size) settle(stay)
    },

    /** Whether a turn was made longer since its owner has asked. */
    wasExtended(ticket: Ticket): boolean {
      const { longer } = ticket
      ticket.longer = false
      return longer
    },
    join(box: Box, person: Account): Ticket {
      if (!isQueued(box)) refuse('该箱目前暂不需要排队')
      const queue = queueOf(box)
      const known = queue.find((ticket) => ticket.person === person)
      if (known) return known
      // Nobody waits for a crowd that is one person, or nobody.
      people.check(person)
      if (queue.some((ticket) => people.isSame(ticket.person, person))) refuse('您已用其他账号排队')
      const open = now() - (openedAt.get(box) ?? 0)
      if (!queue.length && open < REST) refuse('锁箱中，请10秒后再来排队')
      if (!queue.length && open < HEAD_START && drawnBy(box, person) < box.series.headStart)
        refuse(`前60秒仅限本箱抽满${box.series.headStart}发的玩家排队，请稍后再来`)
      const ticket = add(box, person)
      call(box)
      tell(box)
      return ticket
    },
    /** Leaves the queue of this box, or whichever they stand in. */
    leave(person: Account, box?: Box): void {
      const ticket = ticketOf(person)
      finish(ticket && (!box || ticket.box === box) ? ticket : refuse('您不在队列中'))
    },

    /** Whoever leaves makes room for the next. */
    closeFor(person: Account): void {
      const own = [...[...queues.values()].flat(), ...locks.values(), ...unsettled.values()].filter(
        (stay) => stay.person === person,
      )
      for (const stay of own) {
        stay.orders.clear()
        if (unsettled.get(stay.box) === stay) settle(stay)
        else finish(stay)
      }
    },

    startLock(box: Box, person: Account): void {
      if (locks.has(box)) refuse('该箱正在锁箱中')
      if (!mayLock(box, person)) refuse('您暂不满足锁箱条件')
      if (unsettled.has(box)) refuse('上一位玩家正在付款，请稍后再试')
      const lock = newStay(box, person)
      locks.set(box, lock)
      keepUntil(lock, now() + LOCK)
      hadLock.set(box, (hadLock.get(box) ?? new Set()).add(person.id))
      tell(box)
    },
    stopLock(box: Box, person: Account): void {
      const lock = locks.get(box)
      if (lock?.person !== person) refuse('您没有锁定该箱')
      else finish(lock)
    },
  }
}

export type Turns = ReturnType<typeof createTurns>
