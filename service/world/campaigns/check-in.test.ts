/*
 * Plays check-ins through the app's requests, from signing a day to cards, rewards for many days
 * and tasks. A newcomer without any history serves where exact counts matter, and the people whom
 * the shop already knows serve where a long past or the tasks campaign is needed. Days pass only
 * by setting `time.now`.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../../../src/domain/dates'
import { openShop } from '../../test-shop'

/**
 * Hour 24 is the midnight that ends the day, so `at(24, 1) - 1` is the last millisecond of October
 * 1.
 */
const at = (hour: number, day: number) => timeOf(2026, 10, day, hour)

/** Somebody who has never checked in, and what they ask for. */
function newcomer() {
  const shop = openShop()
  const as = shop.world.accounts.all[3]
  // `options` comes after `as`, so a test can still ask as somebody else.
  const ask: typeof shop.ask = (name, data, options) => shop.ask(name, data, { as, ...options })
  // Signing takes two requests: the first gives a ticket, the second trades it for the result. A
  // refusal ends it early and gives its message instead.
  const claim = async (status: number, day = 1, choose_number: number | '' = '') => {
    const ticket = await ask('check_in.sign_in', { status, day, choose_number, singly: '', id: 1 })
    return ticket.code ? ticket.msg : (await ask('check_in.sign_in_result', ticket.data)).data
  }
  const user = async () => (await ask('check_in.index', { id: 1 })).data.check_in_user
  return { ...shop, as, ask, claim, user }
}

test('a day is signed once, on either side of midnight, and brings more every day', async () => {
  const { as, claim, user, time } = newcomer()
  const before = as.purse.points
  time.now = at(24, 1) - 1
  expect([await claim(1), await claim(1)]).toEqual([expect.objectContaining({ number: 10, day: 1 }), '今日已签到'])
  time.now = at(24, 1)
  // Today isn't signed yet, so the streak is counted back from yesterday and still stands at 1.
  expect(await user()).toEqual({ today_check_in: '', continue_day: 1, total_day: 1 })
  expect(await claim(1)).toMatchObject({ type: 'integral', number: 20, day: 2 })
  expect(as.purse.points).toBe(before + 30)
  // October 3 was missed, so the streak falls to 0 and the next day brings 10 again, while the
  // total keeps both days.
  time.now = at(12, 4)
  expect(await user()).toEqual({ today_check_in: '', continue_day: 0, total_day: 2 })
  expect(await claim(1)).toMatchObject({ number: 10, day: 1 })
})

test('a card makes up for a missed day, and closes the gap', async () => {
  const { as, ask, claim, user, time, world } = newcomer()
  await claim(1)
  time.now = at(12, 3)
  await claim(1)
  const makeUp = async (date: string) => (await ask('check_in.supple_sign', { date })).msg
  expect(await makeUp('2026-10-02')).toContain('暂无补签卡')
  expect((await ask('check_in.get_supple_sign')).msg).toContain('抽赏')
  // One draw on the same day is enough for a card, and the day gives just one card.
  world.lottery.draws.draw({ person: as, box: world.lottery.boxes.boxOf(3, 1), count: 1, paid: 0 })
  const gets = [await ask('check_in.get_supple_sign'), await ask('check_in.get_supple_sign')]
  expect(gets.map(({ code }) => code)).toEqual([0, 1])
  // In turn: already signed, signed today, still to come, not written with two digits, before the
  // season. Each is refused before a card is taken, so the only card is left for October 2.
  for (const date of ['2026-10-01', '2026-10-03', '2026-10-04', '2026-2-2', '2020-01-01'])
    expect(await makeUp(date)).not.toBe('补签成功')
  expect(await makeUp('2026-10-02')).toBe('补签成功')
  // A day made up counts like a signed one, so October 1 to 3 are a streak of 3. The calendar
  // below still lists the two sorts apart.
  expect(await user()).toEqual({ today_check_in: 1, continue_day: 3, total_day: 3 })
  const { data } = await ask('check_in.sign_in_day', { month: 10, year: 2026 })
  expect([data.check_in_day, data.checkAddDay]).toEqual([[1, 3], [2]])
})

test('what many days bring is had once, by whoever has come so far, in the choice that was made', async () => {
  const { ask, world, me, other } = openShop()
  const claim = async (status: number, day: number, choose_number: number | '' = '', as = me) =>
    (await ask('check_in.sign_in', { status, day, choose_number, id: 1 }, { as })).msg
  const { points } = me.purse
  expect(await claim(2, 7)).toBe('请选择奖励')
  // There are three rewards to choose from, so place 9 is none of them. A refused choice claims
  // nothing, and the next line can still choose.
  expect(await claim(2, 7, 9)).toBe('请选择奖励')
  // The claim is named after the campaign, the kind, the day and the season, not after the choice,
  // so another choice doesn't open it again.
  expect([await claim(2, 7, 0), await claim(2, 7, 1)]).toEqual(['', '您已领取过该奖励'])
  expect(me.purse.points).toBe(points + 100)
  expect(await claim(2, 15)).toContain('天数不足')
  expect(await claim(3, 20, 0)).toBe('')
  expect(await claim(2, 3, '', other)).not.toBe('')

  const ticket = await ask('check_in.sign_in', { status: 1, id: 1 })
  // Outcomes are kept by account, so the secret is of no use to anybody but its owner.
  expect((await ask('check_in.sign_in_result', ticket.data, { as: other })).code).toBe(1)
  expect(world.journal.read('checkIn', { by: me })).toHaveLength((await ask('check_in.index')).data.check_in_user.total_day)
})

test('where tasks count, the day is signed as soon as they are done', async () => {
  const { ask, other: owner, world } = openShop()
  const user = async () => (await ask('check_in.index', {}, { as: owner })).data.check_in_user
  expect((await ask('check_in.sign_in', { status: 1 }, { as: owner })).msg).toContain('签到任务还未完成')
  const box = world.lottery.boxes.boxOf(3, 1)
  // 4999 is one short and the 1 below completes it, so both draws of the day count together. The
  // draw comes after the booking because deeds in the journal set off the look at the tasks.
  world.books.move({ person: owner, kind: 'purchase', title: '抽赏', order: 'A1', experience: 4999 })
  world.lottery.draws.draw({ person: owner, box, count: 1, paid: 4999 })
  expect(await user()).toMatchObject({ today_check_in: '' })
  world.books.move({ person: owner, kind: 'purchase', title: '抽赏', order: 'A2', experience: 1 })
  world.lottery.draws.draw({ person: owner, box, count: 1, paid: 1 })
  // Nobody has asked to sign in since the refusal; the draw itself signed the day.
  expect(await user()).toMatchObject({ today_check_in: 1, continue_day: 1 })
})
