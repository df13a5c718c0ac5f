/*
 * Answers three separate lookups: the districts, the goods search and what is kept for a QR code's
 * token.
 */
import { goodsList } from '../goods-search'
import { refuse, type Handlers } from '../handler'
import { districts } from '../world/districts'

export const defaults = {
  district: () => ({ list: districts }),
  goods_list: goodsList,
  qrcode_parameter: ({ world, text }) => ({ detail: world.codes.get(text('token')) ?? refuse('二维码已失效') }),
} satisfies Handlers<'default'>
