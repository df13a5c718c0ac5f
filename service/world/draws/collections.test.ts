/*
 * Checks when a complete set of prizes brings its reward, and that it does so once. Prizes reach
 * people by draws, by being put into the bag directly, and by passing from one person to another;
 * each reward is then counted as a 'collection' entry in the journal, while the gather list gives
 * the progress that people see. The shop and its people are shared variables that are filled anew
 * before each test, so helpers must read them when they run.
 */
import { beforeEach, expect, test } from 'vitest'
import { openShop, type Shop } from '../../test-shop'
import { boards } from '../people/messages'
import { prizesOf } from './collections'
import type { Prize } from './prizes'
import { plays } from './series'

let { world, time, me, other, ask }: Shop = openShop()

beforeEach(() => {
  ;({ world, time, me, other, ask } = openShop())
  world.lottery.bag.forget(me)
  world.books.open(me, { beans: 0 })
})

test('a collection pays once it is complete', async () => {
  const series = world.series.find(({ collections, playId }) => collections.length && playId === plays.classic)!
  const box = world.lottery.boxes.boxOf(series.id, 1)
  const done = () => world.journal.read('collection', { by: other })
  const draw = (count: number) => world.lottery.draws.draw({ person: other, box, count, paid: 0 })
  // Emptying the box gives every prize in it, so all collections of the series are complete after
  // one draw.
  draw(box.remain)
  expect(done().map(({ what }) => what.collection)).toEqual(series.collections)
  world.lottery.draws.draw({ person: other, box: world.lottery.boxes.boxOf(series.id, 2), count: 50, paid: 0 })
  // Fifty more draws from the next box bring prizes that are already there, and no collection pays
  // a second time.
  expect(done()).toHaveLength(series.collections.length)
  const { data } = await ask('blind_box.my_gather_list', { seriesId: series.id, ip: 1 }, { as: other })
  for (const { progress_data } of data.list)
    for (const { progress_num, all_num } of progress_data) expect(progress_num).toBe(all_num)
  const bag = await ask('blind_box.get_detail', { series_id: series.id, is_advance: 2 }, { as: other })
  const promised = data.list.flatMap(({ send_goods_data }: any) => send_goods_data ?? [])
  // Without this, a list that promises nothing would pass the loop below unchecked.
  expect(promised.length).toBeGreaterThan(0)
  for (const { name, cost_price } of promised) {
    const prize = bag.data.lottery_data_tj.find((piece: any) => piece.name === name)
    // The price promised for a reward has to be the one at which the series' own detail page
    // values the prize of that name.
    expect(Number(cost_price)).toBe(prize.recycle_price)
  }
})

test('prizes of a collection count while somebody has them, however they came; the last one brings the reward', async () => {
  const { bag, collections, draws } = world.lottery
  const person = world.accounts.all[1]
  const series = world.series.find(({ name }) => name.includes('毛茸茸集市'))!
  const wanted = prizesOf(series, series.collections[0])
  const progress = async () => {
    const { data } = await ask('blind_box.my_gather_list', { seriesId: series.id, ip: 1 }, { as: person })
    return data.list[0].progress_data[0].progress_num
  }
  const done = () => world.journal.read('collection', { by: person }).filter(({ what }) => what.series === series).length
  const box = world.lottery.boxes.openBox(series)
  draws.draw({ person, box, count: 1, paid: 0 })
  const drawn = collections.gathered(person, series, series.collections[0])
  bag.take(bag.lying(person.id), 'spent')
  // The bag has been emptied, yet the set is the same: a drawn prize goes on counting after it is
  // spent. Prizes that were given, as below, count only while they lie in the bag.
  expect(collections.gathered(person, series, series.collections[0])).toEqual(drawn)

  // One missing prize is held back, so that giving all the others leaves the set exactly one
  // short.
  const [last, ...others] = wanted.filter(({ id }) => !drawn.has(id))
  const give = (prize: Prize, to = person) => bag.put({ person: to, series, won: [{ prize, num: 1 }], at: time.now })
  for (const prize of others) give(prize)
  const before = await progress()
  // Takes the piece given last. Progress falls by one, and the same prize is given again below to
  // make up for it.
  bag.take(bag.lying(person.id).slice(-1), 'spent')
  expect([await progress(), done()]).toEqual([before - 1, 0])
  give(others.at(-1)!)
  // The missing prize goes to somebody else first: together the two have everything, but neither
  // is paid for that.
  give(last, other)
  expect(done()).toBe(0)
  const present = bag.wanted(bag.lying(other.id).slice(-1))
  // Sending alone isn't enough to test: the piece changes hands on acceptance, and it is this that
  // completes the set.
  world.lottery.transfers.accept(world.lottery.transfers.send(other, person, present))
  expect([await progress(), done()]).toEqual([wanted.length, 1])
  expect(world.messages.of(person, boards.activity)[0].text).toContain(`恭喜您集齐${series.name}`)
  give(last)
  // A second piece of a prize that is already there completes nothing anew.
  expect(done()).toBe(1)
})

