import { tell, useAction } from '@/composables/asking/action'
import { loginFirst } from '@/composables/login-first'
import { api } from '@/core/asking/api'
import { prepared, type PreparedRequest } from '@/core/asking/prepared'
import { isCheckIn, stateOf, type DailyTask } from '@/domain/campaigns/task'

const claiming = ({ id }: DailyTask) => prepared({ url: api.task.daily_get_task, method: 'POST', data: { daily_task_id: id } })

/** Fetches what tasks have brought. Each gives whether the servers have answered, whatever they said: the tasks are to be asked for anew. */
export function useTaskClaims() {
  const action = useAction()
  /** Tapped again they would be refused. When the list comes anew, so do its tasks. */
  const answered = new WeakSet<DailyTask>()

  async function send(asked: PreparedRequest): Promise<boolean> {
    if (!loginFirst()) return false
    const answer = await action.send(asked, { mask: '领取中', accept: 'all' })
    if (answer) tell(answer.msg)
    return answer !== undefined
  }

  return {
    async claim(task: DailyTask): Promise<boolean> {
      if (answered.has(task) || !(await send(claiming(task)))) return false
      answered.add(task)
      return true
    },

    /** Everything that can be had of these tasks. */
    async claimAll(tasks: readonly DailyTask[]): Promise<boolean> {
      const claimable = tasks.filter((task) => stateOf(task) === 'claimable' && !isCheckIn(task) && !answered.has(task))
      if (!claimable.length) {
        tell('暂无可以领取的奖励~')
        return false
      }
      const data = { daily_task_id_list: claimable.map(({ id }) => id) }
      if (!(await send(prepared({ url: api.task.daily_get_task_all, method: 'POST', data })))) return false
      for (const task of claimable) answered.add(task)
      return true
    },
  }
}
