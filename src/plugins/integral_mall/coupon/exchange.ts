import { useLife } from '@/composables/life'
import { usePlacing } from '@/composables/placing'
import { useRecord } from '@/composables/record'
import { api } from '@/core/api'
import { request } from '@/core/request'
import { phone } from '@/kit'
import { usePage } from '@/kit/page-hooks'
import { ofCoupon, ofPropCard, type Exchangeable } from './offer'

const PROP = 'prop'
const TIME_TO_READ = 1000

const words = {
  unknown: '兑换结果确认中，请稍后再次提交，不会重复扣除',
  earlier: ({ msg }: { msg: string }) => `您之前已${msg}`,
  show: '知道了',
  goOn: '再次兑换',
}

/** The offer that the page was opened for. It is paid for once, whatever gets lost. */
export function useExchange() {
  const life = useLife()
  const { id = '', type } = usePage().options
  const isProp = type === PROP
  const offer = useRecord<Exchangeable>()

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

  const placing = usePlacing(
    {
      purchase: isProp ? 'exchange/prop' : 'exchange/coupon',
      url: isProp ? api.integral_mall.order : api.new_integral.exchangeCoupon,
      words,
      showOrders: () => {},
      onRefused: () => void load(),
    },
    ({ msg }) => {
      phone.feedback.showToast({ title: msg, mask: true })
      life.lead(TIME_TO_READ, () => phone.pages.back())
    },
  )
  const order = () => ({ data: { id }, total: offer.value?.price })

  return {
    isProp,
    offer,
    load,
    /** Busy: an exchange is on its way, and nobody should leave now. */
    exchange: placing.state,
    /** Whether nothing came of an earlier exchange whose answer was lost; otherwise the person hears of it. */
    isFree: () => placing.isFree(order()),
    submit: () => placing.place(order(), '兑换中'),
  }
}
