/*
 * Checks the calendar of series through a whole shop whose clock the tests move by hand. Moving
 * time.now alone runs nothing: a request or world.agenda.catchUp() has to follow before what was
 * due shows in statuses, boxes and messages. Merchant changes go through the same requests as the
 * admin form, and the series objects taken from the world are live, so their status can be read
 * again later. Status 4 is announced here, 1 on sale and 3 sold out.
 */
import { expect, test } from 'vitest'
import { DAY, HOUR, localDateTime, timeOf } from '../../../src/domain/dates'
import { openShop, type Shop } from '../../test-shop'

const CLASSIC = 1

/** What somebody was told about series. */
const told = ({ world, me }: Shop) => world.messages.of(me, 1).flatMap(({ text }) => /您预约的(.+)开售了/.exec(text)?.[1] ?? [])

/** As the merchant saves a series. */
async function change({ ask, other: as }: Shop, id: number, changes: object, consent: object = {}) {
  // The whole form is read first and sent back with the changes on top, so fields that a test
  // doesn't name keep their values. Consent goes beside the form, not into it.
  const { series_info } = await ask('app_admin.series_edit', { id }, { as, method: 'GET' })
  const answer = await ask(
    'app_admin.series_edit',
    { series_info: { ...series_info, ...changes }, ...consent },
    { as, method: 'POST' },
  )
  // A refused save fails here, rather than as a puzzling status or message later in the test.
  expect(answer).toMatchObject({ code: 0 })
}

test('what is announced happens: series open, and boxes arrive', async () => {
  const { ask, time } = openShop()
  const status = async (id: number) => (await ask('blind_box.boxes', { series_id: id })).series_data.status
  const boxes = async () => (await ask('blind_box.boxes', { series_id: CLASSIC })).boxNum
  const coming = async (type: number): Promise<any[]> => (await ask('question.extraFore', { type, page: 1 })).data
  const all = [...(await coming(1)), ...(await coming(2))].filter(({ series_id }) => series_id === CLASSIC)
  // Both kinds of refill are added up for the one series, before the clock moves: afterwards the
  // list would show the refills after these.
  const expected = all.reduce((sum, { box_num }) => sum + box_num, 0)
  const [opening] = await coming(0)
  const before = await boxes()
  // With nothing announced, the comparison of boxes below would hold without any refill.
  expect(expected).toBeGreaterThan(0)
  expect(await status(opening.series_id)).toBe(4)
  // Refills come at the next 10:00 or 18:00, which is never more than a day ahead, so one day
  // covers whatever was announced.
  time.now += DAY
  expect(await boxes()).toBe(before + expected)
  time.now += 2 * DAY
  expect(await status(opening.series_id)).toBe(1)
  // As long as nothing runs out, nothing more comes.
  time.now += 30 * DAY
  // A daily top-up is planned again each day, but it brings no more than the boxes that ran out,
  // and those are subtracted when they arrive. Without new draws it brings none.
  expect(await boxes()).toBe(before + expected)
})

test('whoever waits for a series hears of its opening when it opens, whatever the merchant makes of it meanwhile', async () => {
  const shop = openShop()
  const { ask, time, world } = shop
  const [moved, early] = world.series.filter(({ status }) => status === 4)
  const late = world.series[3]
  const pass = (span: number) => {
    time.now += span
    world.agenda.catchUp()
  }
  const announce = (id: number, at: number) => change(shop, id, { status: '4', foreshow_time: localDateTime(at) })
  // Read before the merchant moves the opening, as the series itself then carries the new time.
  const opensAt = moved.opensAt
  await announce(moved.id, opensAt + 3 * DAY)
  await announce(late.id, time.now + 10 * DAY)
  for (const { id } of [moved, early, late]) await ask('blind_box.subscribe_state', { fore_id: id })

  // Opened by hand: the series was still awaited, so the calendar treats the save as its opening
  // and tells people now.
  await change(shop, early.id, { status: '1' })
  expect(told(shop)).toEqual([early.name])
  // Lands one hour after the first opening time. The series must still be announced, which shows
  // that the old appointment was cancelled and not just joined by a second one.
  pass(opensAt + HOUR - time.now)
  expect([moved.status, told(shop)]).toEqual([4, [early.name]])
  pass(3 * DAY)
  expect([moved.status, told(shop)]).toEqual([1, [moved.name, early.name]])
  pass(30 * DAY)
  // The newest message comes first, and each name is there once: neither the opening by hand nor
  // the moved one is told again.
  expect(told(shop)).toEqual([late.name, moved.name, early.name])
})

