import { useAction } from '@/composables/action'
import { insist } from '@/composables/insist'
import { useLife } from '@/composables/life'
import { usePackOrder } from '@/composables/pack-order'
import { usePayment } from '@/composables/payment'
import { api } from '@/core/api'
import { newAttempt } from '@/core/attempt'
import { inform } from '@/core/dialogs'
import { openOrders } from '@/core/open-orders'
import { NO_ANSWER, request, type PriceParts } from '@/core/request'
import { token } from '@/core/token'
import { codes, type ApiResponse } from '@/domain/api-response'
import { freightStates, type ShippingRequest } from '@/domain/freight'
import { without } from '@/domain/pack-order'
import { phone } from '@/kit'
import { perRun } from '@/kit/run'

/** Names requests without an answer among what people have not heard of yet. */
const REQUEST = 'unanswered/shipping'

/** What was sent and has not come to its end; only in memory, since it names an address. */
const sent = perRun(() => ({
  /** By the number of the order for their postage. */
  byOrder: new Map<string, ShippingRequest>(),
  /** Such orders whose prizes have left, and whose owner knows: a page below may still look for what became of them. */
  over: new Set<string>(),
  /** By the attempt whose answer is missing. */
  unanswered: new Map<string, ShippingRequest>(),
}))

// Nobody sends for others what was theirs.
token.onChange(() => {
  sent.byOrder.clear()
  sent.over.clear()
  sent.unanswered.clear()
})

/** The person hears where the prizes are now: they have left the bag. */
export const tellShipped = () => phone.feedback.showToast({ title: '申请成功，可在“我的－待发货”查看', icon: 'success' })

const tell = (title: string, content = '') => void inform(content, { title })

/**
 * Requests for shipping, from the tap until the prizes have left. They go on as they were sent, whatever has changed on the
 * page since. `onShipped` tells the person, and hears whether the pack order was still the same; what was sent is unknown
 * after a new start of the app.
 */
export function useShippingRequest(onShipped: (form: ShippingRequest | undefined, isSame: boolean) => unknown) {
  const packOrder = usePackOrder()
  const action = useAction()
  const life = useLife()

  const payment = usePayment({
    purchase: () => 'postage',
    async result(order_no) {
      const shape = { status: 0 } as const
      const answer = await request({ url: api.blind_box.express_info, method: 'POST', data: { order_no }, shape })
      if (answer.code !== codes.ok || answer.data.status === freightStates.paid) return answer
      const isPending = answer.data.status === freightStates.pending
      return { ...answer, code: isPending ? codes.unconfirmed : codes.refused, msg: '支付失败' }
    },
    async onOutcome(outcome, order_no) {
      if (sent.over.has(order_no)) return
      if (outcome.state === 'unpaid') phone.feedback.showToast({ title: outcome.msg ?? '' })
      else if (outcome.state === 'open') tell('待支付', '运费支付结果确认中，请稍后查看')
      else if (outcome.state === 'refused') tell(outcome.msg)
      else {
        const form = sent.byOrder.get(order_no)
        if (form) await finish({ ...form, order_no, token: outcome.answer.data.token })
        else await shipped()
      }
    },
  })

  /** The answer is there. */
  function settle(attempt: string): ShippingRequest | undefined {
    const form = sent.unanswered.get(attempt)
    sent.unanswered.delete(attempt)
    openOrders.drop(attempt)
    return form
  }

  async function complete(form: ShippingRequest, parts?: PriceParts): Promise<ApiResponse | undefined> {
    const attempt = newAttempt()
    sent.unanswered.set(attempt, form)
    openOrders.keep({ order_no: attempt, purchase: REQUEST })
    const answer = await action.send(
      { url: api.blind_box.complete_order, method: 'POST', attempt, data: form, parts },
      { mask: '申请发货中', accept: 'all', refusal: 'silent' },
    )
    if (answer) settle(attempt)
    else tell('申请结果确认中', '暂未收到申请结果，请稍后再次提交，不会重复发货或扣款')
    return answer
  }

  async function shipped(form?: ShippingRequest): Promise<void> {
    const isSame = form?.pack_order === JSON.stringify(packOrder.items)
    if (form) packOrder.set(without(packOrder.items, JSON.parse(form.pack_order)))
    await onShipped(form, isSame)
  }

  /** Whether it can't be shipped any more, and the person knows. */
  async function finish(form: ShippingRequest): Promise<boolean> {
    const answer = await complete(form)
    if (answer?.code === codes.ok) {
      sent.over.add(form.order_no)
      await shipped(form)
    } else if (answer) tell(answer.msg)
    return Boolean(answer && answer.code !== codes.ok)
  }

  /** Whether nothing came of earlier requests without an answer, and nothing will. */
  async function isOver(): Promise<boolean> {
    if (action.state.busy) return true
    const attempts = await life.keep(insist(life, () => openOrders.of(REQUEST))).catch(() => undefined)
    for (const attempt of attempts ?? []) {
      const ask = () => request({ url: api.blind_box.complete_order, method: 'POST', attempt, recall: true })
      const answer = await life.keep(insist(life, ask)).catch(() => undefined)
      if (!answer) phone.feedback.showToast({ title: NO_ANSWER.msg })
      if (!answer || answer.code === codes.loggedOut) return false
      const form = settle(attempt)
      if (answer.code === codes.ok) {
        await shipped(form)
        return false
      }
      // The person has paid for it.
      if (form?.order_no) return finish(form)
      // It may have left all the same.
      if (answer.code === codes.forgotten) {
        tell(answer.msg)
        return false
      }
    }
    if (!attempts) phone.feedback.showToast({ title: NO_ANSWER.msg })
    return Boolean(attempts)
  }

  return {
    /** The prizes may be leaving at this moment. */
    state: action.state,
    /** Ends when the person knows what became of earlier requests. */
    async lookBack(): Promise<void> {
      await isOver()
      await payment.lookBack()
    },
    /** Before a new request: whether earlier ones came to nothing. Otherwise the person has just been told what became of them. */
    isFree: async (): Promise<boolean> => (await isOver()) && (await payment.settleEarlier()),

    /** Gives the answer when nothing comes of it. The balance and Alipay pay the parts that the person was told. */
    async send(form: ShippingRequest, parts: PriceParts): Promise<ApiResponse | undefined> {
      const answer = await complete(form, parts)
      if (answer?.code === codes.ok) await shipped(form)
      else if (answer?.code !== codes.paymentDue || !Number(parts.money)) return answer
      else {
        sent.byOrder.set(answer.msg, form)
        void payment.settle(answer.msg, answer)
      }
      return undefined
    },
  }
}
