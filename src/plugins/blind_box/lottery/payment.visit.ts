/*
 * Drives the lottery page on a simulated phone and checks that what was paid for reaches its owner
 * through restarts, lost answers, a change of account and a paying app that stays silent. A
 * collector without points enters from the home, goes through the buy sheet, and each test then
 * holds, falsifies or restores the answers of single endpoints. Whether something was paid is read
 * from the orders of the simulated world, whether it was shown from the state of the page, so the
 * two can be compared. A test that restarts the app first waits for the paid order, since before
 * that there is no result to recover.
 */
import { expect, test, vi } from 'vitest'
import { drawPages } from '@/domain/draws/series'
import { phone as kit } from '@/kit'
import { draw, me } from '../../../../tests/draw-page'
import { visit, type Visit, type VisitOptions } from '../../../../tests/visit'

const CLASSIC = 1
const ENDLESS = 3
const HOME = '/plugins/blind_box/index/index'
const at = (series: number) => `${series === ENDLESS ? drawPages.infinite : drawPages.box}?series_id=${series}&box_id=1`

/** A collector without points, who comes from the home. */
async function shopping(series = CLASSIC, options: VisitOptions = {}) {
  const phone = await visit(HOME, {
    as: 'collector',
    ...options,
    storage: { agree: true, newcomer_tips_infinite: false },
    // Both storage and world stand after the spread, so options cannot replace them; as, delay and
    // behaves can be given. Without points the price is not covered, and the sheet has to ask for
    // money, which pay relies on.
    world: ({ accounts, books }) => books.open(accounts.all[0], { points: 0 }),
  })
  await phone.page().$pages.open(at(series))
  await phone.sees('岚×1')
  return phone
}

/**
 * Needs the box on screen with no sheet in front. The last tap answers the paying app; a falsy
 * choice leaves it out, for tests in which that app never answers or never opens.
 */
async function pay(phone: Visit, choice = '确认付款') {
  await phone.tap('岚×1')
  await phone.tap('立即支付')
  // The anchors match the confirming button alone; without them the text of 立即支付 would match as
  // well.
  await phone.tap(/^支付$/)
  if (choice) await phone.tap(choice)
}

const orders = (phone: Visit) => phone.world.lottery.orders.of(me(phone))
const paid = (phone: Visit) => orders(phone).filter(({ state }) => state === 'done').length
/**
 * The optional chaining keeps the wait going while there is no page or no draw yet, as can happen
 * right after a restart.
 */
const seesPrizes = (phone: Visit) => phone.until(() => phone.page()?.draw?.result.lottreyResultVisible, 'no prizes')

/**
 * Has three outcomes: undefined while there are no tabs, false while they exist but are hidden,
 * true once they can be seen. Comparing with false therefore asks for a box that is loaded and
 * still covered.
 */
const seesBox = (phone: Visit) => phone.element.querySelector('.prize-tabs__head')?.checkVisibility({ visibilityProperty: true })

async function close(phone: Visit) {
  await phone.tap('收下')
  await phone.until(() => !draw(phone).result.lottreyResultVisible)
}

/** The next purchase asks for money, and brings prizes of its own. */
async function buysAnew(phone: Visit) {
  const before = paid(phone)
  await pay(phone)
  await seesPrizes(phone)
  expect(paid(phone)).toBe(before + 1)
}

test('whoever paid before the phone ended the app sees the prizes first, until they have been closed once', async () => {
  const phone = await shopping()
  // The payment goes through while its result is held back, so the app is restarted without having
  // heard of any prizes.
  const release = phone.holds('order.get_result')
  await pay(phone)
  await phone.until(() => paid(phone))
  // The second round restarts with the prizes shown but not closed: showing them must not count as
  // having seen them.
  for (const _ of ['paid', 'shown while another app was in front']) {
    await phone.restart(at(CLASSIC))
    release()
    await seesPrizes(phone)
    // What is gone from the box would tell them.
    await phone.until(() => seesBox(phone) === false)
  }
  await close(phone)
  await phone.until(() => seesBox(phone))
  await phone.restart(at(CLASSIC))
  await phone.sees('岚×1')
  await buysAnew(phone)
})

