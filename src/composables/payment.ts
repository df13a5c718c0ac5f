import { reactive } from 'vue'
import { openOrders } from '@/core/open-orders'
import { isLost, NO_ANSWER, type RequestFailure } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import type { PaymentProvider } from '@/kit/cashier'
import { onPage } from '@/kit/page-hooks'
import { phoneSheet } from '@/kit/phone-sheet'
import { tell } from './action'
import { insist } from './insist'
import { useLife } from './life'
import { useRenewed } from './renewed'
import { useShown } from './shown'

export type Outcome =
  /** Paid and settled; the answer tells what came of it. */
  | { state: 'done'; answer: ApiResponse }
  | { state: 'refused'; msg: string }
  /** Nothing was paid; the servers say so too. With a word to the person when it isn't their own doing. */
  | { state: 'unpaid'; msg?: string }
  /** Nobody knows yet what becomes of it, or whether it is paid at all. */
  | { state: 'open'; isPaid: boolean }

export interface PaymentOptions {
  /** What is bought, such as "draws/1". Its orders are kept, even when the phone ends the app, until the person knows what became of them. */
  purchase(): string
  /**
   * Pays an order: 0 paid, 200 or 204 with the text for Alipay. An answer that gets lost is asked for again, so this names its attempt.
   * Not needed where the answer that creates an order brings its bill.
   */
  pay?(order_no: string): Promise<ApiResponse>
  /** Asks what became of an order: 0 settled, 200 paid but not settled yet, 203 not paid yet. */
  result(order_no: string): Promise<ApiResponse>
  /** Tells the person, who has seen it when this ends. It may be news of an order that was made before the app was last closed. */
  onOutcome(outcome: Outcome, order_no: string): unknown
}

/** What the app that takes the money says: nothing for now, or nothing ever, where none was opened or the person is back without a word. */
type Word = 'paid' | 'unpaid' | 'silence' | 'none'

export interface Settling {
  /** The mask's text once it is paid. */
  title?: string
  provider?: PaymentProvider
  /** Takes the money in the place of the phone's cashier. Resolves with its word, if it has one; rejects when nothing was paid. */
  cashier?(): Promise<unknown>
}

interface Job {
  order_no: string
  word: Word
  /** The mask's text once it is paid. */
  title: string
  /** It was left open before. */
  isEarlier?: boolean
}

const WAITING = '支付中...'

const FIRST_DELAY = 100
const SLOWER = 1.4
const LONGEST_DELAY = 2000
/** How long a person is asked to wait for an order that should be settled by now. */
const PATIENCE = 20_000
/** How long an order is watched while the app that takes the money says nothing. */
const SILENCE = 5 * 60_000

const never = new Promise<never>(() => {})
const isOpen = ({ code }: ApiResponse) => code === codes.paymentDue || code === codes.unconfirmed
const billIn = ({ code, data }: ApiResponse) =>
  code === codes.paymentDue || code === codes.webPayment ? (data?.order_str ?? data?.pay_html) : undefined

/**
 * Takes orders from their payment to their outcome. What the paying app says only hurries things up:
 * what counts is the servers' word about the order, so a lost, late or missing answer loses no money.
 *
 *     if (!(await payment.settleEarlier())) return
 *     const answer = await action.send({ url, data, total }, { accept: [codes.paymentDue] })
 *     if (answer) void payment.settle(answer.msg, answer)
 */
