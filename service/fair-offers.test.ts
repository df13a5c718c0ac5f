/*
 * Plays through draws, purchases and gifts in a test shop and checks that none of them pays. Gains
 * are the change of `fortuneOf`, or `worthOf` where nothing has to be played. `waysToDraw` lists
 * the moments to draw at and `returnOf` measures each; `live` plays thirty days of a regular, once
 * without spending and then with more and more. Offenders are mostly gathered in a list, so that
 * one failure names them all.
 */
import { expect, test } from 'vitest'
import { roomStates } from '../src/domain/campaigns/roll-room'
import { HOUR } from '../src/domain/dates'
import { openShop, type Shop } from './test-shop'
import { fortuneOf, worthOf, YUAN } from './test-worth'
import { CERTAIN } from './world/campaigns/nine-grids'
import type { RollRoom } from './world/campaigns/roll-rooms'
import type { Box } from './world/draws/boxes'
import type { Order } from './world/draws/orders'
import type { Series } from './world/draws/series'
import { chancesFor, PIECES, tiersOf } from './world/draws/synthesizer'
import { Refusal } from './world/refusal'
import { ringDraws } from './world/rewards'

/** Lets somebody act who has enough of everything, and gives what they have for each yuan that it cost. */
function returnOf({ world, me }: Shop, act: () => number): number {
  const before = fortuneOf(world, me)
  const paid = act()
  const brought = fortuneOf(world, me) - before
  // Comes after the gain was read. Every call takes a new `before`, so many ways can be measured
  // with one shop.
  world.lottery.bag.forget(me)
  return brought / paid
}

const DRAWS = 6000
/** Prizes of a series whose boxes take long to fill. */
const MANY = 1000

/** What people may wait for, and what they may stop at. Nobody shall find a way to draw that pays. */
function waysToDraw({ world, me }: Shop, series: Series): Record<string, () => number> {
  const { boxes, draws, ladders } = world.lottery
  let box = boxes.openBox(series)
  const draw = (count: number) => {
    // Draws directly, without an order, so `returnOf` compares the gain with the price as it is,
    // while `live`, which pays for orders, has to add the price back.
    draws.draw({ person: me, box, count: count * series.pack, paid: count * series.price })
    return count * series.price
  }
  const rise = (level: number, hits: number) => void Object.assign(ladders.of(series), { level, hits })
  if (series.endless)
    return {
      'all the time': () => draw(10),
      ...(series.ladder && {
        'when the big prize has grown up': () => {
          // Level and hits are set again before each single draw, so this way meets the top level
          // every time, not just once.
          rise(series.levels.length, 0)
          return draw(1)
        },
        'what makes the big prize grow': () => {
          // One hit short of what the first level needs: if `needed` gives 5, this sets 4.
          rise(1, ladders.needed({ level: 1, hits: 0 }) - 1)
          return draw(1)
        },
      }),
    }
  const openNew = () => {
    boxes.remove(series, [box])
    boxes.add(series, 1)
    // `draw` reads the shared `box` when it runs, so this must point to the new box before
    // anything is drawn. The new box is taken to have the last number.
    box = boxes.boxOf(series.id, boxes.numbers(series).at(-1)!)
  }
  const first = (count: number) => () => {
    openNew()
    return draw(count)
  }
  return {
    'whole boxes': () => {
      openNew()
      return draw(box.remain)
    },
    ...Object.fromEntries(series.counts.map((count) => [`the first ${count} of a box`, first(count)])),
    'until the best is gone': () => {
      openNew()
      let paid = 0
      // Takes the first prize for the best one. If its last piece falls at the seventh draw, seven
      // prices are paid and the rest of the box stays.
      while (box.left[0]) paid += draw(1)
      return paid
    },
  }
}

test('no series brings back what it costs, whenever people draw from it', () => {
  const shop = openShop()
  // Whoever turns the ring by hand owns these draws first.
  shop.me.preferences.is_auto_pond = 1
  const paying: string[] = []
  for (const series of shop.world.series)
    for (const [way, draw] of Object.entries(waysToDraw(shop, series))) {
      // A sum of money, not a count of rounds: 6000 prices, or 600 for series with more than 1000
      // prizes. The last round may go beyond it, which does no harm, as `returnOf` divides by what
      // was really paid.
      const price = (DRAWS / (series.prizes.length > MANY ? 10 : 1)) * series.price
      const part = returnOf(shop, () => {
        let paid = 0
        while (paid < price) paid += draw()
        return paid
      })
      if (part >= 1) paying.push(`${series.name}, ${way}: ${part.toFixed(2)}`)
    }
  expect(paying).toEqual([])
})

