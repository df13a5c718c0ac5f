/*
 * Changes series, boxes, coupons and goods through the desk's endpoints as the owner, then checks
 * what buyers hold, see or receive. Purchases and draws are mostly made directly on `world`, while
 * `ask` plays the requests of the merchant and of buyers. Each test works on the shop that
 * `beforeEach` has just opened, and moves `time.now` by hand where the order or the end of
 * something matters. Most desk helpers read a form first and send it back altered.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import type { EndpointName } from '../../../src/domain/endpoints'
import { openShop, type Shop } from '../../test-shop'
import type { Account } from '../../world/people/accounts'
import { boards } from '../../world/people/messages'

/** What the merchant takes away or changes, and what becomes of that which people have of it. */

const CLASSIC = 1
const QUEUE = 9
const MULTIPLIED = 10
const GIFTS = 2

/**
 * These are reassigned before each test. Helpers such as `desk` read them when they are called, so
 * they reach the current shop and not the one opened here.
 */
let { world, time, me, other: owner, ask }: Shop = openShop()
let buyer: Account
beforeEach(() => {
  ;({ world, time, me, other: owner, ask } = openShop())
  // The buyer has to come from the new world, because an account of an earlier shop would not
  // belong to the books and bags under test.
  buyer = world.accounts.all[1]
})

const desk = (name: EndpointName, data: object = {}, method?: string) => ask(name, data, { as: owner, method })
const series = (id: number) => desk('app_admin.series_edit', { id }, 'GET')
/**
 * The whole form is read and sent back with the changes laid over it, so fields that a test does
 * not name keep their values. The answer is returned for tests that check its code or message.
 */
const change = async (id: number, changes: object) => {
  const { series_info } = await series(id)
  return desk('app_admin.series_edit', { series_info: { ...series_info, ...changes }, initialize: 1 }, 'POST')
}
/**
 * Takes the number of the box first and the series second, the reverse of `boxOf`.
 */
const boxAt = (id: number, of: number) => world.lottery.boxes.boxOf(of, id)

/** Makes all boxes anew, perhaps from other rows of the pool. */
async function makeAnew(id: number, rows = (all: any[]) => all) {
  // Two steps in a fixed order: binding the rows answers with `bind_kinds_id`, and loading the
  // boxes needs that id. Without `rows` the pool goes back as it was read.
  const { bind_kinds } = await series(id)
  const { bind_kinds_id } = await desk('app_admin.bind_kinds', { id, type: 2, bind_kinds: rows(bind_kinds) })
  return desk('app_admin.load_boxes', { id, bind_kinds_id })
}

describe('a new box has nothing of the one whose number it gets', () => {
  const lastBoxGoes = async (id: number) => {
    // The highest number is removed so that the one box added afterwards gets the same number
    // again. Deletion goes by the box's `no`, not by its number within the series.
    const number = world.lottery.boxes.numbers(world.lottery.boxes.seriesOf(id)).at(-1)!
    await desk('app_admin.delete_all_boxes', { ids: [boxAt(number, id).no] })
    await desk('app_admin.load_boxes', { id, add_boxes_num: 1 })
  }
  const fewerAndMore = async (id: number) => {
    const { series_info } = await series(id)
    // Shrinks the series to one box and then restores the old count, which is read before the loop
    // because the first change overwrites it. The boxes are made anew after each step, so the last
    // number disappears and returns.
    for (const boxes_num of ['1', series_info.boxes_num]) {
      await change(id, { boxes_num })
      await makeAnew(id)
    }
  }
  const endlessAndBack = async (id: number) => {
    const { series_info } = await series(id)
    // Goes to play '10' and back to the play read beforehand, so the series ends as it began but
    // has passed through the endless kind.
    for (const play_id of ['10', series_info.play_id]) await change(id, { play_id })
  }

  test.each([
    ['deleted and added', lastBoxGoes],
    ['fewer, and then more', fewerAndMore],
    ['endless, and back', endlessAndBack],
  ])('%s', async (_, remake) => {
    for (const id of [GIFTS, QUEUE, MULTIPLIED]) {
      // A function and not a value, because the box has to be looked up again after the remake;
      // the object from before would still show its 40 draws.
      const last = () => boxAt(world.lottery.boxes.numbers(world.lottery.boxes.seriesOf(id)).at(-1)!, id)
      world.lottery.draws.draw({ person: buyer, box: last(), count: 40, paid: 100 })
      await remake(id)
      const box = last()
      // The 40 draws from before must have left no trace: nothing drawn, everything remaining and
      // no draw recorded under this box.
      expect([box.drawn, box.remain, world.lottery.draws.ofBox(box)]).toEqual([0, box.size, []])
      for (const pledge of box.series.pledges) expect(world.lottery.pledges.leftOf(box, pledge)).toBe(pledge.pieces)
      // One person takes the full size in a single draw, so every gift of the box has to fall to
      // them. Both lists of tiers are sorted, as the order in which gifts come does not matter.
      const { won } = world.lottery.draws.draw({ person: me, box, count: box.size, paid: 100 })
      const gifts = box.prizes.filter(({ gift }) => gift)
      // Whoever pays for all of it gets all that comes with it.
      expect(
        won
          .filter(({ reason }) => reason === 'gift')
          .map(({ prize }) => prize.tier)
          .sort(),
      ).toEqual(gifts.map(({ tier }) => tier).sort())
    }
  })
})

