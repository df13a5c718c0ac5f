import { usePayment, type Outcome } from '@/composables/payment'
import { api } from '@/core/api'
import { ask, inform } from '@/core/dialogs'
import { request } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import type { DrawnPrize, DrawResult } from '@/domain/draw'
import { phone } from '@/kit'
import { perRun } from '@/kit/run'
import { appIdentity } from '@/siteinfo'
import type { PropCard, PropCards } from './prop-cards'

export interface DrawOrderOptions {
  series_id(): number | string
  /** 1: draws to open later, 2: draws opened at once. */
  type: 1 | 2
  pay_type(): string
  cards?: PropCards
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

const drawResultOf = ({ data, happyKill, msg }: ApiResponse): DrawResult => {
  const prizes: DrawnPrize[] = data?.lottery_kinds ?? []
  return {
    msg,
    prizes,
    count: Number(data?.num) || prizes.reduce((sum, { num }) => sum + Number(num), 0),
    happyKill: happyKill ?? false,
    pay_id: data?.pay_id,
  }
}

const PAID = '支付成功...'

/** Orders for draws, from the payment to their prizes, which are shown once whichever way they come. */
export function useDrawOrders({ series_id, type, pay_type, cards, onOver, onDrawn }: DrawOrderOptions) {
  const inAdvance = type === 1
  /** Played with the order that is on its way. */
  let played: { order_no: string; card: PropCard } | undefined

  const payment = usePayment({
    purchase: () => `draws/${series_id()}${inAdvance ? '/ahead' : ''}`,
    pay(order_no) {
      const data = { order_no, pay_type: pay_type(), appid: appIdentity.wechatAppId }
      return request({ url: api.order.pay, method: 'POST', data, attempt: `pay-${order_no}` })
    },
    result(order_no) {
      const id = numberOf(order_no)
      return id
        ? request({
            url: api.blind_box.lottery_result,
            method: 'POST',
            data: { id, ...(cards && { need_prop: played?.order_no === order_no ? 1 : '' }) },
          })
        : request({ url: api.order.get_result, method: 'POST', data: { order_no } })
    },
    onOutcome: show,
  })

  function play(order_no: string): void {
    const card = cards?.state.propCardItem
    played = card && { order_no, card }
  }

  async function show(outcome: Outcome, order_no: string): Promise<void> {
    if (outcome.state === 'unpaid') return outcome.msg ? phone.feedback.showToast({ title: outcome.msg }) : undefined
    onOver()
    if (outcome.state === 'refused') {
      if (numberOf(order_no)) await ask(outcome.msg, { confirmText: '收到' })
      else await phone.feedback.showModal({ title: outcome.msg, showCancel: false })
    } else if (outcome.state === 'open') {
      const promise = inAdvance ? '购买的盲盒会自动到账' : '开出的赏品会自动放入赏袋'
      await inform(outcome.isPaid ? `支付成功，${promise}，请稍后查看` : '支付结果确认中，请稍后查看')
    } else await showResult(drawResultOf(outcome.answer), order_no)
  }

  async function showResult(result: DrawResult, order_no: string): Promise<void> {
    const pay_id = String(result.pay_id ?? numberOf(order_no))
    if (pay_id && seen.payments.has(pay_id)) return
    if (pay_id) seen.payments.add(pay_id)
    if (cards && played?.order_no === order_no) {
      // The prizes are there, whatever becomes of the card.
      const lower = phone.feedback.showLoading({ title: PAID, mask: true })
      await cards.spend(played.card, pay_id).finally(lower)
    }
    // Draws that were bought in advance bring no prizes yet.
    if (inAdvance || result.prizes.length) await onDrawn(result)
    else phone.feedback.showToast({ title: result.msg })
  }

  return {
    payment,
    /** Pays an order, and plays the chosen card with it. */
    settle(order_no: string): Promise<Outcome> {
      play(order_no)
      return payment.settle(order_no)
    },
    /** Whether the prizes of a payment were on screen. */
    isSeen: (pay_id: number | string): boolean => seen.payments.has(String(pay_id)),
    /** Shows what a payment brought that was made elsewhere. */
    showPayment: (pay_id: number | string) => payment.await(`${NUMBER}${pay_id}`, { title: PAID }),
    /** Pays in WeChat what was ordered elsewhere; `fields` are for WeChat, and none where nothing is left to pay. */
    payInWechat(pay_id: number | string, fields: unknown): Promise<Outcome> {
      play(`${NUMBER}${pay_id}`)
      const bill = { code: fields ? codes.paymentDue : codes.ok, msg: '', data: { order_str: fields } }
      return payment.settle(`${NUMBER}${pay_id}`, bill, { title: PAID, provider: 'wxpay' })
    },
  }
}
