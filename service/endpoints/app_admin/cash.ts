/*
 * Lists requests to cash out and takes them through a decision and then a payment. `cash_save`
 * agrees or declines, while `cash_apply` and `close_finance` both end in `world.cashOuts.pay`, the
 * first after checking the way of payment. All three fetch the request through `cashOutIn`, which
 * hands the state it finds to `agree` before anything changes.
 */
import type { Value } from '../../../src/domain/answers'
import { localDateTime } from '../../../src/domain/dates'
import { cashOutStates } from '../../../src/domain/money/cash-out'
import { inYuan } from '../../../src/domain/money/money'
import { finder } from '../../../src/domain/search'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { cashOutKinds, type CashOut, type Receiving } from '../../world/money/cash-outs'
import { refuse } from '../../world/refusal'

const payTypes: Record<Receiving['way'], string> = { weixin: '微信线下转账', alipay: '支付宝转账', bank: '银行线下转账' }
const ALIPAY = 1
const WEIXIN = 3
/**
 * Stands for no filter by state. It is negative because a state of 0 must remain something one can
 * ask for.
 */
const ALL = -1

/**
 * The fee comes out of the amount and isn't added to it: 10000 with a fee of 100 shows a price of
 * 100 yuan and 99 to be paid out.
 */
const record = ({ id, person, amount, fee, receiving, state, reason, paidAt }: CashOut) => {
  const { way, name, number, bank = '' } = receiving
  return {
    id,
    status: state,
    type: way,
    money: inYuan(amount - fee),
    finance_type: way === 'bank' ? '仅限银行卡' : '不限',
    pay_type: payTypes[way],
    user: { avatar: person.avatar, user_id: person.id, nickname: person.nickname },
    cash: { price: inYuan(amount), service_charge: inYuan(fee), actual_price: inYuan(amount - fee) },
    extra: { name, mobile: number, bank_name: bank },
    content: { reject_content: reason },
    time: { remittance_at: paidAt === undefined ? '' : localDateTime(paidAt) },
  }
}

/** The application, if it is of the kind that the person at the desk has before them, and stands as they see it. */
function cashOutIn({ world, number, agree }: Call<{ id: Value }>, kind?: string): CashOut {
  const found = world.cashOuts.find(number('id'))
  // Checked only where the caller names a kind; `close_finance` names none and takes a request of
  // either sort.
  if (kind !== undefined && found.kind !== kind) refuse('申请不存在')
  agree({ state: String(found.state) })
  return found
}

export const cash = {
  cash_tabs: () => Object.entries(cashOutKinds).map(([key, plugin]) => ({ key, plugin })),
  cash({ world, text, number }: Call<{ keyword: Value; model_type: Value; page: Value; status: Value }>) {
    const isNamed = finder(text('keyword'))
    // An empty status means all, but '0' is a non-empty text and goes through as the number 0.
    const wanted = Number(text('status') || ALL)
    const found = world.cashOuts
      .all()
      .filter(({ kind, state }) => kind === text('model_type') && (wanted === ALL || state === wanted))
      .filter(({ no, person }) => isNamed(no, person.nickname))
    return { list: pageOf(found, number('page', 1)).rows.map(record) }
  },
  cash_save(call: Call<{ content: Value; id: Value; model_type: Value; status: Value }>) {
    const { world, number, text } = call
    const cashOut = cashOutIn(call, text('model_type'))
    const wanted = number('status')
    if (wanted === cashOutStates.refused) world.cashOuts.decline(cashOut, text('content').trim())
    else if (wanted === cashOutStates.agreed) world.cashOuts.agree(cashOut)
    else refuse('请选择处理结果')
    // It leaves the list that it was decided in.
    const tab = cashOut.kind === 'blind_box' ? '待打款' : '未打款'
    return answer({ msg: wanted === cashOutStates.agreed ? `已通过，可在“${tab}”中打款` : '已驳回' })
  },
  cash_apply(
    call: Call<{ content: Value; id: Value; model: Value; pay_type_id: Value; refund_price: Value; status: Value; type: Value }>,
  ) {
    const { world, number, text } = call
    const cashOut = cashOutIn(call, text('model'))
    const way = number('type')
    if (way !== WEIXIN && way !== ALIPAY) refuse('请选择打款方式')
    // The order decides the message: Alipay for anybody without it stops here, so the next line
    // meets bank receivers only when WeChat was chosen. An Alipay receiver may still be paid by
    // WeChat.
    if (way === ALIPAY && cashOut.receiving.way !== 'alipay') refuse('该用户未绑定支付宝')
    if (cashOut.receiving.way === 'bank') refuse('该用户仅限银行卡收款，请选择线下打款')
    // The chosen way has done its work by now; `pay` is given the request alone.
    world.cashOuts.pay(cashOut)
    return answer({ msg: '打款成功' })
  },
  close_finance(call: Call<{ content: Value; id: Value }>) {
    call.world.cashOuts.pay(cashOutIn(call))
    return answer({ msg: '已确认线下打款' })
  },
} satisfies Handlers
