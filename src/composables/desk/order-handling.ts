import { tell, useAction } from '@/composables/asking/action'
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import type { Value } from '@/domain/answers'
import { is } from '@/domain/flags'
import { toCents } from '@/domain/money/money'
import type { DeskClaim, DeskOrder } from '@/domain/sales/desk-order'
import { ownClaimStates, ownClaimTypes, claimDecisions } from '@/domain/sales/own-claim'
import { sendTypes } from '@/domain/sales/own-order'
import { phone } from '@/kit'
import { claimFields, isAgreed, isReceived, returnFields } from './claim-fields'
import { useDecision } from './decision'
import type { DeskRecord } from './fields'

type CancelledOrder = Pick<DeskOrder, 'id' | 'is_pay' | 'cancel_status'>

type Decided = Record<'status' | 'content', Value> & { refund_price?: Value }

const missingAnswer = ({ content }: DeskRecord) => (String(content).trim() ? undefined : '请填写拒绝理由')

/** What the shop does with orders and with what people want back of them; `done` follows, the record has changed then. */
export function useOrderHandling(done: () => unknown) {
  const decision = useDecision({ mask: '提交中' })
  const action = useAction()

  /** Names the state that it was decided in: the order may be paid for or wanted after all by now. */
  async function cancel({ id, is_pay, cancel_status }: CancelledOrder): Promise<void> {
    const data = { id, is_pay, cancel_status }
    const answer = await action.send({ url: api.app_admin.order_cancel, method: 'POST', data }, { mask: '提交中' })
    if (answer) tell(answer.msg)
    // A refusal means that the order is no longer what the screen shows.
    await done()
  }

  /** What is decided, of a claim as it is shown. */
  const asked = ({ id, status }: DeskClaim, decided: Decided) =>
    prepared({ url: api.app_admin.order_refund, method: 'POST', data: { id, ...decided }, parts: { state: String(status) } })

  /** What was shown is out of date, and with it the question. */
  function refused(): unknown {
    decision.open = false
    return done()
  }

  /** The goods are at the shop: their buyer gets the money, or others of the same kind. Or nothing has come, whatever the buyer says. */
  function takeBack(claim: DeskClaim): void {
    const { id, type, order_id, send_type } = claim
    const isExchange = is(type, ownClaimTypes.exchange)
    const isSent = isExchange && !is(send_type, sendTypes.pickup)
    const exchange = isSent ? '确认收到后寄出换新商品' : '确认收到后，买家可到店领取换新商品'
    decision.ask({
      title: '确认收货',
      text: `是否已收到买家寄回的商品？${isExchange ? exchange : '确认收到后将退款给买家'}`,
      fields: returnFields,
      record: { status: claimDecisions.received, content: '' },
      refuse: (record) => (isReceived(record) ? undefined : missingAnswer(record)),
      send(record) {
        const { status, content } = record
        return isSent && isReceived(record) ? undefined : asked(claim, { status, content })
      },
      refused,
      done: (answer) => (answer ? done() : phone.pages.open('/pages/app_admin/send/send', { id: order_id, order_refund_id: id })),
    })
  }

  function settle(claim: DeskClaim): void {
    if (is(claim.status, ownClaimStates.returning)) return takeBack(claim)
    const { type, refund_price, refund_type_text, cause } = claim
    const isWhole = is(claim.is_whole)
    const pays = !isWhole && !is(type, ownClaimTypes.exchange) && Number(refund_price) > 0
    const words = [cause && `申请原因：${cause}`, isWhole && `商品尚未发出，同意后全额退款￥${refund_price}`]
    decision.ask({
      title: `处理${refund_type_text}申请`,
      text: words.filter(Boolean).join('。'),
      fields: claimFields(pays),
      record: { status: claimDecisions.agree, refund_price: pays ? refund_price : '', content: '' },
      refuse(record) {
        if (!isAgreed(record)) return missingAnswer(record)
        if (pays && !(Number(record.refund_price) > 0)) return '请输入退款金额'
        if (pays && !/^\d+(\.\d{1,2})?$/.test(String(record.refund_price))) return '退款金额最多两位小数'
        return pays && toCents(record.refund_price) > toCents(refund_price) ? `最多可退款${refund_price}` : undefined
      },
      send: ({ status, refund_price, content }) => asked(claim, { status, refund_price, content }),
      refused,
      done,
    })
  }

  return { decision, cancel, settle }
}
