/*
 * Brings two differently shaped browsing histories, the partner's and the market's, into one form:
 * days, each with its goods. A catalogue pairs the requests that fetch and clear a history with
 * the reader for its answer. Both readers take their headings from dayTitle, so whoever draws the
 * days needn't know which endpoint they came from.
 */
import { marketGoodsPage } from '@/composables/finding/market'
import { partnerGoodsPage } from '@/composables/finding/partner'
import { api } from '@/core/asking/api'
import { prepared, type PreparedRequest } from '@/core/asking/prepared'
import { localDate, momentOf, readDate } from '@/domain/dates'
import { serverNow } from '@/kit/clock'

export interface SeenGoods {
  id: number | string
  picture: string
  name: string
  price: number | string
  page: string
}

export interface SeenDay {
  title: string
  goods: SeenGoods[]
}

interface History {
  ask: PreparedRequest
  clear: PreparedRequest
  read: (data: any) => SeenDay[]
}

/** A list whose reader fits what its endpoint answers. */
const history = <T>(list: { ask: PreparedRequest<T>; clear: PreparedRequest; read: (data: T) => SeenDay[] }): History => list

/** "今天", or the month and the day. */
function dayTitle(date: string, now = serverNow()): string {
  // With 5 March on the server's clock, goods seen on 5 March stand under "今天" and those of 4
  // March under "3月4日".
  const time = readDate(date)
  if (localDate(time) === localDate(now)) return '今天'
  const { month, day } = momentOf(time)
  return `${month}月${day}日`
}

export const catalogues: Record<'partner' | 'market', History> = {
  partner: history({
    ask: prepared({ url: api.jd.jd_footprint }),
    clear: prepared({ url: api.jd.clean_footprint, method: 'POST' }),
    // The keys of the answer are dropped and the heading comes from the first entry. Empty or
    // absent lists have to go first, because `entries[0].date` would throw on them.
    read: (data) =>
      Object.values(data)
        .filter((entries) => entries?.length)
        .map((entries) => ({
          title: dayTitle(entries[0].date),
          goods: entries.map(({ id, sku_id, image, sku_name, price }) => ({
            id,
            picture: image,
            name: sku_name,
            price,
            page: partnerGoodsPage(sku_id),
          })),
        })),
  }),
  market: history({
    ask: prepared({ url: api.vexo_shopping_market.footprint_list }),
    clear: prepared({ url: api.vexo_shopping_market.footprint_clear, method: 'POST' }),
    // Here the day brings its own date, so a day with an empty list is kept.
    read: (data) =>
      data.map(({ date, list }) => ({
        title: dayTitle(date),
        goods: list.map(({ id, goods_id, cover_pic, title, price }) => ({
          id,
          picture: cover_pic,
          name: title,
          price,
          page: marketGoodsPage(goods_id),
        })),
      })),
  }),
}
