/*
 * Checks the exchange of three prizes for one: `review` forecasts the chances, and starting takes
 * the pieces and puts the result into the bag. The chances are tested by calculation for many
 * series and by repeated rounds for one. The API tests send the forecast back with the start, and
 * the last one lets the start compete with four other uses of the same pieces.
 */
import { beforeEach, expect, test } from 'vitest'
import { openShop, type Shop } from '../../test-shop'
import type { Goods } from '../goods/goods'
import { chancesFor, tiersOf } from './synthesizer'

const CLASSIC = 1

let { world, time, me, ask }: Shop = openShop()

beforeEach(() => {
  ;({ world, time, me, ask } = openShop())
  world.lottery.bag.forget(me)
})

/** Puts pieces of one prize of a tier into my bag. */
function win(tier: string, num: number, id = CLASSIC) {
  const series = world.lottery.boxes.seriesOf(id)
  const prize = series.prizes.find((one) => one.tier === tier)!
  world.lottery.bag.put({ at: time.now, person: me, series, won: [{ prize, num }] })
  return prize
}
const lying = () => world.lottery.bag.lying(me.id)

async function review(tier: string, id = CLASSIC) {
  const prize = win(tier, 3, id)
  const goods_id = [prize.id, prize.id, prize.id].join(',')
  const forecast = await ask('blind_box.review', { goods_id, series_id: id })
  // The start has to repeat the forecast it was given; `more` lets a test falsify part of it.
  const told = { rules: JSON.stringify(forecast.rules), user_bug_hot_list: forecast.data }
  return { prize, forecast, start: (more: object = {}) => ask('blind_box.start_compose', { ...told, ...more }) }
}

test('no series gives more than was put in, and every chance is shown', () => {
  for (const series of world.series.filter(({ prizes }) => prizes.length < 100)) {
    const tiers = tiersOf(series)
    for (const { tier, prizes } of tiers.slice(0, -1)) {
      const pieces = Array(3).fill({ series, prize: prizes[0] })
      const chances = chancesFor(series, pieces)
      expect(chances.reduce((sum, { share }) => sum + share, 0)).toBe(10_000)
      expect(chances.length).toBeGreaterThan(1)
      // The mean worth of the outcome. Shares of 9000 at worth 100 and 1000 at worth 500, say,
      // give 90 + 50 = 140, which must stay below the value of the three pieces put in.
      const average = chances.reduce(
        (sum, chance) => sum + (tiers.find((one) => one.tier === chance.tier)!.worth * chance.share) / 10_000,
        0,
      )
      expect(average, `${series.name} ${tier}`).toBeLessThan(3 * prizes[0].value)
    }
  }
})

test('what comes out follows the chances that were shown', async () => {
  const rounds = 800
  const hits: Record<string, number> = {}
  const { synthesizer, boxes } = world.lottery
  // Enough for all rounds at once, as each uses up three pieces.
  const { id } = win('D', 3 * rounds)
  const { chances } = synthesizer.review(me, boxes.seriesOf(CLASSIC), [id, id, id])
  for (let round = 0; round < rounds; round++) {
    synthesizer.review(me, boxes.seriesOf(CLASSIC), [id, id, id])
    const { tier } = synthesizer.start(me).prize
    hits[tier] = (hits[tier] ?? 0) + 1
  }
  for (const { tier, share } of chances) {
    const chance = share / 10_000
    // The standard deviation of a binomial count. A share of 2500 gives 200 expected hits in 800
    // rounds and a deviation of about 12.2, so anything within about 61 hits passes. The outcome
    // is random, hence the wide margin of five deviations.
    const deviation = Math.sqrt(chance * (1 - chance) * rounds)
    expect(Math.abs((hits[tier] ?? 0) - chance * rounds), tier).toBeLessThan(5 * deviation)
  }
})

test('three prizes become one, once, and only those of the forecast', async () => {
  const { start } = await review('D')
  // Rules other than those forecast are refused before any piece is taken.
  expect((await start({ rules: '[{"kinds":"SP","probability":100}]' })).code).toBe(1)
  expect(lying()).toHaveLength(3)
  const { code, data } = await start()
  expect([code, lying().length, lying()[0].prize.name]).toEqual([0, 1, data.name])
  expect((await start()).code).toBe(1)
  expect(lying()).toHaveLength(1)
})

test('synthesizer, shipment, advancement and checkout reach for the same pieces: one of them gets them', async () => {
  // Picks goods whose own terms, such as a limit or a minimum count, should not be what turns an
  // attempt down.
  const cheap = ({ price, limit, least, stock }: Goods) => price < 6000 && !limit && least === 1 && stock > 20
  const [goods, ordered] = [world.goods.partner, world.goods.mall].map((catalogue) => catalogue.goods.find(cheap)!)
  for (let turn = 0; turn < 5; turn++) {
    world.lottery.bag.forget(me)
    world.books.open(me, { cash: 5000, beans: 0 })
    const { prize, start } = await review('C')
    // Kept from before the race: the `taken` of these very objects shows afterwards who got them.
    const pieces = lying()
    const pack_order = JSON.stringify([{ series_id: CLASSIC, goods_id: prize.id, num: 3 }])
    // Quote, forecast and order are all prepared beforehand, so that each attempt is a single
    // request for the pieces.
    const { address, token, express_price } = await ask('blind_box.pack_order', { pack_order })
    const uuids = btoa(JSON.stringify(pieces.map(({ id }) => id)))
    const account = { username: '林小满', account: '13800000001' }
    const bought = [{ goods: ordered, style: ordered.styles[0], count: 1 }]
    const { no: order_no } = world.sales.order(me, { seller: 'tmall', pieces: bought, outside: true })
    const material = pieces.map(({ id }) => id).join()
    const attempts = [
      start,
      () => ask('blind_box.complete_order', { pack_order, address: JSON.stringify(address), token, express_price }),
      () => ask('blind_box.advance_exchange', { uuids, advance_id: 50_001, detail_id: 502, ...account }),
      () => ask('jd.save_advance', { uuids, sku_id: goods.styles[0].id }),
      () => ask('newHome.createOrder', { order_no, pay_type: 1, material }),
    ]
    // Rotates the list so that each attempt goes first once in the five turns: turn 2 starts with
    // the third and ends with the second. None waits for another's answer.
    const answers = await Promise.all([...attempts.slice(turn), ...attempts.slice(0, turn)].map((attempt) => attempt()))
    expect(answers.filter(({ code }) => code === 0)).toHaveLength(1)
    // One shared `taken` means that no two attempts split the pieces. Three untouched pieces would
    // pass this too, so the next line makes sure that they were taken, all three together.
    expect(new Set(pieces.map(({ taken }) => taken)).size).toBe(1)
    expect(pieces[0].taken?.pieces).toHaveLength(3)
  }
})
