/*
 * Checks rooms in which people sign up for a draw, or take a coupon on the spot. The first and
 * last tests find the noon rooms by title through requests. The second works on the world directly
 * and plays ten days hour by hour, to compare how often people win with how often they should.
 * Draws take place when the clock has been moved and `agenda.catchUp` is called.
 */
import { expect, test } from 'vitest'
import { openShop, type Shop } from '../../test-shop'
import { removePerson } from '../removal'
import { CODE_WORD } from './roll-rooms'

const MINUTE = 60_000

/** The rooms that began at noon, by what they are called. */
async function rooms({ ask }: Shop) {
  const { data } = await ask('roll.timeLine')
  const { data: all } = await ask('roll.reward', { ids: data['12:00'].map(({ id }: { id: number }) => id) })
  // Ids are looked up by title, so the tests needn't know them; a title that isn't among the noon
  // rooms would throw.
  return (title: string): number => all.find((room: { title: string }) => room.title === title).id
}

test('people join once, with the code word where there is one, and only while the room runs', async () => {
  const shop = openShop()
  const { ask, time, world } = shop
  const find = await rooms(shop)
  const join = async (title: string, more = {}) => (await ask('roll.join', { id: find(title), ...more })).msg
  expect(await join('整点快闪')).toBe('参与成功，请等待开奖')
  expect(await join('整点快闪')).toBe('您已参与，请等待开奖')
  expect(await join('口令福利', { code_word: '' })).toBe('请输入口令')
  expect(await join('口令福利', { code_word: '芝麻开门' })).toBe('口令不正确')
  expect(await join('口令福利', { code_word: CODE_WORD })).toBe('参与成功，请等待开奖')
  // Ten minutes end the short room, while the others from noon are still open.
  time.now += 10 * MINUTE
  expect(await join('整点快闪')).toBe('来晚了，活动已结束')
  // Three rooms a day, with whichever account.
  expect(await join('见者有份')).toContain('领取成功')
  // The same mobile number makes this a second account of the same person, so the three rooms
  // joined so far count for it too.
  const as = world.accounts.register({ nickname: '小号', mobile: shop.me.mobile })
  expect((await ask('roll.join', { id: find('整点大奖') }, { as })).msg).toContain('每人每天可参与3场')
  // Latest first, and without the room that refused the second account.
  expect((await ask('roll.list', { type: 4 })).data.data.map(({ roomInfo }: any) => roomInfo.title)).toEqual([
    '见者有份',
    '口令福利',
    '整点快闪',
  ])
  const next = world.rollRooms.today().find(({ at }) => at > time.now)!
  expect((await ask('roll.join', { id: next.id })).msg).toBe('活动还未开始')
  removePerson(world, shop.me)
  // Removing the first account doesn't bring the day's three turns back.
  expect((await ask('roll.join', { id: find('整点大奖') }, { as })).msg).toContain('每人每天可参与3场')
})

test('at its time a room draws each prize among those who came, and the winners have them', async () => {
  const shop = openShop()
  const { time, world } = shop
  const people = Array.from({ length: 40 }, (_, index) =>
    world.accounts.register({ nickname: '常客', mobile: `1378888${1000 + index}` }),
  )
  let [turn, mine, goods, chances] = [0, 0, 0, 0]
  for (let hour = 0; hour < 24 * 10; hour++) {
    // Rooms that are running and hold a draw; open-handed ones give at once and have no winners to
    // compare.
    const open = world.rollRooms.today().filter((room) => world.rollRooms.stateOf(room) === 2 && !room.isOpenHanded)
    // `turn` goes on from hour to hour, so the joins are spread evenly over the forty. The list is
    // kept because the winners are compared with it after the draw.
    const guests = open.map(() => people[turn++ % people.length])
    open.forEach((room, index) => world.rollRooms.join(room, guests[index], room.codeWord))
    time.now += 60 * MINUTE
    world.agenda.catchUp()
    for (const [index, { players, winners, prizes }] of open.entries()) {
      // Nobody wins twice in a room. With 5 prizes and 3 players there are 3 winners, and the
      // other prizes stay undrawn.
      expect(new Set(winners.map(({ person }) => person)).size).toBe(Math.min(prizes.length, players.size))
      const own = winners.find(({ person }) => person === guests[index])
      if (own) mine++
      if (own?.prize.kind === 'goods') goods++
      // Adds up the wins to be expected: 3 prizes among 60 players add 0.05, and a room with more
      // prizes than players adds 1. The check below lets the real number differ by four times the
      // root of this sum, so 25 expected wins may be off by less than 20.
      chances += Math.min(1, prizes.length / players.size)
    }
  }
  // As likely as the room says: its prizes for those who have come.
  expect(Math.abs(mine - chances)).toBeLessThan(4 * Math.sqrt(chances))
  const letters = people.flatMap((person) => world.messages.of(person, 1))
  // One letter for each win, and none for those who only took part.
  expect(letters.filter(({ text }) => text.includes('福利时刻'))).toHaveLength(mine)
  // Only goods go into the bag, so they are counted apart from the other prizes.
  expect(people.flatMap(({ id }) => world.lottery.bag.lying(id))).toHaveLength(goods)
})

test('a coupon for everybody is taken at once, while there are any', async () => {
  const shop = openShop()
  const { ask, me, world } = shop
  const id = (await rooms(shop))('见者有份')
  const before = world.coupons.of(me.id).length
  const [one, other] = [await ask('roll.join', { id }), await ask('roll.join', { id })]
  expect([one.msg, other.msg]).toEqual(['领取成功，已放入“我的优惠券”', '您已领取过了'])
  expect(world.coupons.of(me.id)).toHaveLength(before + 1)
  const left = async () => (await ask('roll.detail', { id })).data.info.left_num
  // Starts from what is left after the first coupon and takes one per round. Each new account has
  // a number of its own, so it counts as another person.
  for (let person = await left(); person > 0; person--) {
    const as = world.accounts.register({ nickname: '路人', mobile: `1770000${1000 + person}` })
    expect((await ask('roll.join', { id }, { as })).code).toBe(0)
  }
  // The count is read first, at 0, and somebody who hasn't had a coupon yet is refused for that
  // reason alone.
  expect([await left(), (await ask('roll.join', { id }, { as: shop.other })).msg]).toEqual([0, '来晚了，奖励已领光'])
})
