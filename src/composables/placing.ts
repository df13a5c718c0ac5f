import { newAttempt } from '@/core/attempt'
import { ask } from '@/core/dialogs'
import { openOrders } from '@/core/open-orders'
import { NO_ANSWER, request, type RequestFailure, type RequestOptions } from '@/core/request'
import { user } from '@/core/user'
import { codes, type ApiResponse } from '@/domain/api-response'
import { tell, useAction, type ActionOptions } from './action'
import { insist } from './insist'
import { useLife } from './life'

/** What is ordered, and the price that the person saw. */
export type Order = Pick<RequestOptions, 'data' | 'total' | 'parts' | 'shape'>

export interface PlacingOptions {
  /** Names the checkout, such as "partner". */
  readonly purchase: string
  readonly url: string
  /** Codes beside 0 with which an order is made. */
  accept?: number[]
  /** How a refusal is told. */
  refusal?: ActionOptions['refusal']
  /** The servers refused: what stands on the page may be out of date. */
  onRefused?(): void
  /** Leads to the orders, where one lies that was made before; the same, unless there is more to an order. */
  showOrders?(answer: ApiResponse): unknown
  /** What stands in the person's orders, unless it is something else. */
  words?: PlacingWords
}

interface PlacingWords {
  /** Nobody knows yet what became of it. */
  unknown: string
  /** One was made before: the two buttons lead to it, and on to another one. */
  earlier(answer: ApiResponse): string
  show: string
  goOn: string
}

const ofOrders: PlacingWords = {
  unknown: '订单结果确认中，请稍后再次提交，不会重复下单或扣款',
  earlier: ({ code }) => `您之前提交的订单${code === codes.ok ? '已成功' : '待付款'}，可在订单中查看`,
  show: '查看订单',
  goOn: '继续购买',
}

/**
 * Makes orders, each of them once. An order whose answer got lost is asked after before there can be another one,
 * also when the phone has ended the app meanwhile.
 */
export function usePlacing(options: PlacingOptions, onOrdered: (answer: ApiResponse) => unknown) {
  const { accept = [], refusal, showOrders = onOrdered, words = ofOrders } = options
  const life = useLife()
  const action = useAction()
  const name = () => `unanswered/${options.purchase}`
  /** What this page has sent, by its attempts. */
  const sent = new Map<string, string>()

  const isOrder = ({ code }: ApiResponse) => code === codes.ok || accept.includes(code)

  /** The person learns of an order that differs from what is on display, and decides whether that is enough. */
  const tellOrdered = (answer: ApiResponse) =>
    life.keep(ask(words.earlier(answer), { confirmText: words.show, cancelText: words.goOn }))

  async function look(order?: Order): Promise<boolean> {
    const earlier = insist(life, () => openOrders.of(name()))
    const attempts = await life.keep(earlier).catch((failure: RequestFailure) => tell(failure.msg))
    if (!attempts) return false
    for (const attempt of attempts) {
      const asked = insist(life, () => request({ url: options.url, method: 'POST', attempt, recall: true }))
      const answer = await life.keep(asked).catch(() => undefined)
      if (!answer) {
        tell(NO_ANSWER.msg)
        return false
      }
      // Whoever has to log in first is asked again afterwards.
      if (answer.code === codes.loggedOut) return false
      if (answer.code === codes.forgotten) {
        openOrders.drop(attempt)
        tell(answer.msg, 'dialog')
        return false
      }
      const isWanted = isOrder(answer) && order !== undefined && sent.get(attempt) === JSON.stringify(order)
      const { confirm, left } = isOrder(answer) && !isWanted ? await tellOrdered(answer) : {}
      // Who decides nothing is asked again before the next order.
      if (left) return false
      openOrders.drop(attempt)
      if (isWanted) await onOrdered(answer)
      else if (confirm) await showOrders(answer)
      else continue
      return false
    }
    return true
  }
  let looking: Promise<boolean> | undefined

  return {
    state: action.state,

    /** Whether nothing came of earlier orders without an answer. Otherwise the person knows, or hears that nobody does. */
    async isFree(order?: Order): Promise<boolean> {
      if (!user.isLogin() || action.state.busy) return true
      return (looking ??= look(order).finally(() => (looking = undefined)))
    },

    async place(order: Order, mask: string): Promise<void> {
      if (action.state.busy) return
      const attempt = newAttempt()
      sent.set(attempt, JSON.stringify(order))
      openOrders.keep({ order_no: attempt, purchase: name() })
      const answer = await action.send(
        { url: options.url, method: 'POST', attempt, ...order },
        { mask, accept: 'all', refusal: 'silent' },
      )
      // What is on display stays: it may have been ordered.
      if (!answer) return tell(words.unknown)
      openOrders.drop(attempt)
      if (isOrder(answer)) return void (await onOrdered(answer))
      if (answer.code !== codes.realName) tell(answer.msg, refusal)
      options.onRefused?.()
    },
  }
}
