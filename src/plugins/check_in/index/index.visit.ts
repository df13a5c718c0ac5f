/*
 * Plays the check-in page on a simulated phone whose date stands at noon on 15 October 2026, so
 * that the month has past, present and future days. Each test opens the page through open, bends
 * single answers of the servers where it needs to, and taps through the calendar, the rewards or
 * the login. What the page shows is then held against the requests that were sent and, for points,
 * against the purse.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { timeOf } from '@/domain/dates'
import { emptyPage, visit, type VisitOptions } from '../../../../tests/visit'

const PAGE = '/plugins/check_in/index/index'

// Also runs after a failed test, so that the frozen date does not leak into the next one.
afterEach(() => void vi.useRealTimers())

/** On the 15th, so that there are days on both sides. */
function open(options: VisitOptions = {}) {
  // Only Date is replaced; timers go on running, and with them the pauses and waits of the page.
  vi.useFakeTimers({ toFake: ['Date'], now: timeOf(2026, 10, 15, 12) })
  return visit(PAGE, { as: 'collector', pages: [emptyPage('/pages/index/index')], ...options })
}

test('a tap signs today once, also when the answer gets lost', async () => {
  const phone = await open()
  const [me] = phone.world.accounts.all
  const before = me.purse.points
  // Both the check-in and the question for its result lose one answer, so each has to be asked
  // again without signing twice.
  phone.behaves('check_in.sign_in', 'lost', 1)
  phone.behaves('check_in.sign_in_result', 'lost', 1)
  await phone.tap('立即签到')
  await phone.tapsAgain()
  await phone.sees('签到成功，已连续签到11天')
  await phone.tap('开心收下')
  await phone.sees('今日已签到')
  await phone.sees('已连续签到11天')
  // One reward of 100, in spite of the lost answers and the second tap.
  expect(me.purse.points).toBe(before + 100)
  await phone.tap('10月15日')
  await phone.sees('10月15日已签到成功')
})

test('a missed day is made up with a card; other days say why not', async () => {
  const phone = await open()
  await phone.sees('2026年10月')
  await phone.tap('10月16日')
  await phone.sees('10月16日暂未开启签到呦~')
  await phone.tap('10月4日')
  await phone.sees('确认补签10月4日吗?')
  await phone.tap('确定')
  await phone.sees('补签成功')
  await phone.until(() => phone.element.querySelector('[aria-label="10月4日已签到"]'))
  await phone.tap('10月3日')
  await phone.sees('您暂无补签卡哟，可做任务获得补签卡~')
  // One request for three tapped days: the 16th is still to come and the 3rd finds no card left,
  // so both are turned down before anything is sent.
  expect(phone.asked('check_in.supple_sign')).toEqual([{ date: '2026-10-04' }])

  await phone.tap('上个月')
  await phone.tap('上个月')
  await phone.tap('8月20日')
  await phone.sees('8月20日不在活动期间')
})

test('a day that begins while the page is open has its own check-in, make-up task and month', async () => {
  const phone = await open()
  vi.setSystemTime(timeOf(2026, 10, 31, 23, 59))
  // Restarted so that the page takes the 31st for its present day before midnight comes.
  await phone.restart()
  await phone.sees('2026年10月')
  await phone.tap('立即签到')
  await phone.tap('开心收下')
  await phone.sees('今日已签到')
  // Counted just before midnight, so that the difference below belongs to the new day alone.
  const asked = phone.asked('check_in.get_bind').length
  vi.setSystemTime(timeOf(2026, 11, 1, 0, 1))
  await phone.sees('2026年11月')
  await phone.sees('立即签到')
  expect(phone.asked('check_in.get_bind')).toHaveLength(asked + 1)
})

test('marks that come late belong to the month that was asked for', async () => {
  const phone = await open()
  await phone.until(() => phone.element.querySelector('[aria-label="10月14日已签到"]'))
  // Holds back the next answer, the one for September, until October is on the screen again.
  const answer = phone.holds('check_in.sign_in_day', 1)
  await phone.tap('上个月')
  await phone.tap('下个月')
  await phone.until(() => phone.element.querySelector('[aria-label="10月14日已签到"]'))
  answer()
  await phone.until(() => phone.element.querySelector('[aria-label="10月14日已签到"]'))
  // On the 15th nobody can have signed the 16th of October, so a mark there could only come from
  // September.
  expect(phone.element.querySelector('[aria-label="10月16日已签到"]')).toBeNull()
})

test('of several rewards one is chosen, and forgotten when the panel closes', async () => {
  const phone = await open()
  const openStep = () => phone.tapOn('[aria-label="连续签到奖励"] li:nth-child(2) button')
  await openStep()
  await phone.sees('签到7天奖励 (3选1)')
  await phone.tap(/^优惠券/)
  await phone.tap('关闭')
  // The choice is dropped with the closing of the panel, so the test waits for that before it
  // opens the step again.
  await phone.until(() => !phone.page().getAwardModal)
  await phone.misses('3选1)')
  await openStep()
  await phone.tap('立即领取')
  await phone.sees('请选择奖励')
  await phone.tap(/^优惠券/)
  await phone.tap('立即领取')
  await phone.until(() =>
    phone.element.querySelector('[aria-label="连续签到奖励"] li:nth-child(2) button')?.textContent?.includes('已领取'),
  )
  // Status 2 claims a streak. The tap without a choice sent nothing, so there is one request.
  expect(phone.asked('check_in.sign_in')).toMatchObject([{ status: '2', day: '7', singly: '1', choose_number: '1' }])
})

test('a result that never comes is asked for six times', async () => {
  const phone = await open({ behaves: { 'check_in.sign_in_result': { data: { retry: 1 } } } })
  await phone.tap('立即签到')
  // The check-in itself succeeded, so the day counts as signed though its result stays unknown.
  await phone.sees('今日已签到')
  expect(phone.asked('check_in.sign_in_result')).toHaveLength(6)
})

test('a stranger logs in, and has checked in', async () => {
  const phone = await open({ as: undefined })
  await phone.sees('已连续签到0天')
  await phone.tap('立即签到')
  await phone.until(() => phone.stack().length > 1 || phone.text().includes('登录'))
  // The login made a second account, whose token is handed to the page as the login would do it.
  const [, newcomer] = phone.world.accounts.all
  phone.page().$user.loginByToken(newcomer.token)
  await phone.sees('签到成功，已连续签到1天')
  // The first tap is carried through the login; no second one is needed.
  expect(phone.asked('check_in.sign_in')).toHaveLength(1)
})
