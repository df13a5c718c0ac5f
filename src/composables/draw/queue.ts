import { reactive } from 'vue'
import { tell, useAction } from '@/composables/asking/action'
import { loginFirst } from '@/composables/login-first'
import { useCountdown } from '@/composables/page/countdown'
import { useLife } from '@/composables/page/life'
import { useShown } from '@/composables/page/shown'
import { api } from '@/core/asking/api'
import { ask, RED } from '@/core/dialogs'
import { user } from '@/core/logins/user'
import { placeInLine } from '@/core/place-in-line'
import { codes } from '@/domain/api-response'
import { SECOND } from '@/domain/dates'
import { standings, type BoxLock, type QueuePlace } from '@/domain/draws/queue'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'

export interface QueueOptions {
  at(): { series_id: number | string; box_id: number | string }
  needed(): boolean
  lock(): BoxLock | undefined
  /** Does something once the person has seen what they are drawing. */
  whenSeen(act: () => void): void
  /** A turn or a lock is over: the buy sheet closes and the box is loaded again. */
  onOver(): void
  reload(): Promise<unknown>
}

const QUEUE_RULES =
  '该箱目前暂不需要排队！规则如下：岚办赏剩余(总抽数的35%)发时开启排队，抽赏最多用户自动加入到队列 ，若30分钟抽赏最多用户没有抽赏记录，那么不自动加入队列；从而进入锁箱环节，锁箱环节为10s，10s后开启排队，满足下了50抽的玩家可以进入排队；锁箱10s结束后，有50s的排队角逐进队列时间；过了之后正常加入队列；备注：排队时，会发送模板消息，默认等待90s，90s后不进抽赏，视为放弃队列'
const LOCK_RULES =
  '锁箱规则：同一用户连续抽满总发数的10%（连续抽概念为中间不可以有其他用户下单）或半小时内不连续抽满总发数的15%即可锁箱。'
const OTHERS_LOCK = '其他大佬正在锁箱中，等他结束您再操作'

const confirms = async (content: string, confirmText = '是') =>
  Boolean((await ask(content, { cancelText: '否', confirmText, confirmColor: RED })).confirm)

const tellWhyNot = (reason: string) => ask(reason, { cancelText: '否', confirmText: '收到' })

