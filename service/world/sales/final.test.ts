/*
 * Plays orders through a whole shop to pin down when what buying brings becomes lasting: after
 * payment, receipt and seven further days, or at once for cards. The tests share one shop
 * variable, opened anew before each of them, and move its clock by hand, since finality is reached
 * through work put on the agenda. Snapshots of what people own, taken before and after, show
 * whether refunds and returned goods leave anything behind.
 */
import { beforeEach, expect, test } from 'vitest'
import { openShop, type Shop } from '../../test-shop'
import type { Goods } from '../goods/goods'
import type { Account } from '../people/accounts'
import type { Order } from './order'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

let shop: Shop
// Vitest calls a function that this hook returns as a cleanup; void makes it return nothing.
beforeEach(() => void (shop = openShop()))

/**
 * The clock has to move first, so that catchUp finds what has fallen due by the new time.
 */
const wait = (time: number) => {
  shop.time.now += time
  shop.world.agenda.catchUp()
}

/** Dear goods of the mall, which come with two coupons each. */
function dearGoods(): Goods {
  const found = shop.world.goods.mall.goods.find(
    ({ delivery, least, limit, negotiable, preSale }) =>
      delivery === 'express' && least === 1 && !limit && !negotiable && !preSale,
  )!
  // The goods are changed in place, and a second call in the same shop finds them again. One piece
  // promises 2 × 1 coupons of id 2.
  found.coupons = [{ id: 2, count: 2 }]
  found.styles[0].price = 200_000
  found.styles[0].stock = 100
  return found
}

/**
 * Whoever buys, the parcel goes to the default address of shop.me, because a mall order without an
 * address is refused. Without outside, an amount that the purses don't cover would be refused too.
 * The order returned is the live one, so its later state can be read from it.
 */
function buy(person: Account, goods: Goods): Order {
  const { addresses, bank, sales } = shop.world
  const pieces = [{ goods, style: goods.styles[0], count: 1 }]
  const address = addresses.defaultOf(shop.me.id)
  const order = sales.order(person, { seller: 'mall', pieces, address, outside: true })
  bank.pay(sales.bill(order))
  return order
}

/** Everything that buying could have brought somebody. */
function belongings(person: Account) {
  // The purse is copied, so that a snapshot doesn't follow later changes to it.
  const { coupons, frames, lottery, rewards, tasks, messages } = shop.world
  return {
    purse: { ...person.purse },
    coupons: coupons.of(person.id).map(({ kind }) => kind.id),
    frames: frames.of(person).length,
    draws: rewards.drawsOf(person, 1),
    pieces: lottery.bag.lying(person.id).length,
    tasks: tasks.boards.flatMap((board) => board.tasks.filter((task) => tasks.stateOf(person, board, task).isDone)).length,
    letters: messages.of(person, 1).filter(({ text }) => text.includes('恭喜')).length,
  }
}

test('who buys and gives back, however often, has nothing of it; who keeps the goods has everything that comes with them', () => {
  const { accounts, invitations, parcels, sales } = shop.world
  const goods = dearGoods()
  const inviter = accounts.register({ nickname: '老朋友', mobile: '13900000007' })
  const friend = accounts.register({ nickname: '新朋友', mobile: '13900000008' })
  invitations.welcome(friend, inviter, 2)
  const before = [friend, inviter].map(belongings)

  // The rounds refund an order that was never received, then one received a day ago, then one
  // received two days ago: all within the seven days before conclude.
  for (let time = 0; time < 3; time++) {
    const order = buy(friend, goods)
    wait(20 * MINUTE)
    if (time) parcels.receive(order)
    // Also over a midnight, at which those are drawn who have spent much.
    wait(time * DAY)
    sales.refund(order)
    expect([friend, inviter].map(belongings)).toEqual(before)
  }
  // The conclusions planned at receipt still come due after their refunds, and must then find
  // nothing left to give.
  wait(30 * DAY)
  expect([friend, inviter].map(belongings)).toEqual(before)

  const kept = buy(friend, goods)
  wait(20 * MINUTE)
  parcels.receive(kept)
  expect(belongings(friend)).toMatchObject({ purse: { experience: 0 }, tasks: 0, coupons: [11] })
  wait(7 * DAY)
  // No refund lowers what was spent here, so conclude books the payment's due as experience, cent
  // for cent.
  const { price } = kept.payments[0]
  const [hers, mine] = [friend, inviter].map(belongings)
  expect(hers.purse.experience).toBe(price.due)
  expect(hers.coupons).toEqual(expect.arrayContaining([2, 2, 11]))
  expect(hers.tasks).toBeGreaterThan(2)
  // One coupon more after four orders: the three that were refunded count for nothing.
  expect(mine.coupons.length).toBe(before[1].coupons.length + 1)
})