test('what comes on top of a box comes, also when the merchant takes so much out that its moment has passed', () => {
  const { draws, pools } = world.lottery
  const box = boxAt(9, GIFTS)
  const buyAll = (count: number) => draws.draw({ person: buyer, box, count, paid: 100 })
  buyAll(30)
  // Gifts keep what is left of them, while other prizes are cut to one at most: 7 left becomes 1,
  // and 0 stays 0. After 30 draws this shrinks the box sharply without touching the gifts.
  const left = (gift: unknown, at: number) => (gift ? box.left[at] : Math.min(box.left[at], 1))
  const rows = box.prizes.map((prize, at) => ({ ...prize, goods: prize.id, count: left(prize.gift, at), big: false, desk: {} }))
  pools.restock(box, rows)
  buyAll(box.remain)
  // Counts of zero are filtered out, so a gift that was skipped would remain in this list and fail
  // the test.
  expect(box.left.filter(Boolean)).toEqual([])
})

/** Somebody buys draws to open later. */
function buyAhead(id: number, count: number, as = buyer): void {
  const { orders, boxes } = world.lottery
  // The points are credited first, and the order may use them, so paying settles it here. The
  // refund test below sets `usePoints` to false and has to pay the bill at the bank.
  world.books.open(as, { points: 1_000_000 })
  const choice = { kind: 'chances' as const, series: boxes.seriesOf(id), count, times: 1, coupon: 0, usePoints: true }
  orders.pay(orders.create(as, choice), 'outside')
}

