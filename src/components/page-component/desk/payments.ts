import type { ChartPoint } from '@/components/page-component/desk/chart'
import { dayStart, localDate } from '@/domain/dates'

export const payActive = [
  { sign: 'total_pay_price', name: '支付金额' },
  { sign: 'order_num', name: '支付订单数' },
  { sign: 'user_num', name: '支付人数' },
] as const

export const periods = ['今日', '昨日', '7日', '30日']
const hourly = 2

export interface PaymentRow {
  created_at: number | string
  total_pay_price: number | string
  order_num: number | string
  user_num: number | string
}

/** The days that the chart asks for; the servers get the day of the month as it is spoken. */
export function chartDates(now: number): string[] {
  const text = (days: number) => localDate(dayStart(now, -days)).replace(/-0(\d)$/, '-$1')
  return [0, 1, 6, 29].map(text)
}

/** Every fourth label has room. */
const thin = (labels: string[]) => labels.map((label, place) => (place % 4 ? '' : label))

/** What is drawn of the payments of a period, by its place among `periods`. */
export function chartOf(rows: readonly PaymentRow[], period: number, figure: (typeof payActive)[number], dates: string[]) {
  const byHour = period < hourly
  const sign = figure.sign === 'total_pay_price' ? '￥' : ' '
  const points = rows.map((row): ChartPoint => {
    const time = byHour ? `${dates[period]} ${row.created_at}时 ` : row.created_at
    const value = row[figure.sign]
    return { value: Number(value) || 0, tip: `${time} ${figure.name}${sign}${value}  ` }
  })
  const labels = rows.map(({ created_at }) => (byHour ? `${created_at}时` : String(created_at).slice(5)))
  if (byHour) return { points, labels: [...thin(labels), '24'] }
  return { points, labels: period === hourly ? labels : thin(labels) }
}
