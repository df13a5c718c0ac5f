import { tell, useAction } from '@/composables/asking/action'
import { usePackOrder } from '@/composables/orders/pack-order'
import { usePayment } from '@/composables/orders/payment'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { deeds } from '@/core/asking/deeds'
import { request, type ShownParts } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { token } from '@/core/logins/token'
import { codes, type ApiResponse } from '@/domain/api-response'
import { freightStates, type ShippingRequest } from '@/domain/parcels/freight'
import { without } from '@/domain/parcels/pack-order'
import { phone } from '@/kit'
import { perRun } from '@/kit/run'

/** What was sent, by the number of the order for its postage; only in memory, since it names an address. */
const sent = perRun(() => ({ byOrder: new Map<string, ShippingRequest>() }))

// Nobody sends for others what was theirs.
token.onChange(() => sent.byOrder.clear())

/** The person hears where the prizes are now: they have left the bag. */
export const tellShipped = () => phone.feedback.showToast({ title: '申请成功，可在“我的－待发货”查看', icon: 'success' })

const explain = (title: string, content = '') => void inform(content, { title })

/** The postage was paid, and its prizes were gone. */
const FAILED = '支付失败'

const asked = { url: api.blind_box.complete_order, method: 'POST' } as const

/**
 * Requests for shipping, from the tap until the prizes have left. They go on as they were sent, whatever has changed on the
 * page since. `onShipped` tells the person, and hears whether the pack order was still the same.
 */
export function useShippingRequest(onShipped: (form: ShippingRequest, isSame: boolean) => unknown) {
  const packOrder = usePackOrder()
  const action = useAction()
  const life = useLife()
  /** What nobody has answered yet. */
  let open: ShippingRequest | undefined

  const takeOut = ({ pack_order }: ShippingRequest) => packOrder.set(without(packOrder.items, JSON.parse(pack_order)))
  // Whoever leaves it at that doesn't ask for the same once more.
  life.own(() => open && takeOut(open))

  const payment = usePayment({
    follows: ({ order_no = '' }) => sent.byOrder.has(order_no),
    async result(order_no) {
      const shape = { status: 0 } as const
      const answer = await request({ url: api.blind_box.express_info, method: 'POST', data: { order_no }, shape })
      if (answer.code !== codes.ok || answer.data.status === freightStates.paid) return answer
      const isPending = answer.data.status === freightStates.pending
      return { ...answer, code: isPending ? codes.unconfirmed : codes.refused, msg: FAILED }
    },
    onOutcome(outcome, order_no, found) {
      if (outcome.state === 'done') return finish(order_no, found ? '' : outcome.answer.data.token)
      if (outcome.state === 'unpaid') tell(outcome.msg ?? '')
      else if (outcome.state === 'refused')
        explain(outcome.msg, outcome.msg === FAILED ? '赏品数量已变化，已付运费已原路退回' : '')
      else explain('待支付', '运费支付结果确认中，请稍后查看')
      return undefined
    },
  })

  async function complete(
    form: ShippingRequest,
    parts?: ShownParts,
    refusal: 'dialog' | 'silent' = 'dialog',
  ): Promise<ApiResponse | undefined> {
    open = form
    const belongsTo = { order_no: form.order_no || undefined }
    const how = { mask: '申请发货中', accept: 'all', refusal, belongsTo } as const
    const answer = await action.send({ ...asked, data: form, parts }, how)
    if (answer) open = undefined
    return answer
  }

  async function shipped(form: ShippingRequest): Promise<void> {
    open = undefined
    // Whoever knows that has nothing to hear of its postage.
    deeds.end(({ order_no }) => order_no === form.order_no)
    const isSame = form.pack_order === JSON.stringify(packOrder.items)
    takeOut(form)
    await onShipped(form, isSame)
  }

  /** The postage is paid, and the prizes have left with it. The request is completed where the person waits for that. */
  async function finish(order_no: string, paidToken: string): Promise<void> {
    const form = { ...sent.byOrder.get(order_no)!, order_no, token: paidToken }
    const answer = paidToken ? await complete(form, undefined, 'silent') : undefined
    if (answer && answer.code !== codes.ok) explain(answer.msg)
    else await shipped(form)
  }

  return {
    /** The prizes may be leaving at this moment. */
    state: action.state,
    /** Ends when the person knows what became of earlier requests. */
    lookBack: payment.lookBack,

    /** False where an earlier request has sent the prizes, or may still do so: the person has just been told. */
    async settleEarlier(): Promise<boolean> {
      const before = await action.lookBack(asked, { regardless: true }).catch(({ msg }) => void tell(msg))
      if (open && before?.answer?.code === codes.ok) {
        await shipped(open)
        return false
      }
      // The same bill for the postage is handed out again.
      const isOver = before?.mayBegin || before?.answer !== undefined
      return isOver && payment.settleEarlier()
    },

    /** Gives the answer when nothing comes of it. The balance and Alipay pay the parts that the person was told. */
    async send(form: ShippingRequest, parts: ShownParts): Promise<ApiResponse | undefined> {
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
