/*
 * Answers with the districts, a search for goods and the details behind a QR code.
 */
import type { Value } from '../../../src/domain/answers'
import type { Call, Handlers } from '../../handler'
import { districts } from '../../world/parcels/districts'
import { refuse } from '../../world/refusal'
import { goodsList } from '../goods-search'

export const defaults = {
  district: () => ({ list: districts }),
  goods_list: goodsList,
  // A print is kept as a function, so its detail is worked out when the code is read.
  qrcode_parameter: ({ world, text }: Call<{ token: Value }>) => ({
    detail: world.prints.get(text('token'))?.() ?? refuse('二维码已失效'),
  }),
} satisfies Handlers
