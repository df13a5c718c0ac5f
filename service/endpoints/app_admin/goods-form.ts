import type { AttrGroup } from '../../../src/domain/goods/goods'
import { inYuan } from '../../../src/domain/money/money'
import { choiceOf, waysToBuyers } from '../../records/goods'
import type { GoodsPlan, StylePlan } from '../../world/goods/changes'
import type { Goods, GoodsStyle } from '../../world/goods/goods'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'
import { centsIn, numberIn, textOf, wholeIn } from './numbers'

export type Form = Record<string, any>

const rowOf = (goods: Goods, style: GoodsStyle) => ({
  id: style.id,
  attr_list: choiceOf(goods, style),
  price: inYuan(style.price),
  stock: style.stock,
  /** What it was when the merchant began: pieces sold meanwhile stay sold. */
  stock_before: style.stock,
  no: style.no ?? `VX${style.id}`,
  weight: style.weight,
})

/** A goods as the merchant's form has it. */
export function goodsForm(world: World, goods: Goods): Form {
  const { attrGroups, styles, categories, coupons = [], promises, limit } = goods
  const { attr_list: _, ...only } = rowOf(goods, styles[0])
  return {
    // A goods without attributes has the one row's values for itself.
    ...only,
    style_id: only.id,
    id: goods.id,
    edition: world.editions.mark(`goods/${goods.id}`),
    name: goods.name,
    subtitle: goods.subtitle,
    pic_url: goods.pictures,
    original_price: goods.originalPrice ? inYuan(goods.originalPrice) : '',
    cats: world.goods.mall.categories
      .filter(({ id }) => categories.includes(id))
      .map(({ id, name }) => ({ value: id, label: name })),
    use_attr: attrGroups.length ? 1 : 0,
    attr_groups: attrGroups,
    attr: attrGroups.length ? styles.map((style) => rowOf(goods, style)) : [],
    services: promises ?? [],
    is_default_services: promises ? 0 : 1,
    freight: goods.noDeliveryTo.length ? 2 : 1,
    shipping: goods.delivery,
    cards: coupons.map(({ id, count }) => ({ id, name: world.coupons.kind(id).name, num: count })),
    unit: goods.unit ?? '件',
    min_number: goods.least,
    confine_count: 0,
    limit_buy_status: limit ? 1 : 0,
    limit_buy_type: 'all',
    limit_buy_value: limit,
    forehead_integral: 0,
    forehead_integral_type: 1,
    give_integral: 0,
    give_integral_type: 1,
    detail: goods.description,
  }
}

const listOf = (value: unknown): any[] => (Array.isArray(value) ? value : [])

function groupsOf(form: Form): AttrGroup[] {
  if (Number(form.use_attr) !== 1) return []
  const groups = listOf(form.attr_groups).map(({ attr_group_id, attr_group_name, attr_list }): AttrGroup => ({
    attr_group_id: Number(attr_group_id),
    attr_group_name: textOf(attr_group_name),
    attr_list: listOf(attr_list).map(({ attr_id, attr_name, pic_url }) => ({
      attr_id: Number(attr_id),
      attr_name: textOf(attr_name),
      pic_url: textOf(pic_url),
    })),
  }))
  const isWhole = groups.every(
    ({ attr_group_name, attr_list }) => attr_group_name && attr_list.length && attr_list.every(({ attr_name }) => attr_name),
  )
  if (!groups.length || !isWhole) refuse('请完善规格信息')
  return groups
}

/** Styles by the values that they have of each group. */
function stylesOf(form: Form, groups: AttrGroup[]): StylePlan[] {
  const rows = groups.length ? listOf(form.attr) : [{ ...form, id: form.style_id, attr_list: [] }]
  const places = groups.map(({ attr_list }) => new Map(attr_list.map(({ attr_id }, place) => [attr_id, place])))
  return rows.map((row) => ({
    id: Number(row.id),
    choice: groups.map(({ attr_group_id }, group) => {
      const entry = listOf(row.attr_list).find((one) => Number(one?.attr_group_id) === attr_group_id)
      return places[group].get(Number(entry?.attr_id)) ?? refuse('规格已变更，请重新设置规格明细')
    }),
    price: centsIn(row.price, '售价'),
    stock: wholeIn(row.stock, '库存'),
    stockBefore: row.stock_before === undefined ? undefined : Number(row.stock_before),
    weight: numberIn(row.weight, '重量', { empty: 0 }),
    no: textOf(row.no),
  }))
}

/** What the merchant has filled in. */
export function planIn(world: World, form: Form): GoodsPlan {
  const attrGroups = groupsOf(form)
  return {
    copy: String(form.edition),
    name: textOf(form.name),
    subtitle: textOf(form.subtitle),
    pictures: listOf(form.pic_url).map(textOf).filter(Boolean),
    categories: listOf(form.cats).map(({ value }) => Number(value)),
    attrGroups,
    styles: stylesOf(form, attrGroups),
    originalPrice: centsIn(form.original_price, '原价', { empty: 0 }),
    least: wholeIn(form.min_number, '起购数量', { least: 1 }),
    limit: Number(form.limit_buy_status) === 1 ? wholeIn(form.limit_buy_value, '限购数量', { least: 1 }) : 0,
    coupons: listOf(form.cards).map(({ id, num }) => ({
      id: world.coupons.kind(Number(id)).id,
      count: wholeIn(num, '卡券张数', { least: 1 }),
    })),
    delivery: (Object.keys(waysToBuyers) as Goods['delivery'][]).find((way) => way === form.shipping) ?? refuse('请选择配送方式'),
    unit: textOf(form.unit) || '件',
    promises: Number(form.is_default_services) === 0 ? listOf(form.services).map(Number) : undefined,
    isKeptNear: Number(form.freight) === 2,
    description: String(form.detail ?? ''),
  }
}
