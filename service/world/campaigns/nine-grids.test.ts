/*
 * Checks the ring lotteries both through client requests and directly on world.nineGrids. Chance
 * is handled by drawing in bulk, up to 500 turns at a tap, or by raising the chance of the prize a
 * test needs. Those edits reach only the shop at hand, because createNineGrids works on a clone of
 * its rings.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../../../src/domain/dates'
import { openShop } from '../../test-shop'
import { isBlank, type GridPrize } from './nine-grids'

const DAY = 24 * 3_600_000
const RING = { id: 1 }

/**
 * Reads name and percentage from neighbouring table cells of the rule text, so the test holds the
 * ring to what people are told and not to its own chance fields.
 */
const toldIn = (rule: string): [name: string, percent: number][] =>
  [...rule.matchAll(/<td>([^<]+)<\/td><td>([\d.]+)%/g)].map(([, name, percent]) => [name, Number(percent)])

test('prizes come as often as the rules tell', async () => {
  const { world, me, ask } = openShop()
  const grid = world.nineGrids.grid(1)
  const told = toldIn((await ask('pond.setting', RING)).data.setting.rule)
  expect(told.reduce((sum, [, percent]) => sum + percent, 0)).toBeCloseTo(100)
  // A prize that runs out turns into a blank, which would distort the shares: 10积分 is expected
  // about 2000 times but has a stock of 999.
  for (const prize of grid.prizes) {
    prize.stock = Infinity
    if (prize.styleId) world.goods.byStyle(prize.styleId)!.style.stock = Infinity
  }
  world.rewards.give(me, [{ kind: 'draw', amount: 5000, id: 1 }], '')
  // Ten taps at the most of 500 each make 5000 draws.
  for (let turn = 0; turn < 10; turn++) expect((await ask('pond.lottery_pond_all', RING)).code).toBe(0)
  const drawn = world.nineGrids.drawnBy(me)
  for (const [name, percent] of told) {
    const chance = percent / 100
    const share = drawn.filter(({ prize }) => prize.name === name).length / drawn.length
    // Allows four standard deviations. For a chance of 0.4 over 5000 draws that is about 0.028
    // either way.
    expect(Math.abs(share - chance), name).toBeLessThan(4 * Math.sqrt((chance * (1 - chance)) / drawn.length))
  }
})

test('what has run out leaves a blank until midnight', () => {
  const { world, me, time } = openShop()
  const { nineGrids, rewards } = world
  const grid = nineGrids.grid(1)
  rewards.give(me, [{ kind: 'draw', amount: 1500, id: 1 }], '')
  const rare = grid.prizes.find(({ name }) => name === '8.88元红包') as GridPrize
  // What is added here is taken from the blank, so the chances still sum to 10000. At 550, some 27
  // hits are expected in 500 draws, well above the stock of 5.
  rare.chance += 500
  grid.prizes.find(isBlank)!.chance -= 500
  const won = () => nineGrids.drawAll(me, grid).filter(({ prize }) => prize === rare).length
  // The elements run in order: the first 500 draws use up all 5, the next 500 find none. The last
  // 500 are kept for the day after.
  expect([won(), won(), nineGrids.left(rare)]).toEqual([rare.stock, 0, 0])
  time.now += DAY
  world.agenda.catchUp()
  expect(won()).toBe(rare.stock)
})

