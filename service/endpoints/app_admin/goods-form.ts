/*
 * Carries a goods into the merchant's form and back: `goodsForm` fills the form from the world,
 * and `planIn` reads the returned form into a plan, which it doesn't carry out itself. `edition`
 * and `stock_before` travel along unchanged, so that a plan tells which state of the goods it was
 * based on. Input that can't be used ends in a refusal with a message for the merchant.
 */
import type { AttrGroup } from '../../../src/domain/goods/goods'
import { inYuan } from '../../../src/domain/money/money'
import type { Fields } from '../../fields'
import { choiceOf, waysToBuyers } from '../../records/goods'
import type { GoodsPlan, StylePlan } from '../../world/goods/changes'
import type { Goods, GoodsStyle } from '../../world/goods/goods'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'
import { centsIn, numberIn, wholeIn } from './numbers'

/**
 * A style without a number of its own is shown as, say, VX812 for id 812. `planIn` reads that text
 * back as its `no` when the form is saved.
 */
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
export function goodsForm(world: World, goods: Goods) {
  const { attrGroups, styles, categories, coupons = [], promises, limit } = goods
  // The first style must exist. Its row is spread into the form before the goods' own `id`, which
  // replaces the style's, so the latter has to travel as `style_id`.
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

function groupsOf(form: Fields): AttrGroup[] {
  // Groups that are still in the form are ignored once attributes are switched off.
  if (form.number('use_attr') !== 1) return []
  const groups = form.records('attr_groups').map(({ number, text, records }): AttrGroup => ({
    attr_group_id: number('attr_group_id'),
    attr_group_name: text('attr_group_name'),
    attr_list: records('attr_list').map((attr) => ({
      attr_id: attr.number('attr_id'),
      attr_name: attr.text('attr_name'),
      pic_url: attr.text('pic_url'),
    })),
  }))
  const isWhole = groups.every(
    ({ attr_group_name, attr_list }) => attr_group_name && attr_list.length && attr_list.every(({ attr_name }) => attr_name),
  )
  // `every` is true for an empty list, so having no groups at all needs its own check.
  if (!groups.length || !isWhole) refuse('请完善规格信息')
  return groups
}

/** Styles by the values that they have of each group. Without groups the form itself is the one row. */
function stylesOf(form: Fields, groups: AttrGroup[]): StylePlan[] {
  const rows = groups.length ? form.records('attr') : [form]
  // For each group, where a value stands in its list: ids 7 and 9 give 7 → 0 and 9 → 1. A row with
  // value 9 of the first group and the first value of the second gets the choice [1, 0].
  const places = groups.map(({ attr_list }) => new Map(attr_list.map(({ attr_id }, place) => [attr_id, place])))
  // The one row of a goods without groups is the form, whose `id` is that of the goods, so the
  // style's is read from `style_id`. `stockBefore` stays undefined where the form doesn't bring
  // it, which keeps that apart from a stock of 0.
  return rows.map(({ has, number, text, records }) => ({
    id: number(groups.length ? 'id' : 'style_id'),
    choice: groups.map(({ attr_group_id }, group) => {
      // Found by the group's id, so the order of entries within a row doesn't matter. A missing
      // entry is looked up as NaN and refused, whereas place 0 passes, because `??` replaces only
      // null and undefined.
      const entry = records('attr_list').find((one) => one.number('attr_group_id') === attr_group_id)
      return places[group].get(entry?.number('attr_id') ?? NaN) ?? refuse('规格已变更，请重新设置规格明细')
    }),
    price: centsIn(text('price'), '售价'),
    stock: wholeIn(text('stock'), '库存'),
    stockBefore: has('stock_before') ? number('stock_before') : undefined,
    weight: numberIn(text('weight'), '重量', { empty: 0 }),
    no: text('no'),
  }))
}

/** What the merchant has filled in. */
export function planIn(world: World, form: Fields): GoodsPlan {
  const { number, numbers, text, texts, records } = form
  // Read first, because `stylesOf` needs the groups to place each choice. Incomplete groups are
  // therefore refused before other fields are looked at.
  const attrGroups = groupsOf(form)
  // Some values stand for the absence of something: a limit of 0 for none, and undefined
  // `promises` for the default services, which also apply if the form doesn't mention them.
  // `freight` is 2 where `goodsForm` found places without delivery. A way of delivery passes only
  // if `waysToBuyers` has it as a key.
  return {
    copy: text('edition'),
    name: text('name'),
    subtitle: text('subtitle'),
    pictures: texts('pic_url').filter(Boolean),
    categories: records('cats').map((category) => category.number('value')),
    attrGroups,
    styles: stylesOf(form, attrGroups),
    originalPrice: centsIn(text('original_price'), '原价', { empty: 0 }),
    least: wholeIn(text('min_number'), '起购数量', { least: 1 }),
    limit: number('limit_buy_status') === 1 ? wholeIn(text('limit_buy_value'), '限购数量', { least: 1 }) : 0,
    coupons: records('cards').map((card) => ({
      id: world.coupons.kind(card.number('id')).id,
      count: wholeIn(card.text('num'), '卡券张数', { least: 1 }),
    })),
    delivery:
      (Object.keys(waysToBuyers) as Goods['delivery'][]).find((way) => way === text('shipping')) ?? refuse('请选择配送方式'),
    unit: text('unit') || '件',
    promises: number('is_default_services', 1) === 0 ? numbers('services') : undefined,
    isKeptNear: number('freight') === 2,
    description: text('detail'),
  }
}
