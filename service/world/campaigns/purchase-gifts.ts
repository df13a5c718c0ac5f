import type { Env } from '../env'
import { coupon, points, type Grant, type Rewards } from '../rewards'
import type { HeldCoupon } from '../sales/coupons'
import type { Sales } from '../sales/index'
import type { Order } from '../sales/order'

/** What came with an order. */
export interface PurchaseGift {
  points: number
  coupons: HeldCoupon[]
}

const POINTS = 100
const gift: Grant = {
  name: 'first purchase',
  title: '商城首单礼',
  rewards: [
    points(POINTS),
    // One that never expires.
    coupon(11),
  ],
}

/** Whoever first pays for something in the mall, from now on, finds a gift with it. It is theirs, whatever becomes of the order. */
export function createPurchaseGifts({ now }: Env, { rewards, sales }: { rewards: Rewards; sales: Sales }) {
  const gifts = new Map<Order, PurchaseGift>()
  const begin = now()

  sales.onChange((order) => {
    const { person, seller, state, payments, madeAt } = order
    if (madeAt < begin || seller !== 'mall' || state !== 'paid' || !payments.some(({ price }) => price.due)) return
    if (rewards.isDue(person, gift)) gifts.set(order, { points: POINTS, coupons: rewards.claim(person, gift) })
  })

  return { of: (order: Order): PurchaseGift | undefined => gifts.get(order) }
}