test('nobody draws tenfold just while the rest of a box is worth more than it costs, whenever they ordered', () => {
  const { world, me } = openShop()
  const { boxes, orders } = world.lottery
  const series = world.series.find(({ endless, times }) => !endless && times.length)!
  const order = (box: Box, times: number) =>
    orders.create(me, { kind: 'draw', series, count: 1, times, coupon: 0, usePoints: false }, { box })
  // `left` runs parallel to `prizes`. With one piece worth 500 and three worth 20 left at a price
  // of 100, 560 stands against 400, and the box is dear.
  const isDear = ({ prizes, left, remain }: Box) =>
    prizes.reduce((sum, { value }, at) => sum + value * left[at], 0) > remain * series.price
  const isDrawn = (wanted: Order) => {
    // A refusal is swallowed here, so the state of the order tells whether the payment went
    // through.
    tryTo(() => orders.pay(wanted, 'beans'))
    return wanted.state === 'done'
  }
  world.books.open(me, { beans: 1_000_000 * YUAN })
  let dear = 0
  for (let turn = 0; turn < 5; turn++) {
    const box = boxes.openBox(series)
    // Ordered while the box is full and left unpaid, so that it can be tried again at each dear
    // moment. The next line shows that tenfold is allowed at the start.
    const early = order(box, 10)
    expect(isDrawn(order(box, 10))).toBe(true)
    while (box.remain) {
      if (isDear(box)) {
        dear++
        expect(isDrawn(early)).toBe(false)
        expect(() => order(box, 10)).toThrow('暂不能倍开')
      }
      expect(isDrawn(order(box, 1))).toBe(true)
    }
  }
  // Without this the test would also pass if no box ever became dear and nothing was checked.
  expect(dear).toBeGreaterThan(10)
})

/** What the winners of a draw may gain by the card that they can buy. */
const WINNERS_GAIN = 20 * YUAN

test('nothing that is sold for points, 岚豆 or money brings back more than it costs', () => {
  const { world } = openShop()
  const paying: string[] = []
  const compare = (name: string, price: number, worth: number) => {
    if (worth > price) paying.push(`${name}: ${worth} for ${price}`)
  }
  for (const { id, gives, price } of world.offers.all) compare(`offer ${id}`, price, worthOf(world, gives))
  // Points and money count one to one, and the cheapest style decides: 300 + 200 against 600 + 0
  // gives 500.
  for (const { name, originalPrice, styles } of [...world.goods.points.goods, ...world.goods.limited.goods])
    compare(name, Math.min(...styles.map(({ points, price }) => points + price)), originalPrice)
  for (const { id, name, price } of world.nineGrids.all) if (price) compare(name, price, worthOf(world, ringDraws(id)))
  // Supposes that every award is taken on every day. Only cards with a draw may bring more than
  // their price, by 20 yuan at most.
  for (const { name, price, days, awards, draw } of world.memberCards.kinds)
    compare(name, price + (draw ? WINNERS_GAIN : 0), days * awards.reduce((sum, award) => sum + worthOf(world, award), 0))
  expect(paying).toEqual([])
})

test('prizes that are put together bring no more than they were worth', () => {
  const { world, me } = openShop()
  for (const series of world.series) {
    const tiers = tiersOf(series)
    for (const { tier, prizes } of tiers.slice(0, -1)) {
      world.lottery.bag.put({ person: me, series, won: [{ prize: prizes[0], num: PIECES }], at: 0 })
      // The bag still holds pieces from earlier rounds, so only the last ones, just put in, are
      // taken.
      const pieces = world.lottery.bag.lying(me.id).slice(-PIECES)
      // The worth to expect: nine tenths of a tier worth 100 and one tenth of a tier worth 500
      // make 140.
      const average = chancesFor(series, pieces).reduce(
        (sum, { tier, share }) => sum + (share / CERTAIN) * tiers.find((one) => one.tier === tier)!.worth,
        0,
      )
      expect(average, `${series.name} ${tier}`).toBeLessThan(PIECES * prizes[0].value)
    }
  }
})

