/** What a phone allows a connection to take before it gives up. */
export const NETWORK_TIMEOUT = 60_000

export interface NetRequest {
  url: string
  method?: 'GET' | 'POST'
  headers?: Record<string, string>
  body?: string | FormData
}

export interface Net {
  /** The answer's text; rejects when nothing usable arrives in time, or when the address sends on to another. */
  send(request: NetRequest): Promise<string>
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

export const net: Net = {
  send: ({ url, ...init }) => fetchInTime(url, { ...init, redirect: 'error' }, (response) => response.text()),
  download: (url) => fetchInTime(url, {}, (response) => response.blob()),
  connect(url) {
    const socket = new WebSocket(new URL(url, location.href.replace(/^http/, 'ws')))
    const giveUp = setTimeout(() => socket.close(), NETWORK_TIMEOUT)
    for (const settled of ['open', 'error', 'close']) socket.addEventListener(settled, () => clearTimeout(giveUp))
    return socket
  },
}
