/*
 * Drives the goods page of the market through styles, stock, pre-sales, sharing, collecting and
 * changing to another goods. The tests open the page by a query, either for one goods or for a
 * whole shelf, and alter the simulated world before or during the visit. Several hold back an
 * answer and release it later, to show that a late one doesn't overwrite what the person has done
 * since. Where an order is begun, the parameters of the empty checkout page are what is checked.
 */
import { expect, test } from 'vitest'
import { readParams } from '@/domain/params'
import type { PreSale } from '../../../../service/world/goods/goods'
import { emptyPage, visit, type VisitOptions } from '../../../../tests/visit'

const PAGE = '/plugins/jingdong/vexo-shopping-goods-detail/vexo-shopping-goods-detail'
const CHECKOUT = emptyPage('/plugins/jingdong/vexo-shopping-order/vexo-shopping-order')
/** In six styles. */
const TEA_PARTY = 10_001
const NO_STYLES = 10_003
const SHELF = 1000

/**
 * `options` is spread last, so a test can replace the account or the pages, and not just add to
 * them.
 */
const open = (query: string, options: VisitOptions = {}) =>
  visit(`${PAGE}?${query}`, { as: 'collector', pages: [CHECKOUT], ...options })
const openGoods = (id: number, options?: VisitOptions) => open(`from_type=list&sku_id=${id}`, options)

const price = (cents: number) => (cents / 100).toFixed(2)
/**
 * Reads what the topmost page was opened with, so it is meaningful only after the checkout has
 * been reached.
 */
const lines = (phone: Awaited<ReturnType<typeof open>>) => readParams(phone.page().$pages.stack().at(-1).options.params)?.arr

test('a style brings its own price, stock and picture, and is what is ordered', async () => {
  const phone = await openGoods(TEA_PARTY)
  const { styles, name } = phone.world.goods.market.byId(TEA_PARTY)!
  await phone.sees(`￥ ${price(styles[0].price)}`)
  await phone.tap('蓝莓礼帽 整套')
  // The second tap replaces the first choice; from here on the third style, `styles[2]`, has to
  // supply price, stock, title and order.
  await phone.tap('蓝莓礼帽 单只')
  await phone.sees(new RegExp(`￥ ${price(styles[2].price)}.*目前库存: ${styles[2].stock} `))
  expect(phone.page().titleText).toBe(`${name}蓝莓礼帽 单只`)

  await phone.tap('加入购物车')
  await phone.sees('已加入购物车')
  await phone.sees('购物车 1')
  await phone.tap('立即购买')
  await phone.arrives(CHECKOUT.path)
  // Everything is text here because it has travelled in the page's address. The `id` is 0 since
  // the goods don't come from a line in the cart.
  expect(lines(phone)).toEqual([{ goods_id: String(TEA_PARTY), goods_num: '1', rule_id: String(styles[2].id), id: '0' }])
})

test('a goods without styles is ordered as it is', async () => {
  const phone = await openGoods(NO_STYLES)
  await phone.tap('立即购买')
  await phone.arrives(CHECKOUT.path)
  // The world does have a style for this goods, but the order names 0 in its place.
  expect(lines(phone)).toMatchObject([{ rule_id: '0' }])

  // Changes the stock while the checkout lies on top; coming back has to show the new figure
  // without a reload.
  phone.world.goods.market.byId(NO_STYLES)!.styles[0].stock = 0
  await phone.back()
  await phone.sees('目前库存: 0')
})

test('what is sold out leads to no checkout', async () => {
  const phone = await openGoods(NO_STYLES, {
    world: ({ goods }) => void (goods.market.byId(NO_STYLES)!.styles[0].stock = 0),
  })
  await phone.tap('立即购买')
  await phone.sees('库存不足')
  // The route is kept without the leading slash that `PAGE` has.
  expect(phone.route()).toBe(PAGE.slice(1))
})