export function usePayment({ purchase, pay, result, onOutcome }: PaymentOptions) {
  const life = useLife()
  const shown = useShown()
  const state = reactive({
    /** The order that is on its way, also while another app has the person's attention. */
    order_no: '',
    /** The person waits for it, or is being told of it: nobody should leave now. */
    busy: false,
  })
  let current: Job | undefined
  let wake = () => {}
  let lower = () => {}
  /** Who has paid by the word of the paying app is not asked to pay again. */
  const saidPaid = new Set<string>()

  /** Goes on only while the job is the present one: the next takes the place of one that waits for another app. */
  async function keep<T>(job: Job, promise: Promise<T>): Promise<T> {
    const value = await life.keep(promise)
    return job === current ? value : never
  }

  const rest = (ms: number) =>
    new Promise<void>((resolve) => {
      const stop = life.after(ms, resolve)
      wake = () => {
        stop()
        resolve()
      }
    })

  function wait(job: Job): void {
    state.busy = true
    lower = life.own(phone.feedback.showLoading({ title: job.word === 'paid' ? job.title : WAITING, mask: true }))
  }

  function hear(job: Job, word: Word): void {
    if (word === 'paid') saidPaid.add(job.order_no)
    if (job !== current) return
    job.word = word
    if (!state.busy) wait(job)
    wake()
  }

  /** Asks for the outcome until there is one. */
  async function follow(job: Job): Promise<Outcome> {
    let word = job.word
    let delay = FIRST_DELAY
    let waited = 0
    let isPaid = false
    for (;;) {
      await keep(job, shown.untilShown())
      const answer = await keep(
        job,
        result(job.order_no).catch(() => undefined),
      )
      if (answer?.code === codes.ok) return { state: 'done', answer }
      if (answer?.code === codes.loggedOut) return { state: 'open', isPaid }
      // Whoever still has the other app before them may pay all the same: what becomes of that is told afterwards.
      const mayStillPay = job.word === 'silence' && phoneSheet.shown
      if (answer && !isOpen(answer) && !mayStillPay) return { state: 'refused', msg: answer.msg }
      if (answer) isPaid = answer.code === codes.paymentDue
      if (isPaid && job.word === 'silence') hear(job, 'paid')
      if (word !== job.word) {
        // This was asked before the word came.
        ;[word, delay, waited] = [job.word, FIRST_DELAY, 0]
        continue
      }
      if (answer && !isPaid && (word === 'unpaid' || word === 'none')) return { state: 'unpaid' }
      if (word === 'silence' && waited >= SILENCE) return { state: 'unpaid' }
      if (word !== 'silence' && waited >= PATIENCE) return { state: 'open', isPaid }
      await keep(job, rest(delay))
      waited += delay
      delay = Math.min(delay * SLOWER, LONGEST_DELAY)
    }
  }

  /** The person pays elsewhere, and may come back at any time, with or without a word. */
  function openCashier(job: Job, cashier: () => Promise<unknown>): void {
    lower()
    state.busy = false
    job.word = 'silence'
    cashier().then(
      (word) => hear(job, word ? 'paid' : 'none'),
      () => hear(job, 'unpaid'),
    )
  }

  const askToPay = (order_no: string): Promise<ApiResponse | undefined> =>
    insist(life, async () => pay?.(order_no)).catch(() => undefined)

  async function run(order_no: string, work: (job: Job) => Promise<Outcome>, options?: Partial<Job>): Promise<Outcome> {
    const job: Job = (current = { order_no, word: 'none', title: WAITING, ...options })
    state.order_no = order_no
    wait(job)
    try {
      openOrders.keep({ order_no, purchase: purchase() })
      const outcome = await work(job)
      lower()
      state.busy = true
      if (outcome.state !== 'unpaid' || !job.isEarlier) await onOutcome(outcome, order_no)
      // Who comes back without a word may still pay.
      const mayGoOn = outcome.state === 'open' || (outcome.state === 'unpaid' && job.word !== 'unpaid')
      if (!mayGoOn) openOrders.drop(order_no)
      return outcome
    } finally {
      lower()
      current = undefined
      Object.assign(state, { order_no: '', busy: false })
    }
  }

  const recheck = (order_no: string): Promise<Outcome> =>
    run(order_no, follow, { word: saidPaid.has(order_no) ? 'paid' : 'none', isEarlier: true })

  /** The orders of this purchase whose outcome nobody has seen. */
  const earlier = () => openOrders.of(purchase())

  /** Most often there is nothing to tell: the person is not made to wait for that. */
  async function lookForEarlier(isCurrent: () => boolean): Promise<void> {
    const orders = await earlier().catch((failure) => {
      if (isLost(failure)) throw failure
      return []
    })
    for (const order_no of orders) {
      const answer = await result(order_no)
      if (current || !isCurrent()) return
      const isNews = answer.code !== codes.unconfirmed && answer.code !== codes.loggedOut
      if (isNews) await recheck(order_no)
    }
  }
  const renewed = useRenewed()
  let looking: Promise<void> | undefined
  const lookBack = () => (looking ??= renewed.run(lookForEarlier).finally(() => (looking = undefined)))
  onPage('show', () => void (current || lookBack()))
  life.own(phone.device.onForeground(() => wake()))

  return {
    state,
    /** Pays an order and waits for what comes of it. `bill` is the answer that created the order, where that tells what is due. */
    settle: (order_no: string, bill?: ApiResponse, { title = WAITING, provider = 'alipay', cashier }: Settling = {}) =>
      run(
        order_no,
        async (job) => {
          const answer = bill ?? (await keep(job, askToPay(order_no)))
          const orderInfo = answer && billIn(answer)
          if (orderInfo) openCashier(job, cashier ?? (() => phone.cashier.requestPayment({ provider, orderInfo })))
          else if (answer?.code === codes.ok) job.word = 'paid'
          else if (answer && !isOpen(answer)) {
            job.word = 'unpaid'
            return { state: 'unpaid', msg: answer.msg }
          }
          const outcome = await follow(job)
          // Nobody could pay without a bill.
          return outcome.state === 'unpaid' && !orderInfo ? { ...outcome, ...NO_ANSWER } : outcome
        },
        { title },
      ),
    /** Waits for the outcome of an order that needs no payment here. */
    await: (order_no: string, options?: { title: string }): Promise<Outcome> =>
      run(order_no, follow, { word: 'paid', ...options }),
    /** Done whenever the page shows; ends when the person knows what became of earlier orders. */
    lookBack,
    /** Whether there may be something to tell then. */
    mayHaveNews: (): boolean => openOrders.mayHave(purchase()),
    /** Before a new payment: whether earlier ones came to nothing. Otherwise the person has just been told what became of them. */
    async settleEarlier(): Promise<boolean> {
      const orders = await life.keep(insist(life, earlier)).catch((failure: RequestFailure) => tell(failure.msg))
      if (!orders) return false
      for (const order_no of orders) if ((await recheck(order_no)).state !== 'unpaid') return false
      return true
    },
    /** Whether an order of this purchase still waits for its payment. */
    isDue: async (): Promise<boolean> => (await earlier()).length > 0,
    /** Something was heard of the order: ask now instead of later. */
    hurry: () => wake(),
  }
}

export type Payment = ReturnType<typeof usePayment>
