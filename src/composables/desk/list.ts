import { reactive } from 'vue'
import { usePagedList, type PagedList, type PagedListOptions } from '@/composables/asking/paged-list'
import { useLife } from '@/composables/page/life'
import type { PreparedRequest } from '@/core/asking/prepared'
import { obtain } from '@/core/asking/request'
import type { ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'

export interface DeskList<Row, Filter extends object> extends PagedList<Row, Filter> {
  filter: Filter
  /** Changes the filter and starts the list anew. */
  choose(changes?: Partial<Filter>): Promise<void>
}

interface Source<Row, Filter, T, Beside> extends Pick<PagedListOptions<Row>, 'idOf'> {
  /** What is asked for a page. */
  ask: (page: number, filter: Filter) => PreparedRequest<T, Beside>
  /** Finds the rows in the answer. */
  read: (answer: ApiResponse<T, Beside>) => Row[]
  /** Whether there are further pages; they come at the bottom of the page. */
  grows?: (filter: Filter) => boolean
  mask?: string
}

/**
 * The rows of a page of the desk, with what narrows them. `choose` starts it: `onLoad() { void this.list.choose() }`.
 * An empty page is the last one.
 */
export function useDeskList<Row, Filter extends object, T, Beside>(
  filter: Filter,
  { ask, read, grows = () => true, mask = '加载中', idOf }: Source<Row, Filter, T, Beside>,
): DeskList<Row, Filter> {
  const life = useLife()
  const list = usePagedList<Row, Filter>(
    async (page, chosen) => {
      const rows = read(await obtain(ask(page, chosen)))
      return { rows, last: !rows?.length || !grows(chosen) }
    },
    { idOf },
  )
  const desk = Object.assign(list, {
    filter: reactive(filter) as Filter,
    async choose(changes: Partial<Filter> = {}) {
      Object.assign(desk.filter, changes)
      list.clear()
      const lower = life.own(phone.feedback.showLoading({ title: mask, mask: true }))
      await list.reload({ ...desk.filter })
      lower()
    },
  })
  onPage('reachBottom', () => void list.more())
  return desk
}
