/*
 * Lists the dated notices page by page and opens a single article by id or type, undated ones
 * included.
 */
import { pageOf, type Handlers } from '../handler'
import { refuse } from '../refusal'
import type { World } from '../world/index'

/** The notice board, the newest first. */
export const notices = ({ articles }: World) => articles.filter(({ at }) => at)

export const article = {
  list: ({ world, number }) => ({ list: pageOf(notices(world), number('page', 1)).rows }),
  detail({ world, number }) {
    // The test of `type` keeps articles without one from matching a request whose type comes out
    // as 0.
    const wanted = world.articles.find(({ id, type }) => id === number('article_id') || (type && type === number('type')))
    return { article: wanted ?? refuse('文章不存在') }
  },
} satisfies Handlers<'article'>
