/*
 * Plays out waiting and locking at draw boxes against a simulated world, where the phone is the
 * user's side and phone.world the servers' side. The tests tap texts on the page, and act on
 * lottery.turns directly to stand for other people or for the same person on another phone. The
 * page must then learn of such a change by itself. Turns and locks end by time, so most checks
 * move the fake clock first and look at the page afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { atBox, boxOn, draw, me, redeem, series } from '../../../../tests/draw-page'
import type { Visit } from '../../../../tests/visit'

const SECOND = 1000

// With shouldAdvanceTime the fake clock also runs along with real time, so waiting code goes on by
// itself while advanceTimersByTimeAsync can still skip whole minutes.
beforeEach(() => void vi.useFakeTimers({ shouldAdvanceTime: true }))
afterEach(() => void vi.useRealTimers())

/**
 * Queues a member of the crowd in the world, at the box the phone is looking at. The page sends no
 * request for it.
 */
const join = (phone: Visit, visitor: number) => phone.world.lottery.turns.join(boxOn(phone), phone.world.lottery.crowd[visitor])

test('people draw in turn: nobody before joining, and a turn that ends closes the sheet', async () => {
  const phone = await atBox(series.queue, 1)
  await phone.tap('岚×1')
  await phone.sees('请先加入队列')
  // Visitor 0 has to join before the phone does: that puts exactly one person ahead.
  join(phone, 0)
  await phone.tap('加入排队')
  await phone.sees('正在队列中 您前面还有1人在排队')
  await phone.tap('岚×1')
  await phone.sees('请耐心等待排队')

  // Once the only one ahead has left, the turn passes on. The pattern accepts 60 to 119 seconds
  // left.
  phone.world.lottery.turns.leave(phone.world.lottery.crowd[0])
  await phone.sees(/到你啦！！！ 抽奖倒计时：00:01:\d\d/)
  await phone.tap('下一箱')
  await phone.sees('请先退出当前队列')
  await phone.tap('收到')
  await phone.tap('岚×1')
  await phone.sees('买1个')

  // This outlasts the turn while the sheet is still open, so the sheet has to go and the page
  // falls back to asking people to queue.
  await vi.advanceTimersByTimeAsync(91 * SECOND)
  await phone.sees('倒计时已结束，刷新页面')
  await phone.tap('确定')
  await phone.misses('买1个')
  await phone.sees('请排队')
})

// After 0 seconds the turn still runs when the notice is followed. After 100 more it is over, and
// the page has to say so instead of offering a draw.
test.each([
  [0, '到你啦'],
  [100, '您在第1箱的排队已结束'],
])('whoever waits hears of their turn on any page, also after a new start; going there %i s later: %s', async (after, then) => {
  const phone = await atBox(series.queue, 1)
  const { lottery } = phone.world
  join(phone, 0)
  await phone.tap('加入排队')
  await phone.sees('正在队列中 您前面还有1人在排队')
  // The app starts anew on a page without a box, so the notice cannot depend on an open draw page.
  await phone.restart('/pages/user-center/user-center')
  await vi.advanceTimersByTimeAsync(5 * SECOND)
  // Checked while visitor 0 is still ahead: a notice at this point would be too early.
  expect(phone.text()).not.toContain('轮到您')
  lottery.turns.leave(lottery.crowd[0])
  await vi.advanceTimersByTimeAsync(5 * SECOND)
  await phone.sees(/第1箱轮到您抽赏啦！请在\d\d秒内抽赏/)
  await vi.advanceTimersByTimeAsync(after * SECOND)
  await phone.tap('去抽赏')
  await phone.sees(then)
})

test('a turn that ends during a draw says so once its prizes were seen', async () => {
  const phone = await atBox(series.queue, 1)
  await phone.tap('加入排队')
  await phone.sees('到你啦')
  // At 80 seconds the draw still falls within the turn. The 20 seconds after it pass the end while
  // the prizes are on show, so the message has to wait until they are accepted.
  await vi.advanceTimersByTimeAsync(80 * SECOND)
  await phone.tap('岚×1')
  await redeem(phone)
  await vi.advanceTimersByTimeAsync(20 * SECOND)
  expect(phone.text()).toContain('恭喜获得')
  expect(phone.text()).not.toContain('倒计时已结束')
  await phone.tap('收下')
  await phone.sees('倒计时已结束，刷新页面')
})

test('a turn that has become longer lasts longer here, too, though the word of it got lost', async () => {
  const phone = await atBox(series.queue, 1)
  await phone.tap('加入排队')
  await phone.sees('到你啦')
  // One status answer gets lost, so the new end has to come from a later one.
  phone.behaves('blind_box.queue_status', 'lost', 1)
  // The purchase of 3 lengthens the turn. An ordinary one is over within 91 seconds, so the 100 to
  // 119 seconds matched below can only belong to the longer one.
  phone.world.lottery.buy(phone.world.accounts.all[0], boxOn(phone), 3)
  await phone.sees(/抽奖倒计时：00:01:[45]\d/)
})

test('a turn that was given up on another phone is over here, too, and not once more when its time is up', async () => {
  const phone = await atBox(series.queue, 1)
  await phone.tap('加入排队')
  await phone.sees('到你啦')
  await phone.tap('岚×1')
  await phone.sees('买1个')
  phone.world.lottery.turns.leave(me(phone))
  await phone.misses('买1个')
  await phone.sees('请排队')
  // Passes the moment at which the old countdown would have ended. Had it not been stopped, its
  // message would show up now.
  await vi.advanceTimersByTimeAsync(91 * SECOND)
  expect(phone.text()).not.toContain('倒计时已结束')
})

