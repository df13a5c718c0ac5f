/*
 * Takes a bill from the choice of a pay way to its settlement. get_payments offers the ways,
 * pay_data starts the chosen one, and a bank card then needs quick_pay_confirm with the serial
 * that pay_data handed out. quick_pay_result tells how the bill stands afterwards. The bill's
 * number links the calls: it comes in as id and goes on as out_trade_no or pay_id.
 */
import type { Value } from '../../../src/domain/answers'
import { codes } from '../../../src/domain/api-response'
import { inYuan } from '../../../src/domain/money/money'
import { answer, type Call, type Handlers } from '../../handler'
import { orderText } from '../../world/money/bank'
import { checkWay, isServed, type AppWay } from '../../world/money/pay-accounts'
import { refuse } from '../../world/refusal'

interface PayWay {
  key: AppWay
  name: string
  icon: string
}

/**
 * Stands apart from the list because get_payments offers it alone when there is no bill.
 */
const alipay: PayWay = { key: 'app_alipay', name: '支付宝支付', icon: '/img/icon/alipay-round.png' }
const ways: PayWay[] = [
  { key: 'app_wechat', name: '微信支付', icon: '/img/icon/wechat-round.png' },
  alipay,
  { key: 'quick_pay', name: '银行卡支付', icon: '/img/icon/card-round.png' },
]

/** Whatever has a bill is paid here, in any way; what it was for follows by itself. */
export const payBills = {
  /** Without a bill: what every purchase in the app can be paid with. */
  get_payments({ world, me, text }: Call<{ appid?: Value; id?: Value; type?: Value }>) {
    const served = (all: PayWay[]) => all.filter(({ key }) => isServed(world.payAccounts, key))
    if (!text('id')) return { list: served([alipay]) }
    return { list: served(ways), amount: inYuan(world.bank.due(me(), text('id')).cents) }
  },
  pay_data({ world, me, text, number, origin }: Call<{ appid: Value; bank_card_id: Value; id: Value; pay_type: Value }>) {
    const bill = world.bank.due(me(), text('id'))
    const way = checkWay(world.payAccounts, text('pay_type'))
    // Comes before the choice of way, so it also runs when the person turns from a card to WeChat
    // or Alipay.
    world.cardPayments.drop(bill.number)
    if (way === 'app_wechat') return { provider: 'wxpay' as const, orderInfo: world.bank.weixin(orderText(bill)) }
    if (way === 'app_alipay') return { pay_html: `${origin}/phone/cashier?out_trade_no=${bill.number}` }
    // Any way but the two above ends here. The serial goes out as req_seq_id, and
    // quick_pay_confirm needs it back together with pay_id.
    const { serial, tail } = world.cardPayments.begin(me(), bill.number, number('bank_card_id'))
    return { req_seq_id: serial, pay_id: bill.number, msg: `尾号${tail}的验证码已发送，体验环境请输入123456` }
  },
  quick_pay_confirm({ world, me, text }: Call<{ pay_id: Value; req_seq_id: Value; sms_code: Value }>) {
    const isPaid = world.cardPayments.confirm(me(), text('pay_id'), text('req_seq_id'), text('sms_code'))
    return answer(isPaid ? { msg: '支付成功' } : { code: codes.unconfirmed, msg: '银行处理中，请稍候' })
  },
} satisfies Handlers

export const payment = {
  quick_pay_result({ world, me, text }: Call<{ pay_id: Value }>) {
    const { paidAt, check, refunded, cents } = world.bank.own(me(), text('pay_id'))
    // Has to come before the look at paidAt, or a bill that was paid and then wholly refunded
    // would count as a success. A part refund, say 2000 of 5000 cents, passes on to the next line.
    if (refunded === cents) refuse('订单已关闭，款项已原路退回')
    if (paidAt) return { bank_desc: '支付成功' }
    // Runs for unpaid bills only. paidAt was read before it and is not read again, so this call
    // answers "unconfirmed" whatever the check finds; the next call reads the bill anew.
    check?.()
    return answer({ code: codes.unconfirmed, msg: '订单尚未支付' })
  },
} satisfies Handlers
