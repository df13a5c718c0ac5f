/*
 * Goes through the exchanges of the points mall as a person would, by tapping and reading, and
 * then compares the purse, the sales and the requests of the simulated world behind the phone. The
 * tests start through open(), which lays the page in question over a start page, so that leaving
 * it leads somewhere. Balances are read before an exchange and compared afterwards, because a text
 * of success would not show that points went twice.
 */
import { expect, test } from 'vitest'
import { emptyPage, visit, type VisitOptions } from '../../../tests/visit'

const START = '/pages/order-submit/map'
const ORDERS = emptyPage('/pages/order/index/index')
const CHECKOUT = emptyPage('/pages/order-submit/order-submit')

/** Somebody on one of the mall's pages, which has another one below it. */
async function open(url: string, options: VisitOptions = {}) {
  // The options come last so that a test can replace what stands before them, as the newcomer does
  // with `as`.
  const phone = await visit(START, { as: 'collector', pages: [ORDERS, CHECKOUT], ...options })
  void phone.page().$pages.open(url)
  // This is the first account whoever is logged in; the newcomer's test takes the second one from
  // the world itself.
  return { ...phone, me: phone.world.accounts.all[0] }
}

test('a coupon is exchanged once, also when the answer gets lost', async () => {
  const phone = await open('/plugins/integral_mall/coupon/coupon?id=2')
  const before = phone.me.purse.points
  await phone.tap('立即兑换')
  await phone.sees('确定使用1900积分兑换此优惠券？')
  // Set when the question is already on the screen, so that it hits the exchange itself. Two
  // charges would leave before - 3800 and fail the comparison below.
  phone.behaves('new_integral.exchangeCoupon', 'lost', 1)
  await phone.tap('确认')
  await phone.tapsAgain()
  await phone.sees('兑换成功')
  await phone.arrives(START)
  expect(phone.me.purse.points).toBe(before - 1900)

  void phone.page().$pages.open('/plugins/integral_mall/exchange/exchange')
  await phone.sees('20元优惠券 满99元可用')
  await phone.tap('商品')
  await phone.sees('暂无数据')
})

test('an exchange whose answer never came is told of before there is another one', async () => {
  const phone = await open('/plugins/integral_mall/coupon/coupon?id=2')
  const before = phone.me.purse.points
  phone.behaves('new_integral.exchangeCoupon', 'lost')
  await phone.tap('立即兑换')
  await phone.tap('确认')
  await phone.sees('兑换结果确认中')
  // Has to come before going back: the outcome can only be told once the endpoint answers again.
  phone.recovers('new_integral.exchangeCoupon')
  await phone.back()
  await phone.sees('您之前已兑换成功，优惠券已放入“我的优惠券”')
  await phone.tap('知道了')
  expect(phone.me.purse.points).toBe(before - 1900)
})

test('a prop card costs what it says, and is there for the next draw', async () => {
  const offer = '/plugins/integral_mall/coupon/coupon?id=17&type=prop'
  const phone = await open(offer)
  const { beans } = phone.me.purse
  await phone.sees('两成返还卡')
  await phone.tap('立即兑换')
  await phone.sees('确定使用9.50岚豆兑换此道具卡？')
  await phone.tap('确认')
  await phone.sees('兑换成功')
  // The purse counts 岚豆 in hundredths, so the 9.50 of the question are 950 here.
  expect(phone.me.purse.beans).toBe(beans - 950)
  expect(phone.world.lottery.props.of(phone.me.id).map(({ kind }) => kind.name)).toContain('两成返还卡')

  // The stock changes in the world behind the page, so the page is started anew to ask for it.
  phone.world.offers.offer(17).stock = 0
  await phone.restart(offer)
  await phone.sees('已兑完')
})

test('a limited goods goes to the address that was chosen, for points alone', async () => {
  const phone = await open('/plugins/integral_mall/integral-exchange/integral-exchange', {
    // A bare percent sign makes decodeURIComponent throw, so this name would show a place that
    // decodes a text once too often.
    world: ({ goods }) => void (goods.limited.goods[0].name = '100% 云朵兔'),
  })
  const [goods] = phone.world.goods.limited.goods
  await phone.sees('我的积分：20000')
  await phone.tap('立即兑换')
  await phone.sees('100% 云朵兔')
  await phone.tap('确认订单')
  await phone.sees(`是否确认消耗${goods.points}积分兑换,兑换后商品只能选择发货`)
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  // toMatchObject compares the length of an array too, so a second sale would fail here.
  expect(phone.world.sales.of(phone.me, 'points')).toMatchObject([{ state: 'paid', lines: [{ goods: { id: goods.id } }] }])
  expect(phone.me.purse.points).toBe(20_000 - goods.points)
})

test('without an address or points nothing is sent', async () => {
  const phone = await open('/plugins/integral_mall/integral-exchange/integral-exchange', { as: 'newcomer' })
  await phone.tap('立即兑换')
  await phone.sees('请选择收货地址')
  await phone.tap('确认订单')
  await phone.sees('请先选择地址')
  const region = { ids: [2, 3, 4], detail: '文三路1号', type: 0, location: '', latitude: 0, longitude: 0 }
  const newcomer = phone.world.accounts.all[1]
  phone.world.addresses.save(newcomer.id, 0, { name: '小南', mobile: newcomer.mobile, ...region })
  // With an address saved and the points at 0, the next attempt gets past the first refusal and
  // meets the second one.
  phone.world.books.open(newcomer, { points: 0 })
  await phone.page().consignee.locate()
  await phone.tap('确认订单')
  await phone.sees('您目前积分为0，暂时无法兑换')
  expect(phone.asked('new_integral.exchange')).toEqual([])
})

test('a goods for points and money is chosen at the price of everybody and handed to the checkout', async () => {
  const phone = await open('/plugins/integral_mall/goods/goods?goods_id=20001', {
    // Somebody with a card is the one a 会员价 would concern; without the card its absence below
    // would prove little.
    world: ({ accounts }) => void (accounts.all[0].holdsCard = true),
  })
  await phone.sees(/\d+积分\+￥[\d.]+元/)
  await phone.tap('立即兑换')
  await phone.tap('草莓茶裙')
  await phone.tap('单只')
  expect(phone.text()).not.toContain('会员价')
  await phone.tap('立即兑换')
  await phone.arrives(CHECKOUT.path)
})

test('what is sold out, forbidden or in a closed shop is not exchanged', async () => {
  const phone = await open('/plugins/integral_mall/goods/goods?goods_id=20008')
  await phone.sees('已售罄')
  expect(phone.text()).not.toContain('立即兑换')
  void phone.page().$pages.open('/plugins/integral_mall/coupon/coupon', { id: 4 })
  await phone.sees('已兑完')
  expect(phone.text()).not.toContain('立即兑换')

  const other = await open('/plugins/integral_mall/goods/goods?goods_id=20002')
  await other.sees('立即兑换')
  // Changes the page's own copy of the goods, so the very next tap meets the refusal without
  // loading again.
  other.page().goods.buy_goods_auth = 0
  await other.tap('立即兑换')
  await other.sees('您暂无权限购买该商品')
  // The shop closes while the goods page is open. Going away and back is what makes the page take
  // notice.
  other.world.shops.all[0].is_open = 2
  void other.page().$pages.open(START)
  await other.arrives(START)
  await other.page().$pages.back()
  await other.sees('打烊')
  expect(other.text()).not.toContain('立即兑换')
})
