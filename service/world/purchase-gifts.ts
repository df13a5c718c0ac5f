import type { Books } from './books'
import type { createCoupons, HeldCoupon } from './coupons'
import type { Journal } from './journal'
import type { Order } from './sales/order'
import type { Sales } from './sales/index'

/** What came with an order. */
export interface PurchaseGift {
  points: number
  coupons: HeldCoupon[]
}

const CLAIM = 'first purchase'
const POINTS = 100
/** A coupon that never expires. */
const COUPON = 11

interface Parts {
  books: Books
  coupons: ReturnType<typeof createCoupons>
  journal: Journal
  sales: Sales
}

/** Whoever pays for something in the mall for the first time finds a gift with it. It is theirs, whatever becomes of the order. */
export function createPurchaseGifts({ books, coupons, journal, sales }: Parts) {
  const gifts = new Map<Order, PurchaseGift>()

  sales.onChange((order) => {
    const { person, seller, state, payments, no } = order
    const isFirst = !journal.read('claim', { by: person }).some(({ what }) => what === CLAIM)
    if (seller !== 'mall' || state !== 'paid' || !payments.some(({ price }) => price.due) || !isFirst) return
    journal.note(person, 'claim', CLAIM)
    books.move({ person, kind: 'reward', title: '商城首单礼', order: `${no}-L`, points: POINTS })
    gifts.set(order, { points: POINTS, coupons: [coupons.give(person.id, COUPON)] })
  })

  return { of: (order: Order): PurchaseGift | undefined => gifts.get(order) }
}
