/*
 * Follows the partner's lists from the home page through categories, searches and filters to the
 * goods. What counts here is mostly the query that reaches the servers, so lists gathers these
 * requests and lastList waits for an exact number of them before it hands back the newest. A
 * request too many therefore fails a test just as a missing one does. Links with nested parameters
 * are built by linkTo.
 */
import { expect, test } from 'vitest'
import { linkTo } from '@/kit/query'
import { store } from '@/store'
import { visit, type Visit } from '../../../tests/visit'

const HOME = '/plugins/jingdong/index/index'
const MORE = '/plugins/jingdong/goodsMore/goodsMore'
const lists = (phone: Visit) => phone.asked('jd.search_goods_list')
/** What was asked last, once the page has done so. */
const lastList = (phone: Visit, count: number) => phone.until(() => lists(phone).length === count && lists(phone).at(-1))

test('the notice stays away once somebody has had enough of it', async () => {
  const phone = await visit(HOME)
  await phone.sees('由京东发货')
  await phone.tap('今日不再提示')
  await phone.tap('关闭')
  await phone.misses('由京东发货')
  // This flag is what keeps the notice away; the next test stores it beforehand to have the home
  // page free at once.
  expect(phone.page().$storage.getStorageSync('modeAgain')).toBe(true)
  expect(phone.page().$storage.getStorageSync('switchCancelOrder')).toBe(1)
})

test('categories lead down to their goods, and a price range stays for every tab until another order is chosen', async () => {
  const phone = await visit(HOME, { storage: { modeAgain: true } })
  await phone.tap('食品饮料')
  await phone.tap('休闲零食')
  await phone.arrives('/plugins/jingdong/secondClassifly/secondClassifly')
  await phone.sees('坚果')
  // Lists asked for on the way here are counted first, so that the later numbers are about this
  // page alone.
  const before = lists(phone).length

  await phone.tap('筛选')
  await phone.type('最低价', '5')
  await phone.tap('确定')
  // A lowest price of 5 with no highest one is turned down. Since the next wait is for exactly one
  // more request, this attempt must not have sent any.
  await phone.sees('最高价不可小于最低价')
  await phone.type('最高价', '50')
  await phone.tap('确定')
  expect(await lastList(phone, before + 1)).toMatchObject({ profitStart: '5', profitEnd: '50', sort: '', page: '1' })
  await phone.tap('筛选')
  await phone.sees('价格区间')
  const overflow = () => getComputedStyle(phone.page().$el.closest('.page__scroller')).overflowY
  // The page behind the open filter must not scroll, and has to scroll again once another tab has
  // closed it.
  await phone.until(() => overflow() === 'hidden')
  await phone.tap('饼干')
  await phone.misses('价格区间')
  await phone.until(() => overflow() === 'auto')
  expect(await lastList(phone, before + 2)).toMatchObject({ profitEnd: '50' })
  await phone.tap('销量')
  // Another tab kept the highest price of 50, but choosing an order drops it from the query
  // altogether, rather than sending it empty.
  expect(await lastList(phone, before + 3)).not.toHaveProperty('profitEnd')
  expect(lists(phone).at(-1)).toMatchObject({ sort: '1' })
})

test('categories come to their last page, also when the login changes on their way', async () => {
  const phone = await visit(
    linkTo('/plugins/jingdong/firstClassify/firstClassify', { parms: { category_id: 9002, category_name: '家居' } }),
    {
      as: 'collector',
      delay: 80,
      behaves: { 'jd.tabsList': (answer) => ({ ...answer, data: { ...answer.data, pagination: { page_count: 3 } } }) },
    },
  )
  const pages = () => phone.asked('jd.tabsList').map(({ page }) => page)
  await phone.until(() => pages().length === 2)
  // The token changes after two of the three pages were asked for, so the rest has to be loaded
  // under another login.
  store.commit('user/accessToken', 'another')
  await phone.until(() => pages().includes('3'))
  await phone.settles()
  // Once all is quiet the last request must be for page 3: the list neither stops early nor begins
  // anew and stays there.
  expect(pages().at(-1)).toBe('3')
})

test.each([
  ['a brand', { parms: { category_name: '朗晴', icon: 'brand', idIndex: 1 } }, { skuName: '朗晴', sort: '1' }],
  [
    'best sellers',
    { sifting: 'tanNum', parms: { category_id: 9001, category_name: '手机数码', icon: 'brand' } },
    { category_one: '9001', sort: '1' },
  ],
  ['a search', { parms: { category_name: '50% & #1', icon: 'icon', idIndex: 1 } }, { skuName: '50% & #1' }],
])('the list of %s', async (_, query, asked) => {
  const phone = await visit(linkTo(MORE, query))
  await phone.sees('￥')
  expect(lists(phone)[0]).toMatchObject(asked)
  // toMatchObject overlooks keys that are too many. For the best sellers this makes sure that the
  // category's name is not also sent as a search text.
  expect('skuName' in lists(phone)[0]).toBe('skuName' in asked)
  await phone.tap('默认')
  expect(await lastList(phone, 2)).toMatchObject({ sort: '' })
})

test.each([
  [1, 'category_one'],
  [2, 'category_two'],
])('a search in a category of level %d names it as %s', async (categoryType, level) => {
  const phone = await visit(linkTo('/plugins/jingdong/search/index', { category_id: 9001, categoryType }))
  await phone.until(() => lists(phone).length)
  // The same id goes out under another key depending on the level: 9001 is category_one for level
  // 1 and category_two for level 2.
  expect(lists(phone)[0]).toMatchObject({ [level]: '9001' })
})

test('searches and viewed goods belong to the person, who can clear them', async () => {
  const phone = await visit('/plugins/jingdong/searchHistory/searchHistory', { as: 'collector' })
  await phone.tap('积木')
  await phone.arrives(MORE)
  await phone.tapOn('.goods-tile__open')
  await phone.arrives('/plugins/jingdong/goodsDetail/goodsDetail')

  const history = await visit('/plugins/jingdong/browsingHistory/browsingHistory', { as: 'collector' })
  await history.sees('今天')
  await history.tap('清空')
  await history.tap('确定')
  await history.misses('今天')
  // A visitor without a login sees the popular searches, but no history of anybody.
  const stranger = await visit('/plugins/jingdong/searchHistory/searchHistory')
  await stranger.sees('热门搜索')
  await stranger.misses('搜索历史')
})