test('whoever waits on the page for a sold-out goods or a pre-sale gets it at the next try', async () => {
  const phone = await openGoods(NO_STYLES, preSale({ from: Date.now() + HOUR }))
  const goods = phone.world.goods.market.byId(NO_STYLES)!
  const [{ stock }] = goods.styles
  await phone.sees('未开始')
  // The sale has begun and the stock is gone, but the page knows neither. The first tap is refused
  // on the old figures and brings the new ones, the second is made with a stock of 0 and brings
  // the refilled stock, and only the third leads to the checkout.
  goods.preSale!.from = phone.world.now() - HOUR
  goods.styles[0].stock = 0
  await phone.tap('立即付定金')
  await phone.sees('当前预购不在活动期间内')
  await phone.tap('确定')
  await phone.sees('目前库存: 0')
  goods.styles[0].stock = stock
  await phone.tap('立即付定金')
  await phone.sees(`目前库存: ${stock} `)
  await phone.tap('立即付定金')
  await phone.arrives(CHECKOUT.path)
})

test('who shares nothing after all is told nothing, and a lost network is no fault of their account', async () => {
  const phone = await openGoods(NO_STYLES, { platform: 'android' })
  await phone.tap('分享')
  await phone.sees('发送给朋友')
  await phone.tap('取消')
  await phone.misses('发送给朋友')
  // Giving up the share is a choice and no failure, so no message may appear.
  expect(phone.text()).not.toContain('无法分享')
  phone.behaves('share.get_app_jump', 'unreachable')
  await phone.tap('分享')
  await phone.sees('网络开了会儿小差')
})

/**
 * Tests further up use `HOUR` and `preSale` too. That works because they do so inside their
 * callbacks, which run after the whole module has been evaluated.
 */
const HOUR = 3_600_000
const preSale = (more: Partial<PreSale>) => ({
  world: ({ goods, now }: Parameters<NonNullable<VisitOptions['world']>>[0]) => {
    // By default the sale began an hour ago and runs for 30 more; the rest is due in 90. `more` is
    // spread last and can replace any of these.
    const times = { from: now() - HOUR, to: now() + 30 * HOUR, due: now() + 90 * HOUR }
    goods.market.byId(NO_STYLES)!.preSale = { deposit: 2000, worth: 4000, ...times, ...more }
  },
})

test('a pre-sale shows its deposit and its time, and is kept out of the cart', async () => {
  const phone = await openGoods(NO_STYLES, preSale({}))
  // The deposit of 2000 cents shows as 20.00. The countdown may have lost some seconds by the time
  // it is read, so both 30:00:00 and 29:59 with any seconds pass.
  await phone.sees(/￥20\.00 定金 总价：￥[\d.]+ (30:00:00|29:59:\d\d)/)
  await phone.sees(/1\.付定金.*截止 2\.付尾款.*开始/)
  await phone.tap('加入购物车')
  await phone.sees('预售商品不可加入购物车')
  await phone.tap('确定')
  await phone.tap('立即付定金')
  await phone.arrives(CHECKOUT.path)
})

test('a pre-sale closes while somebody looks at it', async () => {
  // Two seconds are enough to see the sale open and then watch it close on the same page, with no
  // reload between.
  const phone = await openGoods(NO_STYLES, preSale({ to: Date.now() + 2000 }))
  await phone.sees('立即付定金')
  await phone.sees('已结束')
  await phone.tap('立即付定金')
  await phone.sees('当前预购不在活动期间内')
})

test('a pre-sale that has yet to begin is not called over', async () => {
  const phone = await openGoods(NO_STYLES, preSale({ from: Date.now() + HOUR }))
  await phone.sees('未开始')
  await phone.tap('立即付定金')
  await phone.sees('当前预购不在活动期间内')
})

