/*
 * Plays whole orders against a test shop and checks what each kind of play adds to an ordinary
 * draw. The draw helper sends the same requests as a customer, then reads the order back with all
 * it won. Where luck would decide, a test first rewrites the piece counts of the prizes so that
 * only one tier can come. The shop is opened anew before each test, so these changes don't spread.
 */
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { beforeEach, expect, test } from 'vitest'
import { MINUTE } from '../../../src/domain/dates'
import { openShop, type Shop } from '../../test-shop'
import type { Won } from './draws'
import { hashOf } from './proofs'

/**
 * Ids of series in the test shop. The expected numbers below rest on their prices, pack sizes and
 * pledges.
 */
const GUARANTEED = 3
const LUCKY = 21
const MULTIPLIED = 10
const DUEL = 20
const THRONE = 22
const LADDER = 19
const FLIP_CARDS = 13
const CARD_PACKS = 5

let { world, time, me, other, ask }: Shop = openShop()

// The helpers read these variables when they are called, so they work on the new shop without
// being made again.
beforeEach(() => {
  ;({ world, time, me, other, ask } = openShop())
})

/** Buys draws for points, and gives what they brought. */
async function draw(series_id: number, num: number, { as = me, ...more }: { as?: typeof me; [field: string]: unknown } = {}) {
  // Points are put on the account for every order, so no test fails for want of them; whoever
  // compares a purse has to let another account draw in between.
  world.books.open(as, { points: 10_000_000 })
  // What the caller passes comes last and replaces the defaults, such as another box_id.
  const wish = { type: 2, series_id, box_id: 1, num, use_pulse: 1, play_id: 1, user_coupon_id: 0, ...more }
  const { data } = await ask('order.create_order', wish, { as })
  await ask('order.pay', { order_no: data.order_no, pay_type: 'app_alipay' }, { as })
  return world.lottery.orders.own(as, data.order_no)
}
/**
 * The same mobile, name and card make it the same person to the shop, though purse and count of
 * blanks are its own.
 */
const secondAccountOf = ({ mobile, realName, cardNo }: typeof me) =>
  world.accounts.register({ nickname: '小号', mobile, realName, cardNo })
const drawn = (won: Won[]) => won.filter(({ reason }) => reason === 'drawn')

test('a duel adds a present from the pool of each prize', async () => {
  const { draw: result, series } = await draw(DUEL, 50)
  const won = result!.won
  expect(won).toHaveLength(100)
  // Prizes and presents alternate: the present for the prize at 0 stands at 1. toContain compares
  // by identity, so it has to be the very object from the pool.
  for (let index = 0; index < won.length; index += 2) {
    const pool = won[index].prize.side === 'win' ? series.winners : series.losers
    expect(pool).toContain(won[index + 1].prize)
  }
})

test('whoever throws the lucky number wins double: one draw in ten, wherever it stands in the row', async () => {
  const { data } = await ask('blind_box.get_pray_num', { seriesId: LUCKY, boxId: 1 })
  const places = new Set<number>()
  let count = 0
  for (let round = 0; round < 20; round++) {
    const { draw: result } = await draw(LUCKY, 50)
    const first = result!.number - result!.won.length
    result!.won.forEach(({ num, proof }, index) => {
      // The last 13 hex digits make a fraction below one, then a digit from 0 to 9: 8 followed by
      // twelve zeros is 0.5 and gives 5. Thirteen digits are 52 bits, which a number still holds
      // exactly.
      const thrown = Math.floor((parseInt(hashOf(proof!).slice(-13), 16) / 16 ** 13) * 10)
      expect(num).toBe(thrown === data.prayNum ? 2 : 1)
      if (num === 1) return
      count++
      places.add((first + index) % 10)
    })
  }
  // About 100 of the 1000 draws should be doubled; the wide bounds leave room for chance. All ten
  // remainders have to turn up, which a double at every tenth place would fail.
  expect(count).toBeGreaterThan(60)
  expect(count).toBeLessThan(140)
  expect(places.size).toBe(10)
  const { rewardData } = await ask('blind_box.get_reward_wx', { series_id: LUCKY, box_id: 1 })
  const numbers = rewardData.map(({ prayTimes, prayNum }: Record<string, number>) => [prayTimes, prayNum])
  expect(numbers).toContainEqual([2, data.prayNum])
})

