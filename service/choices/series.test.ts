/*
 * Fills in the merchant's form of a series and then comes as a buyer, to see whether each setting
 * shows on the home and the page and decides what can be bought. A check opens a counter, saves
 * changes with set, moves the clock if time matters, and reads the result through cards, page or
 * buy. State builds up within a counter, since set lays its changes over the form as last saved,
 * so the order of steps in a check matters. The tables are keyed by the form's own words, and the
 * last test compares them with its fields.
 */
import { expect, test } from 'vitest'
import { DAY, MINUTE, SECOND, timeOf } from '../../src/domain/dates'
import { saleStates } from '../../src/domain/draws/series'
import type { EndpointName } from '../../src/domain/endpoints'
import {
  experienceFields,
  happyFields,
  playTabList,
  seriesFields,
  type SeriesInfo,
} from '../../src/pages/app_admin/lottery-manage/edit-detail/series-fields'
import { expectAll } from '../../tests/choices'
import { openShop } from '../test-shop'

/**
 * Ids of series in the test shop; the checks count on ENDLESS never moving to a sold-out tab and
 * on SOLD_OUT having no boxes left.
 */
const [CLASSIC, ENDLESS, PRE_SALE, SOLD_OUT] = [1, 3, 16, 18]

/**
 * Loose on purpose of use: forms send numbers as strings, and answers are read by whatever key a
 * check needs.
 */
type Form = Record<string, any>

/** The merchant changes a series, and somebody else comes to buy. */
function openCounter(id = CLASSIC) {
  const shop = openShop()
  const { ask, world, me: buyer, other: owner, time } = shop
  const { lottery } = world
  const series = lottery.boxes.seriesOf(id)
  buyer.realName = '李乐'
  // Points start at 0, which the check of paying by points needs: it is refused first and given
  // points afterwards.
  world.books.open(buyer, { beans: 10_000_000, points: 0 })
  const desk = (key: string, data: object, method?: string) =>
    ask(`app_admin.${key}` as EndpointName, data, { as: owner, method })
  const page = () => ask('blind_box.boxes', { series_id: id })
  const ofPage = async (key: string) => (await page()).series_data[key]

  return {
    ...shop,
    buyer,
    series,
    desk,
    page,
    ofPage,
    // Moves the clock alone. A check that waits for something on the agenda has to call catchUp
    // itself.
    pass: (ms: number) => void (time.now += ms),
    /** Saves the form with these changes; the merchant reads that. */
    async set(changes: Form, told = '保存成功'): Promise<void> {
      // The saved form is read first and sent back whole with the changes on top, so settings from
      // an earlier call stay in force.
      const { series_info } = await desk('series_edit', { id }, 'GET')
      const { msg } = await desk('series_edit', { series_info: { ...series_info, ...changes }, initialize: 1 }, 'POST')
      // Looks for a part of the answer, so the usual words also match when the desk adds a remark.
      // A check that cares for the remark has to pass it.
      expect(msg).toContain(told)
    },
    /** The series as the home shows it, by the tab that it stands in. */
    async cards(): Promise<Record<string, Form>> {
      const found: Record<string, Form> = {}
      const look = async (tab: string, list: (page: number) => Promise<Form[]>) => {
        // One empty object to begin with lets the loop ask for page 1. It ends at the first page
        // without rows, so a list must run out at some point.
        for (let page = 1, rows = [{}] as Form[]; rows.length; page++) {
          rows = await list(page)
          for (const one of rows) if (one.id === id) found[tab] = one
        }
      }
      // Each play type has two tabs, and the words for the sold-out one get a suffix, so the key
      // of a card tells both the type and the state.
      for (const { id: box_type_id, name } of (await ask('question.homePlayType')).data)
        for (const [tab, words] of [
          ['onSale', name],
          ['soldOut', `${name} 售罄`],
        ])
          await look(words, async (page) => (await ask('question.homeSeries', { tab, box_type_id, page })).data.series)
      // Endless series have a list of their own, which knows no split into on sale and sold out.
      await look('无限赏', async (page) => (await ask('question.infiniteNum', { page, box_type: 0 })).data)
      return found
    },
    /** True once it is drawn, else why it can't be. */
    async buy(num = 1): Promise<true | string> {
      // Taken at each purchase, as the open box may be another one than last time.
      const box_id = lottery.boxes.openBox(series).id
      const wish = { type: 2, series_id: id, box_id, num, use_pulse: 2 }
      const ordered = await ask('order.create_order', wish)
      const { order_no } = ordered.data ?? {}
      // A refused order has no order_no. Its own answer then stands in for the payment, so the
      // next line gives back the reason for either refusal.
      const paid = order_no ? await ask('order.pay', { order_no, pay_type: 'bag' }) : ordered
      if (paid.code) return paid.msg
      const { code, msg } = await ask('order.get_result', { order_no })
      // Paying isn't enough: true means that the result of the draw could be fetched as well.
      return code === 0 || msg
    },
    /** Somebody else has drawn until the queue opens. */
    drawDown() {
      const box = lottery.boxes.openBox(series)
      // A single person of the crowd takes 52 pieces without payment, so the buyer has no draws in
      // this box of their own.
      lottery.draws.draw({ person: lottery.crowd[0], box, count: 52, paid: 0 })
      const [first] = lottery.turns.queueOf(box)
      // Whoever stands first in the queue gives up the place, so that the buyer can get a turn.
      if (first) lottery.turns.leave(first.person)
    },
  }
}

