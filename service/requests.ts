import { codes, type ApiResponse } from '../src/domain/api-response'
import { deedKinds, type AnsweredOrder } from '../src/domain/deeds'
import type { EndpointName } from '../src/domain/endpoints'
import { methodsOf } from '../src/domain/methods'
import { toCents } from '../src/domain/money/money'
import { priceParts, shownFacts } from '../src/domain/shown'
import { admit, isForAdministrators } from './access'
import { createAttempts, hashOf } from './attempts'
import { findHandler } from './endpoints/index'
import { fieldsOf, type Fields } from './fields'
import { toResponse, type Call, type Handler } from './handler'
import { lineOf } from './line'
import { LONGEST, PICTURE_TOO_LARGE, readBody, readFields } from './request-data'
import type { World } from './world/index'
import { isRemoved, type Account } from './world/people/accounts'
import type { Receipt } from './world/receipts'
import { Refusal, refuse } from './world/refusal'
import { holdTo, type Shown } from './world/shown'

/** Attempts and endpoints have short names. */
const LONGEST_NAME = 100
const MOST_COMPLAINTS = 100
const FORGOTTEN = '之前提交的结果已无法确认，请先查看相关记录，以免重复提交'

const letters = new TextEncoder()
/** For whoever asks, and not for the next person on that phone. */
const headers = { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' }
/** In bytes: what is said as a text, `Response` goes through letter by letter first. */
const answerWith = (text: string, status = 200) => new Response(letters.encode(text), { status, headers })
export const json = (body: unknown, status?: number) => answerWith(JSON.stringify(body), status)

/** "order.pay" out of "/web/index.php?_mall_id=1&r=order/pay" or "/api/question/log". */
export function endpointOf(url: URL): EndpointName | undefined {
  const route =
    url.pathname === '/web/index.php'
      ? url.searchParams.get('r')
      : url.pathname.startsWith('/api/')
        ? url.pathname.slice(5)
        : undefined
  return route?.replace('/', '.') as EndpointName | undefined
}

/** Logging in is all that strangers do only once. */
const isLogin = (name: EndpointName) => name.startsWith('app_api.') || name.startsWith('passport.')

/** In cents, or points: nothing costs a part of one. */
const shownAmount = (amount: number): number => (Number.isSafeInteger(amount) ? amount : refuse('价格已变化，请重新确认'))

/** What stood on the page from which a request comes, as far as the page names it. */
function shownIn(headers: Headers): Shown {
  const parts = new URLSearchParams(headers.get('X-Parts') ?? '')
  const due = headers.get('X-Total')
  const shown: Shown = {}
  // Another address may have another price: it is told first.
  for (const name of shownFacts) {
    const fact = parts.get(name)
    if (fact !== null) shown[name] = fact
  }
  if (due !== null) shown.due = shownAmount(toCents(due))
  for (const name of priceParts) {
    const amount = parts.get(name)
    if (amount !== null) shown[name] = shownAmount(name === 'points' ? Number(amount) : toCents(amount))
  }
  return shown
}

const lineIn = ({ headers }: Request) => lineOf(headers.get('X-Forwarded-For') ?? '')

/** A request as its handler sees it. */
function callOf(world: World, request: Request, fields: Fields, account?: Account): Call {
  const me = () => account ?? refuse('请先登录', codes.loggedOut)
  const shown = shownIn(request.headers)
  return {
    ...fields,
    world,
    method: request.method,
    origin: new URL(request.url).origin,
    device: request.headers.get('X-Device') ?? '',
    line: lineIn(request),
    token: request.headers.get('X-Access-Token') ?? '',
    isPeek: request.headers.has('X-Peek'),
    account,
    me,
    shown,
    agree: (now) => holdTo(shown, typeof now === 'number' ? { due: now } : now),
  }
}

/** What becomes of a request that was refused; every other failure is ours. */
function refusalOf(failure: unknown): ApiResponse {
  if (!(failure instanceof Refusal)) throw failure
  return { code: failure.code, msg: failure.message, data: failure.data }
}

/** An answer with the order that belongs to it, as it stands now: much may have become of that since. */
function withOrder({ answer, receipt }: { answer: string; receipt?: Receipt }): string {
  if (!receipt) return answer
  const order: AnsweredOrder = { no: receipt.no, state: receipt.state() }
  return JSON.stringify({ ...JSON.parse(answer), order })
}

/** Answers what the app asks. Before there is work to be done for a line, `myTurn` lets others come in between. */
export function createRequests(world: World, myTurn?: (line: string) => Promise<void>) {
  const attempts = createAttempts(world)

  /** The request at hand has taken something from somebody. */
  let takes = false
  world.books.onEntry(({ amount, purse }) => void (takes ||= amount < 0 && purse !== 'experience'))
  world.lottery.bag.onTaken(() => void (takes = true))

  /** The answer to an attempt that was made before; refuses where it can't be known whether it was. */
  function answerBefore(request: Request, account: Account | undefined, key: string, asked: string): string | undefined {
    const isRecall = request.headers.has('X-Recall')
    if (isRecall && !account) refuse('请先登录', codes.loggedOut)
    const owner = account ?? 'passing'
    const known = attempts.find(owner, key)
    if (known) return isRecall || known.asked === asked ? withOrder(known) : refuse('内容已变化，请重新提交')
    const age = Number(request.headers.get('X-Attempt-Age')) || 0
    if (attempts.mayBeForgotten(owner, world.now() - age)) refuse(FORGOTTEN, codes.forgotten)
    if (!isRecall) return undefined
    const answer = JSON.stringify({ code: codes.undone, msg: '未提交', data: null })
    attempts.keep(owner, key, { asked: '', answer })
    return answer
  }

  /** First who asks and what they may do, then what they send, and only then the rest. */
  async function serve(name: EndpointName, handler: Handler, request: Request): Promise<string> {
    const token = request.headers.get('X-Access-Token') ?? ''
    const longest = admit(name, request.headers, world.accounts.byToken(token))
    const body = await readBody(request, longest).catch(() =>
      refuse(name === 'upload.file' ? PICTURE_TOO_LARGE : '提交的内容过大'),
    )
    // Nobody waits for the pictures that they are sending themselves.
    if (myTurn) await myTurn(lineIn(request) + (body.length > LONGEST ? ' large' : ''))
    // Or else somebody who never waits could leave us endless work.
    if (request.signal.aborted) refuse('请求已取消')
    const isForDesk = isForAdministrators(name)
    const data = await readFields(request, body, isForDesk ? Infinity : undefined).catch(() => refuse('请求格式有误'))

    // Nothing waits from here on. Who asks may have left meanwhile.
    const account = world.accounts.byToken(token)
    admit(name, request.headers, account)
    const attempt = request.headers.get('X-Attempt')?.slice(0, LONGEST_NAME)
    const key = `${name} ${attempt}`
    const asked = attempt ? hashOf(request.url, body) : ''
    const before = attempt && answerBefore(request, account, key, asked)
    if (before) return before

    world.receipts.take()
    takes = false
    let response: ApiResponse
    try {
      response = toResponse(handler(callOf(world, request, fieldsOf(data, isForDesk), account)))
    } catch (failure) {
      response = refusalOf(failure)
      world.receipts.take()
    }
    // An account that was just removed keeps no attempts, and hears of nothing.
    const hasLeft = account !== undefined && isRemoved(account)
    if (takes && !hasLeft && !(name in deedKinds))
      console.error(`${name} takes something from people: name it in src/domain/deeds.ts`)
    const outcome = { asked, answer: JSON.stringify(response), receipt: world.receipts.take() }
    if (hasLeft) attempts.forget(account)
    if (!attempt) return outcome.answer
    // Whoever has just ended their login asks again with one that is no longer good.
    if (account || isLogin(name)) attempts.keep(world.accounts.byToken(token) ?? 'passing', key, outcome)
    return withOrder(outcome)
  }

  const complaints = new Set<string>()
  /** For whoever works on the app: each once, and not without end, since anybody can ask for anything. */
  function complain(text: string): void {
    if (complaints.has(text) || complaints.size === MOST_COMPLAINTS) return
    complaints.add(text)
    console.error(text)
  }

  return async (name: EndpointName, request: Request): Promise<Response> => {
    const handler = findHandler(name)
    if (!handler) {
      complain(`The local service has no handler for ${name.slice(0, LONGEST_NAME)} yet`)
      return json({ code: 501, msg: `本地服务还没有 ${name}`, data: null }, 501)
    }
    const methods = methodsOf(name)
    // Asking what became of something does nothing, by whichever method.
    const isRecall = request.headers.has('X-Recall') && request.headers.get('X-Attempt')
    if (!methods.includes(request.method) && !isRecall) {
      complain(`${name} is asked by ${methods.join(' or ')}, not by ${request.method}; see src/domain/methods.ts`)
      return json({ code: 405, msg: '请求方式有误', data: null }, 405)
    }
    return serve(name, handler, request).then(
      (answer) => answerWith(answer),
      (failure) => json(refusalOf(failure)),
    )
  }
}
