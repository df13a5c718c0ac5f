/*
 * Answers what product pages ask: one goods with its details, attributes and poster, its channel
 * material, a reminder, and suggestions to show beside it. Handlers that need one particular goods
 * resolve its id through `chosen`, which refuses the request when nothing is found, so the code
 * after it can rely on a real goods. Suggestions use a plain lookup instead and carry on without a
 * match.
 */
import type { Value } from '../../../src/domain/answers'
import { pageOf, type Call, type Handlers } from '../../handler'
import { goodsAttributes, goodsDetail, goodsItem, goodsPage, isOver, wayInWords } from '../../records/goods'
import type { Goods } from '../../world/goods/goods'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'
import { goodsPoster, posterChoices } from '../posters'

const GONE = '该商品已删除或已下架'
const RECOMMENDATIONS = 10

function chosen(world: World, id: number): Goods {
  return world.goods.byId(id) ?? refuse(GONE)
}

/** How much one goods has to do with another. */
const kinship = (one: Goods, other?: Goods) =>
  other ? Number(one.brand === other.brand) * 2 + Number(one.categories.at(-1) === other.categories.at(-1)) : 0

/** Whoever has a voucher pays nothing, wherever they live. */
const asGift = (item: Goods) => ({ express: wayInWords({ ...item, noDeliveryTo: [] }, '包邮'), goods_coupon_center: [] })

export const goods = {
  detail({ world, number, text, account }: Call<{ id: Value; plugin?: Value }>) {
    const found = chosen(world, number('id'))
    const detail = goodsDetail(world, found, account)
    // The gift fields are spread last so that they win over fields of the same name in the
    // ordinary detail.
    return { goods: text('plugin') === 'exchange' ? { ...detail, ...asGift(found) } : detail }
  },
  attr: (call: Call<{ id: Value; mch_id?: Value }>) =>
    goodsAttributes(call.world, chosen(call.world, call.number('id')), call.account),

  /** What goes with a goods, or else what sells best. */
  new_recommend({ world, number, account }: Call<{ goods_id?: Value; type?: Value }>) {
    const seen = world.goods.mall.byId(number('goods_id'))
    // `filter` makes a new array, so the sort in place leaves the mall's own order alone. A goods
    // with the same brand and last category scores 3 and comes before one sharing only the brand,
    // at 2; equal scores fall back to higher sales. With nothing seen, each score is 0 and sales
    // alone decide.
    const list = world.goods.mall.goods
      .filter((item) => item !== seen && !isOver(world, item) && item.stock > 0)
      .sort((a, b) => kinship(b, seen) - kinship(a, seen) || b.sales - a.sales)
    return { list: pageOf(list, 1, RECOMMENDATIONS).rows.map((item) => goodsItem(item, account)) }
  },

  poster(call: Call<{ goods_id: Value }>) {
    const goods = chosen(call.world, call.number('goods_id'))
    return { config: posterChoices, info: goodsPoster(call, goods, goodsPage(goods.id)) }
  },

  addMaterial: (call: Call<{ goods_id: Value }>) => ({
    media_id: call.world.goods.publish(chosen(call.world, call.number('goods_id')).id),
  }),
  articleUrl: ({ world, text }: Call<{ media_id: Value }>) => ({
    url: world.goods.channelsLink(text('media_id')) ?? refuse('素材不存在，请重新生成'),
  }),

  remind(call: Call<{ goods_id: Value }>) {
    call.world.goods.remind(call.me().id, chosen(call.world, call.number('goods_id')))
    return null
  },
} satisfies Handlers
