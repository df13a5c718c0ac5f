/*
 * Follows points that are offered for beans, from both sides: offers that are taken, refused,
 * withdrawn or left to run out, and the logs and letters that tell of them. `trading` gives the
 * owner offers from the collector, and `purses` reads the amounts that must agree with the screen.
 * Points leave the purse when they are offered and come back when the offer fails, which explains
 * most of the sums.
 */
import { expect, test, vi } from 'vitest'
import type { World } from '../../../service/world'
import { visit } from '../../../tests/visit'

/**
 * In milliseconds; the countdown starts just below it, at 1:59.
 */
const TIME_TO_ANSWER = 2 * 3_600_000

/** The shop's owner with offers that were made to them: points for beans. */
const trading = (offers: [points: number, beans: number][]) =>
  visit('/plugins/transaction/index', {
    as: 'owner',
    world({ accounts: { all }, books, trades }) {
      books.open(all[2], { points: 0, beans: 1000 })
      // The offer made last opens first, so the tests meet the second entry before the first.
      for (const [points, beans] of offers) trades.offer(all[0], all[2], points, beans)
    },
  })
/**
 * In this order: the owner's points, the owner's beans, the points of the one who offers.
 */
const purses = ({ accounts: { all } }: World) => [all[2].purse.points, all[2].purse.beans, all[0].purse.points]

test('offers open one after the other, are taken or refused, and purses follow', async () => {
  const phone = await trading([
    [300, 400],
    [200, 9900],
  ])
  await phone.sees(/盲盒收藏家\(10001\) ?向你提交交易申请 ?获得 ?积分 ?回赠 ?岚豆/)
  await phone.sees(/还剩0?1:59:\d\d请求超时自动拒绝/)
  await phone.tap('同意')
  await phone.sees('远低于平常')
  // 9900 beans for 200 points is a poor bargain, so nothing may be sent before the second yes.
  expect(phone.asked('integral_mall.sure_buy_balance')).toHaveLength(0)
  await phone.tap('仍然同意')
  await phone.sees('岚豆不足')
  // Nothing has moved for the owner. The other purse lacks both offers: 20,000 - 300 - 200 =
  // 19,500.
  expect(purses(phone.world)).toEqual([0, 1000, 19_500])
  await phone.tap('拒绝')
  await phone.until(() => phone.asked('integral_mall.buy_balance_list').length > 1)
  // The field shows which offer is open: 300 means that the refused one has made way.
  await phone.until(() => document.querySelector<HTMLInputElement>('.trade-popup input')?.value === '300')
  // The trade must be carried out once even though the first answer to it doesn't arrive.
  phone.behaves('integral_mall.sure_buy_balance', 'lost', 1)
  await phone.tap('同意')
  await phone.sees('暂无相关交易记录')
  // 300 points came in and 1000 - 400 = 600 beans stayed; the refused 200 points went back, which
  // makes 19,700.
  expect(purses(phone.world)).toEqual([300, 600, 19_700])
  await phone.tap('已完成')
  await phone.sees('盲盒收藏家(10001)向你发送了一笔交易申请')
})

test('an offer that was taken back meanwhile goes, and the next one comes', async () => {
  const phone = await trading([
    [300, 3],
    [200, 2],
  ])
  await phone.sees('积分交易请求')
  const { accounts, trades } = phone.world
  // The first in the list is the one that stands open on the screen, so the tap on it comes too
  // late.
  trades.withdraw(accounts.all[0], trades.of(accounts.all[2])[0].id)
  await phone.tap('同意')
  await phone.sees('该交易已处理')
  await phone.until(() => document.querySelector<HTMLInputElement>('.trade-popup input')?.value === '300')
  await phone.tap('同意')
  await phone.sees('交易成功，300积分已到账')
})

test('the letter about a trade leads to where that stands by now', async () => {
  const phone = await visit('/pages/user-center/user-message/user-message', {
    as: 'owner',
    world({ accounts: { all }, trades }) {
      // The owner is the one who offered here, so the letter about the outcome goes to them.
      trades.accept(all[0], trades.offer(all[2], all[0], 300, 300).id)
    },
  })
  await phone.tap('系统通知')
  await phone.sees('您发起的300积分交易已完成')
  await phone.tap('查看详情')
  await phone.sees('你向盲盒收藏家(10001)发送了一笔积分交易请求')
})

