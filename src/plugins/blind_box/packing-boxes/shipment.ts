import { computed, reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLatest } from '@/composables/asking/latest'
import { usePurses } from '@/composables/checkout/purses'
import { usePackOrder } from '@/composables/orders/pack-order'
import { usePayMethods } from '@/composables/orders/pay-methods'
import { tellShipped, useShippingRequest } from '@/composables/orders/shipping-request'
import { useLife } from '@/composables/page/life'
import { useShown } from '@/composables/page/shown'
import { api } from '@/core/asking/api'
import { json } from '@/core/asking/qs'
import { NO_ANSWER, request, type NoAnswer } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { codes, isAskedFor } from '@/domain/api-response'
import { inYuan, toCents } from '@/domain/money/money'
import { addressLine } from '@/domain/parcels/address'
import type { PackQuote, ShippingAddress, ShippingRequest } from '@/domain/parcels/freight'
import { LARGEST_PACK_ORDER, type PackEntry } from '@/domain/parcels/pack-order'
import { inShape } from '@/domain/shape'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'

const NO_QUOTE = '运费信息错误，请重试'

const inWords = (address: ShippingAddress) => `${address.name} ${address.mobile}\n${addressLine(address)}`

/** The shipping request without its screen. It ships only what is on display, at the postage that stands there. */
export function useShipment() {
  const life = useLife()
  const latest = useLatest()
  const shown = useShown()
  const packOrder = usePackOrder()
  const methods = usePayMethods()
  const purses = usePurses(['cash'], api.question.wallets)
  /** Its prizes are on their way: the page has nothing left to do. */
  let isOver = false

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
    /** A coupon was taken off while the person was elsewhere. */
    isCouponDropped: false,
    remark: '',
    detail: [] as readonly PackEntry[],
    /** Between the tap and the servers' answer. */
    isConfirming: false,
  })

  /** Tells of what has been shipped, which may differ from what is on display by now. */
  const shipping = useShippingRequest(async (sent, isSame) => {
    isOver = true
    if (isSame && sent.address === JSON.stringify(state.address)) tellShipped()
    else {
      const content = `赏品按当时确认的地址发出：\n${inWords(JSON.parse(sent.address))}`
      await life.keep(inform(content, { title: '之前的申请已发货' }))
    }
    await shown.untilShown()
    phone.pages.back()
  })

  const postage = computed(() => toCents(state.quote?.express_price ?? 0))
  /** What the balance pays of it, in cents, and what it does not cover. */
  const covered = computed(() => Math.min(postage.value, toCents(purses.list[0].amount)))
  const shortfall = computed(() => (purses.isKnown ? postage.value - covered.value : 0))

  function refuse(msg = ''): void {
    tell(msg)
    state.unquoted = msg || '运费计算失败'
  }

  /** Asks what it costs to send what is on display; until the answer nothing can be shipped. */
  async function quote(): Promise<void> {
    Object.assign(state, { isQuoted: false, unquoted: '' })
    const asked = request({
      url: api.blind_box.pack_order,
      data: {
        appid: appIdentity.appid,
        pack_order: json(state.detail),
        deliveryWay: 'express',
        postage_coupon_id: state.useCouponId,
        address_id: state.address_id,
      },
    })
    const answer = await latest(asked.catch((failure: NoAnswer) => failure))
    if (answer.code && state.useCouponId) {
      // It may be spent or given away meanwhile.
      state.useCouponId = 0
      tell(answer.msg ?? '')
      return quote()
    }
    if (answer.code !== codes.ok) return refuse(answer.msg)
    const quoted = inShape<PackQuote>(answer, { token: '', express_price: 0 })
    if (!quoted) return refuse(NO_ANSWER.msg)
    Object.assign(state, { quote: quoted, address: quoted.address || undefined, isQuoted: true })
    if (quoted.needPay) void methods.getPayMethods()
  }

  /** The same, after a look at what is still in the bag. */
  async function prepare(): Promise<void> {
    Object.assign(state, { isQuoted: false, unquoted: '' })
    await latest(shipping.lookBack())
    if (isOver) return
    const answer = await latest(packOrder.find())
    if (!packOrder.packTotal) return phone.pages.back()
    if (answer.code !== codes.ok || !answer.data) return refuse(answer.msg)
    state.detail = answer.data
    await quote()
  }

  const onDisplay = (): ShippingRequest => ({
    address: json(state.address!),
    deliveryWay: 'express',
    remark: state.remark,
    pack_order: json(packOrder.items),
    express_price: state.quote?.express_price ?? '',
    token: state.quote?.token ?? '',
    pay_type: methods.pay_type,
    order_no: '',
    appid: appIdentity.appid,
    postage_coupon_id: state.useCouponId,
  })

  async function send(): Promise<void> {
    if (state.unquoted) return void prepare()
    // The address comes with the postage: until then nobody is told to choose one.
    if (state.isQuoted && !state.address?.detail) return tell('请选择收货地址')
    if (packOrder.packTotal > LARGEST_PACK_ORDER) return tell(`发货赏品数量上限为${LARGEST_PACK_ORDER}~`)
    if (!state.isQuoted) return phone.feedback.showToast({ title: NO_QUOTE, mask: true })
    if (postage.value && !purses.isKnown) {
      const lower = life.own(phone.feedback.showLoading({ mask: true }))
      await life.keep(purses.settle().finally(lower))
      if (!purses.isKnown) return tell(NO_ANSWER.msg)
    }
    if (state.quote?.needPay && methods.obstacle) return tell(methods.obstacle)
    const parts = { cash: inYuan(covered.value), money: inYuan(shortfall.value) }
    const refusal = await life.keep(shipping.send(onDisplay(), parts))
    if (!refusal) return
    // A payment that nobody was told of: the balance has gone elsewhere meanwhile.
    if (!isAskedFor(refusal.code)) tell(refusal.code === codes.paymentDue ? NO_QUOTE : refusal.msg)
    void purses.load()
    if (state.quote?.needPay) void methods.review()
    await prepare()
  }

  return reactive({
    state,
    packOrder,
    methods,
    purses,
    covered,
    shortfall,
    /** Whether there is an address, and what sending it there costs. */
    isAnswered: computed(() => state.isQuoted || (state.unquoted !== '' && state.unquoted !== NO_ANSWER.msg)),
    /** The prizes may be leaving at this moment. */
    isSending: computed(() => shipping.state.busy),
    prepare,
    quote,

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
    /** Until its postage is known there is no address to ship to. */
    chooseAddress(id: number): void {
      Object.assign(state, { address_id: id, address: undefined, isQuoted: false })
    },

    async confirm(): Promise<void> {
      if (state.isConfirming) return
      state.isConfirming = true
      const seen = state.quote
      if (await life.keep(shipping.settleEarlier())) {
        // What has come since the tap has to be read first.
        if (seen === state.quote) await send()
        else tell(NO_QUOTE)
      }
      state.isConfirming = false
    },
  })
}
