/*
 * Joins goods, freight, purses and a coupon into one order and hands it to the shared checkout
 * flow. The goods and the freight make up the full amount, the coupon turns that into what is due,
 * and the checks and the question before payment go by the latter. After a refusal the amounts are
 * renewed, so that the next attempt shows and sends current ones.
 */
import { computed, reactive } from 'vue'
import { useCheckout } from '@/composables/checkout'
import { useOrderCoupon } from '@/composables/checkout/coupon'
import { usePartnerOrder } from '@/composables/checkout/partner-order'
import { usePurses } from '@/composables/checkout/purses'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { json } from '@/core/asking/qs'
import { codes } from '@/domain/api-response'
import type { PartnerLine } from '@/domain/goods/partner-goods'
import { inYuan } from '@/domain/money/money'
import { phone } from '@/kit'

const ORDERS = '/plugins/jingdong/advancedCar/advancedCar?selectedTypeId=2'
const TIME_TO_SEE = 50

/** The checkout for partner goods without its screen. */
export function usePartnerCheckout() {
  const life = useLife()
  const order = usePartnerOrder()
  const purses = usePurses(['beans', 'points'], api.question.wallets)
  /** In cents, before the coupon. */
  const allAmount = computed(() => (order.freight === undefined ? undefined : order.goodsTotal + order.freight))
  // The goods' total is passed separately because it is known even while the freight, and with it
  // the full amount, is undefined.
  const coupon = useOrderCoupon(
    () => allAmount.value,
    undefined,
    () => order.goodsTotal,
  )
  const state = reactive({
    /** "car" for what lies in the cart. */
    buy_type: '',
    /** 0 while partner goods can't be paid from the purses. */
    balance_purchase: '' as number | string,
  })

  /** The goods as they are sold now; those that are gone stay as they were. */
  async function priceAnew(lines: PartnerLine[]): Promise<PartnerLine[]> {
    // All lines are asked for at once and keep their order. A line whose answer fails is returned
    // as it was; the others keep their `sku_num` and get the present price.
    const asked = lines.map(async (line) => {
      const { sku_id } = line
      const answer = await life.need({ url: api.jd.single_goods_detail, data: { sku_id } })
      if (answer.code !== codes.ok || !answer.data?.detail) return line
      const { defaultImagePath: image, sellPrice, skuName: sku_name } = answer.data.detail
      return { ...line, image, sellPrice, sku_name, isSelected: true }
    })
    return life.keep(Promise.all(asked))
  }

  const checkout = useCheckout({
    purses,
    // The coupon is checked against the order's amounts, so the order has to be completed first.
    async complete() {
      await order.complete()
      await coupon.check()
    },
    // The first reason found is the one told. An undefined total means not known yet, unlike 0,
    // for which no purse needs a tick.
    obstacle() {
      if (!Number(state.balance_purchase)) return '暂不支持余额支付！'
      const obstacle = order.obstacle()
      if (obstacle) return obstacle
      if (coupon.total === undefined) return '价格计算中，请稍后重试'
      return !purses.ticked.length && coupon.total ? '请选择支付方式' : undefined
    },
    question: () => order.freightQuestion() || `您当前订单总金额为${inYuan(coupon.total ?? 0)}元，请确认支付`,
    // `price` is the amount before the coupon, with the discount beside it, while the question
    // names what remains. Goods for 90.00, freight of 8.00 and 5.00 off send 98.00 and ask about
    // 93.00.
    order: () =>
      prepared({
        url: api.jd.balance_pay,
        method: 'POST',
        data: {
          sku_info: json(order.state.lines.map(({ sku_id, sku_num }) => ({ sku_id, sku_num }))),
          ...order.receiver,
          price: inYuan(allAmount.value ?? 0),
          source_type: 'balance' as const,
          buy_type: state.buy_type,
          pay_type: purses.pay_type,
          coupon_id: coupon.state.id,
          coupon_discount_price: coupon.isUsed ? coupon.discount : 0,
        },
        parts: { goods: inYuan(order.goodsTotal), freight: inYuan(order.freight ?? 0) },
      }),
    end: { after: TIME_TO_SEE, to: () => phone.pages.redirect(ORDERS) },
    /** Prices may have changed, and what the purses hold. */
    async onRefused() {
      // The purses load on their own, but the coupon has to wait until the new prices are shown,
      // or it would be judged by the old ones.
      void purses.load()
      await order.show(await priceAnew(order.state.lines))
      await coupon.checkAgain()
    },
  })

  return { order, purses, coupon, state, checkout, priceAnew }
}
