import type { Value } from '../answers'
import type { DeliveryWay, TickedPurses } from '../sales/order-form'
import type { Sku } from './goods'

/** How an order of the market is paid. */
export interface MarketTerms extends TickedPurses {
  postage_coupon_id: Value
}

/** What is ordered, and where it goes. */
export interface MarketWish {
  address_id: Value
  goods: { goods_id: Value; num: Value; rule_id: Value; cart_id?: Value }[]
}

export interface MarketOrderForm extends MarketTerms {
  app_id: string
  pay_type: string
  pay_way: Value
  remark: string
}

/** A new order, or an earlier one by its number. */
export type MarketOrder = MarketOrderForm & (MarketWish | { id: Value })

/** A coloured word on a goods of the market. */
export interface MarketLabel {
  label_id: number | string
  label: { title: string; bg_color: string; font_color: string }
}

export interface MarketBrand {
  name: string
  icon: string
}

/** One of the styles that a goods of the market comes in. */
export interface MarketStyle {
  id: number | string
  sku: string
  price: number | string
  original_price: number | string
  image: string
  stock: number | string
}

/** A goods of the app's own market, as its page shows it. */
export interface MarketGoods {
  id: number | string
  name: string
  /** Addresses with commas between them. */
  image: string
  cover_pic: string
  price: number | string
  original_price: number | string
  stock: number | string
  label: MarketLabel[]
  brand: MarketBrand | '' | null
  ruleExtendV2: MarketStyle[] | null
  /** HTML. */
  content: string
  /** 1: ordered before it is there. */
  is_pre_goods: number | string
  /** It can be ordered now. */
  pre_buy?: boolean | number | string
  /** One of `preSaleKinds`. */
  is_deposit?: number | string
  deposit?: number | string
  /** In words: until when the deposit can be paid, and when the rest is due or the sale begins. */
  deposit_end?: string
  start_time?: string
  /** The end of the deposit's time, in seconds since 1970. */
  time_desc?: number | string
}

/** What is paid first in a pre-sale. */
export const preSaleKinds = { deposit: 1, everything: 2 } as const

/** A goods of the market in a line of its own, with its way to the buyer. */
export interface MarketOffer {
  id: number | string
  name: string
  cover_pic: string
  price: number | string
  is_pre_goods: number | string
  /** In words. */
  delivery_time: string
}

/** One line of the market's checkout. */
export interface MarketOrderLine {
  goods_id: number | string
  goods_num: number | string
  /** The style, or "0". */
  rule_id: number | string
  /** The cart's line, or "0" for what was bought straight away. */
  id: number | string
}

/** What somebody has put aside in the market or in the mall. */
export interface MarketCartLine extends MarketOrderLine {
  title: string
  images: string
  /** The chosen options, in words. */
  rule: string
  price: number | string
  /** Pieces that one order must have at least. */
  min_number: number | string
  /** Why it can't be ordered as it stands; empty while it can. */
  trouble: string
  /** 1: a deposit is paid first, for nothing else in the same order. */
  has_deposit: number | string
  /** For the mall: whose goods it is, how it comes to its buyer, and the options as an order names them. */
  mch_id: number | string
  mch_name: string
  delivery: DeliveryWay
  attr_list: Sku['attr_list']
  attr_id: number | string
}

/** An order of the market as it would be paid now; amounts in yuan. */
export interface MarketTrail {
  /** What is left to pay with money. */
  realPay: number | string
  totalPrice: number | string
  totalNum: number | string
  postageFee: number | string
  couponDiscount: number | string
  /** What a deposit counts for that was paid before. */
  depositDiscount: number | string
  /** Taken off by 岚豆 and by points, and what is left of them. */
  balanceDiscount: number | string
  integralDiscount: number | string
  leftBalance: number | string
  leftIntegral: number | string
  freePostage: boolean
  orderList: { cover_pic: string; name: string; rule: string; price: number | string; num: number | string }[]
  isPreGoods: number | string | boolean
  /** One of `preSaleKinds`. */
  preGoodsType: number | string | undefined
  /** 1: this payment is the deposit. */
  payStatus: number | string
  /** What becomes of a deposit, in words. */
  pre_pay_text: string
  /** Of an order that was made before: what its buyer wrote, and how it was to be paid. */
  remark?: string
  chosen?: MarketTerms
  address?: {
    id: number
    user_name: string
    phone: string
    province: string
    city: string
    county: string
    detail: string
  }
}

export const GONE = '该商品已删除或已下架'

/** Goods whose deposit is paid first. */
export const ORDERED_ALONE = '定金预售商品请单独下单'

/** The mall sells more than the market, which sends everything by post. */
export const NEARBY_ONLY = '同城配送和到店自提的商品，请在商城购物车结算'
