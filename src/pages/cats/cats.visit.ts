/*
 * Checks that the category page leads to goods in each of its layouts and recovers from failed
 * requests. layout() writes the wanted layout into the settings of the world before the visit, and
 * the tests then tap their way from a category to a list or a single item.
 */
import { expect, test } from 'vitest'
import type { World } from '../../../service/world'
import { visit } from '../../../tests/visit'

const PAGE = '/pages/cats/cats'
const layout = (cat_style: unknown) => ({ world: (world: World) => void (world.settings.cat_style = { cat_style }) })

test('a category and its smaller ones show their own goods, which can be bought right there', async () => {
  const phone = await visit(PAGE, { as: 'collector' })
  await phone.tap('展示收纳')
  await phone.sees('迷你展示柜')
  await phone.tap('帆布袋')
  await phone.sees('加厚帆布袋')
  await phone.misses('迷你展示柜')
  await phone.tap('选择规格')
  await phone.sees('加入购物车')
})

test.each([
  ['1', '潮玩手办', 'pages/goods/list'],
  ['2', '桌面摆件', 'pages/goods/list'],
  ['3', '潮玩手办', 'pages/goods/list'],
  ['4', '桌面摆件', 'pages/goods/list'],
  ['5', '星空旅行盲盒挂件', 'pages/goods/goods'],
  ['6', '桌面摆件', 'pages/goods/list'],
  ['7', '桌面摆件', 'pages/goods/list'],
  ['8', '星空旅行盲盒挂件', 'pages/goods/goods'],
  ['9', '星空旅行盲盒挂件', 'pages/goods/goods'],
  ['11', '星空旅行盲盒挂件', 'pages/goods/goods'],
])('layout %s leads to goods', async (code, way, page) => {
  const phone = await visit(PAGE, layout(code))
  await phone.sees('潮玩手办')
  // These layouts show the smaller category only after the larger one has been opened; the others
  // offer their target at once.
  if (['2', '4', '6', '7'].includes(code)) await phone.tap('潮玩手办')
  await phone.tap(new RegExp(way))
  await phone.arrives(page)
})

test('a layout without smaller categories shows the goods of all of them', async () => {
  const phone = await visit(PAGE, layout('8'))
  await phone.tap('展示收纳')
  // Goods of two smaller categories stand in one list here, whereas the first test has to choose
  // between them.
  await phone.sees(/迷你展示柜.*加厚帆布袋/)
})

test('without a known layout only the search is there', async () => {
  // The number 5 is not the string '5' from the table above: the layout is matched by type too, so
  // this one counts as unknown.
  const phone = await visit(PAGE, layout(5))
  await phone.sees('搜索')
  expect(phone.text()).not.toContain('潮玩手办')
})

test.each([
  ['categories', 'index.config', '潮玩手办'],
  ['their goods', 'default.goods_list', '星空旅行盲盒挂件'],
] as const)('%s that did not come can be asked for again', async (_, endpoint, words) => {
  const phone = await visit(PAGE, { behaves: { [endpoint]: 'unreachable' } })
  await phone.sees('加载失败')
  // The endpoint has to work again before the tap, because the message itself is the button that
  // asks anew.
  phone.recovers(endpoint)
  await phone.tap('加载失败')
  await phone.sees(words)
  await phone.misses('加载失败')
})
