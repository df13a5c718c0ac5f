import { dayStart } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Books } from '../books'
import type { Env } from '../env'
import type { Deeds, Journal, Period } from '../journal'
import type { Account, createAccounts } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { beans, coupon, experience, goods, points, prop, ringDraws, type Grant, type Reward, type Rewards } from '../rewards'
import { goOn, type Season } from './season'

/** Tasks that belong together: those of a day, or those that everybody does once. */
export interface Board {
  id: number
  name: string
  daily: boolean
  /** Since when its tasks count, and how long. */
  season?: Season
  tasks: Task[]
}

export interface Task {
  id: number
  name: string
  /** What counts for it. */
  of: Measure
  target: number
  rewards: Reward[]
  /** Those of a later stage wait until all of the stage before are done. */
  stage: number
  limit?: number
}

interface Parts {
  accounts: ReturnType<typeof createAccounts>
  agenda: Agenda
  books: Books
  journal: Journal
  people: People
  rewards: Rewards
}

type Span = Required<Period>

const count =
  (kind: keyof Deeds) =>
  ({ journal }: Parts, span: Span): number =>
    journal.read(kind, span).length

/** Of what somebody has done in some time, how much counts. Whatever a new task is about is added here. */
const measures = {
  /** People can check in with one of their accounts only, and have done so in the others, too. */
  checkIns: ({ accounts, journal, people }: Parts, { by, ...span }: Span) =>
    people
      .accountsOf(by)
      .flatMap((id) => accounts.byId(id) ?? [])
      .reduce((sum, account) => sum + journal.read('checkIn', { by: account, ...span }).length, 0),
  draws: ({ journal }: Parts, span: Span) => journal.read('draw', span).reduce((sum, { what }) => sum + what.count, 0),
  /** In yuan, less what was given back: everything that is spent brings experience. */
  spent: ({ books }: Parts, { by, ...span }: Span) =>
    books
      .of(by, 'experience', span)
      .reduce((sum, { kind, amount }) => sum + (kind === 'purchase' || kind === 'refund' ? amount : 0), 0) / 100,
  orders: ({ journal }: Parts, span: Span) => journal.read('purchase', span).filter(({ what }) => what.of === 'goods').length,
  shipments: count('shipment'),
  syntheses: count('synthesis'),
  collections: count('collection'),
}
type Measure = keyof typeof measures

type Seed = Pick<Task, 'name' | 'of' | 'target' | 'rewards'> & Partial<Task>

/** A keyring of the first series. */
const keyring: Reward = goods(100_009)

export const boardIds = { daily: 1, newcomers: 2, season: 3, checkIn: 4 } as const

const boards: (Omit<Board, 'tasks'> & { tasks: Seed[] })[] = [
  {
    id: boardIds.daily,
    name: '每日任务',
    daily: true,
    tasks: [
      { name: '每日签到', of: 'checkIns', target: 1, rewards: [] },
      { name: '今日抽赏满1次', of: 'draws', target: 1, rewards: [points(20), ringDraws(1)] },
      { name: '今日抽赏满10次', of: 'draws', target: 10, rewards: [points(100), experience(10)] },
      { name: '今日消费满100元', of: 'spent', target: 100, rewards: [coupon(2)], limit: 50 },
      { name: '今日发货1次', of: 'shipments', target: 1, rewards: [points(30)] },
      { name: '今日使用合成器1次', of: 'syntheses', target: 1, rewards: [points(50)] },
      { name: '今日抽赏满30次', of: 'draws', target: 30, rewards: [beans(5), prop(1)], stage: 2, limit: 20 },
      { name: '今日消费满1000元', of: 'spent', target: 1000, rewards: [keyring], stage: 2, limit: 10 },
    ],
  },
  {
    id: boardIds.newcomers,
    name: '新人特权',
    daily: false,
    tasks: [
      { name: '完成第一次签到', of: 'checkIns', target: 1, rewards: [points(50)] },
      { name: '抽出第一件赏品', of: 'draws', target: 1, rewards: [coupon(2)] },
      { name: '在商城下第一单', of: 'orders', target: 1, rewards: [points(200)] },
      { name: '把赏品寄回家', of: 'shipments', target: 1, rewards: [coupon(7)] },
      { name: '累计抽赏满50次', of: 'draws', target: 50, rewards: [keyring], stage: 2 },
    ],
  },
  {
    id: boardIds.season,
    name: '本期活动',
    daily: false,
    tasks: [
      { name: '集齐任意一组赏品', of: 'collections', target: 1, rewards: [beans(10)], limit: 100 },
      { name: '累计使用合成器3次', of: 'syntheses', target: 3, rewards: [points(100)] },
      { name: '累计抽赏满200次', of: 'draws', target: 200, rewards: [beans(20), prop(2)], limit: 30 },
    ],
  },
  {
    /** Whoever has done them has checked in for the day. */
    id: boardIds.checkIn,
    name: '签到任务',
    daily: true,
    tasks: [
      { name: '今日抽赏满1次', of: 'draws', target: 1, rewards: [points(30)] },
      { name: '今日消费满50元', of: 'spent', target: 50, rewards: [points(50), ringDraws(1)] },
    ],
  },
]

