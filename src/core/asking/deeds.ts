import { watch } from 'vue'
import { token } from '@/core/logins/token'
import { codes, type ApiResponse } from '@/domain/api-response'
import { DAY } from '@/domain/dates'
import { deedKinds, kindOf, type DeedName } from '@/domain/deeds'
import { phone } from '@/kit'
import { perRun } from '@/kit/run'
import { hold, letGo } from '@/kit/windows'
import { store } from '@/store'
import { ageOf } from './attempt'

/** Something that was begun, until its owner knows what came of it. It names no person, address or number of theirs. */
export interface Deed {
  endpoint: DeedName
  /** Names it for the servers, and tells when it was begun. */
  attempt: string
  /** Unknown while the person's record is on its way: then it is whoever is logged in. */
  user_id?: number
  /** By which the pages know it that tell of it themselves, such as "draws/1". */
  purchase?: string
  /** Where such a page stands. */
  page?: string
  /** The order that it has made, or pays. */
  order_no?: string
  /** The app that takes the money says that it is paid. */
  isPaid?: boolean
  /** Its owner knows that something came of it, and where to see it. */
  isTold?: boolean
}

type Fits = (deed: Deed) => boolean

export const DEEDS = 'deeds'
/** After that nobody waits for an answer any more, and the servers have forgotten theirs. */
const KNOWN_FOR = DAY

const read = (): Deed[] => {
  const kept: unknown = phone.storage.get(DEEDS)
  return Array.isArray(kept) ? kept.filter(({ attempt, endpoint }) => endpoint in deedKinds && ageOf(attempt) < KNOWN_FOR) : []
}

function write(list: Deed[]): void {
  if (list.length) phone.storage.set(DEEDS, list)
  else phone.storage.remove(DEEDS)
}

const me = () => store.state.user.info?.user_id

// The record has come: what has no owner is this person's.
watch(
  me,
  (user_id) => {
    const list = user_id ? read() : []
    if (list.some((deed) => !deed.user_id)) write(list.map((deed) => ({ ...deed, user_id: deed.user_id ?? user_id })))
  },
  { flush: 'sync' },
)

// Nobody can tell any more whose they were.
token.onChange((value, before) => {
  if (before && value !== before) deeds.end(({ user_id }) => !user_id)
})

const tellers = perRun(() => ({ all: new Set<Fits>() }))

/**
 * What people have begun. It outlives the app: phones like to end it while another one takes the money. As long as the window lives
 * that began it, no other one asks or tells what came of it.
 */
export const deeds = {
  begin(deed: Deed): void {
    hold(deed.attempt)
    write([...read(), { ...deed, user_id: me() }])
  },
  find: (fits: Fits): Deed | undefined => read().find(fits),
  all: (fits: Fits): Deed[] => read().filter(fits),
  change(fits: Fits, changed: Partial<Deed>): void {
    const list = read()
    if (list.some(fits)) write(list.map((deed) => (fits(deed) ? { ...deed, ...changed } : deed)))
  },
  /** The servers have answered. What is still to be paid, or to be seen, stays until a page has led its owner through that. */
  answer(attempt: string, { code, order }: Partial<ApiResponse>): void {
    // An earlier try may have been carried out: that can be asked after the next login.
    if (code === codes.loggedOut) return
    const isThis = (deed: Deed) => deed.attempt === attempt
    const deed = this.find(isThis)
    const goesOn = deed && (order?.state === 'unpaid' || (order?.state === 'paid' && kindOf(deed.endpoint).reveals))
    if (goesOn) this.change(isThis, { order_no: order.no })
    else if (deed) this.end(isThis)
  },
  /** Its owner knows, or there is nothing to know. */
  end(fits: Fits): void {
    const list = read()
    if (!list.some(fits)) return
    write(list.filter((deed) => !fits(deed)))
    for (const { attempt } of list.filter(fits)) letGo(attempt)
  },
  /** A page tells what came of these as long as it stands: nobody else should. Gives the way to leave that to others. */
  answerFor(fits: Fits): () => void {
    tellers.all.add(fits)
    return () => void tellers.all.delete(fits)
  },
  isAnsweredFor: (deed: Deed): boolean => [...tellers.all].some((fits) => fits(deed)),
}

/** Which of them a request is, if any; by its full address. */
export function deedIn({ url, method = 'GET' }: { url: string; method?: string }): DeedName | undefined {
  const [, group, key] = /(\w+)\/(\w+)(?:[?&]|$)/.exec(url) ?? []
  const name = `${group}.${key}` as DeedName
  return name in deedKinds && !(kindOf(name).byPost && method.toUpperCase() === 'GET') ? name : undefined
}
