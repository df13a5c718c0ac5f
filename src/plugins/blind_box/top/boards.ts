import type { Api } from '@/core/api'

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
  avatar?: string
  nickname?: string
  total_num?: number | string
  awards?: { title?: string; num?: number | string; pic?: string }[]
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

/** The board that a link asks for, and what to ask it; nothing when it names none. */
export function boardOf(query: BoardQuery, status: Period, { blind_box }: Api): { url: string; data: object } | undefined {
  const whole = (range: string) => dates(status === periods.whole ? range : '')
  if (isOn(query.tt)) return { url: blind_box.tt_ranking, data: { status } }
  if (isOn(query.AccumulatedPlay) && query.play_time) {
    const { play_type, play_goods_type, play_time } = query
    return { url: blind_box.play_ranking, data: { status, ...whole(play_time), play_type, play_goods_type } }
  }
  if (isOn(query.AccumulatedLosses) && query.losses_time) {
    const { Losses_play_type, losses_time } = query
    return { url: blind_box.loss_ranking, data: { status, ...whole(losses_time), Losses_play_type } }
  }
  if (query.commodity_time) {
    const { goods_id: type, showFlag, commodity_time } = query
    return { url: blind_box.ranking, data: { status, type, ...dates(commodity_time), showFlag } }
  }
  return undefined
}

/** How the figures of a board read. */
export function figure(query: BoardQuery, { total_num }: Partial<RankingEntry>): string {
  const amount = total_num || 0
  if (isOn(query.tt)) return `推了${amount}发`
  // Nobody's losses are told to others.
  return isOn(query.AccumulatedLosses) ? '' : String(amount)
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
