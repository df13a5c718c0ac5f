import { useAction } from '@/composables/asking/action'
import { useRecord } from '@/composables/asking/record'
import { loginFirst } from '@/composables/login-first'
import { usePayment } from '@/composables/orders/payment'
import { api } from '@/core/asking/api'
import { deeds, type Deed } from '@/core/asking/deeds'
import { request } from '@/core/asking/request'
import { ask } from '@/core/dialogs'
import type { DataOf } from '@/domain/answers'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'

export type CardOnSale = DataOf<'question.getCardDetail'>

const BOUGHT = '恭喜你，购买成功！'
const FAILED = '非常抱歉，你购买失败啦~'
const UNKNOWN = '支付结果确认中，请稍后查看'
const TIME_TO_READ = 2000
const PAYMENT = '/pages/balance/order_pay/order_pay'

/** How a payment outside the app ended; "ask" when it came back without a word. */
const payStatus = { paid: 1, failed: 2, ask: 'ask' } as const

/** A member card on sale, from the first look to the payment page, and what becomes of it there. */
export function useCardPurchase() {
  let cardID: number | string = ''
  /** The last order made here. */
  let pay_id = ''
  const isOwn = ({ order_no }: Deed) => order_no === pay_id
  const card = useRecord<CardOnSale>()
  const action = useAction()
  const tell = (title: string) => phone.feedback.showToast({ title, duration: TIME_TO_READ, mask: true })

  function load(id = cardID): void {
    cardID = id
    const shape = { name: '', price: 0 } as const
    void card.take(() => request({ url: api.question.getCardDetail, data: { card_id: cardID }, shape }))
  }
  function tellBought(): void {
    tell(BOUGHT)
    load()
  }

  /** Who comes back from the payment page before anybody knows whether they have paid hears it here, and before they buy another card. */
  const payment = usePayment({
    follows: isOwn,
    result: (order) => request({ url: api.payment.quick_pay_result, data: { pay_id: order } }),
    onOutcome(outcome) {
      if (outcome.state === 'done') tellBought()
      else if (outcome.state === 'refused') tell(`${FAILED}${outcome.msg}`)
      else if (outcome.state === 'open') tell(UNKNOWN)
    },
  })

  return {
    card,
    action,
    load,

    /** The person is back from a payment outside the app. */
    async comeBack(status: number | string): Promise<void> {
      if (status === payStatus.paid) {
        deeds.end(isOwn)
        tellBought()
      } else if (status === payStatus.failed) tell(FAILED)
      else if (status === payStatus.ask) {
        await payment.lookBack()
        if (payment.mayHaveNews()) tell(UNKNOWN)
      }
    },

    /** The button "立即购买". */
    async buy(): Promise<void> {
      if (!loginFirst()) return
      const { confirm } = await ask('是否确认购买？\n购买后请到“我的－会员卡包”激活')
      if (!confirm || !(await payment.settleEarlier())) return
      const mask = { mask: '支付中' }
      const allowed = { url: api.new_recharge.get_jump_info, method: 'POST' as const, data: { appid: appIdentity.appid } }
      if (!(await action.send(allowed, mask))) return
      const data = { id: cardID, pay_price: card.value?.price, send_price: 0 }
      const how = { ...mask, onRefused: () => load() }
      const answer = await action.send({ url: api.question.monthlyOrderCreate, method: 'POST', data }, how)
      if (!answer) return
      pay_id = answer.data.pay_id
      void phone.pages.open(PAYMENT, { pay_id: pay_id, fromType: 'cardsPay' })
    },
  }
}