test('a pre-sale at full price says when it begins', async () => {
  // A deposit of 0 still leaves a pre-sale, but one without any talk of a deposit.
  const phone = await openGoods(NO_STYLES, preSale({ deposit: 0 }))
  await phone.sees(/预售商品，.*开始发售/)
  expect(phone.text()).not.toContain('定金')
})

test('the page changes to another goods, and nothing of the one before stays', async () => {
  const phone = await openGoods(TEA_PARTY)
  await phone.tap('收藏')
  await phone.until(() => phone.element.querySelector('[aria-pressed=true]'))
  await phone.tap('全部商品')
  const goods = phone.world.goods.market
  const [, second, third] = goods.goods.filter(({ brand }) => brand === goods.byId(TEA_PARTY)!.brand)
  phone.timeFlies()
  // Holds back the next answer about a goods, which is the one for `second`. It is released only
  // after `third` has been chosen, so it arrives late and must not replace what is shown.
  const release = phone.holds('vexo_shopping_market.detail', 1)
  await phone.tap(second.name)
  await phone.misses('草莓茶裙')
  await phone.tap(third.name)
  await phone.sees(`已选：${third.name}`)
  release()
  await phone.tapBeside()
  await phone.sees(`￥ ${price(third.styles[0].price)}`)
  // The heart was set for the first goods; it must not carry over to this one.
  expect(phone.element.querySelector('.market-goods__collect[aria-pressed=true]')).toBeNull()
  expect(phone.asked('vexo_shopping_market.check').at(-1)).toEqual({ goods_id: String(third.id) })
})

test('a heart that was tapped stays, though an older answer comes later', async () => {
  // Starts as an empty function and is replaced once the page asks, so that the test can decide
  // when the answer arrives.
  const release = { check: () => {} }
  const phone = await openGoods(TEA_PARTY, {
    behaves: { 'vexo_shopping_market.check': (answer) => new Promise((done) => (release.check = () => done(answer))) },
  })
  await phone.tap('收藏')
  await phone.until(() => phone.element.querySelector('[aria-pressed=true]'))
  release.check()
  // Gives the late answer time to take effect; without this wait the check below could pass before
  // any harm was done.
  await phone.settles()
  expect(phone.element.querySelector('[aria-pressed=true]')).not.toBeNull()
})

test('a shelf opens with its first goods', async () => {
  const phone = await open(`from_type=more&cate_id=${SHELF}`)
  const first = phone.world.goods.market.goods.find(({ categories }) => categories.includes(SHELF))!
  await phone.sees(`已选：${first.name}`)
  // The list is looked for in the whole document, not just within the page's own element.
  expect(document.querySelector('.vexo-all-modal__list')?.textContent).toContain(first.name)
  const empty = await open('from_type=more&cate_id=999999')
  await empty.sees('暂无数据')
  // A shelf without goods has no first one, so no details may be asked for.
  expect(empty.asked('vexo_shopping_market.detail')).toEqual([])
})

// Fractions of a pixel shift where the part begins, so a scroll position that is rounded may fall
// just short of it and light the wrong tab.
test.each([0, 0.3, 0.6])('a tab leads to its part and stays, also where that begins %f px further down', async (further) => {
  const phone = await openGoods(TEA_PARTY)
  await phone.sees('目前库存')
  const head = phone.element.querySelector<HTMLElement>('.market-goods__head')!
  head.style.marginTop = `${further}px`
  await phone.scrollDown()
  await phone.tap('详情')
  const story = phone.page().$refs.story.$el as HTMLElement
  // Measures from the top edge of the scrolling area, not of the window, so it tells how far the
  // part is from where it should come to rest.
  const top = () => story.getBoundingClientRect().top - story.closest('.page__scroller')!.getBoundingClientRect().top
  await phone.until(() => top() >= 44)
  // The right tab may be lit for a moment only; the check counts once scrolling and its effects
  // are over.
  await phone.settles()
  expect(phone.element.querySelector('.goods-tabs [aria-current=true]')?.textContent).toContain('详情')
})
