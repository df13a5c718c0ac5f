/*
 * Lists what pieces can be turned into: the front's goods, cards, partner goods, better prizes of
 * a series and flash sales. Each source is wrapped as an Offer, a price in cents and a function
 * that builds its record, so that one path can filter, sort and page them all. advance_list gets
 * the offers from offersIn, which picks the source from the request, and builds records for the
 * rows of the page only. The category ids that advance_config gives out come back to offersIn as
 * cats_id.
 */
import type { Value } from '../../src/domain/answers'
import { advanceTypes, offerLists, type AdvanceItem, type AdvanceSpec } from '../../src/domain/goods/advancement'
import { inYuan } from '../../src/domain/money/money'
import { pageOf, type Call, type Handlers } from '../handler'
import { gradeOf, packKinds } from '../world/draws/advancements'
import type { Prize } from '../world/draws/prizes'
import type { Series } from '../world/draws/series'
import { CARD_SHELF } from '../world/goods/card-goods'
import type { CardOffer } from '../world/goods/card-goods'
import { EVERYTHING } from '../world/goods/catalogues'
import { styleName, type Goods } from '../world/goods/goods'

/** Beside the front's own categories: rights that come as cards, and the partner's goods for the home. */
const PARTNER = 8002
const CARD_CATEGORY = 2
const GOODS_CATEGORY = 1

/** In yuan; -1 is no end. */
const ranges = [
  [0, 50],
  [50, 100],
  [100, 300],
  [300, -1],
]

/** Something that pieces can be turned into, in cents, and how a list shows it. */
interface Offer {
  price: number
  /**
   * This is a function so that offers which are filtered out or on another page cost no record.
   */
  record(): AdvanceItem
}

const named = ({ id, name }: { id: number; name: string }) => ({ id, name })

function goodsOffer({ advancements }: Call['world'], goods: Goods): Offer {
  const targets = goods.styles.map((style) => ({ style, target: advancements.find(goods.id, style.id) }))
  // The cheapest style places the whole goods: with styles worth 80 and 120 yuan it is found
  // between 50 and 100 but not between 100 and 300. Without styles the minimum would be Infinity.
  const price = Math.min(...targets.map(({ target }) => target.worth))
  return {
    price,
    // A style without a name of its own is shown by the goods' title. The original price is given
    // only when it is higher: worth 8000 cents at a style price of 10000 shows 80 and 100 yuan,
    // while equal amounts show 0.
    record: (): AdvanceItem => ({
      id: goods.id,
      name: goods.name,
      thumb: goods.cover,
      type: advanceTypes.goods,
      min_price: inYuan(price),
      exchange_num: goods.sales,
      goods_list: targets.map(({ style, target: { id, picture, worth, stock } }): AdvanceSpec => ({
        id,
        goods_id: goods.id,
        goods_name: styleName(goods, style) || goods.title,
        goods_kind: gradeOf(style.price),
        cover_pic: picture,
        price: inYuan(worth),
        stock,
        original_price: worth < style.price ? inYuan(style.price) : 0,
      })),
    }),
  }
}

/**
 * The offer carries the id of the first style, not of the goods, so at least one style must exist.
 * The detail points to the style that costs the listed price, or to the first if none does.
 */
const partnerOffer = ({ name, cover, price, sales, styles }: Goods): Offer => ({
  price,
  record: (): AdvanceItem => ({
    id: styles[0].id,
    name,
    thumb: cover,
    type: advanceTypes.partner,
    exchange_num: sales,
    price: inYuan(price),
    detail_data: [{ goods_id: (styles.find((style) => style.price === price) ?? styles[0]).id }],
  }),
})

/**
 * The first variant sets the price for filtering, sorting and min_price, so the order of the
 * variants matters, and there must be at least one.
 */
const cardOffer = ({ advancements }: Call['world'], { id, kind, brand, picture, variants }: CardOffer): Offer => ({
  price: variants[0].worth,
  record: (): AdvanceItem => ({
    id,
    name: brand,
    thumb: picture,
    type: kind,
    min_price: inYuan(variants[0].worth),
    exchange_num: advancements.given(id),
    card_list: variants.map((variant): AdvanceSpec => ({
      id: variant.id,
      card_id: variant.id,
      detail_id: variant.id,
      card_name: variant.name,
      cover_pic: picture,
      price: inYuan(variant.worth),
      original_price: 0,
      stock: variant.stock,
    })),
  }),
})

/** The better cards of a pack, for which others of the same series are given. */
const packOffer = ({ advancements }: Call['world'], { playId }: Series, prize: Prize): Offer => ({
  price: prize.value,
  // A prize has no styles, so the list holds a single entry that repeats the prize's own id.
  record: (): AdvanceItem => ({
    id: prize.id,
    name: prize.name,
    thumb: prize.cover,
    type: packKinds[playId],
    min_price: inYuan(prize.value),
    exchange_num: advancements.given(prize.id),
    goods_list: [
      {
        id: prize.id,
        goods_id: prize.id,
        goods_name: prize.name,
        goods_kind: prize.tier,
        cover_pic: prize.cover,
        price: inYuan(prize.value),
        original_price: 0,
        stock: advancements.find(prize.id).stock,
      },
    ],
  }),
})

