import type { Value } from '../../src/domain/answers'
import { cartChanges } from '../../src/domain/goods/market'
import type { MarketCartLine } from '../../src/domain/goods/market-goods'
import type { PartnerLine, PartnerLines } from '../../src/domain/goods/partner-goods'
import { inYuan } from '../../src/domain/money/money'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { choiceOf } from '../records/goods'
import { aheadInWords } from '../records/market-goods'
import { partnerName } from '../records/partner'
import type { CartLine } from '../world/goods/carts'
import { memberPrice, styleName } from '../world/goods/goods'
import { freightFor } from '../world/parcels/freight'
import { linesIn } from './partner-goods'

/** Why a line can't be ordered as it stands; nothing while it can. */
const troubleOf = ({ world, me }: Call, line: CartLine): string => world.stock.objectionTo(me().id, line) ?? ''

const marketLine = (call: Call, line: CartLine): MarketCartLine => {
  const { id, goods, style, count } = line
  return {
    id,
    goods_id: goods.id,
    rule_id: goods.attrGroups.length ? style.id : '0',
    goods_num: count,
    title: goods.name,
    images: style.picture,
    rule: [styleName(goods, style), aheadInWords(goods)].filter(Boolean).join(' '),
    price: inYuan(memberPrice(goods, style, call.account)),
    min_number: goods.least,
    trouble: troubleOf(call, line),
    has_deposit: goods.preSale?.deposit ? 1 : 0,
    // For the mall, which sorts its cart by shop and by the way that goods travel.
    mch_id: 0,
    mch_name: '商城自营',
    delivery: goods.delivery,
    attr_list: choiceOf(goods, style),
    attr_id: style.id,
  }
}

/** The cart that the market and the mall share, line by line. */
export const marketCart = {
  list(call: Call<{ limit: Value; page: Value }>) {
    const { rows, pages } = pageOf(call.world.carts.of(call.me().id), call.number('page', 1), call.number('limit', 10))
    return { data: rows.map((line) => marketLine(call, line)), last_page: Math.max(1, pages) }
  },
  change(call: Call<{ id: Value; num: Value; type: Value }>) {
    const { world, me, number } = call
    const by = { [cartChanges.more]: 1, [cartChanges.fewer]: -1 }[number('type')]
    const line = world.carts.change(me().id, number('id'), (present) => (by ? present + by : number('num')))
    return answer({ msg: '修改成功', data: { goods_num: line.count, trouble: troubleOf(call, line) } })
  },
  rmOne({ world, me, numbers }: Call<{ ids: Value }>) {
    const ids = numbers('ids')
    world.carts.remove(me().id, ({ id }) => ids.includes(id))
    return answer({ msg: '删除成功' })
  },
  rmAll({ world, me }) {
    world.carts.remove(me().id, () => true)
    return answer({ msg: '购物车已清空' })
  },
} satisfies Handlers

const partnerLines = (call: Call): PartnerLine[] =>
  call.world.partner.carts.of(call.me().id).map((line) => ({
    sku_id: line.style.id,
    sku_name: partnerName(line.goods, line.style),
    image: line.style.picture,
    sellPrice: inYuan(line.style.price),
    sku_num: line.count,
    lowestBuy: line.goods.least,
    trouble: troubleOf(call, line),
  }))

/** The partner's cart, which the app sends back as a whole. */
export const partnerCart = {
  cart_detail: partnerLines,
  /** `changed` names what the app has touched: all else may have been changed from another phone. Without it everything counts. */
  car_edit(call: Call<PartnerLines & { changed?: Value }>) {
    const userId = call.me().id
    const { carts } = call.world.partner
    const lines = linesIn(call)
    const changed = call.has('changed') ? call.numbers('changed') : undefined
    const isTouched = (sku: number) => changed?.includes(sku) ?? true
    carts.remove(userId, ({ style }) => isTouched(style.id) && !lines.some(({ sku }) => sku === style.id))
    for (const { sku, count } of lines) if (isTouched(sku) && count >= 1) carts.setStyle(userId, sku, count)
    return partnerLines(call)
  },
} satisfies Handlers

/** What bringing the partner's goods will cost, as far as their price and number tell. */
export const partnerFreight = {
  jdFreightCalculation: ({ cents, number }: Call<{ num: Value; price: Value }>) =>
    inYuan(freightFor('partner', cents('price'), number('num', 1))),
} satisfies Handlers
