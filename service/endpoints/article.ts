import { refuse, type Handlers } from '../handler'

export const article = {
  detail({ world, number }) {
    const wanted = world.articles.find(({ id, type }) => id === number('article_id') || (type && type === number('type')))
    return { article: wanted ?? refuse('文章不存在') }
  },
} satisfies Handlers<'article'>
