import { reactive } from 'vue'
import type { RequestFailure } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import { useLife } from './life'
import { useShown } from './shown'

export type Outcome =
  /** Paid and settled; the answer tells what came of it. */
  | { state: 'done'; answer: ApiResponse }
  | { state: 'refused'; msg: string }
  /** Nothing was paid; the servers say so too. */
  | { state: 'unpaid' }
  /** Nobody knows yet. The order stays, and the next attempt asks for it first. */
  | { state: 'open' }

export interface PaymentSteps {
  /** Pays an order: 0 paid, 200 to be paid in Alipay. Nothing when the answer was lost. */
  pay(order_no: string): Promise<ApiResponse | undefined>
  /** Asks what became of it: 0 settled, 200 not settled yet, 203 not paid yet. */
  result(order_no: string): Promise<ApiResponse>
}

const FIRST_DELAY = 100
const SLOWER = 1.4
const LONGEST_DELAY = 2000
/** How long a person is asked to wait for an order that should be settled by now. */
const PATIENCE = 20_000

/**
 * Takes an order from its payment to its outcome. What the cashier says only hurries things up:
 * what counts is the servers' word about the order, so a lost, late or missing answer loses no money.
 */
export function usePayment({ pay, result }: PaymentSteps) {
  const life = useLife()
  const shown = useShown()
  const state = reactive({
    /** The order that is on its way, or whose outcome nobody knows yet. */
    order_no: '',
    busy: false,
  })
  let wake = () => {}
  /** What the paying app said last: who says that they have paid is not asked to pay again. */
  let word: 'paid' | 'unpaid' = 'unpaid'

  const rest = (ms: number) =>
    new Promise<void>((resolve) => {
      const stop = life.after(ms, resolve)
      wake = () => {
        stop()
        resolve()
      }
    })

  /** Asks for the outcome until there is one. `cashier` is what the paying app says, if it ever says anything. */
  async function follow(order_no: string, cashier?: Promise<'paid' | 'unpaid'>): Promise<Outcome> {
    let said = (cashier ? undefined : 'paid') as 'paid' | 'unpaid' | undefined
    void cashier?.then((word) => {
      said = word
      wake()
    })
    let delay = FIRST_DELAY
    let waited = 0
    for (;;) {
      await shown.untilShown()
      const knownBefore = said
      const answer = await life.keep(result(order_no)).catch(() => undefined)
      if (answer?.code === codes.ok) return { state: 'done', answer }
      if (answer?.code === codes.unconfirmed && knownBefore === 'unpaid') return { state: 'unpaid' }
      if (answer && answer.code !== codes.paymentDue && answer.code !== codes.unconfirmed)
        return { state: 'refused', msg: answer.msg }
      if (said && waited >= PATIENCE) return { state: 'open' }
      await rest(delay)
      if (said) waited += delay
      delay = Math.min(delay * SLOWER, LONGEST_DELAY)
    }
  }

  const showWaiting = () => phone.feedback.showLoading({ title: '支付中...', mask: true })

  const openCashier = (orderInfo: string): Promise<'paid' | 'unpaid'> => {
    phone.feedback.hideLoading()
    return life.keep(phone.cashier.requestPayment({ provider: 'alipay', orderInfo })).then(
      () => {
        if (state.busy) showWaiting()
        return (word = 'paid')
      },
      () => 'unpaid',
    )
  }

  async function run(work: () => Promise<Outcome>): Promise<Outcome> {
    state.busy = true
    showWaiting()
    const outcome = await work()
    phone.feedback.hideLoading()
    state.busy = false
    if (outcome.state !== 'open') state.order_no = ''
    return outcome
  }

  return {
    state,
    /** Pays an order and waits for what comes of it. */
    settle: (order_no: string): Promise<Outcome> =>
      run(async () => {
        state.order_no = order_no
        word = 'unpaid'
        const answer = await life.keep(pay(order_no)).catch((_: RequestFailure) => undefined)
        if (answer?.code === codes.paymentDue) return follow(order_no, openCashier(answer.data.order_str))
        if (answer && answer.code !== codes.ok) return { state: 'refused', msg: answer.msg }
        return follow(order_no)
      }),
    /** Waits for the outcome of an order that needs no payment here. */
    await: (order_no: string): Promise<Outcome> =>
      run(() => {
        state.order_no = order_no
        return follow(order_no)
      }),
    /** Asks again for an order whose outcome was still open. */
    recheck: (order_no = state.order_no): Promise<Outcome> =>
      run(() => {
        state.order_no = order_no
        return follow(order_no, Promise.resolve(word))
      }),
    /** Something was heard of the order: ask now instead of later. */
    hurry: () => wake(),
  }
}
