/*
 * Joins the market's goods, cart, checkout, lists, orders and claims into one group and adds the
 * category lists and the recommendations. recommend either pages a category for the shop or mixes
 * goods with series for the home, and there the mixing comes before the paging.
 */
import type { Value } from '../../../src/domain/answers'
import type { Recommendation } from '../../../src/domain/goods/market'
import { inYuan } from '../../../src/domain/money/money'
import { pageOf, type Call, type Handlers } from '../../handler'
import { picturesOf, priceOf } from '../../records/draws'
import { marketPrice } from '../../records/market-goods'
import { pagePlay } from '../../world/draws/series'
import { EVERYTHING } from '../../world/goods/catalogues'
import { marketCart } from '../carts'
import { seriesFor } from '../draws/boxes'
import { marketCheckout } from '../market-checkout'
import { marketClaims } from '../market-claims'
import { marketGoods, marketPage } from '../market-goods'
import { lyingIn, marketLists, ownItem } from '../market-lists'
import { marketOrders } from '../market-orders'

export const vexo_shopping_market = {
  ...marketGoods,
  ...marketCart,
  ...marketCheckout,
  ...marketLists,
  ...marketOrders,
  ...marketClaims,
  cate: ({ world }) => world.goods.market.within(0).map(({ id, name }) => ({ id, name })),
  ip: ({ world, number }: Call<{ cate_id: Value }>) =>
    world.goods.market.within(number('cate_id', EVERYTHING)).map(({ id, picture, name }) => ({ id, icon: picture, name })),
  /** On the home there are series among the goods, three of them in every ten. */
  recommend(call: Call<{ from: Value; id: Value; limit: Value; page: Value }>) {
    const { number, text } = call
    // The shop gets goods alone, in the market's own page form, and never reaches the mixing
    // below.
    if (text('from') === 'shop') return marketPage(call, lyingIn(call, number('id', EVERYTHING)), ownItem)
    const category = number('id', EVERYTHING)
    const goods = lyingIn(call, category).map((one) => {
      const { id, name, cover, sales } = one
      return { id, name, cover_pic: cover, price: inYuan(marketPrice(one, call.account)), sales }
    })
    // Series join only when no single category is asked for.
    const series =
      category === EVERYTHING
        ? seriesFor(call).map((series) => ({
            id: series.id,
            name: series.name,
            ...picturesOf(series),
            ...priceOf(series),
            play_id: pagePlay(series),
          }))
        : []
    const mixed: Recommendation[] = [...goods]
    // Series go in from front to back, so a later one doesn't move those already placed: they land
    // at 0, 4, 6, 10, 12 and so on. When the goods run out, splice puts the rest at the end.
    series.forEach((entry, index) => mixed.splice(index * 3 + (index % 2), 0, entry))
    const { rows, pages } = pageOf(mixed, number('page', 1), number('limit', 10))
    // An empty list still has one page.
    return { data: rows, last_page: Math.max(1, pages) }
  },
} satisfies Handlers
