import { watch } from 'vue'
import { topPage } from '@/kit/stack'
import { perRun } from '@/kit/run'
import { store } from '@/store'

export interface LoginQuestion {
  /** The page has nothing to show without a login: who declines is led back. */
  orLeave?: boolean
}

/** By the page that asks. */
const run = perRun(() => ({
  asking: new Map<number, LoginQuestion>(),
  /** The page that the next login leads back to. */
  origin: undefined as number | undefined,
}))

/** The layout draws the prompt of the page on top from the store. */
function show(): void {
  const question = run.asking.get(topPage()?.id ?? 0)
  store.commit('user/NeedLoginPop', Boolean(question))
  store.commit('user/showLoginModal', Boolean(question))
  store.commit('user/IsAutoBack', question?.orLeave ?? false)
}

watch(topPage, show, { flush: 'sync' })

/**
 * The question to log in. It belongs to the page that asked it, and rests while another one lies on top.
 * Whoever logs in is led back to that page.
 */
export const loginPrompt = {
  raise(question: LoginQuestion = {}): void {
    const page = topPage()
    if (page) run.asking.set(page.id, question)
    loginPrompt.comeBack()
    show()
  },
  /** The next login leads back to this page, also without the question. */
  comeBack(): void {
    run.origin = topPage()?.id
  },
  /** The page to which the login that has just ended leads back. */
  takeOrigin(): number | undefined {
    const { origin } = run
    run.origin = undefined
    return origin
  },
  /** Nobody has to log in any more: no page asks. */
  end(): void {
    run.asking.clear()
    show()
  },
  /** The person doesn't want to. A later login is about something else. */
  decline(): void {
    run.origin = undefined
    loginPrompt.end()
  },
}
