import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

test('a real loss is made up for in part, and only once', async () => {
  const { world, time, ask } = openShop()
  const person = world.accounts.register({ nickname: '非酋', mobile: '13900000009' })
  const wait = (ms: number) => void (time.now += ms)
  const last = async () => (await ask('user.list', { status: -1, date: '2026-10' }, { as: person })).data.list[0]
  const apply = async () => {
    const { code } = await ask('user.apply', {}, { as: person })
    wait(5 * MINUTE)
    return code
  }
  /** Draws that cost much and bring the cheapest prizes. */
  const lose = () => {
    const series = world.lottery.boxes.seriesOf(1)
    const prize = series.prizes.find(({ tier }) => tier === 'D')!
    const draw = { id: 1, at: time.now, person, series, box: 1, round: 0, number: 1, count: 10, times: 1, paid: 90_000, bonus: 0 }
    world.journal.note(person, 'draw', { ...draw, won: [{ prize, num: 10, reason: 'drawn' }], worth: prize.value * 10 })
    return (draw.paid - prize.value * 10) / 10
  }

  await apply()
  expect(await last()).toMatchObject({ status: 3, content: '本月抽赏没有亏损', type: '' })
  const share = lose()
  await apply()
  expect(await last()).toMatchObject({ status: 2, type: 2, number: (share / 100).toFixed(2) })
  expect(person.purse.beans).toBe(share)
  await apply()
  expect(await last()).toMatchObject({ status: 3 })
  expect([await apply(), person.purse.beans]).toEqual([1, share])
  expect((await ask('user.user_log', {}, { as: person })).date).toEqual({ setting_count: 3, apply_count: 3 })
  wait(31 * DAY)
  expect((await ask('user.user_log', {}, { as: person })).date.apply_count).toBe(0)
})
