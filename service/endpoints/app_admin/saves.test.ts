/*
 * Checks that a refused save at the merchant's desk leaves the shop as it was. Forms that are in
 * order get spoiled one value at a time, single cases have to give a certain message, and the last
 * test lets daily boxes fail while days go by. The first two compare a picture of the shop from
 * before a save with one from after it. That first picture has to be taken after all preparation,
 * or the preparation itself would count as a change.
 */
import { isDeepStrictEqual } from 'node:util'
import { deserialize, serialize } from 'node:v8'
import { expect, test } from 'vitest'
import type { EndpointName } from '../../../src/domain/endpoints'
import { buy } from '../../../tests/buy'
import { openShop, type Shop } from '../../test-shop'

const [CLASSIC, INFINITE, SMALL, PACKS] = [1, 3, 4, 5]

type Form = Record<string, any>
interface Desk extends Shop {
  read: (key: string, data?: object) => Promise<any>
  save: (key: string, form: object) => Promise<any>
}

function openDesk(): Desk {
  const shop = openShop()
  // The desk asks as `shop.other`, while `me` stays the buyer. The key is only asserted to be an
  // endpoint name, so the type check lets a misspelt one through.
  const [as, name] = [shop.other, (key: string) => `app_admin.${key}` as EndpointName]
  return {
    ...shop,
    read: (key, data) => shop.ask(name(key), data, { as, method: 'GET' }),
    save: (key, form) => shop.ask(name(key), form, { as, method: 'POST' }),
  }
}

/** All that a save could change. */
function pictureOf({ world }: Shop): Record<string, Buffer> {
  // Comes before anything is read, so that both pictures show a shop that has caught up.
  world.agenda.catchUp()
  const { lottery, sales, claims, cashOuts, applications, goods, shops } = world
  const { boxes, calendar } = lottery
  // Series with 1000 prizes or more are left out here and in `boxes`, so those two parts don't
  // show a change in one of them.
  const series = world.series.filter(({ prizes }) => prizes.length < 1000)
  const parts = {
    series,
    accounts: world.accounts.all,
    coupons: world.coupons.kinds,
    purses: world.accounts.all.map(({ purse }) => purse),
    bank: world.bank.taken(),
    boxes: series.map((one) => [boxes.numbers(one), boxes.openBox(one), boxes.remaining(one)]),
    refills: [calendar.refills('daily'), calendar.refills('replacement')],
    orders: [sales.all, lottery.shipments.all, claims.all(), cashOuts.all(), applications.all()],
    goods: [goods.mall.goods, goods.mall.categories, world.comments.all(goods.mall.goods)],
    settings: [world.settings, world.payAccounts, shops.mall, shops.all.map(({ categories }) => categories)],
  }
  // Serialized at once, because the parts are live objects: a kept reference would change along
  // with the shop, and no difference would be found.
  return Object.fromEntries(Object.entries(parts).map(([name, part]) => [name, serialize(part)]))
}

/** What is different in a later picture. The same numbers can be written in two ways. */
const changesIn = (before: Record<string, Buffer>, after: Record<string, Buffer>) =>
  Object.keys(before).filter(
    (part) => !before[part].equals(after[part]) && !isDeepStrictEqual(deserialize(before[part]), deserialize(after[part])),
  )

/**
 * The first cash-out without a state. The `!` relies on the test shop having one.
 */
const waiting = ({ world }: Desk) => world.cashOuts.all().find(({ state }) => !state)!
const seriesForm = async ({ read }: Desk, id = CLASSIC) => (await read('series_edit', { id })).series_info
/**
 * No `page` is sent, so this looks at the first page only. If no box there has status 1, `.id`
 * throws.
 */
const firstBox = async ({ read }: Desk, id = CLASSIC) =>
  (await read('series_edit', { id })).boxes_list.find(({ status }: Form) => status === 1).id
const inJson = (form: Form) => ({ form: JSON.stringify(form) })

