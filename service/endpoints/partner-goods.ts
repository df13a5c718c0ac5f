/*
 * Answers what the partner's goods page and cart ask: details, delivery, freight and stock.
 * partnerStyle is the common way from a sku to a goods and one of its styles, and refuses what the
 * partner doesn't sell or has withdrawn. linesIn reads the lines that the app sends, and
 * partnerLines runs each of them through partnerStyle, so one bad line refuses the whole request.
 */
import type { Value } from '../../src/domain/answers'
import { DAY, localDate } from '../../src/domain/dates'
import { GONE } from '../../src/domain/goods/market-goods'
import type { PartnerLine, PartnerLines } from '../../src/domain/goods/partner-goods'
import { inYuan } from '../../src/domain/money/money'
import { answer, type Call, type Handlers } from '../handler'
import { partnerGoods as record } from '../records/partner'
import { freightTo, isReached } from '../world/parcels/freight'
import { refuse } from '../world/refusal'

/**
 * In days, added to the present time for the promised date.
 */
const ON_THE_WAY = 2

/** A goods of the partner, in one choice of its options; refused by its name where there are `several`. */
export function partnerStyle({ world }: Pick<Call, 'world'>, sku: unknown, { several = false } = {}) {
  const found = world.goods.byStyle(Number(sku))
  // byStyle looks through goods beyond the partner's, so a style of another shelf has to be turned
  // away here.
  if (!found || !world.goods.partner.byId(found.goods.id)) return refuse(GONE)
  return found.goods.withdrawn ? refuse(several ? `${found.goods.name}：${GONE}` : GONE) : found
}

/** The lines of an order or a cart, as the app sends them: JSON text. */
export function linesIn({ has, records }: Call<PartnerLines>): { sku: number; count: number }[] {
  if (!has('sku_info')) refuse('商品信息有误，请重新选择')
  return records('sku_info').map(({ number }) => ({ sku: number('sku_id'), count: number('sku_num') }))
}

/**
 * With one line the plain refusal is clear enough; from two lines on it carries the name of the
 * goods, so that the buyer knows which one to remove.
 */
export const partnerLines = (call: Call<PartnerLines>) =>
  linesIn(call).map(({ sku, count }, _, { length }) => ({ ...partnerStyle(call, sku, { several: length > 1 }), count }))

/** What the partner's page of a goods asks for. */
export const partnerGoods = {
  // The app gets 1 or 0 where the world keeps true or false.
  jd_config: ({ world: { partner } }) => ({
    balance_purchase: Number(partner.sells),
    exchange: Number(partner.exchanges),
    cance_order: Number(partner.cancels),
    rule: partner.rules,
  }),
  single_goods_detail(call: Call<{ sku_id: Value }>) {
    const { goods, style } = partnerStyle(call, call.text('sku_id'))
    // Visitors without an account can look as well; nothing is noted for them.
    if (call.account) call.world.goods.partner.tracesOf(call.account.id).viewed.add(goods.id)
    return record(goods, style)
  },
  cart_num: ({ world, me }) => ({ num: world.partner.carts.count(me().id) }),
  card_car_add(call: Call<Omit<PartnerLine, 'isSelected'> & { isSelected: Value }>) {
    const { goods, style } = partnerStyle(call, call.text('sku_id'))
    call.world.partner.carts.add(call.me().id, goods, style.id, call.number('sku_num'))
    return answer({ msg: '已加入购物车' })
  },

  /** Whether everything can be brought to an address, and what that costs. */
  change_area(call: Call<PartnerLines & { addressDetailStr: Value }>) {
    call.me()
    const lines = partnerLines(call)
    // Counts pieces, not lines: two of one goods and three of another make 5.
    const pieces = lines.reduce((sum, { count }) => sum + count, 0)
    // Freight depends on the address, the number of pieces, the goods themselves and their worth.
    // Two pieces at 1500 and one at 800 are worth 3800.
    const { freight, addressInfo } = freightTo(
      call.text('addressDetailStr'),
      pieces,
      lines.map(({ goods }) => goods),
      lines.reduce((sum, { style, count }) => sum + style.price * count, 0),
    )
    // need_pay compares the beans with the freight alone; the price of the goods plays no part in
    // it.
    return { addressInfo, totalFreight: inYuan(freight), need_pay: call.me().purse.beans < freight ? 1 : 0 }
  },
  check_area_time(call: Call<{ city_id: Value; county_id: Value; province_id: Value; sku_id: Value; town_id: Value }>) {
    const { goods, style } = partnerStyle(call, call.text('sku_id'))
    // Sold out and out of reach both give an empty text, not a refusal, so the page can still be
    // shown.
    if (!style.stock || !isReached(goods, call.number('province_id'), 'partner')) return { PredictContent: '' }
    // Asked on October 1, this promises October 3.
    const day = localDate(call.world.now() + ON_THE_WAY * DAY)
    return { PredictContent: `现在下单，预计 <b>${day}</b> 前送达` }
  },
  /** What of a family of goods can be had in an area. */
  check_area_limit_list: ({
    world,
    text,
    number,
  }: Call<{ city_id: Value; county_id: Value; province_id: Value; sku_choose_id: Value; sku_id: Value; town_id: Value }>) =>
    text('sku_id')
      .split(',')
      .flatMap((sku) => {
        // An unknown sku is left out, so the answer can be shorter than the question. The sku goes
        // back as the text that was sent, by which the app can match the entries.
        const found = world.goods.byStyle(Number(sku))
        if (!found) return []
        return { sku_id: sku, is_sell: isReached(found.goods, number('province_id'), 'partner'), in_stock: found.style.stock > 0 }
      }),
} satisfies Handlers
