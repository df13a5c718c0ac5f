import { readJson } from '../../kit/query'
import { is, type Flag } from '../flags'
import { taskRewards, type RewardKind, type RewardTable } from './reward'

export interface TaskAward {
  /** The number of its kind. */
  type: Flag
  count: number | string
  /** Of a goods. */
  cover_pic?: string
  /** The nine-grid lottery that a draw is for. */
  id?: number | string
}

/** Something to do, and what it brings. */
export interface DailyTask {
  id: number | string
  name: string
  /** What isn't obvious about it. */
  hint: string | undefined
  /** The tasks before it have to be done first. */
  if_lock: Flag | boolean
  /** 2: to check in, which has a button in place of awards. */
  trigger: Flag
  is_sign: Flag | boolean
  is_done: Flag | boolean
  is_receive: Flag | boolean
  process: number | string
  conditions: number | string
  /** A list, or the same as JSON text. */
  award: TaskAward[] | string
  /** How many can have the award; -1 for any number. */
  award_limit: Flag
  award_less: Flag
}

const CHECK_IN = 2
const UNLIMITED = -1

const isOn = (flag?: Flag | boolean) => Boolean(flag) && String(flag) !== '0'

export const isLocked = ({ if_lock }: DailyTask): boolean => isOn(if_lock)
export const isCheckIn = ({ trigger }: DailyTask): boolean => is(trigger, CHECK_IN)
export const isLimited = ({ award_limit }: DailyTask): boolean => !is(award_limit, UNLIMITED)
const isGone = (task: DailyTask) => isLimited(task) && !(Number(task.award_less) > 0)

function awardsOf({ award }: DailyTask): TaskAward[] {
  const awards = typeof award === 'string' ? readJson(award) : award
  return Array.isArray(awards) ? awards : []
}

export type TaskState = 'locked' | 'claimed' | 'done' | 'gone' | 'claimable' | 'open'

export function stateOf(task: DailyTask): TaskState {
  if (isLocked(task)) return 'locked'
  if (!isOn(task.is_done)) return 'open'
  if (!awardsOf(task).length) return 'done'
  if (isOn(task.is_receive)) return 'claimed'
  return isGone(task) ? 'gone' : 'claimable'
}

export const taskWords: Record<TaskState, string> = {
  locked: '未解锁',
  claimed: '已领取',
  done: '已完成',
  gone: '已领光',
  claimable: '未领取',
  open: '未完成',
}

export const hasCheckedIn = (task: DailyTask): boolean => !isLocked(task) && isOn(task.is_sign)

/** What the button of a task to check in says. */
export const checkInWord = (task: DailyTask): string =>
  isLocked(task) ? taskWords.locked : hasCheckedIn(task) ? '已签到' : '去签到'

/** How much of it is done, from 0 to 1. */
export function progressOf({ process, conditions }: DailyTask): number {
  const share = Number(process) / Number(conditions)
  return Number.isFinite(share) ? Math.max(0, Math.min(1, share)) : 0
}

/** What an award is; nothing for a number that the campaign doesn't know. */
export const kindOf = ({ type }: TaskAward, table: RewardTable = taskRewards): RewardKind | undefined => table[Number(type)]

/** These show what they are before they can be had. */
const shownLocked: readonly (RewardKind | undefined)[] = ['goods', 'playCard', 'vipCard']

export interface ShownAward {
  award: TaskAward
  kind?: RewardKind
  /** It can't be seen yet. */
  isHidden: boolean
}

/** The awards that are shown. Of what is locked only the first one hides behind a lock, the others stay away. */
export const shownAwards = (task: DailyTask, table?: RewardTable): ShownAward[] =>
  awardsOf(task).flatMap((award, place) => {
    const kind = kindOf(award, table)
    const isHidden = isLocked(task) && !shownLocked.includes(kind)
    return isHidden && place ? [] : [{ award, kind, isHidden }]
  })