test('whoever has no luck for long enough gets the promised prize, once in a cycle', async () => {
  const { pledges } = world.lottery.boxes.seriesOf(GUARANTEED)
  // Nothing but blanks.
  world.lottery.boxes.seriesOf(GUARANTEED).prizes.forEach((prize) => (prize.count = prize.tier === 'D' ? 20_000 : 0))
  // Keeps only what came by a pledge, as the blanks drawn along with it are of no interest.
  const promised = async (num: number, as = other) =>
    (await draw(GUARANTEED, num, { as })).draw!.won.filter(({ reason }) => reason === 'pledge').map(({ prize }) => prize)
  world.lottery.boxes.seriesOf(MULTIPLIED).prizes.forEach((prize) => (prize.count = prize.tier === 'D' ? 50 : 0))
  // Bad luck elsewhere doesn't count.
  await draw(MULTIPLIED, 10, { as: other, box_id: 3 })
  // The pledges fall due at 20 and 60 blanks. Ten bring nothing, the twentieth brings the first
  // prize, and a second account of the same person gets none in this cycle. The other prize is
  // then 60 - 20 = 40 draws away.
  expect(await promised(10)).toEqual([])
  expect(await promised(10)).toEqual([pledges[0].prize])
  expect(await promised(50, secondAccountOf(other))).toEqual([])
  const { gua_list, max_gua_num } = await ask('blind_box.boxes', { series_id: GUARANTEED }, { as: other })
  expect([max_gua_num, gua_list[0].has_one, gua_list[1].yu]).toEqual([20, 1, 40])
  // The count reaches 60 after 40 of these draws, starts anew and ends at 10. The next 50 pass 20
  // and 60 again, but both prizes were already given in this cycle.
  expect(await promised(50)).toEqual([pledges[1].prize])
  expect(await promised(50)).toEqual([])

  // A new cycle begins while somebody is past the first prize: nobody is promised more than comes.
  expect(await promised(50)).toEqual([])
  // At 1000 draws the cycle changes while the count stands at 50. The second prize is 10 draws
  // away, the first 20 - 50 + 60 = 30, since the count has to go round once more.
  world.lottery.boxes.boxOf(GUARANTEED, 1).drawn = 1000
  const { gua_list: anew } = await ask('blind_box.boxes', { series_id: GUARANTEED }, { as: other })
  expect(anew.map(({ yu }: { yu: number }) => yu)).toEqual([30, 10])
  expect(await promised(10)).toEqual([pledges[1].prize])
  expect(await promised(10)).toEqual([])
  expect(await promised(10)).toEqual([pledges[0].prize])
})

test('an empty car fills up as often as somebody has no luck', async () => {
  world.lottery.boxes.seriesOf(MULTIPLIED).prizes.forEach((prize) => (prize.count = prize.tier === 'D' ? 50 : 0))
  const { draw: result } = await draw(MULTIPLIED, 50, { box_id: 3 })
  // The count starts anew at the longest pledge and nobody is held to have had the prize, so it
  // can come several times within one order.
  expect(result!.won.filter(({ reason }) => reason === 'pledge')).toHaveLength(3)
})

test('a multiplied draw costs and brings so many times as much, and takes one piece out of the box', async () => {
  const box = world.lottery.boxes.boxOf(MULTIPLIED, 2)
  const { price, draw: result } = await draw(MULTIPLIED, 3, { box_id: 2, times: 5 })
  // Three draws, five times, at 3500 are 52500, but the box gives up three pieces and not fifteen.
  expect([price.original, box.remain]).toEqual([3 * 5 * 3500, 77])
  expect(drawn(result!.won).map(({ num }) => num)).toEqual([5, 5, 5])
})

test('a big prize takes the throne, and the others pay for it with their draws', async () => {
  world.lottery.boxes.seriesOf(THRONE).prizes.forEach((prize) => (prize.count = prize.tier === 'SP' ? 50_000 : 0))
  await draw(THRONE, 1)
  // Read after the winning draw, so its price doesn't blur the comparison.
  const before = me.purse.points
  world.lottery.boxes.seriesOf(THRONE).prizes.forEach((prize) => (prize.count = prize.tier === 'D' ? 20_000 : 0))
  await draw(THRONE, 10, { as: other })
  expect(me.purse.points).toBe(before + 10)
  // One's own second account pays nothing to the throne, so the purse and the logged award stay at
  // 10.
  await draw(THRONE, 10, { as: secondAccountOf(me) })
  expect(me.purse.points).toBe(before + 10)
  const { data } = await ask('blind_box.be_log', { series_id: THRONE, box_id: 1 })
  expect(data.currentBeData).toMatchObject({ user_id: me.id, award_amount: 10 })
})

