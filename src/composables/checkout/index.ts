import { tell } from '@/composables/action'
import { useLife } from '@/composables/life'
import { loginFirst } from '@/composables/login-first'
import type { Payment } from '@/composables/payment'
import { ask, inform } from '@/core/dialogs'
import { NO_ANSWER } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import { usePlacing, type Order, type PlacingOptions } from '../placing'
import type { Purses } from './purses'

/** What makes one checkout differ from another. Its blocks stand beside this file and in `page-component/checkout`. */
export interface CheckoutOptions extends PlacingOptions {
  /** Whether nothing else is under way; otherwise the person has been told. */
  isFree?(): Promise<boolean>
  /** Asks again for what got lost, before anything is checked. */
  complete?(): unknown
  /** What pays it. Nobody hears that there is nothing in them before that is known. */
  purses?: Pick<Purses, 'settle' | 'isLost'>
  /** Why this can't be ordered, in the order in which it is told: words for the person, or `true` when they have been told already. */
  obstacle(): string | true | undefined
  /** Nothing where the person still confirms the payment itself. */
  question(): string | undefined
  /** What the person sees at the question is what is ordered, at that total. */
  order(): Order
  /** Ends the page with an order that is done: the servers' words stand for so many milliseconds, then it leads on. */
  end?: { after: number; to(): unknown }
  /** What becomes of any other order: the answer tells what is due, or where it stands. */
  onOrdered?(answer: ApiResponse): unknown
}

/**
 * Whether no order for the same waits for its payment, or may be paid by now. One that was left in the middle of its payment is paid
 * from the orders, not made again.
 */
export async function isNothingDue(payment: Payment, showUnpaid: () => unknown): Promise<boolean> {
  if (!(await payment.settleEarlier())) return false
  if (!(await payment.isDue())) return true
  const content = '您已提交过该订单，请在待付款中继续付款'
  await inform(content)
  showUnpaid()
  return false
}

/** From the button to the order: the checks, the question, and one order. */
export function useCheckout(options: CheckoutOptions) {
  const life = useLife()
  const placing = usePlacing(options, (answer) => {
    const { end, onOrdered } = options
    if (!end || answer.code !== codes.ok) return onOrdered?.(answer)
    tell(answer.msg)
    life.lead(end.after, end.to)
  })
  /** The question is on the screen, or answered with yes. */
  let isAsked = false
  /** Of several taps the last one counts: earlier ones may wait for what nobody needs any more. */
  let latest = 0

  async function proceed(isCurrent: () => boolean): Promise<void> {
    if (!(await placing.isFree(options.order())) || !isCurrent()) return
    if ((options.isFree && !(await options.isFree())) || !isCurrent()) return
    const lower = life.own(phone.feedback.showLoading({ title: '加载中', mask: true }))
    await Promise.all([options.complete?.(), options.purses?.settle()]).finally(lower)
    if (!isCurrent()) return
    const obstacle = options.purses?.isLost ? NO_ANSWER.msg : options.obstacle()
    if (obstacle) return obstacle === true ? undefined : tell(obstacle)
    isAsked = true
    const order = options.order()
    const content = options.question()
    const asked = content ? ask(content) : Promise.resolve({ confirm: true })
    const { confirm } = await life.keep(asked)
    if (confirm) await placing.place(order, '支付中...')
  }

  return {
    /** Busy: an order is on its way, and nobody should leave now. */
    state: placing.state,
    /** Hears of orders that were made before, when the page comes up. */
    lookBack: () => placing.isFree(),
    /** The button "确认订单". */
    async goToPay(): Promise<void> {
      if (isAsked || placing.state.busy || !loginFirst()) return
      const mine = ++latest
      await proceed(() => mine === latest)
      if (mine === latest) isAsked = false
    },
  }
}
