/*
 * Plays the kinds of box that differ from a plain draw: holes and cards with places to choose,
 * duels, multiplied draws and capsules. Each test opens a box with atBox, taps through the choice
 * and the sheet, mostly paying with points through redeem, and compares the page with the box in
 * the simulated world. Other people act by calls on that world, so their draws reach the open page
 * as news while the person is still choosing. Waits for places, prices and animation states come
 * before the taps that depend on them.
 */
import { expect, test } from 'vitest'
import { nameWithin } from '@/domain/draws/draw'
import { seededDice } from '../../../../service/test-shop'
import { mayMultiply } from '../../../../service/world/draws/boxes'
import { atBox, boxOn, draw, me, redeem, series } from '../../../../tests/draw-page'

/**
 * Turns the tiers by place into numbers counted from 1, skipping places without a tier: tiers at
 * the indexes 6 and 22 give [7, 23].
 */
const drawnPlaces = (places: string[]) => places.flatMap((tier, index) => (tier ? [index + 1] : []))

test('holes: chance proposes places, the person changes them, and exactly these are drawn', async () => {
  const phone = await atBox(series.holes, 2)
  await phone.until(() => draw(phone).box.btnNumChecked.length)
  await phone.until(() => phone.page().places.isKnown)
  await phone.tap('岚×3')
  await phone.sees('确定 3 个')
  await phone.tap('确定 3 个')
  await phone.sees('每个盲盒打开会有一件赏品')
  await phone.tap('取消')
  // Cancelling the sheet has dropped the three places that chance proposed, so this tap leaves one
  // chosen and not four.
  await phone.tap(/^7号$/)
  await phone.sees('确定 1 个')
  await phone.tap('重置')
  await phone.tap('确定 0 个')
  await phone.sees('位置不能为空~')
  // Anchored, because 17号 and 27号 contain the same text.
  await phone.tap(/^7号$/)
  await phone.tap(/^23号$/)
  await phone.tap('确定 2 个')
  await redeem(phone)
  expect(drawnPlaces(boxOn(phone).places)).toEqual([7, 23])

  await phone.tap('再来一次')
  await redeem(phone)
  // Two places were drawn by hand and "once more" draws two others, which makes four; a place used
  // twice would leave fewer.
  expect(drawnPlaces(boxOn(phone).places)).toHaveLength(4)
})

test('holes: draws that were bought earlier are opened at new places each time', async () => {
  const phone = await atBox(series.holes, 2, {
    world({ accounts: { all }, lottery: { orders, boxes } }) {
      const bought = { kind: 'chances', series: boxes.seriesOf(series.holes), count: 5, times: 1, coupon: 0 } as const
      // Paid before the phone opens the page, so the five draws are already owned and no money is
      // asked for.
      orders.pay(orders.create(all[0], { ...bought, usePoints: true }), 'outside')
    },
  })
  await phone.until(() => phone.page().places.isKnown)
  await phone.tap('岚×3')
  await phone.tap('确定 3 个')
  await phone.tap('确认使用')
  await phone.tap(/^使用$/)
  await phone.tap('再来一次')
  await phone.sees('剩余2个未开盲盒不足3个')
  await phone.tap('确定开盒')
  // Three are opened first and the remaining two after the question, 3 + 2 = 5 different places.
  await phone.until(() => drawnPlaces(boxOn(phone).places).length === 5)
})

test('holes: what somebody else has drawn meanwhile can no longer be chosen', async () => {
  const phone = await atBox(series.holes, 2)
  await phone.until(() => phone.page().places.isKnown)
  await phone.tap('岚×1')
  await phone.tap('重置')
  await phone.tap(/^1号$/)
  await phone.sees('确定 1 个')
  const { draws, crowd } = phone.world.lottery
  // Place 1 goes to somebody else while it is chosen here. The news of it removes the number from
  // the choice, and the button falls from 1 to 0.
  draws.draw({ person: crowd[0], box: boxOn(phone), count: 1, paid: 0, places: [1] })
  await phone.sees('确定 0 个')
})

