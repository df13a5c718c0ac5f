import type { Handlers } from '../handler'
import { recommendedSeries } from './draws/lists'
import { homeGoods } from './home-goods'
import { releaseCalendar } from './release-calendar'

export const newHome = {
  ...homeGoods,
  ...releaseCalendar,
  getRecommendSeries: recommendedSeries,
  userNew: ({ account }) => ({ isNew: account && !account.isNew ? 0 : 1 }),
} satisfies Handlers<'newHome'>
