import { api } from '@/core/asking/api'
import { prepared, type PreparedRequest } from '@/core/asking/prepared'
import { need } from '@/core/asking/until-there'
import type { Endpoint } from '@/domain/answers'
import { codes } from '@/domain/api-response'
import { linkTo } from '@/kit/query'

/** Asks for some words to search by; gives nothing when the answer gets lost. */
type Words = () => Promise<string[] | undefined>

/** Where a catalogue keeps its words to search for, and which page shows what they find. */
export interface WordLists {
  hot: Words
  past: Words
  clear: PreparedRequest
  results: (words: string, query: { icon: string; pageType: string }) => string
}

const words =
  <Entry>(url: Endpoint<Entry[]>, read: (entry: Entry) => string): Words =>
  async () => {
    const { code, data } = await need({ url })
    return code === codes.ok && Array.isArray(data) ? [...new Set(data.map(read))] : undefined
  }

const partner: WordLists = {
  hot: words(api.jd.search_hot_all, (word) => word),
  past: words(api.jd.user_search, ({ keyword }) => keyword),
  clear: prepared({ url: api.jd.clear_search, method: 'POST' }),
  results: (category_name, { icon }) =>
    linkTo('/plugins/jingdong/goodsMore/goodsMore', { parms: { category_name, idIndex: 1, ...(icon && { icon }) } }),
}

const market: WordLists = {
  hot: words(api.vexo_shopping_market.home_word, ({ keyword }) => keyword),
  past: words(api.vexo_shopping_market.searchLog, ({ search_text }) => search_text),
  clear: prepared({ url: api.vexo_shopping_market.home_clear }),
  results: (searchName, { pageType }) =>
    linkTo('/plugins/jingdong/vexo_shopping_search/vexo_shopping_search', {
      searchName,
      pageType: pageType === 'home' ? pageType : undefined,
    }),
}

/** "vexo" is the app's own market, anything else the partner. */
export const wordLists = (mode: string): WordLists => (mode === 'vexo' ? market : partner)
