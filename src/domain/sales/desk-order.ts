import type { Flag } from '../flags'
import type { OwnClaim } from './own-claim'
import type { OrderPackage, OrderProgress } from './own-order'

/** The tabs of the shop's orders: orders, and what people want back of them. */
export const orderTabs = { orders: 1, claims: 2 } as const

/** One goods of an order. */
export interface DeskOrderLine {
  id: number | string
  goods_info: { goods_attr: { pic_url: string; cover_pic: string; name: string } }
  attr_list: { attr_id?: number | string; attr_group_name: string; attr_name: string }[]
  num: number | string
  total_price: string
  total_original_price: string
  form_data?: OrderAnswer[]
  /** 1: its money went back. */
  is_refunded: Flag
  /** `alreadySent`: it has left; any other true value: it goes with this parcel. */
  choose?: number | boolean
}

export const alreadySent = 2

/** What a buyer has answered in a form of the shop. */
export interface OrderAnswer {
  key?: string
  label: string
  value: string | string[] | null
}

/** Goods whose price is partly in another unit, such as points. */
export interface OrderUnits {
  exchange_list?: { value: number | string }[]
  price_name?: string
  exchange_count?: number | null
  discount_list?: { label: string; value: number }[]
}

/** Several goods that are sold together. */
export interface SetMeal {
  type: Flag
  total_price: string
  goods_list: {
    id: number | string
    pic_url: string
    name: string
    attr_list: DeskOrderLine['attr_list']
    num: number | string
    total_price: string
  }[]
  show?: boolean
}

/** An order as the shop sees it in its list. */
export interface DeskOrder extends OrderProgress {
  id: number | string
  order_no: string
  seller_remark: string | null
  name: string
  nickname: string
  mobile: string
  /** Where it comes from; "blind_box": prizes out of a bag. */
  sign: string
  send_type: Flag
  detail: DeskOrderLine[]
  total_pay_price: string
  express_price: string
  is_show_express: unknown
  plugin_data: OrderUnits | null
}

export interface DeskParcel extends OrderPackage {
  /** Where its courier is, as the couriers' app numbers it. */
  status?: Flag
  city_name?: string
  city_mobile?: string
}

/** The same with everything that is known of it. */
export interface DeskOrderDetail extends DeskOrder {
  created_at: string
  words?: string
  remark: string
  showMobile?: Flag
  /** In seconds, above 0 while they run: until it counts as received, is given up, and can't be given back any more. */
  auto_confirm: number
  auto_cancel: number
  auto_sales: number
  user: { nickname: string }
  address: string
  goods_type: string
  pay_type: Flag
  detailExpress: DeskParcel[]
  composition_list?: SetMeal[]
  total_goods_original_price: string
  member_discount_price: number | string
  integral_deduction_price: number | string
  coupon_discount_price: number | string
  full_reduce_price: number | string
  back_price: number | string
  /** What its buyer has back of it; empty without anything. */
  refunded: string
  store: { name: string; mobile: string; address: string } | null
  city: { address: string; contact_way: string; explain: string; latitude: number; longitude: number } | null
  city_name?: string
  city_mobile?: string
  exchange_code?: { library_name: string; code: string } | null
  order_form?: OrderAnswer[]
}

/** What somebody wants for goods of an order, as the shop sees it. */
export interface DeskClaim extends Pick<
  OwnClaim,
  | 'id'
  | 'order_no'
  | 'type'
  | 'status'
  | 'refund_status_cn'
  | 'refund_type_text'
  | 'is_refund'
  | 'cause'
  | 'remark'
  | 'mobile'
  | 'image_list'
> {
  status_cn: string
  /** The order that it is about, by number. */
  order_id: number | string
  /** How the order reaches its buyer: one of `sendTypes`. */
  send_type: Flag
  order: { name: string; mobile: string }
  detail: DeskOrderLine[]
  /** What its buyer has sent back. */
  detailExpress: DeskParcel[]
  is_send: Flag
  refund_price: string
  /** 1: it hasn't left, so that all of it goes back. */
  is_whole: Flag
  reality_refund_price: string
}

/** The chosen options of a goods, each with its group. */
export const optionsInWords = ({ attr_list }: Pick<DeskOrderLine, 'attr_list'>, sign = ' '): string =>
  attr_list.map(({ attr_group_name, attr_name }) => `${attr_group_name}${sign}${attr_name}`).join('  ')

export const pictureOf = ({ goods_info: { goods_attr } }: DeskOrderLine): string => goods_attr.pic_url || goods_attr.cover_pic

/** What a line costs: what it takes of another unit, and the money. */
export function priceInWords(price: string, place: number, units?: OrderUnits | null): string {
  const value = units?.exchange_list?.[place]?.value
  return `${value ? `${value}${units?.price_name ?? ''} ` : ''}￥${price}`
}

/** The same of a whole order. */
export const totalInWords = ({ total_pay_price, plugin_data }: Pick<DeskOrder, 'total_pay_price' | 'plugin_data'>): string =>
  `${plugin_data?.exchange_count ? `${plugin_data.exchange_count}${plugin_data.price_name ?? ''} ` : ''}￥${total_pay_price}`

/** The tabs of the shop's messages, as the servers number them. */
export const messageTabs = { orders: 8, refunds: 4, claims: 1 } as const

interface MessageGoods {
  cover_pic: string
  name: string
}

/** Something that has happened with an order. */
export interface OrderMessage {
  id: number | string
  order_no: string
  created_at: string
  nickname: string
  plugin_name: string
  /** "blind_box": prizes that were drawn. */
  sign: string
  /** 1: paid outside the app. */
  pay_type: Flag
  /** One of `ownClaimTypes`. */
  type?: Flag
  /** What was ordered, or the one goods that somebody isn't happy with; empty while prizes lie in their bag. */
  detail:
    | { id: number | string; goods: { goodsWarehouse: MessageGoods } }[]
    | { id: number | string; goods_info: { goods_attr: MessageGoods } }
  user?: { userInfo: { avatar: string } }
  lotteryRecord?: {
    box_id: number | string
    seriesData: { name: string }
    lottery_kinds: { kinds: string; num: number }[]
    payCount: number
  }
}