test('an offer that nobody answers is refused once, and its points go back', async () => {
  const phone = await trading([[300, 400]])
  await phone.sees('积分交易请求')
  // Timeouts stay real, since only the clock and intervals are replaced.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: Date.now() })
  // The countdown that is already running began on real timers; opening the offer again starts one
  // on the replaced ones.
  await phone.back()
  await phone.tap('查看')
  await phone.sees('还剩')
  vi.setSystemTime(Date.now() + TIME_TO_ANSWER)
  // Setting the clock fires no timers. This second lets the countdown tick and notice that the
  // time is up.
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  await phone.sees('暂无相关交易记录')
  // Further ticks after the end must not refuse it again.
  expect(phone.asked('integral_mall.sure_buy_balance')).toHaveLength(1)
  expect(purses(phone.world)).toEqual([0, 1000, 20_000])
})

test('points are offered from their log, and the offer can be taken back after a moment', async () => {
  // The replaced clock moves along with the real one, so the page keeps going without being
  // pushed.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'], shouldAdvanceTime: true })
  const phone = await visit('/pages/user-center/integral-detail/integral-detail', { as: 'collector' })
  await phone.sees(/我的积分 ?20000/)
  await phone.tap('发起交易')
  await phone.type('对方ID', '10003')
  // One more than the purse holds.
  await phone.type('赠送积分', '20001')
  await phone.type('对方回赠岚豆', '4.5')
  await phone.tap('发送交易请求')
  await phone.sees('积分不足')
  await phone.type('赠送积分', '500')
  await phone.tap('发送交易请求')
  await phone.sees('已向店长发送积分交易请求')
  await phone.sees(/我的积分 ?19500/)

  await phone.tap('交易记录')
  await phone.tap('请求中')
  // A second may have passed before the label is read, so 4 is as good as 5.
  await phone.sees(/撤销交易请求\([45]\)/)
  expect(document.querySelector<HTMLButtonElement>('.trade-popup__revoke')?.disabled).toBe(true)
  phone.timeFlies()
  await phone.until(() => !document.querySelector<HTMLButtonElement>('.trade-popup__revoke')?.disabled)
  await phone.tap('撤销交易请求')
  await phone.sees('已撤销交易请求，积分已退回')
  expect(phone.world.accounts.all[0].purse.points).toBe(20_000)
  await phone.back()
  await phone.tap('支出')
  await phone.sees(/积分交易 赠送店长 ?-500积分/)

  // With the answer held back, entries of the month before the switch must already be gone.
  const release = phone.holds('integral_mall.log')
  await phone.tap('上一个月')
  await phone.misses('赠送店长')
  release()
})

test('points that were taken over stand in their log', async () => {
  const phone = await visit('/pages/user-center/integral-detail/integral-detail', {
    as: 'collector',
    world: ({ accounts: { all }, books, trades }) => {
      books.open(all[2], { points: 300 })
      trades.offer(all[2], all[0], 300, 300)
    },
  })
  // The log has to be there before the trade, so that the entry at the end proves it was loaded
  // again.
  await phone.sees('每日签到')
  await phone.tap('交易记录')
  await phone.tap('同意')
  await phone.sees('已到账')
  await phone.back()
  await phone.sees('积分交易 来自')
})

test('nobody is asked to take an offer of their own, however late the app learns who they are', async () => {
  // Without the person's id an offer of their own can't be told from somebody else's.
  const phone = await visit('/plugins/transaction/index', {
    as: 'collector',
    behaves: { 'user.user_info': 'unreachable' },
    world: ({ accounts: { all }, trades }) => void trades.offer(all[0], all[2], 300, 400),
  })
  await phone.sees('加载失败，点击重试')
  phone.recovers('user.user_info')
  await phone.tap('加载失败，点击重试')
  await phone.sees('你向店长(10003)发送了一笔积分交易请求')
  expect(phone.text()).not.toContain('同意')
})
