import { loginPrompt } from '@/core/logins/login-prompt'
import { token } from '@/core/logins/token'
import type { Endpoint } from '@/domain/answers'
import { codes, type ApiResponse } from '@/domain/api-response'
import { inShape, type Shape } from '@/domain/shape'
import type { PricePart, ShownFact } from '@/domain/shown'
import { phone } from '@/kit'
import { expecting } from '@/kit/blank-pages'
import { NO_NETWORK } from '@/kit/code'
import type { NetRequest } from '@/kit/net'
import { isRecord } from '@/kit/query'
import { perRun } from '@/kit/run'
import { store } from '@/store'
import { isOurServer } from './api'
import { ageOf } from './attempt'
import { clientHeaders } from './client-headers'
import { deedIn, deeds } from './deeds'
import type { PreparedRequest } from './prepared'
import { qs } from './qs'

type NamesOf<Record> = Record extends unknown ? keyof Record : never
/** What an endpoint reads, and nothing else: what has another name there would be sent to nobody. */
type Only<Sent, Data> = Sent & Data & { [Name in Exclude<keyof Data, NamesOf<Sent>>]?: never }

/** An endpoint of the table, asked by a method that it knows. */
type Asked<T, Beside, Sent> =
  { url: Endpoint<T, Beside, Sent, 'GET'>; method?: 'GET' } | { url: Endpoint<T, Beside, Sent, 'POST'>; method: 'POST' }

export type RequestOptions<T, Beside, Sent, Data = Sent> = Asked<T, Beside, Sent> & {
  /** Goes as JSON, or into the address of a GET. */
  data?: Only<NoInfer<Sent>, Data>
  /** The same for endpoints that want a form. */
  form?: Only<NoInfer<Sent>, Data>
  /** The same for every try of one action: the servers answer a repeated try with its first outcome. */
  attempt?: string
  /** Only asks what became of the attempt. If it never arrived, it is refused from now on; see `codes.undone` and `codes.forgotten`. */
  recall?: boolean
  /** Asked before anybody has chosen to see the answer: the servers count no visit, and nothing is asked of the person for it. */
  peek?: boolean
  /** In yuan, as the person was shown it: an order that comes to another total is refused. */
  total?: number | string
  /** The same for whatever else the page names: what each purse gives, where it goes, how it stands. */
  parts?: ShownParts
  /** What the answer's `data` must have; a good answer without that counts as none. */
  shape?: NoInfer<Shape<T>>
  /** The token of somebody who is not logged in yet: they still choose among their accounts. */
  as?: string
}

/** Amounts in yuan; points whole. */
export type ShownParts = Partial<Record<PricePart | ShownFact, number | string>>

/** Why no usable answer arrived, in words for the person. */
export interface RequestFailure {
  msg: string
}

/** The same where an answer is waited for: it has no code and says nothing. */
export type NoAnswer = RequestFailure & { code?: undefined; data?: undefined }

export const NO_ANSWER: RequestFailure = { msg: NO_NETWORK }

/** Whether nobody knows the answer. Refusals, which `obtain` throws too, have a code. */
export const isLost = (failure: unknown): failure is RequestFailure =>
  isRecord(failure) && 'msg' in failure && !('code' in failure)

const headersFor = (url: string, accessToken = token.get()): Record<string, string> =>
  isOurServer(url) ? clientHeaders(phone.device.systemInfo(), accessToken) : {}

/** The headers of an upload. */
export const buildRequestHeaders = async (options: { url: string }, _kind: 'file'): Promise<Record<string, string>> =>
  headersFor(options.url)

const withQuery = (url: string, query: string) => (query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url)

/** The servers no longer know the login that they were asked with, or the phone has lost it. */
export function loseLogin(sent = ''): void {
  if (sent !== token.get() || !store.state.user.accessToken) return
  token.set('')
  loginPrompt.raise()
}

/** What has been asked to be done, and isn't answered yet. */
const run = perRun(() => ({ unanswered: new Set<Promise<unknown>>() }))

/** Settles once everything that was to be done by now is answered or lost; nothing when nothing is under way. */
export const underWay = (): Promise<unknown> | undefined => (run.unanswered.size ? Promise.allSettled(run.unanswered) : undefined)

/** What takes, gives or hands in leaves nobody's phone unless it was written down before. */
function checkDeed(options: Pick<PreparedRequest, 'url' | 'method' | 'attempt'>): void {
  const name = deedIn(options)
  if (!name || deeds.find(({ attempt }) => attempt === options.attempt)) return
  const fault = new Error(`${name} would be forgotten with the app: send it through useAction`)
  console.error(fault)
  throw fault
}

/** Resolves with the answer whatever its code; rejects with a `RequestFailure` when none arrives. */
export async function request<T, Beside, Sent extends object, Data extends object>({
  url,
  method = 'GET',
  form,
  data,
  attempt,
  recall,
  peek,
  total,
  parts,
  shape,
  as,
}: RequestOptions<T, Beside, Sent, Data>): Promise<ApiResponse<T, Beside>> {
  if (!recall) checkDeed({ url, method, attempt })
  const headers = headersFor(url, as)
  const sent = headers['X-Access-Token']
  if (attempt) Object.assign(headers, { 'X-Attempt': attempt, 'X-Attempt-Age': String(ageOf(attempt)) })
  if (recall) headers['X-Recall'] = '1'
  if (peek) headers['X-Peek'] = '1'
  if (total !== undefined) headers['X-Total'] = String(total)
  if (parts) headers['X-Parts'] = qs.stringify(parts)

  let answer: ApiResponse<T, Beside>
  try {
    const asked: NetRequest =
      method.toUpperCase() === 'GET'
        ? { url: withQuery(url, qs.stringify(form ?? data ?? {})), headers }
        : {
            url,
            method: 'POST',
            headers: { ...headers, 'Content-Type': form ? 'application/x-www-form-urlencoded' : 'application/json' },
            body: form ? qs.stringify(form) : JSON.stringify(data ?? {}),
            once: attempt ? true : undefined,
          }
    const sending = phone.net.send(asked)
    if (attempt) {
      const { unanswered } = run
      unanswered.add(sending)
      const end = () => unanswered.delete(sending)
      sending.then(end, end)
    }
    const text = await expecting(sending)
    const read = JSON.parse(text)
    // A few old endpoints send their list without the record around it, or their code as a text.
    answer = Array.isArray(read) ? { code: codes.ok, msg: '', data: read } : { ...read, code: parseInt(read?.code, 10) }
    if (Number.isNaN(answer.code)) throw new Error('not an answer')
    if (shape && answer.code === codes.ok) {
      answer.data = inShape(answer.data, shape) as T
      if (answer.data === undefined) throw new Error('not of use')
    }
  } catch {
    throw { ...NO_ANSWER }
  }

  if (peek) return answer
  if (answer.code === codes.realName) store.commit('user/showRealNameModal', true)
  if (answer.code === codes.phone) store.commit('user/showPhoneModal', true)
  if (answer.code === codes.loggedOut) loseLogin(sent)
  return answer
}

/** For what the caller can't go on without: a refusal is thrown like a lost answer. */
export async function obtain<T, Beside, Sent extends object, Data extends object>(
  options: RequestOptions<T, Beside, Sent, Data>,
): Promise<ApiResponse<T, Beside>> {
  const answer = await request<T, Beside, Sent, Data>(options)
  if (answer.code !== codes.ok) throw answer
  return answer
}
