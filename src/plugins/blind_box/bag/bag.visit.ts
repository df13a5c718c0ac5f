/*
 * Plays the prize bag on a simulated phone: choosing pieces by number or all at once, locking
 * them, and passing them on to shipping or advancement. Most tests start from a bag filled by
 * holding, so that the totals on the screen are known beforehand. What is chosen outlives the
 * page, in the pack order or for the advancement, and several tests go elsewhere and come back to
 * check that.
 */
import { expect, test } from 'vitest'
import { visit, type VisitOptions } from '../../../../tests/visit'

const BAG = '/plugins/blind_box/bag/bag'
const CLASSIC = 1
const PRE_SALE = 16

/** A bag that holds so many pieces of a cheap prize of each of these series. */
const holding =
  (pieces: Record<number, number>): VisitOptions['world'] =>
  ({ accounts, lottery, now }) => {
    // Replaces the bag of the first person, the one these tests visit as.
    const [person] = accounts.all
    lottery.bag.forget(person)
    for (const [id, num] of Object.entries(pieces)) {
      const series = lottery.boxes.seriesOf(Number(id))
      const prize = series.prizes.find(({ tier }) => tier === 'D')!
      const won = [{ prize, num }]
      // A higher series id gets an earlier time, so the series have distinct times and a settled
      // order.
      lottery.bag.put({ id: 1, at: now() - Number(id), person, series, won })
    }
  }

test('a tab of the bag for each kind of draw, with one pack order for all', async () => {
  const phone = await visit(`${BAG}?type=card`, { as: 'collector' })
  await phone.sees('月球邮差')
  await phone.tap('去发货')
  await phone.sees('未选择赏品')
  await phone.tapOn('.ip-title')
  await phone.tap('全选')
  await phone.sees('合成')
  await phone.tap('发货')
  await phone.sees('已选')
  await phone.tap('未申请')
  await phone.sees('云朵兔 云端下午茶')
  expect(phone.text()).not.toContain('已选')

  // What was chosen is still chosen after a visit elsewhere, and a series can be taken out again where it was put in.
  void phone.page().$pages.relaunch(`${BAG}?type=card`)
  // The choice is found again after the relaunch, and taking everything out leads back to the bag
  // with no count left.
  await phone.tap(/已选 \d+ 个/)
  await phone.tap('全选')
  await phone.tap('取消发货')
  await phone.arrives(BAG)
  await phone.misses('已选')

  await phone.tap(/共计/)
  await phone.tap('全选')
  await phone.tap('发货')
  await phone.tap('清空')
  await phone.tap('确定')
  await phone.tap('去发货')
  await phone.sees('未选择赏品')
})

test('pieces are counted, locked and packed', async () => {
  const phone = await visit(BAG, { as: 'collector', world: holding({ [CLASSIC]: 12 }) })
  await phone.tap('共计 12 个赏品')
  await phone.tap(/选中0个/)
  // An empty text and a leading zero are refused as numbers, although '05' would convert to 5; 13
  // is a proper number but more than the 12 pieces there are.
  for (const [typed, says] of [
    ['', '请输入正整数'],
    ['05', '请输入正整数'],
    ['13', '最大选中数量:12个'],
  ]) {
    await phone.type('选中该赏数量', typed)
    await phone.tap('确认')
    await phone.sees(says)
  }
  await phone.type('选中该赏数量', '5')
  await phone.tap('确认')
  await phone.sees('已选 5 个，共 12 个')
  await phone.tap('发货')
  await phone.sees('已放入打包箱')

  await phone.tap('已选 5 个')
  await phone.sees('选中5个')
  // Locking also drops the choice, from 5 to 0.
  await phone.tap('上锁')
  await phone.sees('已选 0 个')
  // Comes too soon after the locking and is refused, so the prize stays locked. That is why
  // choosing everything and tapping the number get nowhere below.
  await phone.tap('解锁')
  await phone.sees('频率过快')
  await phone.tap('全选')
  await phone.tap(/选中0个/)
  await phone.sees('赏品已锁，操作前请先解锁')
  await phone.tap('发货')
  await phone.sees('请选择赏品')
  await phone.back()
  await phone.misses('已选')
})

