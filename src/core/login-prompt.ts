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

/** The question to log in. It belongs to the page that asked it, and rests while another one lies on top. */
export const loginPrompt = {
  raise(question: LoginQuestion = {}): void {
    const page = topPage()
    if (page) run.asking.set(page.id, question)
    show()
  },
  /** The next login leads back to this page, unless the person declines the one that is awaited. */
  comeBack(login?: Promise<unknown>): void {
    const asking = (run.origin = topPage()?.id)
    login?.catch(() => {
      if (run.origin === asking) run.origin = undefined
    })
  },
  /** The page to which the login that has just ended leads back. */
  takeOrigin(): number | undefined {
    const { origin } = run
    run.origin = undefined
    return origin
  },
  /** The person logs in, or doesn't want to: no page asks any more. */
  end(): void {
    run.asking.clear()
    show()
  },
}
