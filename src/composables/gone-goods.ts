import { inform } from '@/core/dialogs'
import { codes, type ApiResponse } from '@/domain/api-response'
import { GONE } from '@/domain/market-goods'
import { phone } from '@/kit'

/** For `useChosenGoods`: a goods that is no longer there says so, and its page closes. */
export const goneGoods = {
  read<Goods>({ data }: ApiResponse<Goods | null>): Goods {
    if (!data) throw { code: codes.refused, msg: GONE }
    return data
  },
  async refusal(): Promise<void> {
    await inform(GONE)
    phone.pages.back()
  },
}
