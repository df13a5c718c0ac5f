/*
 * Joins the priced order, the ways to pay, the confirmation and the payment into one checkout for
 * the market. `useMarketTrail` supplies the figures, the address and the terms; `useCheckout` is
 * given the steps from obstacle to question to order; and `usePayment` takes over when an order
 * was made but still has to be paid. Each route ends at the list of orders, on the tab that fits
 * the outcome. A refused order leads back to fresh figures instead.
 */
import { computed, reactive, watch } from 'vue'
import { useCheckout } from '@/composables/checkout'
import { usePayMethods } from '@/composables/orders/pay-methods'
import { usePayment } from '@/composables/orders/payment'
import { useLife } from '@/composables/page/life'
import { tellPage } from '@/composables/page/tell-page'
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { request } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { codes, type ApiResponse } from '@/domain/api-response'
import { preSaleKinds } from '@/domain/goods/market-goods'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'
import { useMarketTrail } from './trail'

const ORDERS = 'plugins/jingdong/vexo-shopping-status/vexo-shopping-status'
/** The tabs of the orders. */
const tabs = { toPay: 2, toSend: 3 } as const
const DEPOSIT = 1
/**
 * A method that isn't listed here is sent with an empty `pay_way`.
 */
const payWays: Record<string, number> = { app_wechat: 1, app_alipay: 2 }

/** Shows the orders, in the list that is open already where there is one. */
function land(status: number): void {
  const stack = phone.pages.stack()
  const place = stack.findIndex(({ route }) => route === ORDERS)
  // Without an open list `place` is -1 and `stack[place]` is undefined, so no page is handed over.
  const isTold = tellPage(ORDERS, { isRefresh: true, currentStatus: status }, stack[place])
  // With four pages open and the list at place 1, this goes back 4 - 1 - 1 = 2 pages and ends on
  // the list.
  if (place >= 0) phone.pages.back(stack.length - place - 1)
  // After a reload it would begin anew with the tab that it was left at.
  if (!isTold) void phone.pages.redirect(`/${ORDERS}`, { status })
}

/** The market's checkout without its screen. */
export function useMarketCheckout() {
  const life = useLife()
  const methods = usePayMethods()
  const market = useMarketTrail()
  const { state } = market
  const note = reactive({ remark: '' })
  // `||=` fills the note only while it is empty. Each new pricing replaces `priced`, and must not
  // wipe out what somebody has typed.
  watch(
    () => state.priced?.remark,
    (written = '') => (note.remark ||= written),
  )

  /** A paid deposit leaves something to pay. */
  const isDeposit = () => {
    const { isPreGoods, preGoodsType, payStatus } = state.priced ?? {}
    return Boolean(isPreGoods) && Number(preGoodsType) === preSaleKinds.deposit && Number(payStatus) === DEPOSIT
  }
  // Only a payment that leaves nothing open leads to the orders to be sent; a paid deposit goes
  // with the failures to those still to be paid.
  const landAfter = ({ code }: Pick<ApiResponse, 'code'>) => land(code === codes.ok && !isDeposit() ? tabs.toSend : tabs.toPay)

  /** The payments that this page has begun. */
  const own = new Set<string>()
  const payment = usePayment({
    follows: ({ order_no = '' }) => own.has(order_no),
    result: (order_no) => request({ url: api.vexo_shopping_market.order_result, method: 'POST', data: { order_no } }),
    async onOutcome(outcome) {
      if (outcome.state === 'unpaid') {
        void phone.pages.redirect(`/${ORDERS}`, { status: tabs.toPay })
        return true
      }
      // An outcome without words of its own, or with an empty message, gets the general text
      // below.
      const msg = outcome.state === 'done' ? outcome.answer.msg : outcome.state === 'refused' ? outcome.msg : ''
      const content = msg || '支付结果确认中，请稍后在订单中查看'
      // The landing waits until the dialog is closed; otherwise the page would change underneath
      // it.
      await life.keep(inform(content, { title: '提示' }))
      if (outcome.state === 'done') landAfter(outcome.answer)
      else land(tabs.toPay)
      return undefined
    },
  })

  const checkout = useCheckout({
    accept: [codes.webPayment],
    mask: '支付中',
    refusal: 'dialog',
    complete: market.complete,
    // A text names the obstacle, `true` means that it has been told here already, and undefined
    // lets the order pass. The address comes first, and only null counts as missing: undefined is
    // merely not known yet and ends at `isCanPay`.
    obstacle() {
      if (state.defaultAddress === null) {
        market.navigateAddress()
        return '请选择收货地址！'
      }
      // When beans or points are used, an obstacle among the pay methods doesn't stop the order.
      if (!state.useLd && !state.useIntegralChecked && methods.obstacle) return methods.obstacle
      if (state.isCanPay) return undefined
      void inform(state.trailMsg || '系统繁忙，稍后再支付')
      return true
    },
    question: () => `您当前订单总金额为${state.priced?.realPay}元，请确认支付`,
    // An order that exists already is sent by its id with the terms alone; a new one also carries
    // the address and the goods. Both include `parts`, the figures as the page shows them.
    order() {
      const { use_balance, use_integral, postage_coupon_id } = market.terms()
      const form = {
        use_balance,
        use_integral,
        app_id: appIdentity.appid,
        pay_type: methods.pay_type,
        pay_way: payWays[methods.pay_type] ?? '',
        remark: note.remark,
        postage_coupon_id,
      }
      const bought = { address_id: state.addressId, goods: market.goods() }
      const { create, re_create } = api.vexo_shopping_market
      const how = { method: 'POST', parts: market.parts() } as const
      return state.payId
        ? prepared({ url: re_create, data: { ...form, id: state.payId }, ...how })
        : prepared({ url: create, form: { ...form, ...bought }, ...how })
    },
    onOrdered(answer) {
      if (answer.code === codes.ok) return landAfter(answer)
      // Any accepted code other than ok leaves something to pay, and `msg` then holds the order
      // number. It has to be in `own` before `settle` starts, since `follows` turns away numbers
      // that aren't there.
      own.add(answer.msg)
      void payment.settle(answer.msg, answer)
    },
    /** The person has just been told why; the address may be gone, too. */
    onRefused: () => void (state.payId ? market.trail({ silent: true }) : market.getDefaultAddress({ silent: true })),
  })

  return {
    ...market,
    note,
    methods,
    checkout,
    /** Something is on its way: nobody should leave now. */
    isBusy: computed(() => checkout.state.busy || payment.state.busy),
  }
}
