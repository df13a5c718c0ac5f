/*
 * Supplies two paged sources of goods bought with points. The first reshapes its rows into tiles
 * with price, stock and button; the second hands its rows on as answered, and each has its own
 * test for the last page.
 */
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import type { GoodsItem } from '@/domain/goods/goods'
import { pointsPrice, type PointsGoods } from '@/domain/goods/points-mall'
import { linkTo } from '@/kit/query'
import { goodsSource } from './finder'

const LIMIT = 10

/** What the tiles of the points mall show. */
export const pointsTiles = { underlined: true, acting: true }

function tile(goods: PointsGoods): GoodsItem {
  const { id, name, cover_pic, original_price, goods_stock, buy_goods_auth, goodsWarehouse } = goods
  // A stock of 0 or '0' both count as sold out, and that outranks the buying right, whose absence
  // only fades the button.
  const isGone = Number(goods_stock) === 0
  return {
    id,
    name,
    cover_pic,
    original_price,
    goods_stock,
    price_content: pointsPrice(goods),
    sales: `仅剩${goods_stock}件`,
    action: isGone ? { text: '已售罄', faded: true } : { text: '立即兑换', faded: !Number(buy_goods_auth) },
    video_url: goodsWarehouse?.video_url,
    page_url: linkTo('/plugins/integral_mall/goods/goods', { goods_id: id }),
  }
}

/** Goods for points. A page that isn't full is the last one. */
export const pointsGoods = goodsSource({
  ask: (page, { category }) => prepared({ url: api.integral_mall.goods, data: { cat_id: category || 0, page } }),
  // With a page size of 10, 10 rows ask for another page and 7 end the list. Without a page size
  // the comparison is with NaN, so the first page is the last.
  read: ({ data }) => ({ rows: data.list.map(tile), last: data.list.length !== Number(data.pagination?.pageSize) }),
})

/** Goods of which there are new pieces every day. */
export const limitedGoods = goodsSource({
  ask: (page) => prepared({ url: api.new_integral.integral_goods_list, data: { page, limit: LIMIT } }),
  read: ({ data }, page) => ({ rows: data.data, last: page >= Number(data.last_page) }),
})
