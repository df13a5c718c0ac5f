import type { Api } from '@/core/asking/api'
import { prepared, type PreparedRequest } from '@/core/asking/prepared'

export const periods = { today: 1, yesterday: 2, whole: 3 } as const
export type Period = (typeof periods)[keyof typeof periods]

/** What the link says that opened the page. */
export interface BoardQuery {
  /** "1": who pushed most. */
  tt?: string
  AccumulatedPlay?: string
  play_time?: string
  play_type?: string
  play_goods_type?: string
  AccumulatedLosses?: string
  losses_time?: string
  Losses_play_type?: string
  commodity_time?: string
  goods_id?: string
  showFlag?: string
  name?: string
  fileUpdate?: string
  awardFlag?: string
  switchType?: string
}

export interface RankingEntry {
  /** 0 for the person's own line: not on the board. */
  ranking: number | string
  avatar: string
  nickname: string
  total_num: number | string
  awards: { title?: string; num?: number | string; pic?: string }[]
}

export interface Ranking {
  list: RankingEntry[]
  my: Partial<RankingEntry>
  topThree: RankingEntry[]
}

const isOn = (flag?: string) => Number(flag) === 1

const dates = (range = '') => {
  const [date_start = '', date_end = ''] = range.split(',')
  return { date_start, date_end }
}

type Board = 'pushes' | 'plays' | 'losses' | 'goods'

/** The board that a link asks for, if it names one. */
function boardOf({ tt, AccumulatedPlay, play_time, AccumulatedLosses, losses_time, commodity_time }: BoardQuery) {
  if (isOn(tt)) return 'pushes'
  if (isOn(AccumulatedPlay) && play_time) return 'plays'
  if (isOn(AccumulatedLosses) && losses_time) return 'losses'
  return commodity_time ? 'goods' : undefined
}

/** What to ask for the board of a link; nothing when it names none. */
export function questionOf(query: BoardQuery, status: Period, { blind_box }: Api): PreparedRequest<Ranking> | undefined {
  const whole = (range = '') => dates(status === periods.whole ? range : '')
  const { play_type, play_goods_type, play_time, Losses_play_type, losses_time, goods_id, showFlag, commodity_time } = query
  const questions: Record<Board, PreparedRequest<Ranking>> = {
    pushes: prepared({ url: blind_box.tt_ranking, data: { status } }),
    plays: prepared({ url: blind_box.play_ranking, data: { status, ...whole(play_time), play_type, play_goods_type } }),
    losses: prepared({ url: blind_box.loss_ranking, data: { status, ...whole(losses_time), Losses_play_type } }),
    goods: prepared({ url: blind_box.ranking, data: { status, type: goods_id, ...dates(commodity_time), showFlag } }),
  }
  const board = boardOf(query)
  return board && questions[board]
}

/** How the figure of a line reads; the lines of the loss board have none. */
export function figure(query: BoardQuery, { total_num }: Partial<RankingEntry>): string {
  const board = boardOf(query)
  if (board === 'losses') return ''
  return board === 'pushes' ? `推了${total_num || 0}发` : String(total_num || 0)
}

const awardPeriods = { daily: 1, whole: 2 } as const

/** Whether the prizes of the places are shown in a period. */
export function showsAwards({ awardFlag }: BoardQuery, period: Period): boolean {
  const wanted = period === periods.whole ? awardPeriods.whole : awardPeriods.daily
  return awardFlag ? Number(awardFlag) === wanted : period !== periods.whole
}

export function periodsOf({ switchType, tt }: BoardQuery): { period: Period; name: string }[] {
  const many = Number(switchType || 3)
  return [
    { period: periods.today, name: '今日' },
    ...(many === 2 || many === 3 ? [{ period: periods.yesterday, name: '昨日' }] : []),
    ...(many === 3 && !isOn(tt) ? [{ period: periods.whole, name: '总排行' }] : []),
  ]
}
