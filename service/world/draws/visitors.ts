import type { Account, createAccounts } from '../people/accounts'
import type { createBank } from '../money/bank'
import type { Box } from './boxes'
import type { Orders } from './orders'
import { hasPlaces } from './series'

const names = [
  '今天也要欧气满满',
  '阿柚',
  '盒子里的猫',
  '非酋本酋',
  '星期八的鱼',
  '小熊软糖',
  '隔壁老王不抽盒',
  '晚风与桃',
  '一发入魂陈师傅',
  '芋圆啵啵',
  'Momo',
  '南城旧梦',
  '攒钱买大娃',
  '橘子汽水',
  '夜班司机阿强',
  '云边有个小卖部',
  '抽到SP就戒',
  '豆豆的收藏柜',
  '拆盒十级选手',
  '不困',
  'Kiki酱',
  '深海里的星星',
  '拾光者',
  '胖虎今天瘦了吗',
]

/** The other people of the shop. They have a wallet of their own and draw by the same rules. */
export const createVisitors = (accounts: ReturnType<typeof createAccounts>): Account[] =>
  names.map((nickname, index) => accounts.register({ nickname, mobile: `1990000${1000 + index}`, level: 1 + ((index * 7) % 30) }))

/** Free places chosen at random, where a play has places. */
export function choosePlaces({ series, places }: Box, count: number, random: () => number): number[] {
  if (!hasPlaces(series)) return []
  const free = places.flatMap((tier, index) => (tier ? [] : [index + 1]))
  return Array.from({ length: count }, () => free.splice(Math.floor(random() * free.length), 1)[0])
}

interface Till {
  orders: Orders
  bank: ReturnType<typeof createBank>
}

/** Buys draws with money from outside. */
export function buy({ orders, bank }: Till, person: Account, box: Box, count: number, random: () => number): void {
  const choice = { kind: 'draw', series: box.series, count, times: 1, coupon: 0, usePoints: false } as const
  const order = orders.create(person, choice, { box, places: choosePlaces(box, count, random) })
  bank.pay(orders.pay(order, 'outside'))
}
