/*
 * Checks the totals of a player's log for one fixed log and a board row that varies from case to
 * case.
 */
import { expect, test } from 'vitest'
import type { BoardEntry } from '@/domain/desk'
import { figuresOf, type PlayerLog } from './player'

const log = {
  user_info: { integral: 5, balance: '0.3' },
  integral_data: { balance_in: '1', balance_out: '2' },
  balance_data: {
    pay_money: '10.1',
    back_add_money: '0.2',
    back_normal_money: '5',
    back_sub_money: '1',
    finace_money: '2',
    yfs_total: '3',
    bag_money: '4',
  },
} as unknown as PlayerLog
const row = { zy_total_price: '7', costPrice: '20', jf_profit: '0.05' } as unknown as BoardEntry

// A compensation of 4 raises the second and the last total by 4. Classic draws of 30 raise the
// first from 11.00 to 41.00 and lower the last from 13.05 to -16.95.
test.each([
  ['without a compensation', {}, ['11.00', '36.10', '0', '13.05']],
  ['with one', { admin_add_balance: '4' }, ['11.00', '40.10', '0', '17.05']],
  ['with draws of the classic play', { yfs_total_price: '30' }, ['41.00', '36.10', '0', '-16.95']],
])('totals %s', (_, more, expected) => {
  const figures = figuresOf(log, { ...row, ...more })
  expect(figures.sums.map(({ total }) => total)).toEqual(expected)
  // The same in each case: neither addition touches it.
  expect(figures.yingkuiresult).toBe('5')
})
