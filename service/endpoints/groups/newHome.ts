/*
 * Assembles the home page's handlers from several groups, where a later spread wins over an
 * earlier one with the same key, and tells as 1 or 0 whether the visitor is a newcomer.
 */
import type { Handlers } from '../../handler'
import { advancementRecords } from '../advancement'
import { recommendedSeries } from '../draws/lists'
import { homeGoods } from '../home-goods'
import { homeSearch } from '../home-search'
import { partnerShopCheckout } from '../partner-shop'
import { releaseCalendar } from '../release-calendar'
import { frontCategories } from '../shop-front'

export const newHome = {
  ...homeGoods,
  ...homeSearch,
  ...releaseCalendar,
  ...advancementRecords,
  ...frontCategories,
  ...partnerShopCheckout,
  getRecommendSeries: recommendedSeries,
  // `account` may be missing here, so `isNew` has to cope with a visitor who has none.
  userNew: ({ world, account }) => ({ isNew: world.newcomers.isNew(account) ? 1 : 0 }),
} satisfies Handlers
