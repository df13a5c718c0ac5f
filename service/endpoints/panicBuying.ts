/*
 * Lists and shows the goods that have a flash sale and are not withdrawn. Both handlers pass their
 * goods through hasSale, which also narrows the type, so that record can read flashSale without
 * asking again.
 */
import { localDateTime } from '../../src/domain/dates'
import { pageOf, type Handlers } from '../handler'
import { refuse } from '../refusal'
import { yuan } from '../world/bank'
import type { FlashSaleTime, Goods } from '../world/goods'
import { NO_END } from '../goods-records'

type OnSale = Goods & { flashSale: FlashSaleTime }

const hasSale = (goods: Goods): goods is OnSale => Boolean(goods.flashSale && !goods.withdrawn)

/**
 * `to` may be undefined for a sale without an end; the app then gets NO_END in place of a date.
 */
const record = ({ id, name, flashSale: { price, from, to } }: OnSale) => ({
  goods_id: id,
  goods_name: name,
  price: yuan(price),
  limit_buy_begin_at: localDateTime(from),
  limit_buy_end_at: to === undefined ? NO_END : localDateTime(to),
})

export const panicBuying = {
  // Goods of the sale shelf come before those of the mall, and pages are cut from both together.
  list: ({ world, number }) => ({
    list: pageOf([...world.goods.sale.goods, ...world.goods.mall.goods].filter(hasSale), number('page', 1)).rows.map((goods) => ({
      ...record(goods),
      cover_pic: goods.cover,
    })),
  }),
  detail({ world, number }) {
    const goods = world.goods.byId(number('goods_id'))
    // Unknown, withdrawn and no longer on sale all get the same answer.
    if (!goods || !hasSale(goods)) return refuse('该商品已删除或已下架')
    return {
      ...record(goods),
      cover_pic: goods.pictures.map((pic_url) => ({ pic_url })),
      stock: goods.flashSale.stock,
      limit_num: 1,
      detail: goods.description,
    }
  },
} satisfies Handlers<'panicBuying'>
