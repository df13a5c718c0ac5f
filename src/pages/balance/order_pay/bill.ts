import { computed, reactive } from 'vue'
import { tell, useAction } from '@/composables/asking/action'
import { useLatest } from '@/composables/asking/latest'
import { useRecord } from '@/composables/asking/record'
import { PAY_IN_APP } from '@/composables/orders/pay-methods'
import { usePayment, type Outcome } from '@/composables/orders/payment'
import { useLife } from '@/composables/page/life'
import { tellPage } from '@/composables/page/tell-page'
import { api } from '@/core/asking/api'
import { deeds } from '@/core/asking/deeds'
import { request } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { askWhetherNew } from '@/core/logins/new-user'
import { reloadLimits } from '@/core/logins/session'
import { PAGE_WAITS, PAID } from '@/core/payment-page'
import type { DataOf } from '@/domain/answers'
import { codes, type ApiResponse } from '@/domain/api-response'
import { MINUTE, SECOND } from '@/domain/dates'
import type { PaymentMethod } from '@/domain/draws/draw'
import { ownStates } from '@/domain/sales/own-order'
import { phone } from '@/kit'
import { isCancelled } from '@/kit/other-apps'
import { onPage } from '@/kit/page-hooks'
import { restTaps } from '@/kit/taps'
import { store } from '@/store'

const WALLET = '/pages/balance/balance?type=balance'
const ORDERS = '/pages/order/index/index'
const CARD_PAGE = 'plugins/benefitCenter/cardsPay/cardsPay'
const MEMBER_CARD = 'cardsPay'

/** Banks take their time: whoever closes their page too early may have paid all the same. */
const LOOK_AGAIN = 3 * SECOND
const BANKS_ARE_DONE = 2 * MINUTE

/** These say by their key how they are paid; every other way is a bank card. */
const OTHER_APPS = ['微信支付', '支付宝支付']
const BANK_CARD = 'quick_pay'
const WEB_PAGE = 'app_alipay'

export interface BankCard {
  id: number | string
  bank_name: string
  card_id: string
}

/** What a payment begins with, where that is told by `Key`. */
type Begun<Key extends string> = Extract<DataOf<'new_recharge.pay_data'>, Record<Key, unknown>>

/** By which the chosen card is known: its last digits first. */
export const labelOf = ({ card_id, bank_name }: BankCard): string => `${card_id}${bank_name}`

/** What the phone's cashier is asked for a bill that is handed out already. */
const asBill = (order_str: unknown): ApiResponse => ({ code: codes.paymentDue, msg: '', data: { order_str } })

