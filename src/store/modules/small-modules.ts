import type { Coupon } from '@/domain/coupon'

const scanned = () => ({ userCoupon: undefined as Coupon | undefined })

export const index = { state: () => ({}) }
export const pagination = { state: () => ({ year: 1 }) }
export const payNum = { state: () => ({ payNumlist: [] as unknown[] }) }
export const scanCode = {
  state: scanned,
  mutations: {
    mutSetUserCoupon(state: ReturnType<typeof scanned>, coupon: Coupon | undefined): void {
      state.userCoupon = coupon
    },
  },
}
