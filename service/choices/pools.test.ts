/*
 * Plays a merchant who edits the prize pools of a series and the buyers who then draw from it, and
 * compares what the desk answers, what the page shows and what is won. A check opens a stall,
 * sends its changes through the editor's own row logic, has boxes made from the saved pool, then
 * reads the page and empties a box. The checks stand in tables keyed by the words of the editor,
 * which test.each runs. The last test holds those keys against the editor's columns and options,
 * so a new choice without a check fails.
 */
import { expect, test } from 'vitest'
import { DAY } from '../../src/domain/dates'
import type { EndpointName } from '../../src/domain/endpoints'
import {
  changeRow,
  kindsTab,
  totalOf,
  type LotteryManagePrize as Row,
} from '../../src/pages/app_admin/lottery-manage/edit-detail/rates'
import { refillQuestion } from '../../src/pages/app_admin/lottery-manage/manage/refill'
import { expectAll } from '../../tests/choices'
import { kindOptions } from '../endpoints/app_admin/kind-rows'
import { openShop } from '../test-shop'

/**
 * Ids of series in the test shop. The sums below lean on what is in them: CLASSIC has 36 boxes of
 * 80 pieces, ENDLESS has one box that takes no refills.
 */
const [CLASSIC, ENDLESS, LADDER, SOLD_OUT] = [1, 3, 8, 18]
/** A row of the classic pool that is nothing special: 15 of 80. */
const PLAIN = 8

/** The merchant fills the boxes of a series, and others draw from them. */
function openStall(id = CLASSIC) {
  // The merchant is the shop's second person, passed as `as` by desk; page passes nobody and so
  // asks as the default one.
  const shop = openShop()
  const { ask, world, other: owner, time } = shop
  const { boxes, draws, crowd } = world.lottery
  const series = boxes.seriesOf(id)
  // The cast is needed because a key put together at run time is a plain string to the compiler.
  const desk = (key: string, data: object, method?: string) =>
    ask(`app_admin.${key}` as EndpointName, data, { as: owner, method })
  // The same key saves when it is sent otherwise, so GET has to be named here.
  const read = () => desk('series_edit', { id }, 'GET')

  return {
    ...shop,
    desk,
    read,
    series,
    // Asks anew on each call, so a check can compare the page before and after a change.
    page: () => ask('blind_box.boxes', { series_id: id }),
    /** Changes a row as the editor does, and makes the boxes anew where they are made from it. Gives what the merchant reads. */
    async change(changes: Partial<Row>, { place = PLAIN, type = '2', pool = 'bind_kinds' } = {}): Promise<string> {
      // The pool's name is the property of the answer that holds its rows: bind_kinds for the
      // boxes, bind_kinds_1 and bind_kinds_3 for the presents. The rows are changed in place and
      // sent back whole.
      const rows: Row[] = (await read())[pool]
      for (const [key, value] of Object.entries(changes)) changeRow(rows, place, key, value as string, false)
      // A changed total has all rates follow; what is missing is added by hand.
      changeRow(rows, 0, 'total', String(rows[0].total), false)
      // Number('0') counts as false, so rows without a rate are passed over. At least one row must
      // have a rate, as the next step writes to the row that is found.
      const first = rows.findIndex(({ probability }) => Number(probability))
      // Rates rounded to three places may miss 100 by a little. If they add up to 99.998 and this
      // row has 18.750, it becomes 18.752. toFixed keeps three places, which a sum of floats would
      // not.
      rows[first].probability = (Number(rows[first].probability) + 100 - Number(totalOf(rows, 'probability'))).toFixed(3)
      const saved = await desk('bind_kinds', { id, type, bind_kinds: rows })
      // A refusal ends here with its reason. So does a saved pool of another type, since boxes are
      // made from type 2 alone.
      if (saved.code || type !== '2') return saved.msg
      return (await desk('load_boxes', { id, bind_kinds_id: saved.bind_kinds_id })).msg
    },
    /** All that the crowd wins until the box is empty, or by so many draws. */
    draw(count = boxes.openBox(series).remain) {
      // The default count is read when draw is called, so it is what the box holds at that moment.
      // The number of earlier draws is kept to cut them off from the result.
      const [box, from] = [boxes.openBox(series), draws.of(series).length]
      // Five people take turns with single draws, and the box is held from before the loop, so the
      // draws stay with it to the last piece.
      for (let turn = 0; turn < count; turn++) draws.draw({ person: crowd[turn % 5], box, count: 1, paid: series.price })
      return draws
        .of(series)
        .slice(from)
        .flatMap(({ won }) => won)
    },
    async pass(ms: number) {
      // The clock moves first, so that the agenda finds what has come due by the new time.
      time.now += ms
      world.agenda.catchUp()
    },
  }
}