test('whoever waits for a series hears of it, too, when it was sold out meanwhile, or never opens', async () => {
  const shop = openShop()
  const { ask, world, me, other: as } = shop
  const [late, never] = world.series.filter(({ status }) => status === 4)
  for (const { id } of [late, never]) await ask('blind_box.subscribe_state', { fore_id: id })
  // Sold out cancels the appointment but leaves the series awaited, so going on sale afterwards
  // still counts as the opening.
  for (const status of ['3', '1']) await change(shop, late.id, { status })
  expect(told(shop)).toEqual([late.name])
  await ask('app_admin.series_del', { id: never.id }, { as })
  // This text lacks the ending that told() looks for, so a cancelled opening never shows up in its
  // list.
  expect(world.messages.of(me, 1)[0].text).toBe(`您预约的${never.name}已取消开售`)
  await change(shop, late.id, { status: '3' })
  await change(shop, late.id, { status: '1' })
  // The first opening ended the waiting. Going from sold out to on sale once more is no opening,
  // and the list stays as it was.
  expect(told(shop)).toEqual([late.name])
})

test('a series whose boxes are made anew opens when the merchant says so', async () => {
  const shop = openShop()
  const { ask, time, world } = shop
  const [series] = world.series.filter(({ status, endless }) => status === 4 && !endless)
  await ask('blind_box.subscribe_state', { fore_id: series.id })
  await change(shop, series.id, { status: '3' })
  await change(shop, series.id, { status: '3', play_id: '10' }, { initialize: 1 })
  // Making the boxes anew must neither put the series on sale nor tell anybody, while the merchant
  // keeps it sold out.
  expect([series.status, told(shop)]).toEqual([3, []])
  const later = { status: '4', foreshow_time: localDateTime(time.now + DAY) }
  await change(shop, series.id, { ...later, play_id: '1', boxes_num: '2' }, { initialize: 1 })
  expect([series.status, told(shop)]).toEqual([4, []])
  // The opening was set one day ahead, so two days are surely past it.
  time.now += 2 * DAY
  world.agenda.catchUp()
  expect([series.status, told(shop)]).toEqual([1, [series.name]])
})

test('there is always a series to look forward to, and nothing says for ever what was true at the start', async () => {
  const { ask, time, world } = openShop()
  const [early] = world.series.filter(({ releasedAt }) => releasedAt > time.now)
  const cardOf = async ({ name }: { name: string }) => {
    const { series } = (await ask('question.homeSeries', { box_type_id: early.playId, page: 1 })).data
    return series.find((one: { name: string }) => one.name === name)
  }
  const before = await cardOf(early)
  expect(before.remark).toMatch(/^预售 \d+月\d+日出荷$/)
  const seen = new Set<string>()
  // The clock goes day by day and every day is asked about: a single jump of 60 days would hide a
  // day with nothing announced.
  for (let day = 0; day < 60; day++) {
    time.now += DAY
    const coming: { name: string }[] = (await ask('question.extraFore', { type: 0, page: 1 })).data
    expect(coming.length, `day ${day}`).toBeGreaterThan(0)
    for (const { name } of coming) seen.add(name)
  }
  expect(seen.size).toBe(4)
  // The mark for new series goes 30 days after it was set, so after 60 days few may still carry
  // it.
  expect(world.series.filter(({ isNew }) => isNew).length).toBeLessThan(3)
  // Once the series is open, the card shows its own remark again in place of the presale date.
  expect(await cardOf(early)).toMatchObject({ status: 1, remark: early.remark })
})

test('boxes that were ordered for later bring back no series that the merchant has removed', async () => {
  const { ask, time, world, other: as } = openShop()
  const [series] = world.series
  const foreshow_time = localDateTime(time.now + HOUR)
  const ordered = { id: series.id, add_boxes_num: 3, type: 1, foreshow_time }
  expect(await ask('app_admin.load_boxes_fore', ordered, { as })).toMatchObject({ code: 0 })
  expect(await ask('app_admin.series_del', { id: series.id }, { as })).toMatchObject({ code: 0 })
  // Well past the hour for which the boxes were ordered. A refill that comes due for a series no
  // longer in the list ends before any boxes are made.
  time.now += DAY
  world.agenda.catchUp()
  expect(world.series).not.toContain(series)
})

// The last column is the hours until opening or closing. 1 October 2026 is a Thursday: from noon
// to Saturday 20:00 it is 48 + 8 hours. On Sunday the 4th at 23:00 the series has just closed, as
// the end doesn't belong to the opening hours, so the next change is Saturday 20:00, 120 + 21
// hours away.
test.each([
  ['in the evening, by day', [], 1, 12, 8],
  ['in the evening, while it is open', [], 1, 21, 2],
  ['at weekends, on a Thursday', [6, 0], 1, 12, 2 * 24 + 8],
  ['at weekends, on a Sunday night', [6, 0], 4, 23, 5 * 24 + 21],
])('a series that is drawn %s says how long that lasts', async (_, days, day, hour, hours) => {
  const { ask, world, time } = openShop()
  Object.assign(world.series[0], { hours: { days, times: [['20:00', '23:00']] } })
  time.now = timeOf(2026, 10, day, hour)
  const { series_data } = await ask('blind_box.boxes', { series_id: CLASSIC })
  // The answer is in seconds while the clock counts milliseconds: 8 hours are 28800.
  expect(series_data.hours_change).toBe((hours * HOUR) / 1000)
})
