import { ask, inform } from '@/core/dialogs'
import { user } from '@/core/logins/user'
import { codes, type ApiResponse } from '@/domain/api-response'
import { kindOf, outcomeWords, type DeedName, type OrderState } from '@/domain/deeds'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'
import { isCovered } from '@/kit/covered'
import { perRun } from '@/kit/run'
import { topPage } from '@/kit/stack'
import { heldElsewhere } from '@/kit/windows'
import { addressOf } from './api'
import { deeds, type Deed } from './deeds'
import { NO_ANSWER, request, underWay } from './request'

interface Fate {
  /** How the order stands, or what was done without one; "none": nothing came of it, and nothing will; "unknowable": it is too old. */
  state: OrderState | 'none' | 'unknowable'
  order_no?: string
  /** The first one. */
  answer: ApiResponse
}

/** What became of a deed, as it stands now. Rejects like a lost answer while nobody knows. */
export async function fateOf({ endpoint, attempt }: Deed): Promise<Fate> {
  const answer = await request({ url: addressOf(endpoint), method: 'POST', attempt, recall: true })
  if (answer.code === codes.loggedOut) throw { ...NO_ANSWER }
  if (answer.code === codes.forgotten) return { state: 'unknowable', answer }
  if (answer.order) return { state: answer.order.state, order_no: answer.order.no, answer }
  return { state: answer.code === codes.ok ? 'paid' : 'none', answer }
}

/** The deeds of whoever is logged in, the oldest first, but for those of other windows. Rejects while nobody knows whose they are. */
export async function ownDeeds(fits: (deed: Deed) => boolean): Promise<Deed[]> {
  if (!user.isLogin() || !deeds.find(fits)) return []
  const { user_id } = await user.getInfo()
  // What is still on its way isn't lost.
  await underWay()
  const elsewhere = await heldElsewhere()
  return deeds.all((deed) => fits(deed) && deed.user_id === user_id && !elsewhere.has(deed.attempt))
}

const run = perRun(() => ({
  telling: Promise.resolve() as Promise<unknown>,
  /** When it was last asked after those that still wait for something, by their attempts. */
  asked: new Map<string, number>(),
  /** What was told last. */
  told: undefined as Deed | undefined,
}))

/** Tells what became of a deed. Gives whether there was anything to tell. */
async function tell(deed: Deed, { state, order_no, answer }: Fate): Promise<boolean> {
  const { place, waits, reveals } = kindOf(deed.endpoint)
  const isThis = (other: Deed) => other.attempt === deed.attempt || (order_no !== undefined && other.order_no === order_no)
  // Whoever has come back without paying may still pay.
  if (state === 'unpaid' && !waits) {
    deeds.change(isThis, { order_no })
    return false
  }
  if (state === 'none' || (state === 'closed' && !waits && !deed.isPaid)) {
    deeds.end(isThis)
    return false
  }
  const page = reveals && state === 'paid' ? deed.page : place?.page(state === 'unknowable' ? 'closed' : state, answer)
  const refund = state === 'closed' && deed.isPaid ? '，已付款项会原路退回' : ''
  // Only the bank is late.
  const isAwaited = state === 'unpaid' && deed.isPaid
  const known = isAwaited ? 'awaited' : state
  const words = known === 'unknowable' ? answer.msg : outcomeWords(kindOf(deed.endpoint), known, answer) + refund
  const { confirm } = await (page ? ask(words, { confirmText: '查看', cancelText: '知道了' }) : inform(words))
  if (isAwaited || (reveals && state === 'paid')) deeds.change(isThis, { isTold: true })
  else deeds.end(isThis)
  run.told = deed
  if (confirm && page) void phone.pages.open(page)
  return true
}

/** Nobody hears of the same from two sides. */
function inTurn<T>(work: () => Promise<T>): Promise<T> {
  const mine = run.telling.then(work)
  run.telling = mine.catch(() => {})
  return mine
}

const PAUSE = 60_000
const wasJustAsked = ({ attempt }: Deed) => serverNow() - (run.asked.get(attempt) ?? 0) < PAUSE

/** Tells of the first thing that no open page will tell of. Rejects while there is one of which nobody knows what came of it. */
export const tellNews = (): Promise<void> =>
  inTurn(async () => {
    const page = topPage()
    const isLeft = (deed: Deed) => !deed.isTold && !deeds.isAnsweredFor(deed) && !wasJustAsked(deed)
    let lost: unknown
    /** Their payments wait for them: an order says more of what was bought. */
    const unheard = new Set<string | undefined>()
    for (const deed of await ownDeeds(isLeft)) {
      if (deed.order_no && unheard.has(deed.order_no)) continue
      const fate = await fateOf(deed).catch((failure) => void (lost = failure))
      // Something else has their attention by now: they hear it afterwards.
      if (!page || isCovered(page)) return
      // Servers that are down don't keep what others know from being told.
      if (!fate) {
        unheard.add(deed.order_no)
        continue
      }
      run.asked.set(deed.attempt, serverNow())
      if (await tell(deed, fate)) return
    }
    if (lost) throw lost
  })

export interface Before {
  /** Nothing of the kind is open: another one can be begun. Otherwise the person has just heard of it. */
  mayBegin: boolean
  /** What was to be done was done already. */
  answer?: ApiResponse
}

/**
 * Before something is begun: what became of earlier ones like it, but for those that another page will tell of. Rejects while nobody
 * knows. `last` is what the page itself has begun last; `isSame`: it was this very thing.
 */
export function hearFirst(name: DeedName, last: string, isSame: boolean): Promise<Before> {
  const { told } = run
  return inTurn(async () => {
    // They have heard of one since they tapped, and may think better of it.
    if (run.told !== told && run.told?.endpoint === name) return { mayBegin: false }
    const isOpen = (deed: Deed) =>
      deed.endpoint === name && (deed.attempt === last || (!deed.isTold && !deeds.isAnsweredFor(deed)))
    for (const deed of await ownDeeds(isOpen)) {
      const lower = phone.feedback.showLoading({ mask: true })
      const fate = await fateOf(deed).finally(lower)
      if (isSame && deed.attempt === last && (fate.state === 'paid' || fate.state === 'unpaid'))
        return { mayBegin: false, answer: fate.answer }
      if (await tell(deed, fate)) return { mayBegin: false }
    }
    return { mayBegin: true }
  })
}
