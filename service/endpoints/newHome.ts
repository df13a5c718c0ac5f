import type { Handlers } from '../handler'
import { recommendedSeries } from './draws/lists'
import { homeGoods } from './home-goods'

export const newHome = {
  ...homeGoods,
  getRecommendSeries: recommendedSeries,
  userNew: ({ account }) => ({ isNew: account && !account.isNew ? 0 : 1 }),
} satisfies Handlers<'newHome'>
