import { goodsList } from '../goods-search'
import type { Handlers } from '../handler'
import { districts } from '../world/districts'

export const defaults = {
  district: () => ({ list: districts }),
  goods_list: goodsList,
} satisfies Handlers<'default'>
