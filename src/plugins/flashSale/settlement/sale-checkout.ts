/*
 * Ties the preview of a flash sale, the coupon and the purses to the shared checkout. The price in
 * the preview feeds the coupon, whose total is then used for the question, the purses and the
 * order. The preview is loaded again before an order if it is not current, and after every
 * refusal.
 */
import { computed, reactive } from 'vue'
import { useRecord } from '@/composables/asking/record'
import { useCheckout } from '@/composables/checkout'
import { useOrderCoupon } from '@/composables/checkout/coupon'
import { usePurses } from '@/composables/checkout/purses'
import { consigneeOf } from '@/composables/orders/consignee'
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { request } from '@/core/asking/request'
import type { DataOf } from '@/domain/answers'
import { inYuan, toCents } from '@/domain/money/money'
import { addressShown } from '@/domain/parcels/address'
import { phone } from '@/kit'

type SalePreview = DataOf<'panicBuying.order_preview'>

const ORDERS = '/pages/order/index/index?isActive=6&status=0'
const TIME_TO_READ = 500

/** The checkout of a flash sale without its screen: one piece, paid from the purses. */
export function useSaleCheckout() {
  const state = reactive({ goods_id: '' })
  const preview = useRecord<SalePreview>()
  const purses = usePurses(['beans', 'cash'], api.vexoPlay.wallets)
  /** Nothing can be ordered of a sale that has ended, though it still stands on the page. */
  const isOffered = () => preview.value && !preview.failed
  // Without a valid preview the price is undefined, so a sale that has ended yields no total, and
  // `obstacle` stops the order.
  const coupon = useOrderCoupon(
    () => (isOffered() ? toCents(preview.value!.price) : undefined),
    () => ({ goods_id: state.goods_id }),
  )

  // If several addresses are marked as default, the last one wins. If none is, the address is
  // undefined and `obstacle` asks for one.
  const address = computed(() => preview.value?.address.findLast(({ is_default }) => Number(is_default) === 1))
  const consignee = computed(() => preview.value && consigneeOf(address.value && { ...address.value, detail: '' }))

  /** What stands on the page is what the servers know: another address may have been chosen meanwhile. */
  let isUpToDate = false
  async function load(): Promise<void> {
    // Lowered before the request, so a load that fails or is still under way leaves it down and
    // `complete` loads again.
    isUpToDate = false
    const shape = { price: 0, goods_name: '', cover_pic: [], address: [] }
    isUpToDate = Boolean(await preview.take(request({ url: api.panicBuying.order_preview, data: state, shape })))
  }

  const checkout = useCheckout({
    purses,
    // The order matters: the coupon is checked against the price, which the preview has to bring
    // first.
    async complete() {
      if (!isUpToDate) await load()
      await coupon.check()
    },
    // The first hindrance counts. `true` stops the order without words, while a text tells the
    // person what is missing. The purses come last because they need a known total.
    obstacle() {
      // The person has just been told why.
      if (preview.failed) return true
      if (!address.value) return '请选择收货地址'
      if (coupon.total === undefined) return '价格计算中，请稍后重试'
      return purses.obstacle(coupon.total, coupon.isUsed)
    },
    question: () => `您当前订单总金额为${inYuan(coupon.total ?? 0)}元，请确认支付`,
    // A discount is sent only if the coupon is really used, and is 0 otherwise. The total goes out
    // in yuan, while the coupon reckons in cents.
    order: () =>
      prepared({
        url: api.panicBuying.order_submit,
        method: 'POST',
        data: {
          goods_id: state.goods_id,
          address_id: address.value?.id,
          pay_type: purses.pay_type,
          coupon_id: coupon.state.id,
          coupon_discount_price: coupon.isUsed ? coupon.discount : 0,
        },
        total: inYuan(coupon.total ?? 0),
        parts: { goods: preview.value?.price, address: address.value && addressShown(address.value) },
      }),
    end: { after: TIME_TO_READ, to: () => phone.pages.redirect(ORDERS) },
    // The purses can load alongside, but `checkAgain` must wait for the new preview, or it would
    // judge the coupon by the old price.
    async onRefused() {
      void purses.load()
      await load()
      await coupon.checkAgain()
    },
  })

  return { state, preview, consignee, purses, coupon, checkout, load }
}