test('a card whose code is known is final at once', () => {
  // onPaid concludes card orders itself, and the listener for received parcels skips them. The
  // second look after 30 days would show experience that was booked twice. Cards have no member
  // price, so the style's price is what counts.
  const { advancements, bank, sales } = shop.world
  const [card] = advancements.cards
  const { experience } = shop.me.purse
  const pieces = [{ goods: card, style: card.styles[0], count: 1 }]
  bank.pay(sales.bill(sales.order(shop.me, { seller: 'cards', pieces, outside: true })))
  expect(shop.me.purse.experience).toBe(experience + card.styles[0].price)
  wait(30 * DAY)
  expect(shop.me.purse.experience).toBe(experience + card.styles[0].price)
})

test('what was asked for in time is decided before a purchase is final', () => {
  const { world, me } = shop
  const { claims, parcels } = world
  const order = buy(me, dearGoods())
  const { experience } = me.purse
  wait(20 * MINUTE)
  parcels.receive(order)
  // The claim comes one minute before the order would be final. While a line is claimed, conclude
  // puts itself off by a day, so experience may come up to a day after the claim is withdrawn.
  wait(7 * DAY - MINUTE)
  const claim = claims.ask(order, order.lines, { kind: 'return', reason: '不喜欢' })
  claims.agree(claim)
  wait(2 * DAY)
  expect(me.purse.experience).toBe(experience)
  claims.withdraw(claim)
  wait(DAY)
  expect(me.purse.experience).toBeGreaterThan(experience)
})

test('a gift of the first order that was used up is kept from the refund, and stays with another order', () => {
  const { world } = shop
  const { accounts, books, purchaseGifts, sales } = world
  const goods = dearGoods()
  const person = accounts.register({ nickname: '新朋友', mobile: '13900000008' })
  const [first, second] = [buy(person, goods), buy(person, goods)]
  // The first order goes back, yet the 100 points stay, now held by the second.
  sales.refund(first)
  expect([person.purse.points, purchaseGifts.of(second)?.points]).toEqual([100, 100])

  books.move({ person, kind: 'purchase', title: '抽奖', order: 'JG1', points: -60 })
  const { money } = sales.refund(second).amounts
  // Of the 100 points 60 are used, so the refund can take back only 40. The missing 60 are kept
  // from the money as 60 cents, and the purse ends at 0. The purchase after that brings no new
  // gift.
  expect([second.payments[0].price.money - money, person.purse.points, belongings(person).coupons]).toEqual([60, 0, []])
  buy(person, goods)
  expect(person.purse.points).toBe(0)
})

test('goods that were sent back bring nothing, even if their buyer asked for less than was paid', () => {
  const { accounts, claims, invitations, parcels } = shop.world
  const inviter = accounts.register({ nickname: '老朋友', mobile: '13900000007' })
  const friend = accounts.register({ nickname: '新朋友', mobile: '13900000008' })
  invitations.welcome(friend, inviter, 2)
  const before = [friend, inviter].map(belongings)

  const order = buy(friend, dearGoods())
  wait(20 * MINUTE)
  parcels.receive(order)
  // One cent less than was paid. The purse must still match the snapshot at the end, so the refund
  // has to count the whole due as no longer spent, not just the money returned.
  const most = order.payments[0].price.due - 1
  const claim = claims.ask(order, order.lines, { kind: 'return', reason: '不喜欢', most })
  wait(5 * MINUTE)
  claims.sendBack(claim, { carrier: '圆通', no: 'YT1', mobile: '' })
  wait(5 * MINUTE)
  claims.takeBack(claim)
  expect([claim.state, order.state, order.refunds[0].amounts.money]).toEqual(['done', 'closed', most])
  wait(30 * DAY)
  expect([friend, inviter].map(belongings)).toEqual(before)
})

test('whoever keeps one of two goods for a little money back keeps the gift, and pays nothing for what they have used of it', () => {
  const { accounts, addresses, bank, books, parcels, sales } = shop.world
  const person = accounts.register({ nickname: '新朋友', mobile: '13900000008' })
  const goods = dearGoods()
  // Two styles of the same goods make two lines, which can be refunded separately.
  const pieces = goods.styles.slice(0, 2).map((style) => ({ goods, style, count: 1 }))
  const address = addresses.defaultOf(shop.me.id)
  const order = sales.order(person, { seller: 'mall', pieces, address, outside: true })
  bank.pay(sales.bill(order))
  wait(20 * MINUTE)
  parcels.receive(order)
  books.move({ person, kind: 'purchase', title: '抽奖', order: 'JG1', points: -60 })

  const [scratched, unwanted] = order.lines
  // The scratched piece stays with its buyer for 500 cents, so the order still has goods that were
  // kept. The gift therefore stays: the second refund pays the full price, and 100 - 60 = 40
  // points remain.
  sales.refund(order, [scratched], { most: 500 })
  sales.refund(order, [unwanted], { areBack: true })
  expect([order.refunds[1].amounts.money, person.purse.points]).toEqual([unwanted.price, 40])
})
