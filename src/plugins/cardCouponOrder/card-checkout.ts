/*
 * Ties the chosen card, the purses and a coupon together into one checkout. The caller fills
 * `state`; the price read from it feeds the coupon, whose total decides what the purses must cover
 * and what the question names. A refusal may correct the price in `state`, and the next attempt
 * then starts from that.
 */
import { reactive } from 'vue'
import { useCheckout } from '@/composables/checkout'
import { useOrderCoupon } from '@/composables/checkout/coupon'
import { usePurses } from '@/composables/checkout/purses'
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { toldWith } from '@/domain/api-response'
import { inYuan, toCents } from '@/domain/money/money'
import { phone } from '@/kit'

const ORDERS = '/pages/order/index/index?isActive=1&status=0'
const TIME_TO_READ = 500

/** The checkout of an electronic card without its screen: one card, paid from the purses. */
export function useCardCheckout() {
  const state = reactive({
    advance_id: '',
    detail_id: '',
    selectedCards: {} as { brand_img?: string; brand_name?: string },
    selectedSpecsItem: {} as { card_name?: string; price?: number | string },
  })
  // In cents, or `undefined` as long as no card with a price is chosen; a price of 0 still counts
  // as one.
  const price = () => (state.selectedSpecsItem.price === undefined ? undefined : toCents(state.selectedSpecsItem.price))
  const purses = usePurses(['beans', 'cash'], api.question.wallets)
  const coupon = useOrderCoupon(price, () => ({ advance_id: state.advance_id }))

  const checkout = useCheckout({
    purses,
    complete: () => coupon.check(),
    // An unknown total blocks the order first, because the purses cannot be judged without it.
    obstacle: () => (coupon.total === undefined ? '价格计算中，请稍后重试' : purses.obstacle(coupon.total, coupon.isUsed)),
    question: () => `您当前的订单总金额为${inYuan(coupon.total ?? 0)}元，请确认支付`,
    order: () =>
      prepared({
        url: api.market.card_coupon_place,
        method: 'POST',
        data: {
          advance_id: state.advance_id,
          detail_id: state.detail_id,
          price: state.selectedSpecsItem.price,
          // A coupon that covers everything needs no purse.
          pay_type: purses.pay_type || 'bag',
          coupon_id: coupon.state.id,
          coupon_discount_price: coupon.isUsed ? coupon.discount : 0,
        },
        parts: { goods: state.selectedSpecsItem.price },
      }),
    end: { after: TIME_TO_READ, to: () => phone.pages.redirect(ORDERS) },
    // `answer` may be absent, and then the price stays. The new price is set before `checkAgain`,
    // as the coupon reads it through `price`.
    onRefused(answer) {
      const { goods } = answer ? toldWith(answer) : {}
      if (goods) state.selectedSpecsItem.price = goods
      void purses.load()
      void coupon.checkAgain()
    },
  })

  return { state, purses, coupon, checkout }
}
