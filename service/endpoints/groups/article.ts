import type { Value } from '../../../src/domain/answers'
import { pageOf, type Call, type Handlers } from '../../handler'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'
import { buyCard } from '../electronic-cards'

/** The notice board, the newest first. */
export const notices = ({ articles }: World) => articles.filter(({ at }) => at)

/** The text that is asked for by its number, or by what it is about. */
export function articleIn({ world, number }: Call<{ article_id?: Value; type?: Value }>) {
  const [wanted, about] = [number('article_id'), number('type')]
  const found = world.articles.find(({ id, type }) => (wanted || !about ? id === wanted : type === about))
  return { article: found ?? refuse('文章不存在') }
}

export const article = {
  list: ({ world, number }: Call<{ page: Value }>) => ({ list: pageOf(notices(world), number('page', 1)).rows }),
  detail: articleIn,
} satisfies Handlers

export const market = { get_article: articleIn, card_coupon_place: buyCard } satisfies Handlers