test('prizes that go from hand to hand bring the reward once', () => {
  const { bag, boxes, draws } = world.lottery
  const series = world.series.find(({ collections, playId }) => collections.length && playId === plays.classic)!
  const friends = ['13711110001', '13711110002'].map((mobile) => world.accounts.register({ nickname: '朋友', mobile }))
  const paid = () => world.journal.read('collection').filter(({ what }) => what.series === series)
  // The journal may hold rewards for this series from before the test, so only entries after these
  // count.
  const before = paid().length
  // Moves all pieces of this series and leaves the rest of the bag alone, so whoever receives them
  // holds the full stock in turn.
  const pass = (from: typeof other, to: typeof other) =>
    bag.hand(
      bag.take(
        bag.lying(from.id).filter((piece) => piece.series === series),
        'sent',
      ),
      to.id,
    )

  // One draws nearly everything and gives it away, the other draws the rest: together they have one of each.
  const box = boxes.boxOf(series.id, 1)
  draws.draw({ person: friends[0], box, count: box.remain - 1, paid: 0 })
  // Counted before anything is passed on. It must exceed the start, so that there is a reward
  // which the passing could wrongly repeat.
  const done = paid().length
  pass(friends[0], friends[1])
  draws.draw({ person: friends[1], box, count: 1, paid: 0 })
  pass(friends[1], other)
  // By now the second friend, the other person and the first friend have each held the complete
  // box, one after another.
  pass(other, friends[0])
  expect(done).toBeGreaterThan(before)
  const collections = paid()
    .slice(before)
    .map(({ what }) => what.collection)
  // A set drops duplicates, so equal sizes mean that no collection was paid twice, whoever held
  // the prizes.
  expect(new Set(collections).size).toBe(collections.length)
})

test('a collection stays what it was while the merchant changes the pool, for those who can complete it', async () => {
  const { bag, boxes, draws, pools } = world.lottery
  const series = world.series.find(({ name }) => name.includes('毛茸茸集市'))!
  const [all] = series.collections.slice(-1)
  const wanted = prizesOf(series, all)
  const [newcomer, collector] = [world.accounts.all[1], other]
  const offered = async (as: typeof other) =>
    (await ask('blind_box.my_gather_list', { seriesId: series.id, ip: 1 }, { as })).data.list.length
  // All but one D赏 of the collection, which stays in the pool.
  const give = (prize: Prize) => bag.put({ person: collector, series, won: [{ prize, num: 1 }], at: time.now })
  wanted.slice(0, -1).forEach(give)
  const row = ({ id: goods, tier, count }: Prize) => ({ goods, tier, count, big: false, desk: {} })
  // The pool shrinks to two prizes, one of which is the piece that the collector still lacks. The
  // rest of the collection can no longer be drawn.
  pools.save(series, 'pool', [series.prizes[0], wanted.at(-1)!].map(row))
  pools.renew(series, 2)
  // The newcomer could never complete a collection from this pool and is offered none. The
  // collector has the vanished prizes already and still sees them all.
  expect([await offered(newcomer), await offered(collector)]).toEqual([0, series.collections.length])

  const done = (by: typeof other) => world.journal.read('collection', { by }).filter(({ what }) => what.series === series).length
  // Draws whatever the box still holds, so the outcome doesn't depend on chance: every prize in it
  // is won.
  const draw = (person: typeof other, box: number) =>
    draws.draw({ person, box: boxes.boxOf(series.id, box), count: boxes.boxOf(series.id, box).remain, paid: 0 })
  const before = [done(newcomer), done(collector)]
  draw(newcomer, 1)
  // Even a whole box of the new pool doesn't complete anything for somebody who lacks the old
  // prizes.
  expect(done(newcomer)).toBe(before[0])
  const { won } = draw(collector, 2)
  // The second box brings the missing piece, and the collector ends up paid for each collection of
  // the series.
  expect(done(collector)).toBe(series.collections.length)
  // The reward comes with the result of the draw itself, marked as a gift among the prizes won.
  expect(won.some(({ prize, reason }) => reason === 'gift' && prize.tier === 'SP')).toBe(true)
})
