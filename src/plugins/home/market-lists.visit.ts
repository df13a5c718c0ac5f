/*
 * Checks the lists of the market: the flash-sale area, the shelves of a brand and the full list
 * behind a shelf. The tests look at how rows grow, which answer wins when the category changes
 * quickly, and which order is asked for.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../tests/visit'

test('the flash-sale area shows one category at a time, and leads to its goods', async () => {
  const phone = await visit('/plugins/home/flash-sale/flash-sale')
  await phone.sees('￥')
  // The answer for the third category is held until the fourth is on the page. Coming late, it
  // must not replace or mix with the newer rows.
  const release = phone.holds('vexo_shopping_market.oneList', 1)
  const [, , third, fourth] = phone.page().cateList
  phone.page().choose(third.id)
  phone.page().choose(fourth.id)
  await phone.sees('闪卡补充包')
  release()
  await phone.scrollDown()
  // Twenty rows are reached only after scrolling, so the check of the names covers the added rows
  // too.
  await phone.until(() => phone.page().finder.list.rows.length === 20)
  expect(phone.page().finder.list.rows.every(({ name }: { name: string }) => name.includes('闪卡'))).toBe(true)
  await phone.tap(/闪卡补充包/)
  await phone.arrives('/plugins/home/home-goods-detail/home-goods-detail')
})

test('a brand has shelves that grow by themselves, and each leads to all of its goods', async () => {
  const phone = await visit('/plugins/home/home-second-page/home-second-page?ipId=103&firstId=1')
  await phone.sees('人气热卖')
  const [first, second] = phone.element.querySelectorAll('.shelf-strip__row')
  expect(first.children).toHaveLength(4)
  // The strip starts with 4 and grows to 8 and then 11, its last portion being only 3. The second
  // shelf stays at 4, so each grows on its own.
  for (const count of [8, 11]) {
    first.scrollTo({ left: first.scrollWidth })
    await phone.until(() => first.children.length === count)
  }
  expect(second.children).toHaveLength(4)

  await phone.tap('查看更多')
  await phone.arrives('/plugins/home/home-second-more/home-second-more')
  await phone.sees('人气热卖')
  // The second tap on the price turns its order round and is asked for as '2'; the general order
  // is '0'.
  await phone.tap('价格')
  await phone.tap('价格')
  await phone.until(() => phone.asked('vexo_shopping_market.cateGoodsList').at(-1)?.price === '2')
  await phone.tap('综合')
  await phone.until(() => phone.asked('vexo_shopping_market.cateGoodsList').at(-1)?.price === '0')
})

test('a brand of another category leaves the first tab marked', async () => {
  const phone = await visit('/plugins/home/home-second-page/home-second-page?ipId=103&firstId=3')
  await phone.sees('人气热卖')
  // Brand 103 is opened under category 3 here, not 1 as above, so no tab fits and the first is
  // marked.
  const { current, ipList } = phone.page().brands
  expect(current).toBe(ipList[0].id)
})
