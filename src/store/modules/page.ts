import type { Coupon } from '@/domain/sales/coupon'

const initial = () => ({
  /** Coupons just granted; the page shell shows them. */
  coupon: { list: [] as Coupon[], type: '' as 'register' | 'award' | '' },
  query: {} as Record<string, any> | null,
  scrollTop: 0,
})

type State = ReturnType<typeof initial>
type Context = { state: State }

export const page = {
  state: initial,
  actions: {
    async actionSetCoupon({ state }: Context, coupon: State['coupon']): Promise<void> {
      state.coupon = coupon
    },
    async actionSetQeury({ state }: Context, query: State['query']): Promise<void> {
      state.query = query
    },
    async actionSetScrollTop({ state }: Context, top: number): Promise<void> {
      state.scrollTop = top
    },
  },
}
