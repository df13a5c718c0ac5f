import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'

const DAY = 24 * 3_600_000
const CLASSIC = 1

test('what is announced happens: series open, and boxes arrive', async () => {
  const { ask, time } = openShop()
  const status = async (id: number) => (await ask('blind_box.boxes', { series_id: id })).series_data.status
  const boxes = async () => (await ask('blind_box.boxes', { series_id: CLASSIC })).boxNum
  const coming = async (type: number): Promise<any[]> => (await ask('question.extraFore', { type, page: 1 })).data
  const all = [...(await coming(1)), ...(await coming(2))].filter(({ series_id }) => series_id === CLASSIC)
  const expected = all.reduce((sum, { box_num }) => sum + box_num, 0)
  const [opening] = await coming(0)
  const before = await boxes()
  expect(await status(opening.series_id)).toBe(4)
  time.now += DAY
  expect(await boxes()).toBe(before + expected)
  time.now += 2 * DAY
  expect(await status(opening.series_id)).toBe(1)
})
