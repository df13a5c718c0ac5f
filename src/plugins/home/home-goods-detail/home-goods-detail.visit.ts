/*
 * Opens the detail page of one goods as the market and the calendar do, and checks what each
 * shows. It also covers a list that answers late and a goods that no longer exists.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const PAGE = '/plugins/home/home-goods-detail/home-goods-detail'
const TEA_PARTY = 10_001

test('a goods of the market leads to where it can be had', async () => {
  const phone = await visit(`${PAGE}?id=${TEA_PARTY}`)
  const { name } = phone.world.goods.market.byId(TEA_PARTY)!
  await phone.sees(name)
  // The maker appears only with `fromType=calendar`, as the next test shows.
  expect(phone.text()).not.toContain('厂商')

  // Whoever changes the tab quickly sees the list of the last one.
  const release = phone.holds('newHome.goodsInfoV2', 1)
  await phone.tap('购买渠道')
  await phone.tap('抽赏')
  await phone.sees('/张')
  release()
  await phone.tap('商品详情')
  await phone.tap('购买渠道')
  await phone.sees('48小时内发货')
  expect(phone.text()).not.toContain('/张')
  // Going back to the purchase tab asks for type 1 anew. The late first answer must not leave its
  // rows under another tab.
  expect(phone.asked('newHome.goodsInfoV2').map(({ type }) => type)).toEqual(['1', '2', '1'])
})

test('a goods of the calendar tells of its maker', async () => {
  const phone = await visit(`${PAGE}?id=${TEA_PARTY}&fromType=calendar`)
  const { brand } = phone.world.goods.market.byId(TEA_PARTY)!
  await phone.sees(new RegExp(`厂商 ${brand} 发售日期 .*官方价格 [\\d.]+元`))
  await phone.tap('购买渠道')
  await phone.until(() => phone.asked('newHome.goodsSeries').length)
})

// One answer refuses by its code; the other succeeds but carries null. Both must end in the same
// message.
test.each([
  ['refused', { code: 1, msg: '没有这个商品' }],
  ['empty', { code: 0, data: null }],
])('a goods that is gone says so and leads back: %s', async (_, answer) => {
  // The visit starts at home, so that there is a page beneath to return to.
  const phone = await visit('/pages/home/index', { behaves: { 'vexo_shopping_market.detail': answer } })
  await phone.page().$pages.open(PAGE, { id: 1 })
  await phone.sees('该商品已删除或已下架')
  await phone.tap('确定')
  await phone.arrives('/pages/home/index')
})