/** What the desk's pages send when nothing is wrong. */
const saves: [key: string, load: (desk: Desk) => unknown, send?: (form: Form) => object][] = [
  ['series_edit', async (desk) => ({ series_info: await seriesForm(desk) })],
  ['bind_kinds', async ({ read }) => ({ id: 1, type: '2', bind_kinds: (await read('series_edit', { id: 1 })).bind_kinds })],
  ['load_boxes', () => ({ id: CLASSIC, add_boxes_num: 1 })],
  ['load_boxes_fore', () => ({ id: CLASSIC, add_boxes_num: 1, type: 1, foreshow_time: '2026-10-2 08:00:00' })],
  ['load_boxes_fore', () => ({ id: CLASSIC, add_boxes_num: 1, type: 2, foreshow_time: '08:00' })],
  [
    'load_boxes_data',
    async (desk) => {
      const id = await firstBox(desk)
      return { id, edit_box_data: (await desk.read('load_boxes_data', { id })).edit_box_data }
    },
  ],
  ['delete_all_boxes', async (desk) => ({ ids: [await firstBox(desk), await firstBox(desk, SMALL)] })],
  ['series_del', ({ world }) => ({ id: world.series.at(-1)!.id })],
  ['goods_edit', async ({ world, read }) => (await read('goods_edit', { id: world.goods.mall.goods[0].id })).data.detail, inJson],
  [
    'cat_edit',
    async ({ world, read }) => (await read('cat_edit', { id: world.goods.mall.categories.at(-1)!.id })).data.detail,
    inJson,
  ],
  ['cat_destroy', ({ world }) => ({ id: world.goods.mall.categories.at(-1)!.id })],
  ['cash_save', (desk) => ({ id: waiting(desk).id, model_type: waiting(desk).kind, status: 3, content: '信息有误' })],
  ['pay_type_setting_edit', async ({ read }) => (await read('pay_type_setting_edit')).data.option],
  ['setting_edit', async ({ read }) => (await read('setting_edit')).data.detail, inJson],
  [
    'open_time_edit',
    async ({ read }) => ({ ...(await read('open_time_edit')).data.detail, type: 2, time_quantum: [['00:00:00', '24:00:00']] }),
    inJson,
  ],
  ['user_recharge', ({ me }) => ({ user_id: me.id, purse: 'balance', num: 1, type: 'sub' })],
  [
    'order_refund',
    ({ world }) => {
      // A claim can be asked only on an order, so each load buys one and asks anew. After an
      // accepted save the next round thus has a fresh claim to decide.
      const order = buy(world)
      return { id: world.claims.ask(order, order.lines, { kind: 'refund', reason: '少件' }).id, status: 2, content: '商品完好' }
    },
  ],
  [
    'order_address',
    async ({ world, read }) => {
      const { id } = buy(world)
      return { ...(await read('order_address', { id })).data.detail, id }
    },
  ],
]

/**
 * Dealt out by position, seven in turn: place 0 gets the empty text, place 6 the empty list, and
 * place 7 the empty text again. `1e999` becomes Infinity when read as a number. Adding a value
 * here changes which field gets which.
 */
const nonsense = ['', '-1', '1.5', '99999999', '1e999', 'x', []]

/** The places of all values in a form; the entries of a list are alike. */
const placesIn = (value: unknown, path: string[] = []): string[][] =>
  value && typeof value === 'object'
    ? Object.entries(value)
        .slice(0, Array.isArray(value) ? 2 : Infinity)
        .flatMap(([key, one]) => [[...path, key], ...placesIn(one, [...path, key])])
    : []

/**
 * Gives a copy with one value replaced and leaves the form itself alone, since the next round
 * starts from it. For `{ ids: [7, 8] }` the places are `ids`, `ids.0` and `ids.1`; putting 'x' at
 * the last gives `{ ids: [7, 'x'] }`. An empty path means that the place is reached. Places in a
 * list are compared as text, because `Object.entries` names them so.
 */
function withValue(form: any, [key, ...path]: string[], value: unknown): any {
  if (key === undefined) return value
  return Array.isArray(form)
    ? form.map((one, place) => (String(place) === key ? withValue(one, path, value) : one))
    : { ...form, [key]: withValue(form[key], path, value) }
}

test.each(saves)(
  'one wrong value: a refused %s changes nothing, and the shop goes on',
  async (key, load, send = (form) => form) => {
    const desk = openDesk()
    // The form is loaded before the picture is taken, as some loads buy something or ask for a
    // refund, and that has to be in the picture already.
    let [form, before] = [await load(desk), pictureOf(desk)]
    let refusals = 0
    // The places are those of the first form and stay the same, even when an accepted save brings
    // a new form to put the values into.
    for (const [place, path] of placesIn(form).entries()) {
      const value = nonsense[place % nonsense.length]
      const { code, msg } = await desk.save(key, send(withValue(form, path, value)))
      // Any code but 0 is a refusal, and the same form and picture serve again. An accepted value
      // may have changed the shop, so both are taken anew, with the current edition in forms that
      // carry one.
      if (code) {
        refusals++
        expect(changesIn(before, pictureOf(desk)), `${path.join('.')}: ${value}, ${msg}`).toEqual([])
      } else [form, before] = [await load(desk), pictureOf(desk)]
    }
    // If all values were accepted, no pictures would have been compared and the row would prove
    // nothing.
    expect(refusals).toBeGreaterThan(0)
    // Two days on, what an accepted save has planned can come due. Only the code of the first
    // answer is checked; the other two calls just have to come back without throwing.
    desk.time.now += 2 * 86_400_000
    for (const id of [CLASSIC, INFINITE]) {
      expect((await desk.ask('question.homeSeries', { box_type_id: 1 })).code).toBe(0)
      await desk.ask('blind_box.boxes', { series_id: id })
      await desk.ask('order.trail', { series_id: id, num: 1, type: 2 })
    }
  },
  30_000,
)

/** Somebody pays for draws of a series and doesn't open them yet. */
function sellAhead({ world, me }: Desk, id: number, count: number): void {
  const series = world.series.find((one) => one.id === id)!
  me.realName = '李乐'
  world.books.open(me, { points: 10_000_000 })
  const choice = { kind: 'chances' as const, series, count, times: 1, coupon: 0, usePoints: true }
  // Paid but not opened, so the whole `count` is still owed. That is the number in the expected
  // message: 500 draws give 还有500抽已售未开.
  world.lottery.orders.pay(world.lottery.orders.create(me, choice), 'outside')
}

