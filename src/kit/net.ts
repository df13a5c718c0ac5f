import { hearTime } from './clock'

/** What a phone allows a connection to take before it gives up. */
export const NETWORK_TIMEOUT = 60_000

export interface NetRequest {
  url: string
  method?: 'GET' | 'POST'
  headers?: Record<string, string>
  body?: string
}

export interface NetUpload {
  url: string
  headers: Record<string, string>
  body: FormData
  /** Hears how much has left the phone, from 0 to 1. */
  onProgress?: (share: number) => void
  /** Ends it: nobody needs it any more. */
  signal?: AbortSignal
}

export interface Net {
  /** The answer's text; rejects when nothing usable arrives in time, or when the address sends on to another. */
  send(request: NetRequest): Promise<string>
  /** The same for what is large: it may take as long as it needs, if only something moves. */
  upload(request: NetUpload): Promise<string>
  download(url: string): Promise<Blob>
  /** A connection that nobody takes up in time ends with an error. */
  connect(url: string): WebSocket
}

async function fetchInTime<T>(url: string, init: RequestInit, read: (response: Response) => Promise<T>): Promise<T> {
  const breaker = new AbortController()
  const timer = setTimeout(() => breaker.abort(), NETWORK_TIMEOUT)
  const tooLate = new Promise<never>((_, reject) => {
    breaker.signal.addEventListener('abort', () => reject(new Error('timeout')))
  })
  try {
    const answer = fetch(url, { ...init, signal: breaker.signal }).then((response) => {
      if (!response.ok) throw new Error(`${response.status}`)
      return read(response)
    })
    return await Promise.race([answer, tooLate])
  } finally {
    clearTimeout(timer)
  }
}

/** `fetch` can't tell how far a body has come. */
const upload = ({ url, headers, body, onProgress, signal }: NetUpload) =>
  new Promise<string>((resolve, reject) => {
    signal?.throwIfAborted()
    const request = new XMLHttpRequest()
    let silence: ReturnType<typeof setTimeout>
    const listen = () => {
      clearTimeout(silence)
      silence = setTimeout(() => request.abort(), NETWORK_TIMEOUT)
    }
    request.open('POST', url)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ loaded, total }) => {
      listen()
      onProgress?.(total ? loaded / total : 0)
    }
    request.onloadend = () => {
      clearTimeout(silence)
      const { status, responseText, responseURL } = request
      const isFromThere = responseURL === new URL(url, location.href).href
      if (status === 200 && isFromThere) resolve(responseText)
      else reject(new Error(`${status || 'no answer'}`))
    }
    signal?.addEventListener('abort', () => request.abort())
    listen()
    request.send(body)
  })

function ask(request: NetRequest): Promise<string> {
  const { url, ...init } = request
  const sentAt = Date.now()
  return fetchInTime(url, { ...init, redirect: 'error' }, async (response) => {
    hearTime(response.headers.get('Date'), sentAt)
    const text = await response.text()
    // Timers stand still while a phone sleeps: what it hears when it wakes up was true before.
    if (Date.now() - sentAt < NETWORK_TIMEOUT) return text
    if (request.method === 'POST') throw new Error('timeout')
    return ask(request)
  })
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
  upload,
  download: (url) => fetchInTime(url, {}, (response) => response.blob()),
  connect(url) {
    const socket = new WebSocket(new URL(url, location.href.replace(/^http/, 'ws')))
    const giveUp = setTimeout(() => socket.close(), NETWORK_TIMEOUT)
    for (const settled of ['open', 'error', 'close']) socket.addEventListener(settled, () => clearTimeout(giveUp))
    return socket
  },
}
