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
  open_type: string
  /** A page, or the id of a mini program. */
  page_url: string
}

/** Goods of the market, or a series of boxes. */
export interface Recommendation {
  id: number | string
  name: string
  price: number | string
  cover_pic?: string
  pic_url_1?: string
  /** Only a series has one. */
  play_id?: number | string
  sales?: number | string
}

const JUMP_GOODS = 'jump goods'

/** What a tap on a banner does. Offers of the partner's mode are hidden while there is none. */
export type BannerAction = 'share' | 'goods' | 'mode' | 'page' | 'program' | 'none' | 'hidden'

export function bannerAction({ open_type, page_url }: Banner, { isShowMode = false, offersGoods = false } = {}): BannerAction {
  if (open_type === 'share') return 'share'
  if (offersGoods && page_url === JUMP_GOODS) return 'goods'
  if (open_type === 'jump') return isShowMode ? 'mode' : 'hidden'
  if (open_type === 'navigate' || open_type === 'web') return 'page'
  return open_type === 'app' ? 'program' : 'none'
}
