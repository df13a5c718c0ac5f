import { localDate, localDateTime, localTime } from '../../../src/domain/dates'
import { isOpen, nextTime } from '../draws/calendar'
import type { Series } from '../draws/series'
import type { Env } from '../env'
import type { Category } from '../goods/catalogues'
import { refuse } from '../refusal'

export interface Shop {
  mch_id: number
  name: string
  /** What its merchant says: 1 open, 2 closed. */
  is_open: 1 | 2
  /** When a closed shop opens again by itself. */
  opensAt?: number
  /** The times of day at which it is open; without any it always is. */
  hours?: Series['hours']
  /** A merchant's own, beside those of the mall. */
  categories: Category[]
}

export interface ShopStatus extends Pick<Shop, 'mch_id' | 'name' | 'is_open'> {
  /** When a closed shop opens again, in words. */
  auto_open_text: string
  /** The same as a date; empty as long as nobody knows. */
  opens_at: string
}

/** The numbers of a merchant's categories begin above this: none of them is one of the mall's. */
export const categoriesFrom = (mch_id: number) => mch_id * 10_000

const open = (mch_id: number, name: string, categories: string[] = []): Shop => ({
  mch_id,
  name,
  is_open: 1,
  categories: categories.map((name, place) => ({
    id: categoriesFrom(mch_id) + place + 1,
    name,
    picture: `/img/ip/${name}.png`,
    parent: 0,
  })),
})

/** The mall itself, number 0, and the merchants in it. */
export function createShops({ now }: Env) {
  const shops = [
    open(0, '商城'),
    open(11, '云朵兔旗舰店', ['本店新品', '云朵兔周边']),
    open(12, '星际猫局官方店', ['本店新品', '星际收藏']),
  ]

  /** When a shop opens next; 0 as long as its merchant keeps it closed. */
  function nextOpening(shop: Shop): number {
    const { is_open, opensAt = 0, hours } = shop
    if (is_open === 2 && !opensAt) return 0
    const from = is_open === 2 ? Math.max(opensAt, now()) : now()
    if (isOpen(shop, from)) return from
    const starts = (hours?.times ?? []).map(([start]) => start.split(':').map(Number))
    return Math.min(...starts.map(([hour, minute]) => nextTime(hour, from, minute)))
  }

  function statusOf(shop: Shop): ShopStatus {
    const { mch_id, name } = shop
    const opening = nextOpening(shop)
    if (opening && opening <= now()) return { mch_id, name, is_open: 1, auto_open_text: '', opens_at: '' }
    const again = opening
      ? { auto_open_text: `${inWords(opening)}恢复营业`, opens_at: localDateTime(opening) }
      : { auto_open_text: '', opens_at: '' }
    return { mch_id, name, is_open: 2, ...again }
  }

  function inWords(at: number): string {
    const [day, time] = [localDate(at), localTime(at)]
    if (day === localDate(now())) return `今日${time}`
    return day === localDate(nextTime(0, now())) ? `明日${time}` : `${day} ${time}`
  }

  /** The mall always comes first. */
  const statuses = (merchants: number[] = []): ShopStatus[] =>
    [shops[0], ...shops.slice(1).filter(({ mch_id }) => merchants.includes(mch_id))].map(statusOf)

  return {
    all: shops,
    /** The mall as its merchant has set it, with what has happened by itself since. */
    get mall(): Shop {
      const [mall] = shops
      if (mall.opensAt && mall.opensAt <= now()) Object.assign(mall, { is_open: 1, opensAt: undefined })
      return mall
    },
    /** When the mall is open from now on. */
    openMall({ is_open, opensAt, hours }: Pick<Shop, 'is_open' | 'opensAt' | 'hours'>): void {
      if (opensAt !== undefined && opensAt <= now()) refuse('请选择以后的恢复时间')
      if (hours && !hours.times.length) refuse('请添加时间段')
      Object.assign(shops[0], { is_open, opensAt, hours })
    },
    statusOf: statuses,
    /** Refuses whoever wants to order in the mall while it is closed. */
    checkOpen(): void {
      const [{ is_open, auto_open_text }] = statuses()
      if (is_open === 2) refuse(`商家已打烊${auto_open_text && `，${auto_open_text}`}`)
    },
  }
}
