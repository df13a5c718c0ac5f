/*
 * Visits the merchant's comments and compares what the desk does with what buyers can read of the
 * same goods. The second test checks that the list keeps its place after an answer far down.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

test('buyers read what the merchant answers, and nothing that is hidden', async () => {
  const phone = await visit('/pages/app_admin/comment/comment', { as: 'owner' })
  const { comments, goods } = phone.world
  await phone.tap('待回复')
  // This and `readers` are functions, so that each call sees the world as it is by then.
  const waiting = () => comments.all(goods.mall.goods).filter(({ reply }) => !reply)
  const [first] = waiting()
  const readers = () => comments.ofGoods(first.goodsId).find(({ id }) => id === first.id)
  await phone.tap(/^回复$/)
  await phone.type('请输入回复内容', '谢谢您的喜欢')
  await phone.tap('保存')
  await phone.arrives('/pages/app_admin/comment/comment')
  await phone.until(() => readers()?.reply === '谢谢您的喜欢')

  await phone.tap('全部')
  await phone.sees('谢谢您的喜欢')
  await phone.tap('详情')
  await phone.tapOn('[role=switch]')
  await phone.tap('保存')
  await phone.sees('已隐藏，买家看不到')
  expect(readers()).toBeUndefined()
})

test('whoever has answered a comment far down goes on from there', async () => {
  const phone = await visit('/pages/app_admin/comment/comment', { as: 'owner' })
  const { list } = phone.page()
  await phone.until(() => list.rows.length)
  await phone.scrollDown()
  // More than ten rows show that scrolling has loaded a further part.
  await phone.until(() => list.rows.length > 10)
  await phone.scrollDown()
  const scroller = phone.element.querySelector('.page__scroller')!
  const place = scroller.scrollTop
  // Guards the last check, which would mean little near the top.
  expect(place).toBeGreaterThan(500)
  // The last button, so that the answered comment lies far down.
  await phone.tapOn('.desk-list footer button', -1)
  await phone.type('请输入回复内容', '谢谢您的喜欢')
  await phone.tap('保存')
  await phone.arrives('/pages/app_admin/comment/comment')
  await phone.settles()
  expect(scroller.scrollTop).toBeGreaterThan(place / 2)
})
