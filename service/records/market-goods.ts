import { localDate, localDateTime } from '../../src/domain/dates'
import {
  preSaleKinds,
  type MarketGoods,
  type MarketLabel,
  type MarketOffer,
  type MarketStyle,
} from '../../src/domain/goods/market-goods'
import { inYuan } from '../../src/domain/money/money'
import { memberPrice, styleName, type Buyer, type Goods, type GoodsStyle, type PreSale } from '../world/goods/goods'
import type { World } from '../world/index'
import { postageInWords } from '../world/parcels/freight'

const MUCH_SOLD = 1400

/** The words that goods are marked with, and when they deserve them. */
const labels: [title: string, background: string, text: string, fits: (goods: Goods) => boolean][] = [
  ['预售', '#eaf1ff', '#2457c5', ({ preSale }) => Boolean(preSale)],
  ['限购', '#fff1e0', '#9c5200', ({ limit }) => limit > 0],
  ['热卖', '#ffe9e8', '#c42321', ({ sales }) => sales > MUCH_SOLD],
  ['会员价', '#fdf3d9', '#7a5200', ({ memberPrice }) => memberPrice > 0],
]

export const marketLabels = (goods: Goods): MarketLabel[] =>
  labels.flatMap(([title, bg_color, font_color, fits], index) =>
    fits(goods) ? [{ label_id: index + 1, label: { title, bg_color, font_color } }] : [],
  )

export const leavesAt = ({ due }: PreSale) => `预计${localDate(due)}发货`
/** What a line of a cart or an order says of goods that aren't there yet. */
export const aheadInWords = ({ preSale }: Pick<Goods, 'preSale'>): string => (preSale ? `预售，${leavesAt(preSale)}` : '')

/** Only on the page of a goods: lists would be full of it. */
const postageLabel = (cents: number): MarketLabel => ({
  label_id: labels.length + 1,
  label: { title: postageInWords(cents), bg_color: '#eef6ee', font_color: '#2a6b32' },
})

/** What somebody pays for a goods in the market, in its cheapest style, in cents. */
export const marketPrice = (goods: Goods, buyer?: Buyer): number => memberPrice(goods, goods, buyer)

const marketStyle = (goods: Goods, style: GoodsStyle, buyer?: Buyer): MarketStyle => ({
  id: style.id,
  sku: styleName(goods, style),
  price: inYuan(memberPrice(goods, style, buyer)),
  original_price: inYuan(Math.round((goods.originalPrice * style.price) / goods.price)),
  image: style.picture,
  stock: style.stock,
})

function preSaleTerms({ preSale }: Goods, now: number): Partial<MarketGoods> {
  if (!preSale) return { is_pre_goods: 0, pre_buy: false }
  const { deposit, from, to, due } = preSale
  const terms = { is_pre_goods: 1, pre_buy: from <= now && now < to, start_time: localDateTime(due) }
  if (!deposit) return { ...terms, is_deposit: preSaleKinds.everything }
  return {
    ...terms,
    is_deposit: preSaleKinds.deposit,
    deposit: inYuan(deposit),
    deposit_end: localDateTime(to),
    time_desc: Math.ceil(to / 1000),
  }
}

/** A goods as its page in the market shows it. */
export const marketGoods = (world: World, goods: Goods, buyer?: Buyer): MarketGoods => ({
  id: goods.id,
  name: goods.name,
  image: goods.pictures.join(),
  cover_pic: goods.cover,
  price: inYuan(marketPrice(goods, buyer)),
  original_price: inYuan(goods.originalPrice),
  stock: goods.stock,
  label: [...marketLabels(goods), postageLabel(marketPrice(goods, buyer))],
  brand: { name: goods.brand, icon: `/img/ip/${goods.brand}.png` },
  ruleExtendV2: goods.attrGroups.length ? goods.styles.map((style) => marketStyle(goods, style, buyer)) : [],
  content: goods.description,
  is_pre_goods: 0,
  ...preSaleTerms(goods, world.now()),
})

/** A goods in a line that leads to its page in the market. */
export function marketOffer(goods: Goods, buyer?: Buyer): MarketOffer {
  const { id, name, cover, preSale } = goods
  return {
    id,
    name,
    cover_pic: cover,
    price: inYuan(marketPrice(goods, buyer)),
    is_pre_goods: preSale ? 1 : 0,
    delivery_time: preSale ? leavesAt(preSale) : '48小时内发货',
  }
}
