import type { PackOrder, PackOrderItem } from '@/domain/parcels/pack-order'
import { store } from '@/store'

const initial = () => ({
  /** The pack order: the prizes of the reward bag that are to be shipped. */
  select_list: [] as PackOrderItem[],
  /** How many pieces of which prize somebody has chosen to advance, by goods, until they have. */
  materials: {} as Record<number, number>,
})

type State = ReturnType<typeof initial>
type Selection = { select_list_item: PackOrder }

export const bag = {
  state: initial,
  mutations: {
    SELECT_LIST_MUT(state: State, { select_list_item }: Selection): void {
      state.select_list = [...select_list_item]
    },
    SELECT_LIST_DELETE_MUT(state: State, index: number): void {
      state.select_list.splice(index, 1)
    },
    SELECT_LIST_CLEAR_MUT(state: State): void {
      state.select_list = []
    },
    MATERIALS_MUT(state: State, materials: State['materials']): void {
      state.materials = { ...materials }
    },
  },
  actions: {
    SELECT_LIST_ACT: async (_: unknown, selection: Selection): Promise<void> => store.commit('bag/SELECT_LIST_MUT', selection),
    SELECT_LIST_DELETE_ACT: async (_: unknown, index: number): Promise<void> => store.commit('bag/SELECT_LIST_DELETE_MUT', index),
  },
}
