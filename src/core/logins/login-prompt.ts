import { watch } from 'vue'
import { mustLogIn } from '@/domain/settings'
import { phone } from '@/kit'
import { perRun } from '@/kit/run'
import { topPage } from '@/kit/stack'
import { store } from '@/store'

export interface LoginQuestion {
  /** The page has nothing to show without a login: who declines is led back. */
  orLeave?: boolean
  /** The page only asks on the side: nobody has tapped anything that waits for a login. */
  byTheWay?: boolean
}

const run = perRun(() => ({
  /** By the page that asks. */
  asking: new Map<number, LoginQuestion>(),
  /** The page whose question has led to the login. */
  followedOn: undefined as number | undefined,
  /** The page that the next login leads back to. */
  origin: undefined as number | undefined,
}))

const LOGIN = '/pages/user-center/one-login/index'

let giveUp = () => {}

/** Some malls ask no question: whoever needs a login is led to its page at once. */
const isAsked = () => mustLogIn(store.state.mallConfig.mallSetting)

async function leadThere(): Promise<void> {
  const page = topPage()
  const isKnown = await store.dispatch('mallConfig/actionGetConfig')
  const question = page && page === topPage() && run.asking.get(page.id)
  if (!isKnown || isAsked() || !question || question.byTheWay) return
  loginPrompt.follow()
  void phone.pages.open(LOGIN)
}

/** The layout draws the prompt of the page on top from the store. */
function show(): void {
  const page = topPage()?.id
  const question = run.asking.get(page ?? 0)
  // Who comes back from there without a login has thought better of it.
  if (question && page === run.followedOn && !(question.orLeave && isAsked())) {
    loginPrompt.decline()
    giveUp()
    if (question.orLeave && phone.pages.stack().length > 1) phone.pages.back()
    return
  }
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
    run.followedOn = undefined
    loginPrompt.comeBack()
    show()
    void leadThere()
  },
  /** What waited for a login waits no more: the person has come back without one. */
  onGivenUp: (listener: () => void): void => void (giveUp = listener),
  /** The person goes to log in. */
  follow(): void {
    run.followedOn = topPage()?.id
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
    run.followedOn = undefined
    show()
  },
  /** The person doesn't want to. A later login is about something else. */
  decline(): void {
    run.origin = undefined
    loginPrompt.end()
  },
}
