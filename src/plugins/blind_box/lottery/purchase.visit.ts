/*
 * Checks the buy sheet from the first tap on a count to the prizes: payment in money or points,
 * draws owned from before, coupons, agreement, proof of identity and all that may change behind an
 * open sheet. The simulated world holds the truth about orders, boxes and purses, and the page
 * must follow it. Tests change that world or spoil single answers at a chosen moment, then check
 * that nobody pays for something they were not shown, pays twice or misses a result. The order of
 * steps therefore matters: a change made before the sheet has its price tests something else than
 * one made after it.
 */
import { expect, test } from 'vitest'
import { drawPages, saleStates } from '@/domain/draws/series'
import type { Series } from '../../../../service/world/draws/series'
import { atBox, boxOn, draw, me, redeem, series } from '../../../../tests/draw-page'
import { visit, type Visit, type VisitOptions } from '../../../../tests/visit'

/** A collector without points, in front of box 1 of the first series with the buy sheet open for one draw. */
async function aboutToPay() {
  const phone = await visit('/plugins/blind_box/lottery/lottery?series_id=1&box_id=1', {
    as: 'collector',
    storage: { agree: true },
    // With no points the full 59.00 is due in money; a collector who keeps their points sees ￥0.00
    // instead.
    world: ({ accounts, books }) => {
      books.open(accounts.all[0], { points: 0 })
    },
  })
  await phone.tap('岚×1')
  await phone.sees('￥59.00')
  return phone
}

const SOLD_OUT = 18

const paidOrders = (phone: Visit) => phone.world.lottery.orders.of(me(phone)).filter(({ state }) => state === 'done')
/**
 * Reads what the page believes is left. The world's own count is boxOn(phone).remain, and the two
 * may differ on purpose while prizes are being shown.
 */
const left = (phone: Visit) => phone.page().draw.box.cardRemain
const shownPrizes = (phone: Visit) => phone.page().draw.result.resultList.length

/**
 * Needs an open sheet that shows its price, and stops at the paying app, so that the caller
 * decides how it answers. The total must match the question exactly, with two decimals.
 */
async function pay(phone: Visit, total = '59.00') {
  await phone.tap('立即支付')
  await phone.sees(`是否确认支付${total}元`)
  await phone.tap('支付')
}

test('paid in Alipay: the prize is shown, and only then has the box one less', async () => {
  const phone = await aboutToPay()
  const loads = phone.asked('blind_box.boxes').length
  // Nobody has asked for the box, nor hears that its answer got lost.
  phone.behaves('blind_box.boxes', 'lost', 1)
  await pay(phone)
  await phone.tap('确认付款')
  await phone.until(() => shownPrizes(phone))
  // Beyond the loads counted at the start there must be two more: the one that got lost and its
  // repetition. Only then does the text without 网络 show that the failure stayed silent.
  await phone.until(() => phone.asked('blind_box.boxes').length > loads + 1)
  expect(phone.text()).not.toContain('网络')
  // The new count may be known by now, but it is kept back until the prizes are closed, since it
  // would give the draw away.
  expect(left(phone)).toBe(80)
  await phone.tap('收下')
  await phone.until(() => left(phone) < 80)
  expect(phone.asked('order.pay')).toHaveLength(1)
})

test('“全收” takes the last box to its end, but for what others have bought before', async () => {
  const phone = await visit('/plugins/blind_box/lottery/lottery?series_id=1&box_id=1', {
    as: 'collector',
    storage: { agree: true },
    world({ accounts, books, lottery }) {
      const { boxes, pools } = lottery
      // The first box is the one that is kept; with all others removed it becomes the last of the
      // series.
      const [last, ...others] = boxes.numbers(boxes.seriesOf(1)).map((id) => boxes.boxOf(1, id))
      pools.remove(others)
      boxes.leave(last, { D: 8 })
      books.open(accounts.all[0], { points: 0 })
    },
  })
  await phone.sees('剩余8/80个')
  const { orders, crowd } = phone.world.lottery
  phone.world.books.open(crowd[0], { points: 20_000 })
  const ahead = { kind: 'chances', series: boxOn(phone).series, count: 2, times: 1, coupon: 0, usePoints: true } as const
  orders.pay(orders.create(crowd[0], ahead), 'outside')
  await phone.tap('全收')
  // Eight are left, but two are owed to somebody who bought ahead: 6 × 59.00 = 354.00.
  await phone.sees('￥354.00')
  await pay(phone, '354.00')
  await phone.tap('确认付款')
  await phone.until(() => shownPrizes(phone))
  expect(boxOn(phone).remain).toBe(0)
  // Whoever brings the last box to its end also receives the prize of the tier Last.
  expect(paidOrders(phone)[0].draw?.won.map(({ prize }) => prize.tier)).toContain('Last')
})