test.each([CLASSIC, ENDLESS])(
  'series %i tells nothing of a draw before its prizes are seen, however late the bank is',
  async (series) => {
    const phone = await shopping(series)
    // The real answer passes until an order is paid; from then on 203 stands for a result that is
    // still pending.
    phone.behaves('order.get_result', (answer) => (paid(phone) ? { code: 203, msg: '', data: null } : answer))
    await pay(phone)
    await phone.until(() => paid(phone))
    await phone.restart(at(series))
    await phone.sees('您有一笔抽赏正在确认')
    // Nobody can pay twice, nor read in the box what is gone.
    expect(phone.text()).not.toMatch(/岚×|剩余|[A-Z]赏/)
    for (const list of ['中赏记录', '统计']) {
      // Waiting until the list has settled matters, because a name that is merely not loaded yet
      // would pass as absent.
      await phone.tap(list)
      await phone.settles()
      expect(phone.text()).not.toContain('盲盒收藏家')
      await phone.back()
    }
    // Nothing is tapped after this, so the page has to ask for the result again by itself.
    phone.recovers('order.get_result')
    await seesPrizes(phone)
    await close(phone)
    await phone.sees('岚×1')
    expect(paid(phone)).toBe(1)
  },
)

test('over a slow network the prizes still come before the box, and stay until they are closed', async () => {
  const phone = await shopping(ENDLESS, { delay: 120 })
  const release = phone.holds('order.get_result')
  await pay(phone)
  await phone.until(() => paid(phone))
  await phone.restart(at(ENDLESS))
  release()
  await seesPrizes(phone)
  // Answers that are still under way arrive here, and none of them may put the prizes away.
  await phone.settles()
  await close(phone)
  await phone.sees('岚×1')
})

test('whoever has paid hears of it, also when nobody could tell the app who they are', async () => {
  const phone = await shopping(CLASSIC, { behaves: { 'user.user_info': 'unreachable' } })
  phone.behaves('order.get_result', 'unreachable')
  await pay(phone, '付款后无回应')
  await phone.until(() => paid(phone))
  phone.recovers('user.user_info')
  // The network is still bad when the app comes up again.
  phone.behaves('order.get_result', 'unreachable', 3)
  await phone.restart(at(CLASSIC))
  await seesPrizes(phone)
})

test('prizes wait for their owner, whoever else uses the phone', async () => {
  const phone = await shopping()
  const release = phone.holds('order.get_result')
  await pay(phone)
  await phone.until(() => paid(phone))
  const [collector, newcomer] = phone.world.accounts.all
  const asked = () => phone.asked('order.get_result').length
  // Only the stored token changes, so the restarted app comes up as the newcomer while the
  // collector's order is still unseen.
  kit.storage.set('_USER_ACCESS_TOKEN', newcomer.token)
  const before = asked()
  release()
  await phone.restart(at(CLASSIC))
  // A second check_chance shows that the restarted page has got as far as asking about draws;
  // counting get_result any earlier would prove nothing.
  await phone.until(() => phone.asked('order.check_chance').length > 1)
  expect(asked()).toBe(before)
  kit.storage.set('_USER_ACCESS_TOKEN', collector.token)
  await phone.restart(at(CLASSIC))
  await seesPrizes(phone)
})

test('a paying app that says nothing keeps nobody: they may leave, or pay anew', async () => {
  const phone = await shopping()
  // The promise never settles, and it serves one call only: the next request reaches the real
  // cashier again.
  vi.spyOn(kit.cashier!, 'requestPayment').mockReturnValueOnce(new Promise(() => {}))
  await pay(phone, '')
  await phone.until(() => phone.asked('order.pay').length)
  // The page has to give up waiting by itself, as the promise is still pending.
  await phone.until(() => !draw(phone).purchase.payment.state.busy)
  await phone.tap('立即支付')
  await phone.tap(/^支付$/)
  await phone.tap('确认付款')
  await seesPrizes(phone)
  expect(paid(phone)).toBe(1)
  await close(phone)

  vi.spyOn(kit.cashier!, 'requestPayment').mockReturnValueOnce(new Promise(() => {}))
  await pay(phone, '')
  // Two requests to pay were made above, so only a third one belongs to this purchase.
  await phone.until(() => phone.asked('order.pay').length > 2 && !draw(phone).purchase.payment.state.busy)
  await phone.back()
  await phone.back()
  await phone.arrives(HOME)
})

