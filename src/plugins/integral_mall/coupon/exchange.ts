/*
 * Loads one offer of the points mall, a coupon or a prop card, and exchanges it. The page's `type`
 * decides both the endpoints and the converter, after which the two kinds are handled alike. A
 * refusal loads the offer again; a success shows the message and then leaves the page.
 */
import { useAction } from '@/composables/asking/action'
import { useRecord } from '@/composables/asking/record'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { phone } from '@/kit'
import { usePage } from '@/kit/page-hooks'
import { ofCoupon, ofPropCard, type Exchangeable } from './offer'

const PROP = 'prop'
const TIME_TO_READ = 1000

/** The offer that the page was opened for. It is paid for once, whatever gets lost. */
export function useExchange() {
  const life = useLife()
  const { id = '', type } = usePage().options
  const isProp = type === PROP
  const offer = useRecord<Exchangeable>()

  // An answer without data skips the converters, which would fail on it because they take its
  // fields apart.
  function load(): Promise<unknown> {
    if (isProp)
      return offer.take(
        request({ url: api.integral_mall.integral_mall_detail, data: { id } }),
        ({ data }) => data && ofPropCard(data),
      )
    return offer.take(
      request({ url: api.integral_mall.detail, data: { id }, shape: { detail: { coupon: { min_price: 0 } } } }),
      ({ data }) => data && ofCoupon(data.detail),
    )
  }

  const action = useAction()
  const url = isProp ? api.integral_mall.order : api.new_integral.exchangeCoupon
  // Built at each submission, so that `total` is the price of the offer as last loaded.
  const exchange = () => ({ url, method: 'POST', data: { id }, total: offer.value?.price }) as const

  return {
    isProp,
    offer,
    load,
    /** Busy: an exchange is on its way, and nobody should leave now. */
    exchange: action.state,
    async submit(): Promise<void> {
      const answer = await action.send(exchange(), { mask: '兑换中', onRefused: load })
      // Without an answer the person stays here and can try again.
      if (!answer) return
      phone.feedback.showToast({ title: answer.msg, mask: true })
      // The way back waits 1000 ms, so the message can be read.
      life.lead(TIME_TO_READ, () => phone.pages.back())
    },
  }
}
