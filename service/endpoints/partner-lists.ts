/*
 * Answers browsing requests for the partner's goods: banners, brands, categories, recommendations,
 * searches, and what an account has searched for and viewed. The two searches share found, which
 * filters the catalogue into a new array that the caller may sort, then cut into a page and shape
 * with partnerItem. Search words and views are kept per account id behind tracesOf:
 * search_goods_list adds words, user_search and jd_footprint read, and the two clearing handlers
 * empty them.
 */
import type { Value } from '../../src/domain/answers'
import { localDate } from '../../src/domain/dates'
import { finder } from '../../src/domain/search'
import { linkTo } from '../../src/kit/query'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { partnerItem } from '../records/partner'
import { priceLimit } from '../request-data'
import type { Catalogue, Category } from '../world/goods/catalogues'
import type { Goods } from '../world/goods/goods'
import { grouped } from '../world/grouped'
import { banner } from '../world/owner/banners'

const BY_SALES = 1
const order = { rising: 1, falling: 2 } as const
/**
 * The second word is also what the third banner searches for, so reordering this list changes that
 * banner too.
 */
const HOT_WORDS = ['保温杯', '双肩背包', '磁力片', '挂耳咖啡', '头戴耳机', '折叠伞', '登机箱', '护眼台灯']

const partnerBanner = (name: string, page: string, query: Record<string, string>) =>
  banner(name, linkTo(`/plugins/jingdong/${page}`, query))

/** They lead to a brand, to what prizes can be turned into, and to what is looked for most. */
function banners({ within }: Catalogue) {
  // Needs at least one category under parent 0, and that category needs a child of its own,
  // because the first of each is read without a check.
  const [{ id: firstId, name }] = within(0)
  const params = JSON.stringify({ task_title: `${name} 进阶`, firstId, secondId: within(firstId)[0].id })
  return [
    partnerBanner('partner-home', 'goodsMore/goodsMore', { parms: JSON.stringify({ category_name: '度' }) }),
    partnerBanner('partner-advance', 'tabsList/index', { params }),
    partnerBanner('partner-search', 'search/index', { search: HOT_WORDS[1] }),
  ]
}

const categoryRecord = ({ id, name, picture }: Category) => ({ id, category_id: id, category_name: name, image: picture })

/** Puts things of all kinds side by side. */
const mixed = ({ id }: Goods) => (id * 389) % 1009

/**
 * Fields shared by both searches. The two profit fields bound the price of the goods, and skuName
 * takes precedence over sku_name.
 */
interface Search {
  category_one?: Value
  category_two?: Value
  category_three?: Value
  skuName?: Value
  sku_name?: Value
  profitStart?: Value
  profitEnd?: Value
  page: Value
  sort: Value
}

/** The goods in categories of any width, with words in their names and within a price range. */
function found({ world, number, text }: Call<Search>): Goods[] {
  const levels = ['category_one', 'category_two', 'category_three'] as const
  // A level that reads as 0 drops out and sets no condition. The rest are joined by "and": with 3
  // and 31 sent, goods must list both among their categories.
  const categories = levels.map((level) => number(level)).filter(Boolean)
  // An empty skuName falls through to sku_name, because of || instead of ??.
  const isNamed = finder(text('skuName') || text('sku_name'))
  // Here ?? keeps a limit of 0 as a real limit. Without limits the range runs from 0 to Infinity,
  // and both ends are included.
  const [lowest, highest] = [priceLimit(text('profitStart')) ?? 0, priceLimit(text('profitEnd')) ?? Infinity]
  return world.goods.partner.goods.filter(
    (goods) =>
      !goods.withdrawn &&
      categories.every((category) => goods.categories.includes(category)) &&
      isNamed(goods.name) &&
      goods.price >= lowest &&
      goods.price <= highest,
  )
}

