/*
 * Puts the handlers of several modules under one name; where two spreads share a key, the later
 * one wins.
 */
import type { Handlers } from '../handler'
import { advancementRecords } from './advancement'
import { recommendedSeries } from './draws/lists'
import { homeGoods } from './home-goods'
import { releaseCalendar } from './release-calendar'

export const newHome = {
  ...homeGoods,
  ...releaseCalendar,
  ...advancementRecords,
  getRecommendSeries: recommendedSeries,
  // A visitor without an account counts as new, too.
  userNew: ({ account }) => ({ isNew: account && !account.isNew ? 0 : 1 }),
} satisfies Handlers<'newHome'>
