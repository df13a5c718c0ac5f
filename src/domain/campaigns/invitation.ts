/*
 * Turns the raw records of an invitation campaign into what can be shown. Rewards arrive as JSON
 * text or as plain values, and `readReward` brings them into one of two forms or undefined;
 * `summaryOf` runs it over the records and adds up coupons and points. The campaign's state and
 * its times are worked out apart from that, and nothing is remembered between calls.
 */
import { readJson } from '../../kit/query'
import { localTime, momentOf, readDate } from '../dates'
import { is, type Flag } from '../flags'

/** A campaign for bringing somebody new. */
export interface InviteActivity {
  id: number | string
  name: string
  start_time: string
  end_time: string
  /** 0 ended, 1 not started. */
  Conduct: Flag
  /** 1 closed. */
  status: Flag
  /** 0 rewards a friend's login, any other value an order. */
  receive_type: Flag
}

/** How a campaign looks. */
export interface InviteTheme {
  invite_bg_color: string
  invite_bg_color2: string
  invite_main_bg_color: string
  invite_text_color: string
  invite_card_color: string
  /** Of borders and decorations. */
  invite_vice_bg_color: string
  invite_bg_pic: string
  invite_coupon_pic: string
  invite_integral_pic: string
}

export interface CouponReward {
  /** In yuan. */
  value: number | string
  num: number | string
}

/** Coupons, points, or nothing that could be read. */
export type InvitationReward = { coupons: CouponReward[] } | { points: number } | undefined

const COUPONS = 0

/**
 * `type` decides how `reward` is read: 0 expects a list of coupons, other values a single number.
 * Zero, negative or unreadable amounts end as undefined, so callers needn't tell them apart.
 */
export function readReward(type: Flag | undefined, reward: unknown): InvitationReward {
  const value = typeof reward === 'string' ? readJson(reward) : reward
  if (!is(type, COUPONS)) return Number(value) > 0 ? { points: Number(value) } : undefined
  // `coupon?.num` lets null entries in the list drop out instead of throwing.
  const coupons = Array.isArray(value) ? value.filter((coupon) => Number(coupon?.num) > 0) : []
  return coupons.length ? { coupons } : undefined
}

/** A friend who came. */
export interface InviteRecord {
  nickname: string
  created_at: string
  invite_name: string
  /** "1": hasn't ordered yet. */
  status: Flag
  recommend_eward_type: Flag
  recommend_reward: unknown
  /** Coupons that came for this friend. */
  couponAll?: number
}

export interface RebateRecord {
  nickname: string
  created_at: string
  pay_count: number | string
  reward: number | string
}

export interface InviteSummary {
  people_num: number
  coupon_num: number
  point_count: number
  data: InviteRecord[]
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

/** What all friends together have brought. */
export function summaryOf(records: readonly InviteRecord[]): InviteSummary {
  // One entry per record, undefined ones included: `couponAll` is matched to its record by place
  // below, so nothing may be filtered out here.
  const rewards = records.map(({ recommend_eward_type, recommend_reward }) => readReward(recommend_eward_type, recommend_reward))
  // Cut one by one before adding: two entries of "2.5" make 4, not 5.
  const coupons = rewards.map((reward) =>
    reward && 'coupons' in reward ? sum(reward.coupons.map(({ num }) => Math.trunc(Number(num)))) : 0,
  )
  return {
    people_num: records.length,
    coupon_num: sum(coupons),
    point_count: sum(rewards.map((reward) => (reward && 'points' in reward ? Math.trunc(reward.points) : 0))),
    data: records.map((record, place) => ({ ...record, couponAll: coupons[place] })),
  }
}

export type ActivityState = 'ended' | 'waiting' | 'running'

export function stateOf({ Conduct, status }: Pick<InviteActivity, 'Conduct' | 'status'>): ActivityState {
  // Comes first, so that a closed campaign is ended even when `Conduct` says it hasn't started.
  if (is(Conduct, 0) || is(status)) return 'ended'
  return is(Conduct) ? 'waiting' : 'running'
}

/** "2026年10月1日 08:00", or without its year. */
export function formatTime(text: string, withYear = true): string {
  const time = readDate(text)
  // A time that can't be read is shown as it came.
  if (!time) return text
  const { year, month, day } = momentOf(time)
  const inYear = `${month}月${day}日 ${localTime(time)}`
  return withYear ? `${year}年${inYear}` : inYear
}
