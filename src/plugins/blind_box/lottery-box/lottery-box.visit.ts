/*
 * The box picker is opened from another page, which hands over a function to receive the choice.
 * The person narrows the boxes by range, order and tier, and a tap on a box passes its number back
 * and returns. A second test empties a series of its boxes.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

test('a box is found by range, tier and number, and handed to the draw page', async () => {
  const phone = await visit('/plugins/transferInfo/index', { as: 'collector' })
  const handed: unknown[] = []
  const opener = { acceptDataFromOpenedPage: (choice: unknown) => handed.push(choice) }
  void phone.page().$pages.open('/plugins/blind_box/lottery-box/lottery-box', { series_id: 2 }, opener)
  await phone.sees('201～')
  await phone.sees('201箱')
  await phone.tap('1～100箱')
  await phone.sees('3箱 剩')
  await phone.tap('箱号')
  await phone.sees('1箱 剩 0 张')
  const asked = () => phone.asked('blind_box.boxes_range_data').at(-1)
  const arrive = phone.holds('blind_box.boxes_range_data')
  await phone.tap('SP赏')
  // Boxes of the former filter must vanish as soon as a new one is asked for, not only when the
  // answer arrives.
  await phone.misses('1箱 剩 0 张')
  await phone.sees('加载中')
  arrive()
  await phone.settles()
  await phone.misses('1箱 剩 0 张')
  expect(asked()).toMatchObject({ start: 1, end: 100, level: 'SP', levelSort: -1, box_id_sort: 1, skip: 0 })
  // One answer is empty, whatever the world holds, to bring up the message for a tier that has run
  // out.
  phone.behaves('blind_box.boxes_range_data', { box: [] }, 1)
  await phone.tap('A赏')
  await phone.sees('1～100 箱内已无 A赏')
  // A second tap on the same tier takes the filter off, and box 1 is back.
  await phone.tap('A赏')
  await phone.tap('1箱 剩 0 张')
  await phone.arrives('plugins/transferInfo/index')
  // Even a box with 0 left can be chosen.
  expect(handed).toEqual([{ order: 1 }])
})

test('a series without boxes says so', async () => {
  const phone = await visit('/plugins/blind_box/lottery/lottery?series_id=1', {
    as: 'collector',
    world({ lottery: { boxes, pools } }) {
      const series = boxes.seriesOf(1)
      pools.remove(boxes.numbers(series).map((id) => boxes.boxOf(1, id)))
    },
  })
  await phone.tap('换箱')
  await phone.sees('该系列暂时没有箱子')
})
