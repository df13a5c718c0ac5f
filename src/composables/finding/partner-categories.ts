import { usePagedList } from '@/composables/asking/paged-list'
import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'

/** A category of the partner, on one of its three levels. */
export interface PartnerCategory {
  id: number | string
  category_id: number | string
  category_name: string
  image: string
}

const PAGE_SIZE = '10'

/** The categories of a level, ten at a time, with the number of pages beside them; `reload` takes the one above them. */
export const usePartnerCategories = (level: 1 | 2 | 3) =>
  usePagedList<PartnerCategory, number | string | undefined, number>(async (page, parent_id) => {
    const data = { ...(parent_id !== undefined && { parent_id }), page, limit: PAGE_SIZE, level }
    const answer = await obtain({ url: api.jd.tabsList, data })
    if (Array.isArray(answer.data)) return { rows: answer.data, last: true, beside: 1 }
    const pages = Number(answer.data.pagination.page_count)
    return { rows: answer.data.list, last: page >= pages, beside: pages }
  })
