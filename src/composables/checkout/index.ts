import { reactive } from 'vue'
import { tell } from '@/composables/action'
import { useLife } from '@/composables/life'
import { loginFirst } from '@/composables/login-first'
import type { RequestOptions } from '@/core/request'
import { phone } from '@/kit'
import { usePlacing, type PlacingOptions } from './placing'

/** What makes one checkout differ from another. Its blocks stand beside this file and in `page-component/checkout`. */
export interface CheckoutOptions extends PlacingOptions {
  /** Asks again for what got lost, before anything is checked. */
  complete?(): Promise<unknown>
  /** Why this can't be ordered, in the order in which it is told: words for the person, or `true` when they have been told already. */
  obstacle(): string | true | undefined
  question(): string
  /** What the person sees at the question is what is ordered, at that total. */
  order(): Pick<RequestOptions, 'data' | 'total'>
  /** The servers refused: what stands on the page may be out of date. */
  onRefused?(): void
}

/** From the button to the order: the checks, the question, and one order. */
export function useCheckout(options: CheckoutOptions) {
  const life = useLife()
  const placing = usePlacing(options)
  const state = reactive({ isAsking: false })

  async function ask(): Promise<void> {
    if (!(await placing.isFree())) return
    await options.complete?.()
    const obstacle = options.obstacle()
    if (obstacle) return obstacle === true ? undefined : tell(obstacle)
    const order = options.order()
    const { confirm } = await life.keep(phone.feedback.showModal({ title: '温馨提示', content: options.question() }))
    if (confirm && !(await placing.place(order, '支付中...'))) options.onRefused?.()
  }

  return {
    /** Busy: an order is on its way, and nobody should leave now. */
    state: placing.state,
    /** Hears of orders that were made before, when the page opens. */
    lookBack: placing.isFree,
    /** The button "确认订单". */
    async goToPay(): Promise<void> {
      if (state.isAsking || placing.state.busy || !loginFirst()) return
      state.isAsking = true
      await ask().finally(() => (state.isAsking = false))
    },
  }
}