/**
 * Changes compared with this are proved twice: the pool was accepted, and boxes were made from it.
 */
const MADE = '已生成36箱'

/** What somebody can draw: its pieces and no others, with the chance that the page shows. */
const drawn = (kinds: string) => async () => {
  const { change, draw, page } = openStall()
  // The row goes from 15 to 35 pieces, so the box goes from 80 to 100 and the chance reads as a
  // plain 35%.
  expect(await change({ kinds, total: '35' })).toBe(MADE)
  const shown = (await page()).currentBoxesData.bind_kinds[PLAIN]
  expect([shown.kinds, shown.refresh_probability]).toEqual([kinds, '35%'])
  const { goods_id } = shown
  // The count can be exact because draw goes on until the box is empty; chance decides the order,
  // not the number.
  expect(draw().filter(({ prize }) => prize.id === goods_id && prize.tier === kinds)).toHaveLength(35)
}

/** What comes on top, once; and never where nothing ends. */
const given = (kinds: string) => async () => {
  const { change, draw, page } = openStall()
  expect(await change({ kinds })).toBe(MADE)
  const shown = (await page()).currentBoxesData.bind_kinds[PLAIN]
  // In place of a percentage the page says that the piece is a gift, as no draw can hit it by
  // chance.
  expect([shown.kinds, shown.refresh_probability]).toEqual([kinds, '附赠'])
  expect(draw().filter(({ prize }) => prize.id === shown.goods_id)).toHaveLength(1)
  // An endless pool has no last draw to hang such a gift on, so the desk refuses the pool before
  // boxes are made.
  expect(await openStall(ENDLESS).change({ kinds })).toContain(`${kinds}赏无法送出`)
}

/** Buyers see the big prize that grows as long as one is in effect. */
async function expectGrowth(): Promise<void> {
  const { change, page, draw, series } = openStall(LADDER)
  // Three signs have to agree: the flag, the words in the description and a row of the tier Max.
  // Together they catch a switch that reaches just part of the page.
  const isGrowing = async () => {
    const { open_bigger, series_data, currentBoxesData } = await page()
    const tiers = currentBoxesData.bind_kinds.map(({ kinds }: Row) => kinds)
    return [open_bigger, series_data.buy_description.includes('升级大赏'), tiers.includes('Max')]
  }
  expect(await isGrowing()).toEqual([1, true, true])
  // The row in effect stands first in this series, hence place 0 and not PLAIN.
  await change({ active: '0' }, { place: 0 })
  expect(await isGrowing()).toEqual([0, false, false])
  // With the row switched off, none of 500 draws may give one of the prize's levels.
  expect(draw(500).every(({ prize }) => !series.levels.includes(prize))).toBe(true)
  await change({ active: '1' }, { place: 0 })
  expect(await isGrowing()).toEqual([1, true, true])
  expect(await change({ kinds: 'Bigger', active: '1' })).toContain('不能升级')
}

/**
 * Without a side the row is an ordinary one: the flag is 0 and no presents come.
 */
const sided = (pk: string, side?: 'win' | 'lose') => async () => {
  const { change, draw, page, series } = openStall()
  await change({ pk })
  expect((await page()).open_win_loss).toBe(side ? 1 : 0)
  const presents = draw().filter(({ reason }) => reason === 'duel')
  // One present for each piece of the row: the 15 pieces are all drawn when the box is emptied, so
  // 15 presents come.
  expect(presents).toHaveLength(side ? 15 : 0)
  const pool = side === 'win' ? series.winners : series.losers
  // For a row without a side the list is empty and this holds by itself; the length above is what
  // counts there.
  expect(presents.every(({ prize }) => pool.includes(prize))).toBe(true)
}

const present = (pool: string, type: string) => async () => {
  const { ask, change } = openStall()
  // Types 1 and 3 end after saving, so the answer is that of the save and no boxes are made.
  // Buyers read these pools directly.
  expect(await change({ total: '0' }, { place: 0, type, pool })).toBe('保存成功')
  const { win_loss_kinds } = (await ask('blind_box.win_loss_box', { series_id: CLASSIC, type })).data
  expect(win_loss_kinds[0].refresh_probability).toBe('0%')
  // Tiers that hang on the course of a box are refused in a pool of presents.
  expect(await change({ kinds: 'Last' }, { place: 0, type, pool })).toContain('不能绑定First、Last、Bigger')
}