/** Everything that is in a flash sale now, also what is gone. */
function flashSales({ world }: Call): Offer[] {
  const now = world.now()
  return world.goods.front.goods.flatMap((goods) => {
    const { flashSale: sale } = goods
    // A sale counts from the very moment of its start and no longer at its end; without an end it
    // goes on.
    if (!sale || sale.from > now || (sale.to !== undefined && sale.to <= now)) return []
    const { price, record } = goodsOffer(world, goods)
    // The stock shown is the whole lot, and exchange_num is what has gone: 50 pieces with 12 left
    // give 50, 38 and is_sale_out 0. At 0 left the goods stays in the list, marked as sold out.
    const state = { stock: sale.pieces, exchange_num: sale.pieces - sale.stock, is_sale_out: sale.stock ? 0 : 1 }
    const prices = { price: inYuan(sale.price), original_price: inYuan(goods.price) }
    // The order of the spreads matters: the sale's figures must come last to replace the
    // exchange_num of the ordinary record.
    return [{ price, record: (): AdvanceItem => ({ ...record(), ...state, ...prices }) }]
  })
}

/**
 * The cases are tried in order and the first that fits wins: a series comes before the flag, the
 * flash sale flag before the category, and the front's goods are what remains.
 */
function offersIn(call: Call<{ cats_id?: Value; flag?: Value; series_id?: Value }>): Offer[] {
  const { world, number } = call
  const { front, partner } = world.goods
  if (number('series_id')) {
    const series = world.lottery.boxes.everMade(number('series_id'))
    // Prizes of the lowest value are left out: values of 100, 100, 500 and 2000 offer the last
    // two. If all are worth the same, the list is empty.
    const least = Math.min(...series.prizes.map(({ value }) => value))
    return series.prizes.filter(({ value }) => value > least).map((prize) => packOffer(world, series, prize))
  }
  const flag = number('flag', offerLists.category)
  const category = number('cats_id')
  if (flag === offerLists.flashSales) return flashSales(call)
  if (category === CARD_SHELF) return world.advancements.offers.map((offer) => cardOffer(world, offer))
  // PARTNER stands for all of the partner's goods, while one of the partner's own categories
  // narrows them to those that carry it.
  if (category === PARTNER || partner.categories.some(({ id }) => id === category))
    return partner.goods.filter(({ categories }) => category === PARTNER || categories.includes(category)).map(partnerOffer)
  // Category 0 falls back to EVERYTHING. The filter also makes a new array, so the sort below
  // leaves the order of the shared goods alone.
  const goods = front.goods.filter(({ categories }) => categories.includes(category || EVERYTHING))
  if (flag === offerLists.below) goods.sort((one, other) => other.sales - one.sales)
  return goods.map((one) => goodsOffer(world, one))
}

export const frontCategories = {
  advance_config({ world }) {
    // Front categories go two levels deep: 0 asks for the top ones, and each id then asks for its
    // children.
    const { front, partner } = world.goods
    return {
      list: [
        ...front.within(0).map((category) => ({
          ...named(category),
          type: GOODS_CATEGORY,
          children: front.within(category.id).map(named),
        })),
        { id: CARD_SHELF, name: '卡券权益', type: CARD_CATEGORY, children: [] },
        { id: PARTNER, name: '家居好物', type: GOODS_CATEGORY, children: partner.within(0).map(named) },
      ],
    }
  },
} satisfies Handlers

export const frontGoods = {
  advance_list(
    call: Call<{
      cats_id?: Value
      flag?: Value
      maxPrice?: Value
      minPrice?: Value
      page: Value
      price?: Value
      series_id?: Value
      status: Value
    }>,
  ) {
    const { number, cents, world } = call
    // A maximum of 0 or less means no upper end, which is how the range from 300 to -1 works. Both
    // ends are included, so an offer at exactly 50 yuan is found in two neighbouring ranges.
    const [from, to] = [cents('minPrice'), number('maxPrice') > 0 ? cents('maxPrice') : Infinity]
    const found = offersIn(call).filter(({ price }) => price >= from && price <= to)
    // Without a chosen direction the offers keep the order of offersIn, for instance by sales.
    const order = call.choice('price', { asc: 1, desc: -1 })
    if (order) found.sort((one, other) => (one.price - other.price) * order)
    const page = number('page', 1)
    const { rows, pages } = pageOf(found, page)
    return {
      list: rows.map(({ record }) => ({ ...record(), current_page: page })),
      pagination: { page_count: pages },
      priceRange: ranges.map(([minPrice, maxPrice]) => ({ minPrice, maxPrice })),
      content: '限时特惠，抢完恢复原价',
      buyNumberLimit: world.advancements.limitOf(number('cats_id')),
    }
  },
} satisfies Handlers
