/*
 * Follows the release calendar through its months, on to a release and into the search. The clock
 * matters most here: some tests set the shop ahead of the phone or move the time across a year's
 * end. `dates` lists the months that were asked for, in order, to compare with the heading.
 */
import { expect, test, vi } from 'vitest'
import { DAY, momentOf, timeOf } from '@/domain/dates'
import { visit, type Visit } from '../../../../tests/visit'

const PAGE = '/plugins/home/calendarPage/calendarPage'
const dates = (phone: Visit) => phone.asked('newHome.wikiGoods').map(({ date }) => date)

test('the months go on across the years, and only the last one counts', async () => {
  const phone = await visit(PAGE)
  const { year, month } = momentOf(Date.now())
  await phone.sees(`${year}年${month}月发售`)
  // The argument is the month itself: January of this year. One step back must then reach December
  // of the year before.
  phone.page().turn(1)
  await phone.tap('上月')
  await phone.sees(`${year - 1}年12月发售`)
  await phone.tap('下月')
  await phone.sees(`${year}年1月发售`)
  // Only the last two requests are compared, since opening the page and turning to January may ask
  // as well.
  expect(dates(phone).slice(-2)).toEqual([`${year - 1}-12`, `${year}-1`])
})

test('a phone that is a month behind begins with the month of the shop', async () => {
  // 31 days reach into a later month from any date, so phone and shop never agree on the month.
  const ahead = 31 * DAY
  const phone = await visit(PAGE, { ahead })
  const { year, month } = momentOf(Date.now() + ahead)
  await phone.until(() => dates(phone).length)
  expect(dates(phone)).toEqual([`${year}-${month}`])
})

test('whoever looks at the present month sees the next one when it begins', async () => {
  // Only `Date` is faked, so the page's timers keep running and can notice the jump from 23:59 to
  // 00:01.
  vi.useFakeTimers({ toFake: ['Date'], now: timeOf(2026, 12, 31, 23, 59) })
  const phone = await visit(PAGE)
  await phone.sees('2026年12月发售')
  vi.setSystemTime(timeOf(2027, 1, 1, 0, 1))
  await phone.sees('2027年1月发售')
  await phone.until(() => dates(phone).at(-1) === '2027-1')
})

test('a release leads to its goods', async () => {
  const phone = await visit(PAGE)
  await phone.tap(/商品名称 /)
  await phone.arrives('/plugins/home/home-goods-detail/home-goods-detail')
  expect(phone.asked('newHome.wikiDetail')).toHaveLength(1)
})

test('a search finds goods and series by the words as typed, and none by blanks', async () => {
  const phone = await visit(PAGE)
  await phone.type('请输入商品名称搜索', '  ')
  await phone.tap('搜索')
  await phone.sees('请输入搜索词')
  // `%`, `&` and `#` have a meaning in addresses, so the words arrive whole only if they are
  // encoded on the way.
  await phone.type('请输入商品名称搜索', '50% & #1')
  await phone.tap('搜索')
  await phone.arrives('/plugins/home/calendar-search-list/calendar-search-list')
  await phone.sees('半糖50% & #1奶茶铺联名')
})
