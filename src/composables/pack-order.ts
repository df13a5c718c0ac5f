import { computed, reactive } from 'vue'
import { piecesIn, type PackOrder } from '@/domain/pack-order'
import { store } from '@/store'

/** The prizes to be shipped, chosen in the reward bag: every page sees and changes the same ones. */
export function usePackOrder() {
  const items = computed<PackOrder>(() => store.state.bag.select_list)
  return reactive({
    items,
    packTotal: computed(() => piecesIn(items.value)),
    set: (order: PackOrder) => store.commit('bag/SELECT_LIST_MUT', { select_list_item: [...order] }),
    clear: () => store.commit('bag/SELECT_LIST_CLEAR_MUT'),
  })
}
