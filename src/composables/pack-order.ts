import { computed, reactive } from 'vue'
import { api } from '@/core/api'
import { request } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { freightStates } from '@/domain/freight'
import { LARGEST_PARCEL, piecesIn, stillThere, type PackOrder } from '@/domain/pack-order'
import { phone } from '@/kit'
import { store } from '@/store'

const SHIPPED = '申请成功'
const GONE = '部分赏品已不能发货，已移出打包箱'

/** The prizes to be shipped, chosen in the reward bag: every page sees and changes the same ones. */
export function usePackOrder() {
  const items = computed<PackOrder>(() => store.state.bag.select_list)
  const packTotal = computed(() => piecesIn(items.value))
  const freight_no = computed({
    get: () => store.state.bag.freight_no,
    set: (order_no: string) => store.commit('bag/FREIGHT_NO_MUT', order_no),
  })

  /** The parcel is on its way. */
  function shipped(): void {
    store.commit('bag/SELECT_LIST_CLEAR_MUT')
    freight_no.value = ''
    phone.feedback.showToast({ title: SHIPPED, icon: 'success' })
  }

  const ask = (url: string, data: object) =>
    request({ url, method: 'POST', data }).catch((failure): Partial<ApiResponse> => failure)

  /** Postage may have been paid after its page was left; true when the parcel has gone with it. */
  async function hasLeft(order_no: string): Promise<boolean> {
    const { code, data } = await ask(api.blind_box.express_info, { order_no })
    const isOpen = code === codes.ok ? data.status === freightStates.pending : code !== codes.refused
    if (isOpen || order_no !== freight_no.value) return false
    freight_no.value = ''
    return data?.status === freightStates.paid
  }

  return reactive({
    items,
    packTotal,
    freight_no,
    set: (order: PackOrder) => store.commit('bag/SELECT_LIST_MUT', { select_list_item: order }),
    clear: () => store.commit('bag/SELECT_LIST_CLEAR_MUT'),
    shipped,

    /** Forgets prizes that are no longer in the bag: shipped after all, or used on another page. */
    async check(): Promise<void> {
      if (freight_no.value && (await hasLeft(freight_no.value))) return shipped()
      const order = items.value
      if (!packTotal.value || packTotal.value > LARGEST_PARCEL) return
      const { code, data } = await ask(api.blind_box.get_delivery_detail, { pack_order: JSON.stringify(order) })
      if (code !== codes.refused || !Array.isArray(data) || order !== items.value) return
      store.commit('bag/SELECT_LIST_MUT', { select_list_item: stillThere(order, data) })
      phone.feedback.showToast({ title: GONE })
    },
  })
}
