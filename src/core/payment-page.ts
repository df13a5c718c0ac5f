import { phone } from '@/kit'
import { store } from '@/store'

const PAYMENT_PAGE = '/pages/balance/order_pay/order_pay'
export const PAID = '支付成功！'
/** The page below goes on once the order is paid, or the payment page in its place when the app has started anew meanwhile. */
export const PAGE_WAITS = 'order'

export interface PaymentEnd {
  /** What became of it, in words for the person; empty when there is nothing to tell. */
  errMsg: string
}

export const paymentPage = {
  /**
   * Has an order paid on the payment page, and comes back from there. Rejected when the person returns without having paid,
   * as far as anybody knows: the order itself may know better by now.
   */
  async pay(pay_id: number | string): Promise<PaymentEnd> {
    if (!(await phone.pages.open(PAYMENT_PAGE, { pay_id, fromType: PAGE_WAITS }))) throw { errMsg: '' }
    return new Promise((resolve, reject) => {
      store.commit('payment/resolve', (end) => {
        store.commit('payment/resolve', null)
        if (end.errMsg === PAID) resolve(end)
        else reject(end)
      })
    })
  },
}
