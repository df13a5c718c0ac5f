import { DAY, dayStart, HOUR, MINUTE } from '../../../src/domain/dates'
import type { AttrGroup } from '../../../src/domain/goods/goods'
import type { DeliveryWay } from '../../../src/domain/sales/order-form'
import { Dice } from '../dice'
import { RELEASED_WITHIN } from './rounds'
import type { Value, Ware } from './wares'

/** One value for every attribute group, with a price and a stock of its own. */
export interface GoodsStyle {
  /** One of its kind among all catalogues; the partner calls it `sku_id`. Under another name it has another one. */
  id: number
  /** Those that it had: what is given away goes by them. */
  formerIds?: number[]
  /** Indexes into the values of the groups, in the groups' order. */
  choice: number[]
  /** What it was called, once it isn't made any more. */
  formerName?: string
  picture: string
  /** In cents. */
  price: number
  /** Asked beside the price, or instead of it; 0 where nothing is sold for points. */
  points: number
  /** What can still be sold: pieces in unpaid orders are held back. */
  stock: number
  /** In grams. */
  weight: number
  /** The article number, where the merchant has given one. */
  no?: string
}

/** A time of lower prices. */
export interface FlashSaleTime {
  from: number
  /** Without an end it goes on until it is taken back. */
  to?: number
  /** In cents. */
  price: number
  stock: number
  /** What it began with. */
  pieces: number
}

/** Ordered before it is there. */
export interface PreSale {
  /** Paid first, in cents; 0 when the whole price is paid at once. */
  deposit: number
  /** What the deposit counts for in the end, in cents. */
  worth: number
  /** When it can be ordered. */
  from: number
  to: number
  /** When the rest is due, or the goods go out. */
  due: number
}

export interface Goods {
  /** One of its kind among all catalogues. */
  id: number
  /** With its brand. */
  name: string
  /** Without it. */
  title: string
  subtitle: string
  /** Every category that it lies in, the widest first. */
  categories: number[]
  brand: string
  cover: string
  pictures: string[]
  /** In cents, of the cheapest style. */
  price: number
  points: number
  /** What it cost before, in cents. */
  originalPrice: number
  /** For members, in cents; 0 when they pay the same. */
  memberPrice: number
  /** What holders of a member card pay, in tenths: "9.5"; an empty text when they pay the same. */
  cardDiscount: string
  sales: number
  /** Of all styles together. */
  readonly stock: number
  attrGroups: AttrGroup[]
  /** At least one; a goods without attributes has just this one. Not every combination has to be made. */
  styles: GoodsStyle[]
  facts: { label: string; value: string }[]
  /** HTML. */
  description: string
  /** An address, or an empty text. */
  video: string
  /** Bought by talking to the shop. */
  negotiable: boolean
  withdrawn: boolean
  /** Gone from the merchant's desk, too. */
  deleted?: boolean
  /** What its pieces are counted in; "件" when the merchant says nothing else. */
  unit?: string
  /** What the shop promises with it, by number; everything when nothing is chosen. */
  promises?: number[]
  /** Coupons that come with each piece. */
  coupons?: { id: number; count: number }[]
  /** How it comes to its buyer: by parcel, by the shop's own couriers, or not at all: one fetches it. */
  delivery: DeliveryWay
  /** Pieces that one order must have at least. */
  least: number
  /** Pieces that one person may buy; 0 for any number. */
  limit: number
  /** The limit is for a month. */
  isLimitMonthly?: boolean
  /** Provinces that it is not brought to. */
  noDeliveryTo: string[]
  /** The day on which it comes out. */
  released: number
  /** The moment from which it is sold. */
  sellsFrom: number
  /** The moment that ends its sale. */
  sellsTo?: number
  flashSale?: FlashSaleTime
  preSale?: PreSale
  /** Its next edition, as long as the last one is sold. */
  nextPreSale?: PreSale
  /** On the day when it comes out, people wait for the hour. */
  isTimed?: boolean
  /** Of electronic cards: how they are redeemed. */
  secretKind?: number
}

/** Where the price is. */
export const BY_TALKING = '价格面议的商品请联系客服购买'

