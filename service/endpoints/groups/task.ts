/*
 * Serves the task boards and the lucky tree. Tasks are listed by board, either by the board's id
 * or by the number of a tab, and claimed one at a time or many at once through world.tasks. The
 * tree is read from world.nurture, and get_nurture puts its stage, progress and next reward into
 * words and pictures.
 */
import type { Value } from '../../../src/domain/answers'
import { localDate } from '../../../src/domain/dates'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { rewardsInWords } from '../../records/rewards'
import { taskRecord } from '../../records/tasks'
import { BETWEEN_TREES, treeStages } from '../../world/campaigns/nurture'
import { boardIds } from '../../world/campaigns/tasks'
import { Refusal, refuse } from '../../world/refusal'

/** The boards in the order in which they are listed, and by the numbers of the member page's tabs. */
const listed = [boardIds.daily, boardIds.newcomers, boardIds.season]
/**
 * tabs and notices share their index: tab 0 is the newcomers' board with article 116, and tab 1
 * the daily board with none. A change in one needs the same in the other.
 */
const tabs = [boardIds.newcomers, boardIds.daily, boardIds.season]

/** The articles that tell more about them. */
const notices = [116, undefined, 117]

/** A page of a board's tasks, with their awards as text. */
function tasksOn({ world, account, number }: Call<{ page?: Value }>, id: number) {
  const board = world.tasks.board(id)
  return pageOf(board.tasks, number('page', 1)).rows.map((task) => {
    const record = taskRecord(world, account, board, task)
    return { ...record, award: JSON.stringify(record.award) }
  })
}

/**
 * Put together once at load from treeStages, so the numbers in the text follow the stages. The
 * first stage is left out, as a tree starts there without any watering.
 */
const treeRules = [
  '<p>1. 第一次来到这里，您就种下了一棵幸运树。之后每签到一次、每领取一份任务奖励，就为它浇一次水。</p>',
  `<p>2. ${treeStages
    .slice(1)
    .map(({ name, from }) => `浇水${from}次${name}`)
    .join('，')}。</p>`,
  '<p>3. 小树每长大一次，奖励自动放入您的账户、“我的优惠券”或赏袋，并通过消息通知您。</p>',
  '<p>4. 每棵小树每个阶段的奖励，每人限得一次。</p>',
  `<p>5. 小树会一直等到结果，不限时间。结果后，自种下之日起满${BETWEEN_TREES}天，自动种下新的小树。</p>`,
].join('')

export const task = {
  /** A tree, how far it has come, and perhaps how it has just grown. */
  get_nurture({ world, account, number }: Call<{ id: Value }>) {
    world.nurture.check(number('id'))
    const { count, stage, before, nextAt = 0 } = world.nurture.treeOf(account)
    // Undefined once the tree is at its last stage; the hope, progress and count below then switch
    // to their finished form, 1 of 1.
    const next = treeStages.at(stage + 1)
    const tree = (stage: number) => `/img/nurture/tree-${stage}.png`
    const reward = next && rewardsInWords(world, world.nurture.rewardsFor(account, next))
    // With 7 waterings and a next stage from 10, it says 3 more. The part about the reward is left
    // out when its text is empty.
    const hope = next
      ? `再签到或领取任务奖励${next.from - count}次，小树就会${next.name}${reward && `，奖励${reward}`}`
      : `小树结果啦，奖励已全部到账。${localDate(nextAt)}起自动种下新的小树`
    return {
      bg_url: '/img/nurture/garden.png',
      tran_img: '/img/nurture/growth.png',
      treeBg: tree(stage),
      rule: treeRules,
      specialEffects: before !== stage ? { stage_pic: tree(before) } : '',
      progress: next ? count : 1,
      taskCount: next ? next.from : 1,
      content: account ? hope : '登录后，种下您的幸运树',
    }
  },
  daily_task_list: ({ world }) => listed.map((id) => ({ id, name: world.tasks.board(id).name })),
  daily_task_detail: (call: Call<{ page: Value; task_id: Value }>) => tasksOn(call, call.number('task_id')),
  daily_task_detail_v2(call: Call<{ page: Value; type: Value }>) {
    const tab = call.number('type')
    // A tab without an article looks for undefined and finds nothing, so the answer has no notice
    // at all.
    const notice = call.world.articles.find(({ id }) => id === notices[tab])
    return { list: tasksOn(call, tabs[tab] ?? 0), ...(notice && { notice: { id: notice.id, title: notice.title } }) }
  },
  daily_get_task({ world, me, number }: Call<{ daily_task_id: Value }>) {
    world.tasks.claim(me(), number('daily_task_id'))
    return answer({ msg: '领取成功' })
  },
  /** Gives whatever of it can be had. */
  daily_get_task_all({ world, me, numbers }: Call<{ daily_task_id_list: Value[] }>) {
    // Doubles are removed first, so no task is claimed twice in one request. The filter does the
    // claiming itself and keeps the ids that succeeded, which the message counts.
    const received = [...new Set(numbers('daily_task_id_list'))].filter((id) => {
      try {
        world.tasks.claim(me(), id)
        return true
      } catch (refusal) {
        // A refusal only means that this task gives nothing now, so the others go on. Any other
        // error is a real failure and must not be hidden as "not received".
        if (refusal instanceof Refusal) return false
        throw refusal
      }
    })
    if (!received.length) refuse('暂无可以领取的奖励~')
    return answer({ msg: `领取成功，共${received.length}份奖励` })
  },
} satisfies Handlers
