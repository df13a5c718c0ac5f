/*
 * Plays the payment app: fetches the bill for an order, lets the person choose how paying ends,
 * and turns that choice into success, a rejection, a delay or no answer.
 */
import { askPhoneService } from './phone-services'
import { askPhone } from './phone-sheet'
import type { Cashier } from './shell'

const apps = { alipay: '支付宝', wxpay: '微信' }
const LATE_ANSWER = 8000

export const cashier: Cashier = {
  async requestPayment({ provider, orderInfo }) {
    const bill = { provider, order: orderInfo }
    const { subject, amount } = await askPhoneService<{ subject: string; amount: string }>('bill', bill)
    const choice = await askPhone({
      app: apps[provider],
      title: subject,
      amount,
      choices: [
        { label: '确认付款', value: 'pay', kind: 'main' },
        { label: '取消付款', value: 'cancel' },
        { label: '付款失败', value: 'fail', kind: 'quiet' },
        { label: '付款后无回应', value: 'silent', kind: 'quiet' },
        { label: '付款后回应很慢', value: 'late', kind: 'quiet' },
      ],
    })
    if (choice === 'cancel') throw { errMsg: 'requestPayment:fail cancel' }
    if (choice === 'fail') throw { errMsg: 'requestPayment:fail 余额不足' }
    // Reached by the silent and late choices too: they count as paid, and only the app's answer is
    // missing or 8000 ms late.
    await askPhoneService('pay', bill)
    // Never settles, so the caller waits forever.
    if (choice === 'silent') await new Promise<never>(() => {})
    if (choice === 'late') await new Promise((answer) => setTimeout(answer, LATE_ANSWER))
  },
}