/** What the partner's lists, searches and histories ask for. */
export const partnerLists = {
  banner: ({ world }: Call<{ type: Value }>) => ({
    blind_box_banner_list: banners(world.goods.partner).map((one, index) => ({ ...one, id: index + 1 })),
  }),
  // The Set keeps brands in order of first appearance, so an id is just a position and shifts when
  // the goods change. The picture comes from place index * 2 + 1 among the brand's goods: the
  // first brand uses its second goods, the second its fourth, the third its sixth. A brand
  // therefore needs that many goods.
  brand_list: ({ world }) =>
    [...new Set(world.goods.partner.goods.map(({ brand }) => brand))].map((name, index) => ({
      id: index + 1,
      name,
      image: world.goods.partner.goods.filter(({ brand }) => brand === name)[index * 2 + 1].cover,
    })),
  // The order rests on ids alone, so it stays the same from one page request to the next. Ids 1, 2
  // and 3 give 389, 778 and 158, which puts 3 first, then 1, then 2. The filter has already made a
  // new array, so sorting leaves the catalogue's order alone.
  recommend_list: ({ world, number }: Call<{ limit: Value; page: Value }>) =>
    pageOf(
      world.goods.partner.goods
        .filter(({ stock, withdrawn }) => stock > 0 && !withdrawn)
        .sort((one, other) => mixed(one) - mixed(other)),
      number('page', 1),
    ).rows.map((goods) => {
      const { id, name, price } = partnerItem(goods)
      return { sku_id: id, sku_name: name, sell_price: price, default_image_path: goods.cover }
    }),
  /** The categories below another one: page by page, or all of them where no page is that long. */
  tabsList({ world, number, text }: Call<{ level?: Value; limit?: Value; page: Value; parent_id?: Value }>) {
    const categories = world.goods.partner.within(number('parent_id')).map(categoryRecord)
    // The shape of the answer depends on limit: without it a bare array, with it an object holding
    // list and pagination.
    if (!text('limit')) return categories
    const { rows, pages } = pageOf(categories, number('page', 1), number('limit'))
    return { list: rows, pagination: { page_count: pages } }
  },

  search_goods_list(call: Call<Search & { is_typed?: Value; limit: Value }>) {
    const { world, account, number, text } = call
    const words = text('skuName')
    // Remembers words for a known account on the first page, so paging through results does not
    // record them again. A request that leaves out is_typed counts as typed; sending 0 keeps the
    // words out. Words sent as sku_name are searched for but not remembered.
    if (account && words && number('is_typed', 1) && number('page', 1) === 1)
      world.goods.partner.tracesOf(account.id).searches.add(words)
    const goods = found(call)
    // Best sellers come first for this value; other values keep the catalogue's order.
    if (number('sort') === BY_SALES) goods.sort((one, other) => other.sales - one.sales)
    return {
      list: pageOf(goods, number('page', 1), number('limit', 10)).rows.map((entry) => {
        const { id, thumb, name, price } = partnerItem(entry)
        return { sku_id: id, imagePath: thumb, skuName: name, sellPrice: price, brand_name: entry.brand }
      }),
    }
  },
  newGoodsList(call: Call<Search & { cats_id: Value }>) {
    const goods = found(call)
    const way = call.number('sort')
    // A nonzero sort other than falling means rising. With falling, prices 300 and 500 give -1 *
    // (300 - 500) = 200, so 500 comes first. Zero leaves the order untouched.
    if (way) goods.sort((one, other) => (way === order.falling ? -1 : 1) * (one.price - other.price))
    // The cover must follow the spread, since it replaces the thumb that partnerItem may have set.
    return { list: pageOf(goods, call.number('page', 1)).rows.map((entry) => ({ ...partnerItem(entry), thumb: entry.cover })) }
  },

  search_hot_all: () => HOT_WORDS,
  // Visitors without an account get an empty list instead of a refusal.
  user_search: ({ world, account }) =>
    account ? world.goods.partner.tracesOf(account.id).searches.all.map(({ item }) => ({ keyword: item })) : [],
  clear_search({ world, me }) {
    world.goods.partner.tracesOf(me().id).searches.clear()
    return answer({ msg: '已清空搜索记录' })
  },

  /** What somebody has looked at, by day. */
  jd_footprint({ world, me }) {
    const viewed = world.goods.partner.tracesOf(me().id).viewed.all.flatMap(({ item, at }) => {
      const goods = world.goods.partner.byId(item)
      // A view whose goods can no longer be found is dropped; returning an empty array lets
      // flatMap skip it.
      if (!goods) return []
      const { id: sku_id, name: sku_name, price } = partnerItem(goods)
      return [{ id: item, sku_id, image: goods.cover, sku_name, price, date: localDate(at) }]
    })
    // Each local day becomes a key whose value is that day's entries, so views on two days give
    // two keys. The date also stays inside each entry.
    return Object.fromEntries(grouped(viewed, ({ date }) => date))
  },
  clean_footprint({ world, me }) {
    world.goods.partner.tracesOf(me().id).viewed.clear()
    return answer({ msg: '已清空浏览记录' })
  },
} satisfies Handlers
