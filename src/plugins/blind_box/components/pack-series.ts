import { usePagedList } from '@/composables/asking/paged-list'
import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import type { BoxSeries } from '@/domain/draws/series'
import { appIdentity } from '@/siteinfo'

/** The series whose packs hold the same kind of thing: `plays.cardPacks` or `plays.goodsPacks`. */
export const usePackSeries = () =>
  usePagedList<BoxSeries, number>(async (page, playId) => {
    const data = { page, appid: appIdentity.appid, playId }
    const answer = await obtain({ url: api.question.infiniteNum, data })
    return { rows: answer.data, last: !answer.data.length }
  })
