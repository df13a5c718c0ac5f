/*
 * Picks the goods of the mall that fit a request, puts them in order and cuts out one page as
 * records for the app. A category, coupon or price limit that is left out restricts nothing. Goods
 * whose price is negotiable follow rules of their own, both in the price range and in the order by
 * price.
 */
import type { Value } from '../../src/domain/answers'
import { goodsSorts, sortDirections } from '../../src/domain/goods/goods'
import { finder } from '../../src/domain/search'
import { pageOf, type Call } from '../handler'
import { goodsItem, isOver } from '../records/goods'
import { priceLimit } from '../request-data'
import type { Goods } from '../world/goods/goods'
import { waresOf } from '../world/sales/coupons'

/**
 * Each of these puts the larger value first: for prices 300 and 500, 500 - 300 is positive, so 500
 * leads. Rising order swaps the two arguments.
 */
const orders: Record<number, (a: Goods, b: Goods) => number> = {
  [goodsSorts.newest]: (a, b) => b.id - a.id,
  [goodsSorts.price]: (a, b) => b.price - a.price,
  [goodsSorts.sales]: (a, b) => b.sales - a.sales,
}

/** A page of the goods that fit a category, a coupon, prices and words. */
export function goodsList({
  world,
  number,
  text,
  account,
}: Call<{
  cat_id: Value
  coupon_id: Value
  keyword: Value
  max_price: Value
  mch_id?: Value
  min_price: Value
  page?: Value
  sign: Value
  sort: Value
  sort_type: Value
}>) {
  // No merchant of the mall has goods of their own yet.
  if (number('mch_id')) return { list: [], pagination: { page_count: 1 } }
  const [category, isNamed] = [number('cat_id'), finder(text('keyword'))]
  // An undefined limit leaves its side of the range open, at 0 or at Infinity.
  const [lowest = 0, highest = Infinity] = [priceLimit(text('min_price')), priceLimit(text('max_price'))]
  // An empty list means no restriction, whether no coupon was named or its kind is bound to no
  // wares.
  const wares: string[] = number('coupon_id') ? world.coupons.kind(number('coupon_id')).only.map(({ ware }) => ware) : []
  // What a price to talk about comes to, nobody learns from a range or an order.
  const isWithin = ({ negotiable, price }: Goods) =>
    negotiable ? !lowest && highest === Infinity : price >= lowest && price <= highest
  // The filter makes a new array, so that the sorting below does not rearrange the mall's own
  // list.
  const found = world.goods.mall.goods.filter(
    (goods) =>
      !isOver(world, goods) &&
      (!category || goods.categories.includes(category)) &&
      (!wares.length || waresOf(goods).some((ware) => wares.includes(ware))) &&
      isWithin(goods) &&
      isNamed(goods.name),
  )
  const order = orders[number('sort')]
  const rising = number('sort_type') === sortDirections.rising
  // A sort without an entry keeps the order of the mall.
  if (order) found.sort((a, b) => (rising ? order(b, a) : order(a, b)))
  // Sorting is stable, so this second pass keeps the order by price within both groups and only
  // moves negotiable goods to the end, whether prices rise or fall.
  if (order === orders[goodsSorts.price]) found.sort((a, b) => Number(a.negotiable) - Number(b.negotiable))
  const { rows, pages } = pageOf(found, number('page', 1))
  return { list: rows.map((item) => goodsItem(item, account)), pagination: { page_count: pages } }
}