/** An order that is there already, and everything that can be done to have it paid. */
export function useBill() {
  const action = useAction()
  const confirming = useAction()
  const offer = useRecord<{ list: PaymentMethod[]; amount?: number | string }>({ mask: '加载中', refusal: 'silent' })
  const state = reactive({
    payId: '',
    fromType: '',
    /** The chosen way: its name, or the label of a bank card. */
    chooseImg: '',
    pay_key: '',
    bankCardId: '' as number | string,
    bank_list: [] as BankCard[],
    /** What a code by text message belongs to. */
    reqseqId: '',
    payTypeId: '' as number | string,
    popShow: false,
    /** The web page on which the order is being paid. */
    url: '',
  })
  /** Asked for together with the ways to pay, which they would push down later; and again whenever there may be one more. */
  const life = useLife()
  const latest = useLatest()
  onPage('show', async () => {
    const answer = await latest(life.need({ url: api.new_recharge.check_quick_bind }))
    const cards: BankCard[] = (answer.code === codes.ok && answer.data?.user_card_list) || state.bank_list
    if (offer.value && cards.length !== state.bank_list.length) restTaps()
    state.bank_list = cards
  })

  /** Ends the payment on the web page. */
  let leaveWebPage = () => {}

  /** Without an app to ask for the money, what the web and the bank can do by themselves. */
  const ways = computed(() =>
    (offer.value?.list ?? []).filter(({ key }) => phone.cashier || key === WEB_PAGE || key === BANK_CARD),
  )

  const isForCard = () => state.fromType === MEMBER_CARD
  const result = (pay_id: string) => request({ url: api.payment.quick_pay_result, data: { pay_id } })
  const payment = usePayment({
    follows: ({ order_no }) => order_no !== undefined && order_no === state.payId,
    result,
    onOutcome: show,
  })

  /** The money is on its way, or what came of it: nobody should leave now. */
  const isPaying = computed(() => confirming.state.busy || payment.state.busy)

  async function show(outcome: Outcome<ApiResponse<{ bank_desc: string } | null>>): Promise<void> {
    if (outcome.state === 'unpaid') return void tell(outcome.msg ?? '')
    if (outcome.state === 'done') return land(outcome.answer.data?.bank_desc ?? '')
    const msg = outcome.state === 'refused' ? outcome.msg : '支付结果确认中，请稍后查看'
    if (store.state.payment.resolve) return leave({ errMsg: msg })
    await inform(msg, { title: '提示' })
    if (outcome.state === 'refused') loadAgain()
  }

  /** Goes back to whoever waits, with the news. */
  function leave(end: { errMsg: string }): void {
    const { resolve } = store.state.payment
    store.commit('payment/resolve', null)
    phone.pages.back()
    resolve?.(end)
  }

  const isPaidByPhone = () => !['', WEB_PAGE, BANK_CARD].includes(state.pay_key)

  /** The order is paid: whatever follows, nobody is asked to pay it again. */
  function land(words: string): void {
    // They hear it now, and not again from the page that they come to.
    deeds.end(({ order_no }) => order_no === state.payId)
    if (Number(store.state.cart.is_new_user) === 1) void askWhetherNew()
    void reloadLimits()
    if (store.state.payment.resolve) return leave({ errMsg: PAID })
    const stack = phone.pages.stack()
    const depth = stack.findLastIndex(({ route }) => route === CARD_PAGE)
    if (isForCard() && depth >= 0 && !isPaidByPhone()) {
      // What was paid outside the app is told by the card's own page.
      const isTold = state.pay_key !== BANK_CARD && tellPage(CARD_PAGE, { isPayStatus: 1 }, stack[depth])
      phone.pages.back(stack.length - 1 - depth)
      if (isTold) return
    } else if (state.fromType === PAGE_WAITS) {
      // The page below has forgotten what it was to do next.
      if (stack.length > 1) phone.pages.back()
      void phone.pages.redirect(ORDERS, { status: ownStates.paid })
    } else void phone.pages.redirect(WALLET)
    tell(words)
  }

  /** Until the person does something else about it. */
  function waitForBank(): void {
    const stop = life.every(LOOK_AGAIN, async () => {
      const isLeft = () => isPaying.value || action.state.busy || Boolean(state.url)
      if (isLeft()) return stop()
      const answer = await result(state.payId).catch(() => undefined)
      if (isLeft() || (answer?.code !== codes.ok && answer?.code !== codes.paymentDue)) return
      stop()
      void payment.settle(state.payId)
    })
    life.after(BANKS_ARE_DONE, stop)
  }

  const roads: Record<string, (data: any) => unknown> = {
    async [WEB_PAGE]({ pay_html }: Begun<'pay_html'>) {
      state.url = pay_html
      const isLeft = new Promise<void>((resolve) => (leaveWebPage = resolve))
      const { state: end } = await payment.settle(state.payId, asBill(pay_html), { cashier: () => isLeft })
      if (end === 'unpaid') waitForBank()
    },
    [BANK_CARD]({ req_seq_id, pay_id, msg }: Begun<'req_seq_id'>) {
      Object.assign(state, { reqseqId: req_seq_id, payTypeId: pay_id, popShow: true })
      tell(msg)
    },
    async phone(data: Begun<'provider'>) {
      const { cashier: app } = phone
      if (!app) return tell(PAY_IN_APP)
      let hasDeclined = false
      const cashier = () =>
        payment.payThrough(app, data).catch((failure) => {
          hasDeclined = isCancelled(failure)
          throw failure
        })
      const { state: end } = await payment.settle(state.payId, asBill(data), { cashier })
      if (end === 'unpaid' && hasDeclined) tell('取消支付')
    },
  }

  const mask = '支付中'

  function load(): void {
    // Asking again wouldn't help.
    if (!state.payId) return offer.miss('订单不存在')
    void offer.take(
      request({
        url: api.new_recharge.get_payments,
        data: { id: state.payId, appid: '', type: 0 },
        shape: { list: [{ name: '' }], amount: 0 },
      }),
    )
  }

  /** The order, or the chosen way, may be gone meanwhile. */
  function loadAgain(): void {
    Object.assign(state, { chooseImg: '', pay_key: '', popShow: false })
    load()
  }

  return reactive({
    state,
    offer,
    ways,
    payment,
    action,
    isPaying,
    load,

    choose(label: string, key: string, card?: BankCard): void {
      Object.assign(state, { chooseImg: label, pay_key: key }, card && { bankCardId: card.id })
    },

    /** The button "去支付". */
    async pay(): Promise<void> {
      if (!state.chooseImg) return void inform('请选择支付方式', { title: '提示' })
      if (!OTHER_APPS.includes(state.chooseImg)) state.pay_key = BANK_CARD
      if (payment.state.busy || !(await payment.settleEarlier())) return
      state.reqseqId = ''
      const { payId: id, pay_key: pay_type, bankCardId: bank_card_id } = state
      const data = { pay_type, id, bank_card_id, appid: '' }
      // Nobody pays for a card that is sold out.
      const how = { mask, onRefused: loadAgain }
      if (isForCard() && !(await action.send({ url: api.question.checkMonthlyStock, data }, how))) return
      const answer = await action.send({ url: api.new_recharge.pay_data, data }, how)
      if (!answer) return
      tell(answer.msg)
      void (roads[pay_type] ?? roads.phone)(answer.data)
    },

    /** The person has typed the bank's code. */
    async confirm(sms_code: string): Promise<void> {
      if (isPaying.value || !(await payment.settleEarlier()) || isPaying.value) return
      const data = { req_seq_id: state.reqseqId, sms_code, pay_id: state.payTypeId }
      const answer = await confirming.send(
        { url: api.new_recharge.quick_pay_confirm, data },
        { mask, accept: 'all', refusal: 'silent' },
      )
      if (!answer) return void payment.settle(state.payId)
      if (answer.code === codes.ok || answer.code === codes.unconfirmed) void payment.await(state.payId)
      else tell(answer.msg)
    },

    /** The person is back from the web page, with or without having paid there. */
    closeWebPage(): void {
      state.url = ''
      if (payment.state.order_no) leaveWebPage()
      else void payment.lookBack()
    },
  })
}

export type Bill = ReturnType<typeof useBill>