/** The chosen values of a style, in words. */
export const styleName = ({ attrGroups }: Goods, { choice, formerName }: GoodsStyle): string =>
  formerName ?? choice.map((value, group) => attrGroups[group].attr_list[value].attr_name).join(' ')

/** A goods as it is called by itself, where nothing else tells its style. */
export const fullName = (goods: Goods, style: GoodsStyle): string => `${goods.name} ${styleName(goods, style)}`.trim()

/** So many of it in words: "3盒". */
export const counted = ({ unit = '件' }: Pick<Goods, 'unit'>, count: number): string => `${count}${unit}`

/** The style that has this number, or had it under another name. */
export const styleBy = (styles: readonly GoodsStyle[], wanted: number): GoodsStyle | undefined =>
  styles.find(({ id }) => id === wanted) ?? styles.find(({ formerIds }) => formerIds?.includes(wanted))

/** Whether a goods isn't sold any more: the merchant has taken it off the shelf, or its time is over. */
export const isOffShelf = ({ withdrawn, sellsTo }: Pick<Goods, 'withdrawn' | 'sellsTo'>, now: number): boolean =>
  withdrawn || (sellsTo !== undefined && sellsTo <= now)

/** How many one person may buy, in words: "每人限购2盒". */
export const limitInWords = (goods: Pick<Goods, 'limit' | 'isLimitMonthly' | 'unit'>): string =>
  `${goods.isLimitMonthly ? '每月' : '每人'}限购${counted(goods, goods.limit)}`

/** The flash sale that it takes part in. What is bought there comes by parcel, or not at all. */
export const flashSaleOf = ({ flashSale, delivery }: Goods): FlashSaleTime | undefined =>
  delivery === 'express' ? flashSale : undefined

/** Its flash sale, as long as that runs and has something left. */
export function saleAt(goods: Goods, now: number): FlashSaleTime | undefined {
  const sale = flashSaleOf(goods)
  return sale && sale.stock > 0 && sale.from <= now && (sale.to === undefined || now < sale.to) ? sale : undefined
}

/** The style that a flash sale's own page sells, as its price is for that one: the cheapest. */
export function saleStyle({ styles, price }: Goods): GoodsStyle {
  const cheapest = styles.filter((style) => style.price === price)
  return cheapest.find(({ stock }) => stock) ?? cheapest[0]
}

/** What a style costs now, where all styles of a goods take part in its flash sale. */
export function priceAt(goods: Goods, { price }: GoodsStyle, now: number): number {
  const sale = saleAt(goods, now)
  return sale ? Math.round((price * sale.price) / goods.price / 10) * 10 : price
}

/** Whoever buys in the mall is a member. Some hold a member card, too. */
export type Buyer = { holdsCard: boolean }

/** What a style costs such a buyer in the mall and the market, in cents. */
export function memberPrice(goods: Goods, style: Pick<GoodsStyle, 'price'>, buyer?: Buyer): number {
  if (goods.cardDiscount && buyer?.holdsCard) return Math.round((style.price * Number(goods.cardDiscount)) / 10)
  return goods.memberPrice ? Math.round((style.price * goods.memberPrice) / goods.price) : style.price
}

/** What a catalogue begins with for one of its goods. */
export interface GoodsSeed {
  id: number
  /** The place among its like, from 0: it chooses the way of selling. */
  index: number
  /** Counts what comes out anew with another word behind its title. */
  edition: number
  /** Goods of several groups take turns where each way of selling has its time. */
  group: number
  title: string
  brand: string
  ware: Ware
  categories: number[]
  sold: Sold
}

/** How the goods of a catalogue are sold. */
export interface Sold {
  /** Some of them for a price to talk about, two at least, near the shop only, from or until a time, in a flash sale too, or before they are there. */
  ways: readonly ('talk' | 'pairs' | 'nearby' | 'timed' | 'flashSale' | 'preSale')[]
  /** Some combinations of options don't exist. */
  someCombinations?: boolean
  /** In a flash sale only. */
  onlyInSale?: boolean
  forPoints?: boolean
  /** Without options, one piece for each person, and for points alone. */
  oneEach?: boolean
  /** What is limited can be had again each month. */
  limitsMonthly?: boolean
}

