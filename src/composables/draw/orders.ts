import { computed } from 'vue'
import { tell, useAction } from '@/composables/asking/action'
import { usePayment, type Outcome } from '@/composables/orders/payment'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { ask, inform } from '@/core/dialogs'
import { codes, type ApiResponse } from '@/domain/api-response'
import type { DrawnOrder, DrawResult } from '@/domain/draws/draw'
import { phone } from '@/kit'
import { perRun } from '@/kit/run'
import { appIdentity } from '@/siteinfo'

export interface DrawOrderOptions {
  series_id(): number | string
  /** 1: draws to open later, 2: draws opened at once. */
  type: 1 | 2
  /** The draw page of the series, which shows what an order has brought. */
  page(): string
  pay_type(): string
  /** An order can't be paid as it was to be. */
  onUnpayable(): void
  /** Something came of an order, or is about to: whatever the person chose for it has served its purpose. */
  onOver(): void
  /** Shows what an order brought. Ends when the person has seen it. */
  onDrawn(result: DrawResult): void | Promise<void>
}

/** The payments whose prizes were on screen, on whichever page. */
const seen = perRun(() => ({ payments: new Set<string>() }))

/** Payments that were not begun on a draw page have no order number here, only their own. */
const NUMBER = 'payment-'
const numberOf = (order_no: string) => (order_no.startsWith(NUMBER) ? order_no.slice(NUMBER.length) : '')

type DrawAnswer = ApiResponse<DrawnOrder | null, { happyKill: DrawResult['happyKill'] }>

const drawResultOf = ({ data, happyKill, msg }: DrawAnswer): DrawResult => {
  const prizes = data?.lottery_kinds ?? []
  return {
    msg,
    prizes,
    count: Number(data?.num) || prizes.reduce((sum, { num }) => sum + Number(num), 0),
    happyKill: happyKill ?? false,
    pay_id: data?.pay_id,
  }
}

const PAYING = '支付中...'
const PAID = '支付成功...'

/** Orders for draws, from the payment to their prizes, which are shown once whichever way they come. */
export function useDrawOrders({ series_id, type, page, pay_type, onUnpayable, onOver, onDrawn }: DrawOrderOptions) {
  const inAdvance = type === 1
  const purchase = () => `draws/${series_id()}${inAdvance ? '/ahead' : ''}`
  const belongsTo = () => ({ purchase: purchase(), page: page() })
  const paying = useAction()
  const paymentOfDraws = { url: api.order.pay, method: 'POST' } as const

  const payment = usePayment({
    // The draw page tells of draws that were bought in advance, too.
    follows: (deed) => `${deed.purchase}/`.startsWith(`${purchase()}/`),
    result(order_no) {
      const id = numberOf(order_no)
      return id
        ? request({ url: api.blind_box.lottery_result, method: 'POST', data: { id, need_prop: '' } })
        : request({ url: api.order.get_result, method: 'POST', data: { order_no } })
    },
    onOutcome: show,
  })

  async function show(outcome: Outcome<DrawAnswer>, order_no: string): Promise<void> {
    if (outcome.state === 'unpaid') return tell(outcome.msg ?? '')
    onOver()
    if (outcome.state === 'refused') {
      if (numberOf(order_no)) await ask(outcome.msg, { confirmText: '收到' })
      else await phone.feedback.showModal({ title: outcome.msg, showCancel: false })
    } else if (outcome.state === 'open') {
      const promise = inAdvance ? '购买的盲盒会自动到账' : '开出的赏品会自动放入赏袋'
      await inform(outcome.isPaid ? `支付成功，${promise}，请稍后查看` : '支付结果确认中，请稍后查看')
    } else await showResult(outcome.answer, order_no)
  }

  async function showResult(answer: DrawAnswer, order_no: string): Promise<void> {
    const result = drawResultOf(answer)
    const pay_id = String(result.pay_id ?? numberOf(order_no))
    if (pay_id && seen.payments.has(pay_id)) return
    if (pay_id) seen.payments.add(pay_id)
    // What the card has brought that was played with it.
    tell(answer.data?.prop_msg ?? '')
    // Draws that were bought in advance bring no prizes yet.
    if (inAdvance || result.prizes.length) await onDrawn(result)
    else tell(result.msg)
  }

  return {
    payment,
    belongsTo,
    /** Something is paid, or what came of it is told: nobody should leave now. */
    isBusy: computed(() => paying.state.busy || payment.state.busy),
    /** False while an earlier order is open, here or elsewhere: the person has just been told of it. */
    settleEarlier: async (): Promise<boolean> =>
      (await payment.settleEarlier()) && (await paying.lookBack(paymentOfDraws)).mayBegin,
    /** Pays an order. Ends when its outcome is waited for. */
    async pay(order_no: string): Promise<void> {
      const data = { order_no, pay_type: pay_type(), appid: appIdentity.wechatAppId }
      const how = { mask: PAYING, accept: 'all', refusal: 'silent', belongsTo: { ...belongsTo(), order_no } } as const
      const answer = await paying.send({ ...paymentOfDraws, data }, how)
      // Without an answer it may be paid all the same.
      if (!answer || answer.code === codes.ok || answer.code === codes.paymentDue) return void payment.settle(order_no, answer)
      tell(answer.msg)
      onUnpayable()
    },
    /** Whether the prizes of a payment were on screen. */
    isSeen: (pay_id: number | string): boolean => seen.payments.has(String(pay_id)),
    /** Shows what a payment brought that was made elsewhere. */
    showPayment: (pay_id: number | string) => payment.await(`${NUMBER}${pay_id}`, { title: PAID }),
    /** Pays in WeChat what was ordered elsewhere; `fields` are for WeChat, and none where nothing is left to pay. */
    payInWechat(pay_id: number | string, fields: unknown) {
      const bill = { code: fields ? codes.paymentDue : codes.ok, msg: '', data: { order_str: fields } }
      return payment.settle(`${NUMBER}${pay_id}`, bill, { title: PAID, provider: 'wxpay' })
    },
  }
}
