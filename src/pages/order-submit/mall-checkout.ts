import { computed, reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useRecord } from '@/composables/asking/record'
import { useCheckout } from '@/composables/checkout'
import { usePayment } from '@/composables/orders/payment'
import { api } from '@/core/asking/api'
import { linkedEndpoint, type LinkedEndpoints } from '@/core/asking/endpoint-check'
import { prepared } from '@/core/asking/prepared'
import { json } from '@/core/asking/qs'
import { request } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { paymentPage } from '@/core/payment-page'
import type { EndpointOf } from '@/domain/answers'
import { codes } from '@/domain/api-response'
import { addressShown } from '@/domain/parcels/address'
import type { DeliveryWay, MerchantForm, OrderEntry, OrderForm, OrderPreview } from '@/domain/sales/order-form'
import { phone } from '@/kit'
import { usePage } from '@/kit/page-hooks'
import { readJson, type Query } from '@/kit/query'
import { store } from '@/store'

const RESULT = '/pages/order-submit/pay-result'
const ORDERS = '/pages/order/index/index?isActive=0'
/** The tabs of the orders. */
const tabs = { all: 0, toPay: 1 } as const

/** Each way into the checkout has a preview and a submission of its own. */
const previews = {
  'mch.order_preview': [],
  'integral_mall.order_preview': [],
  'fission.order_preview': [],
  'pond.order_preview': [],
  'exchange.exchange_preview': [],
} satisfies LinkedEndpoints
const submissions = {
  'mch.order_submit': [],
  'integral_mall.order_submit': [],
  'fission.order_submit': [],
  'pond.order_submit': [],
  'exchange.exchange_submit': [],
} satisfies LinkedEndpoints

const showOrders = (status: number) => void phone.pages.redirect(`${ORDERS}&status=${status}`)

