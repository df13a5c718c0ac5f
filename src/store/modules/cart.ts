/*
 * Holds a few values that pages share, among them an error notice, the display flags and the
 * address chosen last. A value is changed by dispatching its action, which commits the matching
 * mutation, which replaces the field whole. The actions ignore the context they are handed and go
 * through the imported store, so they need the full name with the `cart/` prefix. Nothing is
 * written to the phone here, so a new start begins with the values of `initial`.
 */
import type { Address } from '@/domain/parcels/address'
import { store } from '@/store'

const initial = () => ({
  reportAndError: { boolean: false, content: '网络开了会儿小差， 请刷新重试下哦~' },
  /** The display switches in the settings were changed. */
  is_edit: false,
  isChange: false,
  /** 1 until the servers know better. */
  is_new_user: 1 as number | string,
  is_show: false,
  /** The play type last chosen on the box-draw home. */
  current: null as string | number | null,
  /** The delivery address chosen last. */
  address: {} as Partial<Address>,
})

type State = ReturnType<typeof initial>

export const cart = {
  state: initial,
  getters: {
    reportAndErrorObj: (state: State): State['reportAndError'] => state.reportAndError,
    is_edit: (state: State): boolean => state.is_edit,
    isChange: (state: State): boolean => state.isChange,
    is_new_user: (state: State): number | string => state.is_new_user,
    is_show: (state: State): boolean => state.is_show,
    current: (state: State): State['current'] => state.current,
    address: (state: State): State['address'] => state.address,
  },
  mutations: {
    // Shares its name with the getter, while the action is called `reportAndError`; whoever
    // renames one has to mind the string in the action's commit.
    reportAndErrorObj: (state: State, value: State['reportAndError']): void => void (state.reportAndError = value),
    is_edit: (state: State, value: boolean): void => void (state.is_edit = value),
    isChange: (state: State, value: boolean): void => void (state.isChange = value),
    // Kept just as it comes, so 1 and '1' are both possible and a strict comparison tells them
    // apart.
    is_new_user: (state: State, value: number | string): void => void (state.is_new_user = value),
    is_show: (state: State, value: boolean): void => void (state.is_show = value),
    current: (state: State, value: State['current']): void => void (state.current = value),
    // Replaces the address and merges nothing: fields that the new one lacks are gone afterwards.
    address: (state: State, value: State['address']): void => void (state.address = value),
  },
  actions: {
    reportAndError: async (_: unknown, value: State['reportAndError']): Promise<void> =>
      store.commit('cart/reportAndErrorObj', value),
    is_edit: async (_: unknown, value: boolean): Promise<void> => store.commit('cart/is_edit', value),
    isChange: async (_: unknown, value: boolean): Promise<void> => store.commit('cart/isChange', value),
    is_new_user: async (_: unknown, value: number | string): Promise<void> => store.commit('cart/is_new_user', value),
    is_show: async (_: unknown, value: boolean): Promise<void> => store.commit('cart/is_show', value),
    current: async (_: unknown, value: State['current']): Promise<void> => store.commit('cart/current', value),
    address: async (_: unknown, value: State['address']): Promise<void> => store.commit('cart/address', value),
  },
}