test('holes: one that goes to somebody else before it is paid is chosen anew', async () => {
  const phone = await atBox(series.holes, 2)
  await phone.until(() => phone.page().places.isKnown)
  await phone.tap(/^1号$/)
  await phone.tap('确定 1 个')
  await phone.sees('￥0.00')
  const { draws, crowd } = phone.world.lottery
  draws.draw({ person: crowd[0], box: boxOn(phone), count: 1, paid: 0, places: [1] })
  await phone.sees('您选的位置已被别人抽走')
  // Works without opening the holes again: when a chosen hole is lost, the sheet closes and the
  // places are shown to choose from.
  await phone.tap(/^2号$/)
  await phone.tap('确定 1 个')
  await redeem(phone)
  expect(drawnPlaces(boxOn(phone).places)).toEqual([1, 2])
})

test('cards: chosen ones turn over, and "once more" takes no more than the round still has', async () => {
  const phone = await atBox(series.cards, '', {
    // Leaves five cards in the round, so ten are too many, three can be had, and two remain for
    // "once more".
    world: ({ lottery }) => lottery.boxes.leave(lottery.boxes.boxOf(series.cards, 1), { D: 5 }),
  })
  await phone.until(() => phone.page().places.isKnown)
  await phone.tap('岚×10')
  await phone.sees('不能超过翻翻的总数~')
  await phone.tap('岚×3')
  await phone.sees('翻开 3 张')
  // Refreshing has to drop the choice, or the next tap on three would not start from nothing.
  await phone.tap('刷新')
  await phone.misses('翻开 3 张')
  await phone.tap('岚×3')
  await phone.tap('翻开 3 张')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await phone.tap('立即兑换')
  await phone.until(() => document.querySelectorAll('.fanfan--turning').length === 3)
  await phone.until(() => draw(phone).result.lottreyResultVisible)

  await phone.tap('再来一次')
  await phone.sees('买2个')
  // Has to be read before the purchase, because taking the last two cards begins the next round;
  // the records below are looked up under the old number.
  const { round } = boxOn(phone)
  await redeem(phone)
  expect(boxOn(phone).round).toBe(round + 1)
  await phone.tap('收下')
  await phone.tap('中赏记录')
  await phone.tap('我的记录')
  await phone.sees(`第${round}轮`)
})

test('cards: whoever watches the last one turn can draw from the new round', async () => {
  const phone = await atBox(series.cards, '', {
    world: ({ lottery }) => lottery.boxes.leave(lottery.boxes.boxOf(series.cards, 1), { D: 1 }),
  })
  await phone.until(() => phone.page().places.isKnown)
  await phone.tap('岚×1')
  await phone.tap('翻开 1 张')
  await phone.sees('￥0.00')
  // Somebody else takes the only card while the sheet is open. The news then shows more free
  // places than the box counted, which makes the page load the new round of 40.
  phone.world.lottery.buy(phone.world.lottery.crowd[0], boxOn(phone), 1)
  await phone.until(() => draw(phone).box.cardRemain === 40)
  await phone.misses('立即兑换')
  await phone.tap('岚×3')
  await phone.tap('翻开 3 张')
  await phone.sees('买3个')
})

test('a duel shows both sides before the prizes, and its records tell who won what', async () => {
  const phone = await atBox(series.duel)
  await phone.tap('岚×3')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await phone.tap('立即兑换')
  await phone.sees(/岚池 \d VS Vexo池 \d/)
  await phone.until(() => draw(phone).result.lottreyResultVisible)
  // Adds up the pieces of those results that belong to a side; three draws must give exactly
  // three, with none missing or counted twice.
  const sides = draw(phone).result.resultList.reduce((sum: number, { pk, num }: any) => sum + (pk ? num : 0), 0)
  expect(sides).toBe(3)
  await phone.tap('收下')
  await phone.tap('岚池记录')
  await phone.sees('Vexo池记录')
  await phone.back()
  await phone.tap('Vexo池一览')
  await phone.until(() => phone.asked('blind_box.win_loss_box').length === 1)
})

