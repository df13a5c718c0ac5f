/*
 * Visits the lists and cards that show goods, and the store list beside them. The helper `goods`
 * makes a complete record and `setting` changes the mall, so a test names just the fields it is
 * about. What is checked is what a record shows under given settings, what a tap on it or its cart
 * leads to, how a sale follows the clock, and how lists behave when they are empty or very long.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { localDateTime, readDate } from '@/domain/dates'
import type { GoodsItem } from '@/domain/goods/goods'
import type { World } from '../../../../service/world'
import { place } from '../../../../tests/visit'
import AppNoGoods from './app-no-goods.vue'
import AppProductList from './app-product-list.vue'
import AppRelatedSuggestionProduct from './app-related-suggestion-product.vue'
import AppShop from './app-shop.vue'
import GoodsCard from './goods-card.vue'
import ProductList from './product-list.vue'
import UOrdinaryList from './u-ordinary-list.vue'

/**
 * The given fields come last and win over the defaults, so `goods({ goods_stock: 0 })` is the same
 * figure without stock.
 */
const goods = (fields: Partial<GoodsItem> = {}): GoodsItem => ({
  id: 5001,
  name: '云朵兔 午后茶会系列手办',
  cover_pic: '/img/figure/g0.png',
  goods_stock: 17,
  is_negotiable: 0,
  price_content: '￥37.90',
  sales: '已售128件',
  original_price: '47.90',
  page_url: '/pages/goods/goods?id=5001',
  ...fields,
})

const setting = (fields: object) => (world: World) => void Object.assign(world.settings.mallSetting, fields)
afterEach(() => void vi.restoreAllMocks())

const SOLD_OUT = 'img[alt=已售罄]'
const CART = '选择规格'

describe('a goods of a list', () => {
  const member = { is_level: 1, level_price: '35.90' }
  const card = { vip_card_appoint: { discount: '9.5', is_vip_card_user: 0 } }

  // `says` must appear and `not` must be missing. `gone` stands for the sold-out picture and
  // `cart` for the cart button; both are false unless a row says otherwise, and false is checked
  // as well, so the rows without `cart` expect no button.
  test.each<[string, Partial<GoodsItem>, object, { says?: string[]; not?: string[]; gone?: boolean; cart?: boolean }]>([
    [
      'on sale',
      { ...member, ...card },
      {},
      { says: ['￥37.90', '￥47.90', '已售128件', '会员价', '￥35.90', '9.5折'], cart: true },
    ],
    ['sold out', { goods_stock: '0' }, {}, { gone: true }],
    ['sold out where nobody marks it', { goods_stock: 0 }, { is_show_stock: '0' }, { gone: false }],
    ['with a price to talk about', { ...member, is_negotiable: '1', price_content: '价格面议' }, {}, { not: ['会员价'] }],
    ['in a mall without old prices and carts', {}, { is_list_underline_price: 0, is_show_cart: 0 }, { not: ['￥47.90'] }],
  ])('%s', async (_, fields, settings, { says = [], not = [], gone = false, cart = false }) => {
    // The list starts empty and gets its goods after the mall settings have arrived. Otherwise a
    // picture or button could be judged under settings that aren't there yet.
    const phone = await place(ProductList, { goods_list: [] }, { world: setting(settings) })
    await phone.until(() => phone.page().$store.state.mallConfig.mallSetting.name)
    phone.props.goods_list = [goods(fields)]
    await phone.sees('云朵兔')
    // The picture's presence is compared with `gone` itself, so this waits for it to appear or to
    // disappear.
    await phone.until(() => Boolean(phone.element.querySelector(SOLD_OUT)) === gone)
    await phone.until(() => Boolean(phone.element.querySelector(`[aria-label^=${CART}]`)) === cart)
    for (const words of says) await phone.sees(words)
    for (const words of not) await phone.misses(words)
  })

  test('with nothing but a number breaks nothing', async () => {
    // The complete goods behind the bare one shows that the list was drawn to its end.
    const bare = { id: 1 } as GoodsItem
    const phone = await place(AppRelatedSuggestionProduct, { list: [bare, goods()], sign: 'advance' })
    await phone.sees('￥37.90')
  })

  test('opens its page, also below a video', async () => {
    const phone = await place(ProductList, { goods_list: [goods({ name: '有视频', video_url: '/v.mp4' })] })
    const open = vi.spyOn(phone.page().$pages, 'open').mockResolvedValue(true)
    await phone.tap(/有视频/)
    // The video is switched on between two taps on the same goods, so both calls must name the
    // same page, once with the picture and once with the video.
    phone.page().$store.state.mallConfig.mallSetting.is_goods_video = '1'
    await phone.until(() => phone.element.querySelector('video'))
    await phone.tap(/有视频/)
    expect(open.mock.calls.map(([page]) => page)).toEqual(['/pages/goods/goods?id=5001', '/pages/goods/goods?id=5001'])
  })
})

