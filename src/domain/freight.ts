/** Where a shipment goes, with its regions by name. */
export interface ShippingAddress {
  id?: number
  name: string
  mobile: string
  province?: string
  city?: string
  district?: string
  detail?: string
}

/** What sending prizes to an address costs; in the servers' answer these fields stand beside `code`. */
export interface PackQuote {
  freePostage: boolean
  /** The freight may have to be paid outside the app. */
  needPay: boolean
  /** The request for shipping must carry it. */
  token: string
  address: ShippingAddress
  /** 1 when freight applies. */
  express_config: number
  /** In yuan. */
  express_price: number | string
}

/** The same, as the address picker hands it to the page that asked for an address. */
export interface AddressPickPayload {
  address: ShippingAddress
  express_price: PackQuote['express_price']
  needPay: boolean
  payToken: string
  freePostage: boolean
  addressId: number
  isNeedDeliverMoney: number
}

/** What became of a payment for postage. */
export const freightStates = { pending: 1, paid: 2 }
