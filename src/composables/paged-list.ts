import { reactive } from 'vue'

export interface PageOfRows<Row> {
  rows: Row[]
  /** No further page is to be had. */
  last: boolean
}

export interface PagedList<Row, Filter> {
  rows: Row[]
  loading: boolean
  finished: boolean
  /** The last page asked for did not come; `more` asks for it again. */
  failed: boolean
  /** The first page was answered. */
  ready: boolean
  /** Starts from the first page; an answer for an earlier filter no longer counts. */
  reload(filter?: Filter): Promise<void>
  more(): Promise<void>
  /** Empties the list until the next `reload`; an answer under way no longer counts. */
  clear(): void
}

/** A list that grows page by page: one request at a time, and the page number moves only with a good answer. */
export function usePagedList<Row, Filter = void>(
  load: (page: number, filter: Filter) => Promise<PageOfRows<Row>>,
): PagedList<Row, Filter> {
  let page = 0
  let filter: Filter
  let current = 0

  const ask = async (next: number) => {
    const mine = ++current
    list.loading = true
    list.failed = false
    const answer = await load(next, filter).catch(() => undefined)
    if (mine !== current) return
    list.loading = false
    if (!answer) {
      list.failed = true
      return
    }
    page = next
    list.rows = next === 1 ? answer.rows : [...list.rows, ...answer.rows]
    list.finished = answer.last
    list.ready = true
  }

  const list = reactive({
    rows: [],
    loading: false,
    finished: false,
    failed: false,
    ready: false,
    async reload(chosen?: Filter) {
      filter = chosen as Filter
      page = 0
      list.finished = false
      await ask(1)
    },
    async more() {
      if (!list.loading && !list.finished) await ask(page + 1)
    },
    clear() {
      current++
      Object.assign(list, { rows: [], loading: false, finished: true, failed: false, ready: false })
    },
  }) as PagedList<Row, Filter>
  return list
}
