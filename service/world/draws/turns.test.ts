/*
 * Plays queues and locks of boxes through the requests of customers, with a clock that the tests
 * move forward themselves. Each test gets a fresh shop, joins or locks a box, makes and pays
 * orders, and often moves the time to where a turn, or the minute for late payments, runs out.
 * Ordering and paying are separate steps because much of what is checked happens between them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { codes } from '../../../src/domain/api-response'
import { drawWish } from '../../../tests/draw-wish'
import { openShop, type Shop } from '../../test-shop'
import type { Account } from '../people/accounts'
import { removePerson } from '../removal'
import type { Box } from './boxes'

const MINUTE = 60_000
const CLASSIC = 1
const QUEUED = 9
const PRICE = 5900

let { world, time, me, other, ask }: Shop = openShop()

// Queues, locks and balances live in the world, so a test must not inherit another's.
beforeEach(() => {
  ;({ world, time, me, other, ask } = openShop())
  for (const account of [me, other]) world.books.open(account, { points: 0 })
})

/**
 * Expects success and hands on only the number; where a refusal to order is the point, tests ask
 * directly and look at the answer.
 */
const order = async (num: number, more: object = {}, as = me): Promise<string> =>
  (await ask('order.create_order', drawWish(num, more), { as })).data.order_no
const pay = (order_no: string, as = me) => ask('order.pay', { order_no, pay_type: 'app_alipay' }, { as })
const result = (order_no: string, as = me) => ask('order.get_result', { order_no }, { as })
const box = (series = CLASSIC, id = 1): Box => world.lottery.boxes.boxOf(series, id)

test('near its end a box is drawn in turn', async () => {
  const at = { series_id: QUEUED, box_id: 1 }
  for (const account of [me, other]) world.books.open(account, { points: 100 * PRICE })
  const draw = (as: Account) => ask('order.create_order', drawWish(5, at), { as })
  const join = (as: Account) => ask('blind_box.join_queue', at, { as })
  const status = (as: Account) => ask('blind_box.queue_status', at, { as })

  expect(await draw(me)).toMatchObject({ code: 1, msg: '请先加入队列' })
  expect(await join(me)).toMatchObject({ queue_status: 1, time: 90 })
  expect(await join(other)).toMatchObject({ queue_status: 2, queue_num: 1 })
  expect(await draw(other)).toMatchObject({ code: 1, msg: '请耐心等待排队' })

  // Five draws add 30 seconds to the 90 of the turn, so two minutes later it is over to the
  // second. With the order paid nothing is left to settle, and the other's 90 seconds begin at
  // once.
  await pay((await draw(me)).data.order_no)
  expect(await status(me)).toMatchObject({ queue_status: 1, time: 120, is_add: 1 })
  time.now += 2 * MINUTE
  expect(await status(me)).toMatchObject({ queue_status: -1 })
  expect(await status(other)).toMatchObject({ queue_status: 1, time: 90 })
  expect((await draw(other)).code).toBe(0)
})

test('nobody waits in a queue for a crowd of accounts, or for somebody who may not draw', async () => {
  const [, , , big, small] = world.accounts.all
  const join = (as: Account) => ask('blind_box.join_queue', { series_id: QUEUED, box_id: 1 }, { as })
  expect((await join(big)).code).toBe(codes.realName)
  // The same real name makes both accounts count as one person, so the second is refused while the
  // first is in the queue.
  for (const account of [big, small]) account.realName = '阿蓝'
  expect((await join(world.accounts.register({ nickname: '', mobile: '', realName: '林小满' }))).msg).toBe('请先绑定手机号')
  expect(await join(big)).toMatchObject({ queue_status: 1 })
  expect((await join(small)).msg).toBe('您已用其他账号排队')
})

