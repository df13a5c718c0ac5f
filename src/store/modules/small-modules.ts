import type { Coupon } from '@/domain/sales/coupon'

const scanned = () => ({ userCoupon: undefined as Coupon | undefined })

/** In stock like the three below: they belong to the set that pages can count on, and none uses them at present. */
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
