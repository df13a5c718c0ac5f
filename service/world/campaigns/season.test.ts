/*
 * Sends one customer through 36 visits, ten days apart, moving the clock before the requests of
 * each visit, and counts across them how often a reward could be had, so that campaigns must renew
 * themselves.
 */
import { expect, test } from 'vitest'
import { DAY } from '../../../src/domain/dates'
import { openShop } from '../../test-shop'

test('whoever comes back after weeks finds every campaign running, and has its rewards once in each season', async () => {
  const { ask, world, time, other } = openShop()
  const claims = { steps: 0, packets: 0, draws: 0 }
  const open = world.memberCards.kinds.filter(({ draw }) => draw)
  const inviter = { invite_user_id: other.id }
  for (let visit = 0; visit < 36; visit++) {
    time.now += 10 * DAY
    expect((await ask('check_in.sign_in', { status: 1, id: 1 })).code, `check-in, visit ${visit}`).toBe(0)
    const { start_time, end_time } = (await ask('check_in.index')).data.config
    expect([Date.parse(start_time) < time.now, Date.parse(end_time) > time.now - DAY]).toEqual([true, true])
    // Tried on each visit: a refusal has a code other than 0, so only claims that succeed are
    // counted.
    if (!(await ask('check_in.sign_in', { status: 3, day: 10, id: 1 })).code) claims.steps++
    if (!(await ask('fission.activity', { is_open: 1, ...inviter })).code) claims.packets++
    const campaigns: { Conduct: number }[] = (await ask('invite_new.invite_List', { page: 1 })).data
    expect(campaigns.filter(({ Conduct }) => Conduct === 2).length).toBeGreaterThan(1)
    expect((await ask('task.get_nurture', { id: 1 })).data.content).not.toBe('')
    if (open.some(({ draw }) => !draw!.won)) claims.draws++
  }
  expect(claims.steps).toBe(3)
  // 36 visits of ten days make 360 days, and 360 / 65 is about 5.5, rounded up to 6.
  expect(claims.packets).toBe(Math.ceil(360 / 65))
  expect(claims.draws).toBeGreaterThan(5)
})