test.each([
  ['no answer', '付款后无回应'],
  ['a late answer', '付款后回应很慢'],
])('paid, but Alipay gives %s: the servers know', async (_, choice) => {
  const phone = await aboutToPay()
  await pay(phone)
  await phone.tap(choice)
  // The paying app confirmed nothing in time, so the prizes can only come from asking the servers.
  await phone.until(() => shownPrizes(phone))
})

test('boxes that the merchant makes anew are shown at once, and nobody draws from one that they have not seen', async () => {
  const phone = await atBox(series.classic, 1)
  const { lottery } = phone.world
  const renew = () => lottery.pools.renew(boxOn(phone).series, 5)
  lottery.buy(lottery.crowd[0], boxOn(phone), 3)
  await phone.sees('剩余77/80个')
  renew()
  await phone.sees('第1/5箱 剩余80/80个')

  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  // With this answer held back the page still shows the old box when the order is sent, and the
  // servers have to notice the difference.
  const release = phone.holds('blind_box.boxes')
  renew()
  await phone.tap('立即兑换')
  await phone.sees('该箱赏品或玩法已更新，请重新确认')
  expect(paidOrders(phone)).toEqual([])
  release()
  await phone.settles()
  // Once the new box has been loaded the same sheet is good again; one draw from a full box leaves
  // 79.
  await redeem(phone)
  expect(boxOn(phone).remain).toBe(79)
})

test('nobody pays for a bonus that the merchant has taken away behind their sheet', async () => {
  const BONUS = { sure: true, of: { 1: 1 }, most: 0 }
  // void drops the value of the assignment, so that world returns nothing.
  const phone = await atBox(series.classic, 1, { world: ({ series: [first] }) => void (first.bonus = BONUS) })
  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  const { series: one } = boxOn(phone)
  one.bonus = undefined
  phone.world.lottery.boxes.review(one, true)
  // The page has had time to hear of the change before the tap, and the order must still be
  // confirmed anew rather than go through.
  await phone.settles()
  await phone.tap('立即兑换')
  await phone.sees('该箱赏品或玩法已更新，请重新确认')
  expect(paidOrders(phone)).toEqual([])
  await redeem(phone)
})

test('a series that was taken down leads away once the last prizes have been seen', async () => {
  const phone = await atBox(series.classic, 1)
  await phone.tap('岚×1')
  phone.refuses('blind_box.boxes', '该系列不存在或已下架')
  await redeem(phone)
  await phone.settles()
  // By now the box has been asked for again and refused, so the missing message below means that
  // it is kept back, not that it has yet to come.
  await phone.until(() => phone.asked('blind_box.boxes').length > 1)
  expect(phone.text()).not.toContain('已下架')
  await phone.tap('收下')
  await phone.sees('该系列不存在或已下架')
})

test('whoever stands before an empty box sees that there are new ones', async () => {
  const phone = await atBox(SOLD_OUT)
  await phone.sees('该系列已售罄')
  phone.world.lottery.pools.add(boxOn(phone).series, 3)
  await phone.misses('该系列已售罄')
  await phone.tap('下一箱')
  // Three boxes were added and there are now five, so the two empty ones still count, and the next
  // box to draw from is the third.
  await phone.sees('第3/5箱 剩余80/80个')
})

test('nobody who was about to draw from a box pays for another one once the merchant has thrown it away', async () => {
  const phone = await atBox(series.classic, 3)
  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  phone.world.lottery.pools.remove([boxOn(phone)])
  await phone.sees('第3箱已撤下')
  await phone.sees(/第1\/\d+箱/)
  expect(draw(phone).purchase.state.buyModalVisible).toBe(false)
  // The query has to follow to the box that is now shown, or later requests would still name the
  // one that was removed. It holds text, hence '1'.
  expect(draw(phone).query.box_id).toBe('1')
})

test('a cancelled payment draws nothing, and the sheet offers to pay again', async () => {
  const phone = await aboutToPay()
  await pay(phone)
  await phone.tap('取消付款')
  // While the payment is busy a second attempt could be ignored, so the sheet has to be free
  // before the next tap.
  await phone.until(() => !phone.page().draw.purchase.payment.state.busy)
  expect(paidOrders(phone)).toHaveLength(0)
  await pay(phone)
  await phone.tap('确认付款')
  await phone.until(() => shownPrizes(phone))
})

