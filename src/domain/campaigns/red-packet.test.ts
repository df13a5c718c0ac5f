/*
 * Checks what an invitation wall shows for different numbers of friends, with and without tiers,
 * and how long amounts are shortened.
 */
import { expect, test } from 'vitest'
import { invitationStrip, isOpen, isPlace, shortAmount, type FissionReward } from './red-packet'

const reward = (people_number: number): FissionReward => ({
  reward_id: people_number,
  type: people_number ? 1 : 0,
  status: 'integral',
  is_exchange: -2,
  people_number,
  level: '',
  real_reward: 0,
  min_number: 0,
  max_number: 0,
  exchange_type: '',
})
const friends = (count: number) => Array.from({ length: count }, () => ({ avatar: '', nickname: '', real_reward: 0 }))
const tiers = [0, 3, 6].map(reward)

// Ten places less the person's own are nine, so four friends leave 5 open. With 4 places only 3
// are for friends, but the tier of 6 makes room for 6 of the 9 who came, and none stays open.
test.each([
  ['four of nine', 10, tiers, 4, [4, 5, 6]],
  ['three of nine', 10, tiers, 3, [3, 6, 6]],
  ['more than places', 4, tiers, 9, [6, 0, 6]],
  ['nothing to unlock', 10, [reward(0)], 2, [2, 0, undefined]],
])('a wall with %s', (_, number, rewards, came, expected) => {
  const { friends: shown, open, next } = invitationStrip({ style: 1, number }, rewards, friends(came))
  expect([shown.length, open, next?.people_number]).toEqual(expected)
})

test('a wall without tiers shows places only, which stand for its last one', () => {
  // Nine friends fill the nine places, which turns the state from locked to claimed; `open` stays
  // 9.
  const strips = [0, 9].map((came) => invitationStrip({ style: 2, number: 10 }, tiers, friends(came)))
  expect(
    strips.map(({ friends: shown, open, next }) => [shown.length, open, next && isPlace(next), next && isOpen(next)]),
  ).toEqual([
    [0, 9, true, false],
    [0, 9, true, true],
  ])
})

test('long amounts are cut to fit', () => {
  const { first, friend, tier, claimed } = shortAmount
  // '1500' is over the limit of 1000 but has just four characters, so it stays whole.
  expect([first('12345.67'), first('1500'), first(undefined)]).toEqual(['1234...', '1500', ''])
  expect([friend('1234.50'), friend('999')]).toEqual(['123...', '999'])
  expect([tier('12345.67'), tier('9999.99')]).toEqual(['1234...', '9999.99'])
  expect([claimed('12345.67'), claimed('8.88')]).toEqual(['12345...', '8.88'])
})
