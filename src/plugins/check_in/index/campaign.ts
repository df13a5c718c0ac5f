/*
 * Holds the state of a check-in campaign and everything that asks the servers about it. Loading
 * runs in a fixed order, because each step needs the one before: find or join a campaign for its
 * id, fetch the look, then the campaign itself, and at last the marks of the month and, for
 * campaigns with tasks, the task list. A check-in or claim sends one request, gets a ticket and
 * then asks repeatedly for the result. The reactive state is shared by all of these, and a changed
 * access token starts the loading again.
 */
import { reactive, watch } from 'vue'
import { tell, useAction } from '@/composables/asking/action'
import { useLatest } from '@/composables/asking/latest'
import { useRecord } from '@/composables/asking/record'
import { loggedIn } from '@/composables/login-first'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { insist } from '@/core/asking/insist'
import { hideLoading, showLoading } from '@/core/asking/loading'
import { request } from '@/core/asking/request'
import { user } from '@/core/logins/user'
import { subscribe } from '@/core/subscribe'
import { codes } from '@/domain/api-response'
import {
  dateOf,
  gridOf,
  isCampaignDay,
  monthAt,
  shifted,
  signTypes,
  type CheckInConfig,
  type CheckInUser,
  type MakeUpCards,
  type SignResult,
} from '@/domain/campaigns/check-in'
import type { DailyTask } from '@/domain/campaigns/task'
import { monthStart, type Month } from '@/domain/dates'
import { is, type Flag } from '@/domain/flags'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'
import { store } from '@/store'

/** The colours and pictures of the page. */
export interface CheckInLook {
  head_bg: string
  end_bg: string
  end_style: Flag
  end_gradient_bg: string
  daily_font: string
  line_font: string
  prompt_font: string
  btn_bg: string
  not_prompt_font: string
}

/** What a request is for: to check in, or to claim what a streak or all days have brought. */
export const claims = { sign: 1, streak: 2, total: 3 } as const
export type Claim = (typeof claims)[keyof typeof claims]

/**
 * Stands in until an answer comes. It is replaced as a whole and not written into, because one
 * object serves all calls of useCampaign.
 */
const NOBODY: CheckInUser = { today_check_in: '', continue_day: 0, total_day: 0 }
const READY_AFTER = 500
const ASKED_AT_MOST = 6

/** The choice among rewards that goes with a claim. */
export interface Choice {
  singly: 1 | ''
  choose_number: number | ''
}

/** What came of a check-in or a claim; the servers may keep its result to themselves. */
export interface Outcome {
  result?: SignResult
}

