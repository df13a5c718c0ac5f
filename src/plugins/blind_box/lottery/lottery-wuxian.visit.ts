/*
 * Drives the page of endless series, and now and then that of boxes, by taps, while the tests
 * change the simulated world behind it. A visit starts with a series already open or at home, from
 * where the page is opened on top. Own draws go through openSheet and then drawOnce, in that
 * order, because the second needs a sheet that already has its price; somebodyDraws acts for other
 * people. Races are staged by holding back an answer and releasing it later. Results are read from
 * the visible text, the state of the page and the list of requests.
 */
import { expect, test } from 'vitest'
import { drawPages } from '@/domain/draws/series'
import type { Reign } from '@/domain/draws/throne'
import { visit, type Visit } from '../../../../tests/visit'

const HOME = '/plugins/blind_box/index/index'
const GUARANTEED = 3
const TYPED_TIMES = 23
const LISTED_TIMES = 10

const me = (phone: Visit) => phone.world.accounts.all[0]
const draw = (phone: Visit) => phone.page().draw

/** The collector in front of a series, with enough points for every draw. */
async function look(
  series: number,
  { page = drawPages.infinite, ...options }: { page?: string } & Parameters<typeof visit>[1] = {},
) {
  const phone = await visit(`${page}?series_id=${series}&box_id=`, {
    as: 'collector',
    storage: { agree: true },
    ...options,
    // Standing after the spread, this replaces a world passed in the options, so that one has to
    // be called by hand. It runs second and finds the account already filled.
    world: (world) => {
      world.books.open(world.accounts.all[0], { points: 1_000_000 })
      options.world?.(world)
    },
  })
  await phone.until(() => draw(phone)?.box.state.answer, 'no box')
  return phone
}

/** The collector where endless series are chosen, who has seen the tutorial. */
const atHome = () => visit(HOME, { as: 'collector', storage: { newcomer_tips_infinite: false } })

/**
 * The sheet is ready only when payTotal is no longer null; a tap on the button before that would
 * come without a price.
 */
async function openSheet(phone: Visit, count = 1) {
  await phone.tap(`岚×${count}`)
  await phone.until(() => draw(phone).purchase.state.payTotal !== null, 'no price')
}

async function drawOnce(phone: Visit) {
  await phone.tap('立即兑换')
  await phone.until(() => draw(phone).result.lottreyResultVisible, 'no prizes')
}

test('a card is played with the draw it was chosen for, once', async () => {
  const phone = await look(GUARANTEED)
  const cards = () => phone.world.lottery.props.of(me(phone).id)
  const owned = cards().length
  await openSheet(phone)
  await phone.tap('道具卡')
  await phone.tap('一成返还卡')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  const before = me(phone).purse.points
  await drawOnce(phone)
  expect(cards()).toHaveLength(owned - 1)
  // The card returns a tenth: of 3900 points 390 come back, so the purse falls by 3510.
  expect(before - me(phone).purse.points).toBe(3900 - 390)
  await phone.sees('道具卡已使用，返还390积分')

  await phone.tap('再来一次')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await drawOnce(phone)
  // Drawing once more takes no further card: the count is still one below the start.
  expect(cards()).toHaveLength(owned - 1)
})

test('a card that has ended meanwhile does not stand in the way of the draw', async () => {
  const phone = await look(GUARANTEED)
  await openSheet(phone)
  await phone.tap('道具卡')
  await phone.tap('一成返还卡')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  // The card ends after it was chosen and priced, so the page learns of it only when the order is
  // placed. It then has to drop the card and find a new price before the draw can go through.
  for (const card of phone.world.lottery.props.of(me(phone).id)) card.end = 0
  await phone.tap('立即兑换')
  await phone.sees('道具卡不可用，请重新选择')
  await phone.misses('一成返还卡')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await drawOnce(phone)
})

