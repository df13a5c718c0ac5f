import { DAY, dayStart, MINUTE } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Endings } from '../endings'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { createRecent, type Recent } from '../recent'
import { refuse } from '../refusal'
import { changeGoods, createFrom, type GoodsPlan } from './changes'
import { createGoods, isOffShelf, STYLES_AT_MOST, styleBy, type Goods, type Sold } from './goods'
import { heroes } from './heroes'
import { beginDay } from './rounds'
import type { Pieces } from './stock'
import { collectibles, householdWares, madeToOrder, type Ware } from './wares'

export interface Category {
  id: number
  name: string
  picture: string
  /** The wider category that it belongs to; 0 for the widest. */
  parent: number
  advert?: { picture: string; url: string; openType?: string; params?: unknown[] }
  /** The wide picture over its goods; without one it is drawn from its name. */
  bigPicture?: string
  /** Lower ones come first. */
  sort?: number
  /** Buyers don't see it: switched off by the merchant, or only not shown. */
  isOff?: boolean
  isHidden?: boolean
}

/** The categories right below another one; those of 0 are the widest. */
export const categoriesWithin = (categories: readonly Category[], parent: number): Category[] =>
  categories.filter((one) => one.parent === parent).sort((one, other) => (one.sort ?? 100) - (other.sort ?? 100))

/** What somebody has done in a catalogue. */
export interface Traces {
  viewed: Recent<number>
  searches: Recent<string>
}

/** The goods of one shop, and how they are ordered there. */
export interface Catalogue {
  categories: Category[]
  goods: Goods[]
  byId(id: number): Goods | undefined
  /** A new one, made with the next number. */
  add(make: (id: number) => Goods): Goods
  within(category: number): Category[]
  tracesOf(userId: number): Traces
  forget(person: Account): void
}

interface Plan {
  firstId: number
  count: number
  /** Where its row of goods begins: what is reduced, new or sold out lies at other places in each catalogue. */
  firstPlace: number
  wares: Ware[]
  brands: readonly string[]
  sold: Sold
  categories: Category[]
  /** Where a goods lies, the widest category first. */
  place: (ware: Ware, brand: number, index: number) => number[]
}

const householdBrands = ['朗晴', '木纹记', '青屿', '知更', '一粒光', '沐野', '米朵朵', '白鲸家', '拾山', '半亩']

/** The first category of collectibles holds everything. */
export const EVERYTHING = 1
const wide = ['推荐', '潮玩手办', '毛绒玩偶', '收藏卡牌', '盒中扭蛋', '文具周边', '展示收纳']
const wideId = (name: string) => wide.indexOf(name) + 1
export const COLLECTOR_CARDS = wideId('收藏卡牌')
const kinds = [...new Map(collectibles.map(({ shelf }) => [shelf[1], shelf])).values()]
const kindId = (name: string) => 200 + kinds.findIndex(([, kind]) => kind === name)

/** A category shows one of its goods. */
const emblem = (index: number) => ({ brand: heroes[(index * 5) % heroes.length], edition: 0, index })

const wideCategories: Category[] = wide.map((name, index) => ({
  id: index + 1,
  name,
  picture: collectibles.find(({ shelf }) => shelf[0] === name)?.picture(emblem(index), 0) ?? '/img/box/everything.png',
  parent: 0,
  // Every second category has an advert over its goods.
  advert: index % 2 ? undefined : { picture: `/img/banner/category-${index}.png`, url: `/pages/goods/list?cat_id=${index + 1}` },
}))
const kindCategories: Category[] = kinds.map(([parent, name], index) => ({
  id: kindId(name),
  name,
  picture: collectibles.find(({ shelf }) => shelf[1] === name)!.picture(emblem(index), 0),
  parent: wideId(parent),
}))
const byKind = ({ shelf: [first, kind] }: Ware) => [EVERYTHING, wideId(first), kindId(kind)]

/** Under a category of the market stand its brands, and under each brand three shelves. */
const BRANDS_BESIDE = 12
const shelfNames = ['人气热卖', '新品上架', '经典返场']
const brandId = (category: number, brand: number) => category * 100 + brand
const brandCategories: Category[] = wideCategories.flatMap(({ id }) =>
  heroes.slice(0, id === EVERYTHING ? heroes.length : BRANDS_BESIDE).flatMap((name, brand) => [
    { id: brandId(id, brand), name, picture: `/img/ip/${name}.png`, parent: id },
    ...shelfNames.map((shelf, index) => ({
      id: brandId(id, brand) * 10 + index,
      name: shelf,
      picture: '',
      parent: brandId(id, brand),
    })),
  ]),
)

function byBrand({ shelf: [first] }: Ware, brand: number, index: number): number[] {
  const categories = [EVERYTHING, wideId(first)]
  const brands = categories
    .filter((category) => category === EVERYTHING || brand < BRANDS_BESIDE)
    .map((category) => brandId(category, brand))
  const shelf = Math.floor(index / heroes.length) % shelfNames.length
  return [...categories, ...brands, ...brands.map((id) => id * 10 + shelf)]
}

