import { dayStart, localDate } from './dates'
import { isTier } from './draws/tier'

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

/** A page of the shop that a picture of the desk's can lead to. */
export interface PickLink {
  name: string
  value: string
  open_type: string
  params: { key: string; value: string; desc: string; is_required: boolean | number; number: string }[] | undefined
}

/** What the boards of the desk tell of somebody; each has some of it. Amounts in yuan. */
export interface BoardFigures {
  /** Draws, or pieces of a tier. */
  total_num?: number
  /** On the throne, in words, and what that brought. */
  time?: string
  award_amount?: number
  num?: number
  total_price?: string
  /** Of the classic play, and of all others. */
  yfs_total_price?: string
  zy_total_price?: string
  costPrice?: string
  profitLossAmount?: string
  profitLossRate?: string
  /** Points that the shop gave, those that are left, and what they are worth. */
  backend_integral?: number | string
  integralAdd?: number
  jf_profit?: string
  admin_add_balance?: string
  jf_profit_loss_all?: string
  jf_profit_loss_rate?: string
}

/** Somebody on a board. */
export interface BoardEntry extends BoardFigures {
  user_id: number
  tt_user_id: number
  nickname: string
  avatar: string
}

/** What the merchant is asked before all boxes of a series are thrown away. */
export const INITIALIZES = '下一步将初始化箱子列表，如果不是首次操作，该步骤会初始化所有箱子, 是否继续?'

/** Of boxes there are whole numbers, written plainly. */
export const isBoxCount = (typed: unknown): boolean => /^[1-9]\d*$/.test(String(typed))

/** "2026-3-5", as the desk's pickers begin. */
export const plainDate = (time: number): string => localDate(time).replace(/-0/g, '-')

/** Tiers that are given away: nobody draws them. */
export const freeKinds = ['First', 'Flast', 'Last', 'LastLast', 'LLast', 'Happy', 'Max', 'Safety'] as const
export const isFreeKind = (kinds: unknown): boolean => isTier(kinds, ...freeKinds)

/** From when to when the desk's figures count: a choice, or days picked by hand. */
export interface FigurePeriod {
  date_start: string
  date_end: string
  timeStatus: 'today' | 'yesterday' | 'one_week' | 'all' | ''
}

export function deskPeriod(timeStatus: Exclude<FigurePeriod['timeStatus'], ''>, now: number): FigurePeriod {
  const [today, yesterday, week] = [0, 1, 6].map((days) => localDate(dayStart(now, -days)))
  const bounds = { today: [today, today], yesterday: [yesterday, yesterday], one_week: [week, today], all: ['', ''] }
  const [date_start, date_end] = bounds[timeStatus]
  return { date_start, date_end, timeStatus }
}

/** A category of goods, with those below it. */
export interface CategoryNode {
  value: number | string
  label: string
  children?: CategoryNode[]
}