test.each([
  ['', 1],
  ['0', 1],
  ['-3', 1],
  ['7', 7],
  ['300', 20],
  ['2.5', 2],
])('typed as a multiplier, "%s" counts as %i', async (typed, times) => {
  const phone = await look(TYPED_TIMES)
  await openSheet(phone)
  const field = await phone.until(() => phone.element.querySelector<HTMLInputElement>('.times-stepper input'))
  // Editing commands raise the input events that a keyboard would; setting the value directly
  // would raise none. The text goes in key by key, so "2.5" passes through "2." on its way.
  field.select()
  document.execCommand('delete')
  for (const key of typed) document.execCommand('insertText', false, key)
  field.blur()
  // Points and money pay together, 100 points to one unit of money, so the sum holds however the
  // price is split. At 25 for a single draw, "7" has to cost 175, and "300" is cut to 20 and costs
  // 500.
  await phone.until(
    () => Number(draw(phone).purchase.state.payTotal) + draw(phone).purchase.state.pointsUsed / 100 === 25 * times,
  )
  expect(field.value).toBe(String(times))
})

test('a multiplier of a list: step by step, or chosen; each has its own price', async () => {
  const phone = await look(LISTED_TIMES, { page: drawPages.box })
  await openSheet(phone)
  // Gives false while there is no price, so points left over from the previous multiplier cannot
  // pass for the new cost.
  const cost = () => draw(phone).purchase.state.payTotal !== null && draw(phone).purchase.state.pointsUsed
  await phone.tap('减少倍数')
  // One is the lowest step: going down from it asks for no price, and the request made on opening
  // stays the only one.
  expect(phone.asked('order.trail')).toHaveLength(1)
  await phone.tap('增加倍数')
  await phone.until(() => cost() === 2 * 3500)
  await phone.tap(/^2$/)
  await phone.tap('x10')
  await phone.until(() => cost() === 10 * 3500)
  await phone.tap('增加倍数')
  // The three requests are for 1, 2 and 10. Ten is the end of the list, so the last step up asks
  // for nothing.
  expect(phone.asked('order.trail')).toHaveLength(3)
})

const LADDER = 19
const DUEL = 20
const THRONE = 22

/** Somebody else draws while the page is open. */
const somebodyDraws = (phone: Visit, series: number, count: number, tier?: string) => {
  const { lottery } = phone.world
  const box = lottery.boxes.boxOf(series, 1)
  // The counts stay rewritten after the call. Later draws from the same series without a tier
  // therefore still meet only the prizes of the tier that was named last.
  if (tier) for (const prize of box.series.prizes) prize.count = prize.tier === tier ? 100_000 : 0
  lottery.buy(lottery.crowd[0], box, count)
  return lottery.crowd[0]
}

test('the big prize grows before everybody’s eyes, and falls back to whoever wins it', async () => {
  const phone = await look(LADDER)
  await phone.sees('当前等级为LV3')
  const hits = () => phone.world.lottery.ladders.of(phone.world.lottery.boxes.seriesOf(LADDER)).hits
  somebodyDraws(phone, LADDER, 10, 'D')
  // Rounded like the number on the page, to one decimal without a trailing zero: 30 hits of 80
  // read 37.5%, and 40 read 50%.
  await phone.sees(`${+((hits() / 80) * 100).toFixed(1)}%`)
  const reveller = somebodyDraws(phone, LADDER, 50)
  // This batch still draws from the D prizes set above, so it misses the big prize too and pushes
  // the hits past the 80 of the level.
  somebodyDraws(phone, LADDER, 50)
  await phone.sees('当前等级为LV4')
  await phone.sees(`本级狂欢者 ${reveller.nickname}`)
  await phone.sees('Max赏 Lv4')
  somebodyDraws(phone, LADDER, 1, 'Max')
  await phone.sees('当前等级为LV1')
  await phone.sees(/上个 Lv4.+赏获得者/)
})

test('whoever draws a big prize takes the throne', async () => {
  const phone = await look(THRONE)
  await phone.sees('大魔王')
  const king = somebodyDraws(phone, THRONE, 1, 'SP')
  await phone.sees(`大魔王 ${king.nickname}`)
  await phone.tap('大魔王')
  // The two texts may stand in either order on the page, so the pattern accepts both.
  await phone.sees(/本轮魔王.*我要挑战|我要挑战.*本轮魔王/)
})

