import { inform } from '@/core/dialogs'
import { codes } from '@/domain/api-response'
import { GONE } from '@/domain/goods/market-goods'
import { phone } from '@/kit'

/** What `useChosenGoods` reads; a goods that is no longer there is refused. */
export function thereOrGone<Goods>(goods: Goods | null | undefined): Goods {
  if (!goods) throw { code: codes.refused, msg: GONE }
  return goods
}

/** A goods that is gone says so, and its page closes. */
export async function leaveGone(): Promise<void> {
  await inform(GONE)
  phone.pages.back()
}
