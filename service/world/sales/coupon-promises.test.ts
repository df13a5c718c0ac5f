/*
 * Holds the coupon sheets that the shop's requests answer with against what its checkouts take
 * off, with the world from openShop behind both. The first test asks for the same purchase twice,
 * as a list of promised sums and through the pricing with one held coupon after another, and
 * expects both to agree to the cent. The others look at the offers themselves: goods without a
 * price show no coupon, and a clock moved on or a dropped series takes kinds out of offers and
 * rewards.
 */
import { expect, test } from 'vitest'
import { DAY } from '../../../src/domain/dates'
import { toCents } from '../../../src/domain/money/money'
import { openShop } from '../../test-shop'
import { treeStages } from '../campaigns/nurture'
import type { Goods } from '../goods/goods'
import { Refusal } from '../refusal'
import type { Seller } from './order'

/**
 * A row of a sheet. The sum is text in whole units of money, so it has to go through toCents
 * before it can be compared with a price.
 */
interface Offered {
  id: number
  sub_price: string
}

/** What a checkout takes off for a coupon; 0 when it refuses it. */
function taken(price: () => number): number {
  try {
    return price()
  } catch (refusal) {
    // Only a refusal counts as nothing taken off. Any other error goes on and fails the test, or a
    // broken checkout would pass for one that takes no coupon.
    if (refusal instanceof Refusal) return 0
    throw refusal
  }
}

test('every checkout takes off what its coupon sheet has promised, and nothing for the others', async () => {
  const { world, ask, me } = openShop()
  const { coupons, goods, advancements, lottery, sales, addresses } = world
  // Giving looks neither at the stock nor at isReserved, so this also brings the kinds that nobody
  // could receive now, such as those with none left.
  for (const { id } of coupons.kinds) coupons.give(me.id, id)
  // The postage coupon stays out because it counts nothing but postage lines, while the sums
  // compared here are those of goods and draws.
  const held = coupons.of(me.id).filter((coupon) => coupons.isUsable(coupon) && coupon.kind.name !== '包裹免邮券')

  const bill = (seller: Seller, entry: Goods, coupon = 0) => {
    const pieces = [{ goods: entry, style: entry.styles.at(-1)!, count: 1, inSale: seller === 'sale' }]
    return sales.price(me, { seller, pieces, coupon, address: addresses.defaultOf(me.id), outside: true })
  }
  // The price has to lie above 20,000 cents so that the coupon for category 3, with its threshold
  // of 19,900, is among those that can be used.
  const isPlush = ({ categories, styles, limit, preSale }: Goods) =>
    categories.includes(3) && !limit && !preSale && styles.at(-1)!.price > 20_000
  const plush = goods.mall.goods.find(isPlush)!
  const onSale = goods.sale.goods.find(({ flashSale }) => flashSale)!
  const [card] = advancements.cards
  const [partners] = goods.partner.goods
  const series = lottery.boxes.seriesOf(1)
  const draws = (coupon: number) =>
    lottery.orders.price(me, { kind: 'draw', series, count: 20, times: 1, coupon, usePoints: false }).coupon

  /** What the sheet of partners, sales, cards and draws promises for a sum. */
  const sheet = async (name: 'jd.user_coupon_jd' | 'blind_box.user_coupon', cents: number, asked: object) => {
    const all: Offered[] = []
    for (let page = 1; ; page++) {
      const { data } = await ask(name, { ...asked, payTotal: cents / 100, payCount: 1, page })
      all.push(...data.coupon_list_can_use)
      // Only an empty page ends the sheet, so coupons on later pages are compared too.
      if (!data.coupon_list_can_use.length) return all
    }
  }
  const form = { goods_list: [{ id: plush.id, goods_attr_id: plush.styles.at(-1)!.id, num: 1 }] }
  const partnerSum = bill('partner', partners)

  // Each entry has the sheet, the checkout and the sum before the coupon. All three must speak of
  // the same purchase, which is why the last style of a goods is taken throughout.
  const checkouts: Record<string, [promised: Promise<Offered[]>, off: (coupon: number) => number, whole: number]> = {
    draws: [sheet('blind_box.user_coupon', series.price * 20, { series_id: series.id }), draws, series.price * 20],
    cards: [
      sheet('jd.user_coupon_jd', card.styles.at(-1)!.price, { advance_id: card.id }),
      (coupon) => bill('cards', card, coupon).off,
      card.styles.at(-1)!.price,
    ],
    'a flash sale': [
      sheet('jd.user_coupon_jd', onSale.flashSale!.price, { goods_id: onSale.id }),
      (coupon) => bill('sale', onSale, coupon).off,
      onSale.flashSale!.price,
    ],
    'partner goods': [
      sheet('jd.user_coupon_jd', partnerSum.due, {}),
      (coupon) => bill('partner', partners, coupon).off,
      partnerSum.due,
    ],
    'the mall': [
      ask('order.usable_coupon_list', { form_data: JSON.stringify(form), is_cant_use_list: 0 }).then(({ data }) => data.list),
      (coupon) => bill('mall', plush, coupon).off,
      plush.styles.at(-1)!.price,
    ],
  }
  const used = new Set<string>()
  for (const [where, [asked, off, whole]] of Object.entries(checkouts)) {
    // A sheet may name the full amount of a coupon, but a checkout takes off no more than there is
    // to pay: 2000 promised on a purchase of 1500 is expected as 1500.
    const promised = new Map((await asked).map(({ id, sub_price }) => [id, Math.min(whole, toCents(sub_price))]))
    for (const { id, kind } of held) {
      // A coupon that the sheet leaves out is expected to take off 0. The place and the name are
      // compared as well, just to show in a failure which pair disagrees.
      expect([where, kind.name, taken(() => off(id))]).toEqual([where, kind.name, promised.get(id) ?? 0])
      if (promised.has(id)) used.add(kind.name)
    }
  }
  // Each kind is good for something, but for those of a shop outside the app and of series that weren't asked for.
  const useless = held.map(({ kind }) => kind).filter(({ name, release }) => !used.has(name) && !release)
  expect([...new Set(useless.map(({ name }) => name))]).toEqual(['线下快闪店当面付立减'])
})

