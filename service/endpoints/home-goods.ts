/*
 * Tells the home pages about one goods and where it can be had. Both handlers start from chosen,
 * which refuses goods that are unknown or withdrawn, so the code after it can rely on having one.
 * channel then answers with series or with market offers, depending on the type asked for.
 */
import type { Value } from '../../src/domain/answers'
import { localDate } from '../../src/domain/dates'
import { goodsChannels } from '../../src/domain/goods/market'
import { GONE } from '../../src/domain/goods/market-goods'
import { inYuan } from '../../src/domain/money/money'
import type { Call, Handlers } from '../handler'
import { seriesRecord } from '../records/draws'
import { marketLabels, marketOffer } from '../records/market-goods'
import type { Goods } from '../world/goods/goods'
import { refuse } from '../world/refusal'
import { seriesFor } from './draws/boxes'

const chosen = ({ world, number }: Call<{ id: Value }>): Goods => {
  const goods = world.goods.byId(number('id'))
  return goods && !goods.withdrawn ? goods : refuse(GONE)
}

/** Where a goods can be had: in the market, its other editions included, or among the prizes of its brand's series. */
function channel(call: Call<{ id: Value; type: Value }>) {
  const { world, number } = call
  const goods = chosen(call)
  // A missing type means the market.
  if (number('type', goodsChannels.market) === goodsChannels.draws) {
    // A series belongs here when its hero is the brand of the goods; the goods itself isn't looked
    // for among the prizes.
    const series = seriesFor(call).filter(({ hero }) => hero === goods.brand)
    return { data: series.map((entry) => seriesRecord(world, entry)) }
  }
  // Editions are the same when brand and subtitle both match; names and prices may differ.
  const isSame = ({ brand, subtitle, withdrawn }: Goods) => brand === goods.brand && subtitle === goods.subtitle && !withdrawn
  return { data: world.goods.market.goods.filter(isSame).map((one) => marketOffer(one, call.account)) }
}

export const homeGoods = {
  /** A goods of the release calendar. */
  wikiDetail(call: Call<{ id: Value }>) {
    const goods = chosen(call)
    // An original price of 0 counts as none, and the current price is shown instead.
    return {
      name: goods.name,
      cover_pic: goods.cover,
      content: goods.description,
      label: marketLabels(goods).map(({ label }) => label),
      company: goods.brand,
      sell_time: localDate(goods.released),
      price: inYuan(goods.originalPrice || goods.price),
      unit: '元',
    }
  },
  goodsSeries: channel,
  goodsInfoV2: channel,
} satisfies Handlers
