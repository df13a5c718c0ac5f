import { expect, test } from 'vitest'
import { localDate } from '@/domain/dates'
import { visit } from '../../tests/visit'

const TAP = 80

test('a finger that rests on a series asks for its box ahead; one that scrolls asks for nothing, and only a tap is a visit', async () => {
  const storage = { popup_ad_shown: { day: localDate(Date.now()), times: 9 } }
  const phone = await visit('/pages/index/index', { as: 'collector', storage })
  await phone.sees('云朵兔 云端下午茶')
  const card = [...phone.element.querySelectorAll('.ip-card')].find((one) => one.textContent?.includes('云朵兔 云端下午茶'))!
  const feel = (event: string) => card.dispatchEvent(new PointerEvent(event, { bubbles: true }))
  const pause = () => new Promise((resolve) => setTimeout(resolve, TAP))
  const visits = () => phone.world.lottery.visits.all({}).length
  const before = visits()

  feel('pointerdown')
  feel('pointercancel')
  await pause()
  expect(phone.asked('blind_box.boxes')).toHaveLength(0)

  feel('pointerdown')
  await phone.until(() => phone.asked('blind_box.boxes').length === 1)
  feel('pointerup')
  expect(visits()).toBe(before)

  await phone.tap('云朵兔 云端下午茶')
  await phone.sees('剩余')
  await phone.until(() => visits() === before + 1)
  expect(phone.asked('blind_box.boxes')).toHaveLength(2)
})
