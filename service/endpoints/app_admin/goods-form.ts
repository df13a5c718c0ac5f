import type { AttrGroup } from '../../../src/domain/goods'
import { inYuan } from '../../../src/domain/money'
import { choiceOf, waysToBuyers } from '../../records/goods'
import { refuse } from '../../world/refusal'
import { STYLES_AT_MOST, styleName, type Goods, type GoodsStyle } from '../../world/goods/goods'
import type { World } from '../../world/index'

export type Form = Record<string, any>

export const FAR_AWAY = ['新疆', '西藏', '青海']
const GROUPS_AT_MOST = 5
const MOST = 9_999_999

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

export const blankGoods = (now: number): Goods => ({
  id: 0,
  name: '',
  title: '',
  subtitle: '',
  categories: [],
  brand: '',
  cover: '',
  pictures: [],
  price: 0,
  points: 0,
  originalPrice: 0,
  memberPrice: 0,
  cardDiscount: '',
  sales: 0,
  attrGroups: [],
  styles: [],
  facts: [],
  description: '',
  video: '',
  negotiable: false,
  withdrawn: false,
  delivery: 'express',
  least: 1,
  limit: 0,
  noDeliveryTo: [],
  released: now,
  sellsFrom: now,
  get stock() {
    return this.styles.reduce((sum, style) => sum + style.stock, 0)
  },
})

/** The stock that a copy of the form last gave a style: its next save counts from there, as its answer may have been lost. */
const lastSaved = new WeakMap<GoodsStyle, { copy: string; stock: number }>()

function stockNow(style: GoodsStyle, wanted: number, row: Form, copy: string): number {
  if (row.stock_before === undefined) return wanted
  const last = lastSaved.get(style)
  return Math.max(0, style.stock + wanted - (last?.copy === copy ? last.stock : Number(row.stock_before)))
}

const listOf = (value: unknown): any[] => (Array.isArray(value) ? value : [])
const textOf = (value: unknown) => String(value ?? '').trim()

function wholeOf(value: unknown, otherwise: string, least = 0): number {
  const count = Number(textOf(value) || NaN)
  return Number.isInteger(count) && count >= least && count <= MOST ? count : refuse(otherwise)
}

function centsOf(value: unknown, otherwise: string, least = 1): number {
  const cents = Math.round(Number(textOf(value) || NaN) * 100)
  return cents >= least && cents <= MOST * 100 ? cents : refuse(otherwise)
}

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
  if (!groups.length || groups.length > GROUPS_AT_MOST || !isWhole) refuse('请完善规格信息')
  return groups
}

/** The styles that a form asks for: those that go on with what they have become, and new ones. */
function stylesOf(goods: Goods, form: Form, groups: AttrGroup[], cover: string) {
  const rows = groups.length ? listOf(form.attr) : [{ ...form, id: form.style_id, attr_list: [] }]
  if (!rows.length || rows.length > STYLES_AT_MOST) refuse('请完善规格信息')
  const places = groups.map(({ attr_list }) => new Map(attr_list.map(({ attr_id }, place) => [attr_id, place])))
  const present = new Map(goods.attrGroups.length && !groups.length ? [] : goods.styles.map((style) => [style.id, style]))
  // A row that was set anew goes on with the style of the same name, which carts and unpaid orders know.
  const named = new Map([...present.values()].map((style) => [styleName(goods, style), style]))
  for (const { id } of rows) if (present.has(Number(id))) named.delete(styleName(goods, present.get(Number(id))!))
  const seen = new Set<string>()
  return rows.map((row) => {
    const choice = groups.map(({ attr_group_id }, group) => {
      const entry = listOf(row.attr_list).find((one) => Number(one?.attr_group_id) === attr_group_id)
      return places[group].get(Number(entry?.attr_id)) ?? refuse('规格已变更，请重新设置规格明细')
    })
    if (seen.has(choice.join())) refuse('规格明细重复，请重新设置')
    seen.add(choice.join())
    const name = choice.map((value, group) => groups[group].attr_list[value].attr_name).join(' ')
    const style = present.get(Number(row.id)) ?? named.get(name)
    present.delete(Number(row.id))
    named.delete(name)
    const wanted = wholeOf(row.stock, '请输入正确的库存')
    const weight = Number(row.weight || 0)
    if (!(weight >= 0 && weight <= MOST)) refuse('请输入正确的重量')
    const changes = {
      choice,
      picture: groups[0]?.attr_list[choice[0]].pic_url || cover,
      price: centsOf(row.price, '请输入正确的售价'),
      stock: style ? stockNow(style, wanted, row, String(form.edition)) : wanted,
      weight,
      no: textOf(row.no),
    }
    return { style, changes, wanted }
  })
}

