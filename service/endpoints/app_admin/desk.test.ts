/*
 * Tests the administrator's endpoints against a shop opened anew for each test, and looks at what
 * buyers then meet. Requests go through `desk` as the administrator, or through `save` where the
 * form encoding matters too. What follows is checked by asking as a buyer or by looking into
 * `world`. Saving tests load a record first, since it carries the edition mark that the save
 * needs.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { qs } from '../../../src/core/asking/qs'
import { timeOf } from '../../../src/domain/dates'
import type { EndpointName } from '../../../src/domain/endpoints'
import { methodsOf } from '../../../src/domain/methods'
import { isForAdministrators } from '../../access'
import { readBody, readFields } from '../../request-data'
import { openShop, type Shop } from '../../test-shop'
import { endpointNames } from '../index'

const CLASSIC = 1
const INFINITE = 3
const DUEL = 14
const HUGE = 15

/**
 * The shop's own `other` is its administrator and is called `owner` here, while `other` is an
 * ordinary buyer. These are `let` because each test gets a new shop; a value kept from an earlier
 * one would point into a world no longer used.
 */
let { service, world, time, me, other: owner, ask }: Shop = openShop()
let other = world.accounts.all[1]
beforeEach(() => {
  ;({ service, world, time, me, other: owner, ask } = openShop())
  other = world.accounts.all[1]
})

const desk = (name: EndpointName, data: object = {}, method?: string) => ask(name, data, { as: owner, method })
/** As the app sends what it saves whole. */
const save = async (name: EndpointName, record: object) => {
  const body = qs.stringify(record)
  const headers = { 'Content-Type': 'application/x-www-form-urlencoded' }
  const request = new Request('http://shop/', { method: 'POST', headers, body })
  // Encoding and reading the record again turns numbers into text and lists into keyed fields, as
  // happens to a real form. Both limits are lifted so that very large pools fit.
  return desk(name, await readFields(request, await readBody(request, Infinity), Infinity), 'POST')
}
const series = (id = CLASSIC) => desk('app_admin.series_edit', { id }, 'GET')
const box = (id: number, of = CLASSIC) => world.lottery.boxes.boxOf(of, id)
/**
 * Orders one draw and asks for its payment. The bill in `order_str` stays open until a test pays
 * it, so something can happen in between.
 */
const order = async (box_id: number, as = other) => {
  as.realName = '李乐'
  const form = { type: 2, series_id: CLASSIC, box_id, num: 1, use_pulse: 2, pay_type: 'app_alipay' }
  const { data } = await ask('order.create_order', form, { as })
  return ask('order.pay', { order_no: data.order_no, pay_type: 'app_alipay' }, { as })
}

test('nobody else gets in, with any token', async () => {
  const guarded = endpointNames.filter(isForAdministrators)
  // Without this, a filter that finds nothing would leave the loops empty and the test would pass.
  expect(guarded.length).toBeGreaterThan(30)
  for (const name of guarded)
    for (const method of methodsOf(name))
      for (const as of [me, other, { ...me, token: '' }, { ...me, token: 'guessed' }]) {
        const answer = await ask(name, { id: 1 }, { as, method })
        expect(answer, `${name} by ${method}`).toMatchObject({
          msg: expect.stringMatching(/您没有管理权限|请先登录/),
          data: null,
        })
      }
})

test('what came in from outside is told by who brought it', async () => {
  // All three are ordered for Alipay but paid by different means below, which shows that the
  // figures go by who brought the money and not by what the order named.
  const bills = [await order(1), await order(2), await order(3)].map(({ data }) => data.order_str)
  const pay = (bill: string, provider: string) =>
    service.fetch(new Request('http://shop/phone/pay', { method: 'POST', body: JSON.stringify({ provider, order: bill }) }))
  const figures = async () => (await desk('app_admin.all_num', { type: '0' })).data.xs_data
  // The shop may have takings already, so only the difference is compared.
  const before = await figures()
  await pay(bills[0], 'wxpay')
  await pay(bills[1], 'alipay')
  world.bank.pay(bills[2], 'card')
  const after = await figures()
  const more = ['wx_zf', 'zfb_cz', 'kj_cz', 'z_xs'].map((key) => after[key] - before[key])
  // Each draw costs 59, once for each of the three means, and the last figure is their sum: 3 × 59
  // = 177.
  expect(more).toEqual([59, 59, 59, 177])
})

