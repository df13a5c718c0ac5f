/*
 * Exchanges coupons, limited goods and props through the shop's requests, then compares the
 * answers with purses, stock and listings. The clock is set by hand, because opening times, daily
 * limits and new pieces all hang on the calendar day. Purses are filled or cut through
 * `world.books.open` first, so that a refusal comes from the rule under test and not from a lack
 * of points.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../../../src/domain/dates'
import { inYuan } from '../../../src/domain/money/money'
import { openShop, type Shop } from '../../test-shop'

const at = (hour: number, minute = 0, day = 1) => timeOf(2026, 10, day, hour, minute)
const receiver = { name: '林小满', mobile: '13800000001', address: '上海市徐汇区漕溪北路88号' }

const daily = ({ world }: Shop) => world.offers.all.find((offer) => offer.daily === 20 * 60 && offer.pays === 'points')!

test('a daily coupon opens at its time, for each person once a day, as long as there are some', async () => {
  const shop = openShop()
  const { ask, me, other, world, time } = shop
  const offer = daily(shop)
  // A daily offer's stock is never counted down; what is left is this number less today's
  // exchanges, so 2 holds for each day.
  offer.stock = 2
  for (const person of [me, other]) world.books.open(person, { points: 100_000 })
  const exchange = async (as = me) => (await ask('new_integral.exchangeCoupon', { id: offer.id }, { as })).msg
  time.now = at(19, 59)
  expect(await exchange()).toBe('活动未开始~')
  time.now = at(20)
  const before = me.purse.points
  // The calls run one after the other. One piece is still left at the second, so it is the limit
  // for each person that refuses it.
  expect([await exchange(), await exchange()]).toEqual([
    expect.stringContaining('成功'),
    expect.stringContaining('每人每天限兑1张'),
  ])
  expect(me.purse.points).toBe(before - offer.price)
  const listed = async (as = me) => {
    const { data } = await ask('new_integral.coupon', { type: 1, pay_type: 2, page: 1 }, { as })
    return data.list.find(({ id }: { id: number }) => id === offer.id)
  }
  // The same offer shows 0 to whoever had theirs today, and 2 - 1 = 1 to somebody else.
  expect([(await listed()).not_get_num, (await listed(other)).not_get_num]).toEqual([0, 1])
  expect(await exchange(other)).toContain('成功')
  expect(await listed()).toMatchObject({ not_get_num: 0, open_status: 1, start_time: '2026-10-01 20:00:00' })
  // Being sold out is checked before payment, so this account needs no points here.
  expect(await exchange(world.accounts.all[2])).toContain('兑完')
  // At midnight yesterday's exchanges stop counting: both pieces are back, but the round stays
  // closed until 20:00.
  time.now = at(0, 0, 2)
  expect(await listed()).toMatchObject({ not_get_num: 2, open_status: 0 })
  time.now = at(20, 0, 2)
  expect(await exchange()).toContain('成功')
})

test('a limited goods is had once by each person, on either side of midnight, and there are new pieces every day', async () => {
  const { ask, me, other, world, time } = openShop()
  const [goods] = world.goods.limited.goods
  const pieces = goods.stock
  world.books.open(other, { points: goods.points })
  const exchange = async (as = me, options = {}) =>
    (await ask('new_integral.exchange', { id: goods.id, ...receiver }, { as, ...options })).msg
  const before = me.purse.points
  // The last millisecond of the first day, so that the next attempt falls on another day only
  // just.
  time.now = at(24) - 1
  expect(await exchange(me, { attempt: 'one phone' })).toBe('兑换成功')
  expect(goods.stock).toBe(pieces - 1)
  // Midnight puts the stock back to its opening count but does not lift the limit for each person,
  // unlike with the daily coupons.
  time.now = at(24)
  expect(await exchange(me, { attempt: 'another phone' })).toContain('限购')
  expect([me.purse.points, goods.stock]).toEqual([before - goods.points, pieces])
  const left = async (as = me) => (await ask('new_integral.integral_goods_list', {}, { as })).data.data[0].left_stock
  expect([await left(), await left(other)]).toEqual([0, pieces])
  expect(world.sales.of(me, 'points')).toHaveLength(1)

  // Leaves a single piece: the other account takes it, and the third has points enough but finds
  // none.
  goods.styles[0].stock = 1
  expect(await exchange(other)).toBe('兑换成功')
  world.books.open(world.accounts.all[2], { points: 100_000 })
  expect(await exchange(world.accounts.all[2])).toBe('库存不足')
  expect((await ask('new_integral.goodsLog', { page: 1 })).data.data).toMatchObject([
    { goods_name: goods.name, integral: goods.points },
  ])
})

test('nothing is had for less than it costs, or as what it is not', async () => {
  const { ask, me, world } = openShop()
  const [coupon] = world.offers.all
  const prop = world.offers.all.find(({ gives, pays }) => gives.kind === 'prop' && pays === 'beans')!
  // A copy, since the purse itself changes with each booking.
  const before = { ...me.purse }
  // In turn: a total that is not the price, a prop asked for as a coupon, a coupon ordered as a
  // prop, goods that are not limited, and a receiver without a mobile.
  const refused = [
    ask('new_integral.exchangeCoupon', { id: coupon.id }, { total: '1' }),
    ask('new_integral.exchangeCoupon', { id: prop.id }),
    ask('integral_mall.order', { id: coupon.id }),
    ask('new_integral.exchange', { id: world.goods.points.goods[0].id, ...receiver }),
    ask('new_integral.exchange', { id: world.goods.limited.goods[0].id, ...receiver, mobile: '' }),
  ]
  for (const answer of await Promise.all(refused)) expect(answer.code).toBe(1)
  // One point short of the price, 479 for 480, to meet the exact edge.
  world.books.open(me, { points: coupon.price - 1 })
  expect((await ask('new_integral.exchangeCoupon', { id: coupon.id })).msg).toBe('积分不足')
  expect(me.purse).toEqual({ ...before, points: coupon.price - 1 })

  const cards = () => world.lottery.props.of(me.id).length
  const had = cards()
  // With the matching total the same prop goes through: one more card, and 950 hundredths of a
  // bean less.
  expect((await ask('integral_mall.order', { id: prop.id }, { total: inYuan(prop.price) })).code).toBe(0)
  expect([cards(), me.purse.beans]).toEqual([had + 1, before.beans - prop.price])
})