test('an order that was made before the queue opened waits for its turn; one of the own turn can be paid for a minute after it', async () => {
  const at = { series_id: QUEUED, box_id: 2 }
  for (const account of [me, other]) world.books.open(account, { points: 100 * PRICE })
  const [early, paidLate] = [await order(1, at), await order(1, { ...at, use_pulse: 2 })]
  // The bill is requested while there is no queue yet, but paid only after the box has gone down
  // to 20 and its queue has opened. By then the money has to go back and all 20 prizes must
  // remain.
  const { data } = await pay(paidLate)
  world.lottery.boxes.leave(box(QUEUED, 2), { D: 20 })
  expect(await pay(early)).toMatchObject({ code: 1, msg: '该箱正在排队或锁箱中，还没轮到您' })
  world.bank.pay(data.order_str)
  expect([(await result(paidLate)).code, world.bank.isRefunded(paidLate), box(QUEUED, 2).remain]).toEqual([1, true, 20])

  await ask('blind_box.join_queue', at)
  const [own, forgotten] = [await order(1, at), await order(1, { ...at, use_pulse: 2 })]
  const bill = (await pay(forgotten)).data.order_str
  await ask('blind_box.join_queue', at, { as: other })
  // The turn ended after 90 seconds, and its unpaid orders hold the box until 90 + 60 = 150. At
  // 120 the other therefore has nobody ahead but still waits; 30 seconds later their turn begins.
  time.now += 2 * MINUTE
  const standing = () => ask('blind_box.queue_status', at, { as: other })
  expect(await standing()).toMatchObject({ queue_status: 2, queue_num: 0, is_paying: 1 })
  // The early order belongs to no turn, so this minute of grace doesn't help it.
  expect([(await pay(early)).code, (await pay(own)).code]).toEqual([1, 0])
  time.now += MINUTE / 2
  expect(await standing()).toMatchObject({ queue_status: 1, time: 90, is_paying: 0 })
  world.bank.pay(bill)
  expect((await result(forgotten)).msg).toBe('本轮抽赏时间已结束，订单未及时付款，已付的￥65.00已原路退回')
  expect([world.bank.isRefunded(forgotten), box(QUEUED, 2).remain]).toEqual([true, 19])
})

test('the next turn begins as soon as the one before is over, whatever has ended it, and its owner gets a message', async () => {
  const at = { series_id: QUEUED, box_id: 1 }
  for (const account of [me, other]) world.books.open(account, { points: 100 * PRICE })
  const changes = vi.fn()
  world.lottery.turns.onChange(changes)
  // The removal has to come last, because the rounds before it need the account.
  const endings: (() => unknown)[] = [
    () => ask('blind_box.out_queue', at),
    async () => pay(await order(1, at)),
    () => removePerson(world, me),
  ]
  // Set before anybody joins, as a ticket copies its room when it is made. A single draw then uses
  // up the turn.
  world.lottery.boxes.seriesOf(QUEUED).turnDraws = 1
  for (const [index, end] of endings.entries()) {
    await ask('blind_box.join_queue', at)
    await ask('blind_box.join_queue', at, { as: other })
    // Joining calls the listeners too; only what the ending causes may count.
    changes.mockClear()
    await end()
    expect(changes).toHaveBeenCalled()
    expect(await ask('blind_box.queue_status', at, { as: other })).toMatchObject({ queue_status: 1, time: 90 })
    // Messages of earlier rounds stay, so the count goes 1, 2, 3.
    expect(world.messages.of(other, 2).filter(({ text }) => text.includes('第1箱轮到您抽赏啦'))).toHaveLength(index + 1)
    await ask('blind_box.out_queue', at, { as: other })
  }
})

test('a page that was left open takes nobody out of the queue of another box', async () => {
  const at = { series_id: QUEUED, box_id: 1 }
  await ask('blind_box.join_queue', at)
  // A ticket is found by its person, so the box has to be compared as well before it is given up.
  expect(await ask('blind_box.out_queue', { ...at, box_id: 2 })).toMatchObject({ code: 1, msg: '您不在队列中' })
  expect(await ask('blind_box.queue_status', at)).toMatchObject({ queue_num: 0, queue_status: 1 })
})