/** How many draws come back of so many, one time after the other. */
async function expectBack(activity_setting: Form, count: number, ...back: number[]): Promise<void> {
  const { set, buy, series, world } = openCounter()
  await set({ activity_type: '1', activity_setting })
  for (const part of back) {
    await buy(count)
    // The last draw on record is the one just bought. With 2 back of 10, its bonus is twice the
    // price of one draw.
    expect(world.lottery.draws.of(series).at(-1)!.bonus).toBe(part * series.price)
  }
}

/** The same where draws are paid with points, each of which is worth a cent. */
async function expectBackOfPoints(): Promise<void> {
  const { set, buy, series, world, buyer } = openCounter()
  const bonus = { activity_type: '1', activity_setting: { type: '1', value: { ten: '2' } } }
  // Enough for the 59000 that ten draws cost.
  world.books.open(buyer, { points: 100_000 })
  await set({ pay_currency: '1', price: '5900', ...bonus })
  expect(await buy(10)).toBe(true)
  // Ten draws at 5900 are 59000 points, and two of them back are 11800.
  expect(world.lottery.draws.of(series).at(-1)).toMatchObject({ paid: 59_000, bonus: 11_800 })
}

/** What buyers read on the page, and in its card at the home. */
async function expectShown(changes: Form, isOnPage = true): Promise<void> {
  const { set, cards, page } = openCounter()
  await set(changes)
  // The card gives the values in the form in which they were sent, so strings are compared with
  // strings.
  expect((await cards()).一番赏).toMatchObject(changes)
  if (isOnPage) expect((await page()).series_data).toMatchObject(changes)
}

const announced = { status: '4', foreshow_time: '2026-10-3 20:00:00' }
/**
 * The coupon can be had from the morning of the day before the sale opens.
 */
const withCoupon = { ...announced, is_coupon: '1', fore_coupon_id: '6', coupon_time: '2026-10-2 08:00:00' }

