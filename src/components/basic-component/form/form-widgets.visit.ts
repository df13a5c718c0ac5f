/*
 * Places each form widget alone and checks the events that it sends to its placer, as well as what
 * it shows. Taps, typing and changed props go in; the recorded events come out, with their order
 * and number. Tick box and radio mark, quantity and date picker are independent of each other and
 * share only the way they are placed.
 */
import { expect, test, vi } from 'vitest'
import { readDate } from '@/domain/dates'
import { place } from '../../../../tests/visit'
import AppAddSubtract from './app-add-subtract.vue'
import AppDatetimePicker from './app-datetime-picker.vue'
import AppRadio from './app-radio.vue'
import AppSubmitCheckbox from './app-submit-checkbox.vue'

const isTicked = (element: HTMLElement) => element.querySelector('[role=checkbox]')?.getAttribute('aria-checked') === 'true'

test('the tick box goes back and forth between its two values and follows its placer silently', async () => {
  const phone = await place(AppSubmitCheckbox, { sign: 7 })
  // Without a value the box begins ticked, so the first tap gives false. The sign comes back in
  // both events, to tell boxes apart.
  await phone.tapOn('[role=checkbox]')
  await phone.tapOn('[role=checkbox]')
  expect(phone.events).toEqual([
    ['input', { v: false, index: 7 }],
    ['change', false, 7],
    ['input', { v: true, index: 7 }],
    ['change', true, 7],
  ])
  phone.props.value = false
  await phone.until(() => !isTicked(phone.element))
  // Still the four from the taps: a change by the placer must not be told back to it.
  expect(phone.events).toHaveLength(4)
})

test('the tick box has any two values', async () => {
  const phone = await place(AppSubmitCheckbox, { value: 0, activeValue: 1, inactiveValue: 0 })
  expect(isTicked(phone.element)).toBe(false)
  await phone.tapOn('[role=checkbox]')
  expect(phone.events).toContainEqual(['change', 1, undefined])
})

test('a tap on the radio mark is told in both ways and does not reach what is behind it', async () => {
  const phone = await place(AppRadio, { value: false, type: 'round', 'aria-label': '全选' })
  let behind = 0
  // Listens on an element around the mark, where a click would arrive if it were let through.
  phone.element.addEventListener('click', () => behind++)
  await phone.tap('全选')
  expect(phone.events).toEqual([
    ['update:value', true],
    ['click', true],
  ])
  expect(behind).toBe(0)
})

test('a quantity stays between its bounds, however it is entered', async () => {
  const phone = await place(AppAddSubtract, { inputValue: 4, min: 1, stock: 5 })
  const field = () => phone.element.querySelector('input') as HTMLInputElement
  const quantities = () => phone.events.filter(([name]) => name === 'change').map(([, quantity]) => quantity)
  // From 4 with a stock of 5 the first tap gives 5; the second would pass the bound and is not
  // told at all.
  await phone.tap('增加数量')
  await phone.tap('增加数量')
  expect(quantities()).toEqual([5])
  await phone.type('数量', '')
  await phone.type('数量', '300')
  // While somebody types, the field may be empty or out of bounds without a change being told.
  // Leaving it puts 5 back.
  expect(quantities()).toEqual([5])
  field().dispatchEvent(new Event('blur'))
  await phone.until(() => field().value === '5')
  await phone.type('数量', '1')
  // At the lower bound the tap leaves the quantity at 1.
  await phone.tap('减少数量')
  expect(quantities().at(-1)).toBe(1)
})

test.each([
  [{ mode: 'date', timeValue: '2026-05-06', start: '2026-01-01', end: '2026-12-31' }, '07', '2026-05-07'],
  [{ mode: 'date', fields: 'month', timeValue: '2026-05', start: '2026-01', end: '2026-12' }, '06', '2026-06'],
  [{ mode: 'time', timeValue: '20:30', start: '08:00', end: '21:59' }, '31', '20:31'],
])('the wheels of %o', async (props, turnedTo, result) => {
  const phone = await place(AppDatetimePicker, props)
  await phone.tap(props.timeValue)
  await phone.tap('取消')
  // Cancelling tells only that, with no change.
  expect(phone.events).toEqual([['cancel']])
  await phone.tap(props.timeValue)
  const columns = await phone.until(() => phone.element.querySelectorAll('.van-picker-column'))
  // The wheel that is turned is the last one: the day, the month or the minute, depending on mode
  // and fields.
  const options = [...columns[columns.length - 1].querySelectorAll<HTMLElement>('[role=option]')]
  options.find((option) => option.innerText === turnedTo)?.click()
  await phone.tap('确认')
  await phone.until(() => phone.events.some(([name, value]) => name === 'change' && value === result))
})

// Confirmed without turning a wheel, the picker gives today moved into the allowed range: an end
// in 2010 pulls it back, a start in 2027 pushes it forward.
test.each([
  ['today', {}, '2026-05-06'],
  ['the last day that can be chosen', { end: '2010-06-30' }, '2010-06-30'],
  ['the first day that can be chosen', { start: '2027-02-03' }, '2027-02-03'],
])('a date that was never chosen begins with %s', async (_, props, result) => {
  // Only Date stands still; the real timers go on, so whatever waits for them still works.
  vi.useFakeTimers({ now: readDate('2026-05-06 12:00'), toFake: ['Date'] })
  const phone = await place(AppDatetimePicker, { text: '选择日期', ...props })
  await phone.tap('选择日期')
  await phone.tap('确认')
  await phone.until(() => phone.events.some(([name, value]) => name === 'change' && value === result))
})
