import type { Endings } from '../endings'
import { refuse } from '../refusal'
import type { Category } from './catalogues'
import { blankGoods, FAR_AWAY, STYLES_AT_MOST, styleBy, styleName, type Goods, type GoodsStyle } from './goods'

/** One style as the merchant wants it; `id` is that of a style which goes on. */
export interface StylePlan extends Pick<GoodsStyle, 'id' | 'choice' | 'price' | 'stock' | 'weight' | 'no'> {
  /** The stock that the merchant began with: pieces sold meanwhile stay sold. */
  stockBefore?: number
}

type Chosen = 'name' | 'subtitle' | 'pictures' | 'categories' | 'attrGroups' | 'originalPrice' | 'description'
type Terms = 'least' | 'limit' | 'coupons' | 'delivery' | 'unit' | 'promises'

/** What the merchant decides about a goods. */
export interface GoodsPlan extends Pick<Goods, Chosen | Terms> {
  /** Names the copy that the merchant works on. */
  copy: string
  styles: StylePlan[]
  /** Whether it isn't brought to the far provinces. */
  isKeptNear: boolean
}

const GROUPS_AT_MOST = 5
const HEAVIEST = 9_999_999

/** The stock that a copy last gave a style: its next save counts from there, as its answer may have been lost. */
const lastSaved = new WeakMap<GoodsStyle, { copy: string; stock: number }>()

function stockNow(style: GoodsStyle, { stock, stockBefore }: StylePlan, copy: string): number {
  if (stockBefore === undefined) return stock
  const last = lastSaved.get(style)
  return Math.max(0, style.stock + stock - (last?.copy === copy ? last.stock : stockBefore))
}

/** A planned style. */
interface Row {
  plan: StylePlan
  /** The one that it goes on with. */
  style?: GoodsStyle
  /** Nobody has seen it under this name. */
  isNew: boolean
}

function matched(goods: Goods, { styles: planned, attrGroups: groups }: GoodsPlan): Row[] {
  if (!planned.length || planned.length > STYLES_AT_MOST || groups.length > GROUPS_AT_MOST) refuse('请完善规格信息')
  if (new Set(planned.map(({ choice }) => choice.join())).size < planned.length) refuse('规格明细重复，请重新设置')
  if (!planned.every(({ weight }) => weight >= 0 && weight <= HEAVIEST)) refuse('请输入正确的重量')
  const present = new Set(goods.attrGroups.length && !groups.length ? [] : goods.styles)
  // A row that was set anew goes on with the style of the same name, which carts and unpaid orders know.
  const named = new Map([...present].map((style) => [styleName(goods, style), style]))
  // Who saves the same copy again may have renamed some before.
  const known = planned.map(({ id }) => styleBy(goods.styles, id))
  for (const style of known) if (style) named.delete(styleName(goods, style))
  return planned.map((plan, place) => {
    const name = plan.choice.map((value, group) => groups[group].attr_list[value].attr_name).join(' ')
    const own = known[place]
    const style = own && present.has(own) ? own : named.get(name)
    if (style) present.delete(style)
    named.delete(name)
    return { plan, style, isNew: !style || styleName(goods, style) !== name }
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

/** The chosen categories and all wider ones, in the shop's order. */
function categoriesOf(all: readonly Category[], chosen: readonly number[]): number[] {
  const known = new Map(all.map((category) => [category.id, category]))
  const within = new Set<number>()
  for (const id of chosen)
    for (let one = known.get(id); one && !within.has(one.id); one = known.get(one.parent)) within.add(one.id)
  return all.filter(({ id }) => within.has(id)).map(({ id }) => id)
}

/** What is reduced stays so by the same share. */
function scalePrices(goods: Goods, price: number): void {
  const scaled = (cents: number) => (goods.price ? Math.max(1, Math.round((cents * price) / goods.price)) : cents)
  if (goods.memberPrice) goods.memberPrice = scaled(goods.memberPrice)
  if (goods.flashSale) goods.flashSale.price = scaled(goods.flashSale.price)
}

/** Makes a goods what the merchant wants. Everything is checked before anything changes, and whoever needs an option that goes is asked. */
export function changeGoods(goods: Goods, plan: GoodsPlan, shelves: readonly Category[], endings?: Endings): Goods {
  const { copy, isKeptNear, styles: _, ...changes } = plan
  const { name, pictures, attrGroups, originalPrice, least, limit } = plan
  if (!name) refuse('请输入商品名称')
  if (!pictures.length) refuse('请上传商品图片')
  const categories = categoriesOf(shelves, plan.categories)
  if (!categories.length) refuse('请选择商品分类')
  const rows = matched(goods, plan)
  if (limit && limit < least) refuse('限购数量不能小于起购数量')
  // What is left after others have bought may be less; then it only needs more stock.
  const stock = rows.reduce((sum, row) => sum + row.plan.stock, 0)
  if (least !== goods.least && stock && stock < least) refuse('起购数量不能大于库存')
  const price = Math.min(...rows.map((row) => row.plan.price))
  if (originalPrice && originalPrice < price) refuse('原价不能低于售价')

  const kept = new Set(rows.map(({ style }) => style))
  const gone = goods.styles.filter((style) => !kept.has(style))
  const settle = gone.map((style) => endings?.ask('option', style))

  for (const act of settle) act?.()
  scalePrices(goods, price)
  const nextNumber = numbersFor(goods, new Set(rows.flatMap(({ style, isNew }) => (style && !isNew ? style.id : []))))
  // Carts may still hold what is no longer made: it can't be had there any more. Whoever has won it still gets it.
  for (const style of gone) Object.assign(style, { formerName: styleName(goods, style), choice: [], stock: 0 })
  const styles = rows.map(({ plan: wanted, style, isNew }) => {
    const { choice, stock, weight, no } = wanted
    const saved = Object.assign(style ?? { id: 0, points: 0 }, {
      // Whoever is about to buy it under another name has to choose anew.
      ...((!style || isNew) && { id: nextNumber(), formerIds: style && [...(style.formerIds ?? []), style.id] }),
      choice,
      picture: attrGroups[0]?.attr_list[choice[0]].pic_url || pictures[0],
      price: wanted.price,
      stock: style ? stockNow(style, wanted, copy) : stock,
      weight,
      no,
    })
    lastSaved.set(saved, { copy, stock })
    return saved
  })
  const { brand } = goods
  return Object.assign(goods, {
    ...changes,
    title: brand && name.startsWith(`${brand} `) ? name.slice(brand.length + 1) : name,
    cover: pictures[0],
    categories,
    styles,
    price,
    noDeliveryTo: isKeptNear ? (goods.noDeliveryTo.length ? goods.noDeliveryTo : FAR_AWAY) : [],
  })
}

/** A new goods, which gets its number once nothing is wrong with it. */
export function createFrom(plan: GoodsPlan, shelves: readonly Category[], now: number): (id: number) => Goods {
  const draft = changeGoods(blankGoods(now), plan, shelves)
  return (id) => {
    draft.id = id
    draft.styles.forEach((style, place) => (style.id = id * STYLES_AT_MOST + place))
    return draft
  }
}