test('two quick taps make one order', async () => {
  const phone = await aboutToPay()
  const { purchase } = phone.page().draw
  // The calls are not awaited, so the second starts while the first is still under way; the third
  // comes after the question was confirmed. All of them have to end in one order.
  void purchase.createdOrder('pay')
  void purchase.createdOrder('pay')
  await phone.tap(/^支付$/)
  void purchase.createdOrder('pay')
  await phone.tap('确认付款')
  await phone.until(() => shownPrizes(phone))
  expect(phone.asked('order.create_order')).toHaveLength(1)
})

test('ways to pay that did not come with the page come with the sheet', async () => {
  const phone = await visit('/plugins/blind_box/index/index', { as: 'collector', storage: { newcomer_tips: false } })
  phone.behaves('new_recharge.get_payments', 'lost', 1)
  // Not awaited, because the page opens while its question about ways to pay is being lost.
  void phone.page().$pages.open('/plugins/blind_box/lottery/lottery?series_id=1&box_id=1')
  await phone.until(() => phone.asked('new_recharge.get_payments').length)
  // Opening the sheet has to ask for the ways to pay again, as the only answer so far never
  // arrived.
  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.methods.pay_type, 'no way to pay')
})

test('a way to pay that the merchant has stopped meanwhile leaves the sheet', async () => {
  const phone = await aboutToPay()
  // Emptied after the sheet has shown its way to pay, so the page learns of it only when it tries
  // to use it.
  phone.world.payAccounts.option.app.app_ali_pay_ids = []
  await pay(phone)
  await phone.sees('商家暂未开通现金支付')
  expect(paidOrders(phone)).toHaveLength(0)
})

test('points that did not come with the sheet come with the price, and can be kept', async () => {
  const phone = await atBox(series.classic)
  phone.behaves('blind_box.user_info', 'lost', 1)
  await phone.tap('岚×3')
  // The request for the points was lost, yet the price comes out as nothing: the points came along
  // with it.
  await phone.sees('￥0.00')
  await phone.tap('积分：')
  await phone.tap('不使用积分')
  await phone.tap('确认')
  // Without points three draws cost 3 × 59.00 = 177.00, and the same count and sum must appear on
  // the page for buying in advance.
  await phone.sees('￥177.00')

  // Also for draws that are bought in advance, as many as were chosen here.
  await phone.tap('买来以后再开')
  await phone.arrives('/plugins/blind_box/buy-blind-box/buy-blind-box')
  await phone.sees('购买3个，合计 ￥177.00')
})

test('a lost answer is asked for again: one order, one payment, one result', async () => {
  const phone = await aboutToPay()
  // A lost answer means that the servers did the work and only the reply is missing. Asking again
  // must therefore find the same order instead of making a second one.
  phone.behaves('order.create_order', 'lost', 1)
  phone.behaves('order.pay', 'lost', 1)
  phone.behaves('order.get_result', 'unreachable', 2)
  await pay(phone)
  // Two questions go unanswered, so the third is the first that can bring the result.
  await phone.until(() => phone.asked('order.get_result').length > 2)
  expect(phone.world.lottery.orders.of(me(phone))).toHaveLength(1)
})

/** The collector in front of a box, with draws that were bought earlier. The series may have left the shelf meanwhile. */
const withDraws = (count: number, changes: Partial<Series> = {}, options: VisitOptions = {}) =>
  atBox(series.classic, 1, {
    ...options,
    // Stands after the spread, so a world given in options is replaced by this one.
    world({ accounts: { all }, lottery: { orders, boxes } }) {
      const bought = boxes.seriesOf(series.classic)
      const choice = { kind: 'chances', series: bought, count, times: 1, coupon: 0, usePoints: true } as const
      // With a count of 0 nothing is bought, and the box is opened by somebody who owns no draws.
      if (count) orders.pay(orders.create(all[0], choice), 'outside')
      // Comes after the purchase, so the draws are bought under the old terms and the changes meet
      // somebody who already owns them.
      Object.assign(bought, changes)
    },
  })