test('a queue ends with its box, and begins anew when the merchant has filled it up and it runs low again', async () => {
  const at = { series_id: QUEUED, box_id: 1 }
  for (const account of [me, other]) world.books.open(account, { points: 100 * PRICE })
  const low = box(QUEUED, 1)
  await ask('blind_box.join_queue', at)
  await ask('blind_box.join_queue', at, { as: other })
  // Twenty of each prize lift the box above the share at which people queue. That drops both
  // tickets, and the other can order without a turn.
  const rows = low.prizes.map(({ id, tier }) => ({ goods: id, tier, count: 20, big: false, desk: {} }))
  world.lottery.pools.restock(low, rows)
  expect((await ask('order.create_order', drawWish(1, at), { as: other })).code).toBe(0)
  time.now += 10 * MINUTE
  world.lottery.pools.restock(
    low,
    rows.map((row, index) => ({ ...row, count: index ? 0 : 3 })),
  )
  // A new queue rests for 10 seconds and then favours those who drew much while it is less than 60
  // seconds old. A full minute is just enough to join without such draws.
  time.now += MINUTE
  expect(await ask('blind_box.queue_status', at, { as: other })).toMatchObject({ queue_status: -1, queue_num: 0 })
  expect(await ask('blind_box.join_queue', at, { as: other })).toMatchObject({ queue_status: 1 })
  // Takes the last three prizes, and an empty box has no queue to hold a ticket in.
  await pay(await order(3, at, other), other)
  expect(world.lottery.turns.ticketOf(other)).toBeUndefined()
})

test('a turn has room for so many draws, however many orders were made in it and whenever they are paid', async () => {
  const at = { series_id: QUEUED, box_id: 1 }
  world.books.open(me, { points: 100 * PRICE })
  world.lottery.boxes.seriesOf(QUEUED).turnDraws = 5
  await ask('blind_box.join_queue', at)
  // Drawing uses up room, ordering doesn't, so each order is accepted by itself. Paying the first
  // leaves 5 - 3 = 2: too little for the second, enough for the third.
  const [first, second, third] = [await order(3, at), await order(3, at), await order(1, at)]
  expect([(await pay(first)).code, (await pay(second)).code]).toEqual([0, 1])
  // Three draws made the turn 90 + 20 = 110 seconds long, so at 120 it is over but its orders can
  // be paid until 170. The second still fails for want of room, not of time.
  time.now += 2 * MINUTE
  expect([(await pay(second)).code, (await pay(third)).code]).toEqual([1, 0])
})

test('whoever drew a tenth of a box in a row may have it alone for a while', async () => {
  const at = { series_id: 2, box_id: 5 }
  for (const account of [me, other]) world.books.open(account, { points: 100 * PRICE })
  const lock = () => ask('blind_box.start_lock_box', at)
  expect((await lock()).code).toBe(1)
  await pay(await order(10, at))
  expect((await lock()).code).toBe(0)
  expect(await ask('order.create_order', drawWish(1, at), { as: other })).toMatchObject({ code: 1 })
  const underLock = [await order(1, at), await order(1, at)]
  time.now += MINUTE
  expect((await ask('order.create_order', drawWish(1, at), { as: other })).code).toBe(0)
  // Whoever has had a lock on this box doesn't get another, however much they drew.
  expect((await lock()).code).toBe(1)
  // The first player's late payment below interrupts this row of draws. After it the lock depends
  // on what was drawn in the last 30 minutes, to which these 10 + 3 = 13 count.
  for (const count of [10, 3]) await pay(await order(count, at, other), other)
  const lockNext = () => ask('blind_box.start_lock_box', at, { as: other })
  expect((await lockNext()).msg).toBe('上一位玩家正在付款，请稍后再试')
  expect((await pay(underLock[0])).code).toBe(0)
  // Ends the minute for late payments: the unpaid order lapses and no longer keeps the next lock
  // waiting.
  time.now += MINUTE
  expect([(await lockNext()).code, (await pay(underLock[1])).msg]).toEqual([0, '本轮抽赏时间已结束，订单未及时付款'])
})
