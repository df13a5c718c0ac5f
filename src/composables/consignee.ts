import { api } from '@/core/api'
import { request } from '@/core/request'
import { addressLine, type Address } from '@/domain/address'
import type { ApiResponse } from '@/domain/api-response'
import { appIdentity } from '@/siteinfo'

export interface Consignee {
  name: string
  /** Regions and detail in one line. */
  address: string
  phone: string
}

/** Asks for the person's default address, or for the one that they have named for goods of these orders. */
export const askDefaultAddress = (orders: readonly (number | string)[] = []): Promise<ApiResponse> =>
  request({
    url: api.blind_box.pack_order,
    data: { appid: appIdentity.appid, ...(orders.length && { order_sn: orders.join() }) },
  })

/** Who gets the goods at an address, as far as they can be sent there. */
export const consigneeOf = (address: Partial<Address> | null | undefined | ''): Consignee | null =>
  address && address.name && address.mobile ? { name: address.name, phone: address.mobile, address: addressLine(address) } : null
