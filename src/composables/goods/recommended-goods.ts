import type { Life } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { need } from '@/core/asking/until-there'
import { codes } from '@/domain/api-response'
import type { GoodsItem } from '@/domain/goods/goods'

/** What people may like who are done with something, or look at a goods; without either, what everybody likes. */
export async function recommendedGoods(
  type?: 'order_pay' | 'order_comment' | 'coupon' | 'goods',
  goods_id?: GoodsItem['id'],
  ask: Life['need'] = need,
): Promise<GoodsItem[]> {
  const data = { ...(type && { type }), ...(goods_id !== undefined && { goods_id }) }
  const answer = await ask({ url: api.goods.new_recommend, data })
  return (answer.code === codes.ok && answer.data?.list) || []
}
