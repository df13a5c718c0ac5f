/*
 * Drives the goods page in a test world: choosing a style, cart and order, favourites, timed
 * sales, goods that cannot be bought, and vouchers. The tests open the page through `open`, with
 * an empty page in place of the order page, so that arriving there with the right options is what
 * counts. A test changes the world before the visit through the `world` option, or while the page
 * is open to imitate what happens on the servers meanwhile.
 */
import { expect, test } from 'vitest'
import { token } from '@/core/logins/token'
import type { EndpointName } from '@/domain/endpoints'
import { layers } from '@/kit/feedback'
import { readJson } from '@/kit/query'
import { emptyPage, visit, type VisitOptions } from '../../../tests/visit'

const PENDANTS = 5002
const ON_SALE_SOON = 5012
const SOLD_OUT = 5008
const TO_TALK_ABOUT = 5018

const orderPage = emptyPage('/pages/order-submit/order-submit')

/**
 * The options are spread last, so a test can replace the login or the pages. Even `as: undefined`
 * replaces the collector, which is how the login test starts without an account.
 */
const open = (id: number, query = '', options: VisitOptions = {}) =>
  visit(`/pages/goods/goods?id=${id}${query}`, { as: 'collector', pages: [orderPage], ...options })

test('a goods is chosen, put into the cart and bought', async () => {
  const phone = await open(PENDANTS)
  const goods = phone.world.goods.mall.byId(PENDANTS)!
  await phone.sees(goods.name)
  await phone.tap('加入购物车')
  await phone.tap('月牙')
  await phone.tap('加入购物车')
  await phone.sees('已加入购物车')
  await phone.sees('已选 月牙')
  expect(phone.world.carts.of(phone.world.accounts.all[0].id)).toMatchObject([{ style: { id: goods.styles[1].id }, count: 1 }])

  await phone.tap('立即购买')
  await phone.tap('立即购买')
  await phone.arrives(orderPage.path)
  // The chosen style vanishes while the order page is in front. Back on the goods page the old
  // choice must be dropped, and a 款式 is asked for again.
  goods.styles = goods.styles.filter(({ choice }) => choice[0] !== 1)
  await phone.back()
  await phone.sees('请选择 款式')
})

test('a favourite that the servers refuse turns back', async () => {
  const phone = await open(PENDANTS)
  const isMarked = () => phone.element.querySelector('[aria-pressed=true]') !== null
  // Holding the answer makes both states visible: the mark appears with the tap, and is taken back
  // when the refusal comes.
  const release = phone.holds('user.favorite_add')
  phone.refuses('user.favorite_add', '收藏夹已满')
  await phone.tap('收藏')
  expect(isMarked()).toBe(true)
  release()
  await phone.sees('收藏夹已满')
  expect(isMarked()).toBe(false)
  await phone.tap('确定')

  phone.recovers('user.favorite_add')
  await phone.tap('收藏')
  await phone.until(() => phone.world.goods.favouritesOf(phone.world.accounts.all[0].id).has(PENDANTS))
  expect(isMarked()).toBe(true)
})

test('a favourite is found again from the user centre', async () => {
  const phone = await open(PENDANTS)
  await phone.tap('收藏')
  await phone.settles()
  await phone.restart('/pages/user-center/user-center')
  await phone.tap('我的收藏')
  await phone.tap(phone.world.goods.byId(PENDANTS)!.name)
  await phone.arrives('/pages/goods/goods')
})

test('who logs in on the page sees their own favourite', async () => {
  const phone = await open(PENDANTS, '', { as: undefined })
  const [me] = phone.world.accounts.all
  // The favourite belongs to an account that is not logged in yet, so the mark must stay away
  // until the token is set below.
  phone.world.goods.favouritesOf(me.id).add(PENDANTS)
  await phone.sees('收藏')
  expect(phone.element.querySelector('[aria-pressed=true]')).toBeNull()
  token.set(me.token)
  await phone.until(() => phone.element.querySelector('[aria-pressed=true]'))
})

test('a sale opens while the page waits for it', async () => {
  const phone = await open(ON_SALE_SOON, '', {
    // The sale starts 2500 ms after the world's present time, so the page is first seen waiting.
    // No step below reloads it; it has to turn by itself.
    world: ({ goods, now }) => void (goods.mall.byId(ON_SALE_SOON)!.sellsFrom = now() + 2500),
  })
  await phone.sees('即将开售')
  await phone.sees('提醒我')
  // The chooser is opened before the sale begins, so the change has to reach it while it is open.
  await phone.tap(/请选择/)
  await phone.sees('数量')
  await phone.misses('即将开售')
  await phone.tap('立即购买')
  await phone.misses('提醒我')
})

