import { computed, reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { api } from '@/core/asking/api'
import { json } from '@/core/asking/qs'
import { request, type NoAnswer } from '@/core/asking/request'
import type { Encoded } from '@/domain/answers'
import { codes } from '@/domain/api-response'
import { piecesIn, stillThere, type PackOrder } from '@/domain/parcels/pack-order'
import { store } from '@/store'

const GONE = '部分赏品已不能发货，已移出打包箱'

/** Looks for the prizes of a pack order, given as text, in the bag. */
const lookInBag = (pack_order: Encoded<PackOrder>) =>
  request({ url: api.blind_box.get_delivery_detail, method: 'POST', data: { pack_order }, shape: [] }).catch(
    (failure: NoAnswer) => failure,
  )

/** The prizes to be shipped, chosen in the reward bag: every page sees and changes the same ones. */
export function usePackOrder() {
  const items = computed<PackOrder>(() => store.state.bag.select_list)
  const packTotal = computed(() => piecesIn(items.value))
  const set = (order: PackOrder) => store.commit('bag/SELECT_LIST_MUT', { select_list_item: order })

  /** Finds the prizes in the bag. Those that can't be shipped any more leave the order, and the person is told. */
  async function find(): ReturnType<typeof lookInBag> {
    const order = items.value
    const answer = await lookInBag(json(order))
    if (answer.code !== codes.refused || !Array.isArray(answer.data) || order !== items.value) return answer
    set(stillThere(order, answer.data))
    tell(GONE)
    return packTotal.value ? find() : answer
  }

  return reactive({ items, packTotal, set, clear: () => store.commit('bag/SELECT_LIST_CLEAR_MUT'), find })
}
