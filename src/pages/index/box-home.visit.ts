/*
 * Drives the box-draw home as a logged-in collector: its tabs and series, the ways people arrive,
 * and the recent wins that cross the page. The tests change how an endpoint behaves, or the clock,
 * and then look at the text, the requests sent and the state of the page. Answers are held back
 * where a late one could meet a tab or a page that is no longer in front.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { localDate, localDateTime } from '@/domain/dates'
import { visit, type VisitOptions } from '../../../tests/visit'

const HOME = '/pages/index/index'
/**
 * Nine showings are noted for today, so that the popup advert does not come between the tests and
 * the page.
 */
const noAdvert = { popup_ad_shown: { day: localDate(Date.now()), times: 9 } }
/**
 * Storage is merged by itself, after the other options. A test that brings its own keys therefore
 * keeps the advert record, which a plain spread would replace.
 */
const open = (query = '', options: VisitOptions = {}) =>
  visit(HOME + query, { as: 'collector', ...options, storage: { ...noAdvert, ...options.storage } })

// Two tests below fake the date or the intervals; without this the fakes would stay on for the
// tests after them.
afterEach(() => void vi.useRealTimers())

describe('the series', () => {
  test('follow the sub-tabs and what is sold out, page by page', async () => {
    const phone = await open()
    await phone.sees(/\d+\/\d+箱/)
    expect(phone.asked('question.homeSeries')[0]).toMatchObject({ tab: 'onSale', box_type_id: '1', page: '1' })
    await phone.scrollDown()
    await phone.until(() => phone.asked('question.homeSeries').at(-1)?.page === '2')
    await phone.tap('毛绒公仔')
    await phone.sees('甜梦熊 晚安计划')
    await phone.misses('云朵兔 云端下午茶')
    await phone.tap('售罄')
    await phone.sees('雨天青蛙 荷塘音乐会')
    const soldOut = phone.asked('question.homeSeries').filter(({ tab }) => tab === 'soldOut')
    // 毛绒公仔 was chosen before, but 售罄 covers the whole play type: the request names box type '1'
    // again and begins at page 1.
    expect(soldOut[0]).toMatchObject({ box_type_id: '1', page: '1' })
  })

  test('that never end have kinds of their own, and none is sold out', async () => {
    const phone = await open()
    await phone.tap('无限赏')
    await phone.tap('红蓝对决')
    await phone.sees('零点侦探 双面谜案')
    await phone.misses('晴天娃娃')
    expect(phone.text()).not.toContain('售罄')
  })

  test('come back as they were left, and begin with the endless ones when a play type is gone', async () => {
    const phone = await open()
    await phone.tap('扭蛋机')
    await phone.sees('泡芙狐 扭蛋假期')
    const { $pages } = phone.page()
    // Another page replaces the home before it is opened anew, so the choice has to come from the
    // store and not from the old page.
    await $pages.relaunch('/pages/home/index')
    await $pages.relaunch(HOME)
    await phone.sees('泡芙狐 扭蛋假期')

    // The remembered play type is no longer in the answer. Once an id is remembered, the usual tab
    // is not looked for, so `load` goes straight to the endless one.
    phone.behaves('question.homePlayType', { data: [{ id: 77, name: '新玩法', picUrl: '', bigPicUrl: '' }] })
    await $pages.relaunch('/pages/home/index')
    await $pages.relaunch(HOME)
    await phone.sees('铁皮先锋 终局之战')
  })

  test('leave the shelf and open while somebody looks at them', async () => {
    // Just the date is faked. Timers keep running, so the page can notice the jumps in time below
    // without being reloaded.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() })
    const phone = await open()
    const { closesAt } = phone.world.lottery.series.find(({ name }) => name === '海盐企鹅 告别巡演')!
    const { opensAt } = phone.world.lottery.series.find(({ name }) => name === '复古电台 午夜频道')!
    await phone.sees(/下架倒计时.*海盐企鹅 告别巡演/)
    await phone.sees(/开售 复古电台 午夜频道/)
    vi.setSystemTime(closesAt + 2000)
    await phone.sees(/开售 海盐企鹅 告别巡演/)
    vi.setSystemTime(opensAt + 2000)
    await phone.misses(/开售 复古电台 午夜频道/)
  })

  test('of another play type never mix with late answers', async () => {
    const phone = await open()
    await phone.sees('云朵兔 云端下午茶')
    const release = phone.holds('question.infiniteBoxType')
    await phone.tap('无限赏')
    await phone.tap('扭蛋机')
    // The endless sub-tabs arrive after 扭蛋机 was chosen. `loadInfiniteTypes` must drop them, so no
    // request for endless series follows.
    release()
    await phone.sees('泡芙狐 扭蛋假期')
    expect(phone.asked('question.infiniteNum')).toEqual([])
    expect(phone.text()).not.toContain('连击必中')
  })

  test('that are sold in the mini program lead there', async () => {
    const phone = await open()
    // The 25 and the '14' have to reach `jump` with their types unchanged, one a number and the
    // other text.
    phone.behaves('question.infiniteNum', {
      data: [{ id: 1, name: '小程序专属', play_id: '14', price: 1, is_open_jump: 1, jump_series_id: 25 }],
    })
    await phone.tap('无限赏')
    await phone.tap('小程序专属')
    await phone.until(() => document.querySelector('.van-popup[role=dialog]'))
    expect(phone.page().jump).toMatchObject({ isJumpGoods: true, jumpSeriesId: 25, playId: '14' })
  })

  test('a page that fails can be asked for again, and a home without play types still opens', async () => {
    const phone = await open()
    await phone.sees('云朵兔 云端下午茶')
    phone.behaves('question.homeSeries', 'unreachable', 1)
    await phone.tap('倍开箱')
    // The one failure must be used up by 倍开箱, so its request has to be out before the scrolling
    // asks again.
    await phone.until(() => phone.asked('question.homeSeries').at(-1)?.box_type_id === '5')
    await phone.scrollDown()
    // Reaching the bottom is what repeats a failed page. Calling it directly does not depend on
    // there being enough content to scroll.
    phone.page().$options.onReachBottom.call(phone.page())
    await phone.sees('像素小队')
    // This time the sub-tabs fail, before there is any list to reload, so the retry has to begin
    // with them.
    phone.behaves('question.infiniteBoxType', 'unreachable', 1)
    await phone.tap('无限赏')
    await phone.tap('点击重试')
    await phone.sees('铁皮先锋 终局之战')

    phone.behaves('question.homePlayType', 'unreachable', 1)
    await phone.page().$pages.relaunch(HOME)
    await phone.tap('点击重试')
    // The endless tab was chosen last, so it is the one that opens once the play types are there.
    await phone.sees('铁皮先锋 终局之战')
    phone.behaves('question.homePlayType', { data: [] })
    await phone.page().$pages.relaunch(HOME)
    await phone.sees('暂无数据')
    phone.page().$options.onReachBottom.call(phone.page())
    // An empty answer is not a failure: no list is chosen and nothing is marked as failed, so
    // `more` returns without asking.
    expect(phone.page().tabs.series.failed).toBe(false)
  })
})

