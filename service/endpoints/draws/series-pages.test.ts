/*
 * Checks which pages and prices the shop's answers name for a single series. Two recursive walkers
 * search an answer of whatever shape: one collects the pages that a series leads to, the other the
 * currencies of its prices. Each test opens a shop of its own, brings a series into a state in
 * which it has reason to turn up, by draws, a reminder or a collected box, and then asks one
 * endpoint after the other and compares what was found.
 */
import { expect, test } from 'vitest'
import { drawPageOf, drawPages } from '../../../src/domain/draws/series'
import type { EndpointName } from '../../../src/domain/endpoints'
import { openShop } from '../../test-shop'

/** All pages that an answer names for a series. */
function pagesIn(answer: unknown, id: number): string[] {
  // Text, numbers and null end the recursion. Arrays go on, since Object.values walks them like
  // records.
  if (typeof answer !== 'object' || !answer) return []
  const record = answer as Record<string, unknown>
  const play = record.play_id ?? record.playId
  // Number() lets an id match whether it was sent as a number or as text.
  const isMeant = [record.series_id, record.seriesId, record.business_id, record.id].some((one) => Number(one) === id)
  // The play that the answer names decides the page, not the one kept in the world, so an answer
  // with the wrong play shows up as a wrong page.
  const own = play !== undefined && isMeant ? [drawPageOf(play as number)] : []
  // The id has to end the link, so that series_id=12 is not taken for series 1.
  const links = Object.values(record).filter((value) => typeof value === 'string' && value.endsWith(`series_id=${id}`))
  return [...own, ...links.map((link) => String(link).split('?')[0]), ...Object.values(record).flatMap((one) => pagesIn(one, id))]
}

test('an endless series is opened as one from wherever it is named, whatever else it can do', async () => {
  const { world, me, ask, time } = openShop()
  const series = world.series.find(({ endless, playId }) => endless && playId === 5)!
  const { id: series_id } = series
  await ask('blind_box.collect_box', { series_id })
  const box = world.lottery.boxes.openBox(series)
  for (let draw = 0; draw < 40; draw++) world.lottery.buy(me, box, 50)
  world.reminders.add(me, series)
  time.now += 60_000

  const places: [EndpointName, object?][] = [
    ['blind_box.collect_box_list'],
    ['blind_box.record', { date: '2026-10' }],
    ['newHome.search', { goodsName: series.name }],
    ['newHome.wikiSearchWikiGoods', { name: series.name }],
    ['question.infiniteNum', { limit: 50 }],
    ['question.homeBuyData'],
  ]
  for (const [name, data] of places) {
    const pages = pagesIn(await ask(name, data), series_id)
    // Sets allow a place to name the page several times. An answer that does not name the series
    // still fails, because an empty set differs from a set of one.
    expect(new Set(pages), name).toEqual(new Set([drawPages.infinite]))
  }
})

test('no card pack stands among what leads to the endless page', async () => {
  const { world, ask } = openShop()
  const series = world.series.find(({ pack }) => pack > 1)!
  const box = world.lottery.boxes.openBox(series)
  for (let draw = 0; draw < 40; draw++) world.lottery.buy(world.lottery.crowd[0], box, 10)
  const told = async (name: EndpointName) => JSON.stringify(await ask(name))
  // Shows that the draws above have made the series appear in an answer, before its absence is
  // checked elsewhere.
  expect(await told('question.homeBuyData')).toContain(`series_id=${series.id}`)
  // The comma at the end of the text looked for closes the number, so that series 1 is not found
  // in "series_id":12.
  for (const name of ['question.infinite', 'question.infiniteSpList'] as const)
    expect(await told(name), name).not.toContain(`"series_id":${series.id},`)
})

/** All prices that an answer names for a series. */
function currenciesIn(answer: unknown, name: string): unknown[] {
  if (typeof answer !== 'object' || !answer) return []
  const record = answer as Record<string, unknown>
  // A priced record without pay_currency yields undefined rather than nothing, so the comparison
  // with [1] fails instead of passing it over.
  const own = record.name === name && 'price' in record ? [record.pay_currency] : []
  return [...own, ...Object.values(record).flatMap((one) => currenciesIn(one, name))]
}

test('a series that is sold for points says so wherever its price is named', async () => {
  const { world, ask } = openShop()
  const [series] = world.series
  const { id: series_id, name } = series
  series.inPoints = true
  await ask('blind_box.collect_box', { series_id })
  const places: [EndpointName, object?][] = [
    ['blind_box.boxes', { series_id }],
    ['blind_box.collect_box_list'],
    ['newHome.search', { goodsName: name }],
    ['newHome.wikiSearchWikiGoods', { name }],
    ['vexo_shopping_market.recommend'],
  ]
  // The list must be exactly [1]: a place that leaves the series out, or names its price twice,
  // fails too.
  for (const [place, data] of places) expect(currenciesIn(await ask(place, data), name), place).toEqual([1])
})
