import type { Books } from '../books'
import type { Env } from '../env'
import { coupon, points, type Grant, type Rewards } from '../rewards'
import type { createCoupons, HeldCoupon } from '../sales/coupons'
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

interface Parts {
  books: Books
  coupons: ReturnType<typeof createCoupons>
  rewards: Rewards
  sales: Sales
}

/**
 * Whoever first pays for something in the mall, from now on, finds a gift with it. It goes back with the goods, unless there is
 * another order by then that it can come with.
 */
export function createPurchaseGifts({ now }: Env, { books, coupons, rewards, sales }: Parts) {
  const gifts = new Map<Order, PurchaseGift>()
  const begin = now()

  const bringsOne = ({ seller, paidAt, state, payments, madeAt }: Order): boolean =>
    madeAt >= begin && seller === 'mall' && paidAt !== undefined && state !== 'closed' && payments.some(({ price }) => price.due)
  const nextOf = (order: Order) => sales.of(order.person, 'mall').find((other) => other !== order && bringsOne(other))
  const goesWith = (order: Order): boolean => gifts.has(order) && !nextOf(order)
  const isThere = ({ owner, order, id }: HeldCoupon) => !order && coupons.of(owner).some((held) => held.id === id)

  sales.onChange((order) => {
    const { person } = order
    if (bringsOne(order) && rewards.isDue(person, gift))
      gifts.set(order, { points: POINTS, coupons: rewards.claim(person, gift) })
  })
  sales.accompany({
    usedUp(order) {
      const found = gifts.get(order)
      if (!found || nextOf(order)) return 0
      const { person } = order
      const spent = found.coupons.filter((coupon) => coupon.owner !== person.id || !isThere(coupon))
      return Math.max(0, found.points - person.purse.points) + spent.reduce((sum, { kind }) => sum + kind.off, 0)
    },
    takeBack(order) {
      const found = gifts.get(order)
      if (!found) return
      const { person, no } = order
      const next = nextOf(order)
      const isWhole = !this.usedUp(order)
      gifts.delete(order)
      if (next) return void gifts.set(next, found)
      const points = Math.min(found.points, person.purse.points)
      books.move({ person, kind: 'reward', title: `${gift.title}退回`, order: no, points: -points })
      for (const coupon of found.coupons) if (coupon.owner === person.id && isThere(coupon)) coupons.takeBack(coupon)
      if (isWhole) rewards.renounce(person, gift)
    },
  })

  return {
    of: (order: Order): PurchaseGift | undefined => gifts.get(order),
    /** Whether it has to come back with the last goods of an order. */
    goesWith,
  }
}
