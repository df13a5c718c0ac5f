/*
 * Checks the ranking of a day's spending and the prize draw that follows at midnight. Purchases go
 * straight through the lottery, while rankings and results are read through requests. The clock
 * has to pass midnight before a day's draw can be read, and the next midnight replaces that
 * result.
 */
import { expect, test } from 'vitest'
import { toCents } from '../../../src/domain/money/money'
import { openShop, type Shop } from '../../test-shop'
import type { Account } from '../people/accounts'

const HOUR = 3_600_000
const INFINITE = 10

const draws = ({ world }: Shop, person: Account, count: number, series = 3) =>
  world.lottery.buy(person, world.lottery.boxes.openBox(world.lottery.boxes.seriesOf(series)), count)

test('the ranking follows from what people pay today, by the way they play', async () => {
  const shop = openShop()
  const { ask, time, other } = shop
  const ranking = async (play_id = '') => (await ask('blind_box.pay_log_rank', { page: 1, play_id }, { as: other })).data
  time.now += 12 * HOUR
  expect(await ranking()).toMatchObject({ list: [], my: { rank: '', pay_total: '' } })
  // Three draws of the default series cost 117.00 and one of series 1 costs 59.00, which sets the
  // order expected below.
  draws(shop, other, 3)
  draws(shop, shop.me, 1, 1)
  expect((await ranking()).list.map(({ nickname, payTotal }: any) => [nickname, payTotal])).toEqual([
    [other.nickname, '117.00'],
    [shop.me.nickname, '59.00'],
  ])
  expect((await ranking(`${INFINITE}`)).list).toHaveLength(1)
  expect((await ranking()).my).toMatchObject({ rank: 1, pay_total: '117.00' })
  // What was bought weeks ago and is kept today has no place in it.
  shop.world.journal.note(other, 'purchase', { cents: 100_000, of: 'goods' })
  expect((await ranking()).my).toMatchObject({ rank: 1, pay_total: '117.00' })

  // Whoever pays with two accounts stands there once, with all they have spent.
  const second = shop.world.accounts.register({ nickname: '小号', mobile: shop.me.mobile })
  // The shared mobile number makes both accounts one person: 59.00 + 59.00 = 118.00, just enough
  // to pass 117.00.
  draws(shop, second, 1, 1)
  const { list, my } = (await ask('blind_box.pay_log_rank', { page: 1 }, { as: second })).data
  expect(list.map(({ payTotal }: any) => payTotal)).toEqual(['118.00', '117.00'])
  expect(my).toMatchObject({ rank: 1, pay_total: '118.00' })
})

test('at midnight as many as the rule says are drawn among those within its range, and have its prize', async () => {
  const shop = openShop()
  const { ask, time, world } = shop
  time.now += 12 * HOUR
  // Each has a mobile number of their own; with a shared one they would be ranked as one person.
  const people = Array.from({ length: 8 }, (_, index) =>
    world.accounts.register({ nickname: `顾客${index}`, mobile: `1780000${1000 + index}` }),
  )
  // One draw for 59.00 puts the first five within the first rule's range; the three who draw ten
  // times spend more and take places 1 to 3, so the range covers places 4 to 8.
  people.forEach((person, index) => draws(shop, person, index < 5 ? 1 : 10, 1))
  const [rule] = (await ask('blind_box.pay_award_rules')).data.list
  time.now += 24 * HOUR
  const answer = async (rule_id: number) => (await ask('blind_box.pay_award_log', { rule_id, page: 1 })).data
  const { list, summary } = await answer(rule.id)
  expect(summary).toMatchObject({ standard_users: 5, rank_start: 4, rank_end: 8 })
  for (const { payTotal } of list) {
    expect(toCents(payTotal)).toBeGreaterThanOrEqual(toCents(rule.start_total))
    expect(toCents(payTotal)).toBeLessThanOrEqual(toCents(rule.end_total))
  }
  // Winners are told by a purse that holds exactly the prize, which works only while nothing else
  // brings these customers points.
  const winners = people.filter(({ purse }) => purse.points === rule.type_value)
  const drawn = list.filter(({ rank }: any) => summary.rank_list.includes(rank)).map(({ user_id }: any) => user_id)
  // Both lists of ids are sorted, since one follows the ranking and the other the order of
  // registration.
  expect([drawn.length, winners.map(({ id }) => id).sort()]).toEqual([rule.send_num, drawn.sort()])
  expect(world.messages.of(winners[0], 1)[0]).toMatchObject({ lead: 6 })

  expect(await answer(999)).toMatchObject({ my: { rank: '' } })
  // Nobody has bought anything on the day that ends now, so its empty draw takes the place of the
  // last one.
  time.now += 24 * HOUR
  expect((await answer(rule.id)).summary).toMatchObject({ standard_users: 0, rank_list: [] })
})
