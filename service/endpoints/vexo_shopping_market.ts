/*
 * Serves the market: its categories and brands, a paged list in which goods and series are mixed,
 * and the cart. Amounts go out through `yuan`. Series join the list only when no single category
 * is chosen, and the page is cut after the mixing.
 */
import { answer, pageOf, type Handlers } from '../handler'
import { refuse } from '../refusal'
import { yuan } from '../world/bank'

const ALL = 1

export const vexo_shopping_market = {
  cate: ({ world }) => world.market.cates,
  ip: ({ world, number }) =>
    world.market.brands
      .filter((brand) => brand.categoryId === number('cate_id', ALL))
      .map(({ id, icon, name }) => ({ id, icon, name })),
  /** Series among goods, three of them in every ten. */
  recommend({ world, number }) {
    const category = number('id', ALL)
    const goods = world.market.goods
      .filter((item) => category === ALL || item.categoryId === category)
      .map(({ id, name, cover, price, sales }) => ({ id, name, cover_pic: cover, price: yuan(price), sales }))
    const series =
      category === ALL
        ? world.series.map(({ id, name, playId, price }) => ({
            id,
            name,
            pic_url_1: `/img/series/${id}.png`,
            price: yuan(price),
            play_id: playId,
          }))
        : []
    const mixed: object[] = [...goods]
    // Each place counts the series that are already in: 0, 4, 6, 10, 12 and so on. When there are
    // few goods, `splice` puts a series whose place lies past the end last, so none is lost.
    series.forEach((entry, index) => mixed.splice(index * 3 + (index % 2), 0, entry))
    return { data: pageOf(mixed, number('page', 1), number('limit', 10)).rows }
  },
  add({ world, me, number }) {
    const goods = world.market.goodsById(number('goods_id')) ?? refuse('该商品已删除或已下架')
    world.carts.add(me().id, goods, number('rule_id'), number('num', 1))
    return answer({ msg: '已加入购物车' })
  },
} satisfies Handlers<'vexo_shopping_market'>
