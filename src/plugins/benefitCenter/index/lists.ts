import { usePagedList } from '@/composables/asking/paged-list'
import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import type { Endpoint } from '@/domain/answers'
import type { CardMessage, MemberCardOffer } from '@/domain/people/member-card'
import { onPage } from '@/kit/page-hooks'

const LIMIT = 10

/** Grows as the page reaches its end. */
function useListOf<Row extends { id: unknown }>(url: Endpoint<Row[], unknown, { page: number; limit: number; type: number }>) {
  const list = usePagedList<Row, number>(
    async (page, type) => {
      const answer = await obtain({ url, data: { page, limit: LIMIT, type } })
      return { rows: answer.data ?? [], last: (answer.data ?? []).length < LIMIT }
    },
    { idOf: ({ id }) => id },
  )
  onPage('reachBottom', list.more)
  return list
}

export const useOffers = () => useListOf<MemberCardOffer>(api.question.monthlyList)

/** News, or with a type the draws that the person took part in. */
export const useMessages = () => useListOf<CardMessage>(api.question.monthlyMessageList)