/** The check-in campaign without its screen. */
export function useCampaign() {
  const life = useLife()
  const latestMarks = useLatest()
  const latestTasks = useLatest()
  const action = useAction()
  const customize = useRecord<CheckInLook>()
  const index = useRecord<{ config: CheckInConfig; check_in_user: CheckInUser }>()
  let present = monthAt(serverNow())
  const state = reactive({
    id: 0 as number | string,
    configRetroactive: undefined as MakeUpCards | undefined,
    user: NOBODY,
    template_message: false as unknown,
    task_list: [] as DailyTask[],
    shown: present,
    everyday: gridOf(present),
  })

  // Turns a failure into undefined, so that resultOf can end quietly when an answer is lost.
  const quiet = <Answer>(asked: Promise<Answer>) => life.keep(asked.catch(() => undefined))

  async function getMonth(): Promise<void> {
    const { month, year } = state.shown
    // The loop below writes into the grid as it is after the wait. An answer for a month that was
    // left meanwhile must therefore not get that far, which is what latestMarks is for.
    const answer = await latestMarks(life.need({ url: api.check_in.sign_in_day, data: { month, year } }))
    if (answer.code !== codes.ok) return tell(answer.msg)
    const { check_in_day = [], checkAddDay = [], config } = answer.data ?? {}
    // Days signed in time and days made up later count alike. Number matters because a Set tells
    // '4' from 4, and the grid is looked up by number.
    const signed = new Set([...check_in_day, ...checkAddDay].map(Number))
    for (const day of state.everyday) {
      // Cells without a date only fill up the grid and keep no marks.
      if (day.date === '') continue
      day.check = signed.has(day.date)
      day.onfill = isCampaignDay(dateOf(state.shown, day.date), config ?? {})
    }
  }

  async function getTasks(): Promise<void> {
    const answer = await latestTasks(life.need({ url: api.check_in.sign_in_task }))
    if (answer.code !== codes.ok || !answer.data) return
    const { template_message, check_in_user, config, task_list } = answer.data
    // A missing task list empties the old one, but a missing user leaves the known one in place.
    Object.assign(state, { template_message, task_list: task_list ?? [], user: check_in_user ?? state.user })
    // The newer config wins except for sign_type, which stays as the index gave it: getList
    // decides by it whether there are tasks to ask for.
    if (index.value && config) index.value.config = { ...config, sign_type: index.value.config.sign_type }
  }

  async function getList(): Promise<void> {
    const shape = { config: {}, check_in_user: {} } as const
    const answer = await index.take(() => request({ url: api.check_in.index, data: { id: state.id }, shape }))
    if (!answer) return
    // Has to come before getTasks, whose answer may bring a user of its own to replace this one.
    state.user = answer.check_in_user
    if (is(answer.config.sign_type, signTypes.tasks)) void getTasks()
    void getMonth()
  }

  async function getCards() {
    const answer = await life.keep(request({ url: api.check_in.get_bind }))
    const config = answer.code === codes.ok ? answer.data?.config : undefined
    // Without any, the servers write an empty list.
    if (answer.code === codes.ok)
      state.configRetroactive = Array.isArray(config) || config?.title === undefined ? undefined : config
    // join reads the binding from this answer, while other callers only want the cards in the
    // state renewed. A refused answer leaves the cards as they were.
    return answer
  }

  /** Finds the campaign that the person takes part in, or lets them take part in the one for everybody. Rejects when that got lost. */
  async function join(): Promise<void> {
    const bound = await getCards()
    if (is(bound.data?.is_bind)) {
      state.id = bound.data.config_id
      return
    }
    const answer = await life.keep(request({ url: api.check_in.get_config }))
    const open: { id: number | string; level_id: Flag }[] = answer.data?.config ?? []
    // The last config with level 0 wins; when there is none, the id stays what it was.
    state.id = open.findLast(({ level_id }) => is(level_id, 0))?.id ?? state.id
    // Strangers get an id to look at the campaign with, but nobody to bind to it.
    if (!user.isLogin()) return
    await life.keep(request({ url: api.check_in.bind_sign, method: 'POST', data: { id: state.id } }))
    // The first answer was given before the binding, so the cards are asked for once more.
    await getCards()
  }

  // The load that was begun last. getAward waits for it after a login, so each load has to go
  // through load() and not through begin() directly.
  let loading: Promise<void> = Promise.resolve()
  const load = (): Promise<void> => (loading = begin())
  async function begin(): Promise<void> {
    showLoading({ type: 'global', text: '加载中...' })
    const lower = life.own(hideLoading)
    // When join rejects, the look is not asked for either, and customize gets the failure.
    const asked = join().then(() => request({ url: api.check_in.customize, data: { id: state.id } }))
    const look = await customize.take(asked, ({ data }) => data?.list)
    if (look) await getList()
    lower()
  }

  /** It is done, and nobody knows yet what it has brought. */
  let awaitsResult = false
  /** The servers may take a moment. */
  async function resultOf(ticket: { queueId: number | string; token: string }): Promise<SignResult | undefined> {
    // Six asks with a pause of 500 between them make five pauses, so 2500 milliseconds of waiting
    // besides the requests themselves. After the sixth ask there is no pause, since nothing
    // follows it.
    for (let asked = 1; asked <= ASKED_AT_MOST; asked++) {
      const answer = await quiet(insist(() => request({ url: api.check_in.sign_in_result, data: ticket }), life.keep))
      if (!answer) return undefined
      if (answer.code !== codes.ok) return void tell(answer.msg)
      // Without retry the answer is final, and its data is the result.
      if (!is(answer.data?.retry)) return answer.data
      if (asked < ASKED_AT_MOST) await new Promise<void>((ready) => life.after(READY_AFTER, ready))
    }
    return undefined
  }

  /**
   * Checks in, or claims what so many days have brought. Strangers log in first, and then have what they tapped for.
   * Gives nothing when it was refused or lost.
   */
  async function getAward(
    status: Claim,
    choice: Choice,
    day: number | string = 1,
    onRefused = () => {},
  ): Promise<Outcome | undefined> {
    // busy covers the request for the ticket, awaitsResult the time after it while the result is
    // being asked for. Without the second, another tap could send a new claim in between.
    if (action.state.busy || awaitsResult) return undefined
    if (!user.isLogin()) {
      if (!(await loggedIn())) return undefined
      await store.dispatch('user/info')
      // The watcher on the token is synchronous, so a login has already put its own load into
      // loading. Waiting for it makes sure that state.id below is the campaign of the person who
      // has just logged in.
      await life.keep(loading)
    }
    const data = { status, day, ...choice, id: state.id }
    const mask = status === claims.sign ? '签到中...' : '领取中...'
    const ticket = await action.send({ url: api.check_in.sign_in, data }, { mask, onRefused })
    // Refused or lost, the page may be out of date, so the campaign is fetched again.
    if (!ticket) return void getList()
    awaitsResult = true
    const lower = life.own(phone.feedback.showLoading({ title: mask, mask: true }))
    const result = await resultOf(ticket.data)
    awaitsResult = false
    lower()
    // An object even without a result: the claim went through, and only what it brought is
    // unknown. Callers tell this from undefined, which means that nothing was done.
    return { result }
  }

  async function makeUp(date: string): Promise<void> {
    const sent = { url: api.check_in.supple_sign, method: 'POST' as const, data: { date } }
    // Accepting all answers brings refusals back here too, so their message is shown and the cards
    // and marks are renewed in either case.
    const answer = await action.send(sent, { mask: '', accept: 'all' })
    if (!answer) return
    tell(answer.msg)
    void life.untilThere(getCards)
    void getList()
  }

  // What was theirs goes with their login.
  watch(
    () => store.state.user.accessToken,
    () => void load(),
    { flush: 'sync' },
  )

  function show(month: Month): void {
    // Month and grid change before the request, because getMonth reads the month from the state
    // and marks the grid found there.
    state.shown = month
    state.everyday = gridOf(month)
    void getMonth()
  }

  return {
    state,
    action,
    customize,
    index,
    load,
    getList,
    getTasks,
    getAward,
    makeUp,

    /** From the button, or a tap on today. */
    async sign(choice: Choice): Promise<Outcome | undefined> {
      // Somebody who declines the messages, or whose subscription fails, still gets checked in.
      await subscribe(state.template_message).catch(() => {})
      return getAward(claims.sign, choice)
    },
    turn: (months: number): void => show(shifted(state.shown, months)),
    /** Another day has its own task for a make-up card, and may begin another month. */
    beginDay(): void {
      const before = present
      present = monthAt(serverNow())
      // Compared by their starts, since state.shown comes out of the reactive state as a proxy and
      // would not equal the plain month.
      const [now, then, shown] = [present, before, state.shown].map((month) => monthStart(month))
      // The calendar follows only when it showed the month that has just ended. From 31 October to
      // 1 November it turns from October to November, but somebody looking at September stays
      // there.
      if (now !== then && shown === then) show(present)
      void life.untilThere(getCards)
      void getList()
    },
    async claimCards(): Promise<void> {
      const answer = await action.send(
        { url: api.check_in.get_supple_sign, method: 'POST' },
        { mask: '领取中...', accept: 'all' },
      )
      if (!answer) return
      tell(answer.msg)
      void life.untilThere(getCards)
    },
  }
}
