/*
 * Checks the ranking page against the link that opens it: which board is asked for, with which
 * dates, and what is drawn from the answer. Some tests read the boards of the simulated servers,
 * others plant a ranking made with `entry`, whose names can be recognised on the page. `podium`
 * reads the stage back as text.
 */
import { describe, expect, test, vi } from 'vitest'
import { readDate } from '@/domain/dates'
import { linkTo } from '@/kit/query'
import { visit } from '../../../../tests/visit'

const page = '/plugins/blind_box/top/top'
const range = '2026-01-01,2099-01-31'
/**
 * Places 1 and 2 get 99 and 98; place 3 has no total, which `figure` reads as 0.
 */
const entry = (ranking: number, nickname: string) => ({
  ranking,
  nickname,
  avatar: `/img/avatar/${nickname}.png`,
  total_num: ranking === 3 ? undefined : 100 - ranking,
  awards: [{ title: '限定大娃', num: 2, pic: '/img/figure/1.png' }],
})
/**
 * Names in the order they stand on the page. A place without a person gives an empty text, while a
 * page without a stage gives an empty list.
 */
const podium = (phone: Awaited<ReturnType<typeof visit>>) =>
  [...phone.element.querySelectorAll('.ranking-podium li')].map((place) => place.querySelector('b')?.textContent ?? '')

test('a board ranks people by what they drew, and changes with the period', async () => {
  // Nobody has drawn yet when a day begins.
  vi.useFakeTimers({ now: readDate('2026-10-15 12:00'), toFake: ['Date'] })
  const phone = await visit(linkTo(page, { tt: 1, name: '推币达人榜' }), { as: 'collector' })
  await phone.sees('推币达人榜')
  await phone.until(() => phone.element.querySelector('.ranking-line'))
  // The person's own line is left out, since it stands outside the order of the board.
  const pushed = [...phone.element.querySelectorAll('.ranking-line:not(.top__me) strong')].map((figure) =>
    Number(figure.textContent?.match(/推了(\d+)发/)?.[1]),
  )
  expect(pushed.length).toBeGreaterThan(3)
  expect(pushed).toEqual([...pushed].sort((one, other) => other - one))
  // Without `switchType` three periods would be offered, but a link with `tt` drops the last one.
  expect(phone.text()).not.toContain('总排行')

  // Yesterday's answer is held back while the page returns to today. Released late, with a name of
  // its own, it must not replace the board on display.
  const yesterday = phone.holds('blind_box.tt_ranking', 1)
  phone.page().change(2)
  phone.page().change(1)
  await phone.until(() => phone.element.querySelector('.ranking-line'))
  phone.behaves('blind_box.tt_ranking', { data: { list: [entry(1, '昨天的第一')], my: {}, topThree: [] } })
  yesterday()
  await phone.settles()
  expect(phone.text()).not.toContain('昨天的第一')
})

describe('what a link asks for', () => {
  // For today the first two boards send empty dates, and only the whole period fills them from the
  // link. The goods board sends its range in both.
  test.each([
    [
      { AccumulatedPlay: 1, play_time: range, play_type: '1,10' },
      'play_ranking',
      { date_start: '', date_end: '', play_type: '1,10' },
    ],
    [{ AccumulatedLosses: 1, losses_time: range }, 'loss_ranking', { date_start: '', date_end: '' }],
    [{ commodity_time: range, goods_id: 7 }, 'ranking', { date_start: '2026-01-01', date_end: '2099-01-31', type: '7' }],
  ] as const)('%o', async (query, board, data) => {
    const phone = await visit(linkTo(page, query), { as: 'collector' })
    await phone.until(() => phone.asked(`blind_box.${board}`).length === 1)
    expect(phone.asked(`blind_box.${board}`)[0]).toMatchObject({ status: '1', ...data })
    await phone.tap('总排行')
    await phone.until(() => phone.asked(`blind_box.${board}`).length === 2)
    expect(phone.asked(`blind_box.${board}`)[1]).toMatchObject({ status: '3', date_start: '2026-01-01' })
  })

  test('a link without a board asks nothing and offers the periods it names', async () => {
    const phone = await visit(linkTo(page, { switchType: 1 }))
    await phone.sees('今日')
    expect(phone.text()).not.toContain('昨日')
    expect(phone.element.querySelector('.top__empty')).not.toBeNull()
  })
})

test('the stage has its places, and prizes only in the periods they belong to', async () => {
  const phone = await visit('/pages/comments/comments', { as: 'collector' })
  const [first, second, third] = [entry(1, '第一位'), entry(2, '第二位'), entry(3, '第三位')]
  // `ranking: 0` marks the person as not on the board, and two entries in `topThree` leave the
  // third place empty.
  phone.behaves('blind_box.ranking', {
    data: { list: [first, second, third], my: { ...first, ranking: 0 }, topThree: [first, second] },
  })
  // With `awardFlag` 2 the prizes belong to the whole period alone, so today's board hides them.
  await phone.page().$pages.open(linkTo(page, { commodity_time: range, awardFlag: 2 }))
  await phone.sees('暂未上榜')
  expect(podium(phone)).toEqual(['第二位', '第一位', ''])
  expect(phone.text()).not.toContain('限定大娃')
  await phone.tap('总排行')
  await phone.sees('限定大娃 x 2')

  phone.refuses('blind_box.ranking', '活动已结束')
  await phone.tap('昨日')
  await phone.sees('活动已结束')
  // After a refusal the stage itself is gone, not just its names.
  expect(podium(phone)).toEqual([])
})
