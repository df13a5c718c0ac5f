/*
 * Drives a whole shop through live connections and compares what several viewers hear of the same
 * event. `look` joins a box as some user and gathers each message in `heard`; a test then draws,
 * pays or moves the clock and reads those lists. Most checks follow the purchase directly, without
 * waiting, so they rely on news being delivered within the call that causes it. Who hears what
 * depends on the series, the box and, for personal news, on whose token was given when joining.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayStart } from '../../src/domain/dates'
import { follow } from '../../src/domain/draws/box-news'
import type { BlindBox } from '../../src/domain/draws/draw'
import { openShop, type Shop } from '../test-shop'

afterEach(() => void vi.useRealTimers())

/**
 * Opened here for the types and again before each test. `look` reads `world` and `me` when it is
 * called, so it joins the shop of the running test.
 */
let { world, me, other }: Shop = openShop()
beforeEach(() => {
  ;({ world, me, other } = openShop())
})

/** Somebody in front of a box, with what they hear. */
function look(series_id: number, box_id: number, user = me, access_token = user.token) {
  const heard: any[] = []
  const connection = world.live.connect((text) => heard.push(JSON.parse(text)))
  // The user id and the token are separate arguments, so that a test can name one person and show
  // the token of another, or one whose login has ended.
  connection.receive(JSON.stringify({ service: 'lottery', series_id, box_id, user_id: user.id, access_token }))
  return { heard, leave: connection.close }
}

test('those who look at a box hear what was drawn from it, and nobody else', () => {
  const [here, elsewhere] = [look(1, 5), look(1, 6)]
  const box = world.lottery.boxes.boxOf(1, 5)
  world.lottery.buy(world.lottery.crowd[0], box, 10)
  // `find` takes the earliest record with a box in it, so this needs none to have come before the
  // purchase.
  const news = here.heard.find((record) => record.new_data_box)
  // Ten cards bought at once from a full box of 80 leave 70.
  expect(news.new_data_box).toMatchObject({ code: 0, currentBoxesData: { box_id: 5, cardRemain: 70 } })
  // One of the first ten draws brings the First prize.
  expect(news.new_data_big_kinds.map(({ goods_alias }: any) => goods_alias)).toContain('First')
  // Box 6 belongs to the same series, so this fails if news is sent by series alone.
  expect(elsewhere.heard.some((record) => record.new_data_box)).toBe(false)
})

test.each([
  [13, 'numbers to check'],
  [2, 'gifts'],
])('what a box tells in passing is what it says when it is asked: series %d, with %s', async (series_id) => {
  const { world, ask, random } = openShop()
  const { boxes, crowd } = world.lottery
  const load = async () => (await ask('blind_box.boxes', { series_id, box_id: 1 })).currentBoxesData as BlindBox
  const first = await load()
  // `seen` is what a viewer has pieced together. When `follow` gives nothing for a push, `seen`
  // stays as it was until a later join fills the gap.
  let seen = first
  const connection = world.live.connect((text) => {
    const pushed = JSON.parse(text).new_data_box?.currentBoxesData
    // Every third word of it gets lost.
    if (pushed && random() > 1 / 3) seen = follow(seen, pushed) ?? seen
  })
  // Joining again hands over the `filling` and `taken` of `seen`, from which the missed draws are
  // counted: 12 taken here and 15 in the box make 3.
  const join = () => connection.receive(JSON.stringify({ ...seen, bind_kinds: [], service: 'lottery', series_id }))
  const box = boxes.boxOf(series_id, 1)
  const draw = () => world.lottery.draws.draw({ person: crowd[0], box, count: 1, paid: 0 })
  // Drawn before the first join, so the viewer starts out one draw behind.
  draw()
  join()
  // Stops with one card left: if 79 remain after the first draw, 78 more follow.
  for (let left = box.remain; left > 1; left--) draw()
  // The answer to a join can get lost as well, hence the repetition until no draw is missing.
  while (seen.taken < box.taken.length) join()
  expect(seen).toEqual(await load())
  const { filling, taken } = first
  // Asking with the old `filling` and `taken` must give a difference that leads from `first` to
  // the same state as all the pushes.
  const { currentBoxesData } = await ask('blind_box.boxes', { series_id, box_id: 1, filling, taken })
  expect(follow(first, currentBoxesData)).toEqual(seen)
})

