/** Where a search begins: in the market itself, and on the home, which finds series too. */
export const marketSearchPage = '/plugins/jingdong/searchHistory/searchHistory?icon=icon&mode=vexo'
export const homeSearch = `${marketSearchPage}&pageType=home`

/** What the market's home shows. */
export interface Category {
  id: number
  name: string
}

/** A brand of the market, on the second level of its categories. */
export interface Ip {
  id: number
  icon: string
  name: string
}

export interface Banner {
  pic_url: string
  /** What stands on the picture. */
  name?: string
  open_type: string
  /** A page, or the id of a mini program. */
  page_url: string
}

/** Goods of the market, or a series of boxes. */
export interface Recommendation {
  id: number | string
  name: string
  price: number | string
  pay_currency?: number | string
  cover_pic?: string
  pic_url_1?: string
  /** On the page of a series. */
  pic_url_2?: string
  /** Only a series has one. */
  play_id?: number | string | null
  sales?: number | string
}

/** The same entries as searches find them, in the words of one server or another. */
export interface FoundEntry {
  id: number | string
  /** The key of goods of the market. */
  uuid?: number | string
  seriesId?: number | string
  name: string
  price: number | string
  pay_currency?: number | string
  /** What the price is in, when it isn't yuan. */
  unit?: string
  pic: string
  pic_url_1?: string
  /** On the page of a series. */
  pic_url_2?: string
  playId?: number | string
  play_id?: number | string
}

/** Whether an entry with this play type is a series of boxes; goods have none. */
export const isSeries = (playId: unknown): playId is number | string => playId != null && playId !== '' && playId !== 0

const JUMP_GOODS = 'jump goods'

/** What a tap on a banner does. Offers of the partner's mode are hidden while there is none. */
export type BannerAction = 'share' | 'goods' | 'mode' | 'page' | 'program' | 'none' | 'hidden'

export function bannerAction({ open_type, page_url }: Banner, { isShowMode = false, offersGoods = false } = {}): BannerAction {
  if (open_type === 'share') return 'share'
  if (offersGoods && page_url === JUMP_GOODS) return 'goods'
  if (open_type === 'jump') return isShowMode ? 'mode' : 'hidden'
  if (open_type === 'navigate' || open_type === 'web') return page_url ? 'page' : 'none'
  return open_type === 'app' ? 'program' : 'none'
}

/** How somebody changes the number of a goods in the cart. */
export const cartChanges = { more: 1, fewer: 2, set: 3 } as const

/** Where a goods can be had that the home tells about. */
export const goodsChannels = { market: 1, draws: 2 } as const
