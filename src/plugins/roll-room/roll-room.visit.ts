/*
 * Visits the list of rooms and single rooms at chosen times of one day, with a clock that goes on
 * by itself. Tests jump to the moment when a room opens or is drawn and expect the page to follow
 * without a reload. Others lose single answers, turn pages while rooms end, or come without a
 * login. Times are tied to the world's timetable: the room of 20:00, for one, is drawn at 20:10.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ApiResponse } from '@/domain/api-response'
import { MINUTE, readDate } from '@/domain/dates'
import { visit } from '../../../tests/visit'

const LIST = '/plugins/roll-room/index/index'
const ROOM = '/plugins/roll-room/activity-detail/activity-detail'

afterEach(() => void vi.useRealTimers())
/**
 * Fakes timers along with the date, yet lets both run on with real time, so countdowns work
 * without being pushed.
 */
const at = (time: string) => vi.useFakeTimers({ now: readDate(`2026-05-01 ${time}`), shouldAdvanceTime: true })

/** Rooms may open a little later than they say. */
const early = ({ data, ...answer }: ApiResponse<any>) => ({
  ...answer,
  data: { ...data, info: { ...data.info, start_time: data.info.start_time - 3 } },
})

test('a room opens by itself, takes somebody once, and shows who has won', async () => {
  at('19:49:55')
  // The servers are ten minutes ahead: 19:49:55 on the phone is 19:59:55 for them. `early` moves
  // the announced start to 19:59:57, so the countdown ends while the servers still call the room
  // 未开始.
  const phone = await visit(LIST, { as: 'collector', ahead: 10 * MINUTE, behaves: { 'roll.detail': early } })
  await phone.tap('未开始')
  await phone.tap(/20:00开始 整点快闪/)
  await phone.arrives(ROOM)
  await phone.sees(/倒计时：00:00:0\d/)
  phone.timeFlies()
  await phone.tap('未开始')
  await phone.tap('立即参与')
  await phone.tapsAgain()
  await phone.sees('参与成功，请等待开奖')
  await phone.sees('正在进行中...')
  expect(phone.asked('roll.join')).toHaveLength(1)

  // 20:00 on the phone is 20:10 for the servers, when the prizes are drawn.
  vi.setSystemTime(readDate('2026-05-01 20:00'))
  await phone.sees('中奖名单')
  const answers = phone.asked('roll.detail').length
  await phone.tap('查看名单')
  await phone.sees(/我 盲盒收藏家 (未中奖|角色钥匙扣|收藏海报)/)
  await phone.back()
  await phone.misses('未中奖')
  await phone.back()
  await phone.arrives(LIST)
  await phone.tap('我参与的')
  await phone.sees('整点快闪 2026-05-01 共3件 已结束')
  // Neither the winners nor the way back to the list may ask for the room again once it is drawn.
  expect(phone.asked('roll.detail')).toHaveLength(answers)
})

test('whoever has joined sees the draw, though the room gets lost, and hears of no loss before the winners are known', async () => {
  at('20:05:00')
  const phone = await visit(LIST, { as: 'collector' })
  await phone.tap(/20:00开始 整点快闪/)
  await phone.sees('立即参与')
  // Loses the look that follows joining, so the page has to rely on the accepted answer alone.
  phone.behaves('roll.detail', 'lost', 1)
  await phone.tap('立即参与')
  await phone.sees('正在进行中...')
  phone.behaves('roll.rewardLog', 'lost')
  vi.setSystemTime(readDate('2026-05-01 20:10'))
  await phone.tap('查看名单')
  await phone.sees('我 盲盒收藏家')
  // The winners' answer is lost for good here, and an unknown result mustn't be shown as a loss.
  await phone.misses('未中奖')
})

test('a room that ends while somebody looks through the others stands there once', async () => {
  at('19:57:00')
  const phone = await visit(LIST, { as: 'collector' })
  await phone.tap('已结束')
  await phone.sees('19:00开始 整点大奖')
  const rooms = () => [...phone.element.querySelectorAll('.room-row')].map((row) => row.textContent)
  expect(rooms()).toHaveLength(10)
  // The room of 20:00 has ended by now and pushes the others down by one, so the next page begins
  // with a row that is already shown.
  vi.setSystemTime(readDate('2026-05-01 20:11'))
  await phone.scrollDown()
  await phone.until(() => rooms().length > 10)
  expect(new Set(rooms()).size).toBe(rooms().length)
})

test('a code word is sent as typed, a coupon for everybody is taken', async () => {
  at('12:05:00')
  const phone = await visit(LIST, { as: 'collector' })
  await phone.sees('福利时刻口令：欧气满满')
  await phone.tap(/12:00开始 口令福利/)
  await phone.tap('确定')
  await phone.sees('请输入口令')
  await phone.type('输入口令后参与', '欧气满满')
  await phone.tap('确定')
  await phone.sees('已参与')
  // The empty first try reaches the servers and is refused there; the second carries the word
  // unchanged.
  expect(phone.asked('roll.join').map(({ code_word }) => code_word)).toEqual(['', '欧气满满'])
  await phone.back()
  await phone.tap(/12:00开始 见者有份/)
  await phone.tap('立即领取')
  await phone.sees('已领取')
})

test('each hour has its own prizes, and strangers log in before they enter a room', async () => {
  at('12:05:00')
  const phone = await visit(LIST)
  await phone.sees('整点快闪')
  // Undefined while the button isn't there, so waiting for it also waits for the prizes to appear.
  const isFirst = () => phone.element.querySelector<HTMLButtonElement>('[aria-label=上一个奖品]')?.disabled
  await phone.until(isFirst)
  // Moves away from the first prize before each change of hour; otherwise the return to it would
  // prove nothing.
  for (const slot of [/^12:00 进行中/, /^15:00/]) {
    await phone.tap('下一个奖品')
    await phone.until(() => !isFirst())
    await phone.tap(slot)
    await phone.until(isFirst)
  }
  vi.setSystemTime(readDate('2026-05-01 13:00:02'))
  await phone.sees('12:00 已结束')
  await phone.settles()
  // An hour that ends must not take the choice away from the one somebody picked.
  expect(phone.element.querySelector('.slot-strip [aria-selected=true]')?.textContent).toContain('15:00')
  await phone.tapOn('.prize-box__title')
  await phone.settles()
  // The stack holds paths without their leading slash.
  expect([phone.stack().includes(ROOM.slice(1)), phone.asked('roll.detail')]).toEqual([false, []])
})

test('a stranger who comes by a link is asked to log in before they take part', async () => {
  at('12:05:00')
  // This visit is there to learn the id of a room, which the stranger then opens directly by its
  // address.
  const friend = await visit(LIST, { as: 'collector' })
  await friend.tap(/12:00开始 见者有份/)
  await friend.arrives(ROOM)
  const phone = await visit(`${ROOM}?id=${friend.page().room.state.id}`)
  await phone.tap('立即领取')
  await phone.sees('立即登录')
  expect(phone.asked('roll.join')).toEqual([])
})

test('a room that is gone says so and leads back', async () => {
  const phone = await visit(LIST, { as: 'collector' })
  // Opened from the list, so that closing the message has a page to lead back to.
  void phone.page().$pages.open(ROOM, { id: 5 })
  await phone.sees('活动不存在')
  await phone.tap('确定')
  await phone.arrives(LIST)
})
