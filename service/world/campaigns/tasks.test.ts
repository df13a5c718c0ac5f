/*
 * Checks how progress, locks, limits and claims of tasks follow from what accounts have done. Each
 * test opens its own shop, brings about deeds through the world directly, and then mostly reads
 * the result through the requests an app would send. Tests change targets, limits and stages on
 * the live tasks of that shop, so the order of these steps matters.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../../../src/domain/dates'
import { openShop } from '../../test-shop'
import { boardIds } from './tasks'

const DAY = 24 * 3_600_000

/** A shop in which a task can be found by its name. */
function tasks() {
  const shop = openShop()
  const { world, ask, other } = shop
  // The first match in board order counts: a name that stands on both the daily and the check-in
  // board finds the daily task.
  const named = (name: string) => world.tasks.boards.flatMap((board) => board.tasks).find((task) => task.name === name)!
  const draw = (count: number, as = other) => {
    const box = world.lottery.boxes.boxOf(3, 1)
    const draw = world.lottery.draws.draw({ person: as, box, count, paid: 0 })
    return draw.won.length
  }
  const state = async (name: string, as = other) => {
    const { id } = named(name)
    // Ids are the board's id times 100 plus the place, so task 102 is on board 1.
    const board = Math.floor(id / 100)
    const { data } = await ask('task.daily_task_detail', { task_id: board, page: 1 }, { as })
    return data.find((row: { id: number }) => row.id === id)
  }
  const claim = async (name: string, as = other) =>
    (await ask('task.daily_get_task', { daily_task_id: named(name).id }, { as })).msg
  return { ...shop, named, draw, state, claim }
}

test('a reward follows from what was done, comes once a day, and another one the next day', async () => {
  const { other, time, world, draw, state, claim } = tasks()
  const task = '今日抽赏满1次'
  const before = other.purse.points
  expect(await claim(task)).toBe('任务还未完成')
  draw(1)
  expect(await state(task)).toMatchObject({
    is_done: 1,
    is_receive: 0,
    process: 1,
    conditions: 1,
    hint: expect.stringContaining('今天'),
  })
  // The two claims run one after the other, so the second meets a reward that is already taken.
  expect([await claim(task), await claim(task)]).toEqual(['领取成功', '您已领取过该奖励'])
  expect([other.purse.points - before, world.rewards.drawsOf(other, 1)]).toEqual([20, 1])

  // The last millisecond of the day still shows the claim; one more and both progress and claim
  // start afresh.
  time.now = timeOf(2026, 10, 2) - 1
  expect(await state(task)).toMatchObject({ is_done: 1, is_receive: 1 })
  time.now++
  expect(await state(task)).toMatchObject({ is_done: 0, is_receive: 0, process: 0 })
  draw(2)
  expect(await claim(task)).toBe('领取成功')
})

test('later stages wait for the first, and a limited reward is for those who come first', async () => {
  const { ask, me, other, named, draw, state, claim, world } = tasks()
  const task = '今日抽赏满30次'
  named(task).limit = 1
  // Forty draws are enough for the target of 30, but the task is of stage 2 and other tasks of
  // stage 1 are still undone.
  draw(40)
  expect(await state(task)).toMatchObject({ if_lock: 1, is_done: 1 })
  expect(await claim(task)).toContain('解锁')
  // The first six daily tasks are those of stage 1; with a target of 0 even no progress fulfils
  // them, which unlocks stage 2 for everybody.
  for (const [index, entry] of world.tasks.board(boardIds.daily).tasks.entries()) if (index < 6) entry.target = 0
  expect(await state(task)).toMatchObject({ if_lock: 0, award_limit: 1, award_less: 1 })
  expect(await claim(task)).toBe('领取成功')
  draw(40, me)
  expect(await state(task, me)).toMatchObject({ award_less: 0, is_receive: 0 })
  expect(await claim(task, me)).toContain('领光')

  const all = world.tasks.board(boardIds.daily).tasks.map(({ id }) => id)
  const wanted = { daily_task_id_list: [...all, ...all, 'x', 7] }
  // Five, although each id is sent twice: of the six opened tasks the check-in has no reward, the
  // 30 draws are claimed already, and the spending task of stage 2 is not done.
  expect((await ask('task.daily_get_task_all', wanted, { as: other })).msg).toBe('领取成功，共5份奖励')
  expect((await ask('task.daily_get_task_all', wanted, { as: other })).msg).toBe('暂无可以领取的奖励~')
})

test('who has checked in with one account has done so with the other: no second check-in is asked for', async () => {
  const { world, state } = tasks()
  const [, , , big, small] = world.accounts.all
  world.journal.note(big, 'checkIn', null)
  expect(await state('每日签到', small)).toMatchObject({ is_done: 1 })
})

test('what was given back is not spent, and goods lie in the bag', async () => {
  const { world, other, state, claim, named, time } = tasks()
  const task = '今日消费满1000元'
  // In stage 2 it would be locked, and the claim refused for that reason first.
  named(task).stage = 1
  const spend = (experience: number, kind: 'purchase' | 'refund') =>
    world.books.move({ person: other, kind, title: '商品', order: 'A1', experience })
  spend(100_000, 'purchase')
  expect(await state(task)).toMatchObject({ is_done: 1, process: 1000 })
  // Amounts are in cents: 100,000 - 1 gives 999.99 yuan, just below the target of 1000.
  spend(-1, 'refund')
  expect(await state(task)).toMatchObject({ is_done: 0, process: 999.99 })
  spend(1, 'purchase')
  const [reward] = named(task).rewards
  expect(await claim(task)).toBe('领取成功')
  expect(world.lottery.bag.lying(other.id).map(({ prize }) => prize.id)).toEqual([reward.id])
  time.now += DAY
  expect(await claim(task)).toBe('任务还未完成')
})