async function expectOpening(): Promise<void> {
  const { set, buy, time, cards } = openCounter()
  await set(announced)
  // The day is sent as 3 and read as 03, so the card's time is written anew and not just passed
  // on.
  expect([await buy(), (await cards()).一番赏.fore_time]).toEqual(['该系列还未开售', '2026-10-03 20:00:00'])
  // One minute past the hour. Nobody saves the form in between; the clock alone opens the sale.
  time.now = timeOf(2026, 10, 3, 20, 1)
  expect(await buy()).toBe(true)
  // Whoever still has the old form before them doesn't open it once more.
  await set(announced, '预告时间已过')
  // Nobody is told of an hour at which nothing can be drawn.
  await set({ foretiming_switch: '1', foretiming_type: '0', time_quantum: [['10:00:00', '12:00:00']] })
  await set({ ...announced, foreshow_time: '2026-10-5 20:00:00' }, '仅在每天 10:00-12:00开抽')
  // 10:00 is the very start of the daily hours and is accepted, so the start belongs to them.
  await set({ ...announced, foreshow_time: '2026-10-5 10:00:00' })
}

/** On a Thursday at noon, on the next Saturday at noon, and that evening. */
async function expectHours(changes: Form, ...open: boolean[]): Promise<void> {
  const { set, buy, time } = openCounter()
  await set({ foretiming_switch: '1', ...changes })
  // Hours counted from the start of 1 October: 12 is Thursday noon, 60 is Saturday noon and 69 is
  // Saturday at 21:00. timeOf carries the hours over into days.
  for (const [place, hour] of [12, 2 * 24 + 12, 2 * 24 + 21].entries()) {
    time.now = timeOf(2026, 10, 1, hour)
    // Where the place is open, buy must give true. Else false falls through to the matcher, which
    // wants a reason that speaks of the hours.
    expect(await buy(), `at ${hour}`).toEqual(open[place] || expect.stringContaining('开抽'))
  }
}

async function expectEnd(): Promise<void> {
  const { set, buy, pass, cards, ask, desk } = openCounter()
  await set({ is_close: '1', end_time: '2026-10-2 12:00:00' })
  expect(await buy()).toBe(true)
  // Nobody is told of boxes that come when the series has gone.
  for (const foreshow_time of ['2026-10-2 11:00:00', '2026-10-2 13:00:00'])
    await desk('load_boxes_fore', { id: CLASSIC, add_boxes_num: 1, type: 1, foreshow_time })
  const coming = (await ask('question.extraFore', { type: 1, page: 1 })).data.filter((one: Form) => one.series_id === CLASSIC)
  // Just the refill before the end is announced to buyers.
  expect(coming).toMatchObject([{ fore_time: '10-02 11:00' }])
  pass(DAY)
  const found = (await ask('newHome.search', { goodsName: '云端下午茶', prop: 'award', page: 1 })).data
  // After the end the series is gone from three places at once: it can't be bought, has no card
  // and isn't found by search.
  expect([await buy(), await cards(), found]).toEqual(['该系列已下架', {}, []])
  // The form can still be saved, but the merchant is told that this doesn't bring the series back.
  await set({ remark: '最后一批' }, '保存成功，下架时间已过，该系列不再出售')
  // Switching the end off puts the series on sale again, though the old end time is still in the
  // form.
  await set({ is_close: '0' })
  expect(await buy()).toBe(true)
}

async function expectCoupon(): Promise<void> {
  const { ask, set, world } = openCounter()
  const coupon = async () => (await ask('blind_box.fore_coupon', { series_id: CLASSIC })).data
  const take = async () => {
    // One person gets this coupon once a month, so each try needs a new account. The number of
    // accounts, filled up to eight digits, keeps the mobile numbers apart: 12 accounts give the
    // ending 00000012.
    const as = world.accounts.register({ nickname: '路人', mobile: `139${String(world.accounts.all.length).padStart(8, '0')}` })
    return (await ask('coupon.receive', { coupon_id: 6 }, { as })).msg
  }
  // With the sale opening on the 9th the coupon would run out before it could be used. The form is
  // refused, and the opening on the 3rd is accepted next.
  await set({ ...withCoupon, foreshow_time: '2026-10-9 20:00:00' }, '该优惠券在开售前就会过期')
  await set(withCoupon)
  expect(await coupon()).toMatchObject({ is_coupon: 1, coupon_name: '端盒大额券', coupon_time: '2026-10-02 08:00:00' })
  // It goes on living in the shop's other places.
  expect(await take()).toBe('领取成功，下月1日可再领一张')
  // Taking the coupon off the series ends its mention there, while the coupon itself can still be
  // received.
  await set({ is_coupon: '0' })
  expect([(await coupon()).is_coupon, await take()]).toEqual(['', '领取成功，下月1日可再领一张'])
}