test('a king who takes the throne right back keeps it', async () => {
  const phone = await look(THRONE)
  const king = somebodyDraws(phone, THRONE, 1, 'SP')
  await phone.sees(`大魔王 ${king.nickname}`)
  const { lottery } = phone.world
  const { state } = phone.page().throne
  const reigns = ({ nickname }: { nickname: string }) =>
    state.devilList.some((one: Reign) => one.be_single_status && one.nickname === nickname)
  // No tier is needed: the counts still allow SP alone, so this draw dethrones the first king.
  lottery.buy(lottery.crowd[1], lottery.boxes.boxOf(THRONE, 1), 1)
  await phone.until(() => reigns(lottery.crowd[1]))
  somebodyDraws(phone, THRONE, 1)
  // The name of the first king was on the page before, so looking for it at once could succeed too
  // early. The state has to show the second reign, then the return, and the change of avatar has
  // to be over.
  await phone.until(() => reigns(king) && !state.avatarChange)
  await phone.sees(`大魔王 ${king.nickname}`)
})

test('one’s own draws count up once the prizes were seen; those of others change only what is left', async () => {
  const phone = await look(GUARANTEED, {
    world: ({ lottery }) => {
      // With D prizes alone in the series, no draw of either side can bring in a prize of another
      // tier from the counts.
      for (const prize of lottery.boxes.seriesOf(GUARANTEED).prizes) prize.count = prize.tier === 'D' ? 20_000 : 0
    },
  })
  const before = draw(phone).box.state.maxClick
  await phone.sees(`连击 x${before}`)
  somebodyDraws(phone, GUARANTEED, 50)
  await phone.sees('本轮剩余：29')
  await phone.sees(`连击 x${before}`)
  await openSheet(phone, 3)
  await drawOnce(phone)
  // Read at once, without waiting: while the prizes lie open the count must still be the old one.
  // It moves by the three draws only after they are accepted.
  expect(phone.text()).toContain(`连击 x${before}`)
  await phone.tap('收下')
  await phone.until(() => document.querySelector('.prize-grid--nearer .prize-grid__mark--sure'))
  await phone.sees(`连击 x${before + 3}`)
})

test('whoever has had a guaranteed prize can have it again as soon as others have begun a new cycle', async () => {
  const phone = await look(GUARANTEED, {
    world: ({ accounts, lottery }) => {
      const box = lottery.boxes.boxOf(GUARANTEED, 1)
      for (const prize of box.series.prizes) prize.count = prize.tier === 'D' ? 20_000 : 0
      lottery.buy(accounts.all[0], box, 50)
      // Set after the fifty draws, which would otherwise move it on. The next draw is number 999
      // and leaves the mark in place; the one after it, number 1000, takes the mark away.
      box.drawn = 998
    },
  })
  await phone.sees('本轮已获得')
  somebodyDraws(phone, GUARANTEED, 1)
  await phone.sees(/第\s*999\s*发/)
  await phone.sees('本轮已获得')
  somebodyDraws(phone, GUARANTEED, 1)
  await phone.misses('本轮已获得')
})

test('each pool of a duel is asked for once, and shown by itself', async () => {
  const phone = await look(DUEL)
  const pools = () => phone.asked('blind_box.win_loss_box').map(({ type }) => Number(type))
  // Both pools are asked for before either answer arrives, so the first answer comes when its pool
  // is no longer the chosen one.
  const release = phone.holds('blind_box.win_loss_box')
  await phone.tap('岚池一览')
  await phone.tap('Vexo池一览')
  release()
  await phone.sees('D赏 65.7%')
  await phone.misses('SP赏')
  await phone.tap('岚池一览')
  await phone.tap('PK池一览')
  await phone.sees('SP赏 0.5%')
  // Going back to the first pool and on to the PK pool sends nothing: two requests serve all four
  // taps.
  expect(pools()).toEqual([1, 3])
})

test('records of one tier never stand under another', async () => {
  const phone = await look(THRONE)
  for (const tier of ['SP', 'A']) somebodyDraws(phone, THRONE, 3, tier)
  await phone.tap('中赏记录')
  await phone.sees('全部 SP赏 A赏')
  // The answers for SP and A arrive together after A was chosen last. Lines of SP would betray an
  // answer that was shown under the wrong tab.
  const release = phone.holds('blind_box.get_reward_wx')
  await phone.tap('SP赏')
  await phone.tap('A赏')
  release()
  await phone.until(() => phone.element.querySelectorAll('.draw-sheet .record-line').length)
  const tiers = [...phone.element.querySelectorAll<HTMLImageElement>('.record-line__tier')].map(({ src }) => src)
  expect(new Set(tiers).size).toBe(1)
  expect(tiers[0]).toContain('tier/A')
})

