import { reactive } from 'vue'
import { useAction } from '@/composables/asking/action'
import { useCountdown } from '@/composables/page/countdown'
import { api } from '@/core/asking/api'
import { codes } from '@/domain/api-response'
import { MINUTE, SECOND } from '@/domain/dates'
import { serverNow } from '@/kit/clock'

const NO_QUESTIONS = '题目准备中，请稍后再来'

export const letters = ['A', 'B', 'C', 'D'] as const
export type Letter = (typeof letters)[number]

export interface QuizQuestion {
  id: number | string
  question: string
  answer_a: string
  answer_b: string
  answer_c: string
  answer_d: string
}

/** What came of an answer. */
interface QuizAnswer {
  answer: boolean
  right: string
  /** Seconds until no more answers count, to the fraction. */
  less_time: number
}

export interface QuizResult {
  score: number | string
  num: number | string
}

const untouched = () => ({
  /** The letter chosen for the question on the screen. */
  chosen: '' as Letter | '',
  /** The servers have heard of it, or that it was skipped. */
  isSent: false,
  /** When it was sent first: sent again, it gets the answer of that time. */
  askedAt: 0,
  verdict: undefined as QuizAnswer | undefined,
})

const fresh = () => ({
  ...untouched(),
  started: false,
  /** Why it did not start, in the servers' words. */
  refusal: '',
  /** Nobody knows whether it did. */
  isLost: false,
  /** No more answers count. */
  isOver: false,
  ended: false,
  topicList: [] as QuizQuestion[],
  index: 0,
  result: undefined as QuizResult | undefined,
})

/** One go at the quiz, from its first question to its result. */
export function useQuiz() {
  const action = useAction()
  const clock = useCountdown()
  const state = reactive({ ...fresh(), join_id: '' as number | string })
  /** What is under way: time may run out meanwhile. */
  let turn: Promise<unknown> = Promise.resolve()
  /** When the time is over. */
  let end = 0

  /**
   * So much time was left at some moment since the question: nobody knows how long the answer was on its way.
   * The clock changes only as far as that proves it wrong, and never promises time that there may not be.
   */
  function setClock(left: number, askedAt: number): void {
    end = Math.min(Math.max(end, askedAt + left), serverNow() + left)
    clock.start(end, countDown)
  }

  async function postQaActivityFinalSubmit(): Promise<void> {
    if (state.ended) return
    const sent = { url: api.new_integral.qaActivity_finalSubmit, method: 'POST', data: { join_id: state.join_id } } as const
    const answer = await action.send(sent, { mask: '交卷中' })
    if (!answer) return
    clock.stop()
    state.ended = true
    state.result = answer.data
  }

  async function countDown(): Promise<void> {
    state.isOver = true
    await turn
    await postQaActivityFinalSubmit()
  }

  /** Gives whether the servers have heard it, whatever they said. */
  async function send(answer: Letter | ''): Promise<boolean> {
    const data = { join_id: state.join_id, question_id: state.topicList[state.index].id, answer }
    const sent = { url: api.new_integral.qaActivity_submit, method: 'POST', data } as const
    state.askedAt ||= serverNow()
    const heard = await action.send(sent, { mask: '提交中', accept: 'all' })
    if (!heard) return false
    if (clock.running && heard.data?.less_time !== undefined) setClock(heard.data.less_time * SECOND, state.askedAt)
    state.isSent = true
    if (answer && heard.code === codes.ok && heard.data) state.verdict = heard.data
    return true
  }

  async function goOn(): Promise<void> {
    if (!state.isSent && !(await send(state.chosen))) return
    if (state.isOver) return
    if (state.index === state.topicList.length - 1) return postQaActivityFinalSubmit()
    Object.assign(state, untouched(), { index: state.index + 1 })
  }

  const take = (step: () => Promise<unknown>) => {
    if (!action.state.busy && !state.ended) turn = step()
  }

  return {
    state,
    clock,
    async postQaActivityStart(id: number | string): Promise<void> {
      Object.assign(state, fresh())
      end = 0
      const askedAt = serverNow()
      const sent = { url: api.new_integral.qaActivity_start, method: 'POST', data: { id } } as const
      const answer = await action.send(
        { ...sent, shape: { topicList: [{ id: 0, question: '' }], activity: { join_id: '' } } },
        { mask: '加载中', accept: 'all' },
      )
      if (!answer) return void (state.isLost = true)
      const { topicList, activity } = answer.data ?? {}
      if (answer.code !== codes.ok || !topicList?.length) return void (state.refusal = answer.msg || NO_QUESTIONS)
      Object.assign(state, { topicList, join_id: activity.join_id, started: true })
      const minutes = Number(activity.limit_time) || 0
      if (minutes) setClock(minutes * MINUTE, askedAt)
    },
    /** Answers the question on the screen, once. */
    submitAnswer(letter: Letter): void {
      if (state.chosen || state.isOver) return
      take(() => {
        state.chosen = letter
        return send(letter)
      })
    },
    /** The next question, or the hand-in after the last one. */
    nextProblem: () => take(goOn),
    handInAgain: () => take(postQaActivityFinalSubmit),
  }
}

export type Quiz = ReturnType<typeof useQuiz>
