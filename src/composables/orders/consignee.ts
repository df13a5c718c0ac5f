import { computed, reactive } from 'vue'
import { useRenewed } from '@/composables/asking/renewed'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import { addressLine, type Address } from '@/domain/parcels/address'
import { appIdentity } from '@/siteinfo'

export interface Consignee {
  name: string
  /** Regions and detail in one line. */
  address: string
  phone: string
}

/** Asks for the person's default address, or for the one that they have named for goods of these orders. */
export const askDefaultAddress = (orders: readonly (number | string)[] = []) =>
  request({
    url: api.blind_box.pack_order,
    // An address holds the numbers of a few hundred.
    method: orders.length ? 'POST' : 'GET',
    data: { appid: appIdentity.appid, ...(orders.length && { order_sn: orders.join() }) },
  })

/** Who gets the goods at an address, as far as they can be sent there. */
export const consigneeOf = (address: Partial<Address> | null | undefined | ''): Consignee | null =>
  address && address.name && address.mobile ? { name: address.name, phone: address.mobile, address: addressLine(address) } : null

/** Who gets what a page sends to the default address. It is asked for whenever the page comes up: another one may have been chosen. */
export function useConsignee() {
  const locating = useRenewed()
  const place = reactive({
    /** Null without one; undefined until that is known. */
    value: undefined as Consignee | null | undefined,
    /** No answer has come since the last question. */
    isLost: computed(() => locating.state.isLost),
    locate: () =>
      locating.run(async (isCurrent) => {
        const answer = await askDefaultAddress()
        if (isCurrent()) place.value = answer.code === codes.ok ? consigneeOf(answer.address) : null
      }),
    /** Waits until it is known, before something is sent there. */
    settle: locating.settle,
  })
  return place
}
