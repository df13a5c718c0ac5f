import { api } from '@/core/api'
import type { RequestOptions } from '@/core/request'
import { address } from '@/kit/query'

/** Where a catalogue keeps its words to search for, and which page shows what they find. */
export interface WordLists {
  hot: RequestOptions
  readHot: (data: any) => string[]
  past: RequestOptions
  readPast: (data: any) => string[]
  clear: RequestOptions
  results: (words: string, query: { icon: string; pageType: string }) => string
}

const partner: WordLists = {
  hot: { url: api.jd.search_hot_all },
  readHot: (data: string[]) => data,
  past: { url: api.jd.user_search },
  readPast: (data: { keyword: string }[]) => data.map(({ keyword }) => keyword),
  clear: { url: api.jd.clear_search, method: 'POST' },
  results: (category_name, { icon }) =>
    address('/plugins/jingdong/goodsMore/goodsMore', { parms: { category_name, idIndex: 1, ...(icon && { icon }) } }),
}

const market: WordLists = {
  hot: { url: api.vexo_shopping_market.home_word },
  readHot: (data: { keyword: string }[]) => data.map(({ keyword }) => keyword),
  past: { url: api.vexo_shopping_market.searchLog },
  readPast: (data: { search_text: string }[]) => data.map(({ search_text }) => search_text),
  clear: { url: api.vexo_shopping_market.home_clear },
  results: (searchName, { pageType }) =>
    address('/plugins/jingdong/vexo_shopping_search/vexo_shopping_search', {
      searchName,
      pageType: pageType === 'home' ? pageType : undefined,
    }),
}

/** "vexo" is the app's own market, anything else the partner. */
export const wordLists = (mode: string): WordLists => (mode === 'vexo' ? market : partner)
