/*
 * Lets people line up for a box and tells the app where they stand. The lines are kept by the
 * world's turns; the handlers find box and person, pass them on and wrap the result. queue_status
 * and join_queue both describe a ticket through place, so the app reads the same fields from
 * either.
 */
import type { Value } from '../../../src/domain/answers'
import { standings, type JoinedQueue, type QueuePlace } from '../../../src/domain/draws/queue'
import { answer, type Call, type Handlers } from '../../handler'
import { secondsUntil } from '../../records/draws'
import { pagePlay } from '../../world/draws/series'
import type { Ticket } from '../../world/draws/turns'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'
import { boxIn, type InBox } from './boxes'
import { known } from './orders'

/**
 * queue_num counts the tickets ahead, so the first in line has 0. A ticket has until only while it
 * is its turn; before that, time is -1.
 */
const place = ({ now, lottery: { turns } }: World, ticket: Ticket): QueuePlace => ({
  series_name: ticket.box.series.name,
  play_id: pagePlay(ticket.box.series),
  queue_id: ticket.id,
  queue_status: ticket.until ? standings.turn : standings.waiting,
  queue_num: turns.queueOf(ticket.box).indexOf(ticket),
  time: ticket.until ? secondsUntil(ticket.until, now()) : -1,
  is_paying: turns.isUnsettled(ticket.box) ? 1 : 0,
})

export const queue = {
  queue_status(call: Call<InBox>) {
    const { turns } = call.world.lottery
    const line = turns.queueOf(boxIn(call))
    // Compares accounts as objects, so the line has to hold the very account that call.me()
    // returns.
    const ticket = line.find(({ person }) => person === call.me())
    if (!ticket) {
      const queue_status = standings.none
      // For somebody outside the line, queue_num is its whole length: with three tickets it says
      // 3, the number that would be ahead of them.
      const nobody = { queue_id: -1, queue_status, time: -1, queue_num: line.length, is_paying: 0, series_name: '', play_id: 0 }
      return answer({ ...nobody, is_add: 0, join_id_restart: -1 })
    }
    const is_add = turns.wasExtended(ticket) ? 1 : 0
    return answer({ ...place(call.world, ticket), is_add, join_id_restart: ticket.id })
  },

  join_queue(call: Call<InBox>) {
    const { orders, turns } = call.world.lottery
    const box = boxIn(call)
    // Nobody waits for somebody who couldn't draw in their turn.
    const person = known(call)
    const reason = orders.whyNone(person, box.series)
    if (reason) refuse(reason)
    const other = turns.ticketOf(person)
    // Only a ticket for another box stops the call, and the answer names that box. A ticket for
    // the same box goes on to turns.join.
    if (other && other.box !== box)
      return answer<JoinedQueue>({ user_is_exist_temp: 1, series_name: other.box.series.name, box_id: other.box.id })
    return answer<JoinedQueue>({ user_is_exist_temp: 0, ...place(call.world, turns.join(box, person)) })
  },
  out_queue(call: Call<{ box_id: Value; queue_id: Value; series_id: Value }>) {
    call.world.lottery.turns.leave(call.me(), boxIn(call))
    return answer({ msg: '已退出队列' })
  },
  out_original_queue({ world, me }) {
    // No box is passed, as the call doesn't name the one whose queue is left.
    world.lottery.turns.leave(me())
    return answer({ msg: '已退出原队列' })
  },

  start_lock_box(call: Call<InBox>) {
    call.world.lottery.turns.startLock(boxIn(call), call.me())
    return answer({ msg: '锁箱成功' })
  },
  stop_lock_box(call: Call<InBox>) {
    call.world.lottery.turns.stopLock(boxIn(call), call.me())
    return answer({ msg: '已解锁' })
  },
} satisfies Handlers
