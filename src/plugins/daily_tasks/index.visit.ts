/*
 * Plays the page of tasks on a simulated phone: fetching awards singly and together, the change of
 * day, the way to other pages and back, and what a stranger sees. The lottery and the check-in are
 * empty pages here, since only arriving there matters.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { timeOf } from '@/domain/dates'
import { emptyPage, visit } from '../../../tests/visit'

const PAGE = '/plugins/daily_tasks/index'
const LOTTERY = emptyPage('/plugins/pond/index/index')
const CHECK_IN = emptyPage('/plugins/check_in/index/index')
const pages = [LOTTERY, CHECK_IN]

afterEach(() => void vi.useRealTimers())

test('an award is fetched once, and all others together', async () => {
  const phone = await visit(PAGE, { as: 'collector', pages })
  const { purse } = phone.world.accounts.all[0]
  const before = purse.points
  // Holds the answer back, so that the second tap falls while the first request is still under
  // way.
  const answer = phone.holds('task.daily_get_task')
  await phone.tapOn('[aria-label="今日抽赏满1次"] .task-card__claim')
  await phone.tapsAgain()
  answer()
  await phone.sees('领取成功')
  expect([phone.asked('task.daily_get_task').length, purse.points]).toEqual([1, before + 20])
  await phone.sees('已领取')

  await phone.tap('一键领取')
  await phone.sees(/领取成功，共\d份奖励/)
  await phone.until(() => !phone.text().includes('未领取'))
  await phone.tap('一键领取')
  await phone.sees('暂无可以领取的奖励~')
  // Still one: the second tap found nothing to fetch and was answered without a request.
  expect(phone.asked('task.daily_get_task_all')).toHaveLength(1)
})

test('at midnight the tasks of the day begin anew on a page that is open', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: timeOf(2026, 10, 15, 23, 59) })
  const phone = await visit(PAGE, { as: 'collector', pages })
  await phone.sees('未领取')
  vi.setSystemTime(timeOf(2026, 10, 16, 0, 1))
  // Awards that waited to be fetched belonged to the day before, and the new day has none yet.
  await phone.until(() => !phone.text().includes('未领取'))
})

test('tasks that lead elsewhere find their tab again, a new visit the first one', async () => {
  const phone = await visit('/pages/order-submit/map', { as: 'collector', pages })
  void phone.page().$pages.open(PAGE)
  await phone.tap('本期活动')
  await phone.sees('累计使用合成器3次')
  await phone.tap('每日任务')
  await phone.tap('去签到')
  await phone.arrives(CHECK_IN.path)
  await phone.page().$pages.back()
  await phone.sees('今日抽赏满10次')
  // The tab that was left for the check-in is asked for again, from its first page.
  expect(phone.asked('task.daily_task_detail').at(-1)).toMatchObject({ page: '1', task_id: '1' })
  await phone.tap('+1')
  await phone.arrives(LOTTERY.path)
  // Two steps back pass over the task page and leave it, after which no remembered tab may remain.
  await phone.page().$pages.back(2)
  expect(localStorage.getItem('vexo:currentTabTask')).toBeNull()
})

test('tasks of a later stage hide what they bring', async () => {
  const phone = await visit(PAGE, { pages })
  await phone.sees('完成上阶段任务即可解锁任务')
  expect(phone.text()).toContain('???')
})
