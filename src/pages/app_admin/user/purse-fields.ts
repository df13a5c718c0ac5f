/*
 * Defines the form with which a merchant adds to or takes from somebody's purse, and the check of
 * its amount. The chosen account decides which amounts are valid, so changing it empties the
 * number.
 */
import type { DeskRecord, Field } from '@/composables/desk/fields'

export const POINTS = 'integral'
const decimals: Record<string, RegExp> = { [POINTS]: /^[1-9]\d*$/, balance: /^\d+(\.\d{1,2})?$/ }

export const purseFields: Field[] = [
  {
    kind: 'choice',
    key: 'purse',
    title: '账户',
    options: [
      { value: POINTS, label: '积分' },
      { value: 'balance', label: '岚豆' },
    ],
    // As many points are worth a hundredth.
    take: (purse, record) => purse !== record.purse && Object.assign(record, { purse, num: '' }),
  },
  {
    kind: 'choice',
    key: 'type',
    title: '操作',
    options: [
      { value: 'add', label: '充值' },
      { value: 'sub', label: '扣除' },
    ],
  },
  { kind: 'number', key: 'num', title: '数量', decimal: true, most: 9, placeholder: '请输入数量' },
]

/**
 * The pattern for the balance also lets "0.00" through, which the comparison then stops. "1.5" is
 * an amount of balance but not of points.
 */
export const isAmount = ({ purse, num }: DeskRecord) => decimals[purse].test(num) && Number(num) > 0
