import { taskRewards, type RewardTable } from '../../src/domain/campaigns/reward'
import type { DailyTask, TaskAward } from '../../src/domain/campaigns/task'
import { localDate, SECOND } from '../../src/domain/dates'
import type { Board, Task } from '../world/campaigns/tasks'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'
import type { Reward } from '../world/rewards'

const CHECK_IN = 2
/** What was bought counts once it can't be given back any more. */
const hints: Partial<Record<Task['of'], string>> = { spent: '商品订单在售后期结束后计入', orders: '订单在售后期结束后计入' }

/** What people should know of a task beside its name: what begins anew says when. */
function hintOf({ daily, season }: Board, { of }: Task, isWaiting: boolean): string | undefined {
  if (season) return `本期最后一天是${localDate(season.to - SECOND)}，之后进度重新计算，未领取的奖励失效`
  if (isWaiting) return daily ? '奖励请在今天领取，逾期失效' : undefined
  return hints[of]
}

const awardRecord = ({ lottery }: World, { kind, amount, id = 0 }: Reward, table: RewardTable): TaskAward => ({
  type: table.indexOf(kind),
  count: amount,
  ...(kind === 'goods' && { cover_pic: lottery.boxes.prize(id).cover }),
  ...(kind === 'draw' && { id }),
})

/** A task as somebody stands to it; its awards as a list, by the numbers of its campaign. */
export function taskRecord(
  world: World,
  person: Account | undefined,
  board: Board,
  task: Task,
  table = taskRewards,
): DailyTask & { award: TaskAward[] } {
  const { isLocked, isDone, isClaimed, isWaiting, progress, left } = world.tasks.stateOf(person, board, task)
  const isCheckIn = board.daily && task.of === 'checkIns'
  return {
    id: task.id,
    name: task.name,
    hint: hintOf(board, task, isWaiting),
    if_lock: isLocked ? 1 : 0,
    trigger: isCheckIn ? CHECK_IN : 1,
    is_sign: isCheckIn && isDone ? 1 : 0,
    is_done: isDone ? 1 : 0,
    is_receive: isClaimed ? 1 : 0,
    process: progress,
    conditions: task.target,
    award: task.rewards.map((reward) => awardRecord(world, reward, table)),
    award_limit: task.limit ?? -1,
    award_less: Number.isFinite(left) ? left : -1,
  }
}
