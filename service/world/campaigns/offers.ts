import { dayStart, MINUTE } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Books } from '../books'
import type { Lottery } from '../draws/index'
import type { Env } from '../env'
import type { Goods } from '../goods/goods'
import type { Account } from '../people/accounts'
import { createBelongings } from '../people/belongings'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { coupon, prop, type Reward, type Rewards } from '../rewards'
import type { createCoupons } from '../sales/coupons'
import { createTimeline } from '../timeline'

/** What can be had for points or for 岚豆, one piece at a time. */
export interface Offer {
  id: number
  gives: Reward & { kind: 'coupon' | 'prop'; id: number }
  pays: 'points' | 'beans'
  /** Whole points, or hundredths of a bean. */
  price: number
  /** How many are left this month; of a daily one how many there are each day. */
  stock: number
  /** Opens every day at this minute, and then each person can have one. */
  daily?: number
}

export interface TakenOffer {
  id: number
  at: number
  person: Account
  offer: Offer
}

/** Somewhat less than they take off at most; in the daily rounds a little less still. */
const offers: Omit<Offer, 'id'>[] = [
  { gives: coupon(2), pays: 'points', price: 480, stock: 500 },
  { gives: coupon(1), pays: 'points', price: 1900, stock: 200 },
  { gives: coupon(7), pays: 'points', price: 1140, stock: 200 },
  { gives: coupon(6), pays: 'points', price: 19_000, stock: 0 },
  { gives: coupon(11), pays: 'points', price: 290, stock: 1000 },
  { gives: coupon(4), pays: 'points', price: 950, stock: 100 },
  { gives: coupon(2), pays: 'beans', price: 480, stock: 500 },
  { gives: coupon(1), pays: 'beans', price: 1900, stock: 200 },
  { gives: coupon(7), pays: 'beans', price: 1140, stock: 0 },
  { gives: coupon(5), pays: 'beans', price: 2850, stock: 100 },
  { gives: coupon(1), pays: 'points', price: 1800, stock: 20, daily: 0 },
  { gives: coupon(5), pays: 'points', price: 2700, stock: 5, daily: 10 * 60 },
  { gives: coupon(6), pays: 'points', price: 18_000, stock: 3, daily: 20 * 60 },
  { gives: coupon(1), pays: 'beans', price: 1800, stock: 20, daily: 0 },
  { gives: coupon(5), pays: 'beans', price: 2700, stock: 5, daily: 20 * 60 },
  { gives: prop(1), pays: 'points', price: 480, stock: 100 },
  { gives: prop(2), pays: 'beans', price: 950, stock: 100 },
]

/** Pieces of what was gone when the shop opened, when it is there again. */
const AFTER_NONE = 5

interface Parts {
  agenda: Agenda
  books: Books
  people: People
  coupons: ReturnType<typeof createCoupons>
  props: Lottery['props']
  rewards: Rewards
  /** There are new pieces of these every day. */
  limited: { readonly goods: readonly Goods[] }
}

/** The counter of the points mall. */
export function createOffers({ now }: Env, { agenda, books, people, coupons, props, rewards, limited }: Parts) {
  const all = offers.map((offer, index): Offer => ({ ...offer, id: index + 1 }))
  const done = createTimeline<TakenOffer>()
  const ofEach = createBelongings<TakenOffer>(people)
  let lastId = 0

  const doneToday = (offer: Offer) => done.read({ since: dayStart(now()) }).filter((one) => one.offer === offer)
  const left = (offer: Offer): number => offer.stock - (offer.daily === undefined ? 0 : doneToday(offer).length)
  const hadToday = (offer: Offer, person?: Account): boolean =>
    offer.daily !== undefined && person !== undefined && doneToday(offer).some((one) => people.isSame(one.person, person))
  /** When today's round of a daily offer opens. */
  const opensAt = ({ daily = 0 }: Offer): number => dayStart(now()) + daily * MINUTE

  agenda.monthly(() => {
    for (const [index, { stock, daily }] of offers.entries()) if (daily === undefined) all[index].stock = stock || AFTER_NONE
  })
  const pieces = limited.goods.map(({ styles: [style] }) => ({ style, count: style.stock || AFTER_NONE }))
  agenda.daily(() => {
    for (const { style, count } of pieces) style.stock = count
  })

  return {
    all,
    /** The offers whose reward can still be used, by this person where they are known. */
    offered: (person?: Account): Offer[] => all.filter(({ gives }) => rewards.isGood(gives, person)),
    /** How many are left for this person. */
    leftFor: (offer: Offer, person?: Account): number => (hadToday(offer, person) ? 0 : left(offer)),
    opensAt,
    offer: (id: number): Offer => all.find((offer) => offer.id === id) ?? refuse('该商品已下架'),
    /** The latest first. */
    of: (person: Account): TakenOffer[] => ofEach.ofAccount(person).reverse(),

    take(person: Account, offer: Offer): void {
      const { gives, pays, price, daily } = offer
      if (daily !== undefined && now() < opensAt(offer)) refuse('活动未开始~')
      if (!rewards.isGood(gives, person)) refuse('该商品已下架')
      if (left(offer) <= 0) refuse(daily === undefined ? '本月已兑完，下月1日补货' : '来晚了，已被兑完')
      if (daily !== undefined) people.check(person)
      if (hadToday(offer, person)) refuse('每人每天限兑1张，明天再来吧')
      const id = ++lastId
      const title = `兑换${gives.kind === 'coupon' ? coupons.kind(gives.id).name : props.kind(gives.id).name}`
      books.move({ person, kind: 'purchase', title, order: `JF${id}`, [pays]: -price })
      if (daily === undefined) offer.stock--
      rewards.give(person, [gives], title)
      const taken = { id, at: now(), person, offer }
      done.add(taken)
      ofEach.add(person, taken)
    },
  }
}

export type Offers = ReturnType<typeof createOffers>
