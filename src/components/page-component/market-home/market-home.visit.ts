/*
 * Walks through the market home as a person would, with the servers played by a world that each
 * visit brings along. The tests steer that world by holding, refusing or breaking single answers,
 * then look at the page and at the list of what it asked. That list grows over a whole visit, so
 * expected counts include the requests made while the page opened.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { readDate } from '@/domain/dates'
import { emptyPage, visit, type Visit } from '../../../../tests/visit'

// Runs after a failed test too, so the faked clock of the rolls can't leak into the next one.
afterEach(() => vi.useRealTimers())

/**
 * The category of the latest request, which is why it has to be read before the next tap.
 */
const category = (phone: Visit) => phone.asked('vexo_shopping_market.recommend').at(-1)?.id

test('a category shows its brands and its own goods, the first one banners and plates', async () => {
  const brand = '/plugins/home/home-second-page/home-second-page'
  const phone = await visit('', { pages: [emptyPage(brand)] })
  await phone.sees('云朵兔 云端下午茶')
  const first = category(phone)
  // The answer is held back to prove that the old goods go at once, not only when the new ones
  // arrive.
  const arrive = phone.holds('vexo_shopping_market.recommend')
  await phone.tap('潮玩手办')
  await phone.misses('云朵兔 云端下午茶')
  arrive()
  await phone.until(() => phone.element.querySelectorAll('.ip-strip ul').length === 2)
  expect(phone.element.querySelector('.plate-strip')).toBeNull()
  expect(category(phone)).not.toBe(first)

  await phone.tap('月球邮差')
  await phone.arrives(brand)
  await phone.back()
  await phone.tap('推荐')
  await phone.until(() => phone.element.querySelector('.plate-strip'))
  expect(category(phone)).toBe(first)
})

test('goods come page by page until there are no more; a page that failed can be asked again', async () => {
  const phone = await visit()
  await phone.tap('毛绒玩偶')
  const rows = () => phone.element.querySelectorAll('.recommend-item').length
  // Opening the page asked for the first category, the tap for the second: two requests before any
  // scrolling.
  await phone.until(() => phone.asked('vexo_shopping_market.recommend').length === 2)
  await phone.settles()
  expect(rows()).toBe(10)
  // Fails only the next request, so the same page succeeds when it is asked for again.
  phone.behaves('vexo_shopping_market.recommend', 'unreachable', 1)
  await phone.scrollDown()
  await phone.until(() => phone.asked('vexo_shopping_market.recommend').length === 3)
  // Back to the top first, so that the next scroll down has a way to go and can reach the end of
  // the list anew.
  phone.page().$pages.scrollTo(0)
  await new Promise((done) => setTimeout(done, 100))
  await phone.scrollDown()
  await phone.until(() => rows() === 20)
  // Page 1 of each category, then page 2 twice: the failed one is repeated, not skipped, and the
  // ten rows become twenty.
  expect(phone.asked('vexo_shopping_market.recommend').map(({ page }) => Number(page))).toEqual([1, 1, 2, 2])
})

test('the plates follow the switches, the person and the offers', async () => {
  const phone = await visit('', { world: ({ settings }) => (settings.funcSetting = [{ name: 'calendar', appStatus: 0 }]) })
  await phone.tap('发售日历')
  await phone.sees('该功能暂未开启~')
  await phone.tap('确定')

  // Finds the plates by the end of their label, so it catches the newcomer's plate and the one
  // that takes its place, and would show if both were there.
  const welfare = () => [...phone.element.querySelectorAll('.plate-strip [aria-label$=福利]')].map((plate) => plate.ariaLabel)
  expect(welfare()).toEqual(['新人福利'])
  phone.page().$store.commit('cart/is_new_user', 0)
  await phone.until(() => welfare()[0] === '更多福利')
  expect(phone.asked('roll.info')).toEqual([])

  await phone.tap('谷子专区')
  await phone.sees('去小程序看看')
  await phone.tap('关闭')
  await phone.misses('去小程序看看')
  // The first tap brings up a dialog. Once it is told to keep quiet for today, the second tap has
  // to lead on without it.
  await phone.tap('欢乐模式')
  await phone.tap('今日不再提示')
  await phone.tap('关闭')
  await phone.misses('立即前往')
  await phone.tap('欢乐模式')
  await phone.sees('gh_3b9e0f5d2c71')
})

test('whoever comes back from their first purchase is not new any more', async () => {
  const game = '/plugins/blind_box/lottery/lottery'
  const phone = await visit('', { as: 'newcomer', pages: [emptyPage(game)] })
  await phone.sees('云朵兔 云端下午茶')
  await phone.until(() => phone.element.querySelector('[aria-label=新人福利]'))
  await phone.page().$pages.open(game)
  // The purchase is made directly in the world while the game covers the home page: the account
  // gets just the price of one chance and pays with it. The home page can learn of this only when
  // it is shown again.
  const { accounts, books, lottery, series } = phone.world
  books.open(accounts.all[1], { cash: series[0].price })
  const choice = { kind: 'chances', series: series[0], count: 1, times: 1, coupon: 0, usePoints: false } as const
  lottery.orders.pay(lottery.orders.create(accounts.all[1], choice), 'cash')
  await phone.back()
  await phone.until(() => phone.element.querySelector('[aria-label=更多福利]'))
})

test('banners of the partner’s mode come and go with it', async () => {
  // Starts on another page, so that the banner and the refusal are in place before the home page
  // asks for anything.
  const phone = await visit('/pages/web/web')
  const banner = { pic_url: '/img/banner/mode.png', open_type: 'jump', page_url: '' }
  phone.behaves('question.homeBanner', { data: { blind_box_banner_list: [banner] } })
  phone.refuses('index.mode', '')
  const { $pages } = phone.page()
  await $pages.open('/pages/home/index')
  await phone.sees('云朵兔 云端下午茶')
  // The banner itself was delivered, so it is the refused mode that keeps it away.
  expect(phone.element.querySelector('[aria-label=活动]')).toBeNull()

  phone.recovers('index.mode')
  // Leaving and coming back makes the home page ask for the mode again.
  await $pages.open('/pages/web/web')
  await phone.back()
  await phone.tap('活动')
  await phone.sees('立即前往')
})

test('the strip of rolls counts down, then asks what happens', async () => {
  // Set before the visit, three seconds ahead of the hour, and running on with real time. The
  // countdown may therefore show 3, 2 or 1 when it is first seen.
  vi.useFakeTimers({ now: readDate('2026-05-01 19:59:57'), shouldAdvanceTime: true })
  const phone = await visit()
  await phone.sees(/福利时刻 抽奖倒计时： 00:00:0[123]/)
  await phone.until(() => phone.element.querySelector('.roll-strip .coupon-card'))
  await phone.sees('抽奖进行中')
  // One request for the countdown and one after it has run out; a strip that kept asking would
  // exceed this.
  expect(phone.asked('roll.info').length).toBe(2)
  expect(phone.asked('roll.reward')[0].ids.split(',')).toHaveLength(5)
})

test('its twin has no rolls and no goods program', async () => {
  const phone = await visit('/plugins/home/index/index')
  await phone.sees('为你推荐')
  await phone.until(() => phone.element.querySelector('[aria-label=欢乐模式]'))
  expect(phone.element.querySelector('[aria-label=谷子专区]')).toBeNull()
  expect(phone.asked('roll.info')).toEqual([])
})