const firsts = [...new Set(householdWares.map(({ first }) => first))]
const seconds = [...new Set(householdWares.map(({ ware }) => ware.shelf[0]))]
const householdWay = (ware: Ware) => {
  const at = householdWares.findIndex((entry) => entry.ware.shelf[1] === ware.shelf[1])
  return [9001 + firsts.indexOf(householdWares[at].first), 9101 + seconds.indexOf(ware.shelf[0]), 9301 + at]
}
const householdCategories: Category[] = [
  ...new Map(
    householdWares.flatMap(({ first, ware }, index) => {
      const names = [first, ...ware.shelf]
      const ids = householdWay(ware)
      const picture = ware.picture(emblem(900 + index), 0)
      return ids.map((id, level) => [id, { id, name: names[level], picture, parent: ids[level - 1] ?? 0 }] as const)
    }),
  ).values(),
]

const boxShop = { wares: collectibles, brands: heroes, categories: [...wideCategories, ...kindCategories], place: byKind }

/** Goods have numbers of their own across all catalogues. */
const plans = {
  /** The classic mall. */
  mall: {
    ...boxShop,
    firstId: 5001,
    count: 400,
    firstPlace: 0,
    sold: { ways: ['talk', 'pairs', 'nearby', 'timed', 'flashSale'] },
  },
  /** The app's own market, ordered by brands. */
  market: {
    ...boxShop,
    firstId: 10_001,
    count: 736,
    firstPlace: 1000,
    sold: { ways: ['preSale'] },
    categories: [...wideCategories, ...brandCategories],
    place: byBrand,
  },
  /** What can be had for points. */
  points: { ...boxShop, firstId: 20_001, count: 240, firstPlace: 2000, sold: { ways: ['pairs'], forPoints: true } },
  /** For points, too, but only so many pieces a day. */
  limited: { ...boxShop, firstId: 50_001, count: 24, firstPlace: 5000, sold: { ways: [], forPoints: true, oneEach: true } },
  /** What prizes are turned into. */
  front: { ...boxShop, firstId: 30_001, count: 300, firstPlace: 3000, sold: { ways: ['flashSale'] } },
  /** Goods that are sold in a flash sale only. */
  sale: { ...boxShop, firstId: 40_001, count: 120, firstPlace: 4000, sold: { ways: ['flashSale'], onlyInSale: true } },
  /** The partner's goods for the home. */
  partner: {
    firstId: 100_001,
    count: 510,
    firstPlace: 0,
    wares: householdWares.map(({ ware }) => ware),
    brands: householdBrands,
    sold: { ways: ['pairs'], someCombinations: true, limitsMonthly: true },
    categories: householdCategories,
    place: householdWay,
  },
} satisfies Record<string, Plan>

export type CatalogueName = keyof typeof plans

/** The goods at these places differ from their neighbours. */
const MADE_TO_ORDER = 60
const WITH_SIGNS = 50
const editions = ['', '（夏日版）', '（夜幕版）', '（纪念版）']

const GROUP = 100

function goodsOf(plan: Plan, start: number): Goods[] {
  const { wares, brands } = plan
  return Array.from({ length: plan.count }, (_, index) => {
    const ware = index === MADE_TO_ORDER ? madeToOrder : wares[index % wares.length]
    const own = index % brands.length
    const edition = Math.floor(index / (wares.length * brands.length))
    const place = index === MADE_TO_ORDER ? wares[index % wares.length] : ware
    return createGoods(
      {
        id: plan.firstId + index,
        index: plan.firstPlace + index,
        group: Math.floor(index / GROUP),
        title: `${index === WITH_SIGNS ? '半糖50% & #1奶茶铺联名 ' : ''}${ware.name}${editions[edition] ?? ''}`,
        brand: brands[own],
        edition,
        ware,
        categories: plan.place(place, own, index),
        sold: plan.sold,
      },
      start,
    )
  })
}

/** A catalogue is written when it is first opened, and has lived through the days before that, too. */
function createCatalogue(plan: Plan, now: () => number, agenda: Agenda): Catalogue {
  const start = now()
  const traces = new Map<number, Traces>()
  // The merchant changes those of one shop only.
  const categories = plan.categories.map((category) => ({ ...category }))
  let written: Goods[] | undefined

  function write(): Goods[] {
    const goods = goodsOf(plan, start)
    for (let day = dayStart(start, 1); day <= now(); day = dayStart(day, 1)) for (const one of goods) beginDay(one, day)
    return goods
  }
  agenda.daily(() => written?.forEach((goods) => beginDay(goods, now())))

  return {
    categories,
    get goods() {
      return (written ??= write())
    },
    byId(id) {
      const place = id - plan.firstId
      return place >= 0 && place < (written?.length ?? plan.count) ? this.goods[place] : undefined
    },
    add(make) {
      const added = make(plan.firstId + this.goods.length)
      this.goods.push(added)
      return added
    },
    within: (category) => categoriesWithin(categories, category),
    tracesOf(userId) {
      const own = traces.get(userId) ?? {
        viewed: createRecent<number>(now, 200),
        searches: createRecent<string>(now, 30),
      }
      traces.set(userId, own)
      return own
    },
    forget: ({ id }) => void traces.delete(id),
  }
}

