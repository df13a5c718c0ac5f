import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { advanceTypes, type AdvanceItem } from '@/domain/goods/advancement'
import type { GoodsItem } from '@/domain/goods/goods'
import type { GoodsFilter } from '@/domain/goods/goods-filter'
import { goodsSource } from './finder'

/** The tile of something that pieces can be turned into. */
export interface AdvanceTile extends GoodsItem {
  item: AdvanceItem
}

/** What comes with every page of offers. */
export interface AdvanceNews {
  priceRange: { minPrice: number | string; maxPrice: number | string }[]
  content: string
  /** How many goods of a category somebody can have in a day; 0 for any number. */
  buyNumberLimit: number | string
  pagination: { page_count: number | string }
}

const ON_OFFER = 1
const orders = { up: 'asc', down: 'desc' }

function tile(item: AdvanceItem): AdvanceTile {
  const { id, name, thumb, exchange_num } = item
  const isPartners = Number(item.type) === advanceTypes.partner
  const price = isPartners ? item.price : item.min_price
  return {
    id,
    name,
    cover_pic: thumb,
    item,
    price_content: Number(price) ? `￥${price}` : '',
    sales: isPartners ? '' : `已兑换${exchange_num}件`,
  }
}

const limits = ({ lowest, highest, direction }: GoodsFilter) => ({
  ...(Number(highest) && { minPrice: lowest, maxPrice: highest }),
  ...(direction && { price: orders[direction] }),
})

/** Offers for the pieces of a bag: `where` names the list. The last page is that of the answer's count. */
export const advances = (where: (filter: GoodsFilter) => object, hear: (news: AdvanceNews) => void = () => {}) =>
  goodsSource({
    ask: (page, filter) =>
      prepared({
        url: api.disassemble_cards.advance_list,
        data: { page, status: ON_OFFER, ...where(filter), ...limits(filter) },
      }),
    read({ data }, page) {
      hear(data)
      return { rows: data.list.map(tile), last: page >= Number(data.pagination.page_count) }
    },
  })
