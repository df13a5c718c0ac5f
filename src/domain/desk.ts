import { localDate, twoDigits } from './dates'
import { isTier } from './tier'

/** The play types by the names that the merchant knows them by. */
const playNames: Record<string, string> = {
  '0': '全部',
  '-1': '小套',
  '1': '一番赏',
  '2': '双随机',
  '3': '自组赏',
  '4': '积分赏',
  '5': '单随机',
  '6': '三随机',
  '7': '非酋赏',
  '8': '随机包套',
  '9': '随机非酋',
  '10': '无限池',
  '11': '扭蛋机',
  '12': '洞洞乐',
}

/** Play types to choose from, in a page's own order. */
export const playOptions = (...ids: string[]) => ids.map((value) => ({ value, label: playNames[value] }))

/** Of boxes there are whole numbers, written plainly. */
export const isBoxCount = (typed: unknown): boolean => /^[1-9]\d*$/.test(String(typed))

/** "2026-3-5", as the desk's pickers begin. */
export const plainDate = (time: number): string => localDate(time).replace(/-0/g, '-')

/** "08:05". */
export function clock(time: number): string {
  const date = new Date(time)
  return `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`
}

const freeKinds = ['Last', 'First', 'LastLast', 'FLast', 'LLast', 'Happy', 'Max', 'Safety']

/** Tiers that are given away: nobody draws them. */
export const isFreeKind = (kinds: unknown): boolean => isTier(kinds, ...freeKinds)
