/*
 * Answers for a calendar of releases: its top categories, the goods of one month grouped by day,
 * and a search by name. The month and the search both start from inCalendar, so withdrawn goods
 * show up in neither. The search also takes in the series that seriesFor gives for the call, and
 * lists them ahead of the goods.
 */
import type { Value } from '../../src/domain/answers'
import { momentOf } from '../../src/domain/dates'
import type { FoundEntry } from '../../src/domain/goods/market'
import { inYuan } from '../../src/domain/money/money'
import { finder } from '../../src/domain/search'
import { pageOf, type Call, type Handlers } from '../handler'
import { priceOf } from '../records/draws'
import { marketPrice } from '../records/market-goods'
import { pagePlay } from '../world/draws/series'
import type { Goods } from '../world/goods/goods'
import { grouped } from '../world/grouped'
import { seriesFor } from './draws/boxes'

/** What came out on a day, or will. */
interface ReleaseDay {
  date: string
  data: { id: number; pic: string; name: string; remark: string }[]
}

const inCalendar = ({ world }: Call): Goods[] => world.goods.market.goods.filter(({ withdrawn }) => !withdrawn)

export const releaseCalendar = {
  wikiCate: ({ world }) => world.goods.market.within(0).map(({ id, name, picture }) => ({ id, title: name, icon: picture })),

  /** The releases of a month such as "2026-3", day by day. */
  wikiGoods(call: Call<{ cate_id: Value; date: Value }>): ReleaseDay[] {
    // Both "2026-3" and "2026-03" become 2026 and 3. A part that is missing or no number equals no
    // year or month, so such a date finds nothing instead of failing.
    const [year, month] = call.text('date').split('-').map(Number)
    const category = call.number('cate_id')
    const found = inCalendar(call).filter(({ released, categories }) => {
      const day = momentOf(released)
      return day.year === year && day.month === month && categories.includes(category)
    })
    // The filter has already fixed year and month, so the day number alone is enough as a key. The
    // days are compared as numbers, which puts 9 before 10.
    return grouped(found, ({ released }) => momentOf(released).day)
      .sort(([one], [other]) => one - other)
      .map(([day, goods]) => ({
        date: `${month}月${day}日`,
        data: goods.map(({ id, cover, name, subtitle }) => ({ id, pic: cover, name, remark: subtitle })),
      }))
  },

  /** Goods and series whose names hold the words. */
  wikiSearchWikiGoods(call: Call<{ name: Value; page: Value }>) {
    const isNamed = finder(call.text('name'))
    const series = seriesFor(call)
      .filter(({ name }) => isNamed(name))
      .map((one) => ({
        id: one.id,
        name: one.name,
        playId: pagePlay(one),
        ...priceOf(one),
        pic: one.pictures.cover,
        pic_url_2: one.pictures.detail,
      }))
    const goods = inCalendar(call)
      .filter(({ name }) => isNamed(name))
      .map((one) => ({ id: one.id, name: one.name, price: inYuan(marketPrice(one, call.account)), pic: one.cover }))
    // Both lists are joined before the page is cut, so one page can hold the last series and the
    // first goods.
    return pageOf<FoundEntry>([...series, ...goods], call.number('page', 1)).rows
  },
} satisfies Handlers
