import { api } from '@/core/api'
import type { GoodsItem } from '@/domain/goods'
import type { GoodsFilter, SortTab } from '@/domain/goods-filter'
import type { MarketLabel } from '@/domain/market-goods'
import { address } from '@/kit/query'
import type { GoodsSource } from './finder'

const PAGE_SIZE = '10'

/** A goods in the market's lists, which name its price in one way or the other. */
export interface MarketEntry {
  id: number | string
  name?: string
  cover_pic?: string
  price?: number | string
  cost_price?: number | string
  original_price?: number | string
  brand?: { name: string } | null
  label?: MarketLabel[]
  sales?: number | string
}

export const marketPrice = ({ price, cost_price }: MarketEntry): string => `￥${Number(price) ? price : (cost_price ?? '')}`

/** Goods found from the home have another page than those found in the market. */
export const homeGoodsPage = (id: number | string) => address('/plugins/home/home-goods-detail/home-goods-detail', { id })

/** What the home's tiles show. */
export const homeTiles = { branded: true, counted: false, whole: true }

const homeTile = (entry: MarketEntry): GoodsItem => ({
  id: entry.id,
  name: entry.name ?? '',
  brand: entry.brand?.name,
  cover_pic: entry.cover_pic,
  price_content: marketPrice(entry),
  page_url: homeGoodsPage(entry.id),
})

const read =
  (tile: (entry: MarketEntry) => GoodsItem): GoodsSource['read'] =>
  ({ data }, page) => ({ rows: data.data.map(tile), last: page >= Number(data.last_page) })

/** A category of the market, as the home shows it. */
export const homeCategory: GoodsSource = {
  ask: (page, { category }) => ({
    url: api.vexo_shopping_market.oneList,
    data: { cate_id: category, page, limit: PAGE_SIZE },
  }),
  read: read(homeTile),
}

const SALES = 2
const PRICE = 3
export const shelfTabs: SortTab[] = [
  { id: 1, name: '综合' },
  { id: SALES, name: '销量', directions: ['up', 'down'] },
  { id: PRICE, name: '价格', directions: ['up', 'down'] },
]

/** How a shelf is ordered by one of its tabs: 1 rising, 2 falling, 0 by another tab. */
const order = ({ tab, direction }: GoodsFilter, by: number) => (tab === by ? (direction === 'up' ? '1' : '2') : 0)

/** One shelf of a brand; it ends with an empty page. */
export const homeShelf: GoodsSource = {
  ask: (page, filter) => ({
    url: api.vexo_shopping_market.cateGoodsList,
    data: {
      cate_id: filter.category,
      limit: PAGE_SIZE,
      page,
      sales: order(filter, SALES),
      price: order(filter, PRICE),
    },
  }),
  read: ({ data }) => ({ rows: data.data.map(homeTile), last: !data.data.length }),
}

/** Goods found in the market itself. */
export const marketGoodsPage = (sku_id: number | string) =>
  address('/plugins/jingdong/vexo-shopping-goods-detail/vexo-shopping-goods-detail', { from_type: 'list', sku_id })
