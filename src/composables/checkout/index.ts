import { reactive } from 'vue'
import { tell } from '@/composables/action'
import { useLife } from '@/composables/life'
import { loginFirst } from '@/composables/login-first'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'
import { usePlacing, type Order, type PlacingOptions } from './placing'

/** What makes one checkout differ from another. Its blocks stand beside this file and in `page-component/checkout`. */
export interface CheckoutOptions extends PlacingOptions {
  /** Whether nothing else is under way; otherwise the person has been told. */
  isFree?(): Promise<boolean>
  /** Asks again for what got lost, before anything is checked. */
  complete?(): unknown
  /** Why this can't be ordered, in the order in which it is told: words for the person, or `true` when they have been told already. */
  obstacle(): string | true | undefined
  question(): string
  /** What the person sees at the question is what is ordered, at that total. */
  order(): Order
  /** The servers refused: what stands on the page may be out of date. */
  onRefused?(): void
}

/** From the button to the order: the checks, the question, and one order. */
export function useCheckout(options: CheckoutOptions) {
  const life = useLife()
  const placing = usePlacing(options)
  const state = reactive({ isAsking: false })

  async function ask(): Promise<void> {
    if (!(await placing.isFree(options.order()))) return
    if (options.isFree && !(await options.isFree())) return
    await options.complete?.()
    const obstacle = options.obstacle()
    if (obstacle) return obstacle === true ? undefined : tell(obstacle)
    const order = options.order()
    const { confirm } = await life.keep(phone.feedback.showModal({ title: '温馨提示', content: options.question() }))
    if (confirm && !(await placing.place(order, '支付中...'))) options.onRefused?.()
  }

  // What the page asks for when it comes up again takes the place of what was on its way for the question.
  onPage('show', () => (state.isAsking = false))

  return {
    /** Busy: an order is on its way, and nobody should leave now. */
    state: placing.state,
    /** Hears of orders that were made before, when the page comes up. */
    lookBack: () => placing.isFree(),
    /** The button "确认订单". */
    async goToPay(): Promise<void> {
      if (state.isAsking || placing.state.busy || !loginFirst()) return
      state.isAsking = true
      await ask().finally(() => (state.isAsking = false))
    },
  }
}
