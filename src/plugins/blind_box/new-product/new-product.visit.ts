/*
 * Checks the page of announcements, where several kinds share one list and each is fetched by its
 * own request. The tests cover the kind shown first, the way to a series, answers that come after
 * the kind has changed, unreadable opening hours, and asking on at the end of the list.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { drawPageOf } from '@/domain/draws/series'
import { visit } from '../../../../tests/visit'

afterEach(() => void vi.restoreAllMocks())

const page = '/plugins/blind_box/new-product/new-product-forecast'
/**
 * The data of the newest request, so a check sees what the latest action asked for.
 */
const last = (phone: Awaited<ReturnType<typeof visit>>) => phone.asked('question.extraFore').at(-1)

test('the new boxes of every day come first; an announced series opens its draw page', async () => {
  const phone = await visit(page)
  await phone.sees(/补 \d+ 箱/)
  // Type 2 is forecasts.daily, asked for before anything was tapped.
  expect(last(phone)).toMatchObject({ page: '1', type: '2' })

  await phone.tap('新品上架')
  await phone.sees('上新')
  expect(phone.text()).not.toMatch(/补 \d+ 箱/)
  // Sorted by opening time, so the one tapped is the next to open.
  const [series] = phone.world.series.filter(({ status }) => status === 4).sort((one, other) => one.opensAt - other.opensAt)
  // The spy replaces the real navigation: the page stays where it is and only the arguments count.
  const open = vi.spyOn(phone.page().$pages, 'open').mockResolvedValue(true)
  await phone.tap(series.name)
  expect(open).toHaveBeenCalledWith(drawPageOf(series.playId), { series_id: series.id, box_id: '' }, expect.anything())
})

test('lists never mix, however late an answer comes', async () => {
  const phone = await visit(page)
  await phone.sees(/补 \d+ 箱/)
  // Holds the answer for the replaced boxes until the timed ones are on the page.
  const release = phone.holds('question.extraFore', 1)
  await phone.tap('补箱预告')
  await phone.tap('定时预告')
  await phone.sees('每天')
  release()
  // Gives the late answer time to do harm; checked at once, the absence would prove nothing.
  await new Promise((done) => setTimeout(done, 100))
  expect(phone.text()).not.toMatch(/补 \d+ 箱/)
})

test('opening hours that nobody can read announce nothing', async () => {
  const phone = await visit('/pages/comments/comments')
  const entry = { series_id: 1, play_id: 1, name: '晨间限定', pic_url_1: '', price: 9, type: 0 }
  // The hours are JSON that breaks off. The load fails as a whole rather than showing a series
  // without its hours.
  phone.behaves('question.extraForeTiming', { data: [{ ...entry, time_quantum: '[["10:00"' }] })
  await phone.page().$pages.open(`${page}?type=3`)
  await phone.sees('加载失败')
  expect(phone.text()).not.toContain('晨间限定')
  // Each inner pair becomes one span, here 10:00-11:00 and 18:00-19:00.
  phone.behaves('question.extraForeTiming', { data: [{ ...entry, time_quantum: '[["10:00","11:00"],["18:00","19:00"]]' }] })
  await phone.tap('定时预告')
  await phone.sees('每天 10:00-11:00 18:00-19:00 晨间限定')
})

test('the end of the list asks for the same page until there is more', async () => {
  const phone = await visit(page)
  await phone.sees(/补 \d+ 箱/)
  phone.behaves('question.extraFore', { data: [] })
  // The first page was request 1, so the two rounds make requests 2 and 3. Both ask for page 2,
  // because an empty answer does not move the list on.
  for (const times of [2, 3]) {
    await phone.scrollDown()
    phone.page().$options.onReachBottom.call(phone.page())
    await phone.until(() => phone.asked('question.extraFore').length >= times)
    await phone.sees('暂无更多数据～')
    expect(last(phone)).toMatchObject({ page: '2' })
  }
  await phone.sees(/补 \d+ 箱/)
})
