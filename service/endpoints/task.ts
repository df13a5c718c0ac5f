import { answer, pageOf, type Call, type Handlers } from '../handler'
import { Refusal, refuse } from '../refusal'
import { taskRecord } from '../records/tasks'
import { boardIds } from '../world/tasks'

/** The boards in the order in which they are listed, and by the numbers of the member page's tabs. */
const listed = [boardIds.daily, boardIds.newcomers, boardIds.season]
const tabs = [boardIds.newcomers, boardIds.daily, boardIds.season]

/** The articles that tell more about them. */
const notices = [116, undefined, 117]

/** A page of a board's tasks, with their awards as text. */
function tasksOn({ world, account, number }: Call, id: number) {
  const board = world.tasks.board(id)
  return pageOf(board.tasks, number('page', 1)).rows.map((task) => {
    const record = taskRecord(world, account, board, task)
    return { ...record, award: JSON.stringify(record.award) }
  })
}

export const task = {
  daily_task_list: ({ world }) => listed.map((id) => ({ id, name: world.tasks.board(id).name })),
  daily_task_detail: (call) => tasksOn(call, call.number('task_id')),
  daily_task_detail_v2(call) {
    const tab = call.number('type')
    const notice = call.world.articles.find(({ id }) => id === notices[tab])
    return { list: tasksOn(call, tabs[tab] ?? 0), ...(notice && { notice: { id: notice.id, title: notice.title } }) }
  },
  daily_get_task({ world, me, number }) {
    world.tasks.claim(me(), number('daily_task_id'))
    return answer({ msg: '领取成功' })
  },
  /** Gives whatever of it can be had. */
  daily_get_task_all({ world, me, data }) {
    const wanted: unknown[] = Array.isArray(data.daily_task_id_list) ? data.daily_task_id_list : []
    const received = [...new Set(wanted.map(Number))].filter((id) => {
      try {
        world.tasks.claim(me(), id)
        return true
      } catch (refusal) {
        if (refusal instanceof Refusal) return false
        throw refusal
      }
    })
    if (!received.length) refuse('暂无可以领取的奖励~')
    return answer({ msg: `领取成功，共${received.length}份奖励` })
  },
} satisfies Handlers<'task'>
