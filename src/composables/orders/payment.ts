import { computed, reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useRenewed } from '@/composables/asking/renewed'
import { useLife } from '@/composables/page/life'
import { useShown } from '@/composables/page/shown'
import { fateOf, ownDeeds } from '@/core/asking/aftermath'
import { deeds, type Deed } from '@/core/asking/deeds'
import { insist } from '@/core/asking/insist'
import { isLost, NO_ANSWER, type RequestFailure } from '@/core/asking/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'
import { phoneSheet } from '@/kit/phone-sheet'
import type { Bill, Cashier } from '@/kit/shell'
import { hold } from '@/kit/windows'
import { PAY_IN_APP } from './pay-methods'
import { isOpen, verdict, type Outcome, type Word } from './verdict'

export type { Outcome } from './verdict'

export interface PaymentOptions<Answer> {
  /** The deeds that this page follows until their owner knows what came of them, also when the app has begun anew meanwhile. */
  follows(deed: Deed): boolean
  /** Asks what became of an order: 0 settled, 200 paid but not settled yet, 203 not paid yet. */
  result(order_no: string): Promise<Answer>
  /**
   * Tells the person, who has seen it when this ends. It may be news of an order that was made before the app was last closed.
   * Where the page knows better than the outcome whether that was all, it says so. What is `found` by looking back has to be told
   * and no more: nothing is sent again without a tap.
   */
  onOutcome(outcome: Outcome<Answer>, order_no: string, found: boolean): unknown
}

export interface Settling {
  /** The mask's text once it is paid. */
  title?: string
  provider?: Bill['provider']
  /** Takes the money in the place of the phone's cashier. Resolves with its word, if it has one; rejects when nothing was paid. */
  cashier?(): Promise<unknown>
}

interface Job {
  order_no: string
  word: Word
  /** The mask's text once it is paid. */
  title: string
  /** The payment was begun on an earlier visit, and left open. */
  isEarlier?: boolean
}

const WAITING = '支付中...'

const FIRST_DELAY = 100
const SLOWER = 1.4
const LONGEST_DELAY = 2000

const never = new Promise<never>(() => {})
const isFor = (order_no: string) => (deed: Deed) => deed.order_no === order_no
/** What the cashier takes, or the page where it is paid. */
const billIn = ({ code, data }: ApiResponse) => {
  const { order_str, pay_html } = (data ?? {}) as { order_str?: unknown; pay_html?: unknown }
  return code === codes.paymentDue || code === codes.webPayment ? (order_str ?? pay_html) : undefined
}

/**
 * Takes orders from their payment to their outcome. What the paying app says only hurries things up:
 * what counts is the servers' word about the order, so a lost, late or missing answer loses no money.
 *
 *     if (!(await payment.settleEarlier())) return
 *     const answer = await action.send({ url, data, total }, { accept: [codes.paymentDue] })
 *     if (answer) void payment.settle(answer.msg, answer)
 */