test('the queue that begins with a draw holds for "once more", too', async () => {
  // The box is set to 39 pieces before the page opens. The first draw goes through without joining
  // a queue, but repeating it has to be refused, although that button starts from the result of a
  // draw that was allowed.
  const phone = await atBox(series.queue, 4, {
    world: ({ lottery }) => lottery.boxes.leave(lottery.boxes.boxOf(series.queue, 4), { D: 39 }),
  })
  phone.world.lottery.buy(phone.world.lottery.crowd[0], boxOn(phone), 10)
  await phone.tap('岚×1')
  await redeem(phone)
  await phone.tap('再来一次')
  await phone.sees('请先加入队列')
  await phone.misses('立即兑换')
})

test('a turn without time left still begins, and ends a second later', async () => {
  const phone = await atBox(series.queue, 1)
  // A handmade answer that grants the turn with no time left, so the countdown starts at its end.
  phone.behaves('blind_box.join_queue', { queue_id: 1, queue_status: 1, queue_num: 0, time: 0 } as object)
  await phone.tap('加入排队')
  await phone.sees('倒计时已结束，刷新页面')
})

test('somebody who queues elsewhere is asked to leave that queue first', async () => {
  const phone = await atBox(series.queue, 1)
  const { boxes } = phone.world.lottery
  join(phone, 0)
  await phone.tap('加入排队')
  await phone.sees('正在队列中')
  boxes.leave(boxes.boxOf(series.queue, 2), { D: 10 })
  await phone.tap('下一箱')
  // Waits until box 2 is on the page; otherwise the next tap could still join at box 1.
  await phone.sees('剩余10/')
  await phone.tap('加入排队')
  await phone.sees('第1箱排队，操作前是否退出原队列？')
  await phone.tap('是')
  await phone.sees('已退出原队列')
  await vi.advanceTimersByTimeAsync(5 * SECOND)
  // Leaving by choice must not be reported afterwards as a turn that ended by itself.
  expect(phone.text()).not.toContain('排队已结束')
  await phone.tap('加入排队')
  await phone.sees('到你啦')
  await phone.tap('退出排队')
  await phone.tap('是')
  await phone.sees('请排队')
})

test('a lock keeps others out until it ends or is given back', async () => {
  const phone = await atBox(series.locked, 5)
  const { lottery } = phone.world
  await phone.tap('锁箱')
  await phone.sees('锁箱规则')
  await phone.tap('收到')

  // Twenty pieces drawn in the world earn the right to lock. The page knows nothing of them until
  // it is refreshed, hence the wait for the flag before the next tap.
  lottery.draws.draw({ person: me(phone), box: boxOn(phone), count: 20, paid: 0 })
  await phone.tap('刷新')
  await phone.until(() => Number(draw(phone).box.state.answer.lock_box_data.can_use_lock_box) === 1)
  await phone.tap('锁箱')
  await phone.sees(/已锁箱 倒计时：00:00:5\d/)
  await phone.tap('解锁')
  await phone.sees('每位玩家每个箱子只有一次锁箱机会')
  // Declining keeps the lock, so that it runs out by itself: it shows less than a minute, and 61
  // seconds outlast that.
  await phone.tap('否')
  await vi.advanceTimersByTimeAsync(61 * SECOND)
  await phone.sees('倒计时已结束')
  await phone.tap('确定')
  await phone.sees('抽得多可锁箱')
  // The one chance at this box is used up, so the same button explains the rules again instead of
  // locking.
  await phone.tap('锁箱')
  await phone.sees('锁箱规则')
})

test('a lock is known as one of their own to whoever set it on another phone, or never got an answer', async () => {
  const phone = await atBox(series.locked, 5)
  const { lottery } = phone.world
  lottery.draws.draw({ person: me(phone), box: boxOn(phone), count: 20, paid: 0 })
  await phone.tap('刷新')
  await phone.until(() => Number(draw(phone).box.state.answer.lock_box_data.can_use_lock_box) === 1)
  // The lock is set without the page having asked for it, so only the servers' state can tell that
  // it is the user's own. Its owner may still open the sheet.
  lottery.turns.startLock(boxOn(phone), me(phone))
  await phone.sees('解锁')
  await phone.tap('岚×1')
  await phone.sees('买1个')
  await phone.back()
  lottery.turns.stopLock(boxOn(phone), me(phone))
  await phone.misses('解锁')
  await phone.until(() => Number(draw(phone).box.state.answer.lock_box_data.can_use_lock_box) === 0)
})

test("somebody else's lock is respected, and its end is told by the servers", async () => {
  const phone = await atBox(series.locked, 5)
  const { lottery } = phone.world
  const [rival] = lottery.crowd
  lottery.draws.draw({ person: rival, box: boxOn(phone), count: 20, paid: 0 })
  lottery.turns.startLock(boxOn(phone), rival)
  await phone.sees('已锁箱')
  await phone.tap('岚×1')
  await phone.sees('其他大佬正在锁箱中')
  // The tap is turned down before anything is requested for an order.
  expect(phone.asked('order.trail')).toHaveLength(0)
  lottery.turns.stopLock(boxOn(phone), rival)
  await phone.sees('抽得多可锁箱')
})

test('whoever waits for an announced series can draw as soon as it opens', async () => {
  const phone = await atBox(series.announced, '', {
    world({ lottery }) {
      const soon = lottery.boxes.seriesOf(series.announced)
      soon.opensAt = Date.now() + 60 * SECOND
      lottery.calendar.expect(soon)
    },
  })
  await phone.sees('预售信息')
  // Stops two seconds short of the opening. The rest passes while the page is watched, so the
  // change has to happen without a refresh.
  await vi.advanceTimersByTimeAsync(58 * SECOND)
  await phone.sees('岚×1')
  await phone.misses('预售信息')
})