test.each([
  ['as many as asked for', 3, ['确认使用', '使用'], 0, {}],
  ['more', 5, ['确认使用', '使用'], 2, {}],
  ['fewer', 2, ['确定开盒'], 0, {}],
  ['some of a series that has left the shelf', 3, ['确认使用', '使用'], 0, { closesAt: 1 }],
  ['some of a series that is announced anew', 3, ['确认使用', '使用'], 0, { status: saleStates.announced }],
])('somebody who owns %s opens those, and pays nothing', async (_, owned, steps, left, changes) => {
  const phone = await withDraws(owned, changes)
  const before = me(phone).purse.points
  await phone.tap('岚×3')
  for (const step of steps) await phone.tap(step)
  await phone.until(() => draw(phone).result.lottreyResultVisible)
  expect(me(phone).purse.points).toBe(before)
  // The name left is a column of the table here and hides the helper above. With five owned and
  // three opened, two remain.
  expect(phone.world.lottery.orders.chances(me(phone), boxOn(phone).series)).toBe(left)
  // Never more than was asked for and never more than is owned: five owned open three, two owned
  // open two.
  expect(boxOn(phone).drawn).toBe(Math.min(owned, 3))
})

test('draws that were opened on another phone are no longer offered', async () => {
  const phone = await withDraws(5)
  await phone.tap('岚×3')
  await phone.sees('共5个')
  // Takes three of the five behind the open sheet, so the page still offers three when only two
  // are there.
  phone.world.lottery.orders.openChances(me(phone), boxOn(phone), 3, [])
  await phone.tap('确认使用')
  await phone.tap('使用')
  await phone.sees('未开盲盒数量不足')
  await phone.sees('剩余2个未开盲盒不足3个')
  await phone.tap('确定开盒')
  await phone.until(() => draw(phone).result.lottreyResultVisible)
  expect(phone.world.lottery.orders.chances(me(phone), boxOn(phone).series)).toBe(0)
})

test('nobody is asked to pay while it is not known whether they own draws', async () => {
  const phone = await withDraws(3, {}, { behaves: { 'order.check_chance': 'lost' } })
  await phone.tap('岚×3')
  await phone.sees('重新计算')
  // The price is not even asked for: whoever might own draws must not be shown a sum to pay.
  expect(phone.asked('order.trail')).toEqual([])
  // Whoever waits needs no tap: it is asked for until it is there.
  phone.recovers('order.check_chance')
  await phone.tap('确认使用')
  await phone.tap('使用')
  await phone.until(() => draw(phone).result.lottreyResultVisible)
})

test('whoever never heard what was in their boxes sees that first, and opens no others unseen', async () => {
  const phone = await withDraws(5)
  phone.timeFlies()
  // The servers open the boxes each time they are asked, as far as the page can tell, but the
  // answer stays away until it recovers below.
  phone.behaves('order.open_box', 'lost')
  await phone.tap('岚×3')
  await phone.tap('确认使用')
  await phone.tap('使用')
  await phone.sees('结果确认中')
  phone.recovers('order.open_box')
  // The app finds out by itself: a tap may come before or after that.
  await phone.until(() => draw(phone).result.lottreyResultVisible)
  // Three shown and three drawn: asking again returned the first opening and did not use up the
  // other two draws.
  expect([draw(phone).result.count, boxOn(phone).drawn]).toEqual([3, 3])
  await phone.tap('收下')
  await phone.tap('岚×1')
  // Five were owned and three opened, so exactly two are still offered.
  await phone.sees('2个')
})

test('once the owned draws are opened, "once more" sells as many as the box offers at once', async () => {
  const phone = await withDraws(2)
  await phone.tap('岚×3')
  await phone.tap('确定开盒')
  await phone.until(() => draw(phone).result.lottreyResultVisible)
  await phone.tap('再来一次')
  // Two draws were opened, but two is not a count that the box sells at once, so "once more"
  // offers one. Together with it three are drawn in the end.
  await phone.sees('买1个')
  await redeem(phone)
  expect(boxOn(phone).drawn).toBe(3)
})

test.each([
  ['has left the shelf', { closesAt: 1 }, '该系列已下架'],
  ['was called sold out by the merchant', { status: saleStates.soldOut }, '该系列已售罄'],
  ['has closed for today', { hours: { days: [], times: [['01:00', '02:00']] } }, '该系列仅在每天 01:00-02:00开抽'],
])('once a series %s, nothing more of it is sold', async (_, change, word) => {
  const phone = await atBox(series.classic, 1, {
    world: ({ lottery }) => void Object.assign(lottery.boxes.seriesOf(series.classic), change),
  })
  await phone.tap('岚×1')
  await phone.sees(word)
  // No total is asked for either, so the refusal comes before there is anything to confirm.
  expect(phone.asked('order.trail')).toHaveLength(0)
})