describe('pools', () => {
  test('a normal pool waits for the next boxes, and those that are there keep what they hold', async () => {
    const { bind_kinds } = await series()
    const rows = bind_kinds.filter(({ kinds }: any) => ['SP', 'D'].includes(kinds))
    // The probabilities must add up to 100: the first row has 0 and the four others 25 each. The
    // pieces are 1 + 4 × 4 = 17.
    rows.forEach((row: any, index: number) => Object.assign(row, { total: index ? 4 : 1, probability: index ? 25 : 0 }))
    const saved = await save('app_admin.bind_kinds', { id: CLASSIC, type: '2', bind_kinds: rows })
    expect(saved).toMatchObject({ code: 0, bind_kinds_id: expect.any(Number) })
    expect(box(36).size).toBe(80)
    // The 36 boxes that were there keep their contents; only number 37 is filled from the new
    // pool.
    await desk('app_admin.load_boxes', { id: CLASSIC, add_boxes_num: 1 })
    const { currentBoxesData } = await ask('blind_box.boxes', { series_id: CLASSIC, box_id: 37 })
    const shown = currentBoxesData.bind_kinds.map(({ kinds, refresh_probability }: any) => [kinds, refresh_probability])
    // What buyers see follows the pieces in the box, not the probabilities that were saved: 1 of
    // 17 is 5.882% and 4 of 17 are 23.529%.
    expect(shown).toEqual([['SP', '5.882%'], ...Array(4).fill(['D', '23.529%'])])
    expect([box(1).size, box(36).size, box(37).size]).toEqual([80, 80, 17])
  })

  test('the presents of a duel change at once', async () => {
    const { bind_kinds_1: rows } = await series(DUEL)
    // A single row has to carry the whole 100 by itself.
    Object.assign(rows[0], { total: 1, probability: 100 })
    await save('app_admin.bind_kinds', { id: DUEL, type: '1', bind_kinds: [rows[0]] })
    const { win_loss_kinds } = (await ask('blind_box.win_loss_box', { series_id: DUEL, type: 1 })).data
    expect(win_loss_kinds).toMatchObject([{ goods_id: rows[0].goods_id, refresh_probability: '100%' }])
  })

  test('boxes are made anew once for each saved pool, and whoever pays for one that is gone gets the money back', async () => {
    // The bill is made while the old box 3 exists and is paid only after the boxes were made anew.
    const bill = (await order(3)).data.order_str
    const held = world.lottery.bag.lying(me.id).length
    const { bind_kinds } = await series()
    const { bind_kinds_id } = await save('app_admin.bind_kinds', { id: CLASSIC, type: '2', bind_kinds })
    const again = () => desk('app_admin.load_boxes', { id: CLASSIC, bind_kinds_id })
    expect(await again()).toMatchObject({ code: 0 })
    // The same saved pool can't be used twice, so a second press doesn't wipe the new boxes.
    expect(await again()).toMatchObject({ code: 1 })
    expect(world.lottery.boxes.numbers(world.series[0])).toHaveLength(36)
    // The number of the box stays while its round goes up, which tells the new box from the one
    // that older orders meant.
    expect(box(2)).toMatchObject({ drawn: 0, round: 2 })
    const before = world.bank.taken()
    world.bank.pay(bill)
    // The money came in and went back, so the total is what it was before.
    expect(world.bank.taken()).toBe(before)
    expect(world.lottery.bag.lying(me.id)).toHaveLength(held)
  })

  test.each([
    ['rates that are no whole', { probability: 99 }, '审核概率总和不为100'],
    ['goods that do not exist', { goods_id: 7 }, '该赏品不存在'],
  ])('%s are refused', async (_, change, msg) => {
    const { bind_kinds } = await series()
    // Only the first row is spoiled, which is enough to have the whole pool refused.
    Object.assign(bind_kinds[0], change)
    const answer = await save('app_admin.bind_kinds', { id: CLASSIC, type: '2', bind_kinds })
    expect(answer).toMatchObject({ code: 1, msg: expect.stringContaining(msg) })
  })

  test('one prize of an endless series can be all there is', async () => {
    const { bind_kinds } = await series(INFINITE)
    // Only 3 pieces are entered but 5 are drawn below: in an endless series the total doesn't
    // limit what can be won.
    const rows = [{ ...bind_kinds[0], total: 3, probability: 100 }]
    const { bind_kinds_id } = await save('app_admin.bind_kinds', { id: INFINITE, type: '2', bind_kinds: rows })
    await desk('app_admin.load_boxes', { id: INFINITE, bind_kinds_id })
    const draw = world.lottery.draws.draw({ person: me, box: box(1, INFINITE), count: 5, paid: 0 })
    // Prizes that came for other reasons are left out, as they needn't be from the pool.
    expect(draw.won.filter(({ reason }) => reason === 'drawn').map(({ prize }) => prize.id)).toEqual(
      Array(5).fill(rows[0].goods_id),
    )
  })
})

