/*
 * Builds a source that turns a page number and a filter into a request for the mall's goods list
 * and passes the answered rows on unchanged. The chosen tab's id is sent as the sort.
 */
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import type { SentTo } from '@/domain/answers'
import { goodsSorts, sortDirections } from '@/domain/goods/goods'
import type { SortTab } from '@/domain/goods/goods-filter'
import { goodsSource } from './finder'

export const mallTabs: SortTab[] = [
  { id: goodsSorts.standard, name: '综合' },
  { id: goodsSorts.newest, name: '新品' },
  { id: goodsSorts.sales, name: '销量' },
  { id: goodsSorts.price, name: '价格', directions: ['up', 'down'] },
]

/** The classic mall, whose goods name their own pages. Its list ends at the answer's page count. */
export const mall = (limits: Partial<Pick<SentTo<'default.goods_list'>, 'coupon_id' | 'sign' | 'mch_id'>> = {}) =>
  goodsSource({
    // `limits` is spread last, so a caller's coupon or sign replaces the defaults above it. Any
    // direction but 'up', even none, asks for falling order.
    ask: (page, { words, category, tab, direction, lowest, highest }) =>
      prepared({
        url: api.default.goods_list,
        data: {
          min_price: lowest,
          max_price: highest,
          page,
          cat_id: category || 0,
          coupon_id: 0,
          sort: tab,
          sort_type: direction === 'up' ? sortDirections.rising : sortDirections.falling,
          keyword: words,
          sign: '',
          ...limits,
        },
      }),
    // A count of 0 ends the list at page 1.
    read: ({ data }, page) => ({ rows: data.list, last: page >= Number(data.pagination.page_count) }),
  })
