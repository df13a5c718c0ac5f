import { codes, type ApiResponse } from '../src/domain/api-response'
import type { EndpointName } from '../src/domain/endpoints'
import { letPeopleIn } from './crowd'
import { findHandler } from './endpoints/index'
import { toResponse, type Call } from './handler'
import { Refusal, refuse } from './refusal'
import { tellViewers } from './live-news'
import { phoneServices } from './phone-services'
import { drawPicture } from './pictures/index'
import { posterPicture } from './posters'
import { playTune } from './sounds'
import { readData } from './request-data'
import { webCashier } from './web-cashier'
import { webSite } from './web-site'
import { createWorld, type World } from './world/index'

export interface ServiceOptions {
  /** Milliseconds since 1970. */
  clock?: () => number
  /** From 0 to 1, like Math.random. */
  random?: () => number
  /** Whether other people come and draw, too. */
  busy?: boolean
}

export interface Service {
  world: World
  /** Answers the API, the pictures, the web site and the phone's own services; undefined for every other address. */
  fetch(request: Request): Promise<Response> | undefined
}

const json = (body: unknown, status = 200) =>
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

export function createService({ clock = Date.now, random = Math.random, busy = false }: ServiceOptions = {}): Service {
  const world = createWorld({ now: clock, random })
  tellViewers(world)
  if (busy) letPeopleIn(world)
  /** The first outcome of every attempt; a repeated one gets the same answer and changes nothing. */
  const outcomes = new Map<string, ApiResponse>()

  async function answerEndpoint(name: EndpointName, request: Request): Promise<Response> {
    const handler = findHandler(name)
    if (!handler) {
      console.error(`The local service has no handler for ${name} yet`)
      return json({ code: 501, msg: `本地服务还没有 ${name}`, data: null }, 501)
    }
    const accessToken = request.headers.get('X-Access-Token') ?? ''
    const attempt = request.headers.get('X-Attempt')
    const total = request.headers.get('X-Total')
    const data = await readData(request).catch(() => undefined)
    if (!data) return json({ code: codes.refused, msg: '请求格式有误', data: null })

    const key = attempt && [name, accessToken, attempt].join(' ')
    const known = key && outcomes.get(key)
    if (known) return json(known)

    const account = world.accounts.byToken(accessToken)
    const call: Call = {
      world,
      method: request.method,
      origin: new URL(request.url).origin,
      data,
      account,
      me: () => account ?? refuse('请先登录', codes.loggedOut),
      number: (field, fallback = 0) => (Number.isFinite(Number(data[field] || NaN)) ? Math.trunc(Number(data[field])) : fallback),
      agree: (cents) => void (total === null || Math.round(Number(total) * 100) === cents || refuse('价格已变化，请重新确认')),
      cents: (field) => Math.max(0, Math.round(Number(data[field]) * 100)) || 0,
      text: (field) => (typeof data[field] === 'string' || typeof data[field] === 'number' ? String(data[field]).trim() : ''),
    }
    let response: ApiResponse
    try {
      response = toResponse(handler(call))
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure
      response = { code: failure.code, msg: failure.message, data: failure.data }
    }
    if (key) outcomes.set(key, structuredClone(response))
    return json(response)
  }

  return {
    world,
    fetch(request) {
      const url = new URL(request.url)
      const endpoint = endpointOf(url)
      if (endpoint) return answerEndpoint(endpoint, request)
      if (url.pathname === '/phone/cashier') return webCashier(world, request)
      if (url.pathname.startsWith('/phone/'))
        return phoneServices(world, url.pathname.slice(7), request).then((body) => json(body))
      if (url.pathname.startsWith('/site/')) return Promise.resolve(webSite(world, url.pathname.slice(6)))
      if (url.pathname.startsWith('/img/')) {
        const headers = { 'Content-Type': 'image/svg+xml; charset=utf-8', 'Cache-Control': 'max-age=86400' }
        const upload = world.uploads.get(url.pathname)
        if (upload) return Promise.resolve(new Response(upload, { headers: { 'Content-Type': upload.type } }))
        const poster = posterPicture(world, url.pathname)
        if (poster) return poster.then((drawn) => new Response(drawn, { headers: { ...headers, 'Cache-Control': 'no-store' } }))
        return Promise.resolve(new Response(drawPicture(url.pathname.slice(5) + url.search), { headers }))
      }
      if (url.pathname.startsWith('/sound/')) {
        const headers = { 'Content-Type': 'audio/wav', 'Cache-Control': 'max-age=86400' }
        return Promise.resolve(new Response(playTune(url.pathname), { headers }))
      }
      return undefined
    },
  }
}