/** Does what may be refused. */
function tryTo(act: () => unknown): void {
  try {
    act()
  } catch (refusal) {
    // Anything but a refusal is a real error and still fails the test.
    if (!(refusal instanceof Refusal)) throw refusal
  }
}

/** Of what people spend on draws they lose so much on average. */
const LOST = 0.2
const DAYS = 30

/** Somebody who takes everything that is given, and spends so much on draws every day: what they have for it in a day, its prizes aside. */
function live(shop: Shop, daily: number): number {
  const { world, time } = shop
  const { agenda, checkIn, lottery, nineGrids, nurture, quiz, redPackets, rollRooms, tasks } = world
  const person = world.accounts.register({ nickname: '常客', mobile: '13912345678', purse: { beans: 10_000_000 } })
  const before = fortuneOf(world, person)
  // Packs count as several draws.
  const series = world.series.find(({ pack, price }) => pack > 1 && price <= daily) ?? world.series[0]
  let paid = 0

  function draw(): void {
    const choice = { kind: 'draw', series, count: 1, times: 1, coupon: 0, usePoints: false } as const
    lottery.orders.pay(lottery.orders.create(person, choice, { box: lottery.boxes.openBox(series) }), 'beans')
    // Drawn prizes leave the bag at once, so they don't count as gifts; pieces that came without a
    // draw stay.
    const won = lottery.bag.lying(person.id).filter((piece) => piece.draw)
    lottery.bag.take(won, 'spent')
    paid += series.price
  }

  const [{ id, steps }] = checkIn.campaigns
  checkIn.bind(person, id)
  redPackets.join(person, redPackets.campaign(0))
  nurture.treeOf(person)
  const chanceIn = ({ prizes, players }: RollRoom) =>
    prizes.reduce((sum, prize) => sum + worthOf(world, prize), 0) / (players.size + 1)
  for (let day = 1; day <= DAYS; day++) {
    // Counts over all days so far. At 30 a day and a price of 20, the first day has two draws and
    // the second one. With 0 there are none.
    while (paid < daily * day) draw()
    checkIn.signToday(person)
    // Every step and choice is tried each day; whatever is refused is passed over.
    for (const kind of ['streak', 'total'] as const)
      for (const step of steps[kind])
        step.rewards.forEach((_, choice) => tryTo(() => checkIn.claimStep(person, kind, step.day, choice)))
    const attempt = quiz.start(person)
    for (const { id, right } of attempt.paper.slice(2)) quiz.answer(attempt, id, right)
    quiz.end(attempt)
    for (const board of tasks.boards) for (const { id } of board.tasks) tryTo(() => tasks.claim(person, id))
    for (const grid of nineGrids.all) if (nineGrids.free(person, grid)) nineGrids.drawAll(person, grid)
    for (let visit = 0; visit < 3; visit++) {
      // Three visits of eight hours make up the day, so time moves only here, after the daily
      // gifts were taken.
      time.now += 8 * HOUR
      const open = rollRooms.today().filter((room) => rollRooms.stateOf(room) === roomStates.running)
      const [best] = open.sort((one, other) => chanceIn(other) - chanceIn(one))
      rollRooms.join(best, person, best.codeWord)
    }
    agenda.catchUp()
  }
  // Adds back what the draws cost: if 3000 was spent and the fortune fell by 2700, gifts brought
  // 300, or 10 a day.
  return (fortuneOf(world, person) - before + paid) / DAYS
}

test('what comes for nothing is never worth a draw a day, and what comes for spending less than what is lost by it', () => {
  const free = live(openShop(), 0)
  expect(free).toBeLessThan(Math.min(...openShop().world.series.map(({ price }) => price)))
  // The free run is subtracted, so only what spending adds counts: at 100 yuan a day, less than
  // 20.
  for (const daily of [30 * YUAN, 100 * YUAN, 1000 * YUAN])
    expect(live(openShop(), daily) - free, `for ${daily} a day`).toBeLessThan(daily * LOST)
})
