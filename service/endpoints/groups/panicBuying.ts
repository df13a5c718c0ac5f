import type { Value } from '../../../src/domain/answers'
import { localDateTime } from '../../../src/domain/dates'
import { inYuan } from '../../../src/domain/money/money'
import { pageOf, type Call, type Handlers } from '../../handler'
import { NO_END } from '../../records/goods'
import { flashSaleOf, saleStyle, type FlashSaleTime, type Goods } from '../../world/goods/goods'
import { refuse } from '../../world/refusal'
import { saleCheckout } from '../sale-checkout'

/** More than there are: people never ask for a second page. */
const PAGE_SIZE = 500

type OnSale = Goods & { flashSale: FlashSaleTime }

const hasSale = (goods: Goods): goods is OnSale => Boolean(flashSaleOf(goods) && !goods.withdrawn)

const record = ({ id, name, flashSale: { price, from, to } }: OnSale) => ({
  goods_id: id,
  goods_name: name,
  price: inYuan(price),
  // Without an end it has no beginning either.
  limit_buy_begin_at: to === undefined ? NO_END : localDateTime(from),
  limit_buy_end_at: to === undefined ? NO_END : localDateTime(to),
})

export const panicBuying = {
  ...saleCheckout,
  /** The list has a single page: what is on sale, then what will be; of each what the mall sells first. */
  list({ world, number }: Call<{ page: Value }>) {
    const now = world.now()
    const isYetToCome = ({ flashSale: { from } }: OnSale) => Number(from > now)
    const all = [...world.goods.mall.goods, ...world.goods.sale.goods]
      .filter(hasSale)
      .filter(({ flashSale: { to } }) => to === undefined || to > now)
    const { rows } = pageOf(
      all.sort((one, other) => isYetToCome(one) - isYetToCome(other)),
      number('page', 1),
      PAGE_SIZE,
    )
    return { list: rows.map((goods) => ({ ...record(goods), cover_pic: goods.cover })) }
  },
  detail({ world, number }: Call<{ goods_id: Value }>) {
    const goods = world.goods.byId(number('goods_id'))
    if (!goods || !hasSale(goods)) return refuse('该商品已删除或已下架')
    return {
      ...record(goods),
      cover_pic: goods.pictures.map((pic_url) => ({ pic_url })),
      stock: Math.min(goods.flashSale.stock, saleStyle(goods).stock),
      limit_num: 1,
      detail: goods.description,
    }
  },
} satisfies Handlers
