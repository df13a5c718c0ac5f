/*
 * Tests the way from a series on the home page to its draw page, with the box's answer early, held
 * back or late. The first follows the finger and counts questions and visits; the others hold the
 * box back and look at what the draw page shows and opens until it comes.
 */
import { expect, test } from 'vitest'
import { localDate } from '@/domain/dates'
import type { World } from '../../service/world'
import { visit } from '../../tests/visit'

const TAP = 80
/** No advert and no tips stand in the way. */
const storage = { popup_ad_shown: { day: localDate(Date.now()), times: 9 }, newcomer_tips: false }

test('a finger that rests on a series asks for its box ahead; one that scrolls asks for nothing, and only a tap is a visit', async () => {
  const phone = await visit('/pages/index/index', { as: 'collector', storage })
  await phone.sees('云朵兔 云端下午茶')
  const card = [...phone.element.querySelectorAll('.ip-card')].find((one) => one.textContent?.includes('云朵兔 云端下午茶'))!
  // Bubbles, so that a listener on an element above the card hears it too.
  const feel = (event: string) => card.dispatchEvent(new PointerEvent(event, { bubbles: true }))
  const pause = () => new Promise((resolve) => setTimeout(resolve, TAP))
  const visits = () => phone.world.lottery.visits.all({}).length
  const before = visits()

  feel('pointerdown')
  feel('pointercancel')
  // Gives a question that should not come 80 ms to show itself; looking at once would prove
  // little.
  await pause()
  expect(phone.asked('blind_box.boxes')).toHaveLength(0)

  feel('pointerdown')
  await phone.until(() => phone.asked('blind_box.boxes').length === 1)
  feel('pointerup')
  // The box has been asked for, yet resting a finger must not count as a visit.
  expect(visits()).toBe(before)

  await phone.tap('云朵兔 云端下午茶')
  await phone.sees('剩余')
  await phone.until(() => visits() === before + 1)
  expect(phone.asked('blind_box.boxes')).toHaveLength(2)
})

test('a draw page begins with what its list has shown and says that more comes, and a tool that is tapped before that opens with it', async () => {
  const detail = '/img/series/2.png'
  const world = ({ lottery }: World) => void (lottery.boxes.seriesOf(1).pictures.detail = detail)
  const phone = await visit('/pages/index/index', { as: 'collector', storage, world })
  await phone.sees('云朵兔 云端下午茶')
  const release = phone.holds('blind_box.boxes')
  await phone.tap('云朵兔 云端下午茶')
  await phone.arrives('/plugins/blind_box/lottery/lottery')
  await phone.sees('云朵兔 云端下午茶')
  // The picture that it keeps.
  await phone.until(() => phone.element.querySelector(`.draw-cover__picture img[src*="${detail}"]`))
  await phone.sees('加载中')
  // Tapped while the box is held: nothing opens yet, and after the release the rules come up
  // without a second tap.
  await phone.tap('规则')
  await phone.misses('本箱规则')
  release()
  await phone.sees('本箱规则')
  expect(phone.asked('blind_box.collect_status').every(({ box_id }) => box_id)).toBe(true)
})

test('the way round for newcomers waits until they are through with what they have opened before the box was there', async () => {
  // Turns the newcomers' tips back on, which the shared storage keeps off.
  const phone = await visit('/pages/index/index', { as: 'collector', storage: { ...storage, newcomer_tips: true } })
  await phone.sees('云朵兔 云端下午茶')
  const release = phone.holds('blind_box.boxes')
  await phone.tap('云朵兔 云端下午茶')
  await phone.arrives('/plugins/blind_box/lottery/lottery')
  await phone.tap('规则')
  release()
  await phone.sees('本箱规则')
  await phone.sees('全收')
  // The box is there by now, so it is the open rules that hold the tips back; closing them lets
  // the tips come.
  await phone.misses('跳过教程')
  await phone.tap('关闭')
  await phone.sees('跳过教程')
})
