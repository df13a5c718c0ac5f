/*
 * Checks the way from the list of shops to the page of one, and that this page stays quiet when
 * its link names none.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../tests/visit'

test('a shop of the list shows itself, its number and its way', async () => {
  const phone = await visit('/pages/store/store')
  await phone.tap(/静安店/)
  await phone.arrives('/pages/store/detail')
  await phone.sees('营业时间：11:00-21:30')
  // The score is drawn as pictures, so five of them stand for it; without a shop there are none.
  expect(phone.element.querySelectorAll('.store-detail__score img')).toHaveLength(5)
  await phone.tap('导航')
  await phone.sees('南京西路1515号')
})

test('without a shop nothing is asked, and its fields stay empty', async () => {
  const phone = await visit('/pages/store/detail')
  for (const label of ['评分：', '营业时间：', '电话：', '地址：', '店铺介绍']) await phone.sees(label)
  expect(phone.asked('store.detail')).toEqual([])
  expect(phone.element.querySelectorAll('.store-detail__score img')).toHaveLength(0)
})
