/*
 * Checks the dialog that says a shop is closed: whom it names, when it says they open again, and
 * how it is left. The shops of the test world are overwritten before the component is placed, and
 * the component reports what it found by an `update` event. In these tests `is_open` is 2 for
 * closed and 1 for open.
 */
import { expect, test, vi } from 'vitest'
import { dayStart, HOUR } from '@/domain/dates'
import { emptyPage, place } from '../../../../tests/visit'
import AppClose from './app-close.vue'

const soon = '明日10:00恢复营业'
/**
 * 10:00 on the day after today, to agree with the text in `soon`.
 */
const tomorrow = dayStart(Date.now(), 1) + 10 * HOUR
const closed = (name: string, opensAt?: number) => ({ name, is_open: 2 as const, opensAt })

test.each([
  ['the mall', {}, [closed('商城', tomorrow)], `您访问的商家已经打烊 ${soon}`],
  ['one merchant', { mch_id: 12 }, [{}, {}, closed('乙')], '您访问的商家已经打烊'],
  ['two merchants of an order', { mch_list: '[11,12]' }, [{}, closed('甲'), closed('乙', tomorrow)], `甲、乙已经打烊 ${soon}`],
  ['the mall in an order', { mch_list: '[0,12]' }, [closed('商城', tomorrow)], `商家已打烊 ${soon}`],
])('the dialog says that %s is closed', async (_, props, shops, says) => {
  const phone = await place(AppClose, props, {
    pages: [emptyPage('/pages/index/index')],
    // Shops are matched by position: the mall is first, merchant 11 second and merchant 12 third.
    // An empty object leaves its shop as it was.
    world: ({ shops: { all } }) => shops.forEach((shop, index) => Object.assign(all[index], shop)),
  })
  await phone.sees(says)
  expect(phone.events).toMatchObject([['update', { is_open: 2 }]])
  // A click on the overlay must not close the dialog, as the next line still needs its button.
  phone.element.querySelector<HTMLElement>('.van-overlay')?.click()
  await phone.tap('继续浏览')
  await phone.arrives('/pages/index/index')
})

test('an order with open merchants goes on, whatever the mall does', async () => {
  const open = await place(AppClose, { mch_list: '[11]' }, { world: ({ shops }) => Object.assign(shops.all[0], closed('商城')) })
  await open.until(() => open.events.length)
  expect(open.events).toMatchObject([['update', { mch_id: 11, is_open: 1 }]])
  expect(open.text()).not.toContain('打烊')
})

test('who waits until the shop opens can go on then', async () => {
  // Only `Date` is faked, so timers go on running and waiting still works. One hour before opening
  // it is 9:00 of that same day, which turns 明日 into 今日.
  vi.useFakeTimers({ toFake: ['Date'], now: tomorrow - HOUR })
  const phone = await place(
    AppClose,
    { modal: false },
    { world: ({ shops }) => Object.assign(shops.all[0], closed('商城', tomorrow)) },
  )
  await phone.sees('今日10:00恢复营业')
  vi.setSystemTime(tomorrow)
  await phone.misses('商家已打烊')
  expect(phone.events.at(-1)).toMatchObject(['update', { is_open: 1 }])
})
