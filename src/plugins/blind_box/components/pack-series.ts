import { usePagedList } from '@/composables/paged-list'
import { api } from '@/core/api'
import { obtain } from '@/core/request'
import type { BoxSeries } from '@/domain/series'
import { appIdentity } from '@/siteinfo'

/** The series whose packs hold the same kind of thing: `plays.cardPacks` or `plays.goodsPacks`. */
export const usePackSeries = () =>
  usePagedList<BoxSeries, number>(async (page, playId) => {
    const data = { page, appid: appIdentity.appid, playId }
    const answer = await obtain({ url: api.question.infiniteNum, data })
    return { rows: answer.data, last: !answer.data.length }
  })
