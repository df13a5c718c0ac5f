/*
 * Checks that each poster layout keeps a long price in one text part.
 */
import { expect, test } from 'vitest'
import { defaultPosterForm, posterParts } from './poster'

test.each([1, 2, 3, 4])('a long price is read whole, layout %i', (style) => {
  const info = { name: '海盐企鹅 桌面摆件', remark: '', pic_list: [], nickname: undefined, avatar: undefined, link: '' }
  // About 10.84 signs wide: layout 1 shrinks it from 52 to 35 to fit 380.
  const price = '129700积分+￥1073.90'
  const parts = posterParts({ ...info, price }, { ...defaultPosterForm, style })
  expect(parts).toContainEqual(expect.objectContaining({ kind: 'text', text: price }))
})
