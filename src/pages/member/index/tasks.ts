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

/** The tasks of a tab, and beside them the notice that stands above. */
export function useTasks() {
  const life = useLife()
  return usePagedList<DailyTask, number, Notice>(
    async (page, type) => {
      const answer = await life.keep(request({ url: api.task.daily_task_detail_v2, data: { page, type } }))
      if (answer.code !== codes.ok) {
        tell(answer.msg)
        throw answer
      }
      const { list, notice } = answer.data
      return { rows: list, last: !list?.length, beside: notice }
    },
    { loading: { title: '加载中', mask: true } },
  )
}