test('what duels give away is shown anew when the merchant has changed it', async () => {
  const phone = await atBox(series.duel)
  await phone.tap('岚池一览')
  const { boxes, pools } = phone.world.lottery
  const duel = boxes.seriesOf(series.duel)
  const [first, ...others] = duel.winners
  const named = ({ name }: { name: string }) => nameWithin(duel.name, name)
  await phone.sees(named(others[0]))
  // Only the first winner is kept. The list stays open meanwhile, so the change has to reach it
  // without a tap.
  pools.save(duel, 'winners', [{ goods: first.id, tier: first.tier, count: 1, big: false, desk: {} }])
  await phone.misses(named(others[0]))
  await phone.sees(named(first))
})

test('a multiplied draw costs and brings as much more', async () => {
  const phone = await atBox(series.multiplied)
  const before = me(phone).purse.points
  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await phone.tap('增加倍数')
  // A single draw costs 3500 points here, so doubling it gives 7000.
  await phone.sees('-7000 >')
  await redeem(phone)
  expect(before - me(phone).purse.points).toBe(7000)
  expect(draw(phone).result.resultList[0].num).toBe(2)
})

test('a multiplier ends when the rest of a box has become worth more than it costs', async () => {
  const dice = seededDice()
  let takeTheCheapest = false
  // A value close to 1 makes the world hand out cheap prizes while the flag is set; otherwise the
  // seeded dice keep the run repeatable.
  const phone = await atBox(series.multiplied, '', { random: () => (takeTheCheapest ? 0.999 : dice()) })
  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await phone.tap('增加倍数')
  await phone.sees('-7000 >')
  const { draws, crowd } = phone.world.lottery
  takeTheCheapest = true
  // Every cheap prize that leaves raises the average worth of the rest, until the box may no
  // longer be multiplied. The sheet still holds the doubled choice at that moment.
  while (mayMultiply(boxOn(phone))) draws.draw({ person: crowd[0], box: boxOn(phone), count: 1, paid: 0, unchecked: true })
  takeTheCheapest = false
  await phone.tap('立即兑换')
  await phone.sees('本箱余下赏品价值较高，暂不能倍开')
  // The refused order also sets the sheet back to a single draw, from 7000 to 3500, so that the
  // next tap can succeed.
  await phone.sees('-3500 >')
  await redeem(phone)
  expect(draw(phone).result.resultList[0].num).toBe(1)
})

test.each(['下一箱', '刷新'])('“%s” keeps nobody from the capsule that is just turning', async (button) => {
  const phone = await atBox(series.capsules)
  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await phone.tap('立即兑换')
  await phone.until(() => phone.page().show === 'turning')
  // Tapped while the capsule turns: changing or refreshing the box must neither swallow the result
  // nor leave its loading text behind.
  await phone.tap(button)
  await phone.until(() => draw(phone).result.lottreyResultVisible)
  expect(phone.text()).not.toMatch(/切换中|刷新中/)
})

test('rules that are read while a capsule turns make room for what was in it', async () => {
  const phone = await atBox(series.capsules)
  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await phone.tap('立即兑换')
  await phone.until(() => phone.page().show === 'turning')
  await phone.tap('规则')
  await phone.sees('本箱规则')
  // Can only be tapped if the rules have given way to the prizes, although nobody closed them.
  await phone.tap('收下')
})

test('capsules turn and drop before they are opened', async () => {
  const phone = await atBox(series.capsules)
  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await phone.tap('立即兑换')
  await phone.until(() => phone.page().show === 'turning')
  await phone.until(() => phone.page().show === 'dropping')
  // Checked while the capsule drops, the last moment at which showing the prizes would be too
  // early.
  expect(draw(phone).result.lottreyResultVisible).toBe(false)
  await phone.until(() => draw(phone).result.lottreyResultVisible)
})