test('a phone whose clock is set ahead waits for the sale all the same', async () => {
  const phone = await open(ON_SALE_SOON)
  await phone.sees('即将开售')
  const asked: EndpointName[] = [
    'index.config',
    'new_recharge.get_api_version',
    'question.monthlyAutoSend',
    'new_integral.version',
  ]
  // The answers are held before the clock moves. Otherwise one of them could put the countdown
  // right before the wrong zero is seen.
  const release = asked.map((name) => phone.holds(name))
  // Nine days ahead, 9 × 86,400,000 ms, the sale seems to have begun by the phone's own clock, and
  // the countdown stands at zero. After the release it must leave zero, with 提醒我 still offered.
  await phone.setsClock(9 * 86_400_000)
  await phone.sees('00 : 00 : 00')
  release.forEach((answer) => answer())
  await phone.misses('00 : 00 : 00')
  await phone.sees('提醒我')
})

test('a flash sale begins and ends while somebody looks at its goods', async () => {
  const phone = await open(PENDANTS, '', {
    world({ goods, now }) {
      // The sale runs from 2.5 to 5 seconds from now, and the checks below follow it: 去加购 before,
      // 去抢购 during, and 限时抢购 gone afterwards.
      goods.mall.byId(PENDANTS)!.flashSale = { price: 100, stock: 3, pieces: 3, from: now() + 2500, to: now() + 5000 }
    },
  })
  await phone.sees('去加购')
  await phone.sees('去抢购')
  await phone.misses('限时抢购')
})

// A row holds the case, the goods, a change to the world, the words that must appear and the
// button that must not. The third row, for example, opens goods 99 in an unchanged world, and
// expects the notice of deletion without 加入购物车.
test.each<[string, number, VisitOptions['world'], string, string]>([
  ['sold out', SOLD_OUT, undefined, '已售罄', '加入购物车'],
  ['withdrawn', PENDANTS, ({ goods }) => void (goods.mall.byId(PENDANTS)!.withdrawn = true), '商品已下架', '立即购买'],
  ['no longer there', 99, undefined, '该商品已删除或已下架', '加入购物车'],
  ['of a closed shop', PENDANTS, ({ shops }) => void (shops.all[0].is_open = 2), '商家已打烊', '立即购买'],
  ['to be talked about', TO_TALK_ABOUT, undefined, '联系电话', '立即购买'],
])('a goods that is %s says so and is not for sale', async (_, id, world, words, button) => {
  const phone = await open(id, '', { world })
  await phone.sees(words)
  // Not a second time over the same words.
  expect(layers.toast?.title).not.toBe(words)
  // These checks must follow the wait for the words, since a page that is still loading would lack
  // the button too.
  expect(phone.text()).not.toContain(button)
  expect(phone.text()).not.toContain('请选择')
})

test('a shop whose answer is lost is asked again before anything can be bought', async () => {
  const phone = await open(PENDANTS)
  // Set after the page has opened, so the loss falls on a later question for the shop's status,
  // not on the first one.
  phone.behaves('index.status', 'unreachable', 1)
  await phone.page().$pages.open('/pages/comments/comments', { goods_id: PENDANTS })
  await phone.back()
  await phone.tap('立即购买')
  await phone.sees('数量')
})

test('the ways to talk about a price stand in one order, each once', async () => {
  // The setting names contact_web first and twice. The page must still end with 联系电话 and then a
  // single 客服, so neither the order nor the repetition may come through.
  const good_negotiable = ['contact_web', 'contact_tel', 'contact_web']
  const phone = await open(TO_TALK_ABOUT, '', {
    world: ({ settings }) => void Object.assign(settings.mallSetting, { good_negotiable }),
  })
  await phone.sees(/收藏 联系电话 客服 [\d:]+$/)
})

test('a voucher orders its goods, once', async () => {
  const details = { attr: '月牙 & 流星', goods_num: '2', attr_id: '500201', code: 'A%B', token: 't' }
  // URLSearchParams writes a space as a plus, which decodeURIComponent would leave standing, so
  // each plus becomes %20. A real plus in a value is already %2B by then and is not touched.
  const query = `&exchange=0&${new URLSearchParams(details).toString().replace(/\+/g, '%20')}`
  const phone = await open(PENDANTS, query)
  await phone.sees('立即领取')
  expect(phone.text()).not.toMatch(/加入购物车|立即购买/)
  expect(phone.asked('goods.detail')[0].plugin).toBe('exchange')
  await phone.tap('立即领取')
  await phone.arrives(orderPage.path)
  const { mch_list, plugin, preview_url } = phone.page().$pages.stack().at(-1).options
  // The id and the amount are text and `cat_id` is a number. `toEqual` tells '2' from 2, so a
  // changed type fails here.
  const line = { id: String(PENDANTS), attr: details.attr, num: '2', cat_id: 0, goods_attr_id: '500201' }
  expect(readJson(mch_list)).toEqual([{ mch_id: 0, goods_list: [line], code: 'A%B', token: 't' }])
  expect([plugin, preview_url]).toEqual(['exchange', phone.page().$api.exchange.exchange_preview])

  const taken = await open(PENDANTS, '&exchange=1')
  await taken.sees('已领取')
})