describe('boxes', () => {
  test('several go at once, buyers pass over them, and draws that were sold can still be opened', async () => {
    const { boxes_list } = await series()
    const ids = boxes_list.slice(0, 2).map(({ id }: any) => id)
    // The keys are written as the app's form sends a list, one for each id.
    expect(await desk('app_admin.delete_all_boxes', { type: 'del', 'ids[0]': ids[0], 'ids[1]': ids[1] })).toMatchObject({
      code: 0,
    })
    // An old link leads to those that are left.
    for (const box_id of ['', 1])
      expect((await ask('blind_box.boxes', { series_id: CLASSIC, box_id })).currentBoxesData.box_id).toBe(3)
    // With boxes 1 and 2 gone, nothing lies before number 3, so going back is refused.
    const back = await ask('blind_box.find_pre_next_box_id', { series_id: CLASSIC, box_id: 3, flag: 1 })
    expect(back).toMatchObject({ code: 1 })

    const [account, one] = [other, world.series[0]]
    const choice = { kind: 'chances' as const, series: one, count: 1, times: 1, coupon: 0, usePoints: true }
    world.books.open(account, { points: 10_000 })
    // Paying gives the buyer a chance that isn't opened yet. That alone must keep the series from
    // being deleted.
    world.lottery.orders.pay(world.lottery.orders.create(account, choice), 'outside')
    expect(await desk('app_admin.series_del', { id: CLASSIC })).toMatchObject({
      code: 1,
      msg: expect.stringContaining('1抽已售未开，开完后才能删除'),
    })
  })

  test('whoever has won prizes of a series keeps them when it goes', async () => {
    const bag = async () => (await ask('blind_box.get_detail', { series_id: CLASSIC })).data.lottery_data_tj
    const before = await bag()
    // Makes sure there is something to lose; two empty lists would be equal as well.
    expect(before.length).toBeGreaterThan(0)
    expect(await desk('app_admin.series_del', { id: CLASSIC })).toMatchObject({ code: 0 })
    expect(await bag()).toEqual(before)
    expect((await ask('question.homeSeries', { box_type_id: 1 })).data.series.map(({ id }: any) => id)).not.toContain(CLASSIC)
    const { goods_id } = before[0]
    // A prize that was won keeps its page even though its series has gone from the home page.
    expect((await ask('new_integral.content', { id: goods_id })).code).toBe(0)
  })

  test('what lies in a box is changed for it alone, unless somebody drew from it meanwhile', async () => {
    const { boxes_list } = await series()
    const { id } = boxes_list[0]
    const load = async () => (await desk('app_admin.load_boxes_data', { id }, 'GET')).edit_box_data
    const rows = await load()
    rows[0].total = 50
    expect(await save('app_admin.load_boxes_data', { id, edit_box_data: rows })).toMatchObject({ code: 0 })
    // Box 1 held 80 pieces, 2 of them in the first row. Setting that row to 50 gives 80 - 2 + 50 =
    // 128, while box 2 keeps its 80.
    expect([box(1).remain, box(2).size]).toEqual([128, 80])
    rows[0].total = 40
    // These rows still carry the mark from before the first save. Whoever saved last may go on
    // from the same copy; with 40 in place of 50, the box now holds 118.
    expect(await save('app_admin.load_boxes_data', { id, edit_box_data: rows })).toMatchObject({ code: 0 })

    world.lottery.draws.draw({ person: me, box: box(1), count: 3, paid: 0 })
    // The rows say that nothing was drawn, but 3 draws have been made since, so the save is turned
    // down and fresh rows come back.
    const late = await save('app_admin.load_boxes_data', { id, edit_box_data: rows })
    expect(late).toMatchObject({
      code: 1,
      edit_box_data: await load().then((fresh) => fresh.map(({ total }: any) => ({ total }))),
    })
    // 118 less the 3 that were drawn; the refused save changed nothing.
    expect(box(1)).toMatchObject({ remain: 115, drawn: 3 })
    // A place without a tier hasn't been drawn, so the empty places must agree with what remains.
    expect(box(1).places.filter((tier) => !tier)).toHaveLength(115)
  })

  test('they arrive at the time that was set, and every day', async () => {
    const boxes = () => {
      // Moving the clock runs nothing by itself; what has come due is carried out here, before the
      // boxes are counted.
      world.agenda.catchUp()
      return world.lottery.boxes.seriesOf(DUEL).boxes
    }
    const [day, at] = ['2026-10-1', '20:30']
    // Type 1 takes a full date and happens once, while type 2 on the next line takes only a time
    // and comes back daily.
    await desk('app_admin.load_boxes_fore', { id: DUEL, add_boxes_num: 3, foreshow_time: `${day} ${at}:00`, type: 1 })
    await desk('app_admin.load_boxes_fore', { id: DUEL, add_boxes_num: 1, foreshow_time: at, type: 2 })
    const before = boxes()
    time.now = timeOf(2026, 10, 1, 20, 31)
    // One minute past the set time both have arrived: 3 at once and the first daily one.
    expect(boxes()).toBe(before + 4)
    time.now = timeOf(2026, 10, 3, 20, 31)
    // Two days later two more daily boxes are there, although nobody looked in between, so missed
    // days are made up for.
    expect(boxes()).toBe(before + 6)
  })
})

