import { reactive, watch } from 'vue'
import { useLife } from '@/composables/page/life'
import { isLost, NO_ANSWER } from '@/core/asking/request'
import type { ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import { expecting } from '@/kit/blank-pages'
import { usePage } from '@/kit/page-hooks'
import { store } from '@/store'
import { tell, type ActionOptions } from './action'
import { notMissing, whyMissing, type Missing } from './missing'
import { useRenewed } from './renewed'

export interface PageOfRows<Row, Beside = unknown> {
  rows: Row[]
  /** No further page is to be had. */
  last: boolean
  /** What the page tells beside its rows; that of the first page is kept. */
  beside?: Beside
}

/** Where the last page asked for is missing, `more` asks for it again. */
export interface PagedList<Row, Filter, Beside = unknown> extends Missing {
  rows: Row[]
  beside?: Beside
  loading: boolean
  finished: boolean
  /** The first page was answered. */
  ready: boolean
  /** Starts from the first page; an answer for an earlier filter no longer counts. */
  reload(filter?: Filter): Promise<void>
  more(): Promise<void>
  /** Asks anew for every page that is shown; the rows stay until all have come. A lost answer is asked for until it is there. */
  refresh(): Promise<void>
  /** Empties the list until the next `reload`; an answer under way no longer counts. */
  clear(): void
}

export interface PagedListOptions<Row> {
  /** Shown while the list begins. Further pages hold nobody up: the list's foot tells of them. */
  loading?: { title: string; mask?: boolean }
  /** How a refusal is told when it comes. The list's foot has its words in any case, and asks for a login where that is missing. */
  refusal?: ActionOptions['refusal']
  /** Tells rows apart where others come in above them meanwhile: those that have moved on to the next page stand there once. */
  idOf?(row: Row): unknown
}

/**
 * A list that grows page by page: one request at a time, and the page number moves only with a good answer.
 * Rows go with the login they came for.
 */
export function usePagedList<Row, Filter = void, Beside = unknown>(
  load: (page: number, filter: Filter) => Promise<PageOfRows<Row, Beside>>,
  { loading, refusal: how = 'silent', idOf }: PagedListOptions<Row> = {},
): PagedList<Row, Filter, Beside> {
  let page = 0
  let asked: [first: number, last: number] = [1, 1]
  let filter: Filter
  let current = 0
  /** Ends the wait for answers that no longer count. */
  let giveUp = () => {}
  let owner = ''
  const person = () => store.state.user.accessToken
  const ownPage = usePage()
  const life = useLife()
  const renewed = useRenewed()

  const pageOf = async (number: number) => {
    const { rows, ...more } = await load(number, filter)
    if (!Array.isArray(rows)) throw NO_ANSWER
    return { rows: rows.filter((row) => row !== null), ...more }
  }

  /** Gives whether the answer got lost. */
  const ask = async (first: number, last = first): Promise<boolean> => {
    giveUp()
    const mine = ++current
    asked = [first, last]
    list.loading = true
    Object.assign(list, notMissing)
    const wanted = Array.from({ length: last - first + 1 }, (_, index) => pageOf(first + index))
    let failure: Partial<ApiResponse> = {}
    const outdated = new Promise<undefined>((resolve) => (giveUp = () => resolve(undefined)))
    const all = Promise.race([Promise.all(wanted), outdated])
    const answers = await life.keep(list.rows.length ? all : expecting(all, ownPage)).catch((reason) => void (failure = reason))
    if (mine !== current) return false
    list.loading = false
    if (!answers) {
      Object.assign(list, whyMissing(failure))
      tell(list.refusal, how)
      if (list.needsLogin || (owner && owner !== person())) {
        list.rows = []
        list.beside = undefined
        asked = [1, 1]
      }
      return isLost(failure)
    }
    page = last
    owner = person()
    const rows = answers.flatMap((answer) => answer.rows)
    const shown = new Set(idOf && first > 1 ? list.rows.map(idOf) : [])
    const added = idOf ? rows.filter((row) => !shown.has(idOf(row))) : rows
    list.rows = first === 1 ? rows : [...list.rows, ...added]
    if (first === 1) list.beside = answers[0].beside
    list.finished = answers[answers.length - 1].last
    list.ready = true
    return rows.length && !added.length && !list.finished ? ask(last + 1) : false
  }

  const list = reactive({
    rows: [],
    beside: undefined,
    loading: false,
    finished: false,
    ...notMissing,
    ready: false,
    async reload(chosen?: Filter) {
      filter = chosen as Filter
      page = 0
      list.finished = false
      const lower = loading && life.own(phone.feedback.showLoading(loading))
      await ask(1)
      lower?.()
    },
    async more() {
      if (list.loading) return
      if (list.failed) await ask(...asked)
      else if (!list.finished) await ask(page + 1)
    },
    refresh() {
      let mine = current
      return renewed.run(async () => {
        // The list has been asked for something else meanwhile.
        if (mine !== current) return
        mine++
        // A page under way is asked for again too.
        if (await ask(1, Math.max(page, list.loading ? asked[1] : 1))) throw NO_ANSWER
      })
    },
    clear() {
      current++
      giveUp()
      Object.assign(list, {
        rows: [],
        beside: undefined,
        loading: false,
        finished: true,
        ...notMissing,
        ready: false,
      })
    },
  }) as PagedList<Row, Filter, Beside>

  life.own(watch(person, (_, before) => void (before && list.ready && list.refresh()), { flush: 'sync' }))
  return list
}
