import type { GoodsItem } from '@/domain/goods/goods'
import { phone } from '@/kit'

/** What a tap on a goods of a list does. Its video, where it shows one, has controls of its own. */
export function openGoods({ page_url }: Pick<GoodsItem, 'page_url'>): void {
  if (page_url) void phone.pages.open(page_url)
}
