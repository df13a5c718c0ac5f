/*
 * Drives the goods list by its link, by scrolling and by changing the order, and compares the
 * requests that were sent with the rows that are shown. One test reads the page's `finder.list`
 * directly, to tell the rows of one order from those of another. The last test is about layout and
 * measures where the buttons beside the title end.
 */
import { expect, test } from 'vitest'
import { visit, type Visit } from '../../../tests/visit'

const PAGE = '/pages/goods/list'
/**
 * Cuts off the first character and reads the rest as a number, so ¥12.50 gives 12.5.
 */
const prices = ({ element }: Visit) =>
  [...element.querySelectorAll('.goods-tile strong')].map(({ textContent }) => Number(textContent?.slice(1)))

test('a list keeps to its link, page by page, and a new order starts it anew', async () => {
  const phone = await visit(`${PAGE}?cat_id=2&min_price=0&max_price=abc&sign=x`)
  await phone.sees('手办')
  // `max_price=abc` is sent as an empty string, while the 0 of `min_price` survives. A plain truth
  // test on the number would lose it.
  expect(phone.asked('default.goods_list')).toMatchObject([
    { cat_id: '2', min_price: '0', max_price: '', sign: 'x', coupon_id: '0', page: '1' },
  ])
  await phone.scrollDown()
  await phone.until(() => phone.asked('default.goods_list').length === 2)
  await phone.tap('价格')
  await phone.until(() => prices(phone).length > 2)
  const shown = prices(phone)
  // `sort` works in place, so it gets a copy; sorting `shown` itself would make the comparison
  // hold for any order.
  expect(shown).toEqual([...shown].sort((one, other) => one - other))
  expect(phone.asked('default.goods_list').at(-1)).toMatchObject({ page: '1', sort: '3', cat_id: '2' })
})

test('an answer to an earlier order never mixes with the present one', async () => {
  const phone = await visit(PAGE)
  await phone.sees('午后茶会')
  const release = phone.holds('default.goods_list', 1)
  await phone.tap('销量')
  await phone.tap('新品')
  await phone.until(() => phone.page().finder.list.ready)
  const newest = phone.page().finder.list.rows
  // The answer for 销量 comes only now, when the rows of 新品 are already there.
  release()
  await phone.scrollDown()
  await phone.until(() => phone.page().finder.list.rows.length === 20)
  expect(phone.page().finder.list.rows.slice(0, 10)).toEqual(newest)
  // The held order '4' has one request and no second page: scrolling went on with '2', the order
  // that was chosen last.
  expect(phone.asked('default.goods_list').map(({ sort, page }) => [sort, page])).toEqual([
    ['1', '1'],
    ['4', '1'],
    ['2', '1'],
    ['2', '2'],
  ])
})

test('a refusal is told, and the list can be asked for again', async () => {
  const phone = await visit(PAGE, { behaves: { 'default.goods_list': { code: 1, msg: '活动已下线' } } })
  await phone.sees('活动已下线')
  await phone.tap('确定')
  phone.recovers('default.goods_list')
  await phone.tap('加载失败')
  await phone.sees('午后茶会')
})

test('what nobody sells in this price is said, not shown as a failure', async () => {
  const phone = await visit(`${PAGE}?min_price=99999`)
  await phone.sees('暂无商品')
})

test.each([
  ['the cart', PAGE, '购物车', '.goods-tile'],
  ['the quick links', '/pages/goods/goods?id=5001', '快捷导航', '.bd-info'],
])('%s stay beside the title, clear of what is read and tapped', async (_, page, label, content) => {
  const phone = await visit(page, { as: 'collector' })
  const find = (selector: string) => phone.element.querySelector(selector)
  await phone.until(() => find(content) && find(`button[aria-label=${label}]`))
  // The top of the page frame is the limit. A button that reached below it would cover the
  // content.
  const edge = find('.page__frame')!.getBoundingClientRect().top
  expect(find(`button[aria-label=${label}]`)!.getBoundingClientRect().bottom).toBeLessThanOrEqual(edge)
})
