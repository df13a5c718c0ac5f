import { api } from '@/core/asking/api'
import { needData } from '@/core/asking/until-there'
import type { GoodsItem } from '@/domain/goods/goods'

/** What people may like who are done with something, or look at a goods; without either, what everybody likes. */
export async function recommendedGoods(
  type?: 'order_pay' | 'order_comment' | 'coupon' | 'goods',
  goods_id?: GoodsItem['id'],
): Promise<GoodsItem[]> {
  const data = { ...(type && { type }), ...(goods_id !== undefined && { goods_id }) }
  return (await needData({ url: api.goods.new_recommend, data }))?.list ?? []
}
