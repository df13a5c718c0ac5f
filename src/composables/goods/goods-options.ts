import { tell } from '@/composables/asking/action'
import { useLookUp } from '@/composables/asking/look-up'
import { api } from '@/core/asking/api'
import { request, type RequestFailure } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import type { GoodsDetail, GoodsItem } from '@/domain/goods/goods'

/** A list's goods, complete enough for the attribute picker. */
export type PickableGoods = GoodsItem & Partial<Omit<GoodsDetail, keyof GoodsItem>>

/** Asks what can be chosen of a goods. The list's own record keeps the answer; a refusal is told and gives nothing. */
export function useGoodsOptions() {
  const lookUp = useLookUp()

  return async (goods: GoodsItem): Promise<PickableGoods | undefined> => {
    const asked = request({ url: api.goods.attr, data: { id: goods.id, mch_id: goods.mch_id } })
    const answer = await lookUp(asked.catch((failure: RequestFailure) => failure))
    if ('code' in answer && answer.code === codes.ok) return Object.assign(goods, answer.data)
    tell(answer.msg)
    return undefined
  }
}

/** Where a picked goods is priced and ordered; the mall's own goods leave it to the picker. */
export const orderEndpoints = ({ sign }: GoodsItem) =>
  sign === 'mch' ? { previewUrl: api.mch.order_preview, submitUrl: api.mch.order_submit } : { previewUrl: '', submitUrl: '' }
