import { createGoods, type MarketGoods } from './goods'
import type { Env } from './env'

export interface Brand {
  id: number
  name: string
  icon: string
  categoryId: number
}

export type { MarketGoods } from './goods'

const categories = ['推荐', '潮玩手办', '毛绒玩偶', '收藏卡牌', '盒中扭蛋', '文具周边', '展示收纳']

const brandNames = [
  '云朵兔',
  '星际猫局',
  '森林信使',
  '甜梦熊',
  '铁皮先锋',
  '月球邮差',
  '海盐企鹅',
  '花园小鹿',
  '像素小队',
  '深海奇谈',
  '纸片剧场',
  '山海小怪',
  '泡芙狐',
  '复古电台',
  '糯米团子',
  '雨天青蛙',
  '零点侦探',
  '风筝少年',
  '薄荷恐龙',
  '晴天娃娃',
  '齿轮城堡',
  '奶油幽灵',
  '夏日金鱼',
]

const GOODS = 120
/** People hear of a sale five minutes before it opens. */
const REMINDER_LEAD = 5 * 60_000
/** WeChat looks through what is published before there is a link to it. */
const CHANNELS_REVIEW = 3000

interface Reminder {
  userId: number
  goodsId: number
  at: number
}

/** The app's own market: categories, brands and goods. */
export function createMarket(env: Env) {
  const cates = categories.map((name, index) => ({ id: index + 1, name }))
  const brands: Brand[] = cates.flatMap(({ id }) =>
    brandNames
      .slice(0, id === 1 ? brandNames.length : 12)
      .map((name, index) => ({ id: id * 100 + index, name, icon: `/img/ip/${name}.png`, categoryId: id })),
  )
  const goods = createGoods(env, brands.slice(0, brandNames.length), categories.length - 1, GOODS)
  /** What people have marked, and whom to remind of a sale. */
  const favourites = new Map<number, Set<number>>()
  const reminders: Reminder[] = []
  const materials = new Map<string, number>()

  return {
    cates,
    brands,
    goods,
    goodsById: (id: number) => goods.find((item) => item.id === id),
    favouritesOf(userId: number): Set<number> {
      const own = favourites.get(userId) ?? new Set<number>()
      favourites.set(userId, own)
      return own
    },
    /** Has a goods shown on WeChat Channels; gives the number of its material. */
    publish(goodsId: number): string {
      const id = `channels-${goodsId}`
      if (!materials.has(id)) materials.set(id, env.now() + CHANNELS_REVIEW)
      return id
    },
    /** Empty until the material has been looked through. */
    channelsLink(materialId: string): string | undefined {
      const ready = materials.get(materialId)
      return ready === undefined ? undefined : env.now() < ready ? '' : `https://channels.weixin.example/${materialId}`
    },
    reminders,
    remind(userId: number, { id, sellsFrom }: MarketGoods): void {
      const known = reminders.some((reminder) => reminder.userId === userId && reminder.goodsId === id)
      if (!known) reminders.push({ userId, goodsId: id, at: sellsFrom - REMINDER_LEAD })
    },
  }
}
