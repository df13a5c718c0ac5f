import { computed, reactive } from 'vue'
import { useAction } from '@/composables/action'
import { useLife } from '@/composables/life'
import { usePackOrder } from '@/composables/pack-order'
import { usePayment, type Outcome } from '@/composables/payment'
import { api } from '@/core/api'
import { request } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { toCents, type PaymentMethod } from '@/domain/draw'
import type { PackQuote, ShippingAddress } from '@/domain/freight'
import { LARGEST_PARCEL } from '@/domain/pack-order'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'

const WECHAT = '微信支付'
const freightPaid = { pending: 1, paid: 2 }

const toast = (title: string) => void phone.feedback.showToast({ title })

type Quote = Omit<PackQuote, 'address'>

/** The shipping request without its screen. It ships only at the postage of exactly what is on display. */
export function useShipment() {
  const life = useLife()
  const completing = useAction()
  const pack = usePackOrder()
  let latestQuote = 0
  let due: ApiResponse | undefined

  const state = reactive({
    /** Nothing while the postage of the present choice is unknown. */
    quote: undefined as Quote | undefined,
    address: undefined as ShippingAddress | undefined,
    address_id: '' as number | '',
    useCouponId: 0,
    remark: '',
    detail: [] as unknown[],
    balance: '0',
    other_methods: [] as PaymentMethod[],
  })

  const payment = usePayment({
    pay: async () => due,
    async result(order_no) {
      const answer = await request({ url: api.blind_box.express_info, method: 'POST', data: { order_no } })
      if (answer.code !== codes.ok || answer.data.status === freightPaid.paid) return answer
      return { ...answer, code: answer.data.status === freightPaid.pending ? codes.unconfirmed : codes.refused, msg: '支付失败' }
    },
  })

  /** What the balance does not cover, in cents. */
  const shortfall = computed(() => Math.max(0, toCents(state.quote?.express_price ?? 0) - toCents(state.balance)))

  async function requote(): Promise<void> {
    const mine = ++latestQuote
    state.quote = undefined
    const data = {
      appid: appIdentity.appid,
      pack_order: JSON.stringify(state.detail),
      deliveryWay: 'express',
      postage_coupon_id: state.useCouponId,
      address_id: state.address_id,
    }
    const answer = await life.keep(
      request({ url: api.blind_box.pack_order, data }).catch((failure): Partial<ApiResponse> => failure),
    )
    if (mine !== latestQuote) return
    if (answer.code !== codes.ok) return toast(answer.msg ?? '')
    const { freePostage, needPay, token, address, express_config, express_price } = answer as ApiResponse
    state.quote = { freePostage, needPay, token, express_config, express_price }
    state.address = address || undefined
    if (needPay && !state.other_methods.length) await loadMethods()
  }

  async function prepare(): Promise<void> {
    state.quote = undefined
    const data = { pack_order: JSON.stringify(pack.items) }
    const asked = request({ url: api.blind_box.get_delivery_detail, method: 'POST', data })
    const answer = await life.keep(asked).catch((failure) => failure)
    if (answer.code !== codes.ok) return toast(answer.msg)
    state.detail = answer.data
    await requote()
  }

  async function loadMethods(): Promise<void> {
    const answer = await life.keep(request({ url: api.new_recharge.get_payments })).catch(() => undefined)
    const methods: PaymentMethod[] = answer?.data?.list ?? []
    state.other_methods = methods.map((method, index) => ({ ...method, isChoose: index === 0 }))
  }

  const payType = () => {
    const method = state.other_methods.find(({ isChoose }) => isChoose)
    if (!method) return ''
    return method.name === WECHAT ? 'app_wechat' : 'app_alipay'
  }

  const complete = (order_no = '') =>
    completing.send(
      {
        url: api.blind_box.complete_order,
        method: 'POST',
        data: {
          address: JSON.stringify(state.address),
          deliveryWay: 'express',
          remark: state.remark,
          pack_order: JSON.stringify(pack.items),
          express_price: state.quote?.express_price,
          token: state.quote?.token,
          pay_type: payType(),
          order_no,
          appid: appIdentity.appid,
          postage_coupon_id: state.useCouponId,
        },
      },
      { mask: '申请发货中', accept: [codes.paymentDue] },
    )

  function shipped(): void {
    phone.feedback.showToast({ title: '申请成功', icon: 'success' })
    pack.clear()
    phone.pages.back()
  }

  async function afterPayment(order_no: string, outcome: Outcome): Promise<void> {
    if (outcome.state === 'refused') void phone.feedback.showModal({ title: outcome.msg, showCancel: false })
    if (outcome.state === 'open')
      void phone.feedback.showModal({ title: '待支付', content: '运费支付结果确认中，请稍后再次提交', showCancel: false })
    if (outcome.state === 'done' && (await complete(order_no))) shipped()
  }

  return reactive({
    state,
    pack,
    shortfall,
    prepare,
    requote,

    async loadBalance(): Promise<void> {
      const answer = await life.keep(request({ url: api.question.wallets })).catch(() => undefined)
      if (answer?.code === codes.ok) state.balance = answer.data.market_balance
    },

    /** Takes a prize out of the parcel; without any there is nothing to ship. */
    remove(index: number): void {
      pack.set(pack.items.filter((_, position) => position !== index))
      if (pack.packTotal) void prepare()
      else phone.pages.back()
    },

    useCoupon(id: number): void {
      state.useCouponId = id
      void requote()
    },
    choosePayMethod(name: string): void {
      state.other_methods = state.other_methods.map((method) => ({ ...method, isChoose: method.name === name }))
    },
    /** The postage to another address is unknown until the servers have priced it. */
    sendTo(id: number): void {
      state.address_id = id
      state.address = undefined
      void requote()
    },

    async confirm(): Promise<void> {
      if (completing.state.busy || payment.state.busy) return
      const { order_no } = payment.state
      if (order_no) {
        const outcome = await payment.recheck()
        if (outcome.state !== 'unpaid') return afterPayment(order_no, outcome)
      }
      if (!state.address?.detail) return toast('请选择收货地址')
      if (pack.packTotal > LARGEST_PARCEL) return toast(`发货赏品数量上限为${LARGEST_PARCEL}~`)
      if (!state.quote) return phone.feedback.showToast({ title: '运费信息错误，请重试', mask: true })
      const answer = await complete()
      if (answer?.code === codes.ok) return shipped()
      if (!answer) return
      due = answer
      await afterPayment(answer.msg, await payment.settle(answer.msg))
    },
  })
}
