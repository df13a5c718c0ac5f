import type { Handlers } from '../handler'
import { refuse } from '../refusal'

export const vexoPlay = {
  article({ world, number }) {
    const type = number('type')
    const wanted = world.articles.find(({ id, type: about }) => id === number('article_id') || (type && about === type))
    return { article: wanted ?? refuse('文章不存在') }
  },
} satisfies Handlers<'vexoPlay'>