/**
 * Each function prepares the desk and returns the save to be refused as a second function, which
 * leaves room to take the picture in between. The message needs to be only a part of the answer's.
 */
const refusals: [what: string, msg: string, save: (desk: Desk) => Promise<any>][] = [
  [
    'a play type whose boxes would be too many',
    '总箱数不能超过10000',
    async (desk) => {
      const series_info = { ...(await seriesForm(desk, INFINITE)), play_id: '1', boxes_num: '20000' }
      return () => desk.save('series_edit', { series_info })
    },
  ],
  [
    'fewer boxes than what was sold needs',
    '还有500抽已售未开',
    async (desk) => {
      sellAhead(desk, CLASSIC, 500)
      await desk.save('series_edit', { series_info: { ...(await seriesForm(desk)), boxes_num: '4' } })
      const { bind_kinds } = await desk.read('series_edit', { id: CLASSIC })
      // The id of the saved pool makes `load_boxes` renew all boxes; without it the call would be
      // about adding some.
      const { bind_kinds_id } = await desk.save('bind_kinds', { id: CLASSIC, type: '2', bind_kinds })
      return () => desk.save('load_boxes', { id: CLASSIC, bind_kinds_id })
    },
  ],
  [
    'a play type that needs all boxes anew, while the merchant does not know it',
    '该步骤会初始化所有箱子',
    async (desk) => {
      const series_info = { ...(await seriesForm(desk)), play_id: '10' }
      return () => desk.save('series_edit', { series_info })
    },
  ],
  [
    'another play type for packs',
    '该系列每包5件',
    async (desk) => {
      const series_info = { ...(await seriesForm(desk, PACKS)), play_id: '10' }
      // With `initialize` sent, a missing confirmation can't be the reason for the refusal, unlike
      // in the case above.
      return () => desk.save('series_edit', { series_info, initialize: 1 })
    },
  ],
  [
    'boxes of several series, one of them sold ahead',
    '还有869抽已售未开',
    async (desk) => {
      sellAhead(desk, SMALL, 869)
      const { boxes_list } = await desk.read('series_edit', { id: SMALL })
      // The box of the series that owes nothing comes first, so this would show if it were deleted
      // before the other one is refused.
      const ids = [await firstBox(desk), boxes_list.at(-1).id]
      return () => desk.save('delete_all_boxes', { ids })
    },
  ],
  [
    'more boxes every day than there can be',
    '总箱数不能超过10000',
    async (desk) => () =>
      desk.save('load_boxes_fore', { id: CLASSIC, add_boxes_num: 20_000_000, type: 2, foreshow_time: '12:01' }),
  ],
  [
    'boxes at a time that no clock shows',
    '请选择补箱时间',
    async (desk) => () => desk.save('load_boxes_fore', { id: CLASSIC, add_boxes_num: 1, type: 2, foreshow_time: '25:99' }),
  ],
  [
    'a series that opens on certain days, and none is named',
    '请选择自定义时间的星期',
    async (desk) => {
      // Both switches are on, so `hoursIn` asks for days and refuses the empty list. With type 0
      // it would not look at them.
      const series_info = { ...(await seriesForm(desk)), foretiming_switch: '1', foretiming_type: '1', week_open: [] }
      return () => desk.save('series_edit', { series_info })
    },
  ],
]

test.each(refusals)('%s: nothing of it is done', async (_, msg, prepare) => {
  const desk = openDesk()
  const save = await prepare(desk)
  const before = pictureOf(desk)
  expect(await save()).toMatchObject({ code: 1, msg: expect.stringContaining(msg) })
  expect(changesIn(before, pictureOf(desk))).toEqual([])
})

test('boxes that can not be made are told to the merchant once, and hold up no others', async () => {
  const desk = openDesk()
  const { world, time, other: owner } = desk
  const [full, next] = [CLASSIC, SMALL].map((id) => world.series.find((one) => one.id === id)!)
  for (const { id } of [full, next]) await desk.save('load_boxes_fore', { id, add_boxes_num: 3, type: 2, foreshow_time: '20:00' })
  // Fills the first series to exactly 10000 boxes, so that not even three more fit, while the
  // second still has room.
  await desk.save('load_boxes', { id: full.id, add_boxes_num: 10_000 - full.boxes })
  const before = next.boxes
  time.now += 3 * 86_400_000
  expect((await desk.ask('question.homeSeries', { box_type_id: 1 })).code).toBe(0)
  // Three days with three boxes each make 9.
  expect(next.boxes).toBe(before + 9)
  const texts = world.messages.of(owner, 2).map(({ text }) => text)
  // Three days have passed, yet only one message about the missing boxes may be there.
  expect(texts.filter((text) => text.includes('未能补上'))).toEqual([`${full.name}的3箱未能补上：总箱数不能超过10000`])
})
