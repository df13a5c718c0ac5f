/*
 * Plays a random mix of sales, draws and refunds and checks that the amounts the desk reports move
 * exactly as far as what purses and the bank have taken. Two smaller tests check in which column a
 * gift lands and what counts as waiting to be sent. Each test opens its own shop, takes a reading,
 * acts on the world directly and reads again through the endpoints. What the shop holds at the
 * start therefore cancels out.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '../../../src/domain/endpoints'
import { buy } from '../../../tests/buy'
import { openShop, type Shop } from '../../test-shop'
import { stores } from '../../world/parcels/places'

const DRAWN = 1

const desk = ({ ask, other: as }: Shop, key: string, data: object = {}) => ask(`app_admin.${key}` as EndpointName, data, { as })

/** What the desk says, in cents, beside what purses and the bank know. */
async function figuresOf(shop: Shop) {
  const { world, me } = shop
  // Rounding brings back whole cents where floating point doesn't: 1.1 * 100 is
  // 110.00000000000001.
  const cents = (yuan: string) => Math.round(Number(yuan) * 100)
  const [{ total_pay_price }] = (await desk(shop, 'users', { keyword: String(me.id) })).data.list
  const { xs_data } = (await desk(shop, 'all_num', { type: '0' })).data
  const { list: chart } = (await desk(shop, 'table')).data
  const moved = (['points', 'beans', 'cash', 'coins'] as const).flatMap((purse) => world.books.of(me, purse))
  // Gifts and other movements change a purse without a sale, so they would distort the sum.
  const paid = moved.filter(({ kind }) => kind === 'purchase' || kind === 'refund')
  // Subtracting makes an entry of -500 count as 500 taken, and a refund entry of 200 then lowers
  // it to 300.
  const fromPurses = paid.reduce((sum, { amount }) => sum - amount, 0)
  const ofDraws = world.lottery.orders.of(me).filter(({ state }) => state === 'done')
  return {
    spent: cents(total_pay_price),
    charted: chart.reduce((sum: number, row: { total_pay_price: string }) => sum + cents(row.total_pay_price), 0),
    taken: fromPurses + world.bank.taken(),
    sold: cents(xs_data.yx_xs),
    drawn: ofDraws.reduce((sum, { price: { points, due } }) => sum + points + due, 0),
  }
}

test('after any mix of sales and refunds the desk’s figures are those of the books', async () => {
  const shop = openShop()
  const { world, me, random } = shop
  // The gift for a first purchase comes with this one, which is kept.
  buy(world)
  world.books.open(me, { points: 3000, beans: 30_000, cash: 20_000 })
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]
  const before = await figuresOf(shop)
  const [series] = world.series

  function draw(): void {
    const box = world.lottery.boxes.openBox(series)
    const choice = { kind: 'draw' as const, series, count: DRAWN, times: 1, coupon: 0, usePoints: random() < 0.5 }
    const order = world.lottery.orders.create(me, choice, { box })
    const purse = pick(['outside', 'beans', 'cash'] as const)
    // A purse with less than what is due gives way to payment outside. There may be no bill
    // afterwards, hence the check below.
    const bill = world.lottery.orders.pay(order, purse === 'outside' || me.purse[purse] >= order.price.due ? purse : 'outside')
    if (bill) world.bank.pay(bill)
  }
  function giveBack(): void {
    const orders = world.sales.of(me).filter(({ lines }) => lines.some(({ refund }) => !refund))
    // With no orders left `pick` returns undefined, `lines` becomes empty and the step does
    // nothing.
    const order = pick(orders)
    const lines = order?.lines.filter(({ refund }) => !refund) ?? []
    if (lines.length)
      world.sales.refund(order, random() < 0.5 ? lines : [pick(lines)], { most: random() < 0.3 ? 500 : undefined })
  }
  const purses = ['points', 'beans', 'cash'] as const
  const order = () => void buy(world, { kinds: 1 + Math.floor(random() * 3), purses: purses.filter(() => random() < 0.5) })
  // Orders and refunds stand in the list twice, so that of 80 steps about 32 are orders, 32 are
  // attempts at a refund and 16 are draws.
  for (let step = 0; step < 80; step++) pick([draw, order, order, giveBack, giveBack])()

  const after = await figuresOf(shop)
  // Without enough refunds the equalities below could hold and yet say nothing about them.
  expect(world.sales.of(me).flatMap(({ refunds }) => refunds).length).toBeGreaterThan(10)
  expect(after.spent - before.spent).toBe(after.taken - before.taken)
  expect(after.charted - before.charted).toBe(after.taken - before.taken)
  // This figure covers draws alone, so the purchases made by `order` must not show in it.
  expect(after.sold - before.sold).toBe(after.drawn - before.drawn)
  expect(after.sold - before.sold).toBeGreaterThan(0)
})

test('what the shop gave stands in the column of what it was for, however it is called', async () => {
  const shop = openShop()
  const { world, me } = shop
  const columns = async () => (await desk(shop, 'user_log', { log_user_id: me.id })).data
  const before = await columns()
  const points = [{ kind: 'points' as const, amount: 7 }]
  // The title is the same for all four kinds and mentions several of them, so only `kind` can lead
  // to the right column.
  for (const kind of ['ring', 'ranking', 'invitation', 'rebate'] as const)
    world.rewards.give(me, points, '幸运榜邀请九宫格', kind)
  world.books.move({ person: me, kind: 'compensation', title: '一点心意', beans: 700 })
  const after = await columns()
  const more = (of: 'integral_data' | 'balance_data', key: string) => Number(after[of][key]) - Number(before[of][key])
  expect(['jgg', 'bd', 'yxfx', 'yxfl', 'ht_add'].map((key) => more('integral_data', key))).toEqual([7, 7, 7, 7, 0])
  // The 700 beans appear as 7, since the balance columns are in yuan.
  expect(['back_add_money', 'back_normal_money'].map((key) => more('balance_data', key))).toEqual([7, 0])
})

test('what waits to be sent is what the shop can send, in the list as in its number', async () => {
  const shop = openShop()
  const { world } = shop
  const waiting = async () => {
    const { list } = (await desk(shop, 'order_list', { num: '1' })).data
    return [(await desk(shop, 'index')).data.new_msg_num.order_num, list.length]
  }
  const [before] = await waiting()
  buy(world)
  buy(world, { address: undefined, store: stores[0] })
  // The second purchase is collected at a store and has no address, so two purchases add just one
  // to send.
  expect(await waiting()).toEqual([before + 1, before + 1])
})