/** Near the end of a box people draw in turn, and whoever has drawn enough may lock it for a while. */
export function useQueue({ at, needed, lock, whenSeen, onOver, reload }: QueueOptions) {
  const life = useLife()
  const action = useAction()
  const screen = useShown()
  const turn = useCountdown()
  const locked = useCountdown()

  const state = reactive({
    queue_status: standings.none as number,
    queue_id: -1 as number | string,
    queue_num: 0,
    /** Whoever had the box before may still pay for what they have ordered. */
    isPaying: false,
    /** The lock that runs is the person's own. */
    isMyLock: false,
  })

  let ends = 0
  let lockEnds = 0
  const over = () =>
    whenSeen(() => {
      onOver()
      void ask('倒计时已结束，刷新页面', { cancelText: '否', confirmText: '确定' })
      void reload()
    })
  /** A turn without time left lasts a last second. */
  const endIn = (seconds: number) => serverNow() + Math.max(1, seconds) * SECOND
  const startTurn = (seconds: number) => {
    if (!(seconds >= 0)) return
    ends = endIn(seconds)
    turn.start(ends, () => {
      state.queue_status = standings.none
      over()
    })
  }

  /** What the servers say of the person's place. Who waits, or can't see that it is their turn, hears of it elsewhere. */
  function follow({ queue_id, queue_status, queue_num, is_paying }: QueuePlace): void {
    Object.assign(state, { queue_id, queue_status, queue_num, isPaying: is_paying === 1 })
    if (queue_status === standings.waiting) placeInLine.keep(at())
    else if (queue_status !== standings.turn || screen.isShown()) placeInLine.leave(at())
  }

  /** What ends by itself says so by itself. */
  const isEarly = (end: number) => end > serverNow() + 2 * SECOND

  /** The turn was given up on another phone. */
  function endEarly(): void {
    if (!turn.running || !isEarly(ends)) return
    turn.stop()
    if (needed()) whenSeen(onOver)
  }

  /** Asks where the person stands; a refusal changes nothing. */
  async function check(): Promise<void> {
    if (!user.isLogin()) return
    const { series_id, box_id } = at()
    const answer = await life.need({ url: api.blind_box.queue_status, method: 'POST', data: { series_id, box_id } })
    if (answer.code !== codes.ok || box_id !== at().box_id) return
    const { queue_id, queue_status, time, is_add, join_id_restart } = answer
    follow({ ...answer, queue_id: is_add === 1 ? join_id_restart : queue_id })
    if (queue_status !== standings.turn) return endEarly()
    // That it has become longer is said once, and may have got lost.
    const isLonger = is_add === 1 || endIn(Number(time)) > ends + SECOND
    if (!turn.running || isLonger) startTurn(Number(time))
  }

  async function leave(): Promise<void> {
    if (!(await confirms('此操作会退出当前队列，是否退出'))) return
    const answer = await action.send(
      { url: api.blind_box.out_queue, method: 'POST', data: { ...at(), queue_id: state.queue_id } },
      { mask: '退出队列中', refusal: 'silent' },
    )
    if (!answer) return
    state.queue_status = standings.left
    placeInLine.leave(at())
    turn.stop()
  }

  async function join(): Promise<void> {
    const answer = await action.send(
      { url: api.blind_box.join_queue, method: 'POST', data: at() },
      { mask: '加入队列中', refusal: tellWhyNot },
    )
    if (!answer) return
    if (answer.user_is_exist_temp === 1) {
      const question = `您已在(${answer.series_name})第${answer.box_id}箱排队，操作前是否退出原队列？`
      if (!(await confirms(question))) return
      const left = await action.send(
        { url: api.blind_box.out_original_queue, method: 'POST' },
        { mask: '操作中', refusal: 'silent' },
      )
      if (!left) return
      placeInLine.leave()
      tell(left.msg)
      return
    }
    follow(answer)
    if (answer.queue_status === standings.turn) startTurn(Number(answer.time))
  }

  return reactive({
    state,
    turn,
    locked,
    check,

    /** The queue button: joins, leaves, or tells the rules. */
    async toggle(): Promise<void> {
      if (!loginFirst()) return
      if (!needed()) return void ask(QUEUE_RULES, { confirmText: '收到' })
      await (state.queue_status === standings.turn || state.queue_status === standings.waiting ? leave() : join())
    },

    /** Why the person may not draw now; empty when they may. */
    refusal(): string {
      if (locked.running && !state.isMyLock) return OTHERS_LOCK
      if (!needed() || state.queue_status === standings.turn) return ''
      return state.queue_status === standings.waiting ? '请耐心等待排队' : '请先加入队列'
    },

    /** A lock that the servers tell of; one without time left is none. What is pushed to everybody doesn't say whose it is. */
    followLock(current: BoxLock['lock_user_current'] | undefined, isPushed = false): void {
      const seconds = Number((current || undefined)?.time_current_remain ?? 0)
      const hasChanged = seconds > 0 ? !locked.running : locked.running && isEarly(lockEnds)
      // Whoever could lock the box may have done it, or given it back, on another phone.
      if (isPushed && hasChanged && Number(lock()?.can_use_lock_box) && !action.state.busy) void reload()
      if (!isPushed) state.isMyLock = Boolean(current) && (current as { is_locking: number }).is_locking === 1
      else if (!seconds || !locked.running) state.isMyLock = false
      if (seconds > 0) locked.start((lockEnds = serverNow() + seconds * SECOND), over)
      else if (!isPushed || isEarly(lockEnds)) locked.stop()
    },

    /** What became of a lock, the box tells: its answer may get lost. */
    async startLockBox(): Promise<void> {
      if (!Number(lock()?.can_use_lock_box)) return void ask(LOCK_RULES, { confirmText: '收到' })
      if (locked.running) {
        return phone.feedback.showToast({
          title: state.isMyLock ? '正在锁箱中，勿重复操作' : OTHERS_LOCK,
        })
      }
      await action.send(
        { url: api.blind_box.start_lock_box, method: 'POST', data: at() },
        { mask: '锁箱中', refusal: tellWhyNot },
      )
      await reload()
    },

    async stopLockBox(): Promise<void> {
      if (!(await confirms('每位玩家每个箱子只有一次锁箱机会，确定解锁吗？', '确定'))) return
      const answer = await action.send(
        { url: api.blind_box.stop_lock_box, method: 'POST', data: at() },
        { mask: '解锁中', refusal: tellWhyNot },
      )
      if (answer) {
        locked.stop()
        tell('已解锁')
      }
      await reload()
    },
  })
}
