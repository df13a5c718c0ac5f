import type { Value } from '../../src/domain/answers'
import { GONE } from '../../src/domain/goods/market-goods'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { isOver } from '../records/goods'
import { marketGoods as record, marketOffer } from '../records/market-goods'
import type { Buyer, Goods } from '../world/goods/goods'
import type { Pieces } from '../world/goods/stock'
import type { World } from '../world/index'
import { refuse } from '../world/refusal'

/** The mall's goods share the market's cart. */
export const sold = ({ goods }: World, id: number) => goods.market.byId(id) ?? goods.mall.byId(id)

/** So much of a goods in one of its styles. One that isn't made any more is refused, by the name of its goods among others. */
export function piecesOf(goods: Goods, styleId: number, count: number, isAlone: boolean): Pieces {
  const { name, styles } = goods
  // A goods without options has one style, which nobody has to name.
  const style = styleId ? styles.find(({ id }) => id === styleId) : styles.length === 1 ? styles[0] : undefined
  return { goods, style: style ?? refuse(`${isAlone ? '' : `${name}：`}请重新选择规格`), count }
}

function chosen(world: World, id: number): Goods {
  const goods = sold(world, id)
  return goods && !isOver(world, goods) ? goods : refuse(GONE)
}

/** What goes with a goods: all of its brand. In a category: everything there. */
function company({ world, number }: Call<{ cate_id?: Value; goods_id?: Value }>): Goods[] {
  const goods = world.goods.market.goods.filter(({ withdrawn }) => !withdrawn)
  const category = number('cate_id')
  if (category) return goods.filter(({ categories }) => categories.includes(category))
  const shown = sold(world, number('goods_id'))
  return shown ? goods.filter(({ brand }) => brand === shown.brand) : []
}

/** In the shape of the market's paged lists, each goods as `show` has it for this buyer. */
export function marketPage<Row>(
  { account, number }: Call<{ limit?: Value; page?: Value }>,
  goods: Goods[],
  show: (goods: Goods, buyer?: Buyer) => Row,
) {
  const { rows, pages } = pageOf(goods, number('page', 1), number('limit', 10))
  return { data: rows.map((one) => show(one, account)), last_page: Math.max(1, pages) }
}

/** What the market's page of a goods asks for. */
export const marketGoods = {
  detail(call: Call<{ id: Value }>) {
    const goods = chosen(call.world, call.number('id'))
    if (call.account) call.world.goods.market.tracesOf(call.account.id).viewed.add(goods.id)
    return record(call.world, goods, call.account)
  },
  num: ({ world, me }) => world.carts.count(me().id),
  add(call: Call<{ goods_id: Value; num: Value; rule_id: Value }>) {
    call.world.carts.add(call.me().id, chosen(call.world, call.number('goods_id')), call.number('rule_id'), call.number('num', 1))
    return answer({ msg: '已加入购物车' })
  },
  check: ({ world, me, number }: Call<{ goods_id: Value }>) => world.goods.favouritesOf(me().id).has(number('goods_id')),
  collected_add(call: Call<{ goods_id: Value }>) {
    const { id } = chosen(call.world, call.number('goods_id'))
    call.world.goods.favouritesOf(call.me().id).add(id)
  },
  collected_remove({ world, me, number }: Call<{ goods_id: Value }>) {
    world.goods.favouritesOf(me().id).remove(number('goods_id'))
  },
  allTotalNum: (call: Call<{ cate_id?: Value; goods_id: Value }>) => company(call).length,
  allGoods: (call: Call<{ goods_id: Value; limit: Value; page: Value; cate_id?: Value }>) =>
    marketPage(call, company(call), marketOffer),
} satisfies Handlers