describe('draws that were bought ahead bring what was sold', () => {
  // Reduces a pool to its last D row with a probability of 100, since `rowsIn` refuses rows that
  // do not add up to 100.000. A single prize also makes it obvious whether a draw came from the
  // new pool or the old one.
  const onlyCheapest = (rows: any[]) => [{ ...rows.filter(({ kinds }) => kinds === 'D').at(-1), total: 10, probability: 100 }]
  const PLACES = 12
  const ENDLESS = 3
  const DUEL = 14

  // Each case has a name, a series and a change by the merchant. The change returns the desk's
  // answer, so that the test can make sure it was accepted before looking at the bag.
  test.each<[string, number, (id: number) => Promise<{ code: number }>]>([
    ['boxes made anew from another pool', PLACES, (id) => makeAnew(id, onlyCheapest)],
    ['an endless series with another pool', ENDLESS, (id) => makeAnew(id, onlyCheapest)],
    [
      'more boxes, of another kind',
      PLACES,
      async (id) => {
        await desk('app_admin.bind_kinds', { id, type: 2, bind_kinds: onlyCheapest((await series(id)).bind_kinds) })
        return desk('app_admin.load_boxes', { id, add_boxes_num: 1 })
      },
    ],
    ['a series that becomes endless', PLACES, (id) => change(id, { play_id: '10' })],
    [
      'other odds in the one box of an endless series',
      ENDLESS,
      async (id) => {
        const box = { id: boxAt(1, id).no }
        const { edit_box_data } = await desk('app_admin.load_boxes_data', box, 'GET')
        return desk('app_admin.load_boxes_data', { ...box, edit_box_data: onlyCheapest(edit_box_data) }, 'POST')
      },
    ],
    [
      'other presents in a duel',
      DUEL,
      async (id) => {
        // The presents of a duel are in `bind_kinds_1` and go back with type 1, unlike the pool
        // itself, which uses type 2.
        const { bind_kinds_1: rows } = await series(id)
        return desk('app_admin.bind_kinds', { id, type: 1, bind_kinds: [{ ...rows[0], total: 1, probability: 100 }] })
      },
    ],
  ])('%s: they are opened first, and their owner reads so', async (_, id, remake) => {
    const one = world.lottery.boxes.seriesOf(id)
    // Both are noted before the change: the size of the bag, to tell new prizes from old ones, and
    // everything the series could give then, including presents for winners and losers and
    // pledges.
    const [before, pool] = [
      world.lottery.bag.lying(buyer.id).length,
      [...one.prizes, ...one.winners, ...one.losers, ...one.pledges.map(({ prize }) => prize)],
    ]
    buyAhead(id, 100)
    expect((await remake(id)).code).toBe(0)
    const won = world.lottery.bag.lying(buyer.id).slice(before)
    // No draw may still be waiting. The bag can grow by more than the 100 draws, since extras may
    // come on top, hence the lower bound.
    expect([world.lottery.orders.sold(one), won.length >= 100]).toEqual([0, true])
    // More than five different prizes cannot come from a pool with a single row, so the draws must
    // have used the old one. The next check ties each prize to that pool by id and tier.
    expect(new Set(won.map(({ prize }) => prize.id)).size).toBeGreaterThan(5)
    for (const { prize } of won) expect(pool.some(({ id, tier }) => id === prize.id && tier === prize.tier)).toBe(true)
    expect(world.messages.of(buyer, boards.system)[0].text).toContain('抽已为您开启')
  })

  test('whoever pays for some when the prizes have changed gets the money back', async () => {
    const { orders, boxes } = world.lottery
    const choice = { kind: 'chances' as const, series: boxes.seriesOf(PLACES), count: 2, times: 1, coupon: 0, usePoints: false }
    // The order of steps is the point: the order and its bill exist first, then the prizes change,
    // and only then does the payment arrive. It must bring no draws, mark the order as 'changed'
    // and be refunded.
    const order = orders.create(buyer, choice)
    const bill = orders.pay(order, 'outside')
    await makeAnew(PLACES, onlyCheapest)
    world.bank.pay(bill)
    expect([orders.chances(buyer, choice.series), order.trouble, world.bank.isRefunded(order.no)]).toEqual([0, 'changed', true])
  })

  test('boxes made anew with the same prizes and a new bonus leave them to their owner, until that bonus goes', async () => {
    const left = () => world.lottery.orders.chances(buyer, world.lottery.boxes.seriesOf(PLACES))
    buyAhead(PLACES, 3)
    // The same rows go back, so the three draws stay, and the bonus added next does not open them
    // either. Taking that bonus away would make them worth less than promised, so then they are
    // opened and none is left.
    await makeAnew(PLACES)
    await change(PLACES, { activity_type: '1', activity_setting: { type: '1', value: { first: '1' } } })
    expect([world.lottery.boxes.seriesOf(PLACES).bonus?.of[1], left()]).toEqual([1, 3])
    await change(PLACES, { activity_type: '0' })
    expect(left()).toBe(0)
  })
})

