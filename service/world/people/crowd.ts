import type { Account, createAccounts } from './accounts'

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
export const createCrowd = (accounts: ReturnType<typeof createAccounts>): Account[] =>
  names.map((nickname, index) => accounts.register({ nickname, mobile: `1990000${1000 + index}`, level: 1 + ((index * 7) % 30) }))
