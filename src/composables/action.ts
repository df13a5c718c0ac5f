import { reactive } from 'vue'
import { newAttempt } from '@/core/attempt'
import { inform } from '@/core/dialogs'
import { request, type RequestFailure, type RequestOptions } from '@/core/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import { followTap } from '@/kit/taps'
import { insist } from './insist'
import { useLife } from './life'
import { loginFirst } from './login-first'

export interface ActionOptions {
  /** The loading mask's text; without one no mask is raised. */
  mask?: string
  /** How a refusal is told: as a toast (the default), as a dialog (an "untitled" one says nothing else), not at all, or in the caller's own way. */
  refusal?: 'toast' | 'dialog' | 'untitled' | 'silent' | ((message: string) => unknown)
  /** Codes beside 0 that the caller goes on with; "all" when it tells refusals itself. */
  accept?: number[] | 'all'
  /** What follows a refusal; a lost answer is none. */
  onRefused?(): unknown
}

/** Tells the person why something was not done, or did not come. */
export function tell(message: string, how: ActionOptions['refusal'] = 'toast') {
  if (!message || how === 'silent') return
  if (typeof how === 'function') return void how(message)
  if (how === 'dialog') void inform(message)
  else if (how === 'untitled') void inform(message, { title: '' })
  else phone.feedback.showToast({ title: message })
}

/**
 * Sends what spends, creates or removes something: one run at a time, its mask taken down on every outcome.
 * `send` gives the answer, or nothing when the servers refused (the person has been told) or another run is under way.
 * A lost answer is asked for again before the person is told. That, and sending the same again, counts as the same attempt: nothing happens twice.
 */
export function useAction() {
  const life = useLife()
  const state = reactive({ busy: false })
  let lost = { sent: '', attempt: '' }

  async function send<T = any>(
    options: RequestOptions,
    { mask, refusal, accept = [], onRefused }: ActionOptions = {},
  ): Promise<ApiResponse<T> | undefined> {
    if (state.busy) return undefined
    state.busy = true
    const settleTap = followTap()
    const lower = mask === undefined ? undefined : life.own(phone.feedback.showLoading({ title: mask, mask: true }))
    const sent = JSON.stringify(options)
    const attempt = lost.sent === sent ? lost.attempt : newAttempt()
    let answer: ApiResponse<T> | undefined
    let message = ''
    try {
      answer = await life.keep(insist(life, () => request<T>({ attempt, ...options })))
      lost = { sent: '', attempt: '' }
    } catch (failure) {
      lost = { sent, attempt }
      message = (failure as RequestFailure).msg
    }
    state.busy = false
    lower?.()
    if (answer) settleTap()
    if (answer && (accept === 'all' || answer.code === codes.ok || accept.includes(answer.code))) {
      // What it leads to is nothing for another page that the person has gone to meanwhile.
      await life.inFront()
      return answer
    }
    // The dialogs for a login and for the real name speak for themselves.
    if (answer?.code !== codes.realName && answer?.code !== codes.loggedOut) tell(answer?.msg ?? message, refusal)
    if (answer?.code === codes.loggedOut) loginFirst()
    else if (answer) onRefused?.()
    return undefined
  }

  return { state, send }
}
