import { goodsList } from '../goods-search'
import type { Handlers } from '../../handler'
import { refuse } from '../../world/refusal'
import { districts } from '../../world/parcels/districts'

export const defaults = {
  district: () => ({ list: districts }),
  goods_list: goodsList,
  qrcode_parameter: ({ world, text }) => ({ detail: world.prints.get(text('token')) ?? refuse('二维码已失效') }),
} satisfies Handlers<'default'>