/** People hear of a sale five minutes before it opens. */
const REMINDER_LEAD = 5 * MINUTE
/** WeChat looks through what is published before there is a link to it. */
const CHANNELS_REVIEW = 3000

interface Reminder {
  userId: number
  goodsId: number
  at: number
}

/** The collector has looked around before. */
const COLLECTOR = 10_001

function lookAround({ market, partner }: Record<CatalogueName, Catalogue>, now: number): void {
  for (const [catalogue, first, words] of [
    [market, plans.market.firstId, ['云朵兔', '礼盒']],
    [partner, plans.partner.firstId, ['保温杯', '积木']],
  ] as const) {
    const { viewed, searches } = catalogue.tracesOf(COLLECTOR)
    for (let seen = 0; seen < 9; seen++) viewed.add(first + 20 + seen * 17, now - Math.floor((11 - seen) / 4) * DAY)
    words.forEach((word) => searches.add(word))
  }
}

export function createCatalogues({ now }: Env, agenda: Agenda, endings: Endings) {
  const catalogues = Object.fromEntries(
    Object.entries(plans).map(([name, plan]) => [name, createCatalogue(plan, now, agenda)]),
  ) as Record<CatalogueName, Catalogue>
  lookAround(catalogues, now())
  const favourites = new Map<number, Recent<number>>()
  function favouritesOf(userId: number): Recent<number> {
    const own = favourites.get(userId) ?? createRecent<number>(now)
    favourites.set(userId, own)
    return own
  }
  for (const place of [21, 45, 77, 130, 204]) favouritesOf(COLLECTOR).add(plans.market.firstId + place)
  let reminders: Reminder[] = []
  const listeners = new Set<(reminder: Reminder) => void>()
  const materials = new Map<string, number>()
  const byId = (id: number): Goods | undefined =>
    Object.values(catalogues)
      .map((catalogue) => catalogue.byId(id))
      .find(Boolean)

  return {
    ...catalogues,
    /** Of whichever catalogue. */
    byId,
    /** A piece of a goods in one of its styles, by the style's number. */
    byStyle(id: number): Pieces | undefined {
      const goods = byId(Math.floor(id / STYLES_AT_MOST))
      const style = goods && styleBy(goods.styles, id)
      return goods && style && { goods, style, count: 1 }
    },
    /** What somebody has given a heart: the mall and the market share it, as they share their cart. */
    favouritesOf,
    /** What the merchant makes of a goods of the mall; without one it is new there. */
    save(plan: GoodsPlan, goods?: Goods): Goods {
      const { mall } = catalogues
      return goods ? changeGoods(goods, plan, mall.categories, endings) : mall.add(createFrom(plan, mall.categories, now()))
    },
    /** Takes a goods off the shelf for a while, or puts it back: without an end where that has passed. */
    withdraw(goods: Goods, isWithdrawn = true): void {
      goods.withdrawn = isWithdrawn
      if (isOffShelf(goods, now()) && !isWithdrawn) delete goods.sellsTo
    },
    /** Takes a goods away for good. Orders keep what was bought. */
    remove(goods: Goods): void {
      endings.ask('goods', goods)()
      Object.assign(goods, { deleted: true, withdrawn: true })
    },
    /** Has a goods shown on WeChat Channels; gives the number of its material. */
    publish(goodsId: number): string {
      const id = `channels-${goodsId}`
      if (!materials.has(id)) materials.set(id, now() + CHANNELS_REVIEW)
      return id
    },
    /** Empty until the material has been looked through. */
    channelsLink(materialId: string): string | undefined {
      const ready = materials.get(materialId)
      return ready === undefined ? undefined : now() < ready ? '' : `https://channels.weixin.example/${materialId}`
    },
    get reminders() {
      return reminders
    },
    forget(person: Account): void {
      reminders = reminders.filter(({ userId }) => userId !== person.id)
      favourites.delete(person.id)
      for (const catalogue of Object.values(catalogues)) catalogue.forget(person)
    },
    remind(userId: number, { id, sellsFrom }: Goods): void {
      if (sellsFrom <= now()) refuse('商品已经开售，快去看看吧')
      const known = reminders.some((reminder) => reminder.userId === userId && reminder.goodsId === id)
      if (known) return
      const reminder = { userId, goodsId: id, at: sellsFrom - REMINDER_LEAD }
      reminders.push(reminder)
      for (const tell of listeners) tell(reminder)
    },
    /** Hears of everybody who wants to be reminded. */
    onReminder: (listener: (reminder: Reminder) => void) => void listeners.add(listener),
  }
}