test('a lost answer to the payment brings the bill after all, and without one nobody is promised anything', async () => {
  const phone = await shopping()
  phone.behaves('order.pay', 'lost', 2)
  await pay(phone)
  await seesPrizes(phone)
  await close(phone)
  // A success without data holds no bill, so the paying app has nothing to open and pay is called
  // without a last choice.
  phone.behaves('order.pay', { code: 200, data: null })
  await pay(phone, '')
  await phone.sees('网络开了会儿小差')
  await phone.until(() => !draw(phone).purchase.payment.state.busy)
  expect(phone.text()).not.toMatch(/赏袋，|结果确认中/)
  phone.recovers('order.pay')
  await phone.tap('立即支付')
  await phone.tap(/^支付$/)
  await phone.tap('确认付款')
  await seesPrizes(phone)
  expect(paid(phone)).toBe(2)
})

test('prizes that come late, by whichever way, are shown once, and a new purchase is a new one', async () => {
  const phone = await shopping()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], shouldAdvanceTime: true })
  phone.behaves('order.get_result', (answer) => (paid(phone) ? { code: 200, msg: '', data: null } : answer))
  await pay(phone)
  await phone.until(() => paid(phone))
  // Each check moves the clock on by a second, so the page's patience runs out without the test
  // waiting for it in real time.
  await phone.until(() => {
    vi.advanceTimersByTime(1000)
    return phone.text().includes('支付成功，开出的赏品会自动放入赏袋')
  }, 'nobody is told')
  await phone.tap('确定')
  phone.recovers('order.get_result')
  const [order] = orders(phone)
  const push = () =>
    phone.world.live.toViewer(me(phone).id, CLASSIC, 1, {
      cmd: 'lotteryResult',
      data: { status: 200, msg: '', pay_id: order.id },
    })
  push()
  await seesPrizes(phone)
  push()
  await close(phone)
  // The same order is announced before, during and after its prizes are shown. If this last
  // message opened them again, they would stand in the way of the next purchase.
  push()
  await buysAnew(phone)
})

test('paid in WeChat: a lost answer loses no prizes, and "once more" draws as many again', async () => {
  const phone = await shopping(ENDLESS)
  const { lottery } = phone.world
  const series = lottery.boxes.seriesOf(ENDLESS)
  const choice = { kind: 'draw', series, count: 3, times: 1, coupon: 0, usePoints: false } as const
  // The order is made directly in the world, and the page learns of it only through the pay_id in
  // para_jump. The 3 that "once more" offers can thus come from nowhere but the order.
  const { id } = lottery.orders.create(me(phone), choice, { box: lottery.boxes.boxOf(ENDLESS, 1) })
  phone.behaves('blind_box.pay_data_wx', 'lost', 1)
  phone.behaves('blind_box.lottery_result', 'unreachable', 3)
  void phone
    .page()
    .$pages.open(drawPages.infinite, { series_id: ENDLESS, para_jump: JSON.stringify({ pay_id: id, appid: 'wx' }) })
  await phone.tap('确认付款')
  await seesPrizes(phone)
  await phone.tap('再来一次')
  await phone.sees('买3个')
})

test('a card goes with its order, also when the app begins anew before anybody knows what it brought', async () => {
  const phone = await shopping(ENDLESS)
  const cards = () => phone.world.lottery.props.of(me(phone).id).length
  const before = cards()
  const release = phone.holds('order.get_result')
  await phone.tap('岚×1')
  await phone.tap('道具卡')
  await phone.tap('一成返还卡')
  await phone.tap('立即支付')
  await phone.tap(/^支付$/)
  await phone.tap('确认付款')
  await phone.until(() => paid(phone))
  await phone.restart(at(ENDLESS))
  release()
  await phone.sees(/道具卡已使用，返还\d+积分/)
  await seesPrizes(phone)
  expect(cards()).toBe(before - 1)
})