export function usePayment<Answer extends ApiResponse>({ follows, result, onOutcome }: PaymentOptions<Answer>) {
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
  /** Another app takes the money. It can't be seen from here: the person has left it when they touch the app or come back to it. */
  let isElsewhere = false
  life.own(deeds.answerFor(follows))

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
    // Who has paid by the word of the paying app is not asked to pay again.
    if (word === 'paid') deeds.change(isFor(job.order_no), { isPaid: true })
    if (job !== current) return
    job.word = word
    if (!state.busy) wait(job)
    wake()
  }

  /** Asks for the outcome until there is one. */
  async function follow(job: Job): Promise<Outcome<Answer>> {
    let word = job.word
    let delay = FIRST_DELAY
    let waited = 0
    let isPaid = false
    const mayStillPay = () => job.word === 'silence' && (isElsewhere || phoneSheet.shown !== undefined)
    for (;;) {
      await keep(job, shown.untilShown())
      const isEarly = mayStillPay()
      const answer = await keep(
        job,
        result(job.order_no).catch(() => undefined),
      )
      if (answer && isOpen(answer)) isPaid = answer.code === codes.paymentDue
      if (isPaid && job.word === 'silence') hear(job, 'paid')
      const isWordNew = word !== job.word
      const outcome = verdict({
        answer,
        word: isWordNew ? undefined : word,
        waited,
        isPaid,
        mayStillPay: isEarly || mayStillPay(),
      })
      // It has done its work.
      if (answer?.code === codes.ok) isElsewhere = false
      if (outcome) return outcome
      if (isWordNew) {
        ;[word, delay, waited] = [job.word, FIRST_DELAY, 0]
        continue
      }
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

  async function payThrough(app: Cashier, bill: Bill): Promise<string> {
    isElsewhere = true
    await app.requestPayment(bill)
    return 'paid'
  }

  async function run(
    order_no: string,
    work: (job: Job) => Promise<Outcome<Answer>>,
    options?: Partial<Job>,
  ): Promise<Outcome<Answer>> {
    const job: Job = (current = { order_no, word: 'none', title: WAITING, ...options })
    state.order_no = order_no
    wait(job)
    let outcome: Outcome<Answer> | undefined
    try {
      outcome = await work(job)
      lower()
      state.busy = true
      const isNews = outcome.state !== 'unpaid' || !job.isEarlier
      const isOver = isNews ? await onOutcome(outcome, order_no, Boolean(job.isEarlier)) : undefined
      // Who comes back without a word may still pay.
      const mayGoOn = outcome.state === 'open' || (outcome.state === 'unpaid' && job.word !== 'unpaid')
      if (typeof isOver === 'boolean' ? isOver : !mayGoOn) deeds.end(isFor(order_no))
      return outcome
    } finally {
      lower()
      current = undefined
      Object.assign(state, { order_no: '', busy: false })
      if (outcome?.state === 'open') void lookBack()
    }
  }

  const isSaidPaid = (order_no: string) => deeds.find((deed) => isFor(order_no)(deed) && Boolean(deed.isPaid)) !== undefined
  const recheck = (order_no: string): Promise<Outcome<Answer>> =>
    run(order_no, follow, { word: isSaidPaid(order_no) ? 'paid' : 'none', isEarlier: true })

  /** The order that a deed of before is about; nothing when none came of it. */
  async function orderOf(deed: Deed): Promise<string | undefined> {
    if (deed.order_no) return deed.order_no
    const { state, order_no } = await fateOf(deed)
    const isThis = ({ attempt }: Deed) => attempt === deed.attempt
    if (state === 'none') deeds.end(isThis)
    // Without an order there is nothing to follow here: its owner hears of it as of anything else.
    else deeds.change(isThis, order_no ? { order_no } : { purchase: undefined })
    return order_no
  }
  /** The orders of payments whose outcome their owner has not seen yet. */
  async function earlier(): Promise<string[]> {
    const orders = []
    const own = await ownDeeds(follows)
    // After a reload they are this window's again.
    for (const { attempt } of own) hold(attempt)
    for (const deed of own) orders.push(await orderOf(deed))
    return [...new Set(orders.filter((order_no) => order_no !== undefined))]
  }

  /** Most often there is nothing to tell: the person is not made to wait for that. What is paid is asked for until it is settled. */
  async function lookForEarlier(isCurrent: () => boolean): Promise<void> {
    const orders = await earlier().catch((failure) => {
      if (isLost(failure)) throw failure
      return []
    })
    let isLeft = false
    for (const order_no of orders) {
      const answer = await result(order_no)
      if (current || !isCurrent()) return
      if (answer.code === codes.loggedOut) continue
      if (!isOpen(answer)) await recheck(order_no)
      else isLeft ||= answer.code === codes.paymentDue || isSaidPaid(order_no)
    }
    if (isLeft) throw { ...NO_ANSWER }
  }
  const renewed = useRenewed()
  const news = reactive({ looking: undefined as Promise<void> | undefined })
  function lookBack(): Promise<void> {
    news.looking ??= renewed.run(lookForEarlier).finally(() => (news.looking = undefined))
    return news.looking
  }
  const mayHaveNews = () => deeds.find(follows) !== undefined
  onPage('show', () => void (current || !mayHaveNews() || lookBack()))
  const beBack = () => void (isElsewhere = false)
  addEventListener('click', beBack, true)
  life.own(() => removeEventListener('click', beBack, true))
  life.own(
    phone.device.onForeground(() => {
      beBack()
      wake()
    }),
  )

  return {
    state,
    /** Has another app take the money, as `cashier` of `settle`. */
    payThrough,
    /** Has an order paid and waits for what comes of it. `bill` is the answer that tells what is due, if there was one. */
    settle: (order_no: string, bill?: ApiResponse, { title = WAITING, provider = 'alipay', cashier }: Settling = {}) =>
      run(
        order_no,
        async (job) => {
          const orderInfo = bill && billIn(bill)
          const { cashier: app } = phone
          const ask = cashier ?? (app && (() => payThrough(app, { provider, orderInfo } as Bill)))
          if (orderInfo && !ask) return { state: 'unpaid', msg: PAY_IN_APP }
          if (orderInfo && ask) openCashier(job, ask)
          else if (bill?.code === codes.ok) job.word = 'paid'
          const outcome = await follow(job)
          // Nobody could pay without a bill.
          return outcome.state === 'unpaid' && !orderInfo ? { ...outcome, ...NO_ANSWER } : outcome
        },
        { title },
      ),
    /** Waits for the outcome of an order that needs no payment here. */
    await: (order_no: string, options?: { title: string }): Promise<Outcome<Answer>> =>
      run(order_no, follow, { word: 'paid', ...options }),
    /** Done whenever the page shows; ends when the person knows what became of earlier orders. */
    lookBack,
    /** Whether the outcome of an earlier payment may have to be told. */
    mayHaveNews,
    /** Something that was paid, or may be, has an outcome that nobody has seen yet. */
    isAwaited: computed(() => news.looking !== undefined || renewed.state.isLost),
    /** Before a new payment: whether earlier ones came to nothing. Otherwise the person has just been told what became of them. */
    async settleEarlier(): Promise<boolean> {
      const orders = await life.keep(insist(earlier, life.keep)).catch((failure: RequestFailure) => tell(failure.msg))
      if (!orders) return false
      for (const order_no of orders) if ((await recheck(order_no)).state !== 'unpaid') return false
      return true
    },
    /** Something was heard of the order: ask now instead of later. */
    hurry(): void {
      wake()
      if (renewed.state.isLost) void lookBack()
    },
  }
}

export type Payment = ReturnType<typeof usePayment>
