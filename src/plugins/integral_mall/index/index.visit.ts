/*
 * Visits the front of the points mall and checks what depends on the time of day, on the purse and
 * on the login. Tests about time fake the date alone: it stands still until setSystemTime moves
 * it, while real timers go on, so the page's own countdowns and the waiting of the tests still
 * work. Marks without a text of their own are counted by their classes.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { readDate } from '@/domain/dates'
import { visit } from '../../../../tests/visit'

const FRONT = '/plugins/integral_mall/index/index'
const COUPON = '/plugins/integral_mall/coupon/coupon'

// Without this the faked date would stay for the tests that follow.
afterEach(() => void vi.useRealTimers())

test('a daily coupon opens at its minute, on any date', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: readDate('2026-10-01 19:59:30') })
  const phone = await visit(FRONT, { as: 'collector' })
  await phone.tap('每日20:00:00准时开抢')
  await phone.sees('活动未开始~')
  // The same tap that was refused half a minute earlier has to lead to the coupon now.
  vi.setSystemTime(readDate('2026-10-01 20:00'))
  await phone.tap('每日20:00:00准时开抢')
  await phone.arrives(COUPON)
  await phone.sees('兑换优惠券')
  await phone.tap('立即兑换')
  await phone.tap('确认')
  await phone.arrives(FRONT)
  // The test doesn't reload anything: coming back to the front has to renew the list by itself.
  await phone.until(() => phone.element.querySelectorAll('.coupon-offer--daily [alt=已兑完]').length === 1)
})

test('who waits for a daily coupon sees it open at its minute, and come back at midnight', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: readDate('2026-10-01 19:59:30') })
  const phone = await visit(FRONT, {
    as: 'collector',
    // One daily offer is taken beforehand, so there is a mark of 已兑完 that has to vanish at
    // midnight.
    world: ({ accounts, offers }) =>
      offers.take(
        accounts.all[0],
        offers.all.find(({ daily }) => daily === 0)!,
      ),
  })
  const faded = () => phone.element.querySelectorAll('.coupon-offer--daily.coupon-offer--faded').length
  await phone.until(() => faded() === 2)
  // Two seconds past the hour, because the counter asks again one second after an opening.
  vi.setSystemTime(readDate('2026-10-01 20:00:02'))
  await phone.until(() => faded() === 1)
  vi.setSystemTime(readDate('2026-10-02 00:00:02'))
  await phone.sees('每日00:00:00准时开抢')
  await phone.until(() => faded() === 2 && !phone.element.querySelector('.coupon-offer--daily [alt=已兑完]'))
})

test.each([FRONT, '/plugins/integral_mall/integral-exchange/integral-exchange'])(
  'limited goods that were gone are there again at midnight: %s',
  async (page) => {
    vi.useFakeTimers({ toFake: ['Date'], now: readDate('2026-10-01 23:59:30') })
    const phone = await visit(page, { as: 'collector' })
    // The two pages mark what is gone with different classes, so one selector serves both.
    const gone = () => phone.element.querySelectorAll('.exchange-item--gone, .limited-exchange__gone').length
    await phone.until(() => gone() === 1)
    vi.setSystemTime(readDate('2026-10-02 00:00:02'))
    await phone.until(() => gone() === 0)
  },
)

test('the mall for 岚豆 tells every price in them, and has no goods of its own', async () => {
  const phone = await visit(`${FRONT}?type=balance`, { as: 'collector' })
  await phone.sees('岚豆商城')
  await phone.sees('500.00')
  await phone.sees(/\d岚豆兑换/)
  // Checked after the texts above have appeared; on a page still empty it would pass without
  // proving anything.
  for (const missing of ['积分', '优惠购专区', '临时功能']) expect(phone.text()).not.toContain(missing)
})

test('points become balance once, and the way there is gone', async () => {
  const phone = await visit(FRONT, { as: 'collector' })
  await phone.tap('(临时功能)')
  await phone.tap('确认')
  await phone.tap('确定')
  await phone.sees('转换成功')
  await phone.misses('(临时功能)')
  await phone.sees('我的积分 0')
})

test('whoever logs out leaves no figure behind', async () => {
  const phone = await visit(`${FRONT}?type=balance`, { as: 'collector' })
  await phone.sees('500.00')
  // Logging out through the store leaves the page open, so the figure has to go without a new
  // visit.
  phone.page().$store.dispatch('user/logout')
  await phone.misses('500.00')
})

test('a long catalogue grows by category', async () => {
  const phone = await visit(FRONT, { as: 'collector' })
  await phone.tap('毛绒玩偶')
  // The request carries the category as text, while the world keeps it as the number 3.
  await phone.until(() => phone.asked('integral_mall.goods').at(-1)?.cat_id === '3')
  await phone.sees(phone.world.goods.points.goods.find(({ categories }) => categories.includes(3))!.name)
  // People go on until they are at the end.
  await phone.until(() => {
    // Repeated by until() for as long as the second page hasn't been asked for, since one scroll
    // may come before the list has grown.
    void phone.scrollDown()
    return phone.asked('integral_mall.goods').some(({ cat_id, page }) => cat_id === '3' && page === '2')
  })
})
