/*
 * Checks when reminders are written, how they count, and that nobody gets one without cause. The
 * tests set the clock by hand and let the agenda catch up, directly or through a request, then
 * read the messages of a board. Texts are matched by their fixed words and reduced to the count
 * they name.
 */
import { expect, test } from 'vitest'
import { openShop } from '../test-shop'
import { boards, leads, type Lead } from '../world/people/messages'

const DAY = 86_400_000

test('one letter tells of all coupons that end soon, another of those that have ended, and each is news again', () => {
  const { world, time, me } = openShop()
  const letters = (lead: Lead) =>
    world.messages
      .of(me, boards.system)
      .filter((message) => message.lead === lead)
      .map(({ text, isRead }) => [text.match(/\d+张/)?.[0], isRead])
  const pass = (days: number) => {
    // The agenda must catch up after each jump, or the letters due in between would not be
    // written.
    time.now += days * DAY
    world.agenda.catchUp()
  }
  // Whatever was in the wallet has ended by then.
  pass(60)
  world.messages.readAll(me)
  const give = () => world.coupons.give(me.id, 1)
  const { days } = give().kind
  pass(1)
  give()
  give()
  // The first coupon now has one day left, the two later ones have two, so only one is announced.
  pass(days - 2)
  expect(letters(leads.endingCoupons)).toEqual([['1张', false]])
  world.messages.readAll(me)
  pass(1)
  expect(letters(leads.endingCoupons)).toEqual([['2张', false]])
  expect(letters(leads.endedCoupons)).toEqual([['1张', false]])
  // The letter of ended coupons was not read since it told of one, so the two that end now are
  // added: 1 + 2 = 3.
  pass(1)
  expect(letters(leads.endedCoupons)).toEqual([['3张', false]])
  expect(letters(leads.endingCoupons)).toEqual([])
  world.messages.readAll(me)
  give()
  // After reading, the count starts afresh with the one coupon that has just ended.
  pass(days)
  expect(letters(leads.endedCoupons)).toEqual([['1张', false]])
})

test('whoever has rewards to fetch is told a day before their season ends, each time', async () => {
  const { world, time, me, other, ask } = openShop()
  const { checkIn, journal, redPackets, tasks } = world
  const told = (person: typeof me) =>
    world.messages.of(person, boards.activity).filter(({ text }) => text.includes('前领取，逾期失效'))
  const lastDayOf = ({ to }: { to: number }) => {
    time.now = to - DAY
    world.agenda.catchUp()
    return told(me).map(({ text }) => text.match(/\d+份\S+?奖励|前领取/g)?.[0])
  }
  const wall = redPackets.campaign(1)
  redPackets.join(me, wall)
  for (const friend of world.lottery.crowd.slice(0, 3)) redPackets.join(friend, wall, me)
  // What has been fetched must not be counted in the letter about the wall.
  await ask('fission.unite', { activity_log_id: redPackets.wallOf(me, wall)!.id, reward_id: 12 })
  const series = world.lottery.series.find(({ collections }) => collections.length)!
  journal.note(me, 'collection', { series, collection: series.collections[0] })

  expect(lastDayOf(tasks.board(3).season!)).toEqual(['1份本期活动奖励'])
  expect(lastDayOf(wall)).toEqual(['1份好友红包墙奖励', '1份本期活动奖励'])
  expect(lastDayOf(checkIn.season)[0]).toBe('2份签到奖励')
  expect(told(me)[0]).toMatchObject({ text: expect.stringContaining('请在2027-01-01 00:00前领取，逾期失效'), isRead: false })
  expect(told(other)).toEqual([])

  const { length } = told(me)
  // Moves into the next season, where the ten days of signing in earn rewards anew and so one more
  // letter.
  time.now = checkIn.season.to
  world.agenda.catchUp()
  for (let day = 0; day < 10; day++, time.now += DAY) await ask('check_in.sign_in', { status: 1 })
  lastDayOf(checkIn.season)
  expect(told(me)).toHaveLength(length + 1)
})

test('whoever has not fetched what a streak has brought hears it before the streak can end, once', async () => {
  const { world, time, other, ask } = openShop()
  const person = world.accounts.all[3]
  const told = () => world.messages.of(person, boards.activity).filter(({ text }) => text.includes('断签后失效')).length
  const sign = (data: object = { status: 1 }) => ask('check_in.sign_in', { id: 1, ...data }, { as: person })
  const days = []
  for (let day = 1; day <= 8; day++, time.now += DAY) {
    await sign()
    // Status 2 fetches the rewards of the streak, here for three and for seven days.
    if (day === 7) for (const step of [3, 7]) await sign({ status: 2, day: step, choose_number: 0 })
    days.push(told())
  }
  // The reward of day three is still there on day four, which brings the letter; later days must
  // not repeat it.
  expect(days).toEqual([0, 0, 0, 1, 1, 1, 1, 1])
  expect(world.messages.of(other, boards.activity).filter(({ text }) => text.includes('断签'))).toEqual([])
})

test('whoever has a prop card is told a day before it ends, unless they have played it', () => {
  const { world, time, me } = openShop()
  const { props } = world.lottery
  for (let card = 0; card < 2; card++) props.give(me.id, 2)
  // Marks one of the two cards as played, so a single letter must remain.
  Object.assign(props.of(me.id).at(-1)!, { usedFor: 'VX1' })
  time.now += 30 * DAY
  world.agenda.catchUp()
  const told = world.messages.of(me, boards.system).filter(({ text }) => text.includes('两成返还卡'))
  expect(told.map(({ text }) => text)).toEqual(['您的两成返还卡即将过期，请在2026-11-01 00:00前抽赏时使用'])
})