test('a prize that was made anew is the same one, and another in another tier: what is chosen is shipped', async () => {
  const phone = await visit(BAG, {
    as: 'collector',
    world(world) {
      holding({ [CLASSIC]: 2 })!(world)
      const { accounts, books, lottery, now } = world
      const [person] = accounts.all
      const [{ series, prize }] = lottery.bag.lying(person.id)
      // The same prize id in two tiers. The three in D join the two already there and make 5,
      // while the three in C stand apart, 8 pieces in all.
      const won = ['D', 'C'].map((tier) => ({ prize: { ...prize, tier }, num: 3 }))
      lottery.bag.put({ at: now(), person, series, won })
      books.open(person, { cash: 9000 })
    },
  })
  await phone.tap('共计 8 个赏品')
  await phone.sees(/D赏×5.*C赏×3/)
  await phone.tap(/C赏×3/)
  await phone.type('选中该赏数量', '1')
  await phone.tap('确认')
  await phone.sees(/选中0个.*选中1个/)
  await phone.tap('发货')
  await phone.tap('去发货')
  await phone.sees(/C赏x1.*12.00元/)
  await phone.tap('确认发货')
  // One C piece has been shipped, which leaves 5 in D and 2 in C.
  await phone.tap('共计 7 个赏品')
  await phone.tap('全选')
  await phone.sees('已选 7 个，共 7 个')
  await phone.tap('发货')
  await phone.tap('去发货')
  await phone.sees(/D赏x5.*C赏x2.*元/)
  await phone.tap('确认发货')
  await phone.sees('申请成功')
  expect(phone.world.lottery.bag.lying(phone.world.accounts.all[0].id)).toEqual([])
})

test('what is chosen to be advanced is chosen with the target, and in the bag for who comes back', async () => {
  const phone = await visit(BAG, { as: 'collector', world: holding({ [CLASSIC]: 12 }) })
  await phone.tap('共计 12 个赏品')
  await phone.tap(/选中0个/)
  await phone.type('选中该赏数量', '3')
  await phone.tap('确认')
  await phone.tap('进阶')
  await phone.arrives('/plugins/shop_market/index/index')
  // The three pieces chosen in the bag are already chosen for the target, without a tap there.
  void phone.page().$pages.open('/plugins/blind_box/advanced/advanced?catsId=30001')
  await phone.sees('已选择3个')
  await phone.back()
  await phone.back()
  await phone.sees('已选 3 个，共 12 个')
})

test('whoever chooses everything to advance it keeps what can be advanced', async () => {
  const phone = await visit(BAG, {
    as: 'collector',
    world(world) {
      holding({ [CLASSIC]: 2 })!(world)
      const series = world.lottery.boxes.seriesOf(CLASSIC)
      // A gift cannot be advanced, so of the three chosen pieces it is dropped and two stay. The
      // first tap on 进阶 stops at that message, and the second goes on.
      const won = [{ prize: series.prizes.find(({ gift }) => gift)!, num: 1 }]
      world.lottery.bag.put({ at: world.now(), person: world.accounts.all[0], series, won })
    },
  })
  await phone.tap('共计 3 个赏品')
  await phone.tap('全选')
  await phone.tap('进阶')
  await phone.sees('含有不可进阶的商品，已为您取消选择')
  await phone.sees('已选 2 个，共 3 个')
  await phone.tap('进阶')
  await phone.arrives('/plugins/shop_market/index/index')
})

test('what has not come out yet stays in the bag', async () => {
  const phone = await visit(BAG, { as: 'collector', world: holding({ [PRE_SALE]: 1 }) })
  await phone.sees(/有1个预售赏品，\d+月\d+日起出荷/)
  await phone.tap('共计 1 个赏品')
  await phone.tap('全选')
  await phone.tap('发货')
  // Declining the message also empties the choice, as the one piece there has not been released.
  await phone.sees('选中的包含未出荷的赏品')
  await phone.tap('取消')
  await phone.sees('已选 0 个')
})

test('a long bag keeps its place when a series is closed again, and a hundred pieces are shipped at most', async () => {
  const phone = await visit(BAG, {
    as: 'collector',
    world(world) {
      const others = [2, 3, 4, 6, 8, 9, 10, 11, 12, 13, 14, 15, 17, 18, 19, 20, 21, 22, 23, 24]
      // The first series, these twenty and series 28 make 22, two more than the 20 that are shown
      // at first.
      holding({ [CLASSIC]: 1, ...Object.fromEntries(others.map((id) => [id, 1])), 28: 101 })!(world)
    },
  })
  const series = () => phone.element.querySelectorAll('.ip-title').length
  await phone.until(() => series() === 20)
  // Fails once, so the second part of the list has to come through the retry line.
  phone.behaves('question.bagCategoryList', 'unreachable', 1)
  await phone.scrollDown()
  await phone.tap('加载失败，点击重试')
  await phone.until(() => series() === 22)
  // One piece more than can be shipped together, so the pack order is refused; going back must not
  // shrink the list to its first 20 series.
  await phone.tap('共计 101 个赏品')
  await phone.tap('全选')
  await phone.tap('发货')
  await phone.sees('发货赏品数量上限为100~')
  await phone.back()
  expect(series()).toBe(22)
})

test('all of a large series is as much as can be used at one time', async () => {
  // One piece above the limit that choosing everything keeps to: 2000 are taken and one is left,
  // and that choice is accepted for advancement.
  const phone = await visit(BAG, { as: 'collector', world: holding({ [CLASSIC]: 2001 }) })
  await phone.tap('共计 2001 个赏品')
  await phone.tap('全选')
  await phone.sees('已选 2000 个，共 2001 个')
  await phone.tap('进阶')
  await phone.arrives('/plugins/shop_market/index/index')
})
