import { tell, useAction, type ActionOptions } from '@/composables/asking/action'
import { loginFirst } from '@/composables/login-first'
import { useLife } from '@/composables/page/life'
import type { PreparedRequest } from '@/core/asking/prepared'
import { NO_ANSWER, type RequestFailure } from '@/core/asking/request'
import { ask } from '@/core/dialogs'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import type { Purses } from './purses'

/** What makes one checkout differ from another. Its blocks stand beside this file and in `page-component/checkout`. */
export interface CheckoutOptions<Data> extends Pick<ActionOptions, 'refusal' | 'onRefused' | 'belongsTo'> {
  /** Codes beside 0 with which an order is made. */
  accept?: number[]
  /** False while an earlier order is open: the person has been told of it. */
  settleEarlier?(): Promise<boolean>
  /** Asks again for what got lost, before anything is checked. */
  complete?(): unknown
  /** What pays it. Nobody hears that there is nothing in them before that is known. */
  purses?: Pick<Purses, 'settle' | 'isLost'>
  /** Why this can't be ordered, in the order in which it is told: words for the person, or `true` when they have been told already. */
  obstacle(): string | true | undefined
  /** What is asked before the order is made; nothing where the person still confirms the payment itself. */
  question(): string | undefined
  /** Of the button that says yes to it. */
  confirmColor?: string
  /** What is said while the order is on its way. */
  mask?: string
  /** What the person sees at the question is what is ordered, at that total. */
  order(): PreparedRequest<Data>
  /** Ends the page with an order that is done: the servers' words stand for so many milliseconds, then it leads on. */
  end?: { after: number; to(): unknown }
  /** What becomes of any other order: the answer tells what is due, or where it stands. */
  onOrdered?(answer: ApiResponse<Data>): unknown
}

/** From the button to the order: the checks, the question, and one order. */
export function useCheckout<Data>(options: CheckoutOptions<Data>) {
  const life = useLife()
  const action = useAction()
  /** The question is on the screen, or answered with yes. */
  let isAsked = false
  /** Of several taps the last one counts: earlier ones may wait for what nobody needs any more. */
  let latest = 0

  function finish(answer: ApiResponse<Data>): unknown {
    const { end, onOrdered } = options
    if (!end || answer.code !== codes.ok) return onOrdered?.(answer)
    tell(answer.msg)
    return life.lead(end.after, end.to)
  }

  async function place(order = options.order()): Promise<boolean> {
    const { mask = '支付中...', refusal, accept, onRefused, belongsTo } = options
    const answer = await action.send(order, { mask, refusal, accept, onRefused, belongsTo })
    if (answer) await finish(answer)
    return Boolean(answer)
  }

  async function proceed(isCurrent: () => boolean): Promise<unknown> {
    const before = await action.lookBack(options.order()).catch((failure: RequestFailure) => void tell(failure.msg))
    if (before?.answer) return finish(before.answer as ApiResponse<Data>)
    // The earlier order has taken its part of what stands on the page.
    if (before && !before.mayBegin) void options.onRefused?.()
    if (!before?.mayBegin || !isCurrent()) return undefined
    if ((options.settleEarlier && !(await options.settleEarlier())) || !isCurrent()) return undefined
    const lower = life.own(phone.feedback.showLoading({ title: '加载中', mask: true }))
    await Promise.all([options.complete?.(), options.purses?.settle()]).finally(lower)
    if (!isCurrent()) return undefined
    const obstacle = options.purses?.isLost ? NO_ANSWER.msg : options.obstacle()
    if (obstacle) return obstacle === true ? undefined : tell(obstacle)
    isAsked = true
    const order = options.order()
    const content = options.question()
    const asked = content ? ask(content, { confirmColor: options.confirmColor }) : Promise.resolve({ confirm: true })
    return (await life.keep(asked)).confirm ? place(order) : undefined
  }

  return {
    /** Busy: an order is on its way, and nobody should leave now. */
    state: action.state,
    /** Orders what is on display without a further question, and gives whether it was ordered. */
    place: () => place(),
    /** The button "确认订单". */
    async goToPay(): Promise<void> {
      if (isAsked || action.state.busy || !loginFirst()) return
      const mine = ++latest
      await proceed(() => mine === latest)
      if (mine === latest) isAsked = false
    },
  }
}
