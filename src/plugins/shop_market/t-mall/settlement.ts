import { computed, reactive, ref } from 'vue'
import type { PieceId } from '@/composables/advancement'
import { useLatest } from '@/composables/asking/latest'
import { useRenewed } from '@/composables/asking/renewed'
import { useCheckout } from '@/composables/checkout'
import { usePayMethods } from '@/composables/orders/pay-methods'
import { usePayment } from '@/composables/orders/payment'
import { useLife } from '@/composables/page/life'
import type { Heard } from '@/composables/page/tell-page'
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { NO_ANSWER, request } from '@/core/asking/request'
import { RED } from '@/core/dialogs'
import { codes } from '@/domain/api-response'
import { inYuan, toCents } from '@/domain/money/money'
import { phone } from '@/kit'
import { expecting } from '@/kit/blank-pages'
import { usePage } from '@/kit/page-hooks'
import { appIdentity } from '@/siteinfo'

const SHOP = 'pages/web/web-tmall'
const TIME_TO_READ = 800

/** As orders tell whether a purse pays, and what pays the whole: prizes, or purses and money. */
const YES = 1
const NO = 2
export const waysToPay = { prizes: 1, money: 2 } as const

/** What the purses take off an order, and what that leaves. */
interface Trail {
  /** What they have for this order, with what it has set aside already. */
  has_balance: number | string
  has_integral: number | string
  use_balance: number | string
  use_integral: number | string
  need_pay: boolean
  order_amount: number | string
  trade_time: string
}

/** Back to the partner's shop, which looks after its orders again. */
function land(): void {
  const below = phone.pages.stack().at(-2)
  if (below?.route === SHOP) phone.pages.back()
  else void phone.pages.redirect(`/${SHOP}`)
}

