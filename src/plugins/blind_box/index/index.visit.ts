/*
 * The page of endless series is tested with its tabs, draw counts, slides of big wins and passing
 * comments. Expected names and counts are taken from the simulated world, not written down. Where
 * special answers are needed, the visit begins on another page, so that they are in place before
 * this one loads. Held requests and faked intervals make races and slow rhythms repeatable.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { drawPages, plays } from '@/domain/draws/series'
import { visit } from '../../../../tests/visit'

const page = '/plugins/blind_box/index/index'
const cards = (phone: Awaited<ReturnType<typeof visit>>) =>
  [...phone.element.querySelectorAll('.ip-card-wuxian__name')].map((name) => name.textContent)

// Runs after a failed test too; otherwise its faked intervals or its spy would carry over to the
// next one.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('shows the endless series by their kind, and a quick change of mind mixes nothing', async () => {
  const phone = await visit(page)
  await phone.until(() => cards(phone).length > 3 && phone.page().tabs.length > 2)
  // Holds the next list request, which is that of the first tab chosen below, until late() is
  // called.
  const late = phone.holds('question.infiniteNum', 1)
  const { tabs } = phone.page()
  // Not awaited, since its answer is being held and the second choice has to come while it is
  // still pending.
  void phone.page().onTabChange_1(tabs[1])
  void phone.page().onTabChange_1(tabs[2])
  const climbing = phone.world.series.filter(({ endless, ladder }) => endless && ladder).map(({ name }) => name)
  await phone.until(() => cards(phone).join() === climbing.join())
  late()
  // Gives the late answer time to do harm: if it were still accepted, it would replace or mix the
  // names by now.
  await new Promise((done) => setTimeout(done, 100))
  expect(cards(phone)).toEqual(climbing)
  expect(phone.element.querySelector('[aria-selected=true]')?.textContent?.trim()).toBe(tabs[2].name)
})

test('a big win leads to the series it came from', async () => {
  const phone = await visit(page)
  // The spy answers true without opening anything, so just the target and its query are checked.
  const open = vi.spyOn(phone.page().$pages, 'open').mockResolvedValue(true)
  await phone.tap(/^恭喜/)
  expect(open).toHaveBeenCalledWith(drawPages.infinite, { series_id: expect.any(Number), box_id: '' }, expect.anything())
})

test('whoever has come by a shared link finds the way to the rest of the shop', async () => {
  // The page is the first one visited, so there is nothing behind it to go back to.
  const phone = await visit(page)
  await phone.tap('回到首页')
  await phone.arrives('/pages/home/index')
})

test('whoever comes back from a draw finds it counted', async () => {
  const phone = await visit(page)
  const { boxes, buy, crowd } = phone.world.lottery
  const [first] = phone.world.series.filter(({ endless, playId }) => endless && playId === plays.infinite)
  const drawn = () => Number(phone.element.querySelector('.ip-card-wuxian__draws b')?.textContent)
  await phone.until(() => drawn() === boxes.openBox(first).drawn)
  await phone.page().$pages.open('/pages/comments/comments')
  // Somebody else draws three times while the page lies in the background, so its old number is
  // wrong on return.
  buy(crowd[0], boxes.openBox(first), 3)
  await phone.back()
  await phone.until(() => drawn() === boxes.openBox(first).drawn)
})

test('the slides of big wins grow one by one', async () => {
  const phone = await visit('/pages/comments/comments')
  const win = (id: number) => ({ series_id: id, nickname: `第${id}位`, cover_pic: '', goods_alias: 'A' })
  phone.behaves('question.infiniteSpList', { data: Array.from({ length: 12 }, (_, id) => win(id)) })
  await phone.page().$pages.open(page)
  const slides = () => phone.element.querySelectorAll('.big-wins .van-swipe-item').length
  // Of twelve wins, ten slides are made at first and the others follow singly, which is why eleven
  // is awaited and not twelve at once.
  await phone.until(() => slides() === 10)
  await phone.until(() => slides() === 11)
})

test('without big wins the covers take their place; without kinds there is one tab', async () => {
  const phone = await visit('/pages/comments/comments')
  phone.behaves('question.infiniteSpList', 'unreachable')
  phone.behaves('question.infiniteBoxType', { data: [] })
  await phone.page().$pages.open(page)
  await phone.until(() => phone.element.querySelector('.cover-wheel__middle'))
  // A failed list of wins and an empty list of kinds are both survived: covers stand in, and a
  // single tab remains.
  expect(phone.element.querySelectorAll('.type-tabs button')).toHaveLength(1)
  await phone.back()
  await phone.arrives('/pages/comments/comments')
})

test('comments come two at a time, and after a rest once more', async () => {
  // Only the intervals are faked. Timeouts and promises stay real, so loading goes on by itself
  // while the rhythm of the comments is moved by hand.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const phone = await visit('/pages/comments/comments')
  const comment = (id: number) => ({ series_id: id, time: '刚刚', nickname: `第${id}位`, goods_alias: 'A', name: '大娃' })
  phone.behaves('question.infinite', { data: Array.from({ length: 5 }, (_, id) => comment(id)) })
  await phone.page().$pages.open(page)
  const shown = () => phone.element.querySelectorAll('.bullet-lanes__bullet').length
  // Five comments in twos give 2, 4 and then 5, as the last turn has just one left.
  for (const count of [2, 4, 5]) {
    await phone.until(() => shown() === count)
    await vi.advanceTimersByTimeAsync(6000)
  }
  await vi.advanceTimersByTimeAsync(12_000)
  // 18 seconds have passed since the fifth comment and nothing was added; the next 6 end the rest,
  // and the first two come again, making 7.
  expect(shown()).toBe(5)
  await vi.advanceTimersByTimeAsync(6000)
  await phone.until(() => shown() === 7)
  void phone.page().$pages.open('/pages/poster/poster')
  // Leaving the page clears the comments, so none pile up behind another page.
  await phone.until(() => shown() === 0)
})