test('a draw stands in the records once, however many follow while somebody reads them', async () => {
  const phone = await look(THRONE)
  const records = () => [...phone.element.querySelectorAll('.draw-sheet .record-line')].map(({ textContent }) => textContent)
  await phone.tap('中赏记录')
  await phone.until(() => records().length, 'no records')
  const before = records().length
  // New draws push the older records further down the list. A next page that is cut by position
  // alone would then repeat lines that are already shown, which the set below would reveal.
  for (let draws = 0; draws < 12; draws++) somebodyDraws(phone, THRONE, 1)
  const sheet = phone.element.querySelector('.draw-sheet')
  sheet?.scrollTo({ top: sheet.scrollHeight, behavior: 'instant' })
  await phone.until(() => records().length > before, 'no further records')
  expect(new Set(records()).size).toBe(records().length)
})

/** An order that waits for its payment in WeChat, and what the link that leads to it says. */
function orderFromWechat({ accounts, lottery }: Visit['world'], series_id: number): string {
  const series = lottery.boxes.seriesOf(series_id)
  const choice = { kind: 'draw', series, count: 1, times: 1, coupon: 0, usePoints: false } as const
  // The order is made straight in the world and left unpaid. It belongs to the first account, so
  // that account has to be the one that pays.
  const { id } = lottery.orders.create(accounts.all[0], choice, { box: lottery.boxes.boxOf(series_id, 1) })
  return JSON.stringify({ pay_id: id, appid: 'wx' })
}

test.each([LADDER, GUARANTEED])(
  'a payment that was begun in WeChat ends here, and is asked for once: series %i',
  async (series_id) => {
    // The order needs a world to live in, so the page is visited plainly first and opened again
    // with the link.
    const phone = await visit(`${drawPages.infinite}?series_id=${series_id}`, { as: 'collector' })
    const para_jump = orderFromWechat(phone.world, series_id)
    void phone.page().$pages.open(drawPages.infinite, { series_id, para_jump })
    await phone.sees('确认付款')
    await phone.until(() => draw(phone)?.box.state.answer, 'no box')
    // Whatever counts draws waits for this one.
    expect(phone.text()).not.toContain('x-1')
    await phone.tap('确认付款')
    await phone.until(() => draw(phone)?.result.lottreyResultVisible, 'no prizes')
    // The order has to leave the address once it is settled, or the same address would bring it up
    // again.
    expect(phone.page().$pages.stack().at(-1).address).not.toContain('para_jump')
    expect(phone.asked('blind_box.pay_data_wx')).toHaveLength(1)
  },
)

test('whoever has to log in before a payment from WeChat is asked for it afterwards', async () => {
  const phone = await visit(`${drawPages.infinite}?series_id=${GUARANTEED}`)
  const para_jump = orderFromWechat(phone.world, GUARANTEED)
  void phone.page().$pages.open(drawPages.infinite, { series_id: GUARANTEED, para_jump })
  await phone.sees('立即登录')
  // The token is that of the account that owns the order; the payment has to come up by itself
  // after this, with no second visit to the link.
  phone.page().$user.loginByToken(phone.world.accounts.all[0].token)
  await phone.sees('确认付款')
})

test.each([
  ['an endless series', GUARANTEED, 1],
  ['a series of boxes behind an old link', 1, 0],
])('the draws of %s are called fair as far as anybody can check them', async (_, series, times) => {
  const phone = await look(series)
  await phone.sees('刷新')
  // Splitting gives one piece more than the word occurs: two pieces for one mention, one piece for
  // none.
  expect(phone.text().split('公平')).toHaveLength(times + 1)
})

test('a series without a queue of its own still respects one', async () => {
  const phone = await look(GUARANTEED)
  // Set in the state of the open page, because the answer for this series asks for no queue.
  draw(phone).box.state.currentBoxesData.need_queue = 1
  await phone.tap('岚×1')
  await phone.sees('请先加入队列')
  expect(draw(phone).purchase.state.buyModalVisible).toBe(false)
})