const TASKS_AT_MOST = 100
/** In days: how long a season lasts, and how much of the first one is over when the shop opens. */
const SEASON = 90
const BEGUN = 30

/** What there is to do. How far somebody has come follows from what they really did. */
export function createTasks({ now }: Env, parts: Parts) {
  const { agenda, rewards } = parts
  const season = { from: dayStart(now(), -BEGUN), to: dayStart(now(), SEASON - BEGUN) }
  goOn(agenda, season)
  const all = boards.map((board): Board => ({
    ...board,
    season: board.id === boardIds.season ? season : undefined,
    tasks: board.tasks.map((task, index) => ({ stage: 1, ...task, id: board.id * TASKS_AT_MOST + index + 1 })),
  }))

  const grantOf = ({ daily, season }: Board, { id, name, rewards, limit }: Task): Grant => ({
    name: ['task', id, season?.from].join(' ').trim(),
    title: `任务奖励 ${name}`,
    rewards,
    daily,
    limit,
  })

  /** How much somebody has done for a task; on a daily board that is in the day of `at`. */
  function progress(by: Account | undefined, { daily, season }: Board, { of }: Task, at = now()): number {
    if (!by) return 0
    const [since, until] = daily ? [0, 1].map((days) => dayStart(at, days)) : [season?.from ?? 0, Infinity]
    return measures[of](parts, { by, since, until })
  }

  const isDone = (person: Account | undefined, board: Board, task: Task, at?: number): boolean =>
    progress(person, board, task, at) >= task.target
  const isLocked = (person: Account | undefined, board: Board, { stage }: Task): boolean =>
    board.tasks.some((task) => task.stage < stage && !isDone(person, board, task))

  const board = (id: number): Board => all.find((entry) => entry.id === id) ?? refuse('任务已结束')

  /** A task as somebody stands to it; `isWaiting`: its reward can be claimed. */
  function stateOf(person: Account | undefined, board: Board, task: Task) {
    const grant = grantOf(board, task)
    const state = {
      progress: progress(person, board, task),
      isLocked: isLocked(person, board, task),
      isDone: isDone(person, board, task),
      isClaimed: person !== undefined && rewards.isClaimed(person, grant),
      left: rewards.left(grant),
    }
    const canHave = state.isDone && !state.isLocked && !state.isClaimed && state.left > 0
    return { ...state, isWaiting: canHave && task.rewards.length > 0 }
  }

  return {
    boards: all,
    board,
    stateOf,
    /** How many rewards of a board somebody could claim now. */
    unclaimed: (person: Account, board: Board): number =>
      board.tasks.filter((task) => stateOf(person, board, task).isWaiting).length,
    /** Whether somebody has done everything on a board, in the day of `at`. */
    isAllDone: (person: Account, id: number, at?: number): boolean =>
      board(id).tasks.every((task) => isDone(person, board(id), task, at)),

    claim(person: Account, id: number): void {
      const own = board(Math.floor(id / TASKS_AT_MOST))
      const task = own.tasks.find((entry) => entry.id === id) ?? refuse('任务已结束')
      if (isLocked(person, own, task)) refuse('完成上阶段任务即可解锁任务')
      if (!isDone(person, own, task)) refuse('任务还未完成')
      if (!task.rewards.length) refuse('该任务没有奖励')
      rewards.claim(person, grantOf(own, task))
    },
  }
}

export type Tasks = ReturnType<typeof createTasks>