describe('people arrive', () => {
  test.each<[string, Record<string, unknown>, string]>([
    ['by a shared link to a page that is not ours', { scene: 'share', params: { path: 'pages/nowhere/nowhere' } }, HOME],
    [
      'by a shared link to a series',
      { scene: 'share', params: { path: 'plugins/blind_box/lottery/lottery', series_id: 2 } },
      '/plugins/blind_box/lottery/lottery',
    ],
    ['by a shared link without a target', { scene: 'share' }, HOME],
    ['by the code on a package', { scene: 'package' }, '/plugins/blind_box/lottery/lottery'],
    ['by a code that is no longer good', { scene: 'old' }, HOME],
  ])('%s', async (_, query, arrives) => {
    // Text goes into the link as it is and anything else as JSON. `params` thus becomes a single
    // value, which `openShared` reads back with `readJson`.
    const text = new URLSearchParams(
      Object.entries(query).map(([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)]),
    )
    const phone = await open(`?user_id=5&${text}`)
    // A scanned code is asked about first. For the code that is no longer good the target is the
    // home itself, so `arrives` could pass before the question was even sent.
    await phone.until(() => !query.scene || query.scene === 'share' || phone.asked('default.qrcode_parameter').length)
    await phone.arrives(arrives)
    expect(phone.page().$store.state.user.tempParentId).toBe('5')
  })

  // A kept layout counts for less than ten minutes. At 9.9 minutes, 594 seconds, it still does; at
  // exactly 10 it does not, because `keptLayout` compares with >=.
  test.each([
    ['fresh', 9.9, true],
    ['stale', 10, false],
  ])('and a %s designed layout decides about background and forecast', async (_, minutes, counts) => {
    const home_pages = { navs: [{ template: { data: [{ id: 'background' }] } }] }
    const INDEX_MALL = { time: localDateTime(Date.now() - minutes * 60_000), type: 'diy', home_pages }
    const phone = await open('', { storage: { INDEX_MALL } })
    const { coupon_req, haveBackground } = phone.page()
    expect({ coupon_req, haveBackground }).toEqual({ coupon_req: counts, haveBackground: !counts })
  })
})

test('recent wins cross the page two by two while it is in front, and never behind', async () => {
  // Just the intervals are faked, so the wins move when the test advances them while other timers
  // keep running.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const phone = await open()
  const { wins, $pages } = phone.page()
  await phone.until(() => wins.danmuMsgList.length === 2)
  // Six seconds bring the next pair, from two rows to four.
  vi.advanceTimersByTime(6000)
  expect(wins.danmuMsgList.length).toBe(4)

  // The new answer is held until another page is in front. Arriving there, it must not fill the
  // lists, and a further minute of intervals must not either.
  const release = phone.holds('question.homeBuyData')
  phone.page().$platDiff.reload()
  await $pages.open('/pages/home/index')
  release()
  vi.advanceTimersByTime(60_000)
  expect([wins.danmuMsgListTemp, wins.danmuMsgList]).toEqual([[], []])
})
