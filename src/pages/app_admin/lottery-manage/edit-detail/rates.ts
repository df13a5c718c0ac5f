import { isFreeKind } from '@/domain/desk'
import type { Column } from './EditKinds.vue'

/** A prize of a pool or a box. Every field goes back when it is saved, known or not. */
export interface LotteryManagePrize {
  kinds: string
  goods_id: number | string
  total: number | string
  sales: number | string
  real_probability: string
  probability: string
  active: number | string
  is_big: number | string
  is_intervene: number | string
  pk: number | string
  [field: string]: unknown
}

/** What of a prize can be seen and changed. */
export const kindsTab: Column[] = [
  { key: 'kinds', name: '商品名称', type: 'picker' },
  { key: 'goods_id', name: '商品ID', type: 'modal' },
  { key: 'total', name: '总库存', type: 'input' },
  { key: 'sales', name: '已售', type: 'input' },
  { key: 'real_probability', name: '真实概率', type: 'input', color: '#FF0000' },
  { key: 'probability', name: '审核概率', type: 'input', color: '#27AF00' },
  { key: 'active', name: '是否生效', type: 'switch' },
  { key: 'is_big', name: '是否大赏', type: 'switch' },
  { key: 'is_intervene', name: '盈亏干预', type: 'switch' },
  { key: 'pk', name: '输赢标识', type: 'picker' },
]

export const GIVEN = '赠送'

const whole = (total: unknown) => Math.trunc(Number(total)) || 0

/** Works out the share of each prize. Once a total has changed, the rates set by hand follow, but not in a box. */
export function handleRealRate(rows: LotteryManagePrize[], changed: { key?: string; inBox?: boolean } = {}): void {
  const free = rows.map(({ kinds }) => isFreeKind(kinds))
  const sum = rows.reduce((total, row, index) => total + (free[index] ? 0 : whole(row.total)), 0)
  rows.forEach((row, index) => {
    if (free[index]) return void Object.assign(row, { real_probability: GIVEN, probability: GIVEN })
    row.real_probability = (Math.round(sum && (whole(row.total) / sum) * 100_000) / 1000).toFixed(3)
  })
  if (changed.key === 'total' && !changed.inBox) followTotals(rows.filter((_, index) => !free[index]))
}

/** Together they have to be 100: the largest takes up what rounding leaves, the last one of several. */
function followTotals(rows: LotteryManagePrize[]): void {
  for (const row of rows) row.probability = row.real_probability
  const rest = 100 - Number(totalOf(rows, 'real_probability'))
  const largest = rows.reduce((one, row) => (whole(row.total) >= whole(one.total) ? row : one), rows[0])
  if (largest && whole(largest.total)) largest.probability = (Number(largest.real_probability) + rest).toFixed(3)
}

export function changeRow(rows: LotteryManagePrize[], index: number, key: string, value: string, inBox: boolean): void {
  rows[index][key] = value
  // Only one of them can be in effect.
  if (key === 'active') for (const row of rows) if (row !== rows[index]) row.active = 0
  if (key === 'kinds' || key === 'total') handleRealRate(rows, { key, inBox })
}

export function removeRow(rows: LotteryManagePrize[], index: number): void {
  rows.splice(index, 1)
  handleRealRate(rows)
}

/** All rates of a kind together, as "100.000". */
export function totalOf(rows: readonly LotteryManagePrize[], key: 'probability' | 'real_probability'): string {
  return rows.reduce((sum, row) => sum + (Number(row[key]) || 0), 0).toFixed(3)
}

export const NOT_WHOLE = '审核概率总和不为100，请调整审核概率'
/** Whether the rates set by hand can be saved. */
export const isWhole = (rows: readonly LotteryManagePrize[]): boolean => Number(totalOf(rows, 'probability')) === 100