/**
 * The tab in which the home puts each way to play. Several share one, so the name of the play is
 * no guide to the tab.
 */
const tabs: Record<string, string> = {
  一番赏: '一番赏',
  单随机: '倍开箱',
  双随机: '一番赏',
  三随机: '一番赏',
  自组赏: '排队赏',
  积分赏: '一番赏',
  非酋赏: '一番赏',
  随机包套: '一番赏',
  随机非酋: '一番赏',
  无限池: '无限赏',
  扭蛋机: '扭蛋机',
  洞洞乐: '洞洞乐',
}

const expectPlay = (play: string) => async () => {
  const { set, cards, buy } = openCounter()
  // The form stores a number, found here by its label. A label that is gone from the list makes
  // the check throw.
  await set({ play_id: playTabList.find(({ label }) => label === play)!.value })
  // The whole list of tabs is compared, so a card that shows up in a second tab fails too.
  expect([Object.keys(await cards()), await buy()]).toEqual([[tabs[play]], true])
}

/** What a buyer meets of each choice. */
const table: Record<string, () => Promise<void>> = {
  ...Object.fromEntries(Object.keys(tabs).map((play) => [`系列玩法: ${play}`, expectPlay(play)])),
  盲盒分类: async () => {
    const { ask, set } = openCounter()
    // Several shelves are sent as one string with commas.
    await set({ box_type: '2,3' })
    const [{ children }] = (await ask('question.homePlayType')).data
    const shelves = children.map(async ({ id }: Form) => {
      const { series } = (await ask('question.homeSeries', { tab: 'onSale', box_type_id: id, page: 1 })).data
      return series.some((one: Form) => one.id === CLASSIC)
    })
    // The answers follow the order of the shelves: the first no longer has the series, the two
    // that were named do.
    expect(await Promise.all(shelves)).toEqual([false, true, true])
  },
  排队抽数: async () => {
    const { ask, set, buy, drawDown, page, pass } = openCounter()
    // Three draws for each turn, and no condition for joining early.
    await set({ play_id: '3', queue_number: '3', buy_all_limit: '0' })
    const offers = async () => [(await page()).btnNumChecked, (await page()).currentBoxesData.can_buy_all]
    // Before the queue opens the limit doesn't count: up to 50 at once, or the whole box.
    expect(await offers()).toEqual([[1, 3, 5, 10, 50], 1])
    drawDown()
    // Now a turn holds 3 draws, so larger numbers and the whole box are no longer offered.
    expect(await offers()).toEqual([[1, 3], 0])
    pass(15 * SECOND)
    await ask('blind_box.join_queue', { series_id: CLASSIC, box_id: 1 })
    expect([await buy(5), await buy(1)]).toEqual(['每轮排队最多抽3发', true])
    // One of three is used. 3 at once would go beyond the two that are left, so just 1 is offered.
    expect(await offers()).toEqual([[1], 0])
    // Two more use up the turn, and the next one needs a new place in the queue.
    expect([await buy(1), await buy(1), await buy(1)]).toEqual([true, true, '请先加入队列'])
  },
  排队开门限抽: async () => {
    const { ask, set, drawDown, pass } = openCounter()
    await set({ play_id: '3', buy_all_limit: '7' })
    drawDown()
    const join = async () => (await ask('blind_box.join_queue', { series_id: CLASSIC, box_id: 1 })).msg
    pass(15 * SECOND)
    // A series that is sold out refuses the queue for that reason, before the rule for the first
    // minute is looked at.
    await set({ status: '3' })
    expect(await join()).toBe('该系列已售罄')
    await set({ status: '1' })
    // The buyer has drawn none of the 7 in this box and is kept out during the first 60 seconds.
    expect(await join()).toBe('前60秒仅限本箱抽满7发的玩家排队，请稍后再来')
    // 15 seconds have passed already, so this makes 75 and the early minute is over.
    pass(MINUTE)
    expect(await join()).toBe('')
  },

  '活动套类型: 无': async () => {
    // Series 6 has the activity in its description, which has to go with it.
    const { set, ofPage } = openCounter(6)
    await set({ activity_type: '0' })
    expect([await ofPage('activity_type'), await ofPage('buy_description')]).toEqual([0, expect.not.stringContaining('消消乐')])
  },
  '活动套类型: 消消乐': () => expectBack({ type: '1', value: { first: '1' } }, 1, 1),
  '活动套类型: 手动发放': async () => {
    const { set, ofPage } = openCounter(6)
    await set({ activity_type: '3' })
    // What is given by hand is no matter of the page: buyers read the same 0 as without an
    // activity.
    expect(await ofPage('activity_type')).toBe(0)
  },
  '消消乐模式: 固定模式': async () => {
    // Fixed mode gives a set number back, 2 of 10 here. Random mode below takes chances, and 100
    // makes its outcome certain.
    await expectBack({ type: '1', value: { ten: '2' } }, 10, 2)
    await expectBackOfPoints()
  },
  '消消乐模式: 随机模式': () => expectBack({ type: '2', value: { ten: '100' } }, 10, 1),
  '1抽': () => expectBack({ type: '2', value: { first: '100' } }, 1, 1),
  '3抽': () => expectBack({ type: '2', value: { third: '100' } }, 3, 1),
  '5抽': () => expectBack({ type: '2', value: { five: '100' } }, 5, 1),
  '10抽': () => expectBack({ type: '2', value: { ten: '100' } }, 10, 1),
  // Both are at 100, yet nothing comes back: thanks leaves no room for the win.
  谢谢参与: () => expectBack({ type: '2', value: { first: '100', thanks: '100' } }, 1, 0),
  // The third purchase would win by its chance, but two wins are the limit.
  获得上限: () => expectBack({ type: '2', value: { first: '100', limitHappyKill: '2' } }, 1, 1, 1, 0),

  '支付类型: 岚豆': async () => {
    const { set, buy, buyer } = openCounter()
    await set({ pay_currency: '0', price: '12.50' })
    const before = buyer.purse.beans
    // A price of 12.50 takes 1250 beans, so one bean is a hundredth of the price's unit.
    expect([await buy(), before - buyer.purse.beans]).toEqual([true, 1250])
  },
  '支付类型: 积分': async () => {
    const { set, buy, buyer, world, ofPage } = openCounter()
    // The coupon that is bound to this series. It is worth nothing where points are paid, so it
    // must stop being offered once the currency changes.
    const ofSeries = world.coupons.kinds.find(({ only }) => only.some(({ ware }) => ware === `series/${CLASSIC}`))!
    expect(world.coupons.isOffered(ofSeries)).toBe(true)
    await set({ pay_currency: '1', price: '300' })
    expect(world.coupons.isOffered(ofSeries)).toBe(false)
    expect([await buy(), await ofPage('pay_currency')]).toEqual(['积分不足', 1])
    world.books.open(buyer, { points: 301 })
    // 301 points less the price of 300 leave 1, which shows that beans weren't touched in their
    // place.
    expect([await buy(), buyer.purse.points]).toEqual([true, 1])
  },
  最小值: async () => {
    const { set, buy } = openCounter()
    await set({ min_ep: '999999' })
    expect(await buy()).toBe('经验值达到999999才能购买该系列')
  },
  最大值: async () => {
    const { set, buy } = openCounter()
    await set({ max_ep: '1' })
    expect(await buy()).toBe('该系列仅限经验值1以内的用户购买')
    // Equal bounds aren't tried here; a minimum above the maximum is refused when the form is
    // saved.
    await set({ min_ep: '2', max_ep: '1' }, '经验值最小值不能大于最大值')
  },
  是否开启显示权限: async () => {
    const { ask, set, cards, page, buy } = openCounter()
    // The list is a string of JSON with the ids as strings. The buyer isn't in it.
    await set({ show_permission: '1', permission_user_list: '["10002"]' })
    expect([await cards(), (await page()).msg]).toEqual([{}, '该系列仅对指定用户开放'])
    await set({ show_permission: '0' })
    expect([Object.keys(await cards()), await buy()]).toEqual([['一番赏'], true])
    // What was paid for can still be opened, and nothing more be bought.
    const { order_no } = (await ask('order.create_order', { type: 1, series_id: CLASSIC, num: 1, use_pulse: 2 })).data
    // Paid but not opened: an order of type 1 names no box and waits for open_box.
    await ask('order.pay', { order_no, pay_type: 'bag' })
    await set({ show_permission: '1' })
    // The page stays open to a buyer who still has something to open, while a new purchase is
    // refused.
    expect([(await page()).code, await buy()]).toEqual([0, '该系列仅对指定用户开放'])
    expect((await ask('order.open_box', { series_id: CLASSIC, num: 1 })).code).toBe(0)
    // With the last paid draw opened, the page closes to them as well.
    expect((await page()).msg).toBe('该系列仅对指定用户开放')
  },
  系列专属用户: async () => {
    const { set, cards, buyer, buy } = openCounter()
    // Saved with the buyer's own id, so the restriction is on and lets them through.
    await set({ show_permission: '1', permission_user_list: JSON.stringify([String(buyer.id)]) })
    expect([Object.keys(await cards()), await buy()]).toEqual([['一番赏'], true])
  },

  系列名称: () => expectShown({ name: '雨天云朵兔' }),
  副标题: () => expectShown({ remark: '只在雨天' }),
  单价: () => expectShown({ price: '12.50' }),
  原价: async () => {
    await expectShown({ old_price: '99.00' }, false)
    // 11.90 lies below the price of 12. Both must be in one form, as the rule compares them.
    await openCounter().set({ price: '12', old_price: '11.90' }, '原价不能低于单价')
  },
  主图: () => expectShown({ pic_url_1: '/img/cover.png' }),
  详情图: () => expectShown({ pic_url_2: '/img/detail.png' }),
  右下角标: () => expectShown({ pic_url_3: '/img/corner.png' }, false),
  购买说明: async () => {
    const { desk, set, ofPage } = openCounter()
    await set({ buy_description: '雨天半价' })
    // Plain words come back wrapped as a paragraph.
    expect(await ofPage('buy_description')).toBe('<p>雨天半价</p>')
    // The usual words of a play type know nothing of what this series gives on top.
    await set({ buy_description: (await desk('get_explan', { type: 1 })).value })
    expect(await ofPage('buy_description')).toContain('Last赏：送给抽走本箱最后一件的人')
  },
  总箱数: async () => {
    const { desk, set, page } = openCounter()
    await set({ boxes_num: '5' })
    // Saving the number alone leaves the 36 boxes as they are.
    expect((await page()).boxNum).toBe(36)
    const { bind_kinds } = await desk('series_edit', { id: CLASSIC }, 'GET')
    // The number takes effect when the pool is saved and boxes are made from it, in this order,
    // since load_boxes needs the id that the save gives.
    const { bind_kinds_id } = await desk('bind_kinds', { id: CLASSIC, type: '2', bind_kinds })
    await desk('load_boxes', { id: CLASSIC, bind_kinds_id })
    expect((await page()).boxNum).toBe(5)
  },

  '是否预告: 在售': async () => {
    const [{ set, buy }, empty, preSale] = [openCounter(), openCounter(SOLD_OUT), openCounter(PRE_SALE)]
    // Sold out by hand, with boxes still there, so it can be put back on sale.
    await set({ status: '3' })
    await set({ status: '1' })
    expect(await buy()).toBe(true)
    await empty.set({ status: '1' }, '箱子已全部抽完，请先补箱')
    // What can't be shipped yet is no more there than before.
    await preSale.set({ status: '1' })
    // The form is saved, yet the state that buyers read stays that of a pre-sale.
    expect(await preSale.ofPage('status')).toBe(saleStates.preSale)
    expect(await preSale.ofPage('remark')).toContain('预售')
    // Whoever comes by a link reads it before they pay, too.
    const { bind_kinds } = (await preSale.page()).currentBoxesData
    // Joined into text, equal pairs fall together in the set. One entry means that the whole pool
    // ships from the same day, and nothing after the comma means that delivery isn't possible yet.
    const days = new Set(bind_kinds.map(({ sell_begin_time, can_delivery }: Form) => [sell_begin_time, can_delivery].join()))
    expect([...days, await preSale.ofPage('buy_description')]).toEqual([
      '2026-10-31,',
      expect.stringContaining('2026-10-31起可申请发货'),
    ])
  },
  '是否预告: 售罄': async () => {
    for (const [id, tab] of [
      [CLASSIC, '一番赏 售罄'],
      [ENDLESS, '无限赏'],
    ] as const) {
      const { set, cards, buy } = openCounter(id)
      await set({ status: '3' })
      const { [tab]: card } = await cards()
      expect([card.status, await buy()]).toEqual([saleStates.soldOut, '该系列已售罄'])
    }
    const { desk, set, buy, pass, world } = openCounter()
    await desk('load_boxes_fore', { id: CLASSIC, add_boxes_num: 1, type: 2, foreshow_time: '20:00' })
    await desk('load_boxes_fore', { id: CLASSIC, add_boxes_num: 1, type: 1, foreshow_time: '2026-10-1 13:00:00' })
    // Two refills are waiting, one daily and one for a single hour. Calling the series sold out
    // cancels them, and the merchant is told.
    await set({ status: '3' }, '保存成功，已设置的补箱已取消')
    pass(DAY)
    // Without this the refills wouldn't be looked at, and the refusal below would prove nothing
    // about their being cancelled.
    world.agenda.catchUp()
    expect(await buy()).toBe('该系列已售罄')
  },
  '是否预告: 新品预告': expectOpening,
  预告时间: expectOpening,
  发放专属优惠券: expectCoupon,
  优惠券id: expectCoupon,
  领取时间: expectCoupon,
  // Of the three times just 21:00 lies between 20:00 and 22:00.
  定时预告: () => expectHours({ time_quantum: [['20:00:00', '22:00:00']] }, false, false, true),
  '定时周期: 每天': () => expectHours({ foretiming_type: '0', time_quantum: [] }, true, true, true),
  '定时周期: 自定义时间': () => expectHours({ foretiming_type: '1', week_open: ['6'], time_quantum: [] }, false, true, true),
  // Day 4 is Thursday, so the first time is open and both on Saturday are closed; the check above
  // turns this round with day 6.
  自定义时间: () => expectHours({ foretiming_type: '1', week_open: ['4'], time_quantum: [] }, true, false, false),
  // The hours count on each day: both noons lie between 10:00 and 13:00, the evening doesn't.
  时间范围: () => expectHours({ foretiming_type: '0', time_quantum: [['10:00:00', '13:00:00']] }, true, true, false),
  下架定时: expectEnd,
  下架时间: expectEnd,
}

test.each(Object.entries(table))('%s', (_, meet) => meet())

test('every choice of the form is here', () => {
  // Type 2 is the random mode, so the fields that happyFields gives are those of that mode.
  const record = { activity_setting: { type: '2' } } as SeriesInfo
  const own = seriesFields({ record, optionsSeries: [], opened: '2026-10-1 12:00:00', changePlaySeries: () => {} })
  // Three sources make up the form; a field added to one of them needs an entry in the table.
  expectAll(table, [...own, ...experienceFields, ...happyFields(record)])
})
