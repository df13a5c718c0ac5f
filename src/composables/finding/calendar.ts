import { api } from '@/core/api'
import type { FoundEntry } from '@/domain/market'
import type { GoodsSource } from './finder'

const read: GoodsSource<FoundEntry>['read'] = ({ data }) => ({ rows: data, last: !data.length })

/** Goods of the release calendar, and series among them. An empty page is the last. */
export const calendar: GoodsSource<FoundEntry> = {
  ask: (page, { words }) => ({ url: api.newHome.wikiSearchWikiGoods, data: { name: words, page } }),
  read,
}
