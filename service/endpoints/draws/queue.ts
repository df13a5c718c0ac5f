import { answer, type Handlers } from '../../handler'
import type { Ticket } from '../../world/draws/turns'
import { boxIn } from './boxes'

const NONE = -1
const TURN = 1
const WAITING = 2

const secondsLeft = (until: number, now: number) => Math.max(0, Math.ceil((until - now) / 1000))

const place = (ticket: Ticket, queue: Ticket[], now: number) => {
  const ahead = queue.indexOf(ticket)
  return {
    queue_id: ticket.id,
    queue_status: ahead ? WAITING : TURN,
    queue_num: ahead,
    time: ahead ? -1 : secondsLeft(ticket.until, now),
  }
}

export const queue = {
  queue_status(call) {
    const { turns } = call.world.lottery
    const line = turns.queueOf(boxIn(call))
    const ticket = line.find(({ person }) => person === call.me())
    if (!ticket)
      return answer({ queue_id: NONE, queue_status: NONE, time: -1, queue_num: line.length, is_add: 0, join_id_restart: NONE })
    const is_add = turns.wasExtended(ticket) ? 1 : 0
    return answer({ ...place(ticket, line, call.world.now()), is_add, join_id_restart: ticket.id })
  },

  join_queue(call) {
    const { turns } = call.world.lottery
    const box = boxIn(call)
    const other = turns.ticketOf(call.me())
    if (other && other.box !== box)
      return answer({ user_is_exist_temp: 1, series_name: other.box.series.name, box_id: other.box.id })
    const ticket = turns.join(box, call.me())
    return answer({ user_is_exist_temp: 0, ...place(ticket, turns.queueOf(box), call.world.now()) })
  },
  out_queue({ world, me }) {
    world.lottery.turns.leave(me())
    return answer({ msg: '已退出队列' })
  },
  out_original_queue({ world, me }) {
    world.lottery.turns.leave(me())
    return answer({ msg: '已退出原队列' })
  },

  start_lock_box(call) {
    call.world.lottery.turns.startLock(boxIn(call), call.me())
    return answer({ msg: '锁箱成功' })
  },
  stop_lock_box(call) {
    call.world.lottery.turns.stopLock(boxIn(call), call.me())
    return answer({ msg: '已解锁' })
  },
} satisfies Handlers<'blind_box'>