test('a draw is free once a day, costs the points that were told, and counts once', async () => {
  const { me, ask, time, world } = openShop()
  const index = async () => (await ask('pond.index', RING)).data
  const draw = (total: string, attempt = '') => ask('pond.lottery', RING, { total, attempt })
  expect(await index()).toMatchObject({ free_oppty: 1, oppty: 20 })
  const first = await draw('0', 'once')
  // Repeating an attempt returns the first answer and draws nothing new.
  expect([await draw('0', 'once'), first.data.free_oppty]).toEqual([first, 0])
  // The other phone still shows the free draw.
  expect((await draw('0')).msg).toBe('价格已变化，请重新确认')

  const before = me.purse.points
  const { data } = await draw('50')
  // Only prizes 101 and 106 give points, so winning 101 changes the purse by 10 - 50 = -40.
  const gained = { 101: 10, 106: 50 }[data.id as number] ?? 0
  expect([me.purse.points - before, data.oppty]).toEqual([gained - 50, 19])
  for (let turn = 0; turn < 19; turn++) await draw('50')
  expect((await draw('50')).msg).toContain('已用完')
  // paidLeft adds up the draws of all accounts of a person, so this one finds the 20 already spent
  // although its own purse could pay.
  const as = world.accounts.register({ nickname: '小号', mobile: me.mobile, purse: { points: 100 } })
  expect((await ask('pond.lottery', RING, { as })).msg).toContain('已用完')
  time.now = timeOf(2026, 10, 2)
  expect(await index()).toMatchObject({ free_oppty: 1, oppty: 20 })
})

test('a goods is ordered by its winner, once', async () => {
  const { world, me, other, ask } = openShop()
  // Raises prize 103 from 30 to 1000, about 50 hits in 500 draws. The chances now exceed 10000,
  // which puts 107 and 108 out of reach, so the goods won is 103.
  world.nineGrids.grid(1).prizes.find(({ styleId }) => styleId)!.chance = 1000
  world.rewards.give(me, [{ kind: 'draw', amount: 500, id: 1 }], '')
  await ask('pond.lottery_pond_all', RING)
  const goods = async () => (await ask('pond.prize', { status: 'goods' })).data.list[0]
  const { id: pond_id, goods: won, attr_list: attr, attr_id: goods_attr_id, status } = await goods()
  expect(status).toBe(0)
  const line = { id: won.id, attr, goods_attr_id, num: 1 }
  const address_id = world.addresses.defaultOf(me.id)?.id
  const form_data = JSON.stringify({ address_id, list: [{ mch_id: 0, pond_id, goods_list: [line] }] })
  expect((await ask('pond.order_submit', { form_data }, { as: other })).msg).toBe('中奖记录不存在')
  expect((await ask('pond.order_preview', { form_data })).data.total_price).toBe('0.00')
  expect((await ask('pond.order_submit', { form_data }, { total: '0.00' })).code).toBe(0)
  expect((await ask('pond.order_submit', { form_data }, { total: '0.00' })).msg).toBe('该奖品已领取')
  expect([(await goods()).status, world.sales.of(me)[0].state]).toEqual([1, 'paid'])
})

test('draws from some series bring free ones', async () => {
  const { world, me, ask } = openShop()
  const { pond_data } = await ask('blind_box.boxes', { series_id: 1, box_id: 1 })
  expect(pond_data).toEqual({ is_show_pond: 1, pond_pay_count: 5, pond_activity_id: 2 })
  const box = world.lottery.boxes.boxOf(1, 1)
  const grid = world.nineGrids.grid(2)
  // Every fifth draw earns a turn and the remainder is carried on: 3, 4, then 5 gives one turn,
  // and 12 more give two with 2 left over.
  const draw = (count: number) => {
    world.lottery.draws.draw({ person: me, box, count, paid: 0 })
    return [world.nineGrids.free(me, grid), world.nineGrids.drawnBy(me).length]
  }
  // They turn by themselves, until somebody wants to do it.
  expect([3, 1, 1, 12].map(draw)).toEqual([[0, 0], [0, 0], [0, 1], [0, 3]]) // prettier-ignore
  await ask('user.edit_info', { is_auto_pond: 1, is_show_all_record: 1 })
  // The 2 left over count on: 3 more make 5 and earn one, 10 more earn two. They now stay as free
  // draws, so the number drawn remains 3.
  expect([3, 10].map(draw)).toEqual([[1, 3], [3, 3]]) // prettier-ignore
})
