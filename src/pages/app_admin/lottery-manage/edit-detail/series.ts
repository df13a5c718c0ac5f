import { reactive } from 'vue'
import { usePagedList } from '@/composables/asking/paged-list'
import { useRecord } from '@/composables/asking/record'
import { useUnsaved } from '@/composables/desk/unsaved'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import { readJson } from '@/kit/query'
import type { LotteryManagePrize } from './rates'
import type { SeriesInfo } from './series-fields'

export interface LotteryManageBox {
  id: number | string
  /** Its number within the series. */
  box_id: number | string
  series_id: number | string
  status: number | string
  /** What all of it costs, and what is sold of it; what that has brought. */
  totalCostPrice: string
  salesCostPrice: string
  salesAmount: string
  profitLossAmount: string
  profitLossRateXs: string
  /** Chosen to be deleted. */
  isDelete?: boolean
}

export interface SeriesAnswer {
  series_info: SeriesInfo
  kinds_list: { kindsName: string }[]
  pk_list: { id: number; pkName: string }[]
  bind_kinds: LotteryManagePrize[]
  bind_kinds_1: LotteryManagePrize[]
  bind_kinds_3: LotteryManagePrize[]
}

/** The pools, as the answer names them. */
const lists = ['bind_kinds', 'bind_kinds_1', 'bind_kinds_3'] as const
export type PoolList = (typeof lists)[number]

const ask = (id: string, page: number) => request({ url: api.app_admin.series_edit, data: { id, page } })

/** The record as the form has it: its timed hours come beside it, as text. */
function readSeries(answer: Awaited<ReturnType<typeof ask>>): SeriesAnswer | undefined {
  const { series_info: info, ForeTiming: timing } = answer
  if (!info) return undefined
  const hours = timing
    ? {
        foretiming_switch: '1',
        foretiming_type: String(timing.type),
        time_quantum: readJson(timing.time_quantum) ?? [],
        week_open: readJson(timing.week_open) ?? [],
      }
    : { foretiming_type: '0' }
  const series_info = { ...info, end_time: info.end_time ?? '', ...hours }
  const { kinds_list = [], pk_list = [], bind_kinds = [], bind_kinds_1 = [], bind_kinds_3 = [] } = answer
  return { series_info, kinds_list, pk_list, bind_kinds, bind_kinds_1, bind_kinds_3 }
}

/** A series with its pools, and its boxes page by page. The first page comes along with the series. */
export function useSeries() {
  let id = ''
  /** The answer that brings both; whoever tries again asks anew. */
  let first: ReturnType<typeof ask> | undefined

  /** The form as it came or was saved, field by field. */
  let known: Record<string, string> = {}

  const record = useRecord<SeriesAnswer>()
  const form = useUnsaved(() => record.value?.series_info)
  const pools = lists.map((list) => ({ list, ...useUnsaved(() => record.value?.[list]) }))
  const infoOf = () => (record.value?.series_info ?? {}) as Record<string, unknown>
  const settle = () => {
    known = Object.fromEntries(Object.entries(infoOf()).map(([key, value]) => [key, JSON.stringify(value)]))
    form.settle()
  }
  const boxes = usePagedList<LotteryManageBox>(async (page) => {
    const asked = (page === 1 && first) || ask(id, page)
    first = undefined
    const answer = await asked
    if (answer.code !== codes.ok) throw answer
    return { rows: answer.boxes_list, last: !answer.boxes_list?.length }
  })
  return reactive({
    record,
    boxes,
    /** What was typed and not saved yet stays: boxes are made, and a pool is saved, without it. */
    async load(series = id): Promise<void> {
      const before = series === id ? Object.entries(infoOf()) : []
      const changed = pools.filter((pool) => pool.isChanged()).map(({ list }) => [list, record.value?.[list]])
      id = series
      const asked = (first = ask(id, 1))
      const [answer] = await Promise.all([record.take(asked, readSeries), boxes.reload()])
      if (!answer) return
      const typed = before.filter(([key, value]) => JSON.stringify(value) !== known[key])
      settle()
      for (const pool of pools) pool.settle()
      Object.assign(infoOf(), Object.fromEntries(typed))
      Object.assign(answer, Object.fromEntries(changed))
    },
    /** The form was saved. */
    settle,
    settlePool: (saved: PoolList): void => pools.find(({ list }) => list === saved)?.settle(),
    /** For `onBackPress`: asks before changes are lost. */
    keepsUnsaved: (): boolean => [form, ...pools].some((part) => part.keeps()),
  })
}
