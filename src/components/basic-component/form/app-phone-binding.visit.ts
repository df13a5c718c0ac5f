/*
 * Binds a phone number through the form, against the simulated service, with a clock that the
 * tests move by hand. The first test goes from refused input to a bound number and back to an
 * empty form; the second checks how long a refusal by the carrier blocks the button. Time passes
 * only by advanceTimersByTime, so countdowns of a minute or an hour take no real time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { store } from '@/store'
import { place } from '../../../../tests/visit'
import AppPhoneBinding from './app-phone-binding.vue'

// Date is replaced along with the timers, so that a countdown agrees with the clock whichever of
// them it goes by.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] }))
afterEach(() => void vi.useRealTimers())

test('a number is bound with the code that was sent to it', async () => {
  const phone = await place(AppPhoneBinding, {}, { as: 'newcomer' })
  await phone.tap('获取验证码')
  await phone.sees('请输入手机号')
  await phone.type('输入手机号', '12345')
  await phone.tap('获取验证码')
  await phone.sees('请输入正确的手机号')
  // Neither the empty nor the short number may cost a request.
  expect(phone.asked('app_api.send_code')).toHaveLength(0)

  await phone.type('输入手机号', '13900000009')
  await phone.tap('确认')
  await phone.sees('请输入验证码')
  expect(phone.asked('phone.binding')).toHaveLength(0)
  await phone.tap('获取验证码')
  await phone.sees('验证码已发送')
  await phone.sees('60s')
  // The count goes from 60s to 1s in 59 seconds; one more brings the button's own words back.
  vi.advanceTimersByTime(59_000)
  await phone.sees('1s')
  vi.advanceTimersByTime(1000)
  await phone.sees('获取验证码')

  // A wrong code uses up one of the five tries that the service allows, and the right one still
  // works after it.
  await phone.type('输入验证码', '000000')
  await phone.tap('确认')
  await phone.tap('确定')
  await phone.type('输入验证码', '123456')
  // Opened by hand, so that there is something for a successful binding to close.
  store.commit('user/showPhoneModal', true)
  await phone.tap('确认')
  await phone.until(() => phone.events.length)
  expect(phone.events).toEqual([['click', true, '13900000009']])
  expect(phone.world.accounts.all[1].mobile).toBe('13900000009')
  await phone.until(() => !store.state.user.showPhoneModal)

  Object.assign(phone.props, { bind: true, phone: '13900000009' })
  await phone.sees('已绑定手机 13900000009')
  await phone.tap('更换绑定')
  expect(phone.events.at(-1)).toEqual(['click', false, ''])
  Object.assign(phone.props, { bind: false, phone: '' })
  await phone.sees('确认')
  expect([...phone.element.querySelectorAll('input')].map(({ value }) => value)).toEqual(['', ''])
})

// The last refusal names both the day and the hour: the longer block has to win.
test.for([
  ['触发分钟级流控', '获取验证码频率过快，请稍后重试', 60_000],
  ['触发小时级流控', '当前获取验证码次数频率过快，请一小时后重试', 3_600_000],
  ['触发天级流控，小时级流控', '当日获取验证码次数已达上限，请明日再试', Infinity],
] as const)('"%s" blocks further codes for its time', async ([refusal, told, ms]) => {
  const phone = await place(AppPhoneBinding)
  const isBlocked = () => phone.element.querySelector<HTMLButtonElement>('.sms-code-button')?.disabled
  phone.refuses('app_api.send_code', refusal)
  await phone.type('输入手机号', '13900000009')
  await phone.tap('获取验证码')
  await phone.sees(told)
  // Goes to one second before the end: 59,000 or 3,599,000 ms. A block without end is looked at
  // after two hours.
  vi.advanceTimersByTime(Math.min(ms - 1000, 7_200_000))
  expect(isBlocked()).toBe(true)
  vi.advanceTimersByTime(1000)
  await phone.until(() => isBlocked() === (ms === Infinity))
})
