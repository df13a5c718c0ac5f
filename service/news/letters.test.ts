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
  pass(days - 2)
  expect(letters(leads.endingCoupons)).toEqual([['1张', false]])
  world.messages.readAll(me)
  pass(1)
  expect(letters(leads.endingCoupons)).toEqual([['2张', false]])
  expect(letters(leads.endedCoupons)).toEqual([['1张', false]])
  pass(1)
  expect(letters(leads.endedCoupons)).toEqual([['3张', false]])
  expect(letters(leads.endingCoupons)).toEqual([])
  world.messages.readAll(me)
  give()
  pass(days)
  expect(letters(leads.endedCoupons)).toEqual([['1张', false]])
})

test('whoever has a prop card is told a day before it ends, unless they have played it', () => {
  const { world, time, me } = openShop()
  const { props } = world.lottery
  for (let card = 0; card < 2; card++) props.give(me.id, 2)
  Object.assign(props.of(me.id).at(-1)!, { usedFor: 'VX1' })
  time.now += 30 * DAY
  world.agenda.catchUp()
  const told = world.messages.of(me, boards.system).filter(({ text }) => text.includes('两成返还卡'))
  expect(told.map(({ text }) => text)).toEqual(['您的两成返还卡即将过期，请在2026-11-01 00:00前抽赏时使用'])
})