/** What is changed in a box is there for the next who draws from it. */
async function expectStock(): Promise<void> {
  const { desk, draw, page, series, world } = openStall()
  // The desk addresses a box by its `no`, while an order takes its `id`.
  const { no: id } = world.lottery.boxes.openBox(series)
  const { edit_box_data: rows } = await desk('load_boxes_data', { id }, 'GET')
  // The total is set directly, without changeRow, so no rate is worked out on this side. The 35%
  // below must come from the totals: 80 - 15 + 35 = 100.
  rows[PLAIN].total = 35
  expect((await desk('load_boxes_data', { id, edit_box_data: rows })).msg).toBe('修改成功')
  const { cardRemain, bind_kinds } = (await page()).currentBoxesData
  expect([cardRemain, bind_kinds[PLAIN].refresh_probability]).toEqual([100, '35%'])
  expect(draw().filter(({ prize }) => prize.id === bind_kinds[PLAIN].goods_id)).toHaveLength(35)
}

/** The chance that buyers see is that of the next draw, whatever else the desk keeps. */
async function expectNoChange(changes: Partial<Row>): Promise<void> {
  const { change, draw, page } = openStall()
  expect(await change(changes)).toBe(MADE)
  const { refresh_probability, goods_id } = (await page()).currentBoxesData.bind_kinds[PLAIN]
  // 15 of 80 is 18.75%, the share of PLAIN when its total is left as it was.
  expect(refresh_probability).toBe('18.75%')
  expect(draw().filter(({ prize }) => prize.id === goods_id)).toHaveLength(15)
}

const kindNames = kindOptions.kinds_list.map(({ kindsName }) => kindsName)
/**
 * The order of the options decides the check: names before First are drawn by chance, First and
 * those after it are given. The entry written out for Bigger follows the spread and takes the
 * place of the one made here.
 */
const firstGift = kindNames.indexOf('First')

/** What a buyer meets of each choice. */
const table: Record<string, () => Promise<void>> = {
  ...Object.fromEntries(kindNames.map((kind, place) => [`商品名称: ${kind}`, place < firstGift ? drawn(kind) : given(kind)])),
  '商品名称: Bigger': expectGrowth,
  是否生效: expectGrowth,
  商品ID: async () => {
    const { change, draw, series } = openStall()
    // The prize comes from another series, which shows that a row may take goods from outside its
    // own pool.
    const [other] = openStall(ENDLESS).series.prizes
    await change({ goods_id: other.id })
    expect(draw().filter(({ prize }) => prize.id === other.id)).toHaveLength(15)
    // The place in the pool stays the same; just the goods in it change.
    expect(series.prizes[PLAIN].name).toBe(other.name)
  },
  总库存: async () => {
    const { change, page } = openStall()
    // A full-width digit, a thousands sign, a fraction, a letter and a negative number get the
    // same refusal. The second argument names the value that failed.
    for (const total of ['２', '1,000', '1.5', 'x', '-1']) expect(await change({ total }), total).toBe('请输入正确的总库存')
    await change({ total: '35' })
    expect((await page()).currentBoxesData).toMatchObject({ total: 100, cardRemain: 100 })
  },
  是否大赏: async () => {
    const { change, draw, world, series } = openStall(ENDLESS)
    await change({ is_big: '1', total: '900000' })
    draw(50)
    // The large total raises the row's share. 50 draws among five people are ten for the first of
    // them, so fewer than 5 blanks can't come from counting each draw as one.
    expect(world.lottery.pledges.blanksOf(series, world.lottery.crowd[0])).toBeLessThan(5)
  },
  已售: () => expectNoChange({ sales: '70' }),
  真实概率: () => expectNoChange({ real_probability: '99' }),
  审核概率: () => expectNoChange({ probability: '1' }),
  盈亏干预: () => expectNoChange({ is_intervene: '1' }),
  '输赢标识: 赢': sided('1', 'win'),
  '输赢标识: 普通': sided('2'),
  '输赢标识: 输': sided('3', 'lose'),
  赢池: present('bind_kinds_1', '1'),
  输池: present('bind_kinds_3', '3'),
  实时库存: expectStock,
}

// The key becomes the test's name, so a failure says which choice it was.
test.each(Object.entries(table))('%s', (_, meet) => meet())