describe('coupons', () => {
  const FORECAST = 17
  const DAY = 86_400_000
  const couponsOf = (name: string, as = buyer) => world.coupons.of(as.id).filter(({ kind }) => kind.name === name)

  test('that wait for a series are for those who wait, and last as long after it as they promised', async () => {
    const { id } = world.coupons.kinds.find(({ name }) => name === '复古电台首发券')!
    const receive = (as: Account) => ask('coupon.receive', { coupon_id: id }, { as })
    const [held, opensAt] = [world.coupons.receive(buyer.id, id), world.lottery.boxes.seriesOf(FORECAST).opensAt]
    // The time between the opening and the coupon's end is what has to survive. `held` is read
    // again after the series moves, and its end must have moved by as much.
    const before = held.end - opensAt
    const later = { foreshow_time: '2026-10-21 20:00:00', coupon_time: '2026-10-20 20:00:00' }
    expect((await change(FORECAST, later)).msg).toBe('保存成功')
    expect(held.end - world.lottery.boxes.seriesOf(FORECAST).opensAt).toBe(before)
    // Nobody reads that it ends while it goes on.
    time.now += 16 * DAY
    // The agenda runs after the clock has jumped 16 days, so a notice about the coupon that was
    // due in between would show up in the messages.
    world.agenda.catchUp()
    expect(world.messages.of(buyer, boards.system).filter(({ text }) => text.includes('优惠券'))).toEqual([])

    expect((await change(FORECAST, { is_coupon: '0' })).msg).toBe('保存成功')
    // Ending the offer stops new coupons, also for somebody who asks directly, but the one already
    // held remains usable.
    expect([world.coupons.isOffered(held.kind), (await receive(me)).code, world.coupons.isUsable(held)]).toEqual([false, 1, true])

    // Nor do those end whose series is taken off the shelf for a while.
    const [own, ended] = [0, 20].map((days) => world.coupons.give(me.id, 4, time.now - days * DAY))
    // One coupon was given now and one 20 days ago, which has run out. Moving the series must
    // carry the first along with its remaining time and must not revive the second.
    const left = own.end - time.now
    expect((await change(CLASSIC, { status: '4', is_coupon: '0', foreshow_time: '2026-11-21 20:00:00' })).msg).toBe('保存成功')
    expect(own.end - world.lottery.boxes.seriesOf(CLASSIC).opensAt).toBe(left)
    expect(ended.end).toBeLessThan(time.now)
  })

  test('that nothing takes any more are not sold, and those that people have are good for everything', async () => {
    const names = ['毛绒玩偶与收藏卡牌品类券', '云朵兔专享券']
    // Asks for both ways of paying and keeps only the two names under test, so other coupons on
    // sale do not disturb the comparison.
    const offered = async (as: Account) =>
      (await Promise.all([1, 2].map((pay_type) => ask('new_integral.coupon', { pay_type, page: 1, type: 0 }, { as })))).flatMap(
        ({ data }) => data.list.map(({ coupon }: any) => coupon.name).filter((name: string) => names.includes(name)),
      )
    // What the newest coupon of each name takes off 100,000 cents spent on series 2. At first
    // neither covers that series, so both give 0.
    const off = (as = me) =>
      names.map((name) => world.coupons.off(couponsOf(name, as).at(-1)!, [{ cents: 100_000, is: ['series/2'] }]))
    expect([await offered(buyer), off()]).toEqual([names, [0, 0]])

    // Once only `me` may see the series, its coupon disappears from the buyer's list but not from
    // theirs. The exchange below shows that the buyer cannot get it by asking for its number
    // either.
    await change(CLASSIC, { show_permission: '1', permission_user_list: `[${me.id}]` })
    expect([await offered(buyer), await offered(me)]).toEqual([[names[0]], names])
    expect(await ask('new_integral.exchangeCoupon', { id: 6 }, { as: buyer, total: '950.00' })).toMatchObject({ code: 1 })
    await change(CLASSIC, { show_permission: '0', min_ep: '9999999' })
    expect(await offered(buyer)).toEqual([names[0]])

    const { categories } = world.goods.mall
    // The children of a category are removed before the category itself, and each removal has to
    // succeed.
    for (const id of [3, 4])
      for (const one of [...categories.filter(({ parent }) => parent === id), categories.find((own) => own.id === id)!])
        expect(await desk('app_admin.cat_destroy', { id: one.id })).toMatchObject({ code: 0 })
    expect(await desk('app_admin.series_del', { id: CLASSIC })).toMatchObject({ code: 0 })
    // With their categories and their series gone, neither coupon is sold, yet those already held
    // now take 3000 and 1000 cents off the series they did not cover before.
    expect([await offered(me), off()]).toEqual([[], [3000, 1000]])
    // What was promised before comes in the same way.
    expect(world.coupons.off(world.coupons.give(me.id, 4), [{ cents: 100_000, is: ['series/2'] }])).toBe(1000)
  })
})