test('a draw from the largest box sends those who watch it no more than what has changed', () => {
  const { heard } = look(15, 1)
  const box = world.lottery.boxes.boxOf(15, 1)
  for (let count = 0; count < 300; count++) world.lottery.buy(world.lottery.crowd[0], box, 1)
  expect(heard.filter(({ new_data_box }) => new_data_box)).toHaveLength(300)
  // Measures the longest record of any kind, in characters of JSON, so the answer to the join has
  // to stay below the limit too.
  expect(Math.max(...heard.map((record) => JSON.stringify(record).length))).toBeLessThan(3000)
})

test('whoever paid in Alipay hears what came of it, at the box of the draw', () => {
  world.books.open(me, { points: 0 })
  // The lost phone joins while its login still holds, and only then do the logins end. Its silence
  // shows that joining once is not enough to go on hearing personal news.
  const lost = look(1, 7, me, world.accounts.logIn(me, 'lost phone'))
  world.accounts.endLogins(me)
  const [mine, myOtherPhone, theirs] = [look(1, 7), look(1, 8), look(1, 7, other)]
  const { orders, boxes, series } = world.lottery
  const choice = { kind: 'draw', series: series[0], count: 1, times: 1, coupon: 0, usePoints: false } as const
  const order = orders.create(me, choice, { box: boxes.boxOf(1, 7) })
  world.bank.pay(orders.pay(order, 'outside'))
  const result = { cmd: 'lotteryResult', data: { status: 200, msg: '', pay_id: order.id } }
  expect(mine.heard).toContainEqual(result)
  // The other phone has the right person at the wrong box, `theirs` the right box but another
  // person; both must match.
  expect([...myOtherPhone.heard, ...theirs.heard, ...lost.heard]).not.toContainEqual(result)
})

test('who looks at a series with a lucky number of the day hears the next one at midnight, without asking for anything', () => {
  // Comes before the shop is opened, so that timers set from then on are fake ones. The shop's own
  // clock, `time.now`, is moved separately.
  vi.useFakeTimers()
  const { world, time, me } = openShop()
  const heard: any[] = []
  const connection = world.live.connect((text) => heard.push(JSON.parse(text)))
  const [series] = world.series.filter(({ endless, luck }) => endless && luck)
  connection.receive(JSON.stringify({ service: 'lottery', series_id: series.id, box_id: 1, access_token: me.token }))
  // One second before midnight the tick must bring nothing; two seconds later the clock stands one
  // second past it, and the next tick brings the number.
  time.now = dayStart(time.now, 1) - 1000
  vi.advanceTimersByTime(1000)
  expect(heard.filter(({ data }) => data?.type === 'pray')).toEqual([])
  time.now += 2000
  vi.advanceTimersByTime(1000)
  const pray_num = world.lottery.luck.numberOf(world.lottery.boxes.openBox(series))
  expect(heard).toContainEqual({ cmd: 'BOX', data: { type: 'pray', series_id: series.id, box_id: 1, pray_num } })
  connection.close()
  // With the last viewer gone, no timer may be left running.
  vi.advanceTimersByTime(1000)
  expect(vi.getTimerCount()).toBe(0)
})

test('who draws hears what the nine-grid lottery adds to it', () => {
  // `spy` names `me` but shows the token of `other`, and must not hear what is meant for `me`.
  const [mine, theirs, spy] = [look(1, 9), look(1, 9, other), look(1, 9, me, other.token)]
  world.lottery.draws.draw({ person: me, box: world.lottery.boxes.boxOf(1, 9), count: 10, paid: 0 })
  const told = ({ heard }: typeof mine) => heard.filter(({ pond_arr }) => pond_arr)
  const won = world.nineGrids.drawnBy(me).map(({ prize }) => `开箱加抽：${prize.name}`)
  expect(won).toHaveLength(2)
  // `drawnBy` lists the presents in the opposite order to the message, hence the `reverse`.
  expect(told(mine)).toEqual([{ pond_arr: won.reverse(), new_data_user_id: me.id }])
  expect([...told(theirs), ...told(spy)]).toEqual([])
})

test('what a draw gives back is for its buyer alone to hear', () => {
  const series = world.series.find(({ bonus, endless }) => bonus && !endless)!
  // Replaces the series' own bonus, so that the outcome does not hang on how the series was set
  // up.
  series.bonus = { sure: true, of: { 5: 5 }, thanks: 0, most: 0 }
  const [mine, others] = [look(series.id, 1), look(series.id, 1, other)]
  world.lottery.buy(me, world.lottery.boxes.boxOf(series.id, 1), 5)
  const told = [mine, others].map(({ heard }) => heard.filter(({ xiaoxiao }) => xiaoxiao).length)
  expect(told).toEqual([1, 0])
})
