import { DAY, localDate } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { marketLabels } from '../records/market-goods'
import { priceLimit } from '../request-data'
import type { Goods } from '../world/goods/goods'
import { grouped } from '../world/grouped'
import type { Order } from '../world/sales/order'

const banners = [
  { cover_pic: '/img/banner/market-new.png', open_type: 'navigate', page_url: '/plugins/home/calendarPage/calendarPage' },
  {
    cover_pic: '/img/banner/market-gifts.png',
    open_type: 'navigate',
    page_url: '/plugins/jingdong/vexo_shopping_search/vexo_shopping_search?searchName=%E7%A4%BC%E7%9B%92',
  },
]
/** How many new goods and best sellers the front shows. */
const FRONT = 6
/** How many goods a shelf begins with. */
const SHELF = 4
const RISING = 1

/** A goods of a list; the home's lists show its brand by itself. */
const item = (goods: Goods) => ({ ...ownItem(goods), name: goods.title })
export const ownItem = (goods: Goods) => ({
  id: goods.id,
  name: goods.name,
  cover_pic: goods.cover,
  price: inYuan(goods.price),
  cost_price: inYuan(goods.price),
  original_price: inYuan(goods.originalPrice),
  brand: { name: goods.brand },
  label: marketLabels(goods),
  sales: goods.sales,
})

/** In the shape of the market's paged lists. */
export function marketPage<Row>({ number }: Call, goods: Goods[], show: (goods: Goods) => Row) {
  const { rows, pages } = pageOf(goods, number('page', 1), number('limit', 10))
  return { data: rows.map(show), last_page: Math.max(1, pages) }
}

export const lyingIn = ({ world }: Call, category: number) =>
  world.goods.market.goods.filter(({ categories, withdrawn }) => !withdrawn && categories.includes(category))

/** By what the app asks for: 1 rising, 2 falling, 0 not by this. */
function ordered({ number }: Call, goods: Goods[]): Goods[] {
  for (const by of ['sales', 'price'] as const) {
    const way = number(by)
    if (way) return goods.toSorted((one, other) => (way === RISING ? 1 : -1) * (one[by] - other[by]))
  }
  return goods
}

/** How the market's search numbers its orders. */
const searchOrders: Record<string, (one: Goods, other: Goods) => number> = {
  '1': (one, other) => one.sales - other.sales,
  '2': (one, other) => other.sales - one.sales,
  '3': (one, other) => one.price - other.price,
  '4': (one, other) => other.price - one.price,
}
const NEW_FOR = 30 * DAY
const HOT_WORDS = ['云朵兔', '闪卡补充包', '午后茶会', '迷你展示柜', '夜光', '马克杯', '泡芙狐', '纪念礼盒']

const named = (words: string, name: string) => name.toLowerCase().includes(words.toLowerCase())

/** The market's goods with words in their names and within a price range, such as its search and the home's ask for. */
export function found({ world }: Call, words: string, lowest: string, highest: string): Goods[] {
  const [from, to] = [priceLimit(lowest) ?? 0, priceLimit(highest) ?? Infinity]
  return world.goods.market.goods.filter(
    ({ name, price, withdrawn }) => !withdrawn && named(words, name) && price >= from && price <= to,
  )
}

const orderTiles: [status: number, belongs: (order: Order) => boolean][] = [
  [2, ({ state }) => state === 'unpaid'],
  [3, ({ state }) => state === 'paid'],
  [4, ({ state }) => state === 'sent'],
  [6, ({ state }) => state === 'done'],
  [5, ({ refunds }) => refunds.length > 0],
]

/** The market's categories and what lies in them. */
export const marketLists = {
  oneList: (call) => marketPage(call, lyingIn(call, call.number('cate_id')), item),
  /** The shelves of a brand, each with its first goods. */
  cateGoods: (call) =>
    call.world.goods.market.within(call.number('cate_id')).flatMap(({ id, name }) => {
      const goods_list = lyingIn(call, id).slice(0, SHELF).map(item)
      return goods_list.length ? [{ id, name, goods_list }] : []
    }),
  /** What the market's own front begins with. */
  other({ world }) {
    const goods = world.goods.market.goods.filter(({ withdrawn, stock }) => !withdrawn && stock > 0)
    const pictures = (chosen: Goods[]) => chosen.slice(0, FRONT).map(({ id, cover, name }) => ({ id, cover_pic: cover, name }))
    return {
      banner: banners,
      newGoods: pictures(goods.toSorted((one, other) => other.released - one.released)),
      hotSale: pictures(goods.toSorted((one, other) => other.sales - one.sales)),
    }
  },

  goods(call) {
    const { world, account, number, text } = call
    const words = text('name')
    if (account && words && number('page', 1) === 1) world.goods.market.tracesOf(account.id).searches.add(words)
    const brand = number('ip_id')
    const isWanted = ({ categories, released }: Goods) =>
      (!brand || categories.includes(brand)) && (text('is_new') !== '1' || released > world.now() - NEW_FOR)
    const goods = found(call, words, text('start_price'), text('end_price')).filter(isWanted)
    const order = call.choice('sort', searchOrders)
    return marketPage(call, order ? goods.sort(order) : goods, ownItem)
  },
  home_word: () => HOT_WORDS.map((keyword) => ({ keyword })),
  searchLog: ({ world, account }) =>
    account ? world.goods.market.tracesOf(account.id).searches.all.map(({ item }) => ({ search_text: item })) : [],
  home_clear({ world, me }) {
    world.goods.market.tracesOf(me().id).searches.clear()
    return answer({ msg: '已清空搜索记录' })
  },

  collected_list(call) {
    const { world, me, number } = call
    const goods = world.goods.market.tracesOf(me().id).favourites.all.flatMap(({ item }) => world.goods.byId(item) ?? [])
    const { rows, pages } = pageOf(goods, number('page', 1), number('limit', 10))
    const data = rows.map(({ id, name, cover, price }) => ({
      id,
      goods_id: id,
      goods_name: name,
      cover_pic: cover,
      price: inYuan(price),
    }))
    return { data, last_page: Math.max(1, pages) }
  },
  /** How many orders stand where, as the market's own pages number it. */
  order_info({ world, me }) {
    const orders = world.sales.of(me(), 'market')
    return orderTiles.map(([status, belongs]) => ({ status, num: orders.filter(belongs).length }))
  },
  /** What somebody has looked at, by day. */
  footprint_list({ world, me }) {
    const viewed = world.goods.market.tracesOf(me().id).viewed.all.flatMap(({ item, at }) => {
      const goods = world.goods.byId(item)
      return goods ? [{ goods, at }] : []
    })
    return grouped(viewed, ({ at }) => localDate(at)).map(([date, seen]) => ({
      date,
      list: seen.map(({ goods: { id, cover, name, price } }) => ({
        id,
        goods_id: id,
        cover_pic: cover,
        title: name,
        price: inYuan(price),
      })),
    }))
  },
  footprint_clear({ world, me }) {
    world.goods.market.tracesOf(me().id).viewed.clear()
    return answer({ msg: '已清空浏览记录' })
  },
  cateGoodsList: (call) => marketPage(call, ordered(call, lyingIn(call, call.number('cate_id'))), item),
} satisfies Handlers<'vexo_shopping_market'>