/** The number of a style begins with that of its goods. */
export const STYLES_AT_MOST = 1000
/** Every second goods of the points mall costs some money, too. */
const CASH_PART = 0.2
/** Prices end in 90 cents. */
const priceTag = (cents: number) => Math.max(1, Math.round(cents / 100)) * 100 - 10

/** In every hundred goods these places are sold in a way of their own. */
const TURN = 100
const soldOut = [7, 33, 58]
const negotiable = [17, 62]
const limited = [2, 22, 45]
const inPairs = [9, 38]
/** Figures that have learnt to move, by the names of their films. */
const filmed = new Map([
  ['铁皮先锋 夜光收藏版', 'robot'],
  ['泡芙狐 四季花园桌面摆件', 'fox'],
])
const nearby = new Map<number, Goods['delivery']>([
  [6, 'city'],
  [21, 'offline'],
  [46, 'city'],
  [71, 'offline'],
])
const noFarDelivery = [5, 19, 44, 70, 83]
const upcoming = new Map([
  [11, 30 * MINUTE],
  [28, 2 * DAY + 3 * HOUR],
])
const ended = [36, 77]
const flashSales: [index: number, from: number, to?: number][] = [
  [3, -2 * HOUR, 26 * HOUR],
  [12, -HOUR, 5 * HOUR],
  [24, -DAY],
  [31, 20 * HOUR, 44 * HOUR],
  [40, -3 * DAY, -HOUR],
]
/** With a deposit or with the whole price, open or closed. Other groups follow. */
const preSales: [index: number, deposit: boolean, from: number, to: number][] = [
  [14, true, -DAY, 3 * DAY + 4 * HOUR],
  [26, false, -DAY, 9 * DAY],
  [47, true, -9 * DAY, -DAY],
  [66, true, 2 * HOUR, 5 * DAY],
]

function combinations(groups: Ware['groups']): number[][] {
  return groups.reduce<number[][]>(
    (all, [, values]) => all.flatMap((choice) => values.map((_, index) => [...choice, index])),
    [[]],
  )
}

const nameOf = (value: Value) => (typeof value === 'string' ? value : value[0])
const timesOf = (value: Value) => (typeof value === 'string' ? 1 : value[1])

function saleOf(place: number, start: number, price: number, stock: number, always = false): FlashSaleTime | undefined {
  const [, from, to] = (always ? flashSales[place % flashSales.length] : flashSales.find(([own]) => own === place)) ?? []
  if (from === undefined) return undefined
  const pieces = Math.ceil(stock / 3)
  const sold = from < 0 ? Math.floor((pieces * (1 + (place % 4))) / 6) : 0
  return { from: start + from, to: to && start + to, price: priceTag(price * 0.7), stock: pieces - sold, pieces }
}

const NEXT_GROUP = 5 * DAY
/** At this time of the day goods leave that were ordered ahead, and their rest is asked for: nobody's phone rings at midnight. */
const RELEASE = 10 * HOUR

function preSaleOf(place: number, start: number, price: number): PreSale | undefined {
  const [, deposit, from, to] = preSales.find(([own]) => own === place) ?? []
  if (from === undefined || to === undefined) return undefined
  const first = deposit ? Math.max(1, Math.round(price / 500)) * 100 : 0
  const due = dayStart(start + to, 10) + RELEASE
  return { deposit: first, worth: first * 2, from: start + from, to: start + to, due }
}

/** The provinces that the shop may leave out. */
export const FAR_AWAY = ['新疆', '西藏', '青海']

/** A goods of which nothing is known yet. */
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