describe('a series', () => {
  const change = async (changes: object, id = CLASSIC, yes = {}) => {
    // Loaded anew for each change, so the edition is current and only the named fields differ.
    // `yes` goes beside the series, not into it.
    const { series_info } = await series(id)
    return save('app_admin.series_edit', { series_info: { ...series_info, ...changes }, ...yes })
  }

  test('has all that its editor wants, and sent back unchanged it spoils no order', async () => {
    for (const { id, name } of world.series) {
      // Kept to compare by identity afterwards: a box laid again would hold a new value, and draws
      // already sold from the old order would be upset.
      const { laid } = world.lottery.boxes.boxOf(id, 1)
      expect(await change({}, id), name).toMatchObject({ code: 0 })
      expect(world.lottery.boxes.boxOf(id, 1).laid, name).toBe(laid)
    }
  })

  test('goes back as it came, and buyers meet what changed', async () => {
    // A copy, because saving changes the series in place and comparing it with itself would prove
    // nothing.
    const before = { ...world.series[0] }
    expect(await change({})).toMatchObject({ code: 0 })
    // The fields listed after `before` are those that the first save may fill in or set to
    // undefined; everything else must be the same.
    expect(world.series[0]).toEqual({
      ...before,
      bonusByHand: false,
      resting: expect.anything(),
      only: undefined,
      hours: undefined,
      bonus: undefined,
    })
    await change({ name: '云朵兔 雨天', price: '60', buy_description: '第一行\n<b>第二行</b>' })
    const { series_data } = await ask('blind_box.boxes', { series_id: CLASSIC })
    // Each line becomes a paragraph, and `<` is escaped so that what the merchant typed is shown
    // as text and not taken as markup.
    const buy_description = '<p>第一行</p><p>&lt;b>第二行&lt;/b></p>'
    expect(series_data).toMatchObject({ name: '云朵兔 雨天', price: '60.00', buy_description })
  })

  test.each([
    ['for some people only', { show_permission: '1', permission_user_list: '[1]' }, '该系列仅对指定用户开放'],
    ['for much experience only', { min_ep: '1000000' }, '经验值达到1000000才能购买'],
    ['announced', { status: '4', foreshow_time: '2026-12-1 08:00:00' }, '该系列还未开售'],
    ['gone from the shelf', { is_close: '1', end_time: '2026-9-1 08:00:00' }, '该系列已下架'],
    ['for points', { pay_currency: '1' }, '积分不足'],
    ['open in the evening', { foretiming_switch: '1', time_quantum: [['20:00:00', '02:00:00']] }, '仅在每天 20:00-02:00开抽'],
  ])('that is %s can not be bought by others', async (_, changes, msg) => {
    expect(await change(changes)).toMatchObject({ code: 0 })
    // An empty purse makes the row about points fail for want of points. The other rows are
    // refused for their own reasons.
    world.books.open(other, { points: 0 })
    const trial = await ask('order.trail', { series_id: CLASSIC, num: 1, type: 2 }, { as: other })
    expect(trial).toMatchObject({ code: 1, msg: expect.stringContaining(msg) })
  })

  test('with money that comes back now and then promises no more than comes', async () => {
    const box = world.lottery.boxes.boxOf(CLASSIC, 1)
    // Pays the full price each time, so a bonus equal to the price means that all of the money
    // came back.
    const draw = () => world.lottery.draws.draw({ person: other, box, count: 1, paid: box.series.price }).bonus
    const offer = (type: string, value: object) =>
      change({ activity_type: '1', activity_setting: { type, value } }, CLASSIC, { initialize: 1 })
    const promise = async (as = other) => {
      const { series_data } = await ask('blind_box.boxes', { series_id: CLASSIC }, { as })
      // Reads both places where buyers see the offer, the setting and the limit in the
      // description; without a limit the second is undefined.
      return [series_data.activity_setting.value.first, /每人最多(\d+)次/.exec(series_data.buy_description)?.[1]]
    }
    await offer('2', { first: '100', limitHappyKill: '1' })
    expect(await promise()).toEqual(['100%', '1'])
    // A rate of 100% with a limit of 1 returns the first draw in full and nothing for the second.
    expect([draw(), draw()]).toEqual([box.series.price, 0])
    // The promise is made to each person: 0% to the one who has used it up, still 100% to somebody
    // else.
    expect([await promise(), await promise(me)]).toEqual([
      ['0%', '1'],
      ['100%', '1'],
    ])
    // The form still sends the limit that it doesn't show any more.
    await offer('1', { first: '1', limitHappyKill: '1' })
    // The entries are worked out from left to right, so the promise is read before the two draws.
    // Both come back, which shows that the limit sent along no longer counts.
    expect([await promise(), draw(), draw()]).toEqual([[1, undefined], box.series.price, box.series.price])

    await offer('2', { first: '50', thanks: '20' })
    // The editor gets back the two numbers as they were entered, not the rate that follows from
    // them.
    expect((await series()).series_info.activity_setting.value).toMatchObject({ first: '50', thanks: '20' })
    // Of the 50%, 20% are taken off again: 50 × (1 - 0.2) = 40.
    expect(await promise()).toEqual(['40%', undefined])
    const count = 2000
    let came = 0
    for (let turn = 0; turn < count; turn++) {
      // The box holds far fewer than 2000 pieces, so it is filled again whenever it runs empty.
      if (!box.remain) world.lottery.boxes.refill(box)
      came += Number(draw() > 0)
    }
    // With 2000 draws at 0.4 the usual spread is about 0.011, so a margin of 0.05 hardly ever
    // fails by chance but would notice the full 0.5.
    expect(Math.abs(came / count - 0.4)).toBeLessThan(0.05)
  })

  test('whoever saves an old copy is told, and nothing is lost', async () => {
    // Both copies are loaded before either is saved, so they start from the same edition.
    const [{ series_info: mine }, { series_info: theirs }] = [await series(), await series()]
    const saveInfo = (series_info: object) => save('app_admin.series_edit', { series_info })
    expect(await saveInfo({ ...mine, price: '61' })).toMatchObject({ code: 0 })
    // Goes through with the old mark, as the last save came from this very copy.
    expect(await saveInfo({ ...mine, price: '62' })).toMatchObject({ code: 0 })
    expect(await saveInfo({ ...theirs, name: '别的' })).toMatchObject({ code: 1, msg: expect.stringContaining('已被其他人修改') })
    // The price is that of the second save, in hundredths, and the name shows that nothing of the
    // refused copy got in.
    expect(world.series[0]).toMatchObject({ price: 6200, name: '云朵兔 云端下午茶' })
  })

  test('with ten thousand prizes is saved like any other', async () => {
    const { bind_kinds } = await series(HUGE)
    // Makes sure that the pool really is that large, so that the save below puts the whole way
    // through the form to the test.
    expect(bind_kinds).toHaveLength(10_000)
    expect(await save('app_admin.bind_kinds', { id: HUGE, type: '2', bind_kinds })).toMatchObject({ code: 0 })
  })
})
