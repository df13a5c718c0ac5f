import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { need } from '@/core/asking/until-there'
import { codes } from '@/domain/api-response'
import type { GoodsItem } from '@/domain/goods/goods'
import { everything, type GoodsFilter, type SortTab } from '@/domain/goods/goods-filter'
import { linkTo, isRecord, readJson } from '@/kit/query'
import { partnerPicture } from '@/siteinfo'
import { goodsSource } from './finder'

const PAGE_SIZE = '10'
const BY_SALES = 1
/** As long as nobody has chosen an order, what sells best comes first. */
const UNCHOSEN = 0
const SALES = 2

export const partnerTabs: SortTab[] = [
  { id: 1, name: '默认' },
  { id: SALES, name: '销量' },
  { id: 3, name: '筛选', isRange: true },
]

/** What the partner's tiles show. */
export const partnerTiles = { counted: false }

export const partnerGoodsPage = (sku_id: number | string) => linkTo('/plugins/jingdong/goodsDetail/goodsDetail', { sku_id })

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

/** Searches the partner's goods, in a category or by their names, which are remembered where somebody typed them. Its lists end with an empty page. */
export const partnerSearch = (level: CategoryLevel = 'category_one', isTyped = () => true) =>
  goodsSource({
    ask: (page, filter) =>
      prepared({
        url: api.jd.search_goods_list,
        data: {
          limit: PAGE_SIZE,
          page,
          sort: filter.tab === UNCHOSEN || filter.tab === SALES ? BY_SALES : '',
          ...range(filter),
          ...(filter.category !== '' && { [level]: filter.category }),
          ...(filter.words && { skuName: filter.words, is_typed: Number(isTyped()) }),
        },
      }),
    read: ({ data }) => ({
      rows: data.list.map(({ sku_id, skuName, imagePath, sellPrice }) => tile(sku_id, skuName, imagePath, sellPrice)),
      last: !data.list.length,
    }),
  })

/** What the partner recommends. */
export const partnerRecommendations = goodsSource({
  ask: (page) => prepared({ url: api.jd.recommend_list, data: { limit: '', page } }),
  read: ({ data }) => ({
    rows: data.map(({ sku_id, sku_name, default_image_path, sell_price }) =>
      tile(sku_id, sku_name, default_image_path, sell_price),
    ),
    last: !data.length,
  }),
})

/** The ways over every list of the partner's goods. */
export const partnerTools = [
  { label: '购物车', icon: 'cart', url: '/plugins/jingdong/shoppingCar/shoppingCar' },
  { label: '足迹', icon: 'footprint', url: '/plugins/jingdong/browsingHistory/browsingHistory' },
]
/** How far a list is scrolled, in px, before it offers the way back to its top. */
export const TOP_FROM = 800

/** The category that a page was opened for; a link without one opens an empty page. */
export function categoryOf(parms?: string): { category_id: number | string; category_name: string } {
  const told = readJson(parms)
  const { category_id = '', category_name = '' } = isRecord(told) ? told : {}
  return { category_id, category_name: String(category_name) }
}

const BEST = '4'

/** The few goods of a category that sell best. */
export async function bestSellers(category: number | string): Promise<GoodsItem[]> {
  const source = partnerSearch()
  const asked = source.ask(1, { ...everything, category, tab: SALES })
  const answer = await need({ ...asked, data: { ...(asked.data as object), limit: BEST }, shape: { list: [] } })
  return answer.code === codes.ok ? source.read(answer, 1).rows : []
}

export const advanceTabs: SortTab[] = [
  { id: 1, name: '默认' },
  { id: 2, name: '价格', directions: ['up', 'down'] },
]
const RISING = 1
const FALLING = 2

/** Goods that prizes can be turned into; each leads to the page where they are. */
export const partnerAdvances = (within: { category_one: string; category_two: string }) =>
  goodsSource({
    ask: (page, { category, direction }) =>
      prepared({
        url: api.jd.newGoodsList,
        data: {
          cats_id: '',
          sku_name: '',
          ...within,
          category_three: category,
          page,
          sort: { up: RISING, down: FALLING, '': '' }[direction],
        },
      }),
    read: ({ data }) => ({
      rows: data.list.map(({ id, thumb, name, price }) => ({
        ...tile(id, name, thumb, price),
        page_url: linkTo('/plugins/blind_box/advanced/advancedCard', { type: 'jd', sku_id: id }),
      })),
      last: !data.list.length,
    }),
  })
