/*
 * The list of saved boxes is driven here by taps, scrolling and made-up touches, against a world
 * in which the collector has saved boxes 1 to count in that order. Box 1 is therefore the oldest
 * and the highest number the newest, which the expected positions rely on. The tests look at the
 * lines on the screen and at the requests behind them.
 */
import { expect, test } from 'vitest'
import { visit, type Visit } from '../../../../tests/visit'

const FAVOURITES = '/plugins/blind_box/collect/collect_content'

/** A collector who has saved the first boxes of a series, so many of them. */
const collector = (count: number, series = 1) =>
  visit(FAVOURITES, {
    as: 'collector',
    world: ({ accounts, lottery }) => {
      for (let box = 1; box <= count; box++) lottery.favourites.add(accounts.all[0], lottery.boxes.boxOf(series, box))
    },
  })

const lines = ({ element }: Visit) => [...element.querySelectorAll('.favourite-line__card')]

/** Drags a finger over a line, from and to these places of the screen. */
function swipe(phone: Visit, line: number, from: number, to: number) {
  // The line is looked up anew for each swipe, as the list may have been drawn again since the
  // last one.
  const target = lines(phone)[line]
  const event = (type: string, clientX: number) => {
    const touch = new Touch({ identifier: 1, target, clientX, clientY: 300 })
    target.dispatchEvent(new TouchEvent(type, { touches: [touch], bubbles: true }))
  }
  event('touchstart', from)
  event('touchmove', to)
}

/**
 * Gives the index of the first open line, or -1 when all are closed.
 */
const opened = ({ element }: Visit) =>
  [...element.querySelectorAll('.favourite-line')].findIndex((line) => line.classList.contains('swipe-line--open'))

test('favourites come page by page, newest or oldest first, and by what is on sale', async () => {
  const phone = await collector(12)
  await phone.until(() => lines(phone).length === 10)
  await phone.scrollDown()
  await phone.sees('暂无更多数据～')
  expect(lines(phone)).toHaveLength(12)
  await phone.tap('收藏时间')
  // 第12箱 doesn't contain 第1箱, so this match really means the oldest box.
  await phone.until(() => lines(phone)[0]?.textContent?.includes('第1箱'))
  await phone.tap('售罄')
  await phone.until(() => lines(phone).every((line) => line.textContent?.includes('剩余0张')))
  // Page, status and sort of each request: scrolling asks for page 2, while a new order or filter
  // starts again at page 1.
  expect(phone.asked('blind_box.collect_box_list').map(({ page, status, sort }) => [page, status, sort].join())).toEqual([
    '1,0,1',
    '2,0,1',
    '1,0,2',
    '1,3,2',
  ])
})

// The columns are the start, the end and the line expected open. 50 pixels to the left open a line
// and 40 don't; a start at 190 fails even with 90 pixels.
test.each([
  ['far enough', 350, 300, 1],
  ['too short', 350, 310, -1],
  ['from the left part of the screen', 190, 100, -1],
  ['to the right', 250, 350, -1],
])('a swipe %s', async (_, from, to, line) => {
  const phone = await collector(3)
  await phone.until(() => lines(phone).length === 3)
  swipe(phone, 1, from, to)
  await phone.until(() => opened(phone) === line)
  // One pixel on another line is too short to open it, yet touching there closes the line that was
  // open.
  swipe(phone, 0, 300, 299)
  await phone.until(() => opened(phone) === -1)
})

test('a favourite is removed after a question, and none is missed on the next page', async () => {
  const phone = await collector(12)
  await phone.until(() => lines(phone).length === 10)
  phone.refuses('blind_box.collect_box_no', '请稍后再试')
  swipe(phone, 0, 350, 200)
  await phone.tap('取消收藏')
  await phone.tap('确定')
  await phone.sees('请稍后再试')
  expect(lines(phone)).toHaveLength(10)

  phone.recovers('blind_box.collect_box_no')
  // No new swipe is needed, since the refused removal has left the line as it was.
  await phone.tap('取消收藏')
  await phone.tap('确定')
  // Page one held boxes 12 to 3. Without 12 it holds 11 to 2, so box 2 has to move up; asking for
  // page 2 alone would skip it. Box 1 then makes eleven.
  await phone.until(() => lines(phone).at(-1)?.textContent?.includes('第2箱'))
  expect(lines(phone)).toHaveLength(10)
  await phone.scrollDown()
  await phone.until(() => lines(phone).length === 11)
})

test('a tap opens the draw page of the box, and the way back leads to the same place of the list', async () => {
  const phone = await collector(12)
  await phone.until(() => lines(phone).length === 10)
  await phone.scrollDown()
  // Box 2 is on the second page, so coming back to twelve lines shows that both pages were kept.
  await phone.tap(/第2箱/)
  await phone.arrives('/plugins/blind_box/lottery/lottery')
  expect(phone.asked('blind_box.boxes')[0]).toMatchObject({ series_id: '1', box_id: '2' })
  await phone.back()
  await phone.arrives(FAVOURITES)
  expect(lines(phone)).toHaveLength(12)
})
