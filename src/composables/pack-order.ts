import { computed, reactive } from 'vue'
import { api } from '@/core/api'
import { request } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { freightStates, type ShippingRequest } from '@/domain/freight'
import { piecesIn, stillThere, without, type PackOrder } from '@/domain/pack-order'
import { phone } from '@/kit'
import { store } from '@/store'

const GONE = '部分赏品已不能发货，已移出打包箱'

/** What became of a request for shipping. */
export type Fate = 'shipped' | 'not shipped' | 'unknown'

const ask = (url: string, data: object) =>
  request({ url, method: 'POST', data }).catch((failure): Partial<ApiResponse> => failure)

/** The prizes to be shipped, chosen in the reward bag: every page sees and changes the same ones. */
export function usePackOrder() {
  const items = computed<PackOrder>(() => store.state.bag.select_list)
  const packTotal = computed(() => piecesIn(items.value))
  /** The last request for shipping, for as long as nobody knows what came of it. */
  const requested = computed({
    get: () => store.state.bag.requested,
    set: (sent: ShippingRequest | undefined) => store.commit('bag/REQUESTED_MUT', sent),
  })
  const set = (order: PackOrder) => store.commit('bag/SELECT_LIST_MUT', { select_list_item: order })

  function conclude(sent: ShippingRequest, fate: Fate): Fate {
    if (fate === 'unknown') return fate
    requested.value = undefined
    if (fate === 'shipped') set(without(items.value, JSON.parse(sent.pack_order)))
    return fate
  }

  /**
   * Asks what became of the last request. It is only sent again when its postage is paid or its prizes have left the bag:
   * then it can't ship anything that the person has thought better of.
   */
  async function settle(): Promise<Fate> {
    const sent = requested.value
    if (!sent) return 'not shipped'
    let { token } = sent
    if (sent.order_no) {
      const { code, data } = await ask(api.blind_box.express_info, { order_no: sent.order_no })
      if (code === codes.ok && data.status === freightStates.paid) token = data.token
      else return conclude(sent, code === codes.refused || data?.status > freightStates.paid ? 'not shipped' : 'unknown')
    } else {
      const { code } = await ask(api.blind_box.get_delivery_detail, { pack_order: sent.pack_order })
      if (code !== codes.refused) return conclude(sent, code === codes.ok ? 'not shipped' : 'unknown')
    }
    const { code } = await ask(api.blind_box.complete_order, { ...sent, token })
    return conclude(sent, code === codes.ok ? 'shipped' : code === undefined ? 'unknown' : 'not shipped')
  }

  /** Finds the prizes in the bag. Those that can't be shipped any more leave the order, and the person is told. */
  async function find(): Promise<Partial<ApiResponse>> {
    const order = items.value
    const answer = await ask(api.blind_box.get_delivery_detail, { pack_order: JSON.stringify(order) })
    if (answer.code !== codes.refused || !Array.isArray(answer.data) || order !== items.value) return answer
    set(stillThere(order, answer.data))
    phone.feedback.showToast({ title: GONE })
    return packTotal.value ? find() : answer
  }

  return reactive({
    items,
    packTotal,
    requested,
    set,
    clear: () => store.commit('bag/SELECT_LIST_CLEAR_MUT'),
    conclude,
    settle,
    find,

    /** Brings the order up to date with what has happened elsewhere. */
    async refresh(): Promise<void> {
      if ((await settle()) === 'shipped') phone.feedback.showToast({ title: '申请成功', icon: 'success' })
      else if (packTotal.value) await find()
    },
  })
}
