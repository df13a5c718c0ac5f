import { goodsAddress, type GoodsItem } from '@/domain/goods'
import { phone } from '@/kit'
import { store } from '@/store'

/** What a tap on a goods of a list does. */
export function openGoods(goods: Pick<GoodsItem, 'video_url' | 'page_url'>): void {
  const target = goodsAddress(goods, store.getters['mallConfig/getVideo'])
  if (target) void phone.pages.open(target)
}