test('a series without boxes reads as sold out, until it has some again', async () => {
  const { desk, page, series } = openStall()
  // Read before the boxes are deleted, as the number changes with them.
  const all = series.boxes
  // The desk lists boxes in pages. Five are asked for, and comparing the number of ids with all
  // below shows that five are enough.
  const ids = (await Promise.all([1, 2, 3, 4, 5].map((part) => desk('series_edit', { id: CLASSIC, page: part }, 'GET')))).flatMap(
    ({ boxes_list }) => boxes_list.map(({ id }: { id: number }) => id),
  )
  // The ids go out as a form sends a list, one key each: ids[0], ids[1] and so on.
  const chosen = Object.fromEntries(ids.map((id, place) => [`ids[${place}]`, id]))
  expect([ids.length, (await desk('delete_all_boxes', { type: 'del', ...chosen })).msg]).toEqual([
    all,
    expect.stringContaining('售罄'),
  ])
  expect((await page()).series_data.status).toBe(3)
  await desk('load_boxes', { id: CLASSIC, add_boxes_num: 2 })
  expect((await page()).series_data.status).toBe(1)
})

/** The merchant orders boxes for a series that was called sold out, in which so many are left, and comes back later. */
async function expectBoxes(send: (stall: ReturnType<typeof openStall>) => Promise<{ msg: string }>, ...later: number[]) {
  // send is called for two stalls, so it must take the id from the stall it is given.
  const stall = openStall(SOLD_OUT)
  const { page, pass, series } = stall
  const before = series.boxes
  expect((await send(stall)).msg).toMatch(/^已/)
  for (const boxes of later) {
    // The first number is checked right after the order and each further one a day later. Status 1
    // means on sale and goes with boxes having come; 3 means sold out.
    expect([series.boxes - before, (await page()).series_data.status]).toEqual([boxes, boxes ? 1 : 3])
    await pass(DAY)
  }
  const endless = openStall(ENDLESS)
  // The endless series refuses the same order and keeps its single box.
  expect((await send(endless)).msg).toContain('保存并生成箱子列表')
  expect(endless.series.boxes).toBe(1)
}

const refills: Record<string, () => Promise<void>> = {
  // The boxes come at once, and a day later there are still 3: nothing repeats.
  立即补箱: () => expectBoxes(({ desk, series: { id } }) => desk('load_boxes', { id, add_boxes_num: 3 }), 3, 3),
  // Type 1 comes once: none at first, 3 after the hour has passed, and no more on the next day.
  预补箱: () =>
    expectBoxes(
      ({ desk, series: { id } }) =>
        desk('load_boxes_fore', { id, add_boxes_num: 3, type: 1, foreshow_time: '2026-10-1 20:00:00' }),
      ...[0, 3, 3],
    ),
  // Type 2 comes each day at its hour, so two days bring 3 and then 6.
  每日补箱: () =>
    expectBoxes(
      ({ desk, series: { id } }) => desk('load_boxes_fore', { id, add_boxes_num: 3, type: 2, foreshow_time: '20:00' }),
      ...[0, 3, 6],
    ),
}

test.each(Object.entries(refills))('%s', (_, meet) => meet())

test('boxes for a time that has passed meanwhile come at once, and the merchant reads so', async () => {
  const { desk, series } = openStall()
  const before = series.boxes
  // The shop's clock already stands later than this hour, so nothing is left to wait for.
  const late = { id: CLASSIC, add_boxes_num: 3, type: 1, foreshow_time: '2026-10-1 11:59:00' }
  const { msg } = await desk('load_boxes_fore', late)
  expect([msg, series.boxes - before]).toEqual(['补箱时间已到，已补3箱', 3])
})

test('every choice is here', () => {
  const { fields = [] } = refillQuestion(CLASSIC, () => {})
  expectAll(
    refills,
    fields.filter(({ key }) => key === 'mode'),
  )
  // Just these two columns have options to choose from. Another column counts as one choice under
  // its own name.
  const options: Record<string, string[]> = { kinds: kindNames, pk: kindOptions.pk_list.map(({ pkName }) => pkName) }
  const choices = kindsTab.flatMap(({ key, name }) => options[key]?.map((option) => `${name}: ${option}`) ?? [name])
  // The three names added are no columns of the tab. Sorting leaves the order out of it, so a
  // missing or surplus key is what fails.
  expect(Object.keys(table).sort()).toEqual([...choices, '赢池', '输池', '实时库存'].sort())
})