describe('the cart on a goods', () => {
  test('hands the completed goods and its endpoints to the page', async () => {
    const phone = await place(ProductList, { goods_list: [goods({ sign: 'mch', mch_id: 7 })] })
    await phone.tap(CART)
    // `until` hands back what its function returned, here the events once there are some. The
    // pattern skips the name of the first event and keeps what it brought.
    const [[, brought]] = await phone.until(() => phone.events.length > 0 && phone.events)
    expect(phone.asked('goods.attr')).toMatchObject([{ id: '5001', mch_id: '7' }])
    // `toMatchObject` compares the length of arrays too, so the empty object stands for a second
    // group whose content doesn't matter.
    expect(brought).toMatchObject({ attr_groups: [{ attr_group_name: '款式' }, {}], goods: { name: '云朵兔 午后茶会系列手办' } })
    expect((brought as { submitUrl: string }).submitUrl).toContain('mch/order_submit')
  })

  test('opens the attribute sheet of the list itself', async () => {
    const phone = await place(AppProductList, { goods_list: [goods()], isShowAttr: false })
    await phone.tap(CART)
    await phone.sees('草莓茶裙')
  })

  // A refusal shows the server's own message, a lost request a general one. In neither case may
  // the page receive an event.
  test.each([
    ['refused', { code: 1, msg: '该商品已下架' }, '该商品已下架'],
    ['lost', 'unreachable', '网络开了会儿小差'],
  ] as const)('%s tells why and opens nothing', async (_, how, words) => {
    const phone = await place(UOrdinaryList, { list: [goods()], isShowAttr: false })
    phone.behaves('goods.attr', how)
    await phone.tap(CART)
    await phone.sees(words)
    expect(phone.events).toEqual([])
  })
})

describe('a flash sale', () => {
  // `setTimeout` stays real, so whatever waits with it still moves on while the countdown's clock
  // stands still.
  beforeEach(() => void vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] }))
  afterEach(() => void vi.useRealTimers())

  const SECOND = 1000
  const HOUR = 3600 * SECOND
  // Numbers are distances from the present moment in milliseconds, so the clock has to be set
  // before this is called. An end given as text is passed on as it is.
  const sale = (from: number, to: number | string) => ({
    goods: { goods_name: '星空挂件', price: '30.90', limit_buy_begin_at: localDateTime(Date.now() + from) },
    end_time: typeof to === 'string' ? to : localDateTime(Date.now() + to),
  })

  test('starts, counts down and ends by itself', async () => {
    const start = readDate('2026-12-31 10:00')
    // Puts the clock a second before the wanted time and lets that second run, so that an interval
    // of a second fires and the card reads the new time.
    const at = async (time: number) => {
      vi.setSystemTime(start + time - SECOND)
      await vi.advanceTimersByTimeAsync(SECOND)
    }
    vi.setSystemTime(start - 2 * SECOND)
    // Called two seconds before the start, this sale begins exactly at `start` and ends 26 hours
    // later.
    const phone = await place(GoodsCard, sale(2 * SECOND, 26 * HOUR + 2 * SECOND))
    await phone.sees('开售时间 2026-12-31 10:00:00')
    await at(0)
    await phone.sees(/距结束 ?26 ?: ?00 ?: ?00/)
    // 65 seconds are left, which reads 0 : 01 : 05. The hours are not turned into days either, as
    // the 26 above shows.
    await at(26 * HOUR - 65 * SECOND)
    await phone.sees(/距结束 ?0 ?: ?01 ?: ?05/)
    await at(26 * HOUR)
    await phone.sees('已结束')
  })

  test('without an end runs at once', async () => {
    // The sale would begin in an hour, yet this end date makes the card count it as running and
    // without limit.
    const phone = await place(GoodsCard, sale(HOUR, '2099-12-31 23:59:59'))
    await phone.sees('距结束 不限')
  })
})

test('recommendations have a heading only when there are any', async () => {
  const advanceGoods = { deposit: 10, swell_deposit: 20 }
  // The price comes without its sign and is shown with one. The member price appears although
  // `is_negotiable` is set, unlike in `ProductList`.
  const list = [goods({ advanceGoods, price_content: '99.90', is_level: 1, level_price: 90, is_negotiable: 1 })]
  const phone = await place(AppRelatedSuggestionProduct, { list: [], text: '您或许会喜欢', sign: 'advance', value: false })
  expect(phone.text()).not.toContain('您或许会喜欢')
  phone.props.list = list
  await phone.sees('您或许会喜欢')
  for (const words of ['定金￥10抵20', '￥99.90', '会员价', '加载中']) await phone.sees(words)
})

test('of a long list only what is near the screen exists', async () => {
  const list = Array.from({ length: 2000 }, (_, id) => goods({ id, name: `第${id + 1}件` }))
  // Names count from 1 and ids from 0, so 第2000件 is the last of the list.
  const phone = await place(UOrdinaryList, { list }, { layout: true })
  await phone.sees('第4件')
  await phone.scrollDown()
  await phone.sees('第2000件')
  // Seeing the last goods isn't enough: the early ones have to leave the page again, or it would
  // grow with scrolling.
  await phone.misses('第4件')
  expect(phone.element.querySelectorAll('.goods-tile').length).toBeLessThan(30)
})

test('an empty list says so in the words of its page', async () => {
  // With `is_image` 2 the words stand alone; the value 1, here as text, brings the picture.
  const phone = await place(AppNoGoods, { title: '暂无相关订单', is_image: 2 })
  await phone.sees('暂无相关订单')
  expect(phone.element.querySelector('.app-no-goods img')).toBeNull()
  phone.props.is_image = '1'
  await phone.until(() => phone.element.querySelector('.app-no-goods img'))
})

test('a store shows its score in stars and leads to its page', async () => {
  const stores = [{ id: 3, name: '云朵兔静安店', score: 3, mobile: '021-5550', distance: '' }]
  const phone = await place(AppShop, { newList: stores })
  expect(phone.element.querySelectorAll('.app-shop__score img')).toHaveLength(3)
  // The distance of this store is empty, so its label has to be left out too.
  await phone.misses('距离')
  await phone.tap('一键导航')
  await phone.sees('地图')
})
