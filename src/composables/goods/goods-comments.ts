/*
 * Asks for one page of a goods' comments with the caller's query passed on as it is; nothing is
 * caught here, so a rejection of `obtain` reaches the caller.
 */
import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import type { CommentFilter, GoodsComment } from '@/domain/goods/goods'

export interface CommentPage {
  list: GoodsComment[]
  pagination: { page_count: number }
  comment_count: CommentFilter[]
}

/** A page of what buyers say about a goods. */
export async function loadComments(query: {
  goods_id: number | string
  status?: number | string
  page?: number
  limit?: number
}): Promise<CommentPage> {
  const answer = await obtain({ url: api.order.appraise, data: query })
  return answer.data
}
