/*
 * Searches series and market goods together by name and price. Both are brought into the form of
 * Entry, so that one sort and one paging serve them alike, and only the record inside is sent.
 */
import type { Value } from '../../src/domain/answers'
import type { FoundEntry } from '../../src/domain/goods/market'
import { inYuan } from '../../src/domain/money/money'
import { finder } from '../../src/domain/search'
import { pageOf, type Call, type Handlers } from '../handler'
import { priceOf } from '../records/draws'
import { marketPrice } from '../records/market-goods'
import { priceLimit } from '../request-data'
import { drawCost, pagePlay } from '../world/draws/series'
import { seriesFor } from './draws/boxes'
import { found } from './market-lists'

/**
 * The price in cents and the sales are there for sorting; record is what the app gets.
 */
interface Entry {
  cents: number
  sales: number
  record: FoundEntry
}

/** What the home's search is about, by the names of its tabs. */
const orders: Record<string, (entry: Entry) => number> = { price: ({ cents }) => cents, sales: ({ sales }) => sales }
const AWARDS = 'award'

/** Everything that the home can find: series first, then goods. */
export const homeSearch = {
  search(call: Call<{ goodsName: Value; maxPrice: Value; minPrice: Value; page: Value; prop: Value; sort: Value }>) {
    const { number, text } = call
    const words = text('goodsName')
    const isNamed = finder(words)
    // The defaults step in only for undefined, so a limit of 0 stays 0. Both limits are inclusive
    // for series.
    const [lowest = 0, highest = Infinity] = [priceLimit(text('minPrice')), priceLimit(text('maxPrice'))]
    const series = seriesFor(call)
      .filter((one) => isNamed(one.name) && drawCost(one) >= lowest && drawCost(one) <= highest)
      .map((one) => {
        const { id, name, boxes, pictures } = one
        const shown = { id, seriesId: id, name, playId: pagePlay(one), ...priceOf(one) }
        // The number of boxes stands in for sales when series are sorted among goods.
        return { cents: drawCost(one), sales: boxes, record: { ...shown, pic: pictures.cover, pic_url_2: pictures.detail } }
      })
    const goods = found(call, words, text('minPrice'), text('maxPrice')).map((one) => {
      const { id, name, sales, cover } = one
      const cents = marketPrice(one, call.account)
      return { cents, sales, record: { id, uuid: id, name, price: inYuan(cents), pic: cover } }
    })
    const entries: Entry[] = text('prop') === AWARDS ? series : [...series, ...goods]
    const by = call.choice('prop', orders)
    // Anything but 'desc' sorts upwards. For 500 and 300 cents, desc gives -1 * (500 - 300) =
    // -200, so 500 comes first.
    const way = text('sort') === 'desc' ? -1 : 1
    // Without a known order the list stays as built, series before goods. The sort is stable, so
    // equal entries keep that order too.
    if (by) entries.sort((one, other) => way * (by(one) - by(other)))
    return pageOf(entries, number('page', 1)).rows.map(({ record }) => record)
  },
} satisfies Handlers
