import { useAction } from '@/composables/action'
import { useLife } from '@/composables/life'
import { loginFirst } from '@/composables/login-first'
import { api } from '@/core/api'
import { isCheckIn, stateOf, type DailyTask } from '@/domain/task'
import { phone } from '@/kit'

const PAUSE = 1000

/** Fetches what tasks have brought. Each gives whether the servers have answered, whatever they said: the tasks are to be asked for anew. */
export function useTaskClaims() {
  const action = useAction()
  const life = useLife()
  /** Tapped again before the list has come anew, they would be refused. */
  const answered = new Set<DailyTask['id']>()

  async function send(url: string, data: object): Promise<boolean> {
    if (!loginFirst()) return false
    const answer = await action.send({ url, method: 'POST', data }, { mask: '领取中', accept: 'all' })
    if (answer) phone.feedback.showToast({ title: answer.msg })
    return answer !== undefined
  }

  return {
    async claim({ id }: DailyTask): Promise<boolean> {
      if (answered.has(id) || !(await send(api.task.daily_get_task, { daily_task_id: id }))) return false
      answered.add(id)
      life.after(PAUSE, () => answered.delete(id))
      return true
    },

    /** Everything that can be had of these tasks. */
    async claimAll(tasks: readonly DailyTask[]): Promise<boolean> {
      const daily_task_id_list = tasks.filter((task) => stateOf(task) === 'claimable' && !isCheckIn(task)).map(({ id }) => id)
      if (daily_task_id_list.length) return send(api.task.daily_get_task_all, { daily_task_id_list })
      phone.feedback.showToast({ title: '暂无可以领取的奖励~' })
      return false
    },
  }
}
