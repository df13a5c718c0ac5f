/*
 * Visits the two offers that lead into another mini program. The general one keeps its tick in
 * storage under `modeAgain` and emits an event when it is closed; the goods offer builds a path
 * from its props. The opened program is recognised by its id and path on the screen.
 */
import { expect, test, vi } from 'vitest'
import { phone as device } from '@/kit'
import { place } from '../../../../tests/visit'
import AppJumpGoods from './app-change-mode-goods.vue'
import AppChangeMode from './app-change-mode.vue'

test('the tick is kept with every answer, and the offer stays after it was followed', async () => {
  const phone = await place(AppChangeMode, { iVisible: true })
  const stored = () => phone.page().$storage.getStorageSync('modeAgain')
  await phone.tap('今日不再提示')
  await phone.tap('立即前往')
  await phone.sees('gh_3b9e0f5d2c71 pages/index/index')
  expect(stored()).toBe(true)
  await phone.tap('返回 vexo购')
  // This second tap takes the tick back, so closing has to store false over the true from before.
  // Following the offer emitted nothing.
  await phone.tap('今日不再提示')
  await phone.tap('关闭')
  expect(stored()).toBe(false)
  expect(phone.events).toEqual([['jumpShopping', false]])
})

// Without a series the path is the home page. With one, `playId` 15 leads to the card pack and the
// 1 tried here to the lottery, both with an empty `box_id`.
test.each([
  [
    'a card pack',
    { jumpSeriesId: 25, playId: 15 },
    '/plugins/blind_box/disassemble-cards/disassemble-cards?series_id=25&box_id=',
  ],
  ['any other series', { jumpSeriesId: 25, playId: 1 }, '/plugins/blind_box/lottery/lottery-wuxian?series_id=25&box_id='],
  ['no series', {}, '/pages/index/index'],
])('the goods offer opens %s in the second mini program', async (_, props, path) => {
  const phone = await place(AppJumpGoods, { iVisible: true, ...props })
  await phone.tap('去小程序看看')
  await phone.sees(`gh_7d2c5e8a0b46 ${path}`)
})

test('a phone without WeChat says so', async () => {
  const phone = await place(AppChangeMode, { iVisible: true })
  vi.spyOn(device.sharing, 'openMiniProgram').mockRejectedValue({ errMsg: 'fail' })
  await phone.tap('立即前往')
  await phone.sees('当前环境不支持微信操作!')
  // A failed opening leaves the offer on the screen.
  await phone.sees('欢乐模式')
})