test.each(['ios', 'android'] as const)(
  'on %s, whoever leaves the question about too few draws has chosen nothing',
  async (platform) => {
    const phone = await withDraws(2, {}, { platform })
    await phone.tap('岚×3')
    await phone.sees('剩余2个未开盲盒不足3个')
    await phone.back()
    await phone.misses('剩余2个未开盲盒不足3个')
    // The step back closes the question and not the page. The route is given without the leading
    // slash that the page's path has.
    expect(phone.route()).toBe(drawPages.box.slice(1))
    // The question must come again; had the step back counted as an answer, the tap would lead
    // somewhere else.
    await phone.tap('岚×3')
    await phone.tap('去购买')
    await phone.arrives('/plugins/blind_box/buy-blind-box/buy-blind-box')
  },
)

test('once nothing more is sold, whoever owns too few draws is not sent to buy more', async () => {
  const phone = await withDraws(2, { closesAt: 1 })
  await phone.tap('岚×3')
  await phone.sees('剩余2个未开盲盒不足3个')
  // Too few draws can still be opened, but the way to buy more is left out, as the series no
  // longer sells any.
  expect(phone.text()).not.toContain('去购买')
  await phone.tap('取消')
  await phone.misses('剩余2个未开盲盒不足3个')
  expect(phone.route()).toBe(drawPages.box.slice(1))
})

test('an answer without its data is none: there is no price to confirm until one has come', async () => {
  const phone = await atBox(series.classic)
  for (const endpoint of ['order.check_chance', 'blind_box.user_info', 'order.trail'] as const)
    phone.behaves(endpoint, { data: null })
  await phone.tap('岚×1')
  await phone.sees('重新计算')
  // The waiting text has to end as well: an empty answer counts as a failure and not as one that
  // is still to come.
  await phone.misses('计算中')
  await phone.misses('共0')
  expect(phone.text()).not.toMatch(/undefined|NaN/)
  // The endpoint blind_box.user_info stays without data; the price alone must be enough to bring
  // the points, which the ￥0.00 below shows.
  for (const endpoint of ['order.check_chance', 'order.trail'] as const) phone.recovers(endpoint)
  await phone.tap('重新计算')
  await phone.sees('￥0.00')
})

test.each([
  ['岚×3', 3, 1],
  ['全收', 3, 3],
])('%s is no longer offered once others have taken what it needs', async (button, left, taken) => {
  // In the first case one of three is taken, and two are too few for a count of three. In the
  // second all three go, and nothing is left to take.
  const phone = await atBox(series.classic, 1, {
    world: ({ lottery }) => lottery.boxes.leave(lottery.boxes.boxOf(series.classic, 1), { D: left }),
  })
  await phone.tap(button)
  await phone.sees('￥0.00')
  phone.world.lottery.buy(phone.world.lottery.crowd[0], boxOn(phone), taken)
  await phone.sees('余量不足')
  await phone.misses('立即兑换')
})

test('a total that has changed meanwhile is shown again before anybody pays it', async () => {
  const phone = await atBox(series.classic)
  await phone.tap('岚×1')
  await phone.sees('￥0.00')
  // The purse shrinks behind a sheet that shows nothing to pay. The 900 points are worth 9.00, so
  // 59.00 becomes 50.00.
  phone.world.books.open(me(phone), { points: 900 })
  await phone.tap('立即兑换')
  await phone.sees('价格已变化，请重新确认')
  await phone.sees('￥50.00')
  await phone.sees('共900')
  // Not even an unpaid order may remain from the attempt at the old total.
  expect(phone.world.lottery.orders.of(me(phone))).toHaveLength(0)
})

test('a price that was changed since the page was opened is the same everywhere', async () => {
  const phone = await atBox(series.classic)
  // Changed in the world without announcing it, so the new price can only reach the page with the
  // answers that the sheet asks for.
  boxOn(phone).series.price = 6900
  await phone.tap('岚×1')
  await phone.sees('单价 69.00')
  await phone.misses('￥59')
})

test('a price that the merchant changes behind the open sheet is the one that its total is worked out from', async () => {
  const phone = await atBox(series.classic)
  await phone.tap('岚×1')
  await phone.sees('￥0.00')
  const { series: one } = boxOn(phone)
  // Both the amount and what it is paid in change at once; 6900 is shown as 69 points, and the
  // total must not mix the old one with the new.
  Object.assign(one, { price: 6900, inPoints: true })
  phone.world.lottery.boxes.review(one, true)
  await phone.sees('单价 69 积分')
  await phone.sees('合计 69积分')
})

