import type { Encoded, Value } from '../answers'
import type { Sku } from '../goods/goods'
import type { Address, PickupStore } from '../parcels/address'

/** The purses that pay, where points and one other can; the rest is paid outside. */
export interface TickedPurses {
  use_integral: Value | boolean
  use_balance: Value | boolean
}

/** In yuan: the price before the coupon, and what that takes off. */
export interface ShownPrice {
  price: Value
  coupon_discount_price: Value
}

/** How goods come to their buyer: by parcel, by the shop's own couriers, or not at all: one fetches them. */
export type DeliveryWay = 'express' | 'city' | 'offline'

/** What is bought of one merchant, and where it comes from if it was won or exchanged. */
export interface OrderEntry {
  mch_id: number | string
  goods_list: {
    id: number | string
    attr: Sku['attr_list']
    num: number | string
    /** The chosen combination. */
    goods_attr_id: number | string
    cart_id?: number | string
    cat_id?: number | string
  }[]
  reward_log_id?: number | string
  pond_id?: number | string
  code?: string
  token?: string
}

/** The same with what the buyer has chosen for it. */
export interface MerchantForm extends OrderEntry {
  /** Where the shop's couriers ride. */
  address_id: number | ''
  store_id: number
  user_coupon_id: number
}

/** The order form that the checkout shares with its pickers. */
export interface OrderForm {
  address_id: number | ''
  list: MerchantForm[]
}

/** How the form is sent, also for its price. */
export interface SentOrderForm {
  form_data: Encoded<OrderForm>
}

/** One goods line of the form, priced. Amounts in yuan. */
export interface SubmitGoods {
  name: string
  num: number | string
  cover_pic: string
  goods_attr: { pic_url: string }
  attr_list: { attr_group_name: string; attr_name: string }[]
  /** What is asked beside the price, such as "580积分". */
  custom_currency: string[]
  total_original_price: number | string
  total_price: number | string
  /** It isn't brought to the chosen address. */
  address_disabled: boolean
  /** Negative takes off, positive adds. */
  discounts: { name: string; value: number | string }[]
}

/** Goods that are sold together. */
export interface SubmitPackage {
  /** 1: always the same goods. */
  type: number | string
  goods_list: SubmitGoods[]
  total_price: number | string
  /** What is saved. */
  composition_price: number | string
}

export interface SubmitGoodsBlock {
  goods_list: SubmitGoods[]
  composition_list?: SubmitPackage[]
}

/** What one merchant asks. */
export interface MerchantPreview extends SubmitGoodsBlock {
  mch_name: string
  delivery: DeliveryWay
  express_price: number | string
  /** How many coupons could be used. */
  coupon_count: number
  /** What the chosen coupon takes off; `user_coupon_id` is 0 when it doesn't fit any more. */
  coupon_price: number | string
  user_coupon_id: number
  /** For what one fetches. */
  store: (Pick<PickupStore, 'id' | 'name'> & { address: string }) | undefined
}

/** The order as it would be made now. */
export interface OrderPreview {
  list: MerchantPreview[]
  /** Where everything goes that is brought; null without an address. */
  address: Address | null
  /** In points. */
  total_integral: number
  total_price: number | string
}
