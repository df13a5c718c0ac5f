import { isTier } from './tier'

export interface RecordedPrize {
  kinds: string
  kinds_name: string
  name: string
  num: number
  /** The multiplier of the draw, and its lucky doubling. */
  multipleNum: number
  pray_times: number
  prayTimes: number
  /** The full name of a prize that was doubled. */
  goodName: string
}

/** One draw in the records of a box. */
export interface DrawRecord {
  id: number | string
  avatar: string
  head_frame: string
  nickname: string
  userLevel: number
  level: number
  levelName: string
  memberPicUrl: string
  /** "vexoReboots" marks a place that nobody took. */
  user_flag: string
  created_at: string
  /** The draw's number in its box, and the colour it is written in. */
  sort: number | string
  color: string
  goods_name: string
  goods_alias: string
  lottery_kinds: RecordedPrize[]
  lottery_kinds_buy?: RecordedPrize[]
  is_time: number
  /** How many times a prize came because of the lucky number, and that number. */
  prayTimes: number
  prayNum: number
  round: number
  /** Stands on top of the list for its big prize. */
  isTopPlayer?: boolean
}

const BIG_TIERS = ['First', 'Last', 'LastLast', 'Max', 'Happy', 'FLast', 'STAGE', 'Punch']

const isBigPrize = ({ kinds }: Pick<RecordedPrize, 'kinds'>): boolean => isTier(kinds, ...BIG_TIERS)
export const isBigShang = ({ lottery_kinds }: DrawRecord): boolean => (lottery_kinds ?? []).some(isBigPrize)
export const isEmptyPlace = ({ user_flag }: DrawRecord): boolean => user_flag === 'vexoReboots'

const counted = (text: string, num?: number): string => (num ? `${text}*${num}` : text)

/** "Last赏 典藏公仔*1" for a big prize, "A赏*2 典藏公仔" for others. */
export const prizeLine = (prize: RecordedPrize): string => {
  const { kinds, kinds_name, name, num } = prize
  const words = isBigPrize(prize) ? [kinds_name || kinds, name] : [counted(kinds_name || kinds, num), name]
  const line = words.filter(Boolean).join(' ')
  return isBigPrize(prize) ? counted(line, num) : line
}

/** What a draw brought, each prize by its name; in brief big ones alone are named, and of other tiers it says how many. */
export function prizesLine({ isTopPlayer, goods_name, lottery_kinds }: DrawRecord, brief = false): string {
  if (isTopPlayer) return goods_name ?? ''
  const prizes = new Map<string, number>()
  for (const prize of lottery_kinds ?? []) {
    const title = [prize.kinds_name || prize.kinds, (!brief || isBigPrize(prize)) && prize.name].filter(Boolean).join(' ')
    prizes.set(title, (prizes.get(title) ?? 0) + Number(prize.num ?? 0))
  }
  return [...prizes].map(([title, num]) => counted(title, num)).join(' ')
}

const LONG_NAME = 15

/** "幸运数字7 A赏 典藏公仔翻倍" for a draw that hit the lucky number; empty for others. */
export function luckyLine({ prayTimes, prayNum, lottery_kinds }: DrawRecord): string {
  if (!Number(prayTimes)) return ''
  const doubled = (lottery_kinds ?? []).filter((prize) => Number(prize.prayTimes))
  const names = doubled.map(({ kinds, kinds_name, goodName = '' }) => {
    const name = goodName.length > LONG_NAME ? `${goodName.slice(0, LONG_NAME + 1)}...` : goodName
    return ` ${kinds_name || kinds} ${name}翻倍`
  })
  return `幸运数字${prayNum}${names.join('')}`
}

/** What made a draw count several times: its multiplier, the lucky number. */
export function luckyMarks({ is_time, prayTimes, lottery_kinds }: DrawRecord): string[] {
  const [first] = lottery_kinds ?? []
  const times = Number(prayTimes ?? first?.pray_times)
  return [
    Number(is_time) === 1 && first?.multipleNum ? `倍投x${first.multipleNum}` : '',
    times > 0 ? `幸运翻倍x${times}` : '',
  ].filter(Boolean)
}

/** From this level on the badge has this background. */
const levelColours: [from: number, background: string][] = [
  [29, 'linear-gradient(#3417C6, #E26AD9)'],
  [21, 'linear-gradient(#6481e9, #2d48ce)'],
  [16, 'linear-gradient(#b275cf, #9251d2)'],
  [10, 'linear-gradient(#b45d53, #9c1f0b)'],
  [6, 'linear-gradient(#b59d69, #9d803c)'],
  [1, 'linear-gradient(#a7bfcb, #6f9fb6)'],
]

export const levelColour = ({ userLevel, level }: Pick<DrawRecord, 'userLevel' | 'level'>): string =>
  levelColours.find(([from]) => Number(userLevel ?? level) >= from)?.[1] ?? ''
