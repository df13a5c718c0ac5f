import type { Coupon } from '../sales/coupon'

/** One value of an attribute group, such as a colour. */
export interface AttrValue {
  attr_id: number
  attr_name: string
  pic_url: string
}

export interface AttrGroup {
  attr_group_id: number
  attr_group_name: string
  attr_list: AttrValue[]
}

/** One value for every attribute group of a goods, with a price and a stock of its own. */
export interface Sku {
  id: number
  attr_list: { attr_group_id: number; attr_group_name: string; attr_id: number; attr_name: string }[]
  price: number | string
  /** For members, when they pay less. */
  price_member: number | string
  stock: number
  pic_url: string
  /** The article number. */
  no: string
  /** In grams. */
  weight: number
}

export interface VipCardOffer {
  /** "9.5" takes five per cent off, "0" makes it free, an empty text offers nothing. */
  discount: number | string
  is_vip_card_user: number | string
}

/** A few words before the name, in colours of their own. */
export interface GoodsLabel {
  title: string
  bg_color?: string
  font_color?: string
}

/** A goods as lists show it. */
export interface GoodsItem {
  id: number | string
  name: string
  mch_id?: number | string
  /** "mch" marks the goods of a merchant in the mall. */
  sign?: string
  type?: string
  cover_pic?: string
  goods_stock?: number | string
  is_level?: number | string
  level_price?: number | string
  is_negotiable?: number | string
  vip_card_appoint?: VipCardOffer
  /** The price in words, "￥59.00" or "价格面议". */
  price_content?: number | string
  /** In words, "已售128件". */
  sales?: number | string
  original_price?: number | string
  page_url?: string
  video_url?: string
  attr_groups?: AttrGroup[]
  brand?: string
  /** What a tap is for, in words that look like a button; faded where it won't get anywhere. */
  action?: { text: string; faded: boolean }
  labels?: GoodsLabel[]
  /** A deposit, and the amount that it counts for. */
  advanceGoods?: { deposit: number | string; swell_deposit: number | string }
}

export interface FlashSale {
  /** 1 before it starts. */
  time_status: number | string
  start_at: string
  end_at: string
  min_discount: number | string
  /** 2 takes an amount off, all others a share. */
  discount_type: number | string
  cover?: string
  url?: string
}

/** Several goods at one price. */
export interface PackageOffer {
  id: number | string
  name: string
  /** "固定套餐" or "搭配套餐" */
  type_text?: string
  price: number | string
  discount?: number | string
  goods_list: { cover_pic?: string }[]
}

/** Those who spend enough at once pay less. */
export interface FullReduction {
  name?: string
  rules: { min_money: number | string; cut: number | string }[]
}

export interface BuyingAward {
  integral: number | string
  coupon: { name: string; num: number | string }[]
  card: { name?: string; num?: number | string }[]
  balance: number | string
}

export interface GoodsService {
  name: string
  remark: string
}

/** A limit on how many pieces one person may buy. */
export interface BuyingLimit {
  status: number | string
  type: string
  value: number | string
}

/** A goods as its own page shows it. */
export interface GoodsDetail extends Omit<GoodsItem, 'sales'> {
  subtitle: string
  pic_url: { pic_url: string }[]
  price: number | string
  price_min: number | string
  price_max: number | string
  price_member_min: number | string
  price_member_max: number | string
  level_show: number | string
  sales: number | string
  is_sales: number | string
  unit: string
  buy_goods_auth: boolean | number
  /** Stock. */
  goods_num: number
  is_finish_sell: number | boolean
  /** Seconds until the sale opens. */
  sell_time: number
  min_number: number | string
  limit_buy: BuyingLimit
  attr: Sku[]
  services: GoodsService[]
  guarantee_title: string
  guarantee_pic: string
  param_name: string
  param_content: { label: string; value: string }[]
  goods_coupon_center: (Coupon & { is_receive?: number | string })[]
  goods_marketing_award: BuyingAward
  goods_marketing: { limit: string; shipping: string; pickup: string }
  express: string
  plugin_extra: {
    flash_sale: FlashSale | null
    composition: { list: PackageOffer[]; url: string } | null
  }
  goods_activity?: { full_reduce?: FullReduction | null } | null
  extra_quick_share: QuickShare | null
  app_share_pic: string
  app_share_title: string
  favorite: boolean
  template_message_list: { template_id: string }[]
  /** HTML. */
  detail: string
}

/** Words and pictures that sellers hand to people for passing on. */
export interface QuickShare {
  share_text: string
  share_pic: { pic_url: string }[] | string[]
}

export interface GoodsComment {
  id: number | string
  avatar: string
  nickname: string
  time: string
  attr_name: string
  content: string
  pic_url: string[]
  reply_content: string
}

/** A choice above the comments: all of them, or those of one grade. */
export interface CommentFilter {
  index: number | string
  name: string
  count: number | string
}

export const isSoldOut = ({ goods_stock }: Pick<GoodsItem, 'goods_stock'>): boolean =>
  goods_stock !== undefined && goods_stock !== '' && Number(goods_stock) === 0

/** What the goods lists can be sorted by, as the servers number it. */
export const goodsSorts = { standard: 1, newest: 2, price: 3, sales: 4 } as const
export const sortDirections = { falling: 1, rising: 2 } as const

/** The grades of comments, as the servers number them, among the choices above a comment list. */
export const commentFilters = { all: 0, bad: 1, middle: 2, good: 3, withPictures: 4 } as const

/** A category as the category page hands it to its layouts. */
export interface GoodsCategory extends Record<string, unknown> {
  id: number | string
  name: string
  pic_url: string
  /** Two and a half times as wide as high. */
  big_pic_url: string
  active?: boolean
  child: GoodsCategory[]
  /** An advert over its goods. */
  advert_pic: string
  /** The page that the advert opens. */
  advert_url: string
}
