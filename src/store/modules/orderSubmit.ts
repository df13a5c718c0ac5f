import type { OrderForm } from '@/domain/sales/order-form'

const initial = () => ({
  /** The order form that a checkout page works on. */
  formData: { address_id: '', list: [] } as OrderForm,
  /** For each merchant of the form: no coupon fits. */
  noCoupons: [] as boolean[],
})

type State = ReturnType<typeof initial>

export const orderSubmit = {
  state: initial,
  getters: {
    getMchNoCouponStatusList: (state: State): State['noCoupons'] => state.noCoupons,
  },
  mutations: {
    mutSetFormData(state: State, form: State['formData']): void {
      state.formData = form
    },
    mutSetMchNoCouponStatusList(state: State, list: State['noCoupons']): void {
      state.noCoupons = list
    },
  },
}
