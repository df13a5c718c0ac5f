import { hearTime } from './clock'

/** What a phone allows a connection to take before it gives up. */
export const NETWORK_TIMEOUT = 60_000

export interface NetRequest {
  url: string
  method?: 'GET' | 'POST'
  headers?: Record<string, string>
  body?: string
  /** It does something: whoever sends it decides whether it goes again. */
  once?: true
}

export interface Net {
  /** The answer's text; rejects when nothing usable arrives in time, or when the address sends on to another. */
  send(request: NetRequest): Promise<string>
  download(url: string): Promise<Blob>
  /** A connection that nobody takes up in time ends with an error. */
  connect(url: string): WebSocket
}

/** The phone was asleep meanwhile: an answer may never come, and one that does tells what was true before. */
const ASLEEP = new Error('asleep')

/** Timers stand still while a phone sleeps: when it wakes up, the time may long be over. */
export function watchTime(giveUp: (why: Error) => void) {
  const sentAt = Date.now()
  const hasSlept = () => Date.now() - sentAt >= NETWORK_TIMEOUT
  const look = () => hasSlept() && giveUp(ASLEEP)
  const timer = setTimeout(() => giveUp(new Error('timeout')), NETWORK_TIMEOUT)
  document.addEventListener('visibilitychange', look)
  return {
    hasSlept,
    stop() {
      clearTimeout(timer)
      document.removeEventListener('visibilitychange', look)
    },
  }
}

async function fetchInTime<T>(url: string, init: RequestInit, read: (response: Response) => Promise<T>): Promise<T> {
  const breaker = new AbortController()
  const { signal } = breaker
  const time = watchTime((why) => breaker.abort(why))
  const tooLate = new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
  try {
    const asked = fetch(url, { ...init, signal }).then((response) => {
      if (!response.ok) throw new Error(`${response.status}`)
      return read(response)
    })
    const answer = await Promise.race([asked, tooLate])
    if (time.hasSlept()) throw ASLEEP
    return answer
  } finally {
    time.stop()
  }
}

async function ask(request: NetRequest): Promise<string> {
  const { url, once, ...init } = request
  const sentAt = Date.now()
  try {
    return await fetchInTime(url, { ...init, redirect: 'error' }, (response) => {
      hearTime(response.headers.get('Date'), sentAt)
      return response.text()
    })
  } catch (failure) {
    if (failure !== ASLEEP || once) throw failure
    return ask(request)
  }
}

/** By the whole request, with the headers that say who asks. */
const askedAhead = ((globalThis as { askedAhead?: Map<string, Promise<string>> }).askedAhead ??= new Map())

/** For the document, which asks while the app's code is on its way: the same request of the app then takes that answer, once. */
export function askAhead(request: NetRequest): void {
  const answer = ask(request)
  answer.catch(() => {})
  askedAhead.set(JSON.stringify(request), answer)
}

function takeAnswer(request: NetRequest): Promise<string> | undefined {
  const name = JSON.stringify(request)
  const answer = askedAhead.get(name)
  askedAhead.delete(name)
  return answer
}

/** What the app has not asked for when its first page stands would only grow old. */
export const forgetAnswers = (): void => askedAhead.clear()

export const net: Net = {
  send: (request) => takeAnswer(request) ?? ask(request),
  download: (url) => fetchInTime(url, {}, (response) => response.blob()),
  connect(url) {
    const socket = new WebSocket(new URL(url, location.href.replace(/^http/, 'ws')))
    const time = watchTime(() => socket.close())
    for (const settled of ['open', 'error', 'close']) socket.addEventListener(settled, time.stop)
    return socket
  },
}
