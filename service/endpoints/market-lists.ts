import { pageOf, type Call, type Handlers } from '../handler'
import { marketLabels } from '../market-records'
import { yuan } from '../world/bank'
import type { Goods } from '../world/goods'

/** How many goods a shelf begins with. */
const SHELF = 4
const RISING = 1

const item = (goods: Goods) => ({
  id: goods.id,
  name: goods.title,
  cover_pic: goods.cover,
  price: yuan(goods.price),
  cost_price: yuan(goods.price),
  original_price: yuan(goods.originalPrice),
  brand: { name: goods.brand },
  label: marketLabels(goods),
  sales: goods.sales,
})

/** In the shape of the market's paged lists. */
export function marketPage({ number }: Call, goods: Goods[]) {
  const { rows, pages } = pageOf(goods, number('page', 1), number('limit', 10))
  return { data: rows.map(item), last_page: Math.max(1, pages) }
}

const lyingIn = ({ world }: Call, category: number) =>
  world.goods.market.goods.filter(({ categories, withdrawn }) => !withdrawn && categories.includes(category))

/** By what the app asks for: 1 rising, 2 falling, 0 not by this. */
function ordered({ number }: Call, goods: Goods[]): Goods[] {
  for (const by of ['sales', 'price'] as const) {
    const way = number(by)
    if (way) return goods.toSorted((one, other) => (way === RISING ? 1 : -1) * (one[by] - other[by]))
  }
  return goods
}

/** The market's categories and what lies in them. */
export const marketLists = {
  oneList: (call) => marketPage(call, lyingIn(call, call.number('cate_id'))),
  /** The shelves of a brand, each with its first goods. */
  cateGoods: (call) =>
    call.world.goods.market.within(call.number('cate_id')).flatMap(({ id, name }) => {
      const goods_list = lyingIn(call, id).slice(0, SHELF).map(item)
      return goods_list.length ? [{ id, name, goods_list }] : []
    }),
  cateGoodsList: (call) => marketPage(call, ordered(call, lyingIn(call, call.number('cate_id')))),
} satisfies Handlers<'vexo_shopping_market'>
