/*
 * Checks the opening hours from the owner's form to what a buyer meets. The owner reads the
 * current form, saves a changed one with the same edition, and the clock is then set to the hour
 * in question. The status of the mall and the preview of an order have to agree on whether it is
 * open.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../../../src/domain/dates'
import { openShop } from '../../test-shop'

/**
 * An hour past 24 runs into the next day: 25 on the first is one in the morning on the second.
 */
const at = (day: number, hour: number) => timeOf(2026, 10, day, hour)

test.each([
  ['during its hours', { time_quantum: [['10:00:00', '22:00:00']] }, 12, 1, ''],
  [
    'before them',
    {
      time_quantum: [
        ['14:00:00', '18:00:00'],
        ['20:00:00', '22:00:00'],
      ],
    },
    12,
    2,
    '今日14:00恢复营业',
  ],
  [
    'between them',
    {
      time_quantum: [
        ['14:00:00', '18:00:00'],
        ['20:00:00', '22:00:00'],
      ],
    },
    19,
    2,
    '今日20:00恢复营业',
  ],
  ['after them', { time_quantum: [['10:00:00', '18:00:00']] }, 18, 2, '明日10:00恢复营业'],
  ['past midnight', { time_quantum: [['20:00:00', '02:00:00']] }, 25, 1, ''],
  ['closed by hand', { is_open: '2', type: 1 }, 12, 2, ''],
  [
    'closed until it opens by itself',
    { is_open: '2', type: 1, is_auto_open: '1', auto_open_time: '2026-10-03 09:00:00' },
    13,
    2,
    '2026-10-03 09:00恢复营业',
  ],
  ['open by itself since', { is_open: '2', type: 1, is_auto_open: '1', auto_open_time: '2026-10-01 20:00:00' }, 20, 1, ''],
])('a mall %s', async (_, changes, hour, is_open, auto_open_text) => {
  const { ask, time, other: owner, me } = openShop()
  const { edition } = (await ask('app_admin.open_time_edit', {}, { as: owner, method: 'GET' })).data.detail
  // The changes come after the defaults, so a case can replace `is_open` and `type`, but not the
  // edition.
  const form = JSON.stringify({ is_open: '1', type: 2, ...changes, edition })
  expect(await ask('app_admin.open_time_edit', { form }, { as: owner })).toMatchObject({ code: 0 })
  time.now = at(1, hour)
  expect((await ask('index.status')).data[0]).toMatchObject({ is_open, auto_open_text })

  const list = [{ mch_id: 0, goods_list: [{ id: 5001, goods_attr_id: 5_001_000, num: 1 }] }]
  const { msg } = await ask('mch.order_preview', { form_data: JSON.stringify({ list }) }, { as: me })
  // Checked both ways: a closed mall has to say so in the preview, and an open one must not.
  expect(msg.includes('商家已打烊')).toBe(is_open === 2)
})

test('a mall that has hours has at least one', async () => {
  const { ask, other: owner } = openShop()
  const { edition } = (await ask('app_admin.open_time_edit', {}, { as: owner, method: 'GET' })).data.detail
  const form = JSON.stringify({ is_open: '1', type: 2, time_quantum: [], edition })
  expect((await ask('app_admin.open_time_edit', { form }, { as: owner })).msg).toBe('请添加时间段')
})
