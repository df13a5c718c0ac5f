/*
 * Plays through what can happen to won prizes in a complete test shop: taken, returned, given
 * away, and still usable once their series has left the shelf. Each test opens a new shop, wins a
 * known number of pieces with `win`, moves them by direct calls or by `ask`, and then compares
 * what lies in the bags. The shop variables are shared and replaced before each test, so nothing
 * may hold on to an earlier one.
 */
import { beforeEach, expect, test } from 'vitest'
import { win } from '../../../tests/win'
import { openShop, type Shop } from '../../test-shop'
import type { Prize } from './prizes'
import type { Series } from './series'

const CHEAP = 'D'

let { world, me, other, ask }: Shop = openShop()

beforeEach(() => {
  ;({ world, me, other, ask } = openShop())
  // Counts for `me` start at zero; the bag of `other` is left as it is, so tests compare it with
  // an earlier count.
  world.lottery.bag.forget(me)
})

const bag = (owner = me) => world.lottery.bag.lying(owner.id).length

test('a piece is taken for one thing, and given back only by that', () => {
  const { bag } = world.lottery
  const { series_id: series, goods_id: goods } = win(world, CHEAP, 3)
  const pieces = bag.lying(me.id)
  const wanted = [{ series, goods, num: 2 }]
  // `pick` takes the oldest first, so pieces 0 and 1 are spent and piece 2 stays in the bag.
  const spent = bag.take(bag.pick(me.id, wanted), 'spent')
  // `take` checks every piece before it marks one: the two spent ones make it refuse, and piece 2
  // stays free.
  expect(() => bag.take(pieces, 'shipped')).toThrow('数量已变化')
  expect(() => bag.pick(me.id, wanted)).toThrow('数量已变化')
  // The same id twice finds one piece where two are asked for.
  expect(() => bag.find(me.id, [pieces[2].id, pieces[2].id])).toThrow('数量已变化')
  expect(() => bag.find(other.id, [pieces[2].id])).toThrow('数量已变化')
  bag.giveBack(spent)
  const sent = bag.take(bag.find(me.id, [pieces[0].id]), 'sent')
  // Piece 0 now belongs to `sent` and piece 1 to no taking, so neither this nor `hand` moves
  // anything.
  bag.giveBack(spent)
  bag.hand(spent, other.id)
  expect([pieces[0].taken, bag.lying(me.id).length]).toEqual([sent, 2])
})

test("a present is in nobody's bag until it arrives or is taken back", async () => {
  const { series_id: series, goods_id: goods } = win(world, CHEAP, 2)
  const before = bag(other)
  const [kept, given] = [1, 1].map((num) => world.lottery.transfers.send(me, other, [{ series, goods, num }]))
  expect([bag(), bag(other)]).toEqual([0, before])
  world.lottery.transfers.accept(given)
  expect((await ask('transfer.close_send_bags', { id: given.id })).code).toBe(1)
  expect((await ask('transfer.close_send_bags', { id: kept.id })).code).toBe(0)
  expect((await ask('transfer.close_send_bags', { id: kept.id })).code).toBe(1)
  expect([bag(), bag(other)]).toEqual([1, before + 1])
})

test('presents worth ￥1000 or more are looked at before they arrive', () => {
  const { transfers, boxes } = world.lottery
  const { value } = boxes.seriesOf(1).prizes.find(({ tier }) => tier === 'SP')!
  // The fewest pieces worth 100,000 together: at a value of 30,000 that is 4, while 3 make 90,000
  // and stay below. Both presents need 4 + 3 = 7 pieces.
  const enough = Math.ceil(100_000 / value)
  const { series_id: series, goods_id: goods } = win(world, 'SP', 2 * enough - 1)
  const [dear, cheaper] = [enough, enough - 1].map((num) => transfers.send(me, other, [{ series, goods, num }]))
  expect(() => transfers.accept(dear)).toThrow('已处理')
  transfers.accept(cheaper)
  expect([dear.state, cheaper.state]).toEqual(['reviewed', 'done'])
})

const CARDS = 5
/** The pool is saved without some of its prizes, and the boxes are made from it. */
function leaveOut(series: Series, isOut: (prize: Prize) => boolean) {
  const rows = series.prizes
    .filter((prize) => !isOut(prize))
    .map((prize) => ({ ...prize, goods: prize.id, big: false, desk: {} }))
  world.lottery.pools.save(series, 'pool', rows)
  // Standing boxes keep their prizes when a pool changes; only new ones are laid from it.
  world.lottery.pools.renew(series, 1)
}

test.each<[string, (series: Series, goods: number) => void]>([
  ['its series', (series) => world.lottery.pools.drop(series)],
  ['it', (series, goods) => leaveOut(series, ({ id }) => id === goods)],
  ['all of its tier', (series) => leaveOut(series, ({ tier }) => tier === 'B')],
])('a card stays with its owner, and all that can be made of it, when the shop takes %s off the shelf', async (_, takeOff) => {
  const { series_id, goods_id } = win(world, 'B', 3, world.lottery.boxes.seriesOf(CARDS))
  // The series is looked up before it is dropped, since `seriesOf` refuses its number afterwards.
  takeOff(world.lottery.boxes.seriesOf(CARDS), goods_id)

  const owned = await ask('disassemble_cards.listCardAwardPool', { seriesId: series_id, tab: 2, goodsAlias: 'B' })
  expect(owned.data).toMatchObject([{ goodsId: goods_id, count: 3 }])
  expect((await ask('disassemble_cards.listCardGoodsAlias', { seriesId: series_id })).data).toContain('B')
  const { list } = (await ask('disassemble_cards.advance_list', { series_id, page: 1 })).data
  expect(world.advancements.find(list[0].id).name).toBe(list[0].name)

  const [{ goods_alias: grades }] = (await ask('blind_box.compose_config')).data
  const materials = await ask('blind_box.my_compose_list', { series_id, goods_alias: grades[0].goods_alias })
  expect(materials.data).toMatchObject([{ goods_id, num: 3 }])
  const { rules, data } = await ask('blind_box.review', { series_id, goods_id: Array(3).fill(goods_id).join() })
  // Starting needs the rules and data that the review before it returned, the rules as JSON text.
  expect((await ask('blind_box.start_compose', { rules: JSON.stringify(rules), user_bug_hot_list: data })).code).toBe(0)
})