test('goods that cost points alone offer no coupon: it would take nothing off', async () => {
  const { world, ask } = openShop()
  const offered = async (isPointsAlone: boolean) => {
    // A price of 0 makes the negation true, so true finds goods for points alone and false finds
    // some that cost money too.
    const { id } = world.goods.points.goods.find(({ price }) => !price === isPointsAlone)!
    return (await ask('integral_mall.goods_detail', { id })).data.detail.goods_coupon_center.length > 0
  }
  expect([await offered(true), await offered(false)]).toEqual([false, true])
})

test('what has ended, or would end before it can be used, is offered nowhere and given by nobody', async () => {
  const { world, time, ask, me, other } = openShop()
  const { coupons, goods, lottery, rewards } = world
  const kindOf = (word: string) => coupons.kinds.find(({ name }) => name.includes(word))!
  // One kind for each way to end: a fixed period with 18 days left, a reserved one that lasts 15
  // days from receipt, and one limited to series 1. The states below come in this order.
  const [season, release, own] = ['开学季', '复古电台', '云朵兔'].map(kindOf)
  const [bought] = goods.mall.goods
  bought.coupons = [{ id: season.id, count: 1 }]
  const offered = async () => {
    const pages = await Promise.all([1, 2].map((page) => ask('new_integral.coupon', { type: 0, page })))
    const centre = pages.flatMap(({ data }) => data.list.map(({ id }: { id: number }) => id))
    const { goods: page } = (await ask('goods.detail', { id: bought.id })).data
    const beside = page.goods_coupon_center.map(({ id }: { id: number }) => id)
    const states = await Promise.all(
      [season, release, own].map(
        async ({ id }) => (await ask('new_integral.detail', { coupon_id: id }, { as: other })).data.list.status,
      ),
    )
    return { season: [centre, beside].map((list) => list.includes(season.id)), release: centre.includes(release.id), states }
  }
  expect(await offered()).toEqual({ season: [true, true], release: false, states: [0, 0, 0] })

  // A coupon that was made for an opening lives on after it, as long as the series is sold.
  time.now += 20 * DAY
  // After 20 days the fixed period is over, and state 3 tells so. The reserved kind has no period:
  // its 15 days count from receipt, so it is still good.
  expect(await offered()).toEqual({ season: [false, false], release: true, states: [3, 0, 0] })
  expect(await ask('coupon.receive', { coupon_id: season.id }, { as: other })).toMatchObject({ code: 1, msg: '该优惠券已过期' })
  // The third kind is limited to this series alone. Without it isGood finds nothing that the
  // coupon could pay for, and its state becomes 3 although no time has passed.
  lottery.boxes.drop(lottery.boxes.seriesOf(1))
  expect((await offered()).states).toEqual([3, 0, 3])

  time.now += 400 * DAY
  const { boards } = world.tasks
  const given = [
    ...boards.flatMap(({ tasks }) => tasks.flatMap((task) => task.rewards)),
    ...world.checkIn.campaigns.flatMap(({ steps }) => [...steps.streak, ...steps.total].flatMap((step) => step.rewards)),
    ...world.levels.benefits.flatMap((benefit) => benefit.rewards),
    ...world.memberCards.kinds.flatMap(({ awards }) => awards),
    ...world.nineGrids.all.flatMap(({ prizes }) => prizes.flatMap(({ gives }) => gives ?? [])),
    ...world.invitations.campaigns.flatMap(({ newcomer, inviter }) => [newcomer, inviter]),
    ...world.rollRooms.today().flatMap(({ prizes }) => prizes),
    ...treeStages.flatMap((stage) => stage.rewards),
  ]
  // An empty list would satisfy the next check without proving anything, so there must be plenty
  // of rewards first.
  expect(given.length).toBeGreaterThan(100)
  // Comparing the bad ones with an empty list, instead of counting them, lets a failure show which
  // rewards they are.
  expect(given.filter((reward) => !rewards.isGood(reward))).toEqual([])
  lottery.props.give(me.id, 2)
  expect(lottery.props.of(me.id)).toHaveLength(3)
})
