import { reactive } from 'vue'
import type { ActionOptions } from '@/composables/asking/action'
import { usePagedList, type PagedList, type PageOfRows } from '@/composables/asking/paged-list'
import type { PreparedRequest } from '@/core/asking/prepared'
import { obtain } from '@/core/asking/request'
import type { ApiResponse } from '@/domain/api-response'
import type { GoodsItem } from '@/domain/goods/goods'
import { everything, type GoodsFilter } from '@/domain/goods/goods-filter'

/** A catalogue, or one list of it: how it is asked, and how its answers read. */
export interface GoodsSource<Row = GoodsItem> {
  ask(page: number, filter: GoodsFilter): PreparedRequest
  /** The rows of an answer, complete with the address of their own page, and whether there are more. */
  read(answer: ApiResponse, page: number): PageOfRows<Row>
}

/** A source that reads what its endpoint answers. */
export const goodsSource = <T, Beside, Row>(source: {
  ask(page: number, filter: GoodsFilter): PreparedRequest<T, Beside>
  read(answer: ApiResponse<T, Beside>, page: number): PageOfRows<Row>
}): GoodsSource<Row> => source

export interface Finder<Row = GoodsItem> {
  /** What the rows on the screen are limited to. */
  filter: GoodsFilter
  list: PagedList<Row, GoodsFilter>
  /** Starts the list anew, with what has changed; answers to an earlier filter no longer count. */
  find(change?: Partial<GoodsFilter>): Promise<void>
}

export interface FinderOptions extends Pick<ActionOptions, 'mask' | 'refusal'> {
  first?: Partial<GoodsFilter>
}

/** A list of goods that somebody searches, sorts and filters. */
export function useFinder<Row = GoodsItem>(
  source: GoodsSource<Row>,
  { first, mask, refusal = 'toast' }: FinderOptions = {},
): Finder<Row> {
  const loading = mask === undefined ? undefined : { title: mask, mask: true }

  const list = usePagedList<Row, GoodsFilter>(async (page, filter) => source.read(await obtain(source.ask(page, filter)), page), {
    loading,
    refusal,
  })

  const finder = reactive({
    filter: { ...everything, ...first },
    list,
    find(change: Partial<GoodsFilter> = {}) {
      Object.assign(finder.filter, change)
      list.clear()
      return list.reload({ ...finder.filter })
    },
  }) as Finder<Row>
  return finder
}