const lastPlaces = new WeakMap<Goods, number>()

/** Numbers of their own for new styles; one that was given up is the last to be taken again. */
function numbersFor(goods: Goods, kept: Set<number>): () => number {
  let place = lastPlaces.get(goods) ?? Math.max(-1, ...goods.styles.map(({ id }) => id % STYLES_AT_MOST))
  return () => {
    do place = (place + 1) % STYLES_AT_MOST
    while (kept.has(goods.id * STYLES_AT_MOST + place))
    lastPlaces.set(goods, place)
    return goods.id * STYLES_AT_MOST + place
  }
}

/** Everything is checked before anything changes. */
export function saveGoods(world: World, goods: Goods, form: Form): Goods {
  const name = textOf(form.name) || refuse('请输入商品名称')
  const pictures = listOf(form.pic_url).map(textOf).filter(Boolean)
  if (!pictures.length) refuse('请上传商品图片')
  const known = new Map(world.goods.mall.categories.map((category) => [category.id, category]))
  const categories = new Set<number>()
  for (const { value } of listOf(form.cats))
    for (let one = known.get(Number(value)); one && !categories.has(one.id); one = known.get(one.parent)) categories.add(one.id)
  if (!categories.size) refuse('请选择商品分类')
  const attrGroups = groupsOf(form)
  const rows = stylesOf(goods, form, attrGroups, pictures[0])
  const originalPrice = textOf(form.original_price) ? centsOf(form.original_price, '请输入正确的原价', 0) : 0
  const least = wholeOf(form.min_number, '请输入正确的起购数量', 1)
  const limit = Number(form.limit_buy_status) === 1 ? wholeOf(form.limit_buy_value, '请输入正确的限购数量', 1) : 0
  if (limit && limit < least) refuse('限购数量不能小于起购数量')
  const coupons = listOf(form.cards).map(({ id, num }) => ({
    id: world.coupons.kind(Number(id)).id,
    count: wholeOf(num, '请输入正确的卡券张数', 1),
  }))
  const delivery = Object.keys(waysToBuyers).find((way) => way === form.shipping) as Goods['delivery'] | undefined
  if (!delivery) refuse('请选择配送方式')

  const price = Math.min(...rows.map(({ changes }) => changes.price))
  const scaled = (cents: number) => (goods.price ? Math.max(1, Math.round((cents * price) / goods.price)) : cents)
  if (goods.memberPrice) goods.memberPrice = scaled(goods.memberPrice)
  if (goods.flashSale) goods.flashSale.price = scaled(goods.flashSale.price)

  const kept = new Set(rows.flatMap(({ style }) => style?.id ?? []))
  const nextNumber = numbersFor(goods, kept)
  // Carts may still hold what is no longer made: it can't be had there any more.
  for (const style of goods.styles) if (!kept.has(style.id)) Object.assign(style, { choice: [], stock: 0 })
  const styles = rows.map(({ style, changes }) => Object.assign(style ?? { id: nextNumber(), points: 0 }, changes))
  rows.forEach(({ wanted }, place) => lastSaved.set(styles[place], { copy: String(form.edition), stock: wanted }))
  const { brand } = goods
  return Object.assign(goods, {
    name,
    title: brand && name.startsWith(`${brand} `) ? name.slice(brand.length + 1) : name,
    subtitle: textOf(form.subtitle),
    pictures,
    cover: pictures[0],
    categories: world.goods.mall.categories.filter(({ id }) => categories.has(id)).map(({ id }) => id),
    attrGroups,
    styles,
    price,
    originalPrice,
    least,
    limit,
    coupons,
    delivery,
    unit: textOf(form.unit) || '件',
    promises: Number(form.is_default_services) === 0 ? listOf(form.services).map(Number) : undefined,
    noDeliveryTo: Number(form.freight) === 2 ? (goods.noDeliveryTo.length ? goods.noDeliveryTo : FAR_AWAY) : [],
    description: String(form.detail ?? ''),
  })
}
