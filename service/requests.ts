import { codes, type ApiResponse } from '../src/domain/api-response'
import type { EndpointName } from '../src/domain/endpoints'
import { toCents } from '../src/domain/money'
import { priceParts } from '../src/domain/price'
import { isForAdministrators, methodsOf } from './access'
import { findHandler } from './endpoints/index'
import { toResponse, type Call } from './handler'
import { Refusal, refuse } from './refusal'
import { readData } from './request-data'
import type { Account } from './world/accounts'
import type { World } from './world/index'
import { holdTo, type Shown } from './world/sales/shown'

/** Only the merchant's pools hold more. In letters. */
const LONGEST = 200_000

export const json = (body: unknown, status = 200) =>
  new Response(JSON.stringify(body), { status, headers: { 'Content-Type': 'application/json; charset=utf-8' } })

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

/** Nothing was sent where a field is missing or blank; 0 is a number like any other. */
const isNumber = (value: unknown) => String(value ?? '').trim() !== '' && Number.isFinite(Number(value))

/** The price on the page from which a request comes, as far as the page names it. */
function shownIn(headers: Headers): Shown {
  const parts = new URLSearchParams(headers.get('X-Parts') ?? '')
  const [due, ...named] = [headers.get('X-Total'), ...priceParts.map((name) => parts.get(name))]
  const shown: Shown = due === null ? {} : { due: toCents(due) }
  priceParts.forEach((name, index) => {
    const amount = named[index]
    if (amount !== null) shown[name] = name === 'points' ? Number(amount) : toCents(amount)
  })
  return shown
}

/** A request as its handler sees it. */
function callOf(world: World, request: Request, data: Call['data'], account?: Account): Call {
  const me = () => account ?? refuse('请先登录', codes.loggedOut)
  const shown = shownIn(request.headers)
  return {
    world,
    method: request.method,
    origin: new URL(request.url).origin,
    data,
    device: request.headers.get('X-Device') ?? '',
    token: request.headers.get('X-Access-Token') ?? '',
    account,
    me,
    mine: (record, otherwise = '记录不存在') => (record && record.person === me() ? record : refuse(otherwise)),
    number: (field, fallback = 0) => Math.trunc(isNumber(data[field]) ? Number(data[field]) : fallback),
    shown,
    agree: (due) => holdTo(shown, { due }),
    cents: (field) => Math.max(0, Math.round(Number(data[field]) * 100)) || 0,
    text: (field) => (typeof data[field] === 'string' || typeof data[field] === 'number' ? String(data[field]).trim() : ''),
  }
}

interface Outcome {
  asked: string
  response: ApiResponse
}

/** Answers what the app asks. */
export function createRequests(world: World) {
  /** By access token: the first outcome of every attempt. A repeated one gets the same answer and changes nothing. */
  const all = new Map<string, Map<string, Outcome>>()
  /** For those who have left and may not have heard it. */
  const farewells = new Map<string, ApiResponse>()

  /** Whoever had to log in again may also have left their outcomes among those of strangers. */
  function forget(token: string): void {
    all.delete(token)
    for (const outcomes of all.values())
      for (const [key, { response }] of outcomes) if (JSON.stringify(response).includes(token)) outcomes.delete(key)
  }

  return async (name: EndpointName, request: Request): Promise<Response> => {
    const handler = findHandler(name)
    if (!handler) {
      console.error(`The local service has no handler for ${name} yet`)
      return json({ code: 501, msg: `本地服务还没有 ${name}`, data: null }, 501)
    }
    const methods = methodsOf(name)
    if (!methods.includes(request.method)) {
      console.error(`${name} is asked by ${methods.join(' or ')}, not by ${request.method}; see service/access.ts`)
      return json({ code: 405, msg: '请求方式有误', data: null }, 405)
    }
    const data = await readData(request, isForAdministrators(name) ? Infinity : LONGEST).catch(() => undefined)
    if (!data) return json({ code: codes.refused, msg: '请求格式有误', data: null })

    const accessToken = request.headers.get('X-Access-Token') ?? ''
    const attempt = request.headers.get('X-Attempt')
    const key = attempt && `${name} ${attempt}`
    const asked = key ? JSON.stringify(data) : ''
    const known = key && all.get(accessToken)?.get(key)
    const isRecall = request.headers.has('X-Recall')
    const keep = (outcome: Outcome) => {
      if (key) all.set(accessToken, (all.get(accessToken) ?? new Map<string, Outcome>()).set(key, outcome))
    }
    const farewell = key && farewells.get(key)
    if (farewell) return json(farewell)
    if (known)
      return json(
        isRecall || known.asked === asked ? known.response : { code: codes.refused, msg: '内容已变化，请重新提交', data: null },
      )

    if (isRecall) {
      const response = { code: codes.undone, msg: '未提交', data: null }
      keep({ asked: '', response })
      return json(response)
    }

    let response: ApiResponse
    const account = world.accounts.byToken(accessToken)
    try {
      const call = callOf(world, request, data, account)
      if (isForAdministrators(name) && !call.me().isAdmin) refuse('您没有管理权限')
      response = toResponse(handler(call))
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure
      response = { code: failure.code, msg: failure.message, data: failure.data }
    }
    const hasLeft = account && !account.token
    if (hasLeft) {
      forget(accessToken)
      if (key) farewells.set(key, response)
    } else keep({ asked, response: structuredClone(response) })
    return json(response)
  }
}
