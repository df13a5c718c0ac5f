/*
 * Picks market goods for shelves, the front page, search and personal lists, and turns them into
 * the rows the app shows. The paged lists first settle which goods and in what order, then hand
 * them to marketPage with a function that shapes one row. Prices and price sorting depend on the
 * buyer, so the account travels along with the goods. Searches and viewed goods are kept as traces
 * of an account, which a search adds to, the log and footprint lists read, and the clearing calls
 * empty.
 */
import type { Value } from '../../src/domain/answers'
import { DAY, localDate } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import { finder } from '../../src/domain/search'
import { answer, type Call, type Handlers } from '../handler'
import { goodsPage, isOver } from '../records/goods'
import { marketLabels, marketPrice } from '../records/market-goods'
import { priceLimit } from '../request-data'
import type { Buyer, Goods } from '../world/goods/goods'
import { grouped } from '../world/grouped'
import { banner } from '../world/owner/banners'
import type { Order } from '../world/sales/order'
import { marketPage } from './market-goods'

const banners = [
  banner('market-new', '/plugins/home/calendarPage/calendarPage'),
  banner('market-gifts', '/plugins/jingdong/vexo_shopping_search/vexo_shopping_search?searchName=%E7%A4%BC%E7%9B%92'),
].map(({ pic_url: cover_pic, ...way }) => ({ cover_pic, ...way }))
/** How many new goods and best sellers the front shows. */
const FRONT = 6
/** How many goods a shelf begins with. */
const SHELF = 4
const RISING = 1

/** A goods of a list; the home's lists show its brand by itself. */
const item = (goods: Goods, buyer?: Buyer) => ({ ...ownItem(goods, buyer), name: goods.title })
/**
 * Keeps the plain name; item spreads this record first and then sets the title over it, so that
 * order matters there. The buyer may be missing, as for a visitor without an account.
 */
export const ownItem = (goods: Goods, buyer?: Buyer) => ({
  id: goods.id,
  name: goods.name,
  cover_pic: goods.cover,
  price: inYuan(marketPrice(goods, buyer)),
  cost_price: inYuan(marketPrice(goods, buyer)),
  original_price: inYuan(goods.originalPrice),
  brand: { name: goods.brand },
  label: marketLabels(goods),
  sales: goods.sales,
})

/**
 * Stock isn't looked at here, so goods that are sold out stay on their shelves, unlike on the
 * front page.
 */
export const lyingIn = ({ world }: Call, category: number) =>
  world.goods.market.goods.filter(({ categories, withdrawn }) => !withdrawn && categories.includes(category))

/** What goods are sorted by. */
const measures = { sales: ({ sales }: Goods) => sales, price: marketPrice }
type Way = [by: keyof typeof measures, direction: 1 | -1]

/**
 * The direction flips the sign of the difference: for ['price', -1] and prices 300 and 500, -1 *
 * (300 - 500) is 200, so 500 comes first. Equal goods keep their order, and the given array stays
 * as it was.
 */
const sorted = ({ account }: Call, goods: Goods[], [by, direction]: Way) =>
  goods.toSorted((one, other) => direction * (measures[by](one, account) - measures[by](other, account)))

/** By what the app asks for: 1 rising, 2 falling, 0 not by this. */
function ordered(call: Call<{ price?: Value; sales?: Value }>, goods: Goods[]): Goods[] {
  // Sales are looked at first and win if both are set. With sales 0 and price 2, the zero is
  // passed over, price is taken, and 2 isn't RISING, so the dearest come first.
  const by = (['sales', 'price'] as const).find((name) => call.number(name))
  return by ? sorted(call, goods, [by, call.number(by) === RISING ? 1 : -1]) : goods
}

/** How the market's search numbers its orders. */
const searchOrders: Record<string, Way> = { '1': ['sales', 1], '2': ['sales', -1], '3': ['price', 1], '4': ['price', -1] }
const NEW_FOR = 30 * DAY
const HOT_WORDS = ['云朵兔', '闪卡补充包', '午后茶会', '迷你展示柜', '夜光', '马克杯', '泡芙狐', '纪念礼盒']

/** The market's goods with words in their names and within a price range, such as its search and the home's ask for. */
export function found({ world, account }: Call, words: string, lowest: string, highest: string): Goods[] {
  // A limit that priceLimit has no value for leaves that end open. A limit of 0 is kept as such,
  // since ?? passes over only null and undefined. Both ends belong to the range, and the price
  // compared is the one for this buyer.
  const [from, to] = [priceLimit(lowest) ?? 0, priceLimit(highest) ?? Infinity]
  const isNamed = finder(words)
  return world.goods.market.goods.filter((goods) => {
    const price = marketPrice(goods, account)
    return !goods.withdrawn && isNamed(goods.name) && price >= from && price <= to
  })
}

/**
 * The tiles are answered in this order. The last one looks at claims and not at the state, so a
 * sent order with a claimed line counts under both 4 and 5.
 */
const orderTiles: [status: number, belongs: (order: Order) => boolean][] = [
  [2, ({ state }) => state === 'unpaid'],
  [3, ({ state }) => state === 'paid'],
  [4, ({ state }) => state === 'sent'],
  [6, ({ state }) => state === 'done'],
  [5, ({ lines }) => lines.some(({ claimed }) => claimed)],
]

