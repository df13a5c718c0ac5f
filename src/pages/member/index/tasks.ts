/*
 * Feeds a paged list with the tasks of one type, page by page, and passes the notice of each
 * answer along beside the rows.
 */
import { usePagedList } from '@/composables/asking/paged-list'
import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import type { DailyTask } from '@/domain/campaigns/task'

export interface Notice {
  id: number | string
  title: string
}

/** The tasks of a tab, and beside them the notice that stands above. */
export function useTasks() {
  return usePagedList<DailyTask, number, Notice>(
    async (page, type) => {
      const answer = await obtain({ url: api.task.daily_task_detail_v2, data: { page, type } })
      // A page is the last when its list is empty or absent; a page with a single task is not.
      const { list, notice } = answer.data
      return { rows: list, last: !list?.length, beside: notice }
    },
    { loading: { title: '加载中', mask: true }, refusal: 'toast' },
  )
}