/** The mall's checkout without its screen. Its form lies in the store, where the pickers of addresses, stores and coupons find it. */
export function useMallCheckout() {
  const page = usePage()
  const preview = useRecord<OrderPreview>({ refusal: 'silent' })
  const state = reactive({
    /** The page is opened with both, or asks nothing. */
    preview_url: undefined as EndpointOf<keyof typeof previews> | undefined,
    submit_url: undefined as EndpointOf<keyof typeof submissions> | undefined,
    plugin: '',
    /** What the form on display is priced for. */
    priced: '',
    /** There is an order: the page has nothing left to price. */
    isOver: false,
  })
  /** This page's form, while another checkout has the store. */
  let own: OrderForm = { address_id: '', list: [] }

  const form = () => store.state.orderSubmit.formData
  const change = (changed: Partial<OrderForm>) => {
    own = { ...form(), ...changed }
    store.commit('orderSubmit/mutSetFormData', own)
  }
  const text = () => json(form())
  /** A reload keeps what was chosen. */
  function remember(): void {
    const [{ address_id, store_id, user_coupon_id }] = form().list
    const chosen = {
      address_id: `${form().address_id || address_id}`,
      store_id: `${store_id || ''}`,
      user_coupon_id: `${user_coupon_id || ''}`,
    }
    phone.pages.setQuery(chosen, page)
  }
  const isPriced = computed(() => Boolean(preview.value) && !preview.failed && state.priced === text())

  /** Prices the form. Addresses and coupons that the servers have chosen or dropped go into it. */
  async function load(): Promise<void> {
    const data = { form_data: text() }
    const shape = { list: [], total_price: 0 }
    const answer = await preview.take(request({ url: state.preview_url!, method: 'POST', data, shape }))
    if (!answer) return
    const dropped = answer.list.some(({ user_coupon_id }, index) => user_coupon_id !== form().list[index].user_coupon_id)
    if (dropped) tell('该优惠券已不适用，请重新选择')
    const address_id = answer.address?.id ?? ''
    const list = form().list.map((merchant, index): MerchantForm => {
      const { delivery, user_coupon_id } = answer.list[index]
      return { ...merchant, user_coupon_id, ...(delivery === 'city' && !index && { address_id }) }
    })
    change({ list, ...(answer.list.some(({ delivery }) => delivery === 'express') && { address_id }) })
    state.priced = text()
  }

  const merchants = computed(() => preview.value?.list ?? [])
  const travels = (way: DeliveryWay) => merchants.value.some(({ delivery }) => delivery === way)
  const isBrought = computed(() => travels('express') || travels('city'))
  const money = () => Number(preview.value?.total_price ?? 0)

  /** What was ordered here, by the numbers that it is paid by. */
  const orderIds = new Map<string, number>()
  const payment = usePayment({
    follows: ({ order_no = '' }) => orderIds.has(order_no),
    result: (pay_id) => request({ url: api.payment.quick_pay_result, data: { pay_id } }),
    async onOutcome(outcome, pay_id) {
      if (outcome.state === 'refused') await inform(outcome.msg, { title: '提示' })
      if (outcome.state === 'done') void phone.pages.redirect(RESULT, { id: orderIds.get(pay_id) })
      // An order that was closed waits for no payment.
      else showOrders(outcome.state === 'refused' ? tabs.all : tabs.toPay)
      return outcome.state !== 'open'
    },
  })

  const checkout = useCheckout({
    complete: () => isPriced.value || load(),
    obstacle() {
      if (!isPriced.value) return preview.refusal || '价格计算中，请稍后重试'
      if (isBrought.value && !preview.value?.address) return '请选择收货地址'
      if (merchants.value.some(({ delivery, store: chosen }) => delivery === 'offline' && !chosen)) return '请选择自提门店'
      const isTooFar = merchants.value.some(({ goods_list = [] }) => goods_list.some(({ address_disabled }) => address_disabled))
      return isTooFar ? '部分商品不在配送范围内，请更换收货地址' : undefined
    },
    // Money is confirmed where it is paid.
    question() {
      if (money()) return undefined
      const points = preview.value?.total_integral
      return points ? `是否确认消耗${points}积分兑换` : '是否确认提交订单'
    },
    order() {
      const { address, total_price: total, total_integral: points } = preview.value ?? {}
      return prepared({
        url: state.submit_url!,
        method: 'POST',
        data: { form_data: text() },
        total,
        parts: { points: points || 0, address: address ? addressShown(address) : undefined },
      })
    },
    onOrdered({ data: { id, pay_id } }) {
      state.isOver = true
      if (!pay_id) return phone.pages.redirect(RESULT, { id })
      orderIds.set(pay_id, id)
      const bill = { code: codes.paymentDue, msg: '', data: { order_str: pay_id } }
      void payment.settle(pay_id, bill, { cashier: () => paymentPage.pay(pay_id) })
    },
    onRefused: () => void load(),
  })

  return {
    state,
    preview,
    merchants,
    isBrought,
    isPriced,
    travels,
    payment,
    checkout,
    load,

    /** Takes what the page before hands over. Without goods and two endpoints of the mall there is nothing to order. */
    open({ mch_list, preview_url, submit_url, plugin = '', ...chosen }: Query): void {
      const entries = readJson<OrderEntry[]>(mch_list)
      state.preview_url = linkedEndpoint(preview_url, previews)
      state.submit_url = linkedEndpoint(submit_url, submissions)
      state.plugin = plugin
      state.isOver = !Array.isArray(entries) || !entries.length || !state.preview_url || !state.submit_url
      if (state.isOver || !entries) return preview.miss('商品信息有误，请返回重新选择')
      const address_id = Number(chosen.address_id) || ('' as const)
      const [store_id, user_coupon_id] = [Number(chosen.store_id) || 0, Number(chosen.user_coupon_id) || 0]
      own = { address_id, list: entries.map((entry) => ({ ...entry, address_id, store_id, user_coupon_id })) }
      store.commit('orderSubmit/mutSetFormData', own)
    },
    /** The pickers have changed the form; or another checkout has taken its place meanwhile. */
    comeBack(): void {
      const goods = ({ list }: OrderForm) => JSON.stringify(list.map(({ goods_list }) => goods_list))
      if (goods(form()) !== goods(own)) store.commit('orderSubmit/mutSetFormData', own)
      else own = form()
      remember()
    },
    remember,
  }
}
