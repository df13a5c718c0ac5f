import { beforeEach, expect, test } from 'vitest'
import { win } from '../../../tests/win'
import { openShop, type Shop } from '../../test-shop'

const CHEAP = 'D'

let { world, me, other, ask }: Shop = openShop()

beforeEach(() => {
  ;({ world, me, other, ask } = openShop())
  world.lottery.bag.of(me.id).splice(0)
})

const bag = (owner = me) => world.lottery.bag.lying(owner.id).length

test('a piece is taken for one thing, and given back only by that', () => {
  const { bag } = world.lottery
  const { series_id: series, goods_id: goods } = win(world, CHEAP, 3)
  const pieces = bag.lying(me.id)
  const wanted = [{ series, goods, num: 2 }]
  const spent = bag.take(bag.pick(me.id, wanted), 'spent')
  expect(() => bag.take(pieces, 'shipped')).toThrow('数量已变化')
  expect(() => bag.pick(me.id, wanted)).toThrow('数量已变化')
  expect(() => bag.find(me.id, [pieces[2].id, pieces[2].id])).toThrow('数量已变化')
  expect(() => bag.find(other.id, [pieces[2].id])).toThrow('数量已变化')
  bag.giveBack(spent)
  const sent = bag.take(bag.find(me.id, [pieces[0].id]), 'sent')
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
