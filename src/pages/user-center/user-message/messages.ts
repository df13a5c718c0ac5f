/*
 * Loads the messages of the chosen tab page by page and takes from the same answers which tabs
 * hold unread ones, so list and marks are refreshed together.
 */
import { reactive } from 'vue'
import { usePagedList } from '@/composables/asking/paged-list'
import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import type { UserMessage } from '@/domain/people/message'

export const messageTabsList = [
  { id: 1, name: '活动通知' },
  { id: 2, name: '系统通知' },
  { id: 3, name: '官方通知' },
]

/** The messages of a tab, and in which tabs some wait to be read. */
export function useMessages() {
  const unread = reactive(new Set<number>())
  const list = usePagedList<UserMessage, number>(
    async (page, msg_type) => {
      const answer = await obtain({ url: api.new_integral.message_index, data: { page, limit: 10, msg_type } })
      // Each answer replaces the whole set, so a tab that is no longer named loses its mark; a
      // null unReadNum leaves it empty.
      unread.clear()
      for (const tab of answer.data.unReadNum ?? []) unread.add(Number(tab.msg_type))
      return { rows: answer.data.list.data, last: page >= answer.data.list.last_page }
    },
    { loading: { title: '加载中', mask: true }, idOf: ({ id }) => id },
  )
  return { list, unread }
}
