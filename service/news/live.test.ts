/*
 * Checks what viewers of a box are told, and how the crowd's draws depend on somebody looking. The
 * first three tests share one shop and keep apart by using different boxes of series 1, so a new
 * test there needs boxes of its own. The last two open their own shops, because they let a crowd
 * draw and move the time. There, draws come either from timers while a connection is open or from
 * a call to `catchUp`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { letCrowdDraw } from '../busy/draws'
import { openShop } from '../test-shop'
import type { World } from '../world/index'

afterEach(() => void vi.useRealTimers())

const { world, me, other } = openShop()
/**
 * Counts the draws of the whole shop, whatever their series or box.
 */
const drawsIn = ({ lottery }: World) => lottery.draws.all().length

/** Somebody in front of a box, with what they hear. */
function look(series_id: number, box_id: number, user = me, access_token = user.token) {
  const heard: any[] = []
  const connection = world.live.connect((text) => heard.push(JSON.parse(text)))
  // The token can differ from that of `user`, which lets a test pose as somebody else.
  connection.receive(JSON.stringify({ service: 'lottery', series_id, box_id, user_id: user.id, access_token }))
  return { heard, leave: connection.close }
}

test('those who look at a box hear what was drawn from it, and nobody else', () => {
  const [here, elsewhere] = [look(1, 5), look(1, 6)]
  const box = world.lottery.boxes.boxOf(1, 5)
  world.lottery.buy(world.lottery.crowd[0], box, 3)
  // Three cards from a full box of 80 leave 77.
  const news = here.heard.find((record) => record.new_data_box)
  expect(news.new_data_box).toMatchObject({ code: 0, currentBoxesData: { box_id: 5, cardRemain: 77 } })
  // The first draw of a box brings its First prize.
  expect(news.new_data_big_kinds.map(({ goods_alias }: any) => goods_alias)).toContain('First')
  expect(elsewhere.heard.some((record) => record.new_data_box)).toBe(false)
})

test('whoever paid in Alipay hears what came of it, at the box of the draw', () => {
  world.books.open(me, { points: 0 })
  const [mine, myOtherPhone, theirs] = [look(1, 7), look(1, 8), look(1, 7, other)]
  const { orders, boxes, series } = world.lottery
  const choice = { kind: 'draw', series: series[0], count: 1, times: 1, coupon: 0, usePoints: false } as const
  const order = orders.create(me, choice, { box: boxes.boxOf(1, 7) })
  world.bank.pay(orders.pay(order, 'outside'))
  const result = { cmd: 'lotteryResult', data: { status: 200, msg: '', pay_id: order.id } }
  expect(mine.heard).toContainEqual(result)
  // `myOtherPhone` is the same person at box 8 and `theirs` another person at box 7, so neither
  // person nor box alone is enough to hear the result.
  expect([...myOtherPhone.heard, ...theirs.heard]).not.toContainEqual(result)
})

test('who draws hears what the nine-grid lottery adds to it', () => {
  const [mine, theirs, spy] = [look(1, 9), look(1, 9, other), look(1, 9, me, other.token)]
  world.lottery.draws.draw({ person: me, box: world.lottery.boxes.boxOf(1, 9), count: 10, paid: 0 })
  const told = ({ heard }: typeof mine) => heard.filter(({ pond_arr }) => pond_arr)
  const won = world.nineGrids.drawnBy(me).map(({ prize }) => `开箱加抽：${prize.name}`)
  expect(won).toHaveLength(2)
  // The message has the presents in the reverse order of `drawnBy`; ten draws bring two of them.
  expect(told(mine)).toEqual([{ pond_arr: won.reverse(), new_data_user_id: me.id }])
  expect([...told(theirs), ...told(spy)]).toEqual([])
})

test('other people draw around the box that somebody looks at, not only there, and need no timer when nobody looks', () => {
  // Has to precede the shop, whose timers are then moved by hand.
  vi.useFakeTimers()
  const { world: others, time } = openShop()
  letCrowdDraw(others, () => time.now)
  const { boxes } = others.lottery
  const [series] = others.lottery.series
  const left = () => boxes.numbers(series).map((id) => boxes.boxOf(series.id, id).remain)
  // Looks at a box for some minutes and tells how many cards went there and from all the others
  // together. It moves the fake timers only, and joins without a token, as looking needs no login.
  const lookFor = (minutes: number, box_id: number) => {
    const before = left()
    const connection = others.live.connect(() => {})
    connection.receive(JSON.stringify({ service: 'lottery', series_id: series.id, box_id }))
    vi.advanceTimersByTime(minutes * 60_000)
    connection.close()
    // Closing is followed by one more second, so that anything still ticking would show up in the
    // counts or as a leftover timer.
    vi.advanceTimersByTime(1000)
    const taken = left().map((remain, at) => before[at] - remain)
    // Box ids count from 1 and the list from 0. With 3, 8 and 4 taken, looking at box 2 gives 8
    // here and 15 − 8 = 7 elsewhere.
    return { here: taken[box_id - 1], elsewhere: taken.reduce((sum, pieces) => sum + pieces, 0) - taken[box_id - 1] }
  }
  const begun = lookFor(10, 2)
  expect(begun.here).toBeGreaterThan(0)
  expect(begun.elsewhere).toBeGreaterThan(begun.here)
  // Picks a box that still has all its 80 cards after the first look; `indexOf` is one less than
  // its id.
  const fresh = left().indexOf(80) + 1
  const untouched = lookFor(10, fresh)
  // An untouched box draws less of the crowd: more than three times as much must go elsewhere.
  expect(untouched.elsewhere).toBeGreaterThan(untouched.here * 3)
  expect(vi.getTimerCount()).toBe(0)
})

test('the shop was busy while nobody asked for anything, but a month of silence is caught up with at once', () => {
  const { world: others, time } = openShop()
  letCrowdDraw(others, () => time.now)
  // Settles what was due before the count begins, so that `soon` holds only the draws of the next
  // five minutes.
  others.agenda.catchUp()
  const before = drawsIn(others)
  time.now += 5 * 60_000
  others.agenda.catchUp()
  const soon = drawsIn(others) - before
  expect(soon).toBeGreaterThan(5)
  time.now += 30 * 24 * 60 * 60_000
  others.agenda.catchUp()
  const late = drawsIn(others) - before - soon
  expect(late).toBeGreaterThan(soon)
  // Thirty days are 8640 times five minutes. At more than 5 draws each that would be over 43,000,
  // so staying below 200 shows that a long silence is not made up for in full.
  expect(late).toBeLessThan(200)
})
