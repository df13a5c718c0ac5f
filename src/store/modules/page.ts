import type { Coupon } from '@/domain/sales/coupon'

const initial = () => ({
  /** Coupons just granted; the page shell shows them. */
  coupon: { list: [] as Coupon[], type: '' as 'register' | 'award' | '' },
  /** Somebody has just been told of a gift, and is on their way to use it: no advert stops them there. */
  isGiftFresh: false,
  query: {} as Record<string, any> | null,
  scrollTop: 0,
})

type State = ReturnType<typeof initial>
type Context = { state: State }

export const page = {
  state: initial,
  mutations: {
    passGift: (state: State) => void (state.isGiftFresh = false),
  },
  actions: {
    async actionSetCoupon({ state }: Context, coupon: State['coupon']): Promise<void> {
      state.coupon = coupon
      state.isGiftFresh ||= coupon.list.length > 0
    },
    async actionSetQeury({ state }: Context, query: State['query']): Promise<void> {
      state.query = query
    },
    async actionSetScrollTop({ state }: Context, top: number): Promise<void> {
      state.scrollTop = top
    },
  },
}
