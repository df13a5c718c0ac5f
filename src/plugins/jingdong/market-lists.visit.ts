/*
 * Walks through the market's lists: goods by category and brand, searches with their history, and
 * the collection. Each test opens a page of its own, acts as a person would, and then looks at the
 * text, the route or the requests that were made. Where answers could overtake each other, a test
 * holds one back or waits for the request it caused before it goes on.
 */
import { expect, test } from 'vitest'
import { visit, type Visit } from '../../../tests/visit'

const SEARCH = '/plugins/jingdong/vexo_shopping_search/vexo_shopping_search'
const HISTORY = '/plugins/jingdong/searchHistory/searchHistory'
const GOODS = '/plugins/jingdong/vexo-shopping-goods-detail/vexo-shopping-goods-detail'

/**
 * Each request becomes one short string of sort, is_new and page. What was not sent joins as
 * nothing, so a first page in the order 0 without is_new reads '0,,1'.
 */
const orders = ({ asked }: Visit) =>
  asked('vexo_shopping_market.goods').map(({ sort, is_new, page }) => [sort, is_new, page].join())

test('the market shows its brands and goods by category, and only the first has a front', async () => {
  const phone = await visit('/plugins/jingdong/vexo_shopping_market/vexo_shopping_market', { as: 'collector' })
  await phone.sees('新品一览')
  await phone.tap('收藏卡牌')
  await phone.misses('新品一览')
  await phone.sees('闪卡补充包')
  await phone.tap('云朵兔')
  await phone.arrives('/plugins/jingdong/vexo_shopping_market_second/vexo_shopping_market_second')
  await phone.tap('查看更多')
  await phone.arrives(GOODS)
})

test('whoever chooses another brand while the first one is slow waits for theirs alone', async () => {
  // The function that lets the held answer go is not kept, so the first brand's goods stay out for
  // the whole test. The loading layer must vanish without them.
  const phone = await visit('/plugins/jingdong/vexo_shopping_market_second/vexo_shopping_market_second?ipId=100&firstId=1')
  phone.holds('vexo_shopping_market.cateGoods', 1)
  await phone.sees('铁皮先锋')
  // The mask goes by itself after a while.
  phone.page().brands.choose(phone.page().brands.ipList.at(-1).id)
  await phone.sees('人气热卖')
  expect(phone.element.querySelector('.layer--loading')).toBeNull()
})

test('a search goes by its tabs, and its search field leads back to the past searches, which can be cleared', async () => {
  const phone = await visit(`${HISTORY}?mode=vexo`, { as: 'collector' })
  // The text has characters with a meaning of their own in a URL; it must come through the search
  // and back to the history unchanged.
  await phone.type('点击搜索商品', '50% & #1')
  await phone.tap('搜索')
  await phone.arrives(SEARCH)
  await phone.sees('半糖50% & #1奶茶铺联名')
  for (const tab of ['价格', '价格', '销量', '新品']) {
    const before = orders(phone).length
    await phone.tap(tab)
    // The next tap has to wait for this tab's request and for its loading text to go, or the
    // requests could not be told apart by their order.
    await phone.until(() => orders(phone).length > before && phone.page().$refs)
    await phone.until(() => !phone.element.querySelector('.app-load-text'))
  }
  // The first is the search itself. Price gives 3 and, tapped again, 4; sales gives 1; new goods
  // go back to 0 with is_new set.
  expect(orders(phone)).toEqual(['0,,1', '3,,1', '4,,1', '1,,1', '0,1,1'])
  await phone.tap('50% & #1')
  await phone.arrives(HISTORY)
  // Going back to the history must not pile up another page on the stack.
  expect(phone.stack()).toHaveLength(1)
  await phone.sees('50% & #1')
  await phone.tap('清空')
  await phone.tap('确定')
  await phone.misses('50% & #1')
})

test('the home finds series among goods, and each leads to its own page', async () => {
  const phone = await visit(`${SEARCH}?searchName=%E4%BA%91%E6%9C%B5%E5%85%94&pageType=home`)
  await phone.tap('抽赏')
  await phone.until(() => phone.asked('newHome.search').at(-1)?.prop === 'award')
  await phone.tap('筛选')
  await phone.type('最低价', '1')
  await phone.type('最高价', '100')
  await phone.tap('确定')
  await phone.until(() => phone.asked('newHome.search').at(-1)?.maxPrice === '100')
  // The price range is added to the chosen tab and doesn't replace it.
  expect(phone.asked('newHome.search').at(-1)).toMatchObject({ prop: 'award', minPrice: '1' })
  await phone.tap(/云端下午茶/)
  await phone.arrives('/plugins/blind_box/lottery/lottery')
})

test('the price of a collected goods is not told where the shop wants to talk about it', async () => {
  const phone = await visit('/plugins/jingdong/vexo-shopping-collection/vexo-shopping-collection', {
    as: 'collector',
    world: ({ accounts, goods }) => {
      const wanted = goods.mall.goods.find(({ negotiable }) => negotiable)!
      const [gone] = goods.mall.goods
      // Goods that were withdrawn stay in the collection and are marked there, so this one is
      // withdrawn and still made a favourite.
      goods.withdraw(gone)
      for (const { id } of [wanted, gone]) goods.favouritesOf(accounts.all[0].id).add(id)
    },
  })
  await phone.sees('价格面议')
  await phone.sees('已下架')
})

test('a collected goods can be let go, and one’s own things are seen by nobody else', async () => {
  const phone = await visit('/plugins/jingdong/vexo-shopping-collection/vexo-shopping-collection', { as: 'collector' })
  await phone.until(() => phone.element.querySelectorAll('.swipe-line').length === 5)
  const [first] = phone.page().finder.list.rows
  // Setting the opened row on the page stands in for the swipe that uncovers its button.
  phone.page().opened = first.id
  await phone.tap('取消收藏')
  await phone.until(() => phone.element.querySelectorAll('.swipe-line').length === 4)
  await phone.misses(first.goods_name)

  // Without a person to visit as, the same centre offers the login and leaves out the collection.
  const stranger = await visit('/plugins/jingdong/vexo-shopping-center/vexo-shopping-center')
  await stranger.sees('点击登录')
  await stranger.misses('我的收藏')
})
