import { api } from '@/core/api'
import type { GoodsItem } from '@/domain/goods'
import type { GoodsFilter, SortTab } from '@/domain/goods-filter'
import { address } from '@/kit/query'
import { partnerPicture } from '@/siteinfo'
import type { GoodsSource } from './finder'

const PAGE_SIZE = '10'
const STANDARD = 1
const BY_SALES = 1

export const partnerTabs: SortTab[] = [
  { id: STANDARD, name: '默认' },
  { id: 2, name: '销量' },
  { id: 3, name: '筛选', isRange: true },
]

/** What the partner's tiles show. */
export const partnerTiles = { counted: false }

export const partnerGoodsPage = (sku_id: number | string) => address('/plugins/jingdong/goodsDetail/goodsDetail', { sku_id })

interface FoundItem {
  sku_id: number | string
  imagePath: string
  skuName: string
  sellPrice: number | string
}

const tile = (id: number | string, name: string, picture: string, price: number | string): GoodsItem => ({
  id,
  name,
  cover_pic: partnerPicture(picture),
  price_content: `￥${price}`,
  page_url: partnerGoodsPage(id),
})

const range = ({ lowest, highest }: GoodsFilter) => (lowest || highest ? { profitStart: lowest, profitEnd: highest } : {})

/** The level of categories that a list keeps to. */
export type CategoryLevel = 'category_one' | 'category_two' | 'category_three'

/** Searches the partner's goods, in a category or by their names. Its lists end with an empty page. */
export const partnerSearch = (level: CategoryLevel = 'category_one'): GoodsSource => ({
  ask: (page, filter) => ({
    url: api.jd.search_goods_list,
    data: {
      limit: PAGE_SIZE,
      page,
      // As long as nobody has chosen an order, what sells best comes first.
      sort: filter.tab === STANDARD || filter.lowest || filter.highest ? '' : BY_SALES,
      ...range(filter),
      ...(filter.category !== '' && { [level]: filter.category }),
      ...(filter.words && { skuName: filter.words }),
    },
  }),
  read: ({ data }) => ({
    rows: (data.list as FoundItem[]).map(({ sku_id, skuName, imagePath, sellPrice }) => tile(sku_id, skuName, imagePath, sellPrice)),
    last: !data.list.length,
  }),
})

/** What the partner recommends. */
export const partnerRecommendations: GoodsSource = {
  ask: (page) => ({ url: api.jd.recommend_list, data: { limit: '', page } }),
  read: ({ data }) => ({
    rows: (data as Record<string, string>[]).map(({ sku_id, sku_name, default_image_path, sell_price }) =>
      tile(sku_id, sku_name, default_image_path, sell_price),
    ),
    last: !data.length,
  }),
}

