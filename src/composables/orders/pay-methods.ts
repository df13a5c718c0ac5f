import { computed, reactive } from 'vue'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { NO_ANSWER } from '@/core/asking/request'
import type { PaymentMethod } from '@/domain/draws/draw'
import { phone } from '@/kit'

const WECHAT = '微信支付'
/** Where there is no app to ask for the money. */
export const PAY_IN_APP = '请在vexo购App中付款'

/** The ways to pay that the servers offer, one of them chosen. `pay-methods` shows them. */
export function usePayMethods() {
  const life = useLife()
  const state = reactive({ other_methods: [] as PaymentMethod[], isKnown: false })
  const chosen = computed(() => state.other_methods.find(({ isChoose }) => isChoose)?.name)

  /** Chooses one by its name. */
  function getElemnt(name?: string): void {
    state.other_methods = state.other_methods.map((method) => ({ ...method, isChoose: method.name === name }))
  }

  /** Asks for them anew: the merchant may have stopped one. What the person has chosen stays where it is still offered. */
  async function review(): Promise<void> {
    const { data } = await life.need({ url: api.new_recharge.get_payments, shape: { list: [{ name: '' }] } })
    const before = chosen.value
    state.isKnown = true
    state.other_methods = (phone.cashier && data?.list) || []
    const isOffered = state.other_methods.some(({ name }) => name === before)
    getElemnt(isOffered ? before : state.other_methods[0]?.name)
  }

  return reactive({
    state,
    /** As orders name the chosen one; empty without any. */
    pay_type: computed(() => (chosen.value ? (chosen.value === WECHAT ? 'app_wechat' : 'app_alipay') : '')),
    /** Why money can't pay, in words for the person. */
    obstacle: computed(() => {
      if (chosen.value) return undefined
      if (!phone.cashier) return PAY_IN_APP
      if (!state.isKnown) return NO_ANSWER.msg
      return state.other_methods.length ? '请选择支付方式' : '商家暂未开通现金支付'
    }),
    /** No other app can be asked for the money here. */
    needsApp: !phone.cashier,
    getElemnt,
    review,
    /** Asks for them until they have come once. */
    getPayMethods: async (): Promise<void> => (state.other_methods.length ? undefined : review()),
  })
}

export type PayMethods = ReturnType<typeof usePayMethods>
