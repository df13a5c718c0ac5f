import type { Handlers } from '../handler'
import { recommendedSeries } from './draws/lists'

export const newHome = {
  getRecommendSeries: recommendedSeries,
  userNew: ({ account }) => ({ isNew: account && !account.isNew ? 0 : 1 }),
} satisfies Handlers<'newHome'>
