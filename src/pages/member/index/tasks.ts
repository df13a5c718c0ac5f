import { reactive } from 'vue'
import { tell } from '@/composables/action'
import { useLife } from '@/composables/life'
import { usePagedList } from '@/composables/paged-list'
import { api } from '@/core/api'
import { request } from '@/core/request'
import { codes } from '@/domain/api-response'
import type { DailyTask } from '@/domain/task'

export interface Notice {
  id: number | string
  title: string
}

/** The tasks of a tab, and the notice above them. */
export function useTasks() {
  const life = useLife()
  const board = reactive({ notice: undefined as Notice | undefined })
  const list = usePagedList<DailyTask, number>(
    async (page, type) => {
      const answer = await life.keep(request({ url: api.task.daily_task_detail_v2, data: { page, type } }))
      if (answer.code !== codes.ok) {
        tell(answer.msg)
        throw answer
      }
      board.notice = answer.data.notice
      return { rows: answer.data.list, last: !answer.data.list?.length }
    },
    { loading: { title: '加载中', mask: true } },
  )
  return { board, list }
}
