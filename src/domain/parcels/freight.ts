import type { Encoded } from '../answers'
import type { PackEntry } from './pack-order'

/** Where prizes are sent, with its regions by name. */
export interface ShippingAddress {
  id?: number
  name: string
  mobile: string
  province?: string
  city?: string
  district?: string
  detail: string
  /** Regions and detail in one line. */
  address?: string
}

/** Where things go; empty without an address. */
export interface Destination {
  address: ShippingAddress | ''
}

/** What sending prizes to an address costs; in the servers' answer these fields stand beside `code`. */
export interface PackQuote extends Destination {
  freePostage: boolean
  /** The freight may have to be paid outside the app. */
  needPay: boolean
  /** The request for shipping must carry it. */
  token: string
  /** 1 when freight applies. */
  express_config: number
  /** In yuan. */
  express_price: number | string
}

/** What the postage is asked for: prizes, or where the goods of some orders would go. */
export interface PostageQuestion extends Pick<ShippingRequest, 'appid' | 'pack_order' | 'deliveryWay' | 'postage_coupon_id'> {
  /** Without one the servers choose. */
  address_id: number | ''
  /** Several, with commas. */
  order_sn: string
}

/** The request for shipping; records go as JSON text. */
export interface ShippingRequest {
  address: Encoded<ShippingAddress>
  deliveryWay: 'express'
  remark: string
  pack_order: Encoded<readonly PackEntry[]>
  express_price: PackQuote['express_price']
  /** The quote's, or that of the paid postage. */
  token: string
  pay_type: string
  /** The order for postage that is paid outside the app. */
  order_no: string
  appid: string
  postage_coupon_id: number
}

/** What became of a payment for postage. */
export const freightStates = { pending: 1, paid: 2 }