test('a series says that it has left the shelf, and sells nothing more', async () => {
  const phone = await look(GUARANTEED, {
    world: ({ lottery }) => {
      // The page has to be up within these 1.5 seconds to show the countdown, and then lives
      // through its end.
      lottery.boxes.seriesOf(GUARANTEED).closesAt = Date.now() + 1500
    },
  })
  await phone.sees('下架倒计时')
  await phone.misses('下架倒计时')
  await phone.sees('该系列已下架')
  await phone.tap('岚×1')
  expect(draw(phone).purchase.state.buyModalVisible).toBe(false)
})

test('a back press closes what lies over the page, the uppermost first, and only then the page', async () => {
  // Starting from home leaves a page underneath for the last back press to return to.
  const phone = await atHome()
  void phone.page().$pages.open(drawPages.infinite, { series_id: THRONE })
  await phone.tap('中赏记录')
  await phone.tap('点击查看')
  await phone.sees('序列号')
  await phone.back()
  await phone.misses('序列号')
  await phone.sees('点击查看')
  await phone.back()
  await phone.misses('点击查看')
  await phone.back()
  await phone.arrives(HOME)
})

test('a king who is late does not hold up the page', async () => {
  const phone = await atHome()
  // Only the request for the reigns is held, so the draw button has to appear without it.
  const release = phone.holds('blind_box.be_log')
  void phone.page().$pages.open(drawPages.infinite, { series_id: THRONE })
  await phone.sees('岚×1')
  release()
  await phone.sees('大魔王')
})

test('a series that did not load can be asked for again', async () => {
  const phone = await atHome()
  phone.behaves('blind_box.boxes', 'lost', 1)
  void phone.page().$pages.open(drawPages.infinite, { series_id: THRONE })
  await phone.tap('加载失败')
  await phone.sees('大魔王')
})

test('one win is told once in a while, passes between the tools, and comes anew with the box', async () => {
  const phone = await look(GUARANTEED, {
    behaves: { 'blind_box.infinite_series': { data: [{ series_id: GUARANTEED, time: '刚刚', goods_alias: 'A' }] } },
  })
  const flying = () => phone.element.querySelectorAll('.bullet-lanes__bullet').length
  await phone.until(() => flying() === 1)
  await new Promise((done) => setTimeout(done, 2500))
  expect(flying()).toBe(1)
  const asked = () => phone.asked('blind_box.infinite_series').length
  const before = asked()
  await phone.tap('刷新')
  await phone.until(() => asked() === before + 1)
  // Long enough for a second bullet to start, had the refresh added the win to the old one instead
  // of beginning anew.
  await new Promise((done) => setTimeout(done, 1500))
  expect(flying()).toBe(1)
})

test('at the top level the bar stays full', async () => {
  const phone = await look(LADDER)
  const bar = () => phone.element.querySelector('.prize-ladder__progress')?.getAttribute('aria-valuenow')
  await phone.until(() => Number(bar()) > 0)
  const progress = { currentLevel: 5, nextLevel: 0, currentHits: 0, nextLevelHits: 0 }
  // With this request failing, no answer from the world can overwrite the pushed level.
  phone.behaves('blind_box.bigger', 'unreachable')
  phone.world.live.toBox(LADDER, 1, { cmd: 'BOX', data: { progress } })
  await phone.until(() => bar() === '100')
  // An ordinary rise empties the bar after 800 ms and fills it again after 1600. At 1200 ms a bar
  // that wrongly took that path would stand at 0.
  await new Promise((done) => setTimeout(done, 1200))
  expect(bar()).toBe('100')
})

test('what duels gave away is closed by its cross alone', async () => {
  const phone = await look(DUEL)
  await phone.tap('Vexo池记录')
  await phone.sees('赠送')
  await phone.tapBeside()
  // Absence of a reaction cannot be waited for, so the dialog gets time in which it could have
  // closed.
  await new Promise((done) => setTimeout(done, 400))
  expect(phone.text()).toContain('赠送')
  await phone.tap('关闭')
  await phone.misses('赠送')
})

test.each([drawPages.infinite, drawPages.box])(
  '%s leads back from a series that is gone, however long one reads that',
  async (page) => {
    const phone = await atHome()
    await phone.page().$pages.open(page, { series_id: 9999 })
    await phone.sees('该系列不存在或已下架')
    // The message must neither close nor lead away by itself while it is being read.
    await new Promise((read) => setTimeout(read, 1500))
    await phone.tap('收到')
    await phone.arrives(HOME)
  },
)