/** The market's categories and what lies in them. */
export const marketLists = {
  oneList: (call: Call<{ cate_id: Value; limit: Value; page: Value }>) =>
    marketPage(call, lyingIn(call, call.number('cate_id')), item),
  /** The shelves of a brand, each with its first goods. */
  cateGoods: (call: Call<{ cate_id: Value }>) =>
    call.world.goods.market.within(call.number('cate_id')).flatMap(({ id, name }) => {
      // Takes the first goods in the order of the market's list, without sorting them.
      const goods_list = lyingIn(call, id)
        .slice(0, SHELF)
        .map((goods) => item(goods, call.account))
      // An empty array makes flatMap leave the shelf out, so the app gets no shelf without goods.
      return goods_list.length ? [{ id, name, goods_list }] : []
    }),
  /** What the market's own front begins with. */
  other({ world }) {
    // Both lists of the front are cut from these same goods, so one that is new and sells well can
    // appear in both. Each sorting makes its own copy.
    const goods = world.goods.market.goods.filter(({ withdrawn, stock }) => !withdrawn && stock > 0)
    const pictures = (chosen: Goods[]) => chosen.slice(0, FRONT).map(({ id, cover, name }) => ({ id, cover_pic: cover, name }))
    return {
      banner: banners,
      newGoods: pictures(goods.toSorted((one, other) => other.released - one.released)),
      hotSale: pictures(goods.toSorted((one, other) => other.sales - one.sales)),
    }
  },

  goods(
    call: Call<{
      end_price: Value
      ip_id: Value
      is_new: Value
      limit: Value
      name: Value
      page: Value
      sort: Value
      start_price: Value
    }>,
  ) {
    const { world, account, number, text } = call
    const words = text('name')
    // Only the first page is noted, so leafing through the results doesn't add the same search
    // again. Empty words and visitors without an account leave no trace.
    if (account && words && number('page', 1) === 1) world.goods.market.tracesOf(account.id).searches.add(words)
    const brand = number('ip_id')
    // Without a brand every category passes; otherwise ip_id has to be among the goods'
    // categories. New means released less than 30 days ago: exactly 30 days is already too old.
    const isWanted = ({ categories, released }: Goods) =>
      (!brand || categories.includes(brand)) && (text('is_new') !== '1' || released > world.now() - NEW_FOR)
    const goods = found(call, words, text('start_price'), text('end_price')).filter(isWanted)
    // Without a matching sort, the goods stay in the order in which they were found.
    const order = call.choice('sort', searchOrders)
    return marketPage(call, order ? sorted(call, goods, order) : goods, ownItem)
  },
  home_word: () => HOT_WORDS.map((keyword) => ({ keyword })),
  searchLog: ({ world, account }) =>
    account ? world.goods.market.tracesOf(account.id).searches.all.map(({ item }) => ({ search_text: item })) : [],
  home_clear({ world, me }) {
    world.goods.market.tracesOf(me().id).searches.clear()
    return answer({ msg: '已清空搜索记录' })
  },

  collected_list(call: Call<{ limit: Value; page: Value }>) {
    const { world, me } = call
    // Favourites hold ids only. One whose goods can't be found any more vanishes from the list,
    // before the pages are counted.
    const goods = world.goods.favouritesOf(me().id).all.flatMap(({ item }) => world.goods.byId(item) ?? [])
    // Only goods of the mall get a page_url; for the others it is empty. Negotiable goods show no
    // price, and those that are over stay listed with a mark.
    return marketPage(call, goods, (one, buyer) => ({
      id: one.id,
      goods_id: one.id,
      page_url: world.goods.mall.byId(one.id) ? goodsPage(one.id) : '',
      goods_name: one.name,
      cover_pic: one.cover,
      price: one.negotiable ? '' : inYuan(marketPrice(one, buyer)),
      is_finish_sell: isOver(world, one) ? 1 : 0,
    }))
  },
  /** How many orders stand where, as the market's own pages number it. */
  order_info({ world, me }) {
    const orders = world.sales.of(me(), 'market')
    return orderTiles.map(([status, belongs]) => ({ status, num: orders.filter(belongs).length }))
  },
  /** What somebody has looked at, by day. */
  footprint_list({ world, me, account }) {
    // Keeps the time of the visit beside the goods, because the days are formed from it below.
    const viewed = world.goods.market.tracesOf(me().id).viewed.all.flatMap(({ item, at }) => {
      const goods = world.goods.byId(item)
      return goods ? [{ goods, at }] : []
    })
    return grouped(viewed, ({ at }) => localDate(at)).map(([date, seen]) => ({
      date,
      list: seen.map(({ goods }) => ({
        id: goods.id,
        goods_id: goods.id,
        cover_pic: goods.cover,
        title: goods.name,
        price: inYuan(marketPrice(goods, account)),
      })),
    }))
  },
  footprint_clear({ world, me }) {
    world.goods.market.tracesOf(me().id).viewed.clear()
    return answer({ msg: '已清空浏览记录' })
  },
  cateGoodsList: (call: Call<{ cate_id: Value; limit: Value; page: Value; price?: Value; sales?: Value }>) =>
    marketPage(call, ordered(call, lyingIn(call, call.number('cate_id'))), item),
} satisfies Handlers
