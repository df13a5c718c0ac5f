/*
 * Checks the moving notices around a purchase: bullets of what others won, the countdown to a
 * sale, the swiper of pool prizes and the strip of recent purchases. Each component is placed
 * alone with props or with the simulated backend, and is judged by its text, its events and the
 * page a click leads to. Several tests depend on real animations and timers, so they wait for a
 * state and do not assume it is there at once.
 */
import { expect, test } from 'vitest'
import AppSellTip from '@/components/page-component/attr/app-sell-tip.vue'
import PondTip from '@/components/page-component/prizes/pond-tip.vue'
import { HOUR } from '@/domain/dates'
import { drawPages } from '@/domain/draws/series'
import { place } from '../../../../tests/visit'
import AppBuyPromptWuxian from './app-buy-prompt-blind-box-wuxian.vue'
import AppBuyPromptBlindBox from './app-buy-prompt-blind-box.vue'
import AppBuyPrompt from './app-buy-prompt.vue'

const won = { show: 1, top: '200rpx', nickname: '小南', time_str: '刚刚', goods_alias: 'SP', content: '云朵兔', userLevel: 3 }

test('bullets show what the page hands over, and start again with its list', async () => {
  const first = { ...won, page_url: '/pages/web/web?url=1' }
  const phone = await place(AppBuyPromptBlindBox, { danmuMsgList: [first, { ...won, show: 0, content: '不显示' }] })
  await phone.until(() => phone.element.textContent?.includes('云朵兔'))
  expect(phone.element.textContent).not.toContain('不显示')

  const bullets = () => [...phone.element.querySelectorAll<HTMLElement>('.bullet-lanes__bullet')]
  // Kept to prove by identity that a new list leaves a bullet already on its way in place and does
  // not draw it again.
  const [underWay] = bullets()
  phone.props.danmuMsgList = [first, won, won]
  await phone.until(() => bullets().length === 3)
  phone.props.danmuMsgList = [first, won]
  // The new list is shorter, yet the number grows from 3 to 5: its two bullets join those still
  // moving.
  await phone.until(() => bullets().length === 5)
  expect(bullets()[0]).toBe(underWay)
  // Ending the animation by hand stands in for the bullet leaving the screen, after which it is
  // removed.
  underWay.getAnimations()[0].finish()
  await phone.until(() => bullets().length === 4)
  // Only `first` has a `page_url`. With the oldest bullet gone, position 2 is what was position 3,
  // the first entry of the latest list.
  bullets()[2].click()
  await phone.arrives('/pages/web/web')
})

// Only a win with a `series_id`, shown without `playId` or `infiniteItem`, leads anywhere. The
// last two cases also drop the names from the text.
test.each<[string, { series_id?: number; playId?: number; infiniteItem?: boolean }, string, boolean]>([
  ['long', { series_id: 3 }, '小南 挖到 云朵兔 x3', true],
  ['long, of the series on display', {}, '小南 挖到 云朵兔 x3', false],
  ['of capsules', { playId: 11 }, '挖到 x3', false],
  ['short', { series_id: 3, infiniteItem: true }, '挖到 x3', false],
])('a bullet of an infinite draw, %s', async (_, { series_id = '', ...props }, says, leads) => {
  const win = { series_id, time: '刚刚', nickname: '小南', goods_alias: 'none', name: '云朵兔', pay_time: 3 }
  const phone = await place(AppBuyPromptWuxian, { danmuMsgList: [win], ...props })
  const bullet = await phone.until(() => phone.element.querySelector<HTMLElement>('.bullet-lanes__bullet'))
  expect(bullet.innerText.replace(/\s+/g, ' ').trim()).toBe(`刚刚 ${says}`)
  // A bullet that leads nowhere must let touches through to the page beneath it. `click()` ignores
  // this style, so the route is checked separately.
  expect(getComputedStyle(bullet).pointerEvents).toBe(leads ? 'auto' : 'none')
  bullet.click()
  if (leads) await phone.arrives(drawPages.infinite)
  else expect(phone.route()).toBe('stage')
})

test('the countdown to a sale goes by the clock and tells the page', async () => {
  // 90,061 seconds are 86,400 + 3,600 + 60 + 1, that is 1 day 01 : 01 : 01. The pattern also
  // accepts 00 in case a second has passed.
  const phone = await place(AppSellTip, { time: 90_061 })
  await phone.sees(/即将开售 1 天 01 : 01 : 0[01]/)
  await phone.until(() => phone.events.length)
  expect(phone.events[0]).toEqual(['changeTime', 90_060])
  phone.props.time = 0
  await phone.misses('即将开售')
})

test.each([
  [2, 1500],
  [5, 3500],
])('%i prizes of the pool have been seen after %i ms', async (count, after) => {
  const start = performance.now()
  const phone = await place(PondTip, { pond_prize: Array.from({ length: count }, (_, index) => `奖品${index}`) })
  await phone.until(() => phone.events.length)
  expect(phone.events).toEqual([['finishSwiper']])
  // The clock starts before mounting and only a lower bound is checked, so a slow machine cannot
  // fail this. The 50 ms allow for timers that fire slightly early.
  expect(performance.now() - start).toBeGreaterThan(after - 50)
})

test('the strip tells what others bought, anew to whoever comes back', async () => {
  const phone = await place(AppBuyPrompt)
  await phone.sees(/抽了\d+次/)
  const { lottery } = phone.world
  // Bought after the strip has loaded, so it can stand first only if the strip asks again once the
  // hour is over.
  lottery.buy(lottery.crowd[0], lottery.boxes.boxOf(1, 1), 1)
  await phone.sleeps(HOUR)
  await phone.until(() => phone.placed().buy_data[0].time === '1小时前')
})

test('the strip stays away when nothing comes', async () => {
  const phone = await place(AppBuyPrompt)
  await phone.sees(/抽了\d+次/)
  phone.refuses('index.buy_data', '稍后再试')
  await phone.page().$pages.relaunch('/stage?again=1')
  // Waits for the second request. Without this, the missing text could merely mean that the answer
  // had not come yet.
  await phone.until(() => phone.asked('index.buy_data').length === 2)
  await phone.misses('抽了')
  expect(phone.text()).not.toContain('稍后再试')
})