test('what campaigns promise stays in the shop, in the option that is won', async () => {
  for (const [id, campaign] of [
    [5003, '幸运九宫格'],
    [5025, '开箱加抽'],
  ]) {
    const refusal = { code: 1, msg: expect.stringContaining(`是“${campaign}”的奖品`) }
    expect(await desk('app_admin.goods_destroy', { id })).toMatchObject(refusal)
    const { detail } = (await desk('app_admin.goods_edit', { id }, 'GET')).data
    // Leaves out the first option, which here is the one promised. With a single option the form
    // would have none left, so that case is skipped.
    const form = JSON.stringify({ ...detail, attr: detail.attr.slice(1) })
    if (detail.attr.length > 1) expect(await desk('app_admin.goods_edit', { form }, 'POST')).toMatchObject(refusal)
    // Taking the goods off the shelf is still allowed, because that keeps it and its options for
    // the winners.
    expect(await desk('app_admin.goods_switch', { id, status: '0' })).toMatchObject({ code: 0 })
  }
})

test('pictures lead nobody to a series that is gone, or not for them', async () => {
  const banners = async (as: Account) => [
    (await ask('question.homeBanner', { pageShow: 'home' }, { as })).data.blind_box_banner_list,
    JSON.parse((await ask('user.config', {}, { as })).data.config.user_center.invite_banner),
  ]
  // The `&` in the pattern keeps series 10 or 12 from counting as series 1. The result has one
  // flag for the home page and one for the invitation banner, which arrives as JSON text.
  const leads = async (as: Account) =>
    (await banners(as)).map((all) => all.some(({ page_url }: any) => /series_id=1&/.test(page_url)))
  expect(await leads(buyer)).toEqual([true, true])
  await change(CLASSIC, { show_permission: '1', permission_user_list: `[${me.id}]` })
  expect([await leads(buyer), await leads(me)]).toEqual([
    [false, false],
    [true, true],
  ])
  expect(await desk('app_admin.series_del', { id: CLASSIC })).toMatchObject({ code: 0 })
  expect(await leads(me)).toEqual([false, false])
})

test('what people have of a series keeps the name under which they got it', async () => {
  const QUIET = 27
  const { name, pictures } = world.lottery.boxes.seriesOf(QUIET)
  // Two draws are bought under the old name. One is opened before the renaming and the other after
  // it, so the two can be compared.
  buyAhead(QUIET, 2)
  world.lottery.orders.openChances(buyer, boxAt(1, QUIET), 1, [])
  time.now += 1000
  await change(QUIET, { name: '全新系列', pic_url_1: '/img/series/1.png' })
  const as = buyer
  const known = async () => {
    const [bag, log, bought] = [
      (await ask('question.bagCategoryList', { type: 'not_deliver', skip: 0 }, { as })).data[0],
      (await ask('blind_box.record', { date: '2026-10' }, { as })).data.list[0],
      (await ask('order.buy_log', {}, { as })).data.data[0],
    ]
    return [bag.series_name, bag.pic_url_1, log.name, bought.series.name, bought.series.pic_url_1]
  }
  expect(await known()).toEqual([name, pictures.cover, name, name, pictures.cover])
  // A draw opened after the renaming carries the new name and picture, though it was bought
  // before. Only the bag and the log are compared here, not the order.
  world.lottery.orders.openChances(buyer, boxAt(1, QUIET), 1, [])
  expect((await known()).slice(0, 3)).toEqual(['全新系列', '/img/series/1.png', '全新系列'])
})
