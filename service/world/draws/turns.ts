import { MINUTE, SECOND } from '../../../src/domain/dates'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import type { Box } from './boxes'
import type { Draws } from './draws'

/** A queue starts when so much of a box is left. */
const LAST_PART = 0.35
const TURN = 90 * SECOND
/** Before the queue opens to everyone, the box rests, and then those who drew much come first. */
const REST = 10 * SECOND
const HEAD_START = 60 * SECOND
const RECENTLY = 30 * MINUTE

const LOCK = 60 * SECOND
const IN_A_ROW = 0.1
const LATELY = 0.15

/** Seconds that draws add to a turn or a lock. */
const extra = (count: number) => (count >= 5 ? 30 : count >= 3 ? 20 : 0) * SECOND

export interface Ticket {
  id: number
  person: Account
  box: Box
  /** When the turn is over; 0 while waiting. */
  until: number
  /** The turn was made longer, and its owner has not been told yet. */
  longer: boolean
  /** Draws of this turn, some of which may be paid after it. */
  drawn: number
}

interface Lock {
  person: Account
  until: number
}

/** Near the end of a box people draw in turn, and whoever drew much may have a box alone for a while. */
export function createTurns({ now }: Env, draws: Draws, people: People) {
  const queues = new Map<Box, Ticket[]>()
  const startedAt = new Map<Box, number>()
  const locks = new Map<Box, Lock>()
  const hadLock = new Map<Box, Set<Account>>()
  let tickets = 0
  const listeners = new Set<(box: Box) => void>()
  const tell = (box: Box) => listeners.forEach((listener) => listener(box))

  const isQueued = ({ series, remain, size }: Box) => series.queue && remain > 0 && remain <= size * LAST_PART

  const add = (box: Box, person: Account): Ticket => {
    const ticket = { id: ++tickets, person, box, until: 0, longer: false, drawn: 0 }
    queues.set(box, [...(queues.get(box) ?? []), ticket])
    return ticket
  }

  /** Whose turn it is by now: turns that are over pass on to the next. */
  function queueOf(box: Box): Ticket[] {
    if (!isQueued(box)) return []
    const queue = queues.get(box) ?? []
    let begins = now()
    for (let turn = queue[0]; turn; turn = queue[0]) {
      turn.until ||= begins + TURN
      if (turn.until > now()) break
      begins = turn.until
      queue.shift()
      tell(box)
    }
    return queue
  }

  const ticketOf = (person: Account): Ticket | undefined =>
    [...queues.keys()].flatMap(queueOf).find((ticket) => ticket.person === person)

  const drawnBy = (box: Box, person: Account, since = 0) =>
    draws.ofBox(box).reduce((sum, draw) => sum + (draw.person === person && draw.at >= since ? draw.count : 0), 0)

  function lockOf(box: Box): Lock | undefined {
    const lock = locks.get(box)
    return lock && lock.until > now() ? lock : undefined
  }

  function mayLock(box: Box, person: Account): boolean {
    if (!box.series.lock || !box.remain || hadLock.get(box)?.has(person)) return false
    let row = 0
    for (const draw of [...draws.ofBox(box)].reverse()) {
      if (draw.count && draw.person !== person) break
      row += draw.count
    }
    return row >= box.size * IN_A_ROW || drawnBy(box, person, now() - RECENTLY) >= box.size * LATELY
  }

  /** The queue opens: whoever drew most stands in it already, if they are still around. */
  function open(box: Box): void {
    startedAt.set(box, now())
    const people = new Set(draws.ofBox(box).map(({ person }) => person))
    const [first] = [...people].sort((one, other) => drawnBy(box, other) - drawnBy(box, one))
    if (first && drawnBy(box, first, now() - RECENTLY)) add(box, first)
  }

  /** The turn in which somebody draws from a box now. */
  function turnOf(person: Account, box: Box): Ticket | undefined {
    const [turn] = queueOf(box)
    return turn?.person === person ? turn : undefined
  }

  draws.onDraw(({ person, count }, box) => {
    if (isQueued(box) && !startedAt.has(box)) return open(box)
    const turn = turnOf(person, box)
    const { turnDraws } = box.series
    if (turn && turnDraws && turn.drawn >= turnDraws) turn.until = now()
    else if (turn && extra(count)) {
      turn.until += extra(count)
      turn.longer = true
    }
    const lock = lockOf(box)
    if (lock?.person === person) lock.until += extra(count)
  })

  const isTooMuch = ({ drawn, box: { series } }: Ticket, count: number) =>
    series.turnDraws > 0 && drawn + count > series.turnDraws

  return {
    turnOf,
    /** Whether a turn has no room for so many more. */
    isTooMuch,
    /** Hears when a turn has passed on, and when a lock comes or goes. */
    onChange: (listener: (box: Box) => void) => void listeners.add(listener),
    isQueued,
    queueOf,
    lockOf,
    mayLock,

    /** Why somebody may not draw from this box now; empty when they may. */
    whyNot(person: Account, box: Box, count = 0): string {
      const lock = lockOf(box)
      if (lock && lock.person !== person) return '其他大佬正在锁箱中，等他结束您再操作'
      if (!isQueued(box)) return ''
      const queue = queueOf(box)
      if (queue[0]?.person === person) return isTooMuch(queue[0], count) ? `每轮排队最多抽${box.series.turnDraws}发` : ''
      return queue.some((ticket) => ticket.person === person) ? '请耐心等待排队' : '请先加入队列'
    },
    /** Whether nobody but this person may draw from the box now. */
    isOwn: (person: Account, box: Box): boolean => lockOf(box)?.person === person || Boolean(turnOf(person, box)),

    ticketOf,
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
      if (queue.some((ticket) => people.isSame(ticket.person, person))) refuse('您已用其他账号排队')
      if (queue.length) people.check(person)
      const open = now() - (startedAt.get(box) ?? 0)
      if (!queue.length && open < REST) refuse('锁箱中，请10秒后再来排队')
      if (!queue.length && open < HEAD_START && drawnBy(box, person) < box.series.headStart)
        refuse(`前60秒仅限本箱抽满${box.series.headStart}发的玩家排队，请稍后再来`)
      const ticket = add(box, person)
      queueOf(box)
      return ticket
    },
    leave(person: Account): void {
      const ticket = ticketOf(person) ?? refuse('您不在队列中')
      const queue = queueOf(ticket.box)
      queues.set(
        ticket.box,
        queue.filter((other) => other !== ticket),
      )
      tell(ticket.box)
    },

    /** Whoever leaves makes room for the next. */
    forget(person: Account): void {
      for (const [box, queue] of queues)
        queues.set(
          box,
          queue.filter((ticket) => ticket.person !== person),
        )
      for (const [box, lock] of locks) if (lock.person === person) locks.delete(box)
    },

    startLock(box: Box, person: Account): void {
      if (lockOf(box)) refuse('该箱正在锁箱中')
      if (!mayLock(box, person)) refuse('您暂不满足锁箱条件')
      locks.set(box, { person, until: now() + LOCK })
      hadLock.set(box, (hadLock.get(box) ?? new Set()).add(person))
      tell(box)
    },
    stopLock(box: Box, person: Account): void {
      if (lockOf(box)?.person !== person) refuse('您没有锁定该箱')
      locks.delete(box)
      tell(box)
    },
  }
}

export type Turns = ReturnType<typeof createTurns>
