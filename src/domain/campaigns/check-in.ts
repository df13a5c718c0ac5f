import { DAY, localDate, momentOf, monthStart, readDate, twoDigits, type Month } from '../dates'
import { is, type Flag } from '../flags'
import { checkInRewards, rewardNames, type RewardKind } from './reward'

/** One cell of a month's calendar; a cell without a date only fills its row. */
export interface CheckInDay {
  date: number | ''
  /** Signed or made up. */
  check: boolean
  /** In the time of the campaign. */
  onfill: boolean
}

export interface CheckInReward {
  /** The number of its kind. */
  type: Flag
  count: number | string
  goodName?: string
  coupon_name?: string
}

/** What so many days bring: all of it, or one reward to be chosen. */
export interface CheckInStep {
  day: number | string
  choose_type: Flag
  number: CheckInReward[]
  /** Claimed. */
  check: Flag | boolean
}

export interface CheckInConfig {
  sign_type: Flag
  start_time: string
  end_time: string
  continue: CheckInStep[]
  total: CheckInStep[]
}

export interface CheckInUser {
  /** Empty until today is signed. */
  today_check_in: Flag
  continue_day: number | string
  total_day: number | string
}

/** Cards that make up for a missed day. */
export interface MakeUpCards {
  title: string
  add_card_num: number | string
  /** How many there are to be claimed. */
  add_sign_card_num: number | string
  /** 1 claimed, 2 not reached. */
  is_done: Flag
}

/** By a tap, or by doing the tasks of the day. */
export const signTypes = { tap: 1, tasks: 2 } as const

export function monthAt(time: number): Month {
  const { year, month } = momentOf(time)
  return { year, month }
}
export const shifted = (of: Month, months: number): Month => monthAt(monthStart(of, months))

const WEEK = 7

/** The cells of a month, from Sunday to Saturday. */
export function gridOf(month: Month): CheckInDay[] {
  const first = momentOf(monthStart(month)).weekday
  const days = (monthStart(month, 1) - monthStart(month)) / DAY
  const cells = Math.ceil((first + days) / WEEK) * WEEK
  return Array.from({ length: cells }, (_, place) => {
    const date = place - first + 1
    return { date: date > 0 && date <= days ? date : '', check: false, onfill: false }
  })
}

/** The number of the last day of a month that isn't in the future. */
export function lastDayIn({ year, month }: Month, today: number): number {
  const now = momentOf(today)
  const months = (year - now.year) * 12 + month - now.month
  if (months) return months < 0 ? 32 : 0
  return now.day
}

export const dateOf = ({ year, month }: Month, day: number): string => `${year}-${twoDigits(month)}-${twoDigits(day)}`

/** Whole days count, the first and the last one too. */
export const isCampaignDay = (date: string, { start_time, end_time }: Pick<CheckInConfig, 'start_time' | 'end_time'>): boolean =>
  date >= localDate(readDate(start_time)) && date <= localDate(readDate(end_time))

export const isChoice = ({ choose_type }: CheckInStep): boolean => is(choose_type)

export type StepState = 'claimed' | 'claimable' | 'open'

export function stepState({ check, day }: CheckInStep, reached: number | string): StepState {
  if (check && String(check) !== '0') return 'claimed'
  return Number(reached) >= Number(day) ? 'claimable' : 'open'
}

const kindOf = ({ type }: CheckInReward): RewardKind => checkInRewards[Number(type)] ?? 'coupon'

export const rewardPicture = (reward: CheckInReward): string => `reward/${kindOf(reward)}.png`

/** What a reward is called where it is claimed. */
export const shortName = (reward: CheckInReward): string => rewardNames[kindOf(reward)]

/** The same in full: goods and coupons by their own names. */
export function fullName(reward: CheckInReward): string {
  const kind = kindOf(reward)
  if (kind === 'goods') return reward.goodName ?? ''
  if (kind === 'coupon') return reward.coupon_name ?? ''
  return kind === 'conversion' ? '岚豆转换次数' : rewardNames[kind]
}

export interface SignResult {
  /** 1: it isn't known yet. */
  retry?: Flag
  type: string
  number: number | string
  status: Flag
  day: number | string
}