test('nobody sits on the throne of a series that is gone', async () => {
  const { boxes, pools, thrones } = world.lottery
  boxes.seriesOf(THRONE).prizes.forEach((prize) => (prize.count = prize.tier === 'SP' ? 50_000 : 0))
  await draw(THRONE, 1)
  time.now += MINUTE
  pools.drop(boxes.seriesOf(THRONE))
  time.now += 60 * MINUTE
  // The window of 61 minutes covers the whole reign, yet only the minute before the drop counts.
  expect(thrones.times({ since: time.now - 61 * MINUTE }).get(me)).toBe(MINUTE)
})

test('the big prize grows with every draw, and falls back once it is won', async () => {
  const { prizes, levels } = world.lottery.boxes.seriesOf(LADDER)
  const level = async () => (await ask('blind_box.bigger', { seriesId: LADDER })).data.progress.currentLevel
  // The levels are changed too, because the one that moves up to prizes[0] is the same object and
  // brings its own count.
  const only = (tier: string, count: number) =>
    [...prizes, ...levels].forEach((prize) => (prize.count = prize.tier === tier ? count : 0))
  const before = await level()
  only('D', 20_000)
  for (let order = 0; order < 3; order++) await draw(LADDER, 50)
  const grown = await level()
  expect(grown).toBeGreaterThan(before)
  expect(prizes[0]).toBe(levels[grown - 1])
  only('Max', 100_000)
  // Levels count from 1 and the array from 0. The win has to bring the level reached, not the one
  // it falls back to.
  expect(drawn((await draw(LADDER, 1)).draw!.won)[0].prize).toBe(levels[grown - 1])
  expect(await level()).toBe(1)
})

test('a bonus counts packs as they are bought, not what is in them', async () => {
  const series = world.lottery.boxes.seriesOf(CARD_PACKS)
  // Five packs bring back the price of one. A single pack holds five cards as well, but counts as
  // one.
  series.bonus = { sure: true, of: { 5: 1 }, most: 0 }
  const backFor = async (packs: number) => (await draw(CARD_PACKS, packs)).draw!.bonus
  expect([await backFor(1), await backFor(5)]).toEqual([0, series.price])
})

test('a round of flip cards starts anew once the last card is turned', async () => {
  const box = world.lottery.boxes.boxOf(FLIP_CARDS, 1)
  // Taken before the draw, because the same box object is changed when the new round begins.
  const { round, remain } = box
  // Places are numbered from 1 and an empty one is still free: with only the first of three
  // turned, this gives 2 and 3.
  const free = box.places.flatMap((tier, index) => (tier ? [] : [index + 1]))
  const { draw: result } = await draw(FLIP_CARDS, remain, { sort_arr: free })
  expect(result!.count).toBe(remain)
  expect([box.round, box.remain]).toEqual([round + 1, box.size])
  const last = result!.won.at(-1)!.prize
  expect(last.tier).toBe('LastLast')
  const [winner] = (await ask('new_integral.round_lastLast_log', { series_id: FLIP_CARDS })).data
  expect(winner.goods_pic).toBe(last.cover)
})

test.each([
  ['a pack', CARD_PACKS, 1],
  ['an endless series', GUARANTEED, 5],
])('everybody can work out the numbers of %s', async (_, series, count) => {
  // The key has to be set before the draw, as it goes into the hash of each card.
  await ask('question.update_hash_key', { hash_key: 'mine' })
  await draw(series, count)
  const { list } = (await ask('blind_box.record', { date: '2026-10', page: 1 })).data
  const cards = list[0].hash_reward
  expect(cards).toHaveLength(5)
  cards.forEach(({ range, hash_time, hash_key, hash_no }: any, turn: number) => {
    expect(hash_no).toBe(bytesToHex(sha256(utf8ToBytes(`${hash_time}-mine-${turn}`))))
    expect(hash_key).toBe('mine')
    // Here the first 13 digits count, and the result runs from 1 to 100000: a fraction of 0.5
    // gives 50001.
    const number = Math.floor((parseInt(hash_no.slice(0, 13), 16) / 16 ** 13) * 100_000) + 1
    const [first, last] = range.split(' - ').map(Number)
    expect(number >= first && number <= last).toBe(true)
  })
})

test('the record of a checked draw names what came on top of it, too', async () => {
  await draw(DUEL, 3)
  const { list } = (await ask('blind_box.record', { date: '2026-10', page: 1 })).data
  // The record lists the three draws first and their presents after them; presents have no range,
  // as no number picked them.
  expect(list[0].hash_reward.map(({ range }: any) => Boolean(range))).toEqual([true, true, true, false, false, false])
})