/** The same goods at every start, with its times counted from `start`. */
export function createGoods(seed: GoodsSeed, start: number): Goods {
  const { id, index, ware, brand } = seed
  const { ways, someCombinations, onlyInSale, forPoints, oneEach = onlyInSale } = seed.sold
  const place = index % TURN
  const name = `${brand} ${seed.title}`
  // What has one name costs the same wherever it is sold.
  const price = priceTag(new Dice(`price of ${name}`).between(...ware.price) * 100)
  const dice = new Dice(`goods ${id}`)
  const sales = dice.between(0, 1800)
  const stock = soldOut.includes(place) ? 0 : dice.between(1, forPoints && oneEach ? 12 : 300)
  const picture = (view: number) => ware.picture(seed, view)
  const cover = picture(0)
  const groups = oneEach ? [] : ware.groups
  const attrGroups = groups.map(([name, values], group) => ({
    attr_group_id: group + 1,
    attr_group_name: name,
    attr_list: values.map((value, at) => ({
      attr_id: at + 1,
      attr_name: nameOf(value),
      pic_url: group === 0 && at ? picture(at) : cover,
    })),
  }))
  const all = combinations(groups)
  const made = someCombinations ? all.filter((choice, at) => choice.length < 2 || at % 5 !== 3) : all
  const ask = (cents: number) => {
    if (!forPoints) return { price: cents, points: 0 }
    const cash = oneEach || index % 2 ? 0 : priceTag(cents * CASH_PART)
    // A point is worth a cent here, too.
    return { price: cash, points: cents - cash }
  }
  const styles = made.map((choice, at) => ({
    id: id * STYLES_AT_MOST + at,
    choice,
    picture: attrGroups[0]?.attr_list[choice[0]].pic_url ?? cover,
    ...ask(priceTag(choice.reduce((cents, value, group) => cents * timesOf(groups[group][1][value]), price))),
    // The last style of a goods with many is the first to run out.
    stock: made.length > 3 && at === made.length - 1 ? 0 : Math.ceil(stock / made.length),
    weight: ware.weight,
  }))
  const edition = ways.includes('preSale') ? preSaleOf(place, start + seed.group * NEXT_GROUP, price) : undefined
  const preSale = seed.group ? undefined : edition
  return {
    id,
    name,
    title: seed.title,
    subtitle: ware.subtitle,
    categories: seed.categories,
    brand,
    cover,
    pictures: [cover, picture(7), picture(8), picture(9)],
    price: Math.min(...styles.map((style) => style.price)),
    points: Math.min(...styles.map((style) => style.points)),
    originalPrice: forPoints ? price : index % 3 === 0 ? 0 : priceTag(price * 1.25),
    memberPrice: index % 4 === 1 ? priceTag(price * 0.95) : 0,
    cardDiscount: index % 6 === 2 ? '9.5' : '',
    sales,
    get stock() {
      return this.styles.reduce((sum, style) => sum + style.stock, 0)
    },
    attrGroups,
    styles,
    facts: [
      { label: '品牌', value: brand },
      { label: '材质', value: ware.material },
      { label: '尺寸', value: ware.size },
      { label: '适用年龄', value: '14 岁以上' },
    ],
    description: [
      `<p><strong>${ware.subtitle}</strong></p>`,
      ...ware.story.map((words, at) => `<p>${words}</p><p><img src="${picture(7 + at)}" alt="" width="750" height="750"></p>`),
      '<p>手工涂装，个体之间会有细微差别；颜色以实物为准。</p>',
    ].join(''),
    video: filmed.has(name) ? `/video/${filmed.get(name)}.mp4` : '',
    negotiable: ways.includes('talk') && negotiable.includes(place),
    withdrawn: false,
    delivery: (ways.includes('nearby') && nearby.get(place)) || 'express',
    least: ways.includes('pairs') && inPairs.includes(place) ? 2 : 1,
    // Of a flash sale everybody has one piece anyway, and one of the next.
    limit: onlyInSale ? 0 : oneEach ? 1 : limited.includes(place) ? 2 : 0,
    isLimitMonthly: seed.sold.limitsMonthly,
    noDeliveryTo: noFarDelivery.includes(place) ? FAR_AWAY : [],
    released: preSale?.due ?? start - (index % RELEASED_WITHIN) * DAY,
    sellsFrom: start + ((ways.includes('timed') && upcoming.get(place)) || -RELEASED_WITHIN * DAY),
    sellsTo: ways.includes('timed') && ended.includes(place) ? start - HOUR : undefined,
    flashSale: ways.includes('flashSale') ? saleOf(place, start, price, stock, onlyInSale) : undefined,
    preSale,
    nextPreSale: preSale ? undefined : edition,
    isTimed: ways.includes('timed'),
  }
}
