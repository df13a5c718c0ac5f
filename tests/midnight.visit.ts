/*
 * Sets the clock of the phone and checks what pages make of it. The first test lets midnight pass
 * on an open page, which must ask its question once more. The second puts the service a year ahead
 * of the phone, and the month shown must be that of the service.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { DAY, timeOf } from '@/domain/dates'
import type { EndpointName } from '@/domain/endpoints'
import { visit } from './visit'

afterEach(() => void vi.useRealTimers())

test.each<[page: string, question: EndpointName]>([
  ['/plugins/rollover/todayRollover/todayRollover', 'blind_box.pay_log_rank'],
  ['/plugins/rollover/yesterdayRollover/yesterdayRollover', 'blind_box.pay_award_log'],
  ['/plugins/blind_box/top/top?tt=1', 'blind_box.tt_ranking'],
  ['/plugins/daily_tasks/answers-challenge/answers-challenge', 'new_integral.qaActivity_index'],
  ['/plugins/roll-room/index/index', 'roll.timeLine'],
  ['/pages/home/index', 'roll.info'],
])('%s turns with the day while it is open', async (page, question) => {
  // Only Date is replaced; timers run on, so the page can notice the new day by itself.
  vi.useFakeTimers({ toFake: ['Date'], now: timeOf(2026, 10, 15, 23, 59) })
  const phone = await visit(page, { as: 'collector' })
  await phone.until(() => phone.asked(question).length)
  await phone.settles()
  const before = phone.asked(question).length
  vi.setSystemTime(timeOf(2026, 10, 16, 0, 1))
  await phone.until(() => phone.asked(question).length > before)
  await phone.settles()
  // Waiting for more than before would also accept two questions; after settling it must be one.
  expect(phone.asked(question)).toHaveLength(before + 1)
})

test.each(['/plugins/check_in/index/index', '/pages/user-center/integral-detail/integral-detail'])(
  '%s shows the month of the shop on a phone whose clock is a year behind',
  async (page) => {
    vi.useFakeTimers({ toFake: ['Date'], now: timeOf(2026, 10, 15, 12) })
    const phone = await visit(page, { as: 'collector', ahead: 365 * DAY })
    // From 15 October 2026, 365 days lead to 15 October 2027.
    await phone.sees('2027年10月')
  },
)
