/*
 * Covers how the rewards for friends are read and summed, which state a campaign is in, and how
 * its times are written.
 */
import { expect, test } from 'vitest'
import { formatTime, readReward, stateOf, summaryOf } from './invitation'

const friend = (recommend_eward_type: number, recommend_reward: unknown) => ({
  nickname: 'A',
  created_at: '',
  invite_name: '',
  status: '2',
  recommend_eward_type,
  recommend_reward,
})

test('whole coupons and points count, and what can not be read counts as none', () => {
  const coupons = '[{"value":5,"num":"2.5"},{"value":10,"num":1}]'
  // Coupons: "2.5" counts as 2, plus 1 makes 3. Points: 30.7 counts as 30. The broken text and the
  // null add nothing, yet their friends still count among the 4.
  const summary = summaryOf([friend(0, coupons), friend(1, '30.7'), friend(0, '{broken'), friend(1, null)])
  expect(summary).toMatchObject({ people_num: 4, coupon_num: 3, point_count: 30 })
  expect(summary.data.map(({ couponAll }) => couponAll)).toEqual([3, 0, 0, 0])
  expect([readReward(1, 0), readReward(0, '[]'), readReward(0, null)]).toEqual([undefined, undefined, undefined])
})

// The second case has a running `Conduct` but is closed, and closed wins.
test.each([
  [{ Conduct: 0, status: 0 }, 'ended'],
  [{ Conduct: 2, status: '1' }, 'ended'],
  [{ Conduct: '1', status: 0 }, 'waiting'],
  [{ Conduct: 2, status: 0 }, 'running'],
])('an activity with %j is %s', (activity, state) => {
  expect(stateOf(activity)).toBe(state)
})

test('times are short', () => {
  expect([formatTime('2026-03-05 08:09:10'), formatTime('2026-12-31 23:59:59', false)]).toEqual([
    '2026年3月5日 08:09',
    '12月31日 23:59',
  ])
})
