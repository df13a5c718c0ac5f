import { computed, reactive } from 'vue'
import { useAction } from '@/composables/action'
import { useLatest } from '@/composables/latest'
import { useLife } from '@/composables/life'
import { usePackOrder } from '@/composables/pack-order'
import { usePayment, type Outcome } from '@/composables/payment'
import { useShown } from '@/composables/shown'
import { api } from '@/core/api'
import { NO_ANSWER, request } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import type { PaymentMethod } from '@/domain/draw'
import { freightStates, type PackQuote, type ShippingAddress, type ShippingRequest } from '@/domain/freight'
import { toCents } from '@/domain/money'
import { LARGEST_PACK_ORDER } from '@/domain/pack-order'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'

const WECHAT = '微信支付'
const NO_QUOTE = '运费信息错误，请重试'

const toast = (title = '') => void phone.feedback.showToast({ title })
const tell = (title: string, content = '') => phone.feedback.showModal({ title, content, showCancel: false })

/** The shipping request without its screen. It ships only what is on display, at the postage that stands there. */
export function useShipment() {
  const life = useLife()
  const latest = useLatest()
  const shown = useShown()
  const sending = useAction()
  const packOrder = usePackOrder()
  let due: ApiResponse | undefined

  const state = reactive({
    /** The last one; good for what is on display only while `isQuoted`. */
    quote: undefined as PackQuote | undefined,
    isQuoted: false,
    /** Why there is no postage for what is on display. */
    unquoted: '',
    address: undefined as ShippingAddress | undefined,
    /** The one that was picked; without any the servers choose. */
    address_id: '' as number | '',
    useCouponId: 0,
    /** Another address was looked for, and the coupon was for the old one. */
    isCouponDropped: false,
    remark: '',
    detail: [] as unknown[],
    balance: '0',
    other_methods: [] as PaymentMethod[],
    /** Finding out what became of a request. */
    isSettling: false,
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

  const ask = (url: string, data: object = {}) =>
    life.keep(request({ url, data }).catch((failure): Partial<ApiResponse> => failure))

  function refuse(msg = ''): void {
    toast(msg)
    state.unquoted = msg || '运费计算失败'
  }

  /** Asks what it costs to send what is on display; until the answer nothing can be shipped. */
  async function quote(): Promise<void> {
    Object.assign(state, { isQuoted: false, unquoted: '' })
    const answer = await latest(
      ask(api.blind_box.pack_order, {
        appid: appIdentity.appid,
        pack_order: JSON.stringify(state.detail),
        deliveryWay: 'express',
        postage_coupon_id: state.useCouponId,
        address_id: state.address_id,
      }),
    )
    if (answer.code !== codes.ok) return refuse(answer.msg)
    const quoted = answer as unknown as PackQuote
    Object.assign(state, { quote: quoted, address: quoted.address || undefined, isQuoted: true })
    if (quoted.needPay && !state.other_methods.length) void loadMethods()
  }

  /** The same, after a look at what is still in the bag. */
  async function prepare(): Promise<void> {
    Object.assign(state, { isQuoted: false, unquoted: '' })
    if (packOrder.requested && (await settle()) === 'shipped') return
    const answer = await latest(packOrder.find())
    if (!packOrder.packTotal) return phone.pages.back()
    if (answer.code !== codes.ok || !answer.data) return refuse(answer.msg)
    state.detail = answer.data
    await quote()
  }

  async function loadMethods(): Promise<void> {
    const { data } = await ask(api.new_recharge.get_payments)
    const methods: PaymentMethod[] = data?.list ?? []
    state.other_methods = methods.map((method, index) => ({ ...method, isChoose: index === 0 }))
  }

  async function loadBalance(): Promise<void> {
    const { code, data } = await ask(api.question.wallets)
    if (code === codes.ok) state.balance = data.market_balance
  }

  const payType = () => {
    const method = state.other_methods.find(({ isChoose }) => isChoose)
    if (!method) return ''
    return method.name === WECHAT ? 'app_wechat' : 'app_alipay'
  }

  const onDisplay = (): ShippingRequest => ({
    address: JSON.stringify(state.address),
    deliveryWay: 'express',
    remark: state.remark,
    pack_order: JSON.stringify(packOrder.items),
    express_price: state.quote?.express_price ?? '',
    token: state.quote?.token ?? '',
    pay_type: payType(),
    order_no: '',
    appid: appIdentity.appid,
    postage_coupon_id: state.useCouponId,
  })

  /** Tells of what has been shipped, which may differ from what is on display by now. */
  async function leave(sent: ShippingRequest, isOnDisplay: boolean): Promise<void> {
    if (isOnDisplay) phone.feedback.showToast({ title: '申请成功', icon: 'success' })
    else {
      const { name, mobile, province, city, district, detail } = JSON.parse(sent.address) as ShippingAddress
      const where = [...new Set([province, city, district])].join('') + detail
      await life.keep(tell('之前的申请已发货', `赏品按当时确认的地址发出：\n${name} ${mobile}\n${where}`))
    }
    await shown.untilShown()
    phone.pages.back()
  }

  /** Finds out what became of the last request. It goes on as it was sent, whatever has changed on the page since. */
  async function settle() {
    const sent = packOrder.requested as ShippingRequest
    const { address, pack_order } = onDisplay()
    const isOnDisplay = sent.address === address && sent.pack_order === pack_order
    state.isSettling = true
    const lower = life.own(phone.feedback.showLoading({ title: '查询申请结果', mask: true }))
    const fate = await life.keep(packOrder.settle())
    lower()
    state.isSettling = false
    if (fate === 'shipped') await leave(sent, isOnDisplay)
    return fate
  }

  const tellUnknown = () => void tell('申请结果确认中', '暂未收到申请结果，请稍后再次提交，不会重复发货或扣款')

  /** What came of the payment for postage. The request is kept until that is known. */
  async function afterPayment(outcome: Outcome): Promise<void> {
    if (outcome.state === 'open') return void tell('待支付', '运费支付结果确认中，请稍后再次提交')
    if (outcome.state === 'done') {
      if ((await settle()) === 'unknown') tellUnknown()
      return
    }
    packOrder.requested = undefined
    if (outcome.state === 'refused') void tell(outcome.msg)
  }

  /** Whether the last request has come to nothing, so that the way is free for a new one. */
  async function isFree({ order_no }: ShippingRequest): Promise<boolean> {
    if (order_no) {
      const outcome = await payment.recheck(order_no)
      await afterPayment(outcome)
      return outcome.state === 'unpaid'
    }
    const fate = await settle()
    if (fate === 'unknown') tellUnknown()
    return fate === 'not shipped'
  }

  async function send(): Promise<void> {
    const form = (packOrder.requested = onDisplay())
    const options = { url: api.blind_box.complete_order, method: 'POST', data: form } as const
    const answer = await sending.send(options, { mask: '申请发货中', accept: 'all', refusal: 'silent' })
    if (!answer) {
      const fate = await settle()
      if (fate === 'unknown') tellUnknown()
      if (fate === 'not shipped') toast(NO_ANSWER.msg)
    } else if (answer.code === codes.ok) {
      packOrder.conclude(form, 'shipped')
      await leave(form, true)
    } else if (answer.code === codes.paymentDue && state.quote?.needPay) {
      due = answer
      packOrder.requested = { ...form, order_no: answer.msg }
      await afterPayment(await payment.settle(answer.msg))
    } else {
      packOrder.requested = undefined
      // With a payment due, the balance has gone elsewhere meanwhile: nobody has been told of a payment yet.
      if (answer.code !== codes.realName) toast(answer.code === codes.paymentDue ? NO_QUOTE : answer.msg)
      void loadBalance()
      await prepare()
    }
  }

  return reactive({
    state,
    packOrder,
    shortfall,
    /** The prizes may be leaving at this moment. */
    isSending: computed(() => sending.state.busy),
    prepare,
    quote,
    loadBalance,

    /** Takes a prize out of the order; without any there is nothing to ship. */
    remove(index: number): void {
      packOrder.set(packOrder.items.filter((_, position) => position !== index))
      if (packOrder.packTotal) void prepare()
      else phone.pages.back()
    },

    useCoupon(id: number): void {
      if (id === state.useCouponId) return
      Object.assign(state, { useCouponId: id, isCouponDropped: false })
      void quote()
    },
    /** A coupon is for the address at hand. */
    dropCoupon(): void {
      if (state.useCouponId) Object.assign(state, { useCouponId: 0, isCouponDropped: true, isQuoted: false })
    },
    choosePayMethod(name: string): void {
      state.other_methods = state.other_methods.map((method) => ({ ...method, isChoose: method.name === name }))
    },
    /** Until its postage is known there is no address to ship to. */
    chooseAddress(id: number): void {
      Object.assign(state, { address_id: id, address: undefined, isQuoted: false })
    },

    async confirm(): Promise<void> {
      if (sending.state.busy || state.isSettling || payment.state.busy) return
      if (packOrder.requested && !(await isFree(packOrder.requested))) return
      if (state.unquoted) return void prepare()
      if (!state.address?.detail) return toast('请选择收货地址')
      if (packOrder.packTotal > LARGEST_PACK_ORDER) return toast(`发货赏品数量上限为${LARGEST_PACK_ORDER}~`)
      if (!state.isQuoted) return phone.feedback.showToast({ title: NO_QUOTE, mask: true })
      await send()
    },
  })
}
