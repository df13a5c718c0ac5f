import { computed, reactive } from 'vue'
import { useAction } from '@/composables/action'
import { useLife } from '@/composables/life'
import { usePackOrder } from '@/composables/pack-order'
import { usePayment, type Outcome } from '@/composables/payment'
import { useShown } from '@/composables/shown'
import { api } from '@/core/api'
import { request } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { toCents, type PaymentMethod } from '@/domain/draw'
import { freightStates, type PackQuote, type ShippingAddress } from '@/domain/freight'
import { LARGEST_PARCEL } from '@/domain/pack-order'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'

const WECHAT = '微信支付'
const NO_QUOTE = '运费信息错误，请重试'

const toast = (title = '') => void phone.feedback.showToast({ title })
const tell = (title: string, content = '') => void phone.feedback.showModal({ title, content, showCancel: false })

type Quote = Omit<PackQuote, 'address'>

/** The shipping request without its screen. It ships only at the postage of exactly what is on display. */
export function useShipment() {
  const life = useLife()
  const shown = useShown()
  const completing = useAction()
  const pack = usePackOrder()
  let latest = 0
  let due: ApiResponse | undefined

  const state = reactive({
    /** The last one; good for what is on display only while `isQuoted`. */
    quote: undefined as Quote | undefined,
    isQuoted: false,
    /** Why there is no postage for what is on display. */
    unquoted: '',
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
      if (answer.code !== codes.ok || answer.data.status === freightStates.paid) return answer
      const isPending = answer.data.status === freightStates.pending
      return { ...answer, code: isPending ? codes.unconfirmed : codes.refused, msg: '支付失败' }
    },
  })

  /** What the balance does not cover, in cents. */
  const shortfall = computed(() => Math.max(0, toCents(state.quote?.express_price ?? 0) - toCents(state.balance)))

  /** From now on the postage is unknown; gives whether that is still the latest change. */
  function change(): () => boolean {
    const mine = ++latest
    state.isQuoted = false
    state.unquoted = ''
    return () => mine === latest
  }

  function take(quote: Quote): void {
    state.quote = quote
    state.isQuoted = true
    if (quote.needPay && !state.other_methods.length) void loadMethods()
  }

  const ask = (url: string, data: object, method?: 'POST') =>
    life.keep(request({ url, data, method }).catch((failure): Partial<ApiResponse> => failure))

  function refuse(msg = ''): void {
    toast(msg)
    state.unquoted = msg || '运费计算失败'
  }

  async function requote(): Promise<void> {
    const isLatest = change()
    const answer = await ask(api.blind_box.pack_order, {
      appid: appIdentity.appid,
      pack_order: JSON.stringify(state.detail),
      deliveryWay: 'express',
      postage_coupon_id: state.useCouponId,
      address_id: state.address_id,
    })
    if (!isLatest()) return
    if (answer.code !== codes.ok) return refuse(answer.msg)
    const { freePostage, needPay, token, address, express_config, express_price } = answer as ApiResponse
    state.address = address || undefined
    take({ freePostage, needPay, token, express_config, express_price })
  }

  async function prepare(): Promise<void> {
    const isLatest = change()
    const answer = await ask(api.blind_box.get_delivery_detail, { pack_order: JSON.stringify(pack.items) }, 'POST')
    if (!isLatest()) return
    if (answer.code !== codes.ok || !answer.data) return refuse(answer.msg)
    state.detail = answer.data
    await requote()
  }

  async function loadMethods(): Promise<void> {
    const { data } = await ask(api.new_recharge.get_payments, {})
    const methods: PaymentMethod[] = data?.list ?? []
    state.other_methods = methods.map((method, index) => ({ ...method, isChoose: index === 0 }))
  }

  async function loadBalance(): Promise<void> {
    const { code, data } = await ask(api.question.wallets, {})
    if (code === codes.ok) state.balance = data.market_balance
  }

  const payType = () => {
    const method = state.other_methods.find(({ isChoose }) => isChoose)
    if (!method) return ''
    return method.name === WECHAT ? 'app_wechat' : 'app_alipay'
  }

  const complete = (order_no = '', token = state.quote?.token) =>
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
          token,
          pay_type: payType(),
          order_no,
          appid: appIdentity.appid,
          postage_coupon_id: state.useCouponId,
        },
      },
      { mask: '申请发货中', accept: [codes.paymentDue] },
    )

  async function leave(): Promise<void> {
    pack.shipped()
    await shown.untilShown()
    phone.pages.back()
  }

  /** The order for the postage is kept until it is known what came of it. */
  async function afterPayment(order_no: string, outcome: Outcome): Promise<void> {
    if (outcome.state === 'open') return tell('待支付', '运费支付结果确认中，请稍后再次提交')
    if (outcome.state === 'done') {
      if (await complete(order_no, outcome.answer.data.token)) await leave()
      return
    }
    pack.freight_no = ''
    if (outcome.state === 'refused') tell(outcome.msg)
  }

  const told = {} as PackQuote
  let isAwaited = () => false
  /** The bar asks for the postage to a chosen address, and tells it in three steps; until the last nothing can be shipped. */
  const fromAddressBar = {
    picked(id: number): void {
      isAwaited = change()
      state.address_id = id
      state.address = undefined
    },
    postAge: (_id: number, freePostage: boolean) => void (told.freePostage = freePostage),
    address: (address: ShippingAddress, express_price: Quote['express_price']) =>
      void Object.assign(told, { address, express_price }),
    changeNewDate(needPay: boolean, token: string, express_config: number): void {
      if (!isAwaited()) return
      const { address, ...quote } = { ...told, needPay, token, express_config }
      state.address = address
      take(quote)
    },
  }

  return reactive({
    state,
    pack,
    shortfall,
    /** The parcel may be leaving at this moment. */
    isSending: computed(() => completing.state.busy),
    prepare,
    requote,
    loadBalance,

    /** Takes a prize out of the parcel; without any there is nothing to ship. */
    remove(index: number): void {
      pack.set(pack.items.filter((_, position) => position !== index))
      if (pack.packTotal) void prepare()
      else phone.pages.back()
    },

    useCoupon(id: number): void {
      if (id === state.useCouponId) return
      state.useCouponId = id
      void requote()
    },
    choosePayMethod(name: string): void {
      state.other_methods = state.other_methods.map((method) => ({ ...method, isChoose: method.name === name }))
    },

    fromAddressBar,

    async confirm(): Promise<void> {
      if (completing.state.busy || payment.state.busy) return
      const { freight_no } = pack
      if (freight_no) {
        const outcome = await payment.recheck(freight_no)
        await afterPayment(freight_no, outcome)
        if (outcome.state !== 'unpaid') return
      }
      if (state.unquoted) return void prepare()
      if (!state.address?.detail) return toast('请选择收货地址')
      if (pack.packTotal > LARGEST_PARCEL) return toast(`发货赏品数量上限为${LARGEST_PARCEL}~`)
      if (!state.isQuoted) return phone.feedback.showToast({ title: NO_QUOTE, mask: true })
      const answer = await complete()
      if (answer?.code === codes.ok) return leave()
      if (!answer) return
      if (!state.quote?.needPay) {
        // The balance has gone elsewhere meanwhile: nobody has been told of a payment yet.
        toast(NO_QUOTE)
        void loadBalance()
        return requote()
      }
      due = answer
      pack.freight_no = answer.msg
      await afterPayment(answer.msg, await payment.settle(answer.msg))
    },
  })
}
