import { api } from '@/core/asking/api'
import type { Sku } from '@/domain/goods/goods'
import type { OrderEntry } from '@/domain/sales/order-form'
import { phone } from '@/kit'

/** A goods that somebody has won. */
export interface WonGoods {
  id: number | string
  attr: Sku['attr_list']
  attr_id: number | string
}

/** What proves the win, and the campaign that it belongs to. */
type Proof = Pick<OrderEntry, 'pond_id'> | Pick<OrderEntry, 'reward_log_id'>

const CHECKOUT = '/pages/order-submit/order-submit'

/** Lets somebody order what they have won, at no cost. */
export function claimGoods({ id, attr, attr_id }: WonGoods, proof: Proof): Promise<boolean> {
  const goods = { id, attr, num: 1, goods_attr_id: attr_id }
  const isPond = 'pond_id' in proof
  const { order_preview, order_submit } = isPond ? api.pond : api.fission
  return phone.pages.open(CHECKOUT, {
    mch_list: [{ mch_id: 0, ...proof, goods_list: [isPond ? { ...goods, cart_id: 0 } : { ...goods, cat_id: 0 }] }],
    preview_url: order_preview,
    submit_url: order_submit,
    plugin: isPond ? undefined : 'fission',
  })
}
