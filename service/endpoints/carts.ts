import { inYuan } from '../../src/domain/money'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { choiceOf, isOver } from '../records/goods'
import { partnerName } from '../records/partner'
import type { CartLine } from '../world/goods/carts'
import { memberPrice, styleName } from '../world/goods/goods'
import type { World } from '../world/index'
import { freightFor } from '../world/parcels/freight'
import { linesIn } from './partner-goods'

/** How a count is changed in the market. */
const changes = { more: 1, fewer: 2, set: 3 } as const

/** Why a line can't be ordered any more; nothing while it can. */
const trouble = (world: World, { goods, style }: CartLine) => (isOver(world, goods) ? '已下架' : style.stock < 1 ? '已售罄' : '')

const marketLine = ({ world, account }: Call, line: CartLine) => {
  const { id, goods, style, count } = line
  return {
    id,
    goods_id: goods.id,
    rule_id: goods.attrGroups.length ? style.id : '0',
    goods_num: count,
    title: goods.name,
    images: style.picture,
    rule: [trouble(world, line), styleName(goods, style)].filter(Boolean).join(' '),
    price: inYuan(style.price),
    // For the mall, which sorts its cart by shop and by the way that goods travel.
    mch_id: 0,
    mch_name: '商城自营',
    delivery: goods.delivery,
    price_member: inYuan(memberPrice(goods, style, account)),
    attr_list: choiceOf(goods, style),
    attr_id: style.id,
  }
}

/** The cart that the market and the mall share, line by line. */
export const marketCart = {
  list(call) {
    const { rows, pages } = pageOf(call.world.carts.of(call.me().id), call.number('page', 1), call.number('limit', 10))
    return { data: rows.map((line) => marketLine(call, line)), last_page: Math.max(1, pages) }
  },
  change({ world, me, number }) {
    const by = { [changes.more]: 1, [changes.fewer]: -1 }[number('type')]
    const count = world.carts.change(me().id, number('id'), (present) => (by ? present + by : number('num')))
    return answer({ msg: '修改成功', data: { goods_num: count } })
  },
  rmOne({ world, me, text }) {
    const ids = text('ids').split(',').map(Number)
    world.carts.remove(me().id, ({ id }) => ids.includes(id))
    return answer({ msg: '删除成功' })
  },
  rmAll({ world, me }) {
    world.carts.remove(me().id, () => true)
    return answer({ msg: '购物车已清空' })
  },
} satisfies Handlers<'vexo_shopping_market'>

/** The partner's cart, which the app sends back as a whole. */
export const partnerCart = {
  cart_detail: ({ world, me }) =>
    world.partner.carts.of(me().id).map((line) => ({
      sku_id: line.style.id,
      sku_name: [trouble(world, line), partnerName(line.goods, line.style)].filter(Boolean).join(' '),
      image: line.style.picture,
      sellPrice: inYuan(line.style.price),
      sku_num: line.count,
      isSelected: 0,
    })),
  /** `changed` names what the app has touched: all else may have been changed from another phone. Without it everything counts. */
  car_edit(call) {
    const userId = call.me().id
    const { carts } = call.world.partner
    const lines = linesIn(call)
    const changed = call.data.changed === undefined ? undefined : call.text('changed').split(',').map(Number)
    const isTouched = (sku: number) => changed?.includes(sku) ?? true
    carts.remove(userId, ({ style }) => isTouched(style.id) && !lines.some(({ sku }) => sku === style.id))
    for (const { sku, count } of lines) if (isTouched(sku) && count >= 1) carts.setStyle(userId, sku, count)
  },
} satisfies Handlers<'jd'>

/** What bringing the partner's goods will cost, as far as their price and number tell. */
export const partnerFreight = {
  jdFreightCalculation: ({ cents, number }) => inYuan(freightFor('partner', cents('price'), number('num', 1))),
} satisfies Handlers<'question'>
