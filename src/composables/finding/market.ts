import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import type { ApiResponse } from '@/domain/api-response'
import type { GoodsItem } from '@/domain/goods/goods'
import type { GoodsFilter, SortTab } from '@/domain/goods/goods-filter'
import type { MarketLabel } from '@/domain/goods/market-goods'
import { linkTo } from '@/kit/query'
import { goodsSource } from './finder'

const PAGE_SIZE = '10'

/** A goods in the market's lists, which name its price in one way or the other. */
export interface MarketEntry {
  id: number | string
  name: string
  cover_pic?: string
  price: number | string
  cost_price?: number | string
  original_price?: number | string
  brand?: { name: string } | null
  label?: MarketLabel[]
  sales?: number | string
}

export const marketPrice = ({ price, cost_price }: MarketEntry): string => `￥${Number(price) ? price : (cost_price ?? '')}`

/** Goods found from the home have another page than those found in the market. */
export const homeGoodsPage = (id: number | string) => linkTo('/plugins/home/home-goods-detail/home-goods-detail', { id })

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
  (tile: (entry: MarketEntry) => GoodsItem) =>
  ({ data }: ApiResponse<{ data: MarketEntry[]; last_page: number | string }>, page: number) => ({
    rows: data.data.map(tile),
    last: page >= Number(data.last_page),
  })

/** A category of the market, as the home shows it. */
export const homeCategory = goodsSource({
  ask: (page, { category }) =>
    prepared({
      url: api.vexo_shopping_market.oneList,
      data: { cate_id: category, page, limit: PAGE_SIZE },
    }),
  read: read(homeTile),
})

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
export const homeShelf = goodsSource({
  ask: (page, filter) =>
    prepared({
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
})

/** Goods found in the market itself. */
export const marketGoodsPage = (sku_id: number | string) =>
  linkTo('/plugins/jingdong/vexo-shopping-goods-detail/vexo-shopping-goods-detail', { from_type: 'list', sku_id })

const MANY = 999
const soldInWords = (sales: MarketEntry['sales']) => `已售：${Number(sales) > MANY ? `${MANY}+` : (sales ?? 0)}`

/** What the market's own tiles show. */
export const marketTiles = { formerly: '原价：' }

const marketTile = (entry: MarketEntry): GoodsItem => ({
  id: entry.id,
  name: entry.name ?? '',
  cover_pic: entry.cover_pic,
  price_content: marketPrice(entry),
  original_price: entry.original_price,
  labels: entry.label?.map(({ label }) => label),
  sales: soldInWords(entry.sales),
  page_url: marketGoodsPage(entry.id),
})

/** What the market recommends in a category. */
export const marketRecommendations = goodsSource({
  ask: (page, { category }) =>
    prepared({
      url: api.vexo_shopping_market.recommend,
      data: { page, limit: PAGE_SIZE, id: category, from: 'shop' },
    }),
  read: read(marketTile),
})

const NEW = 2
const SOLD = 3
const PRICED = 4

/** The tabs of the market's search; on the home's the second one has another name. */
export const searchTabs = (isHome: boolean): SortTab[] => [
  { id: 1, name: '综合' },
  { id: NEW, name: isHome ? '抽赏' : '新品' },
  { id: SOLD, name: '销量', directions: ['up', 'down'] },
  { id: PRICED, name: '价格', directions: ['up', 'down'] },
  { id: 5, name: '筛选', isRange: true, keepsOrder: isHome },
]

/** The market's search, for all brands or one. */
export const marketSearch = (limits: { ip_id: string }) =>
  goodsSource({
    ask: (page, { tab, direction, lowest, highest, words }) => {
      const orders: Record<number, string> = {
        [SOLD]: direction === 'down' ? '2' : '1',
        [PRICED]: direction === 'down' ? '4' : '3',
      }
      return prepared({
        url: api.vexo_shopping_market.goods,
        data: {
          page,
          limit: PAGE_SIZE,
          ...limits,
          sort: orders[tab] ?? '0',
          is_new: tab === NEW ? '1' : '',
          start_price: lowest,
          end_price: highest,
          name: words,
        },
      })
    },
    read: read(marketTile),
  })

const props: Record<number, string> = { 1: 'all', [NEW]: 'award', [SOLD]: 'sales' }

/** The home's search, which finds series among the goods. It ends with an empty page. */
export const homeSearchSource = goodsSource({
  ask: (page, { tab, direction, lowest, highest, words }) =>
    prepared({
      url: api.newHome.search,
      data: {
        page,
        sort: direction === 'down' ? 'desc' : 'asc',
        minPrice: lowest,
        maxPrice: highest,
        goodsName: words,
        prop: props[tab] ?? 'price',
      },
    }),
  read: ({ data }) => ({ rows: data, last: !data.length }),
})

/** Over the market's own lists. */
export const customerService = [{ label: '客服', icon: 'service', url: '/pages/customer/index' }]

export interface CollectedGoods {
  id: number | string
  goods_id: number | string
  goods_name: string
  cover_pic: string
  /** Nothing where the shop wants to talk about it. */
  price: number | string
  /** It isn't sold any more. */
  is_finish_sell: number
  /** Of the mall's goods, which may be sold near its stores only. */
  page_url: string
}

/** What somebody has collected in the market and in the mall. */
export const collectedGoods = goodsSource({
  ask: (page) => prepared({ url: api.vexo_shopping_market.collected_list, data: { page, limit: PAGE_SIZE } }),
  read: ({ data }, page) => ({ rows: data.data, last: page >= Number(data.last_page) }),
})