/** Pays an order of the partner's shop, without the screen. */
export function useSettlement() {
  const page = usePage()
  const life = useLife()
  const latest = useLatest()
  const pricing = useRenewed()
  const methods = usePayMethods()
  /** The pieces that pay it; the page where they are chosen puts them here. */
  const material = ref<Heard['plugins/shop_market/t-mall/t-mall']['material']>([])
  const state = reactive({
    orderNo: '',
    cash: 0 as number | string,
    points: 0 as number | string,
    useBalance: NO,
    useIntegral: NO,
    payType: waysToPay.money as number,
    /** The last figures; good for what is on display only while `isPriced`. */
    trail: undefined as Trail | undefined,
    isPriced: false,
    /** The servers have said why there are no figures. */
    isRefused: false,
  })
  const byPrizes = computed(() => state.payType === waysToPay.prizes)
  /** What is left to pay by the last figures, in yuan: nothing besides prizes. */
  const total = computed(() => {
    const { order_amount = 0, use_balance = 0, use_integral = 0 } = state.trail ?? {}
    return inYuan(byPrizes.value ? 0 : toCents(order_amount) - toCents(use_balance) - Number(use_integral))
  })
  /** What the page says about the purses. */
  const parts = () => {
    const { use_balance: cash = 0, use_integral: points = 0 } = state.trail ?? {}
    return { cash, points, money: total.value }
  }

  const purses = computed(() => ({
    cash: state.trail?.has_balance ?? state.cash,
    points: state.trail?.has_integral ?? state.points,
  }))

  const terms = () => ({
    order_no: state.orderNo,
    pay_type: state.payType,
    use_integral: state.useIntegral,
    use_balance: state.useBalance,
  })

  async function price(isCurrent: () => boolean): Promise<void> {
    Object.assign(state, { isPriced: false, isRefused: false })
    const data = { ...terms(), material: material.value }
    const shape = { order_amount: 0 } as const
    const asked = request({ url: api.newHome.tmallTrail, method: 'POST', data, shape })
    const answer = await (state.trail ? asked : expecting(asked, page))
    if (!isCurrent()) return
    if (answer.code === codes.ok) {
      state.trail = answer.data
      state.isPriced = true
      return
    }
    state.isRefused = true
    phone.feedback.showToast({ title: answer.msg, mask: true })
  }
  const tmallTrail = () => pricing.run(price)

  async function getMarketBalance(): Promise<void> {
    const answer = await latest(life.need({ url: api.question.wallets }))
    if (answer.code !== codes.ok || !answer.data) return
    Object.assign(state, { cash: answer.data.market_balance, points: answer.data.use_integral_num })
  }

  /** Prizes are to pay the whole. */
  function takePrizes(chosen: PieceId[]): void {
    Object.assign(state, { payType: waysToPay.prizes, useBalance: NO, useIntegral: NO })
    material.value = chosen
  }

  const name = () => `tmall/${state.orderNo}`
  const payment = usePayment({
    follows: ({ purchase }) => purchase === name(),
    result: (order_no) => request({ url: api.newHome.result, method: 'POST', data: { order_no } }),
    async onOutcome(outcome) {
      if (outcome.state === 'unpaid') return
      const msg = outcome.state === 'done' ? outcome.answer.msg : outcome.state === 'refused' ? outcome.msg : ''
      await life.keep(phone.feedback.showModal({ title: msg || '支付结果确认中，请稍后查看', showCancel: false }))
      land()
    },
  })

  const checkout = useCheckout({
    get belongsTo() {
      return { purchase: name() }
    },
    mask: '支付中',
    confirmColor: RED,
    accept: [codes.webPayment],
    settleEarlier: payment.settleEarlier,
    async complete() {
      await pricing.ended()
      if (!state.isPriced) await tmallTrail()
    },
    obstacle() {
      // The person has been told why the servers refuse.
      if (!state.isPriced) return state.isRefused || NO_ANSWER.msg
      return !byPrizes.value && state.trail?.need_pay ? methods.obstacle : undefined
    },
    question: () => (byPrizes.value ? '是否确认支付\n(超出部分退回至岚豆)' : '是否确认支付'),
    order: () =>
      prepared({
        url: api.newHome.createOrder,
        method: 'POST',
        data: {
          ...terms(),
          material: material.value.join(','),
          pay_way: methods.pay_type,
          platform: 'app',
          app_id: appIdentity.appid,
        },
        total: state.trail?.order_amount,
        ...(!byPrizes.value && { parts: parts() }),
      }),
    end: { after: TIME_TO_READ, to: land },
    onOrdered: (answer) => void payment.settle(answer.msg, answer, { title: '查询中' }),
    onRefused() {
      void getMarketBalance()
      void tmallTrail()
    },
  })

  return {
    material,
    state,
    methods,
    checkout,
    byPrizes,
    total,
    purses,
    isBusy: computed(() => checkout.state.busy || payment.state.busy),

    load(orderNo: string): void {
      state.orderNo = orderNo
      void getMarketBalance()
      void methods.getPayMethods()
      void tmallTrail()
    },
    tmallTrail,
    /** A purse is ticked or not, or a way to pay the rest is chosen: prizes don't pay any more. */
    changeMethod(kind: 'dou' | 'integral' | string): void {
      state.payType = waysToPay.money
      material.value = []
      if (kind === 'dou') state.useBalance = state.useBalance === YES ? NO : YES
      else if (kind === 'integral') state.useIntegral = state.useIntegral === YES ? NO : YES
      else methods.getElemnt(kind)
      void tmallTrail()
    },
    takePrizes,
    /** They are chosen on a page of their own. */
    choosePrizes(): void {
      takePrizes([])
      const price = state.trail?.order_amount
      void phone.pages.open('/plugins/shop_market/tmall-advanced/tmall-advanced', { order_no: state.orderNo, price })
    },
    /** Who comes back without prizes pays with money. */
    comeBack(): void {
      if (!byPrizes.value || material.value.length) return
      state.payType = waysToPay.money
      void tmallTrail()
    },
  }
}
