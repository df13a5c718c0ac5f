import { computed, reactive, watch } from 'vue'
import { tell } from '@/composables/asking/action'
import { useCheckout } from '@/composables/checkout'
import { usePartnerOrder } from '@/composables/checkout/partner-order'
import { usePurses } from '@/composables/checkout/purses'
import { usePayMethods } from '@/composables/orders/pay-methods'
import { usePayment } from '@/composables/orders/payment'
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { request } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { codes, type ApiResponse } from '@/domain/api-response'
import type { PartnerLine } from '@/domain/goods/partner-goods'
import { inYuan } from '@/domain/money/money'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'
import { store } from '@/store'

const ORDERS = '/plugins/jingdong/advancedCar/advancedCar?selectedTypeId=2'
const UNCERTAIN = '运费支付结果确认中，请稍后再次提交，不会重复扣款'

const NOTHING = { order_no: '', token: '' }

/** Goods that wait to be sent out. The orders' pages name the goods in `id`, and the order in `sku_id`. */
export interface WaitingLine extends PartnerLine {
  id: number | string
  /** The prizes that are to become the goods, where that has not been done yet. */
  uuids?: string
}

/** Has goods sent out that prizes were turned into. They are paid; what is due is the freight. */
export function useDispatch() {
  const chosenBefore = store.state.cart.address
  const order = usePartnerOrder({ orders: () => (state.isPlaceChosen ? [] : numbers()) })
  const purses = usePurses(['beans'], api.question.wallets)
  const methods = usePayMethods()
  const state = reactive({
    lines: [] as WaitingLine[],
    /** Prizes are turned into the goods in the same step. */
    isMerged: false,
    /** Whoever chooses an address here wants that one, whatever they have named with their prizes. */
    isPlaceChosen: false,
  })
  /** The freight that the goods leave for, where it has been paid. */
  let paid = NOTHING
  const needsMoney = computed(() => Number(order.delivery.area?.need_pay) === 1)
  watch(needsMoney, (needed) => needed && void methods.getPayMethods())

  const numbers = () => state.lines.map(({ sku_id }) => sku_id)

  function placed() {
    const price = inYuan(order.freight ?? 0)
    const [{ uuids, sku_id, sku_num } = {} as WaitingLine] = state.lines
    const form = {
      ...order.receiver,
      price,
      source_type: 'advance' as const,
      pay_type: 'bag' as const,
      pay_way: needsMoney.value ? methods.pay_type : '',
      token: paid.token || order.delivery.area?.token || '',
      order_no: paid.order_no,
      appid: appIdentity.appid,
    }
    const { Jd_send_out_order_merge, send_out_order } = api.jd
    const how = { method: 'POST', total: price } as const
    return state.isMerged
      ? prepared({ url: Jd_send_out_order_merge, form: { ...form, uuids, sku_id, sku_num }, ...how })
      : prepared({ url: send_out_order, form: { ...form, order_sn: numbers() }, ...how })
  }

  function land({ msg }: Pick<ApiResponse, 'msg'>): void {
    tell(msg)
    void phone.pages.redirect(ORDERS)
  }

  /** They left when their freight was paid, for where they were to go then. */
  async function tellSent({ name, mobile, address }: Record<'name' | 'mobile' | 'address', string>): Promise<void> {
    const { consignee_name, consignee_mobile, consignee_address } = order.receiver
    const isSame = name === consignee_name && mobile === consignee_mobile && address === consignee_address
    if (!isSame) await inform(`商品按当时确认的地址发出：\n${name} ${mobile}\n${address}`, { title: '之前的申请已发货' })
    land({ msg: '已申请发货，请留意物流信息' })
  }

  const freightOf = () => `partner-freight/${numbers().join('-')}`
  const payment = usePayment({
    // Without a bill there is nothing to follow.
    follows: ({ purchase, order_no }) => order_no !== undefined && purchase === freightOf(),
    result: (order_no) => request({ url: api.jd.jd_express, method: 'POST', data: { order_no } }),
    async onOutcome(outcome, order_no, found): Promise<unknown> {
      if (outcome.state === 'unpaid') return undefined
      if (outcome.state !== 'done')
        return phone.feedback.showToast({ title: outcome.state === 'refused' ? outcome.msg : UNCERTAIN, mask: true })
      await order.complete()
      if (found) return tellSent(outcome.answer.data.receiver)
      paid = { order_no, token: outcome.answer.data?.token ?? '' }
      return checkout.place().finally(() => (paid = NOTHING))
    },
  })

  const checkout = useCheckout({
    get accept() {
      return state.isMerged ? [] : [codes.paymentDue]
    },
    get belongsTo() {
      return { purchase: freightOf(), order_no: paid.order_no || undefined }
    },
    settleEarlier: payment.settleEarlier,
    complete: () => order.complete(),
    obstacle() {
      const obstacle = order.obstacle() ?? (needsMoney.value ? methods.obstacle : undefined)
      if (obstacle) return obstacle
      const [beans] = purses.list
      return Number(beans.amount) && !beans.on && order.freight ? '请选择支付方式' : undefined
    },
    question() {
      const freight = inYuan(order.freight ?? 0)
      if (!order.freight) return '您当前订单总金额为0元，请确认支付'
      return order.freightQuestion() ?? `您当前商品总价为${inYuan(order.goodsTotal)}元，需支付运费${freight}元，请确认支付`
    },
    order: placed,
    onOrdered(answer) {
      if (answer.code === codes.ok) return land(answer)
      void payment.settle(answer.msg, answer)
    },
    onRefused() {
      void purses.load()
      if (needsMoney.value) void methods.review()
      void order.delivery.locate(order.state.lines)
    },
  })

  return {
    order,
    purses,
    methods,
    state,
    checkout,
    needsMoney,
    /** Something is on its way: nobody should leave now. */
    isBusy: computed(() => checkout.state.busy || payment.state.busy),
    /** What the partner is asked about are the goods, whichever orders they belong to. */
    show(): Promise<void> {
      const { address } = store.state.cart
      if (address.id && address !== chosenBefore) state.isPlaceChosen = true
      // A reload keeps it.
      if (state.isPlaceChosen) phone.pages.setQuery({ place: 'chosen' })
      return order.show(state.lines.map((line) => ({ ...line, sku_id: line.id })))
    },
  }
}
