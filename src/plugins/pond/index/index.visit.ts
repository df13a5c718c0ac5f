/*
 * Plays the ring of prizes as a user would and checks three sides of each draw: what the page
 * says, how often the servers were asked, and what the world wrote down. `always` and `withFree`
 * prepare prizes and free draws before the page opens. A draw is free or costs 50 points after a
 * confirmation, and several tests make answers get lost to show that what was already drawn is
 * neither repeated nor paid for twice.
 */
import { expect, test, vi } from 'vitest'
import { dayStart, SECOND } from '@/domain/dates'
import type { World } from '../../../../service/world'
import { visit, type VisitOptions } from '../../../../tests/visit'

const PAGE = '/plugins/pond/index/index?activity_id=1'
const open = (options: VisitOptions = {}) => visit(PAGE, { as: 'collector', ...options })

/** Whatever the dice say, this prize comes. */
const always = (id: number) => (world: World) => {
  // Takes the chance from the other prizes as well. An id that isn't in the grid would leave them
  // all at 0.
  for (const prize of world.nineGrids.grid(1).prizes) prize.chance = prize.id === id ? 10_000 : 0
}
const withFree = (amount: number) => (world: World) =>
  world.rewards.give(world.accounts.all[0], [{ kind: 'draw', amount, id: 1 }], '')

test('the light stops on what was drawn, and an impatient tap draws nothing more', async () => {
  const phone = await open({ world: always(106) })
  await phone.sees('您还有 20 次积分抽奖 1 次免费抽奖')
  const [person] = phone.world.accounts.all
  // Copies the number before the draw. The prize of 50 then shows as a gain of exactly 50, which
  // also proves that the free draw cost nothing.
  const { points } = person.purse
  await phone.tap(/立即/)
  await phone.tapsAgain()
  await phone.sees('恭喜您 50积分 继续抽奖')
  expect(phone.element.querySelector('[aria-current]')?.textContent).toContain('50积分')
  expect([phone.asked('pond.lottery').length, person.purse.points - points]).toEqual([1, 50])

  await phone.tap('继续抽奖')
  await phone.sees('0 次免费抽奖')
  await phone.tap('-50积分')
  await phone.sees('本次需要消耗50积分')
  await phone.tap('取消')
  expect(phone.asked('pond.lottery')).toHaveLength(1)
})

test('a blank is no prize, and the next light starts where the last one stopped', async () => {
  const phone = await open({ world: always(105) })
  await phone.tap(/立即/)
  await phone.sees('差一点点')
  await phone.tap('继续抽奖')
  await phone.misses('差一点点')
  // Cells count from 0 here and places from 1: the light stops for place 5 when `indexSelect` is
  // 4, and closing the result doesn't put it back to 0.
  expect(phone.page().light.state.indexSelect).toBe(4)
})

test('at midnight a page that is open has the free draw of the new day', async () => {
  const phone = await open()
  await phone.tap(/立即/)
  await phone.tap('继续抽奖')
  await phone.sees('-50积分')
  // Two seconds into the next day. Timers stay real, so the open page has to notice the new date
  // by itself.
  vi.useFakeTimers({ toFake: ['Date'], now: dayStart(Date.now(), 1) + 2 * SECOND })
  await phone.sees('1 次免费抽奖')
  vi.useRealTimers()
})

test('all free draws at one tap', async () => {
  const phone = await open({ world: withFree(30) })
  await phone.tap(/立即/)
  await phone.sees('单次一键抽取最多抽500发')
  await phone.tap('一键抽取')
  await phone.sees('当前所有次数已抽取完毕')
  await phone.tap('确定')
  await phone.sees('0 次免费抽奖')
  // Thirty free draws go out as one request, with no single draws beside it.
  expect([phone.asked('pond.lottery_pond_all').length, phone.asked('pond.lottery').length]).toEqual([1, 0])
})

test('whoever loses what came of all free draws hears it at the next tap, and pays for no other', async () => {
  const phone = await open({ world: withFree(5) })
  phone.timeFlies()
  await phone.tap(/立即/)
  // The answer gets lost, not the draw, so the result waits in the world until it can be asked for
  // again.
  phone.behaves('pond.lottery_pond_all', 'lost')
  await phone.tap('一键抽取')
  await phone.sees('抽奖结果确认中')
  phone.recovers('pond.lottery_pond_all')
  // This would normally ask for 50 points. With a result outstanding it shows that first, and the
  // same tap afterwards asks for points again.
  await phone.tap('-50积分')
  await phone.sees('当前所有次数已抽取完毕')
  await phone.tap('确定')
  await phone.tap('-50积分')
  await phone.sees('本次需要消耗50积分')
  expect(phone.asked('pond.lottery')).toEqual([])
})

test('a prize without a place on the ring lies in the records', async () => {
  const phone = await open()
  // Keeps the real answer but gives the prize an id that no cell has, so the light finds no place
  // to stop for it.
  phone.behaves('pond.lottery', (answer) => ({ ...answer, data: { ...answer.data, id: 999 } }))
  await phone.tap(/立即/)
  await phone.sees('请到“我的中奖记录”查看')
  expect(phone.page().status).toBe(0)
})

test('a lost answer is asked for again; when none comes, the chances are as the servers hold them', async () => {
  const phone = await open()
  phone.timeFlies()
  // One answer is lost and the page asks again. The world must hold a single draw after both
  // requests.
  phone.behaves('pond.lottery', 'lost', 1)
  await phone.tap(/立即/)
  await phone.until(() => phone.page().status)
  expect(phone.world.nineGrids.drawnBy(phone.world.accounts.all[0])).toHaveLength(1)
  await phone.tap('继续抽奖')
  // Without a count the loss lasts until `recovers`.
  phone.behaves('pond.lottery', 'lost')
  await phone.tap('-50积分')
  await phone.tap('确定')
  await phone.sees('抽奖结果确认中')
  // Counted down from 20 although no answer came: the points draw took place.
  await phone.sees('19 次积分抽奖')
  expect(phone.page().light.state.isRunning).toBe(false)
  phone.recovers('pond.lottery')
  // It is paid for already: nobody is asked for points to see it.
  await phone.tap('-50积分')
  await phone.until(() => phone.page().status)
  // The free draw and the paid one; the last tap fetched the second result and didn't add a third.
  expect(phone.world.nineGrids.drawnBy(phone.world.accounts.all[0])).toHaveLength(2)
})

test('whoever looks for draws that came with a purchase reads that they were drawn, unless they turn the ring by hand', async () => {
  const drawn = '赠送的抽奖会自动开奖'
  const phone = await visit(PAGE.replace('=1', '=2'), { as: 'collector' })
  await phone.sees(drawn)
  await phone.picture('ring')
  const byHand = await visit(PAGE.replace('=1', '=2'), {
    as: 'collector',
    // With the preference at 1 the note about automatic draws stays away.
    world: ({ accounts }) => void (accounts.all[0].preferences.is_auto_pond = 1),
  })
  await byHand.sees('0 次免费抽奖')
  expect(byHand.text()).not.toContain(drawn)
})

test('strangers may look, and log in to draw; what has ended says so', async () => {
  const phone = await visit(PAGE)
  await phone.sees('1 次免费抽奖')
  await phone.tap(/立即/)
  await phone.sees('立即登录')
  expect(phone.asked('pond.lottery')).toEqual([])
  const gone = await visit('/plugins/pond/index/index?activity_id=77')
  await gone.sees('抽奖活动不存在或已结束')
})
