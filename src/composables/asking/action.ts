import { reactive } from 'vue'
import { loginFirst } from '@/composables/login-first'
import { useLife } from '@/composables/page/life'
import { hearFirst, type Before } from '@/core/asking/aftermath'
import { newAttempt } from '@/core/asking/attempt'
import { deedIn, deeds, type Deed } from '@/core/asking/deeds'
import { insist } from '@/core/asking/insist'
import type { PreparedRequest } from '@/core/asking/prepared'
import { isLost, request, type RequestFailure, type RequestOptions } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { phonePrompt } from '@/core/logins/phone-prompt'
import { codes, isAskedFor, type ApiResponse } from '@/domain/api-response'
import { kindOf, openWords } from '@/domain/deeds'
import { phone } from '@/kit'
import { followTap } from '@/kit/taps'

export interface ActionOptions {
  /** The loading mask's text; without one no mask is raised. */
  mask?: string
  /** How a refusal is told: as a toast (the default), as a dialog (an "untitled" one says nothing else), not at all, or in the caller's own way. */
  refusal?: 'toast' | 'dialog' | 'untitled' | 'silent' | ((message: string) => unknown)
  /** Codes beside 0 that the caller goes on with; "all" when it tells refusals itself. */
  accept?: number[] | 'all'
  /** What follows a refusal, or news of an earlier deed: what stands on the page may be out of date. A lost answer is none. */
  onRefused?: (answer?: ApiResponse) => unknown
  /** The page that tells what comes of a deed, where it isn't over with its answer. */
  belongsTo?: Pick<Deed, 'purchase' | 'page' | 'order_no'>
  /** Whatever is changed after an answer that never came, it is the same thing, such as a form that was handed in. */
  regardless?: boolean
}

/** Tells the person why something was not done, or did not come. */
export function tell(message: string, how: ActionOptions['refusal'] = 'toast') {
  if (!message || how === 'silent') return
  if (typeof how === 'function') return void how(message)
  if (how === 'dialog') void inform(message)
  else if (how === 'untitled') void inform(message, { title: '' })
  else phone.feedback.showToast({ title: message })
}

const nothing = { sent: '', attempt: '' }

/**
 * Sends what spends, creates or removes something: one run at a time, its mask taken down on every outcome.
 * `send` gives the answer, or nothing when the servers refused (the person has been told) or another run is under way.
 * A lost answer is asked for again before the person is told. That, and sending the same again, counts as the same attempt: nothing
 * happens twice. A deed (`domain/deeds`) is written down before it leaves; nobody begins another one like it before they know what
 * came of it, and whoever doesn't come back to this page hears it elsewhere.
 */
export function useAction() {
  const life = useLife()
  const state = reactive({ busy: false })
  /** What nobody has answered yet. */
  let open = nothing
  life.own(deeds.answerFor(({ attempt }) => attempt === open.attempt))

  function answered(answer: ApiResponse): void {
    deeds.answer(open.attempt, answer)
    open = nothing
  }

  /** What became of earlier deeds like this. The last one of this page counts for this one if it was the same, or with `regardless` anyway. */
  async function lookBack(
    options: Pick<PreparedRequest, 'url' | 'method'>,
    { regardless }: Pick<ActionOptions, 'regardless'> = {},
  ): Promise<Before> {
    const endpoint = deedIn(options)
    if (!endpoint) return { mayBegin: true }
    const isSame = regardless || open.sent === JSON.stringify(options)
    const before = await life.keep(insist(() => hearFirst(endpoint, open.attempt, isSame), life.keep))
    if (before.answer) answered(before.answer)
    return before
  }

  async function ask<T, Beside, Sent extends object, Data extends object>(
    options: RequestOptions<T, Beside, Sent, Data>,
    { belongsTo }: ActionOptions,
  ): Promise<ApiResponse<T, Beside>> {
    const endpoint = deedIn(options)
    const sent = JSON.stringify(options)
    const isAgain = !endpoint && open.sent === sent
    const attempt = options.attempt ?? (isAgain ? open.attempt : newAttempt())
    open = { sent, attempt }
    if (endpoint) deeds.begin({ ...belongsTo, endpoint, attempt })
    const asked = insist(() => request<T, Beside, Sent, Data>({ ...options, attempt }), life.keep)
    return life.keep(asked).catch((failure) => {
      throw endpoint && isLost(failure) ? { msg: openWords(kindOf(endpoint)) } : failure
    })
  }

  async function send<T, Beside, Sent extends object, Data extends object>(
    options: RequestOptions<T, Beside, Sent, Data>,
    how: ActionOptions = {},
  ): Promise<ApiResponse<T, Beside> | undefined> {
    const { mask, refusal, accept = [], onRefused } = how
    if (state.busy) return undefined
    state.busy = true
    const settleTap = followTap()
    let lower = () => {}
    let before: Before = { mayBegin: true }
    let answer: ApiResponse<T, Beside> | undefined
    let message = ''
    try {
      if (deedIn(options)) before = await lookBack(options, how)
      if (mask !== undefined) lower = life.own(phone.feedback.showLoading({ title: mask, mask: true }))
      answer = before.mayBegin
        ? await ask<T, Beside, Sent, Data>(options, how)
        : (before.answer as ApiResponse<T, Beside> | undefined)
      if (answer?.code === codes.phone) {
        lower()
        // Whoever has done what was missing has what they tapped for.
        if (await life.keep(phonePrompt.isFollowed())) {
          answered(answer)
          answer = await ask<T, Beside, Sent, Data>(options, how)
        }
      }
    } catch (failure) {
      message = (failure as RequestFailure).msg
    }
    state.busy = false
    lower()
    if (answer) settleTap()
    const isGood = answer && (accept === 'all' || answer.code === codes.ok || accept.includes(answer.code))
    // What it leads to is nothing for another page that the person has gone to meanwhile.
    if (isGood) await life.inFront()
    if (answer) answered(answer)
    if (isGood) return answer
    // The dialog for a login speaks for itself, too.
    if (!isAskedFor(answer?.code) && answer?.code !== codes.loggedOut) tell(answer?.msg ?? message, refusal)
    if (answer?.code === codes.loggedOut) loginFirst()
    else if (answer || !before.mayBegin) onRefused?.(answer)
    return undefined
  }

  return { state, send, lookBack }
}
