/*
 * These tests walk through the pack page from choosing a number of packs to the cards that come
 * out, with a collector who pays in points. atPacks() opens the page for a series, and each test
 * may alter the world, the storage or the answers beforehand. Besides buying, they cover refused
 * and expired series, chances, records and visitors who aren't logged in. Results are checked in
 * the bag and in the requests sent, not just on the screen.
 */
import { expect, test } from 'vitest'
import { drawPages } from '@/domain/draws/series'
import { visit, type VisitOptions } from '../../../../tests/visit'

const CARDS = 5
const GOODS = 7

/** The collector in front of the packs of a series, with points for many of them. */
const atPacks = (seriesId: number, { world, storage, ...options }: VisitOptions = {}) =>
  visit(`${drawPages.cards}?series_id=${seriesId}&box_id=`, {
    as: 'collector',
    storage: { agree: true, popupAgain: true, ...storage },
    world(shop) {
      shop.books.open(shop.accounts.all[0], { points: 2_000_000 })
      // The test's own changes run last, so they can overrule the points given here.
      world?.(shop)
    },
    ...options,
  })

test('packs are paid, torn open and turned over, and once more', async () => {
  // A full collection brings one card more, and so does a long time without luck.
  const plain = { collections: [], pledges: [] }
  // With no extras left, three packs of five cards bring exactly 15, which the count below depends
  // on.
  const phone = await atPacks(CARDS, { world: ({ lottery }) => void Object.assign(lottery.boxes.seriesOf(CARDS), plain) })
  const [me] = phone.world.accounts.all
  const cards = () => phone.world.lottery.bag.lying(me.id).filter(({ series }) => series.id === CARDS)
  const before = cards().length
  await phone.tap('3包')
  await phone.sees('每包拆开会有5张卡')
  await phone.sees('购买3包，合计')
  // 3 packs at 2900 points each.
  await phone.sees('-8700 >')
  await phone.tap('立即兑换')
  // The opening stands between the payment and the result, and lasts up to 1900 milliseconds
  // unless it is skipped.
  await phone.tapOn('.pack-opening')
  await phone.sees('恭喜获得')
  expect(cards()).toHaveLength(before + 15)
  await phone.tap('再来一次')
  await phone.sees('购买3包，合计')
  // Drawing again prepares a new order for the same three packs; check_chance isn't asked along
  // the way.
  expect(phone.asked('order.trail').at(-1)).toMatchObject({ num: 3, type: 2, play_id: 14 })
  expect(phone.asked('order.check_chance')).toEqual([])
})

test('all that can be bought at once are as many packs as the series says, where fifty are on sale', async () => {
  const phone = await atPacks(CARDS)
  await phone.tap('100包')
  // 100 times 2900 points, well within the 2 000 000 of the collector.
  await phone.sees('-290000 >')
  await phone.tap('立即兑换')
  await phone.tapOn('.pack-opening')
  await phone.sees('恭喜获得')

  // With counts of 1 and 3, the larger buttons must be gone and not merely disabled.
  const few = await atPacks(CARDS, { world: ({ lottery }) => void (lottery.boxes.seriesOf(CARDS).counts = [1, 3]) })
  await few.sees('3包')
  expect(few.text()).not.toMatch(/5包|10包|100包/)
})

test('a refused series can be asked for again, and another one chosen in its place', async () => {
  const phone = await atPacks(CARDS, { behaves: { 'blind_box.boxes': { code: 1, msg: '系列维护中' } } })
  await phone.sees('系列维护中 加载失败，点击重试')
  phone.recovers('blind_box.boxes')
  await phone.tap('加载失败，点击重试')
  await phone.sees('月球邮差 第一封信')
  await phone.tap('换系列')
  await phone.tap('星际猫局 银河卡牌')
  await phone.sees('￥39.00/包')
  // A newly chosen series starts without a box number, as the old one belonged to another series.
  expect(phone.asked('blind_box.boxes').at(-1)).toMatchObject({ series_id: '25', box_id: '' })
  await phone.tap('1包')
  await phone.sees('每包拆开会有6张卡')
})

test('a series that leaves the shelf says so, and offers nothing more', async () => {
  const phone = await atPacks(CARDS, {
    // The series closes three seconds after the world is made, so it expires on its own while
    // somebody is looking at the page.
    world: ({ lottery }) => void (lottery.boxes.seriesOf(CARDS).closesAt = Date.now() + 3000),
  })
  await phone.sees('该系列已下架')
  expect(phone.text()).not.toContain('下架倒计时')
})

test('packs of goods show what may be in them, with its chances', async () => {
  const phone = await atPacks(GOODS)
  await phone.sees('概率：0.4%')
  expect(phone.text()).not.toContain('详情')
  await phone.tap('系列详情')
  await phone.sees('中奖范围：')
  await phone.back()
  await phone.tap('概率')
  // The range and the chance tell the same thing: 400 numbers are 0.4% of 100 000.
  await phone.sees(/鎏金等高立牌 糯米团子:0.4% 中奖范围：1 ~ 400/)
})

test('the records of all draws, and of the tiers that had big ones', async () => {
  const phone = await atPacks(CARDS)
  // One request fails, and the retry gets through.
  phone.behaves('blind_box.get_reward_wx', 'unreachable', 1)
  await phone.tap('抽卡记录')
  await phone.tap('加载失败，点击重试')
  await phone.sees('点击查看')
  // Counted after the failure and its retry, so that a higher number can only mean the request of
  // the tier's tab.
  const first = phone.asked('blind_box.get_reward_wx').length
  // Which tiers have a tab depends on the big prizes already drawn, so either will do.
  await phone.tap(/^(SP|A)赏$/)
  await phone.until(() => phone.asked('blind_box.get_reward_wx').length > first)
  await phone.sees(/NO\.\d+/)
})

test('a stranger looks at everything, and logs in to buy', async () => {
  // The options are spread after the default, so this undefined really removes the collector.
  const phone = await atPacks(CARDS, { as: undefined })
  await phone.tap('1包')
  await phone.sees('立即登录')
  expect(phone.asked('order.trail')).toEqual([])
})