test('a series for points takes nothing else, and never more than the person was shown', async () => {
  const phone = await atBox(series.classic, 1, {
    world({ lottery, payAccounts }) {
      lottery.boxes.seriesOf(series.classic).inPoints = true
      // Where nothing is paid with money, nobody needs a way to do that.
      payAccounts.option.app.app_ali_pay_ids = []
    },
  })
  const before = me(phone).purse.points
  await phone.tap('岚×3')
  await phone.sees('合计 177积分')
  expect(phone.text()).not.toMatch(/优惠券|支付宝|￥0/)
  // Changed after the total was shown: three draws rise from 177 to 207 points, and the first tap
  // must spend nothing.
  boxOn(phone).series.price = 6900
  await phone.tap('立即兑换')
  await phone.sees('价格已变化，请重新确认')
  await phone.sees('合计 207积分')
  await phone.sees('单价 69 积分')
  await redeem(phone)
  // The purse loses the total that was confirmed second, once.
  expect(before - me(phone).purse.points).toBe(207)
})

test('the agreement can be read without choosing anew, and is found where it is missing', async () => {
  const phone = await atBox(series.classic, 1, { storage: { agree: false } })
  await phone.tap('岚×3')
  await phone.tap('立即兑换')
  await phone.sees('请勾选同意《用户购买协议》')
  // This text leads to the article and must not tick the box; the agreement itself is given with
  // 同意协议 after coming back.
  await phone.tap('同意《用户购买协议》')
  await phone.arrives('/pages/article/article-detail/article-detail')
  await phone.back()
  await phone.tap('同意协议')
  await phone.tap('立即兑换')
  await phone.until(() => draw(phone).result.lottreyResultVisible)
  // The count of three has outlived both the refused order and the visit to the agreement.
  expect(boxOn(phone).drawn).toBe(3)
})

test('prizes go to people who have proven who they are; after that the same sheet pays, with what was chosen', async () => {
  const phone = await atBox(series.classic, 1, { as: 'newcomer' })
  const [, newcomer] = phone.world.accounts.all
  phone.world.books.open(newcomer, { points: 10_000 })
  await phone.tap('岚×1')
  await phone.tap(/优惠券 有1张可用/)
  // The coupon is chosen before the identity is asked for, so that its survival can be checked
  // after the detour.
  await phone.tapOn('.coupon-picker__tick')
  await phone.sees('优惠券Id')
  await phone.tap('立即兑换')
  await phone.sees('首次消费前需验证您的身份信息')
  expect(phone.text()).not.toContain('退出登录')
  // The question stops the purchase before any order is made, so nothing is left half paid.
  expect(phone.world.lottery.orders.of(newcomer)).toHaveLength(0)
  await phone.tap('去认证')
  await phone.arrives('/plugins/blind_box/real-name/index')
  // Stands in for filling in the form: the world learns the name, and the store puts the question
  // away, as the page would otherwise still ask.
  newcomer.realName = '小南'
  phone.page().$store.commit('user/showRealNameModal', false)
  await phone.back()
  await phone.sees('优惠券Id')
  await phone.tap('立即兑换')
  await phone.until(() => draw(phone).result.lottreyResultVisible)
})

test('once the chosen coupon has ended, no other that has ended is promised', async () => {
  const phone = await atBox(series.classic, 1, { as: 'newcomer' })
  const { accounts, coupons } = phone.world
  const [, newcomer] = accounts.all
  newcomer.realName = '小南'
  coupons.give(newcomer.id, 2)
  await phone.tap('岚×1')
  await phone.tap(/优惠券 有2张可用/)
  await phone.tapOn('.coupon-picker__tick')
  // The chosen coupon takes off 5.00, 59.00 to 54.00.
  await phone.sees('￥54.00')
  // Ends every coupon of the newcomer, not just the chosen one, while the sheet still counts on
  // them. After the refusal the count of usable ones has to fall to none instead of offering the
  // second.
  for (const coupon of coupons.of(newcomer.id)) coupon.end = Date.now() - 1
  await pay(phone, '54.00')
  await phone.sees('该优惠券不可用于本次购买，请重新选择')
  await phone.sees('优惠券 暂无可用 >')
})
