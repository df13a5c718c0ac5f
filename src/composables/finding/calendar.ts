import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { goodsSource } from './finder'

/** Goods of the release calendar, and series among them. An empty page is the last. */
export const calendar = goodsSource({
  ask: (page, { words }) => prepared({ url: api.newHome.wikiSearchWikiGoods, data: { name: words, page } }),
  read: ({ data }) => ({ rows: data, last: !data.length }),
})
